/*
 * Reveals a label's characters one at a time in a sequence that StartTyping begins and SkipTyping
 * ends early.
 */
#include "game/ui/widgets/text_typer.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(TextTyper)
void TextTyper::Describe(Fields<TextTyper>& fields) {
    FIELDS(_textComponent, _typeDelay);
    fields.Call<&TextTyper::StartTyping>("StartTyping").Call<&TextTyper::SkipTyping>("SkipTyping");
}

void TextTyper::StartTyping() {
    SkipTyping();
    _lastRoutine = StartSequence(Type());
}

void TextTyper::SkipTyping() {
    StopSequence(_lastRoutine);
    // Clearing the flag before raising keeps a listener that skips again from causing a second
    // end. A skip before typing has begun raises nothing.
    if (std::exchange(_isTyping, false)) OnTypingEnd.Raise();
    if (_textComponent) _textComponent->SetShownCharacters(Label::All);
}

Task<> TextTyper::Type() {
    _textComponent->SetShownCharacters(0);
    co_await NextFrame();
    const int total = _textComponent->GetCharacterCount();
    // Set before the event, so that a skip by a listener shows in the check below.
    _isTyping = true;
    OnTypingStart.Raise();
    if (!_isTyping) co_return;  // A listener has skipped it.
    for (int visible = 0; visible < total;) {
        _textComponent->SetShownCharacters(++visible);
        co_await UnscaledSeconds(_typeDelay);
    }
    _isTyping = false;
    OnTypingEnd.Raise();
}

}  // namespace game

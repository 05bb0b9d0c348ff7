/*
 * Holds a line or block of text that the player edits, and keeps its label, hint and caret in step
 * with it. Typing starts with an accepted press or a call, which takes the focus and subscribes to
 * text, keys and changes of focus; stopping undoes all of this. Edits happen at `_place`, a byte
 * offset that must stay at the start of a UTF-8 character or at the end of the text. Each edit
 * then refreshes the label, while the update of each frame moves the caret and scrolls, since both
 * depend on where the label puts its characters.
 */
#include "engine/ui/text_input.h"

#include <algorithm>
#include <cmath>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/base/utf8.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(TextInput)
void TextInput::Describe(Fields<TextInput>& fields) {
    fields("text", &TextInput::_text);
    fields("maxLength", &TextInput::_maxLength);
    fields("multiline", &TextInput::_isMultiline);
    fields("secret", &TextInput::_isSecret);
    fields("label", &TextInput::_label);
    fields("hint", &TextInput::_hint);
    fields("caret", &TextInput::_caret);
}

// The caret goes to the end even when the text is the same, but then no event is raised, so a
// handler may set the same text again without a loop. The length limit is applied in Type, not
// here.
void TextInput::SetText(std::string text, Notify notify) {
    _place = text.size();
    if (text == _text) return;
    _text = std::move(text);
    Show();
    if (notify == Notify::Yes) OnChanged.Raise(_text);
}

void TextInput::OnEnable() { Show(); }
void TextInput::OnDisable() { StopTyping(); }
void TextInput::OnClick(PointerEvent&) {
    if (TakesPresses()) StartTyping();
}

void TextInput::StartTyping() {
    if (_isTyping) return;
    Ui& ui = Ui::Current();
    Input& input = *Application::Current().input;
    // The focus is taken before the subscription to its changes below, so that this change doesn't
    // end the typing at once.
    ui.pointers->SetFocus(this);
    input.wantsText = true;
    _isTyping = true;
    _place = _text.size();
    _blinkStart = Clock::Current().GetUnscaledTime();
    _onText = input.OnText.Subscribe([this](const TextSample& sample) { Type(sample.text); });
    _onKey = input.OnKey.Subscribe([this](const KeySample& key) { TakeKey(key); });
    _onFocus = ui.pointers->OnFocusChanged.Subscribe([this] { StopTyping(); });
    Show();
    OnStarted.Raise();
}

// The flag and the subscriptions go first: giving up the focus below would otherwise call this
// method again.
void TextInput::StopTyping() {
    if (!_isTyping) return;
    _isTyping = false;
    _onText.Unsubscribe();
    _onKey.Unsubscribe();
    _onFocus.Unsubscribe();
    Pointers& pointers = *Ui::Current().pointers;
    if (pointers.GetFocus() == this) pointers.SetFocus(nullptr);
    // When another element has taken the focus, it may want text as well, so the input is left on.
    if (!pointers.GetFocus()) Application::Current().input->wantsText = false;
    Show();
    OnFinished.Raise(_text);
}

// Inserts at the caret what the limit leaves room for, counted in characters, not bytes. With a
// limit of 5 and "abc" in the field, "x", a tab, "y" and "z" add "xy": the tab is skipped without
// using up room, and "z" no longer fits.
void TextInput::Type(std::string_view text) {
    std::string typed;
    int room = _maxLength > 0 ? _maxLength - CountCharacters(_text) : 1 << 30;
    while (!text.empty() && room > 0) {
        const char32_t character = TakeCharacter(text);
        if (character < ' ' && !(character == '\n' && _isMultiline)) continue;
        AppendCharacter(typed, character);
        --room;
    }
    if (typed.empty()) return;
    _text.insert(_place, typed);
    _place += typed.size();
    Show();
    OnChanged.Raise(_text);
}

void TextInput::TakeKey(const KeySample& key) {
    if (!key.down) return;
    switch (key.key) {
        case Key::Backspace:
            return Erase(true);
        case Key::Delete:
            return Erase(false);
        case Key::Left:
            return MoveCaret(-1);
        case Key::Right:
            return MoveCaret(1);
        case Key::Home:
            _place = 0;
            return Show();
        case Key::End:
            _place = _text.size();
            return Show();
        case Key::Enter:
            // The line break goes through Type, so it counts towards the limit.
            return _isMultiline ? Type("\n") : StopTyping();
        case Key::Escape:
        case Key::Back:
            return StopTyping();
        default:
            return;
    }
}

// Steps over whole characters: in "é", which has two bytes, a step from 0 passes the continuation
// byte at 1 and stops at 2. Converting -1 to size_t wraps around, and so does the sum, which gives
// one less.
void TextInput::MoveCaret(int step) {
    auto isInside = [&] { return _place < _text.size() && ContinuesCharacter(_text[_place]); };
    if (step < 0 ? _place == 0 : _place == _text.size()) return;
    do _place += size_t(step);
    while (isInside());
    Show();
}

// Lets the caret cross one character and removes the bytes it crossed. With "aé" and the caret at
// 3, Backspace moves it to 1 and erases two bytes. At either end of the text it may not move, and
// then nothing is erased.
void TextInput::Erase(bool before) {
    const size_t from = _place;
    MoveCaret(before ? -1 : 1);
    if (from == _place) return;
    const size_t first = std::min(from, _place);
    _text.erase(first, std::max(from, _place) - first);
    _place = first;
    Show();
    OnChanged.Raise(_text);
}

void TextInput::Show() {
    if (_hint) _hint->GetObject().SetActive(_text.empty());
    if (!_label) return;
    // What the player types must appear as it is, even if it looks like a tag.
    _label->SetReadsTags(false);
    std::string shown = _text;
    if (_isSecret) {
        shown.clear();
        // One dot for each character keeps the indices that GetPlaceOf gets the same as for plain
        // text.
        for (int i = CountCharacters(_text); i > 0; --i) shown += "•";
    }
    _label->SetText(shown);
    // Restarting the blink shows the caret right after each edit or move.
    _blinkStart = Clock::Current().GetUnscaledTime();
}

void TextInput::OnUpdate() {
    if (!_caret) return;
    constexpr double Blink = 1;  // seconds
    const double time = Clock::Current().GetUnscaledTime() - _blinkStart;
    _caret->GetObject().SetActive(_isTyping && std::fmod(time, Blink) < Blink * 0.6);
    if (!_label) return;
    const int character = _isTyping ? CountCharacters(std::string_view(_text).substr(0, _place)) : 0;
    // After typing ends, the index is 0, which takes the text back to its start once; then the
    // scroll is zero and this stops.
    if (_isTyping || _scroll != glm::vec2(0)) ScrollTo(character);
    if (!_isTyping) return;
    // The caret lies in the label's rectangle, and its pivot where the next character comes.
    _caret->GetRect().SetLocalPosition({_label->GetPlaceOf(character), 0});
}

// A single line scrolls sideways, and several lines scroll up and down.
void TextInput::ScrollTo(int character) {
    // The place already includes the present scroll, so only the distance outside the view is
    // added. With a view from 0 to 200 and the caret at 230, the text moves 30 further left.
    const Rect view = _label->GetRect().GetRect();
    const glm::vec2 place = _label->GetPlaceOf(character);
    if (_isMultiline) {
        const float halfLine = _label->GetFontSize() * _label->GetFont().GetLineHeight() / 2;
        // Unlike std::clamp, this order of min and max also works when the view is lower than one
        // line and the bounds cross.
        _scroll.y += std::min(std::max(place.y, view.min.y + halfLine), view.max.y - halfLine) - place.y;
    } else {
        _scroll.x += place.x - std::clamp(place.x, view.min.x, view.max.x);
    }
    _scroll = character == 0 ? glm::vec2(0) : glm::max(_scroll, 0.f);
    _label->SetMargins({-_scroll.x, 0, 0, -_scroll.y});
}

}  // namespace engine

#pragma once
// Shows a text letter by letter.
#include "engine/ui/label.h"
#include "game/names.h"

namespace game {

class TextTyper : public Component {
    REFLECTED(TextTyper, Component)
    static void Describe(Fields<TextTyper>& fields);

public:
    Event<> OnTypingStart, OnTypingEnd;

    bool IsTyping() const { return _isTyping; }
    void StartTyping();
    void SkipTyping();  // shows all

protected:
    void OnDisable() override { SkipTyping(); }

private:
    Task<> Type();

    Ref<Label> _textComponent;
    float _typeDelay = 0.05f;  // seconds from one letter to the next, whatever the game's time does
    SequenceId _lastRoutine = 0;
    bool _isTyping = false;
};

}  // namespace game

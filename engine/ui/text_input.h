#pragma once
// A field that the player types into. Its label shows the text, or the hint while there is none.
#include "engine/ui/controls.h"
#include "engine/ui/label.h"

namespace engine {

class TextInput : public Control, public IClickHandler {
    REFLECTED(TextInput, Control, IClickHandler)
    static void Describe(Fields<TextInput>& fields);

public:
    Event<> OnStarted;  // the player begins to type
    Event<const std::string&> OnChanged;
    Event<const std::string&> OnFinished;  // the player is done: Enter, or a press elsewhere

    const std::string& GetText() const { return _text; }
    void SetText(std::string text, Notify notify = Notify::Yes);
    void SetMaxLength(int characters) { _maxLength = characters; }  // 0 means no limit.

    bool IsTyping() const { return _isTyping; }
    void StartTyping();
    void StopTyping();

    void OnClick(PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void Type(std::string_view text);
    void TakeKey(const KeySample& key);
    void Erase(bool before);
    void MoveCaret(int step);
    void Show();
    void ScrollTo(int character);

    std::string _text;
    int _maxLength = 0;
    bool _isMultiline = false, _isSecret = false;
    Ref<Label> _label, _hint;
    Ref<Graphic> _caret;

    bool _isTyping = false;
    size_t _place = 0;     // where the caret is, in bytes of _text
    glm::vec2 _scroll{0};  // The text is moved so far to the left and up, which keeps the caret in view.
    double _blinkStart = 0;
    Subscription _onText, _onKey, _onFocus;
};

}  // namespace engine

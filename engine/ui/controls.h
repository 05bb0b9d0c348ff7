#pragma once
// Controls that the player presses, slides and scrolls. They have no look of their own, but move and switch the
// elements that their template gives them.
//
// Values that code sets raise the same event as those that the player sets, unless it says Notify::No.
#include "engine/ui/graphic.h"
#include "engine/ui/pointers.h"

namespace engine {

enum class Notify : uint8_t { Yes, No };

class Control : public UiComponent, public ITakesPresses {
    REFLECTED(Control, UiComponent, ITakesPresses)
    static void Describe(Fields<Control>& fields);

public:
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    // Takes the groups above it into account.
    bool TakesPresses() const override;

private:
    bool _isInteractable = true;
};

// Raises its event when a finger presses it and lifts while still over it.
class PushButton : public Control, public IClickHandler {
    REFLECTED(PushButton, Control, IClickHandler)

public:
    Event<> OnPushed;

    void Push();  // acts like a finger, so it does nothing while the button takes no presses
    void OnClick(PointerEvent&) override { Push(); }
};

// A switch that is on or off.
class Toggle : public Control, public IClickHandler {
    REFLECTED(Toggle, Control, IClickHandler)
    static void Describe(Fields<Toggle>& fields);

public:
    Event<bool> OnChanged;

    bool IsOn() const { return _isOn; }
    void SetOn(bool isOn, Notify notify = Notify::Yes);
    void OnClick(PointerEvent& event) override;

protected:
    void OnEnable() override { Show(); }

private:
    void Show();

    bool _isOn = false;
    Ref<SceneObject> _onObject, _offObject;  // each is active in one of the two states
};

// Lets the player choose a value on a line from left to right or from bottom to top. The slider sets the anchors of its
// handle and its bar, so the rectangle above these must be as long as the line.
class Slider : public Control, public IPressHandler, public IDragHandler {
    REFLECTED(Slider, Control, IPressHandler, IDragHandler)
    static void Describe(Fields<Slider>& fields);

public:
    Event<float> OnChanged;

    float GetValue() const { return _value; }
    void SetValue(float value, Notify notify = Notify::Yes);  // clamped
    void SetRange(float min, float max);

    void OnPress(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override { event.usesDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;

protected:
    void OnEnable() override { Show(); }

private:
    void MoveTo(const PointerEvent& event);
    void Show();

    Axis _axis = Axis::Horizontal;
    float _min = 0, _max = 1, _value = 0;
    Ref<RectTransform> _handle, _bar;
};

// Shows which part of a list is seen, and scrolls it. The rectangle above its handle is as long as the whole bar.
class ScrollBar : public Control, public IPressHandler, public IDragHandler {
    REFLECTED(ScrollBar, Control, IPressHandler, IDragHandler)
    static void Describe(Fields<ScrollBar>& fields);

public:
    Event<float> OnChanged;

    float GetValue() const { return _value; }  // 0 left or bottom, 1 right or top
    void SetValue(float value, Notify notify = Notify::Yes);
    float GetSize() const { return _size; }  // the share of the list that is seen
    void SetSize(float size);

    void OnPress(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override { event.usesDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;

protected:
    void OnEnable() override { Show(); }

private:
    float GetShare(const PointerEvent& event) const;  // where the finger is, from 0 to 1
    void Show();

    Axis _axis = Axis::Vertical;
    float _value = 1, _size = 0.3f;
    Ref<RectTransform> _handle;
    float _grip = 0;  // the distance from the finger to the handle's start
};

}  // namespace engine

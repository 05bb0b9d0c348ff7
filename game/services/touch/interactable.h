#pragma once
// Feels the player's fingers: the base of every element of a screen, and of things in the world that can be touched. The
// InputManager tells it what they do, and it tells whoever subscribes. The order of a tap: OnPointerDown, OnPointerHold
// when it lasts, OnPointerUp, OnPointerClick. A finger that slides off ends the press there.
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointers.h"
#include "game/services/touch/touch.h"

namespace game {

class Interactable : public Component, public ITakesPresses {
    REFLECTED(Interactable, Component, ITakesPresses)
    static void Describe(Fields<Interactable>& fields);

public:
    // A subscriber that fails costs the player neither the others nor the click.
    Event<> OnPointerEnter{Failures::Logged}, OnPointerMove{Failures::Logged}, OnPointerExit{Failures::Logged},
        OnPointerDown{Failures::Logged}, OnPointerDrag{Failures::Logged}, OnPointerHold{Failures::Logged},
        OnPointerUp{Failures::Logged}, OnPointerClick{Failures::Logged};
    Event<bool> OnInteractionAvailabilityChanged{Failures::Logged};  // also when it is set to what it was

    bool IsInteractable() const { return _isInteractable; }
    // Off: it feels nothing, and a press that has begun stands still.
    virtual void SetIsInteractable(bool isInteractable);
    virtual void SetActive(bool isActive);
    bool TakesPresses() const override { return _isInteractable; }
    bool LooksAvailable() const override { return _isInteractable; }
    virtual bool IsButton() const { return false; }
    virtual bool Pays() const { return false; }  // A press may cost the player something.

    // What the finger did last, for those who are told.
    const InputData& GetInputData() const { return _inputData; }

    // ---- called by the InputManager

    virtual void PointerEnter(const InputData& data);
    virtual void PointerMove(const InputData& data);
    virtual void PointerExit(const InputData& data);
    virtual void PointerDown(const InputData& data);
    virtual void PointerDrag(const InputData& data);
    virtual void PointerHold(const InputData& data);
    // A release over it is a click. So is one elsewhere when the finger hardly moved.
    virtual void PointerUp(const InputData& data, bool isOverlapped);
    virtual void PointerClick(const InputData& data);
    // The finger is busy with something else: no click.
    void CancelPress(const InputData& data);

    // ---- each of these removes all subscribers of one event

    void ClearOnPointerEnterEvent() { Clear(OnPointerEnter); }
    void ClearOnPointerMoveEvent() { Clear(OnPointerMove); }
    void ClearOnPointerExitEvent() { Clear(OnPointerExit); }
    void ClearOnPointerPressEvent() { Clear(OnPointerDown); }
    void ClearOnPointerDragEvent() { Clear(OnPointerDrag); }
    void ClearOnPointerHoldEvent() { Clear(OnPointerHold); }
    void ClearOnPointerReleaseEvent() { Clear(OnPointerUp); }
    void ClearOnPointerClickEvent() { Clear(OnPointerClick); }
    void ClearAllPointerEvent();  // OnInteractionAvailabilityChanged keeps its subscribers.

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    static void Clear(Event<>& event) { const Event<> dropped = std::move(event); }
    bool EndPress(const InputData& data);
    void PointerExitHandle();

    bool _isInteractable = true;
    float _clickThresholdOffset = 5;  // pixels
    float _holdThresholdTime = 1;     // seconds, whatever the time scale

    bool _isPress = false;
    bool _isHold = false;  // told of this press
    bool _isMove = false;  // the finger is over it
    float _pressTime = 0;
    InputData _inputData;
    Subscription _exitHandle;  // It ends a press when the finger slides off.
};

}  // namespace game

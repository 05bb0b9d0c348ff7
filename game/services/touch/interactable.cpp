/*
 * Keeps the press state of one touchable element and raises its events. PointerDown begins a
 * press, OnUpdate measures it for the hold, and release, cancel and sliding off all end it through
 * EndPress, which tells whether there was a press to end. The pointer events carry no data, so
 * each handler stores the sample in _inputData before it raises.
 */
#include "game/services/touch/interactable.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/press_look.h"

namespace game {

REGISTER(Interactable)
void Interactable::Describe(Fields<Interactable>& fields) {
    FIELDS(_isInteractable, _clickThresholdOffset, _holdThresholdTime);
}

void Interactable::SetIsInteractable(bool isInteractable) {
    _isInteractable = isInteractable;
    PressLook::Refresh(GetObject());
    OnInteractionAvailabilityChanged.Raise(isInteractable);
}

void Interactable::SetActive(bool isActive) { GetObject().SetActive(isActive); }

void Interactable::PointerEnter(const InputData& data) {
    _inputData = data;
    if (!_isInteractable) return;
    _isMove = true;
    OnPointerEnter.Raise();
}

void Interactable::PointerMove(const InputData& data) {
    if (!_isInteractable || !_isMove) return;
    _inputData = data;
    OnPointerMove.Raise();
}

void Interactable::PointerExit(const InputData& data) {
    if (!_isInteractable) return;
    _isMove = false;
    _inputData = data;
    OnPointerExit.Raise();
}

void Interactable::PointerExitHandle() {
    _exitHandle.Unsubscribe();
    // A copy goes in, because the handlers take a reference and write to _inputData themselves.
    // Sliding off counts as not overlapped, so it clicks only when the finger has hardly moved, as
    // at the very edge.
    PointerUp(InputData(_inputData), false);
}

void Interactable::PointerDown(const InputData& data) {
    if (!TakesPresses()) return;
    _pressTime = 0;
    _isPress = true;
    _inputData = data;
    // A subscriber may destroy this element during the event. The reference is then empty, and the
    // line after it touches no member.
    const Ref<Interactable> self = this;
    OnPointerDown.Raise();
    // One subscription may serve several presses, since a normal release leaves it in place. An
    // exit without a press then does nothing, as EndPress returns false.
    if (self && !_exitHandle) _exitHandle = OnPointerExit.Subscribe([this] { PointerExitHandle(); });
}

void Interactable::PointerDrag(const InputData& data) {
    if (!_isInteractable || !_isPress) return;
    _inputData = data;
    OnPointerDrag.Raise();
}

void Interactable::PointerHold(const InputData& data) {
    if (!_isInteractable) return;
    _isHold = true;
    _inputData = data;
    OnPointerHold.Raise();
}

void Interactable::PointerUp(const InputData& data, bool isOverlapped) {
    // With the default threshold of 5, a release elsewhere is a click after 4 pixels but not after
    // 6. Without a touch record the finger counts as unmoved.
    const float distance = data.touch ? glm::length(data.touch->AbsoluteDelta()) : 0;
    if (EndPress(data) && (isOverlapped || distance <= _clickThresholdOffset)) PointerClick(data);
}

void Interactable::CancelPress(const InputData& data) { EndPress(data); }

bool Interactable::EndPress(const InputData& data) {
    // The press is over also when nobody is told of it. Otherwise the next touch elsewhere would make it a click.
    const bool wasPressed = std::exchange(_isPress, false);
    _isHold = false;
    _pressTime = 0;
    if (!_isInteractable || !wasPressed) return false;
    _inputData = data;
    OnPointerUp.Raise();
    return true;
}

void Interactable::PointerClick(const InputData& data) {
    if (!_isInteractable) return;
    _inputData = data;
    OnPointerClick.Raise();
}

void Interactable::ClearAllPointerEvent() {
    for (Event<>* event : {&OnPointerEnter, &OnPointerMove, &OnPointerExit, &OnPointerDown, &OnPointerUp,
                           &OnPointerDrag, &OnPointerHold, &OnPointerClick})
        Clear(*event);
}

void Interactable::OnUpdate() {
    if (!_isInteractable || !_isPress) return;
    _pressTime += Clock::Current().GetUnscaledDelta();
    // The flag limits the hold to one per press. With a threshold of 1 and frames of 0.4 seconds,
    // it comes in the third frame, at 1.2.
    if (!_isHold && _pressTime >= _holdThresholdTime) PointerHold(InputData(_inputData));
}

// Nobody is told, and a release that comes later finds no press and makes no click.
void Interactable::OnDisable() { _isPress = _isHold = _isMove = false; }

}  // namespace game

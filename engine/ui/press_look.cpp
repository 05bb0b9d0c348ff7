/*
 * Tints and shrinks an element while it is pressed, and tints it differently while it looks
 * unavailable. The pointer events only set _isPressed and _isOver; Show derives the look from them
 * and from the ITakesPresses on the same object. Nothing here watches that component, so Refresh
 * must be called when its answer changes.
 */
#include "engine/ui/press_look.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(PressLook)
void PressLook::Describe(Fields<PressLook>& fields) {
    fields("target", &PressLook::_target);
    fields("pressedTint", &PressLook::_pressedTint);
    fields("disabledTint", &PressLook::_disabledTint);
    fields("pressedScale", &PressLook::_pressedScale);
}

void PressLook::Refresh(const SceneObject& object) {
    for (PressLook* look : object.GetComponentsInChildren<PressLook>()) look->Show();
}

void PressLook::SetTints(const Color& pressed, const Color& disabled) {
    _pressedTint = pressed;
    _disabledTint = disabled;
    Show();
}
void PressLook::SetTarget(Graphic* target) {
    // Clears the tint while the old target is still known; nothing would reset it later.
    Tint(Color::White);
    _target = target;
    Show();
}

void PressLook::OnPress(PointerEvent&) {
    // A look enabled under a resting mouse has had no OnEnter, so the press sets _isOver, too.
    _isPressed = _isOver = true;
    Show();
}
void PressLook::OnRelease(PointerEvent&) {
    _isPressed = false;
    Show();
}
void PressLook::OnEnter(PointerEvent&) {
    _isOver = true;
    Show();
}
void PressLook::OnExit(PointerEvent&) {
    _isOver = false;
    Show();
}

void PressLook::OnEnable() { Show(); }
void PressLook::OnDisable() {
    _isPressed = false;
    Show();
    // Finishes the way back to the rest scale at once.
    _tween.Complete();
}

void PressLook::Show() {
    const auto* taker = GetObject().GetComponent<ITakesPresses>();
    const bool isDisabled = taker && !taker->LooksAvailable();
    // An element that refuses presses only for a moment shows neither tint.
    const bool looksPressed = _isPressed && _isOver && (!taker || taker->TakesPresses());
    Tint(isDisabled ? _disabledTint : looksPressed ? _pressedTint : Color::White);
    if (looksPressed == _looksPressed || _pressedScale == 1) return;
    _looksPressed = looksPressed;
    if (looksPressed) {
        // A rest scale read in mid-animation would shrink the element with every quick press.
        _tween.Complete();  // of the last press
        _restScale = GetTransform().GetLocalScale();
        ScaleTo(_pressedScale, 0.06f, Ease::OutQuad);
    } else {
        ScaleTo(1, 0.25f, Ease::OutBack);
    }
}

void PressLook::Tint(const Color& tint) {
    if (_target) return _target->SetTint(tint);
    // Includes inactive graphics, which would otherwise appear later with an old tint.
    for (Graphic* graphic : GetObject().GetComponentsInChildren<Graphic>(Inactive::Include)) graphic->SetTint(tint);
}

void PressLook::ScaleTo(float share, float seconds, Ease ease) {
    _tween.Kill();
    _tween =
        Tween::To(GetTransform(), &Transform::GetLocalScale, &Transform::SetLocalScale, _restScale * share, seconds)
            .With(ease)
            .Unscaled();
}

}  // namespace engine

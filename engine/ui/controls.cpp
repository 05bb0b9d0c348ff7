/*
 * Turns presses and drags into values and moves or switches the elements that show them. A
 * finger's position becomes a share of a line, the setter clamps and stores the value, Show
 * updates the elements, and then the event is raised. A value that doesn't change stops in the
 * setter, so dragging on past an end raises nothing.
 */
#include "engine/ui/controls.h"

#include <algorithm>
#include <cmath>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/groups.h"
#include "engine/ui/press_look.h"

namespace engine {

REGISTER(Control)
REGISTER(PushButton)
REGISTER(Toggle)
REGISTER(Slider)
REGISTER(ScrollBar)

// ---- Control

void Control::Describe(Fields<Control>& fields) { fields("interactable", &Control::_isInteractable); }

void Control::SetInteractable(bool isInteractable) {
    if (isInteractable == _isInteractable) return;
    _isInteractable = isInteractable;
    PressLook::Refresh(GetObject());
}

bool Control::TakesPresses() const { return _isInteractable && AlphaGroup::IsInteractable(GetObject()); }

// ---- PushButton

void PushButton::Push() {
    // TakesPresses doesn't look at whether the button is active and enabled, so that is asked
    // separately.
    if (TakesPresses() && IsActiveAndEnabled()) OnPushed.Raise();
}

// ---- Toggle

void Toggle::Describe(Fields<Toggle>& fields) {
    fields("isOn", &Toggle::_isOn);
    fields("onObject", &Toggle::_onObject);
    fields("offObject", &Toggle::_offObject);
}

void Toggle::SetOn(bool isOn, Notify notify) {
    if (isOn == _isOn) return;
    _isOn = isOn;
    // Comes before the event, so that listeners find the new state both stored and shown.
    Show();
    if (notify == Notify::Yes) OnChanged.Raise(_isOn);
}

void Toggle::OnClick(PointerEvent&) {
    if (TakesPresses()) SetOn(!_isOn);
}

void Toggle::Show() {
    if (_onObject) _onObject->SetActive(_isOn);
    if (_offObject) _offObject->SetActive(!_isOn);
}

// ---- Slider

namespace {

// Lets a rectangle cover a part of its parent along an axis.
void Cover(RectTransform* rect, Axis axis, float from, float to) {
    if (!rect) return;
    glm::vec2 min = rect->GetAnchorMin(), max = rect->GetAnchorMax();
    min[int(axis)] = from;
    max[int(axis)] = to;
    rect->SetAnchors(min, max);
}

// Where a point of the screen lies along a rectangle, 0 to 1; beyond its ends it goes on.
float GetShareOf(const RectTransform& rect, Axis axis, glm::vec2 screenPoint) {
    const Rect area = rect.GetRect();
    const float length = area.GetSize()[int(axis)];
    // Local x from -100 to 100 with the point at 50 gives (50 + 100) / 200 = 0.75. An empty
    // rectangle gives 0 instead of dividing by zero.
    return length > 0 ? (rect.ScreenToLocal(screenPoint)[int(axis)] - area.min[int(axis)]) / length : 0;
}

}  // namespace

void Slider::Describe(Fields<Slider>& fields) {
    fields("axis", &Slider::_axis);
    fields("min", &Slider::_min);
    fields("max", &Slider::_max);
    fields("value", &Slider::_value);
    fields("handle", &Slider::_handle);
    fields("bar", &Slider::_bar);
}

void Slider::SetValue(float value, Notify notify) {
    // The inner max keeps the bounds in order, which std::clamp requires, even if _max is below
    // _min.
    value = std::clamp(value, _min, std::max(_min, _max));
    if (value == _value) return;
    _value = value;
    Show();
    if (notify == Notify::Yes) OnChanged.Raise(_value);
}
void Slider::SetRange(float min, float max) {
    _min = min;
    _max = max;
    SetValue(_value);
    // The same value has another share in a new range, and SetValue shows nothing when the value
    // stays.
    Show();
}

void Slider::OnPress(PointerEvent& event) { MoveTo(event); }
void Slider::OnDrag(PointerEvent& event) { MoveTo(event); }

void Slider::MoveTo(const PointerEvent& event) {
    // The line is the rectangle above the handle, or above the bar if there is no handle; failing
    // both, the slider's own.
    const RectTransform* part = _handle ? _handle.Get() : _bar.Get();
    const RectTransform* way = part ? part->GetParentRect() : nullptr;
    if (!TakesPresses()) return;
    SetValue(std::lerp(_min, _max, std::clamp(GetShareOf(way ? *way : GetRect(), _axis, event.position), 0.f, 1.f)));
}

void Slider::Show() {
    const float share = _max > _min ? (_value - _min) / (_max - _min) : 0;
    Cover(_handle.Get(), _axis, share, share);
    Cover(_bar.Get(), _axis, 0, share);
}

// ---- ScrollBar

void ScrollBar::Describe(Fields<ScrollBar>& fields) {
    fields("axis", &ScrollBar::_axis);
    fields("value", &ScrollBar::_value);
    fields("size", &ScrollBar::_size);
    fields("handle", &ScrollBar::_handle);
}

void ScrollBar::SetValue(float value, Notify notify) {
    value = std::clamp(value, 0.f, 1.f);
    if (value == _value) return;
    _value = value;
    Show();
    if (notify == Notify::Yes) OnChanged.Raise(_value);
}
void ScrollBar::SetSize(float size) {
    size = std::clamp(size, 0.f, 1.f);
    if (size == _size) return;
    _size = size;
    Show();
}

float ScrollBar::GetShare(const PointerEvent& event) const {
    const RectTransform* way = _handle ? _handle->GetParentRect() : nullptr;
    return GetShareOf(way ? *way : GetRect(), _axis, event.position);
}

void ScrollBar::OnPress(PointerEvent& event) {
    const float start = _value * (1 - _size);
    _grip = start - GetShare(event);
    // With value 1 and size 0.3 the handle starts at 0.7. A finger at 0.8 gives a grip of -0.1,
    // and the value stays 1. A finger at 0.2 gives 0.5, which is outside, so the grip becomes
    // -0.15 and the handle centres on the finger.
    if (_grip > 0 || _grip < -_size) _grip = -_size / 2;  // beside the handle: it jumps below the finger
    OnDrag(event);
}
void ScrollBar::OnDrag(PointerEvent& event) {
    // At size 1 the handle has no way to go, and the division would be by zero.
    if (TakesPresses() && _size < 1) SetValue((GetShare(event) + _grip) / (1 - _size));
}

void ScrollBar::Show() {
    // The value is a share of the way left free by the handle: 0.5 with size 0.3 covers 0.35 to
    // 0.65.
    const float start = _value * (1 - _size);
    Cover(_handle.Get(), _axis, start, start + _size);
}

}  // namespace engine

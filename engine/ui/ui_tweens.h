#pragma once
// Fading, colouring, filling and sliding elements over time; see engine/tween/tween.h. Elements also scale and turn like
// any object: engine/tween/transform_tweens.h.
#include "engine/tween/transform_tweens.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"

namespace engine {

inline Tween FadeTo(AlphaGroup& group, float alpha, float seconds) {
    return Tween::To(group, &AlphaGroup::GetAlpha, &AlphaGroup::SetAlpha, alpha, seconds);
}
// An image or a text; its colour may change meanwhile.
inline Tween FadeTo(Graphic& graphic, float alpha, float seconds) {
    return Tween::To(
        graphic, [](const Graphic& shown) { return shown.GetColor().a; }, &Graphic::SetAlpha, alpha, seconds);
}
inline Tween ColorTo(Graphic& graphic, const Color& color, float seconds) {
    return Tween::To(graphic, &Graphic::GetColor, &Graphic::SetColor, color, seconds);
}
inline Tween FillTo(Image& image, float amount, float seconds) {
    return Tween::To(image, &Image::GetFillAmount, &Image::SetFillAmount, amount, seconds);
}

inline Tween SlideTo(RectTransform& rect, glm::vec2 anchoredPosition, float seconds) {
    return Tween::To(rect, &RectTransform::GetAnchoredPosition, &RectTransform::SetAnchoredPosition, anchoredPosition,
                     seconds);
}
// Along one axis; the other one may have a tween of its own.
inline Tween SlideTo(RectTransform& rect, Axis axis, float anchoredPosition, float seconds) {
    const int i = int(axis);
    return Tween::To(
        rect, [i](const RectTransform& moved) { return moved.GetAnchoredPosition()[i]; },
        [i](RectTransform& moved, float value) {
            glm::vec2 position = moved.GetAnchoredPosition();
            position[i] = value;
            moved.SetAnchoredPosition(position);
        },
        anchoredPosition, seconds);
}

}  // namespace engine

/*
 * Shows a short message at a point, kept inside the canvas, then lets it rise, fade and return to
 * its owner. The tween's last call deactivates the object, and that leads to OnDisable, which
 * releases it.
 */
#include "game/ui/animations/floating_label.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_tweens.h"
#include "game/presentation/audio/audio_manager.h"

namespace game {

REGISTER(FloatingLabel)
REGISTER(NotEnoughCurrencyFloatingAnimation)
REGISTER(NotEnoughCardsFloatingAnimation)
void FloatingLabel::Describe(Fields<FloatingLabel>& fields) {
    FIELDS(_alphaGroup, _rect, _duration, _fadeOutPortion, _yMove, _startScale);
}

void FloatingLabel::Initialize(SceneObject& parent, const glm::vec3& position) {
    GetObject().SetParent(&parent);
    _rect->SetPosition(position);
    // Clamping has to measure the label at full size, not at the start scale or one left from an
    // earlier use.
    _rect->SetLocalScale(glm::vec3(1));
    UiClampExtensions::ClampInsideCanvas(*_rect);

    Legacy::AudioManager::Play("UI_Refused");
    _alphaGroup->SetAlpha(1);
    _rect->SetLocalScale(glm::vec3(_startScale));
    // With a duration of 1 and a portion of 0.3 it rises for 0.7 seconds and then fades for 0.3.
    const float fade = _duration * _fadeOutPortion, rise = _duration - fade;
    // Read after clamping, so that the rise starts from the corrected place.
    const float top = _rect->GetAnchoredPosition().y + _yMove;
    _tween.Kill();
    _tween = TweenSequence(*this)
                 .Append(ScaleTo(*_rect, 1, rise).With(Ease::OutBack))
                 .Join(SlideTo(*_rect, Axis::Vertical, top, rise).With(Ease::OutCubic))
                 .Append(FadeTo(*_alphaGroup, 0, fade).With(Ease::InQuad))
                 .Call([this] { GetObject().SetActive(false); });
}

// Also covers a label that is disabled halfway: the tween must not go on once it is released.
void FloatingLabel::OnDisable() {
    _tween.Kill();
    Release();
}

void UiClampExtensions::ClampInsideCanvas(RectTransform& rect) {
    const Canvas* canvas = Canvas::FindAbove(rect.GetObject());
    if (!canvas) return;
    const glm::vec3 offset = CalculateClampOffset(rect.GetWorldCorners(), canvas->GetRect().GetWorldCorners());
    rect.SetPosition(rect.GetPosition() + offset);
}

glm::vec3 UiClampExtensions::CalculateClampOffset(const std::array<glm::vec3, 4>& target,
                                                  const std::array<glm::vec3, 4>& canvas) {
    glm::vec3 offset(0);
    for (int axis = 0; axis < 2; ++axis) {
        // For a canvas from 0 to 100, a target from 90 to 120 gets -20. One from -20 to 130 gets
        // +20, as the lower edge is tested first.
        if (target[0][axis] < canvas[0][axis])
            offset[axis] = canvas[0][axis] - target[0][axis];
        else if (target[2][axis] > canvas[2][axis])
            offset[axis] = canvas[2][axis] - target[2][axis];
    }
    return offset;
}

}  // namespace game

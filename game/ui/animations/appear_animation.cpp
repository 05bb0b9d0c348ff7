/*
 * Replays a springy growth to full size on every enable, in unscaled time so that a paused game
 * doesn't hold it up.
 */
#include "game/ui/animations/appear_animation.h"

#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"

namespace game {

REGISTER(AppearAnimation)

void AppearAnimation::Describe(Fields<AppearAnimation>& fields) { FIELDS(_startScale, _duration); }

void AppearAnimation::OnEnable() {
    // A tween left from the last enable would fight over the scale.
    _tween.Kill();
    GetTransform().SetLocalScale(glm::vec3(_startScale));
    _tween = ScaleTo(GetTransform(), 1, _duration).With(Ease::OutBack).Unscaled();
}

}  // namespace game

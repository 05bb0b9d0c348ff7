/*
 * Starts the object at a reduced scale on each enable and tweens it to 1 with a slight overshoot,
 * unaffected by the game's time scale.
 */
#include "game/ui/appear_animation.h"

#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"

namespace game {

REGISTER(AppearAnimation)

void AppearAnimation::Describe(Fields<AppearAnimation>& fields) {
    fields("_startScale", &AppearAnimation::_startScale)("_duration", &AppearAnimation::_duration);
}

void AppearAnimation::OnEnable() {
    // Ends an unfinished tween before the scale is reset.
    _tween.Kill();
    GetTransform().SetLocalScale(glm::vec3(_startScale));
    _tween = ScaleTo(GetTransform(), 1, _duration).With(Ease::OutBack).Unscaled();
}

}  // namespace game

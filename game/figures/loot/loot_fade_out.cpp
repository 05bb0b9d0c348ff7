/*
 * Waits until only the fade's duration is left before the timed release, then scales the model's
 * parent down to nothing, and restores its full size when disabled.
 */
#include "game/figures/loot/loot_fade_out.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"

namespace game {

REGISTER(LootFadeOut)
void LootFadeOut::Describe(Fields<LootFadeOut>& fields) { FIELDS(_itemInstance, _model, _duration); }

void LootFadeOut::OnEnable() {
    // Loot that stays has a release time of 0 and so never shrinks.
    if (_itemInstance->ReleaseTime() > _duration) StartSequence(Shrink());
}

void LootFadeOut::OnDisable() {
    _shrinking.Kill();
    _model->SetLocalScale(vec3(1));
}

Task<> LootFadeOut::Shrink() {
    // With a release after 5 s and a fade of 0.5 s, the shrinking starts after 4.5 s.
    co_await Seconds(_itemInstance->ReleaseTime() - _duration);
    _shrinking = ScaleTo(*_model, 0.f, _duration).With(Ease::InOutSine);
}

}  // namespace game

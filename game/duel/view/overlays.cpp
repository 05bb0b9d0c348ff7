/*
 * Each overlay kills its running tween before it starts another, so quick switches on and off do
 * not pull at the same value together.
 */
#include "game/duel/view/overlays.h"

#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/ui_tweens.h"

namespace game::Legacy {

REGISTER(HideOverlay)
REGISTER(Fade)

void HideOverlay::Describe(Fields<HideOverlay>& fields) { FIELDS(duration); }

void HideOverlay::Activate(bool active) {
    _scaling.Kill();
    _scaling = ScaleTo(GetTransform(), active ? vec3(1) : vec3(0, 0, 1), duration).With(Ease::Linear);
}

void Fade::Describe(Fields<Fade>& fields) { FIELDS(_transitOverlay); }

void Fade::Activate(bool on) {
    constexpr float Duration = 0.2f;  // seconds
    _fading.Kill();
    _fading = FadeTo(*_transitOverlay, on ? 1.f : 0.f, Duration).With(Ease::Linear);
    // Takes effect at once, while the fade still has its 0.2 seconds to run.
    _transitOverlay->SetCatchesPointers(on);
}

}  // namespace game::Legacy

#include "game/duel/view/camera_shaking.h"

#include "engine/animation/animator.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/duel/view/scene_singleton.h"
#include "game/walls/match/wall_impact_fx.h"

namespace game::Legacy {

namespace {
constexpr const char* Id = "CameraShaking";
}

REGISTER(CameraShaking)
void CameraShaking::Describe(Fields<CameraShaking>& fields) { FIELDS(_anim); }

void CameraShaking::OnCreate() {
    BecomeSingleton(*this, Id);
    WhileAlive(WallImpactFX::OnHeavyHit().Subscribe([] { Shake(1); }));
}

CameraShaking* CameraShaking::Instance() { return FindSingleton<CameraShaking>(Id); }

void CameraShaking::Shake(int index) {
    if (CameraShaking* shaking = Instance()) shaking->StartSequence(shaking->Play(index));
}

// Where several shakes overlap, the last change of the parameter counts.
Task<> CameraShaking::Play(int index) {
    constexpr double Seen = 0.1;  // seconds, until the animator has surely begun
    _anim->SetInt("Shake", index);
    co_await Seconds(Seen);
    _anim->SetInt("Shake", -1);
}

}  // namespace game::Legacy

/*
 * Picks and starts a fighter's victory pose and moves the props that go with some poses. Play
 * draws between a weapon pose and a basic animation and hands the resulting type to the animator.
 * Events that come back while the animation runs start the turning rocket or the flying golf ball.
 * The place in the order lives in the application's container, not in the component, so the next
 * duel goes on from there.
 */
#include "game/duel/fighters/win_animation.h"

#include "engine/animation/animator.h"
#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/transform_tweens.h"
#include "game/figures/animator_events_listener.h"
#include "game/items/equipment/equipments_manager.h"

namespace game::Legacy {

static constexpr int BasicAnimations = 3;

// Where the wins of this run are in their order, over all duels.
class WinOrder : public Object {
    REFLECTED(WinOrder, Object)
public:
    int BasicAnimationIndex = 0;
    int WeaponAnimationIndex = 0;
};
REGISTER(WinOrder)

void WeaponWinPose::Describe(Fields<WeaponWinPose>& fields) { FIELDS(slot, hand, prop, position, rotation); }

REGISTER(WinAnimation)
void WinAnimation::Describe(Fields<WinAnimation>& fields) {
    FIELDS(_anim, _animatorEventsListener, _weaponContainer, _weaponPoses, _weaponAnimationChance);
    FIELDS(_rocketWinAnimationPoint, _golfBall, _golfBallFlyAngle, _golfBallFlyDistance, _golfBallFlyDuration);
}

void WinAnimation::OnEnable() {
    if (!_animatorEventsListener) return;
    WhileEnabled(_animatorEventsListener->OnEventReceived.Subscribe(
        [this](const std::string& animationKey) { OnEventReceived(animationKey); }));
}

void WinAnimation::OnDisable() {
    // The rocket's turn loops without an end of its own, so it has to be killed here.
    _rotateRocketTween.Kill();
    _golfBallTween.Kill();
}

void WinAnimation::Play() {
    int type = Random::Current().looks.Fraction() < _weaponAnimationChance ? TakeWeaponPose() : 0;
    if (type == 0) {
        int& index = Application::Current().container->GetOrRegister<WinOrder>().BasicAnimationIndex;
        // The index keeps the type just played: 0 gives 1, then come 2 and 3, and 3 % 3 + 1 starts
        // again at 1.
        type = index = index % BasicAnimations + 1;
    }
    _anim->SetInt("WinType", type);
    _anim->SetTrigger("Win");
}

int WinAnimation::TakeWeaponPose() {
    int& next = Application::Current().container->GetOrRegister<WinOrder>().WeaponAnimationIndex;
    const int count = static_cast<int>(_weaponPoses.size());
    // Goes on after the pose tried last and looks at each pose at most once. Without poses the
    // loop doesn't run, so there is no division by zero.
    for (int attempt = 0; attempt < count; ++attempt) {
        const int index = next++ % count;
        const WeaponWinPose& pose = _weaponPoses[index];
        const int32_t weapon = _equipmentsManager->GetEquippedItemId(*pose.slot);
        if (weapon == 0) continue;
        _weaponContainer->SetActive(true);
        if (pose.hand) _weaponContainer->SetParent(pose.hand.Get());
        _weaponContainer->GetTransform().SetLocalPosition(pose.position);
        _weaponContainer->GetTransform().SetLocalEulerAngles(pose.rotation);
        if (pose.prop) pose.prop->SetActive(true);
        _equipmentsManager->EquipItem(TypeOf<FakeWeaponAttribute>(), weapon);
        // Pose 0 gives 4, so the order of the poses must match the animator's types.
        return BasicAnimations + 1 + index;
    }
    return 0;
}

void WinAnimation::OnEventReceived(const std::string& animationKey) {
    if (animationKey == "Rocket Rotate") {
        _rotateRocketTween.Kill();
        _rotateRocketTween = Turn(*_rocketWinAnimationPoint, {0, 360, 0}, 2).With(Ease::Linear).Loop();
    } else if (animationKey == "Punch Ball") {
        _golfBallTween.Kill();
        const float angle = glm::radians(_golfBallFlyAngle);
        // With 40 degrees and a distance of 15 the ball goes about 11.5 towards negative x and 9.6
        // up, from where it is when the event comes.
        const vec3 way = vec3(-std::cos(angle), std::sin(angle), 0) * _golfBallFlyDistance;
        _golfBallTween = MoveTo(*_golfBall, _golfBall->GetPosition() + way, _golfBallFlyDuration).With(Ease::OutQuad);
    }
}

}  // namespace game::Legacy

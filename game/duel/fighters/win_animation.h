#pragma once
// How a fighter celebrates: by one of the basic animations, one after the other, or by a pose with one of his weapons.
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace engine {
class Animator;
}

namespace game {
class AnimatorEventsListener;
class EquipmentsManager;
}  // namespace game

namespace game::Legacy {

// One that needs a weapon.
struct WeaponWinPose {
    const Type* slot = nullptr;  // where he must have one
    Ref<SceneObject> hand;       // that holds it; none: the one that always does
    vec3 position{0}, rotation{0};
    Ref<SceneObject> prop;  // seen with it

    static void Describe(Fields<WeaponWinPose>& fields);
};

class WinAnimation : public Component {
    REFLECTED(WinAnimation, Component)
    static void Describe(Fields<WinAnimation>& fields);

public:
    void Play();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager); }
    // The type for the animator, or 0 when he has no weapon.
    int TakeWeaponPose();
    void OnEventReceived(const std::string& animationKey);

    EquipmentsManager* _equipmentsManager = nullptr;
    Ref<Animator> _anim;
    Ref<AnimatorEventsListener> _animatorEventsListener;  // none: nothing turns or flies
    Ref<SceneObject> _weaponContainer;
    float _weaponAnimationChance = 0.3f;
    std::vector<WeaponWinPose> _weaponPoses;  // the animator's types from 4 on

    Ref<Transform> _rocketWinAnimationPoint;  // turns round a finger
    Ref<Transform> _golfBall;
    float _golfBallFlyAngle = 40;  // degrees
    float _golfBallFlyDistance = 15;
    float _golfBallFlyDuration = 1;  // seconds
    Tween _rotateRocketTween, _golfBallTween;
};

}  // namespace game::Legacy

#pragma once
// Time slows down and lightning strikes when a shot in the head knocks the opponent out.
#include "engine/scene/component.h"
#include "engine/space/curve.h"
#include "game/names.h"

namespace game {
class LightningController;
}

namespace game::Legacy {

class TimeLightControl : public Component {
    REFLECTED(TimeLightControl, Component)
    static void Describe(Fields<TimeLightControl>& fields);

public:
    static TimeLightControl* Instance();  // of the duel that goes on, or none

    bool EnemyHeadShot = false;  // the hit that is being watched was one
    void HeadShot();

protected:
    void OnCreate() override;
    void OnDisable() override { RestoreTime(); }

private:
    Task<> PlayTime();
    void RestoreTime();

    Curve _timeCurve;  // of the time scale, over game time
    Ref<LightningController> _lightningController;
    Ref<Transform> _flashPoint;
    bool _isSlow = false;
    float _fixedStep = 0;  // the usual one
};

}  // namespace game::Legacy

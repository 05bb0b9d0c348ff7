#pragma once
// One of the two fighters of a duel: he stands, runs behind his cover, aims, falls and celebrates as he is told.
#include "engine/space/math.h"
#include "game/core/scene_object_instance.h"

namespace game::Legacy {

enum class UnitPhase : int32_t { Move, Aim, GotHit, Idle, Win };

class Unit : public AttributableSceneObjectInstance {
    REFLECTED(Unit, AttributableSceneObjectInstance)
public:
    Event<Unit&> OnDead;

    UnitPhase Phase() const { return _phase; }
    bool IsEnemy() const { return _isEnemy; }
    void SetPhase(UnitPhase phase) { _phase = phase; }
    // -1 to 1 on each axis: x runs sideways, y is the posture. `freezed`: he stops.
    void SetMoveDirection(vec2 /*moveDir*/, bool /*freezed*/) {}
    // Degrees: x pitch, y yaw.
    void SetAimRotation(vec2 /*aimRot*/) {}

private:
    UnitPhase _phase = UnitPhase::Idle;
    bool _isEnemy = false;
};

}  // namespace game::Legacy

#pragma once
// One of the two fighters of a duel: he stands, runs behind his cover, aims, falls and celebrates as he is told.
#include "engine/space/curve.h"
#include "engine/space/math.h"
#include "engine/tasks/sequences.h"
#include "game/core/scene_object_instance.h"

namespace engine {
class Animator;
class Ragdoll;
}  // namespace engine

namespace game {
class ConnectionManager;
class DataManager;
class TokensManager;
}  // namespace game

namespace game::Legacy {

class WinAnimation;

enum class UnitPhase : int32_t { Move, Aim, GotHit, Idle, Win };

class Unit : public AttributableSceneObjectInstance {
    REFLECTED(Unit, AttributableSceneObjectInstance)
    static void Describe(Fields<Unit>& fields);

public:
    Event<Unit&> OnDead;

    UnitPhase Phase() const { return _phase; }
    bool IsEnemy() const { return _isEnemy; }
    // Enters the phase anew even when he is in it already.
    void SetPhase(UnitPhase phase);
    // -1 to 1 on each axis: x runs sideways, y is the posture. `freezed`: he stops. The last call before a fixed step
    // counts.
    void SetMoveDirection(vec2 moveDir, bool freezed);
    // Degrees: x pitch, y yaw.
    void SetAimRotation(vec2 aimRot) { _aimRot = aimRot; }
    void ToggleImmortal(bool isImmortal);

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void Construct(Needs needs) { needs(_dataManager, _connectionManager, _tokensManager); }
    void OnConnectionResult(bool result) { _internetConnection = result; }
    void EnterPhase();
    Task<> Move();
    Task<> Aim();
    void Step(float seconds);
    bool IsAtBorder() const;  // and runs against it

    DataManager* _dataManager = nullptr;
    const ConnectionManager* _connectionManager = nullptr;
    TokensManager* _tokensManager = nullptr;

    Ref<Animator> _anim;
    Ref<Ragdoll> _ragdoll;
    Ref<Transform> _unitModel;
    Ref<SceneObject> _weaponContainer;  // seen while he may use what he holds
    Ref<WinAnimation> _winAnimation;
    bool _isEnemy = false;
    Curve _speedCurveY;       // metres per second by his posture: 0 as low as it gets, 1 upright
    vec2 _xBorders{-11, 11};  // of his way, in the world
    float _acceleration = 5;  // per second, both
    float _deceleration = 50;

    UnitPhase _phase = UnitPhase::Idle;
    SequenceId _currentCor = 0;  // of the phase
    vec2 _targetDirection{0}, _currentDirection{0};
    float _speed = 0;                  // 0 to 1, as he was told
    float _currentSpeed = 0;           // metres per second to his right
    float _fallSpeed = 0;              // what he keeps of it when he is knocked out
    bool _internetConnection = false;  // he stands without one
    vec2 _aimRot{0};
    float _distanceAccumulator = 0;  // metres that haven't been counted
};

}  // namespace game::Legacy

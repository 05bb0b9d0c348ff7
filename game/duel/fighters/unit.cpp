/*
 * A phase decides what the fighter does: SetPhase stores it, and EnterPhase sets ragdoll, weapon,
 * rotation and animator for it and starts the sequence that runs on fixed steps. While he moves,
 * SetMoveDirection supplies the wish, and Step turns it into a smoothed speed and a new position.
 * The death of the fighter is noticed through the attribute that is added for it.
 */
#include "game/duel/fighters/unit.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/animation/ragdoll.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/unit_attributes.h"
#include "game/connection/connection_manager.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/win_animation.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game::Legacy {

namespace {
enum AnimatorLayers { WeaponLayer = 1, EndLayer = 2 };
}

REGISTER(Unit)
void Unit::Describe(Fields<Unit>& fields) {
    FIELDS(_anim, _ragdoll, _unitModel, _weaponContainer, _winAnimation, _isEnemy, _speedCurveY, _xBorders);
    FIELDS(_acceleration, _deceleration);
}

void Unit::OnEnable() {
    WhileEnabled(OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (tag.IsA(EffectsTag::type) && Cast<DeathAttribute>(&attribute)) OnDead.Raise(*this);
    }));
    WhileEnabled(_connectionManager->OnConnectionResult.Subscribe([this](bool result) { OnConnectionResult(result); }));
    // The event tells later results, so the last one is fetched here.
    _internetConnection = _connectionManager->PreviousConnectionResult();
    // Catches up on a phase that was set while the unit was inactive.
    EnterPhase();
}

void Unit::OnStart() {
    // The other fighter is found by the id of the opposite side. If he isn't there, the target
    // stays unset.
    const Unit* other = _dataManager->GetData<Unit>(_isEnemy ? Constants::PlayerId : Constants::EnemyId);
    if (other) SetValue<VariablesTag, CombatTargetAttribute>(other->GetValue<ParametersTag, AttackerAttribute>());
}

void Unit::ToggleImmortal(bool isImmortal) {
    if (isImmortal)
        AddAttribute<EffectsTag, ImmortalEffectAttribute>();
    else
        RemoveAttribute<EffectsTag, ImmortalEffectAttribute>();
}

// ---- phases

void Unit::SetPhase(UnitPhase phase) {
    // This looks at the phase that is being left, so it must come before the assignment. Only one
    // who was running falls with his speed; from any other phase he drops where he is.
    _fallSpeed = _phase == UnitPhase::Move ? _currentSpeed : 0;
    _phase = phase;
    if (IsActiveAndEnabled()) EnterPhase();
}

void Unit::EnterPhase() {
    // The old loop must end first, or running and aiming would both go on changing the transform.
    StopSequence(_currentCor);
    _currentCor = 0;
    if (_phase == UnitPhase::GotHit)
        _ragdoll->Fall(GetTransform().GetRight() * _fallSpeed);
    else
        _ragdoll->StandUp();
    _weaponContainer->SetActive(_phase == UnitPhase::Aim || _phase == UnitPhase::Idle);
    // Aiming turns the whole object, so each phase begins by facing straight ahead again.
    GetTransform().SetLocalRotation(Euler(0, _isEnemy ? 180 : 0, 0));
    _unitModel->SetLocalRotation(NoRotation);

    // A fighter who was hit keeps the weight that he had.
    if (_phase != UnitPhase::GotHit)
        _anim->SetLayerWeight(WeaponLayer, _phase == UnitPhase::Aim || _phase == UnitPhase::Idle);
    switch (_phase) {
        case UnitPhase::Move:
            _currentCor = StartSequence(Move());
            break;
        case UnitPhase::Aim:
            _currentCor = StartSequence(Aim());
            break;
        case UnitPhase::Idle:
            _anim->SetBool("Aim", false);
            break;
        case UnitPhase::Win:
            _anim->SetLayerWeight(EndLayer, 1);
            _winAnimation->Play();
            break;
        case UnitPhase::GotHit:
            break;
    }
}

Task<> Unit::Aim() {
    _anim->SetBool("Aim", true);
    _anim->SetFloat("X", 0);
    _anim->SetFloat("Y", 0);
    _currentDirection = _targetDirection = vec2(0);
    while (true) {
        co_await FixedStep();
        GetTransform().SetLocalRotation(Euler(_isEnemy ? _aimRot.x : -_aimRot.x, _aimRot.y, 0));
    }
}

// ---- running

void Unit::SetMoveDirection(vec2 moveDir, bool freezed) {
    constexpr float Walk = 0.2f, Run = 0.6f;  // how far the joystick must be moved
    // Reset first, so that a lost connection or a freeze stops him. In a freeze his direction
    // still follows the joystick, without a connection it doesn't.
    _speed = 0;
    if (!_internetConnection) return;
    _targetDirection = glm::clamp(moveDir, vec2(-1), vec2(1));
    if (freezed) return;
    // Only the sideways part drives him. The fraction is 0 at 0.2, 0.5 at 0.4 and 1 at 0.6.
    _speed = SmoothStep((std::abs(_targetDirection.x) - Walk) / (Run - Walk)) *
             GetValue<CharacteristicsTag, SpeedMultiplierAttribute>(1);
}

Task<> Unit::Move() {
    while (true) {
        co_await FixedStep();
        _anim->SetFloat("X", _currentDirection.x);
        _anim->SetFloat("Y", _currentDirection.y);
        _anim->SetFloat("Speed", _speed);
        Step(Clock::Current().GetFixedStep());
    }
}

void Unit::Step(float seconds) {
    constexpr float LargestTurn = 0.5f, LeastSpeed = 0.1f;
    // The limit holds for a step, whatever its length: from full left to full right takes four
    // steps.
    _currentDirection = MoveToward(_currentDirection, _targetDirection, LargestTurn);
    // The curve is read from 0 to 1, so a y of -1 becomes 0, and 0 becomes 0.5. The sign is added
    // afterwards from x.
    float target = _speedCurveY.At((_currentDirection.y + 1) / 2) * _speed;
    if (_currentDirection.x < 0) target = -target;
    const bool stops = std::abs(target) <= LeastSpeed || IsAtBorder();
    // Closes a part of the gap in each step: a rate of 5 and a step of 0.02 seconds give a tenth.
    // The cap at 1 keeps a long step from overshooting. At a border he brakes in the same way.
    _currentSpeed =
        Lerp(_currentSpeed, stops ? 0 : target, std::min(seconds * (stops ? _deceleration : _acceleration), 1.f));
    GetTransform().SetPosition(GetTransform().GetPosition() + GetTransform().GetRight() * (_currentSpeed * seconds));

    if (_isEnemy) return;
    _distanceAccumulator += std::abs(_currentSpeed) * seconds;
    // Only whole metres are reported, and the rest is kept: 1.05 gives one metre and leaves 0.05
    // for the next steps.
    if (const int metres = static_cast<int>(_distanceAccumulator); metres >= 1) {
        _tokensManager->RegisterToken(Constants::Move1Meter, metres);
        _distanceAccumulator -= static_cast<float>(metres);
    }
}

bool Unit::IsAtBorder() const {
    const float x = GetTransform().GetPosition().x;
    const float heading = _isEnemy ? -_currentDirection.x : _currentDirection.x;  // he faces the player
    // A border counts only for one who is heading towards it, so he can turn round there and run
    // back.
    return heading > 0 ? x >= _xBorders.y : heading < 0 && x <= _xBorders.x;
}

}  // namespace game::Legacy

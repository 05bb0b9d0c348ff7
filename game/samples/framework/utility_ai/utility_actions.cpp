/*
 * These are the patrol, chase and attack actions among which a utility agent chooses. The agent
 * compares their utilities, enters the winner, updates it in each frame and exits it before it
 * changes to another. A combat action turns its target's position into a rating through Rate, and
 * its _isActive flag keeps the agent from interrupting it until its work is done. The device
 * attacks run a coroutine beside Update: the coroutine requests the shot and waits, while Update
 * keeps the unit turned to the target.
 */
#include "game/samples/framework/utility_ai/utility_actions.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/tasks/waits.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/samples/framework/unit.h"
#include "game/samples/framework/utility_ai/utility_calculator.h"

namespace game {

REGISTER(UnitAction)
REGISTER(IdleAction)
REGISTER(PatrolAction)
REGISTER(CombatAction)
REGISTER(ChasingAction)
REGISTER(DeviceAttackAction)
REGISTER(MeleeAttackAction)
REGISTER(RangeAttackAction)

UnitAction::UnitAction(Unit& unit) : _unit(&unit), _target(unit) {}

vec3 UnitAction::GetPosition() const { return _unit->GetTransform().GetPosition(); }

// ---- PatrolAction

PatrolAction::PatrolAction(Unit& unit, float basicWeight, const std::vector<Ref<Transform>>& patrolPoints,
                           float patrolRate)
    : IdleAction(unit, basicWeight),
      _turner(unit, unit.GetTransform()),
      _walker(unit, unit.GetTransform()),
      _patrolRate(patrolRate + Random::Current().Value()) {
    for (const Ref<Transform>& point : patrolPoints) _patrolPositions.push_back(point->GetPosition());
}

void PatrolAction::Enter() {
    if (_patrolPositions.empty()) throw std::logic_error("a patrol needs at least one point");
    DrawPoint();
}

void PatrolAction::DrawPoint() {
    _targetPointIndex = Random::Current().Range(0, static_cast<int>(_patrolPositions.size()));
    // Zero marks a point that is drawn but not yet checked, so the next Update goes to TakePoint.
    // The draw may pick the same point again.
    _targetPosition = vec3(0);
    _watch.Reset();
}

void PatrolAction::TakePoint() {
    constexpr float SnapRadius = 5;  // metres
    const NavMesh* mesh = NavMesh::Current();
    const vec3 point = _patrolPositions.at(_targetPointIndex);
    // If the mesh has no place within the radius, the point is used as it is.
    _targetPosition = mesh ? mesh->SamplePosition(point, SnapRadius).value_or(point) : point;
    // A point without a complete path is given up for a new draw. Only one point is tried in each
    // Update, so a patrol that can't reach any of them keeps trying without holding up the frame.
    if (!mesh || !mesh->CalculatePath(GetPosition(), _targetPosition).isComplete) DrawPoint();
}

void PatrolAction::Update() {
    constexpr float StopDistance = 1.2f;  // metres
    if (_targetPosition == vec3(0)) return TakePoint();
    if (glm::distance(GetPosition(), _targetPosition) > StopDistance) return _walker.WalkTo(_targetPosition);

    _unit->RemoveAttribute<EffectsTag, MoveEffectAttribute>();
    _turner.TurnTo(_targetPosition);
    // The watch runs only while the unit is near its point. The random share of _patrolRate is
    // drawn once, in the constructor: with a patrolRate of 2 and a draw of 0.4, each rest lasts
    // about 2.4 seconds.
    _watch.Tick(Clock::Current().GetDelta());
    if (_watch.Check(_patrolRate)) DrawPoint();
}

void PatrolAction::Exit() {
    _watch.Reset();
    _walker.Stop();
}

// ---- CombatAction

float CombatAction::CalculateUtility() {
    const ICombatTarget* target = _target.Get();
    return target ? Rate(target->GetTransform().GetPosition()) : 0;
}

void CombatAction::Enter() {
    _isActive = true;
    // A source that Exit has cancelled can't serve again, so each Enter makes a new one. A token
    // for this run must be taken after this line.
    _cancellationTokenSource = CancelSource();
}

void CombatAction::Exit() {
    _isActive = false;
    // Without this, the coroutine of an earlier run could clear _isActive in the middle of the
    // next one.
    _cancellationTokenSource.Cancel();
}

// ---- ChasingAction

ChasingAction::ChasingAction(Unit& unit, const Device& device, float minDistance, float maxDistance)
    : CombatAction(unit),
      _walker(unit, unit.GetTransform()),
      _turner(unit, unit.GetTransform()),
      _stopDistance(RequireAttribute<CharacteristicsTag, AttackDistanceAttribute>(device)->Value() - 1),
      _minDistance(minDistance),
      _maxDistance(maxDistance) {}

float ChasingAction::Rate(const vec3& targetPosition) {
    constexpr float HighestRating = 0.99f;
    const float distance = glm::distance(GetPosition(), targetPosition);
    // Beyond _maxDistance the weight would drop to 0 and the unit would give up the chase, so the
    // limit moves along, one metre behind the target. With distances of 3 and 10, a target at 6
    // metres rates 3 / 7, about 0.43, and one at 20 metres rates 17 / 18, about 0.94.
    const float limit = distance > _maxDistance ? distance + 1 : _maxDistance;
    const float weight =
        UtilityCalculator::CalculateInverseDistanceWeight(GetPosition(), targetPosition, _minDistance, limit);
    return std::clamp(weight, 0.f, HighestRating);
}

void ChasingAction::Update() {
    const ICombatTarget* target = _target.Get();
    if (target && GetGap(GetPosition(), *target) > _stopDistance)
        return _walker.WalkTo(target->GetTransform().GetPosition());
    // The action stays current until another one rates above 0. If the target moves off meanwhile,
    // the unit walks again but can now be interrupted, because only Enter sets the flag.
    _isActive = false;
    _walker.Stop();
    if (target) _turner.TurnTo(*target);
}

void ChasingAction::Exit() {
    // The agent also exits an action when its unit dies, which can happen in the middle of the
    // walk.
    _walker.Stop();
    CombatAction::Exit();
}

// ---- attacks

DeviceAttackAction::DeviceAttackAction(Unit& unit, Device& device)
    : CombatAction(unit), _device(&device), _turner(unit, unit.GetTransform()) {}

void DeviceAttackAction::Enter() {
    CombatAction::Enter();
    Attack(_cancellationTokenSource.GetToken()).Forget();
}

Task<> DeviceAttackAction::Attack(CancelToken exited) {
    _unit->AddAttribute<EffectsTag, ShootEffectAttribute>();
    // The rate is read once, so a later change doesn't affect an attack that has begun. After the
    // wait, a melee attack ends at once, while a range attack goes on as long as IsStillAttacking
    // holds.
    co_await Seconds(_device->GetValue<CharacteristicsTag, AttackRateAttribute>(), exited);
    while (IsStillAttacking()) co_await NextFrame(exited);
    _isActive = false;
}

void DeviceAttackAction::Update() {
    if (const ICombatTarget* target = _target.Get()) _turner.TurnTo(*target);
}

float DeviceAttackAction::Vary(float weight) {
    constexpr float Spread = 0.1f;
    // A weight of 0 has to stay 0, or chance could let an attack win whose target is out of reach.
    // Other weights may leave the range from 0 to 1: 0.05 can become -0.05, which the agent never
    // chooses.
    return weight == 0 ? 0 : weight + UtilityCalculator::CalculateRandomMultiplierWeight(-Spread, Spread);
}

MeleeAttackAction::MeleeAttackAction(Unit& unit, Device& device)
    : DeviceAttackAction(unit, device),
      _attackDistanceAttribute(RequireAttribute<CharacteristicsTag, AttackDistanceAttribute>(unit)) {}

float MeleeAttackAction::Rate(const vec3& targetPosition) {
    const float reach = _attackDistanceAttribute->Value();
    return Vary(UtilityCalculator::CalculateDistanceWeight(GetPosition(), targetPosition, 0, reach));
}

RangeAttackAction::RangeAttackAction(Unit& unit, Device& device, float minAttackDistance, float maxAttackDistance)
    : DeviceAttackAction(unit, device), _minAttackDistance(minAttackDistance), _maxAttackDistance(maxAttackDistance) {}

float RangeAttackAction::Rate(const vec3& targetPosition) {
    return Vary(UtilityCalculator::CalculateInverseDistanceWeight(GetPosition(), targetPosition, _minAttackDistance,
                                                                  _maxAttackDistance));
}

// This class doesn't remove the effect itself, so the attack lasts until other code does.
bool RangeAttackAction::IsStillAttacking() const { return _unit && HasAnyEffect<ShootEffectAttribute>(*_unit); }

}  // namespace game

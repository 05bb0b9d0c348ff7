/*
 * Flies a projectile by writing its position attribute once a frame, while a subscription carries
 * each new value to the transform. Enabling starts one task, which waits a frame, runs the
 * subclass's flight to its end and then marks the projectile as dead. Two flights add up a
 * velocity kept in the move direction attribute, and the third works out the position from the
 * elapsed time. A death mark set from elsewhere ends the same loops. Disabling resets the flags
 * and distances, so the object can fly again.
 */
#include "game/figures/projectiles/movement_controllers.h"

#include <numbers>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/utilities/ballistic_trajectory.h"
#include "game/core/utilities/movement_math.h"
#include "game/figures/effects.h"
#include "game/figures/projectiles/collision_detectors.h"

namespace game {
REGISTER(AbstractProjectileMovementController)
REGISTER(LaunchedProjectileMovementController)
REGISTER(ProjectileMovementController)
REGISTER(ProjectileBallisticMovementController)
REGISTER(ProjectileArcMovementController)

void AbstractProjectileMovementController::Describe(Fields<AbstractProjectileMovementController>& fields) {
    FIELDS(_attributable, _transform);
}

void AbstractProjectileMovementController::OnCreate() {
    _movementSpeedAttribute = &_attributable->GetOrAddAttribute<CharacteristicsTag, MovementSpeedAttribute>();
    _movePositionAttribute = &_attributable->GetOrAddAttribute<VariablesTag, MovePositionAttribute>();
    _moveDirectionAttribute = &_attributable->GetOrAddAttribute<VariablesTag, MoveDirectionAttribute>();
}

void AbstractProjectileMovementController::OnEnable() {
    WhileEnabled(_attributable->OnAttributeAdded.Subscribe(
        [this](const Type& tag, Attribute& attribute) { HandleAttributeAdding(tag, attribute); }));
    // This must stand before the first MoveTo, which reaches the transform only through it.
    WhileEnabled(_movePositionAttribute->OnValueChanged.Subscribe(
        [this](const vec3& position) { HandlePositionChanges(position); }));
    InitiateMovement(UntilDisabled()).Forget();
}

// The mark may come from the damage provider on a hit, or from Die itself. The flight loops test
// the flag before each step, so a step in progress is still finished.
void AbstractProjectileMovementController::HandleAttributeAdding(const Type& tag, const Attribute& attribute) {
    if (IsEffect<DeathAttribute>(tag, attribute)) _isDead = true;
}

void AbstractProjectileMovementController::HandlePositionChanges(const vec3& position) {
    _transform->SetPosition(position);
}

Task<> AbstractProjectileMovementController::InitiateMovement(CancelToken untilDisabled) {
    co_await NextFrame(untilDisabled);
    // Taken after the wait, so that the first step is measured from where this flight starts and
    // not from where the last one ended.
    _previousPosition = _transform->GetPosition();
    co_await Fly(untilDisabled);
    Die();
}

// The check comes after the write because the write itself can end the flight. Without it the
// caller would go on to turn a projectile that is already disabled.
void AbstractProjectileMovementController::MoveTo(const vec3& position, const CancelToken& untilDisabled) {
    _movePositionAttribute->SetValue(position);
    untilDisabled.Check();
}

vec3 AbstractProjectileMovementController::FinishStep() {
    const vec3 position = _transform->GetPosition();
    const vec3 step = position - std::exchange(_previousPosition, position);
    // A step of no length gives no direction to look along, so the projectile keeps its rotation.
    if (Normalize(step) != vec3(0)) _transform->SetRotation(LookRotation(step));
    return step;
}

void AbstractProjectileMovementController::Die() {
    if (!_isDead) _attributable->AddAttribute<EffectsTag, DeathAttribute>();
}

// ---- launched with a velocity

void LaunchedProjectileMovementController::Describe(Fields<LaunchedProjectileMovementController>& fields) {
    FIELDS(_maxDistance);
}

void LaunchedProjectileMovementController::OnEnable() {
    AbstractProjectileMovementController::OnEnable();
    WhileEnabled(_moveDirectionAttribute->OnValueChanged.Subscribe(
        [this](const vec3& direction) { HandleDirectionChanges(direction); }));
}

void LaunchedProjectileMovementController::OnDisable() {
    AbstractProjectileMovementController::OnDisable();
    // A distance left over from this flight would shorten the next one, or end it before its first
    // step.
    _totalDistance = _speed = 0;
}

Task<> LaunchedProjectileMovementController::Launch(vec3 velocity, bool useGravity, CancelToken untilDisabled) {
    _moveDirectionAttribute->SetValue(velocity);
    // The distance is tested before a step, so the last step may pass the limit: with steps of 4
    // metres and a limit of 50, the flight goes on at 48 and ends at 52.
    while (_totalDistance < _maxDistance && !_isDead) {
        const float seconds = Clock::Current().GetDelta();
        // Gravity changes the velocity before the move, so this step already uses the new one. The
        // write also updates _speed through HandleDirectionChanges, which keeps the distance below
        // in line with the curved path.
        if (useGravity) _moveDirectionAttribute->SetValue(_moveDirectionAttribute->Value() + Gravity * seconds);
        MoveTo(_transform->GetPosition() + _moveDirectionAttribute->Value() * seconds, untilDisabled);
        FinishStep();
        _totalDistance += _speed * seconds;
        co_await NextFrame(untilDisabled);
    }
}

void ProjectileMovementController::Describe(Fields<ProjectileMovementController>& fields) { FIELDS(_useGravity); }

// The attribute gives only the direction here, and Launch then overwrites it with the full
// velocity. The speed is read once, so a later change of it doesn't reach this flight.
Task<> ProjectileMovementController::Fly(CancelToken untilDisabled) {
    const vec3 velocity = Normalize(_moveDirectionAttribute->Value()) * _movementSpeedAttribute->Value();
    return Launch(velocity, _useGravity, untilDisabled);
}

void ProjectileBallisticMovementController::Describe(Fields<ProjectileBallisticMovementController>& fields) {
    FIELDS(_anglePriority);
}

Task<> ProjectileBallisticMovementController::Fly(CancelToken untilDisabled) {
    const std::vector<vec3> velocities = BallisticTrajectory::SolveBallisticArc(
        _attributable->GetValue<VariablesTag, StartPositionAttribute>(), _movementSpeedAttribute->Value(),
        _attributable->GetValue<VariablesTag, EndPositionAttribute>(), std::abs(Gravity.y));
    // Returning without a launch leads straight to Die in InitiateMovement, so the projectile
    // doesn't stay behind unmoving.
    if (velocities.empty()) co_return Log::Error("Unable launch projectile with specified characteristics.");
    // This relies on the solver listing the low arc first and the high one last. With a single
    // solution both priorities give the same velocity.
    const vec3 velocity = _anglePriority == AnglePriority::High ? velocities.back() : velocities.front();
    co_await Launch(velocity, true, untilDisabled);
}

// ---- along an arc

void ProjectileArcMovementController::Describe(Fields<ProjectileArcMovementController>& fields) {
    FIELDS(_collisionDetector, _height);
}

void ProjectileArcMovementController::OnEnable() {
    AbstractProjectileMovementController::OnEnable();
    if (_collisionDetector)
        WhileEnabled(
            _collisionDetector->OnCollisionDetected.Subscribe([this](const ColliderHit&) { HandleCollision(); }));
}

void ProjectileArcMovementController::OnDisable() {
    AbstractProjectileMovementController::OnDisable();
    _isCollided = false;
}

// The arc is added to the straight line between both heights, so the peak isn't an absolute
// height: from 0 to 2 with a peak of 3, the middle lies at 1 + 3 = 4.
float ProjectileArcMovementController::GetVerticalPosition(float startHeight, float endHeight, float peakHeight,
                                                           float t) {
    return Lerp(startHeight, endHeight, t) + std::sin(t * std::numbers::pi_v<float>) * peakHeight;
}

Task<> ProjectileArcMovementController::Fly(CancelToken untilDisabled) {
    const Ref<StartPositionAttribute> start = &_attributable->GetOrAddAttribute<VariablesTag, StartPositionAttribute>();
    const Ref<EndPositionAttribute> end = &_attributable->GetOrAddAttribute<VariablesTag, EndPositionAttribute>();
    // A flight without a distance or without a speed is over in one step.
    const float speed = _movementSpeedAttribute->Value();
    // Only the ground distance counts, so the arc's height doesn't lengthen the flight: 30 metres
    // at 15 metres per second take 2 seconds, and after 0.5 seconds t is 0.25.
    const float timeToTarget = speed > 0 ? glm::length(ExcludeY(end->Value() - start->Value())) / speed : 0;
    for (float timeElapsed = 0, t = 0; !_isDead && !_isCollided && t < 1;) {
        timeElapsed += Clock::Current().GetDelta();
        t = timeToTarget > 0 ? timeElapsed / timeToTarget : 1;
        // Both ends are read anew on each step, so a moved end point bends the path, while the
        // flight time stays as computed at the start.
        vec3 position = Lerp(start->Value(), end->Value(), t);
        position.y = GetVerticalPosition(start->Value().y, end->Value().y, _height, t);
        MoveTo(position, untilDisabled);
        // Here the attribute holds the last step in metres, not a velocity per second as in a
        // launched flight.
        _moveDirectionAttribute->SetValue(FinishStep());
        co_await NextFrame(untilDisabled);
    }
}

}  // namespace game

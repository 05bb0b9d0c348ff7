/*
 * Handlers here link a unit's attributes to its navigation agent. A direction flows from the input
 * axis into MoveDirectionAttribute, and one of two handlers moves the agent by it, either where
 * the unit faces or straight along the direction. MovePointAttributeHandler works the other way
 * round: it gives the agent a destination and writes the resulting velocity back into the
 * attributes. The handlers share the attributes that AgentMovementHandler looks up in OnEnable, so
 * an override of OnEnable must call the base before it uses them.
 */
#include "game/samples/framework/movement/movement_handlers.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/effects.h"
#include "game/samples/framework/animations/animations_controller.h"

namespace game {

// ---- InputAxisAttributeHandler

REGISTER(InputAxisAttributeHandler)

void InputAxisAttributeHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& axis = *RequireAttribute<VariablesTag, InputAxisAttribute>(*_attributable);
    WhileEnabled(axis.OnValueChanged.Subscribe([this](const vec3& direction) {
        // A change that arrives while the handler is inactive is dropped, and nothing here copies
        // it on activation.
        if (IsActive()) _attributable->SetValue<VariablesTag, MoveDirectionAttribute>(direction);
    }));
}

// ---- AgentMovementHandler

REGISTER(AgentMovementHandler)
void AgentMovementHandler::Describe(Fields<AgentMovementHandler>& fields) { FIELDS(_navMeshAgent); }

void AgentMovementHandler::OnEnable() {
    AttributeHandler::OnEnable();
    _moveDirectionAttribute = RequireAttribute<VariablesTag, MoveDirectionAttribute>(*_attributable);
    _movementSpeedAttribute = RequireAttribute<CharacteristicsTag, MovementSpeedAttribute>(*_attributable);
}

float AgentMovementHandler::RunDown(float moveVelocity) const {
    constexpr float BrakingShare = 0.5f;  // The factor loses this share of the movement speed in a second.
    // At a steady movement speed of 4 and frames of 0.02 seconds, the loss is 0.04 a frame, so a
    // factor of 1 reaches 0 after half a second.
    const float loss = BrakingShare * _movementSpeedAttribute->Value() * Clock::Current().GetDelta();
    return std::max(moveVelocity - loss, 0.f);
}

// ---- MoveDirectionAttributeHandler

REGISTER(MoveDirectionAttributeHandler)
void MoveDirectionAttributeHandler::Describe(Fields<MoveDirectionAttributeHandler>& fields) {
    FIELDS(_animationsController, _smoothingCurve, _moveVelocityKey);
}

void MoveDirectionAttributeHandler::Deactivate() {
    // OnLateUpdate no longer writes this parameter once the handler is inactive, so without this
    // line the animator would keep the last factor.
    _animationsController->SetValue(_moveVelocityKey, 0.f);
    AgentMovementHandler::Deactivate();
}

void MoveDirectionAttributeHandler::OnLateUpdate() {
    if (!IsActive()) return;
    const vec3 direction = _moveDirectionAttribute->Value();
    if (const float length = glm::length(direction); length > 0) {
        // The turn comes first because the step below follows the forward axis that it leaves
        // behind.
        Turn(direction);
        _moveVelocity = _smoothingCurve.At(length);
        // A factor of 0.5, a speed of 4 and a frame of 0.02 seconds give a step of 0.04.
        const float step = _moveVelocity * _movementSpeedAttribute->Value() * Clock::Current().GetDelta();
        _navMeshAgent->Move(_navMeshAgent->GetTransform().GetForward() * step);
    } else {
        // The agent is not moved here. Only the factor for the animator runs down, so the
        // animation fades out instead of breaking off.
        _moveVelocity = RunDown(_moveVelocity);
    }
    _animationsController->SetValue(_moveVelocityKey, _moveVelocity);
}

void MoveDirectionAttributeHandler::Turn(const vec3& direction) {
    const float delta = Clock::Current().GetDelta();
    const vec3 offset = _attributable->GetValue<ParametersTag, RotationOffsetAttribute>();
    const float share = _attributable->GetValue<CharacteristicsTag, RotationSpeedAttribute>() * delta;
    Transform& transform = _navMeshAgent->GetTransform();
    // The share is the part of the remaining turn made in this frame: a rotation speed of 10 and a
    // frame of 0.02 seconds give 0.2. The offset is multiplied on the right, so it applies in the
    // axes of the look rotation.
    transform.SetRotation(Nlerp(transform.GetRotation(), LookRotation(direction) * Euler(offset), share));
    transform.SetEulerAngles(transform.GetEulerAngles() + offset * delta);
}

// ---- NavMeshMoveDirectionHandler

REGISTER(NavMeshMoveDirectionHandler)
void NavMeshMoveDirectionHandler::Describe(Fields<NavMeshMoveDirectionHandler>& fields) { FIELDS(_smoothingCurve); }

void NavMeshMoveDirectionHandler::Deactivate() {
    AgentMovementHandler::Deactivate();
    // The attribute is empty until OnEnable has found it, so the check allows an earlier
    // Deactivate.
    if (_movementSpeedAttribute) _movementSpeedAttribute->SetValue(0);
}

void NavMeshMoveDirectionHandler::OnLateUpdate() {
    if (!IsActive()) return;
    const vec3 direction = _moveDirectionAttribute->Value();
    if (const float length = glm::length(direction); length > 0) {
        _moveVelocity = _smoothingCurve.At(length);
        // The speed is taken from the maximum because the value is this handler's own output,
        // written below. Computing from the value would feed each result into the next frame.
        const float speed = _moveVelocity * _movementSpeedAttribute->MaxValue();
        // The direction is normalized because its length already counts through the curve.
        _navMeshAgent->Move(Normalize(direction) * speed * Clock::Current().GetDelta());
        // The check keeps a walking unit from adding the effect again in every frame.
        if (!HasAnyEffect<MoveEffectAttribute>(*_attributable))
            _attributable->AddAttribute<EffectsTag, MoveEffectAttribute>();
        _movementSpeedAttribute->SetValue(speed);
    } else {
        _moveVelocity = RunDown(_moveVelocity);
        _attributable->RemoveAttribute<EffectsTag, MoveEffectAttribute>();
        _movementSpeedAttribute->SetValue(_moveVelocity);
    }
}

// ---- MovePointAttributeHandler

REGISTER(MovePointAttributeHandler)
void MovePointAttributeHandler::Describe(Fields<MovePointAttributeHandler>& fields) { FIELDS(_stopDistance); }

void MovePointAttributeHandler::Deactivate() {
    AgentMovementHandler::Deactivate();
    if (_movementSpeedAttribute) _movementSpeedAttribute->SetValue(0);
}

void MovePointAttributeHandler::OnEnable() {
    AgentMovementHandler::OnEnable();
    auto* movePosition = _attributable->GetAttribute<VariablesTag, MovePositionAttribute>();
    // MovePositionAttribute is optional. Without it the handler takes no targets, but OnLateUpdate
    // still reports the velocity.
    if (!movePosition) return;
    // The target is reset to where the unit stands, so that a position left from before does not
    // send it off. This precedes the subscription, so Move runs once, through the call below.
    movePosition->SetValue(_navMeshAgent->GetTransform().GetPosition());
    WhileEnabled(movePosition->OnValueChanged.Subscribe([this](const vec3& position) { Move(position); }));
    Move(movePosition->Value());
}

// A point that is far from the mesh stays as it is.
static vec3 SnapToMesh(const vec3& point) {
    // The search widens step by step, and the first hit wins: for a point 5 metres from the mesh,
    // 3 fails and 9 finds it. Without a current mesh, the point is returned unchanged.
    constexpr float SearchRadii[] = {3, 9, 27};  // metres
    if (const NavMesh* mesh = NavMesh::Current())
        for (const float radius : SearchRadii)
            if (const std::optional<vec3> snapped = mesh->SamplePosition(point, radius)) return *snapped;
    return point;
}

void MovePointAttributeHandler::Move(const vec3& position) {
    // The speed is copied at each move, so a new maximum takes effect with the next position.
    _navMeshAgent->speed = _movementSpeedAttribute->MaxValue();
    const vec3 target = SnapToMesh(position);
    if (glm::distance(_navMeshAgent->GetTransform().GetPosition(), target) <= _stopDistance) {
        if (_navMeshAgent->IsOnNavMesh()) _navMeshAgent->Stop();
    } else if (_navMeshAgent->IsOnNavMesh()) {
        if (_waitingTarget)
            _waitingTarget = target;  // The wait ends in this frame, and would lead to the older target.
        SetOut(target);
    } else if (!std::exchange(_waitingTarget, target)) {
        // The exchange has already stored the target. Only the move that found the slot empty
        // starts a wait; a later one just replaces the target of the wait that is running.
        WaitForMesh(UntilDisabled()).Forget();
    }
}

// A chase sets a position in every frame, so all the moves of an agent that is off the mesh share one wait.
Task<> MovePointAttributeHandler::WaitForMesh(CancelToken untilDisabled) {
    while (IsActive() && !_navMeshAgent->IsOnNavMesh()) co_await NextFrame(untilDisabled);
    // The loop also ends on deactivation, and SetOut then drops the target. Emptying the slot lets
    // the next move start a new wait. The slot must still be filled here; OnDisable empties it,
    // which is why the wait carries a token that ends with the enabled state.
    SetOut(*std::exchange(_waitingTarget, std::nullopt));
}

void MovePointAttributeHandler::SetOut(const vec3& target) {
    // Move and WaitForMesh can both get here while the handler is inactive, so the check stands at
    // this common point.
    if (!IsActive()) return;
    _navMeshAgent->SetDestination(target);
    _attributable->AddAttribute<EffectsTag, MoveEffectAttribute>();
}

void MovePointAttributeHandler::OnLateUpdate() {
    const vec3 velocity = _navMeshAgent->GetVelocity();
    const float speed = glm::length(velocity);
    _movementSpeedAttribute->SetValue(speed);
    // The direction is the whole velocity, not a unit vector: (3, 0, 4) is stored as it is, with a
    // speed of 5.
    _moveDirectionAttribute->SetValue(velocity);
    if (speed == 0) _attributable->RemoveAttribute<EffectsTag, MoveEffectAttribute>();
}

// ---- NavMeshAgentDeathHandler

REGISTER(NavMeshAgentDeathHandler)
void NavMeshAgentDeathHandler::Describe(Fields<NavMeshAgentDeathHandler>& fields) { FIELDS(_navMeshAgent); }

void NavMeshAgentDeathHandler::Kill() { _navMeshAgent->SetEnabled(false); }
// OnDisable calls this too, so a unit that is disabled while dead does not keep a disabled agent.
void NavMeshAgentDeathHandler::Resurrect() { _navMeshAgent->SetEnabled(true); }

}  // namespace game

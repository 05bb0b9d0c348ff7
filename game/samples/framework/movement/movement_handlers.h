#pragma once
// These handlers move a unit with its navigation agent. They work after all updates of a frame, so that they see the
// direction that was set in it, and only while they are activated.

#include "engine/space/curve.h"
#include "game/samples/framework/death_handlers.h"

namespace engine {
class NavMeshAgent;
}

namespace game {

class AnimationsController;
class MoveDirectionAttribute;
class MovementSpeedAttribute;

// The handler copies each value of the InputAxisAttribute into the MoveDirectionAttribute.
class InputAxisAttributeHandler : public AttributeHandler {
    REFLECTED(InputAxisAttributeHandler, AttributeHandler)
protected:
    void OnEnable() override;
};

// The base of the handlers that lead an agent.
class AgentMovementHandler : public AttributeHandler {
    REFLECTED(AgentMovementHandler, AttributeHandler)
    static void Describe(Fields<AgentMovementHandler>& fields);

protected:
    void OnEnable() override;
    // Returns the velocity factor one frame later, of a unit that has no direction any more.
    float RunDown(float moveVelocity) const;

    Ref<NavMeshAgent> _navMeshAgent;
    Ref<MoveDirectionAttribute> _moveDirectionAttribute;
    Ref<MovementSpeedAttribute> _movementSpeedAttribute;
};

// The unit turns toward its move direction and always walks where it faces, at the value of its MovementSpeedAttribute.
class MoveDirectionAttributeHandler : public AgentMovementHandler {
    REFLECTED(MoveDirectionAttributeHandler, AgentMovementHandler)
    static void Describe(Fields<MoveDirectionAttributeHandler>& fields);

public:
    void Deactivate() override;

protected:
    void OnLateUpdate() override;

private:
    void Turn(const vec3& direction);

    Ref<AnimationsController> _animationsController;
    Curve _smoothingCurve = Curve::Line(0, 0, 1, 1);  // from the direction's length to the velocity factor
    std::string _moveVelocityKey;                     // the animator's parameter that gets this factor
    float _moveVelocity = 0;
};

// The unit walks along its move direction, wherever it faces. The maximum of its MovementSpeedAttribute is its full
// speed, and the value tells how fast it is now.
class NavMeshMoveDirectionHandler : public AgentMovementHandler {
    REFLECTED(NavMeshMoveDirectionHandler, AgentMovementHandler)
    static void Describe(Fields<NavMeshMoveDirectionHandler>& fields);

public:
    void Deactivate() override;

protected:
    void OnLateUpdate() override;

private:
    Curve _smoothingCurve = Curve::Line(0, 0, 1, 1);  // from the direction's length to the velocity factor
    float _moveVelocity = 0;
};

// The unit finds its way to each position that its MovePositionAttribute is given, at the maximum of its
// MovementSpeedAttribute. The handler reports the present speed and direction, also while it is deactivated.
class MovePointAttributeHandler : public AgentMovementHandler {
    REFLECTED(MovePointAttributeHandler, AgentMovementHandler)
    static void Describe(Fields<MovePointAttributeHandler>& fields);

public:
    void Deactivate() override;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override { _waitingTarget.reset(); }

private:
    void Move(const vec3& position);
    Task<> WaitForMesh(CancelToken untilDisabled);
    void SetOut(const vec3& target);

    float _stopDistance = 0;             // metres
    std::optional<vec3> _waitingTarget;  // the latest target of an agent that is off the mesh
};

// The handler takes a dead unit's agent off the mesh, so that the body neither walks on nor stands in the way.
class NavMeshAgentDeathHandler : public DeathHandler {
    REFLECTED(NavMeshAgentDeathHandler, DeathHandler)
    static void Describe(Fields<NavMeshAgentDeathHandler>& fields);

public:
    void Kill() override;
    void Resurrect() override;

protected:
    void OnDisable() override { Resurrect(); }

private:
    Ref<NavMeshAgent> _navMeshAgent;
};

}  // namespace game

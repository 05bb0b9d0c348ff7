#pragma once
// An agent walks its object over the navigation mesh, to a destination or step by step, and keeps out of other agents.
// While it is off the mesh it stands still and looks for the mesh below it in every frame. When somebody else moves its
// object, it goes on from there.

#include <memory>
#include <optional>

#include "engine/scene/component.h"
#include "engine/space/math.h"

class dtPathCorridor;

namespace engine {

class Navigation;
class NavMesh;

class NavMeshAgent : public Component {
    REFLECTED(NavMeshAgent, Component)
    static void Describe(Fields<NavMeshAgent>& fields);

public:
    NavMeshAgent();
    ~NavMeshAgent() override;

    float speed = 3.5f;       // metres a second, on the way to a destination
    float acceleration = 20;  // metres a second, each second
    // The agent turns the way it walks by so many degrees a second. With 0 it leaves the turning to others.
    float angularSpeed = 540;
    float radius = 0.4f;   // metres
    bool givesWay = true;  // Other agents can push it aside.

    bool IsOnNavMesh() const;
    bool HasPath() const { return _destination.has_value(); }
    const vec3& GetVelocity() const { return _velocity; }  // along its path; zero without one

    // Puts it there at once, and ends its path.
    void Warp(const vec3& position);
    // Moves it by the offset, sliding along the edges of the mesh. Off the mesh it stays where it is.
    void Move(const vec3& offset);
    // Sends it to the point, or as near as it can get. The call is cheap while the point changes little. It returns
    // false, and changes nothing, when the agent or the point is off the mesh.
    bool SetDestination(const vec3& point);
    // Ends its path; it stands still at once.
    void Stop();

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    bool FindGround();  // Returns whether it is on the mesh.
    bool DragDestination(const vec3& point);
    bool Plan(const vec3& point);
    void Steer(float seconds);
    vec3 GetPush(float seconds) const;
    void Slide(const vec3& offset);

    Navigation* _navigation = nullptr;
    Ref<NavMesh> _mesh;  // on which it stands, or none
    std::unique_ptr<dtPathCorridor> _corridor;
    vec3 _position{0};  // where it has put its object
    vec3 _velocity{0};
    std::optional<vec3> _destination;
    vec3 _plannedDestination{0};  // of the last search for a path
};

}  // namespace engine

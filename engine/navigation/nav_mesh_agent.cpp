/*
 * Walks an object along a Detour path corridor. Warp, Move, SetDestination and OnUpdate go through
 * FindGround, which notices when the object was moved by others or the mesh in force was replaced,
 * and then brings corridor, `_position` and transform together again. In an update, Steer turns
 * the next corner of the corridor into a velocity, GetPush adds the way out of overlaps with other
 * agents, and Slide moves the agent by the sum.
 */
#include "engine/navigation/nav_mesh_agent.h"

#include <recastnavigation/DetourPathCorridor.h>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"

namespace engine {

// Points that are nearer to each other than this many metres count as the same.
static constexpr float Tolerance = 0.01f;

static vec3 Flatten(const vec3& vector) { return {vector.x, 0, vector.z}; }
static vec3 ToVector(const float* numbers) { return {numbers[0], numbers[1], numbers[2]}; }

REGISTER(NavMeshAgent)
void NavMeshAgent::Describe(Fields<NavMeshAgent>& fields) {
    FIELDS(speed, acceleration, angularSpeed, radius, givesWay);
}

NavMeshAgent::NavMeshAgent() = default;
NavMeshAgent::~NavMeshAgent() = default;

void NavMeshAgent::OnEnable() {
    if (!_corridor) {
        _corridor = std::make_unique<dtPathCorridor>();
        if (!_corridor->init(NavMesh::LongestPath)) throw std::bad_alloc();
    }
    _navigation = &Navigation::Current();
    _navigation->agents.push_back(this);
    FindGround();
}

void NavMeshAgent::OnDisable() {
    std::erase(_navigation->agents, this);
    _mesh = nullptr;
    Stop();
}

bool NavMeshAgent::IsOnNavMesh() const { return _mesh && _mesh == _navigation->mesh; }

// Returns early while the object is within 1 cm of `_position` on the mesh in force. Otherwise it
// snaps the object to the mesh and restarts the corridor there; a path survives only if Plan finds
// a new one from that place.
bool NavMeshAgent::FindGround() {
    if (!IsActiveAndEnabled()) return false;
    const vec3 position = GetTransform().GetPosition();
    if (IsOnNavMesh() && glm::distance(position, _position) < Tolerance) return true;

    const auto place = _navigation->mesh ? _navigation->mesh->FindPlace(position, NavMesh::Reach) : std::nullopt;
    _mesh = place ? _navigation->mesh : nullptr;
    if (place) {
        _position = place->point;
        _corridor->reset(place->polygon, &_position.x);
        GetTransform().SetPosition(_position);
    }
    if (!place || !_destination || !Plan(*_destination)) Stop();
    return place.has_value();
}

void NavMeshAgent::Warp(const vec3& position) {
    // Without this, FindGround would plan a way from the new place to the old destination.
    Stop();
    GetTransform().SetPosition(position);
    FindGround();
}

void NavMeshAgent::Move(const vec3& offset) {
    if (FindGround()) Slide(offset);
}

void NavMeshAgent::Stop() {
    _destination.reset();
    _velocity = vec3(0);
}

// ---- paths

bool NavMeshAgent::SetDestination(const vec3& point) {
    if (!FindGround() || !(DragDestination(point) || Plan(point))) return false;
    _destination = point;
    // It has a velocity from now on, so that nobody takes it for an agent that has arrived.
    if (_velocity == vec3(0)) Steer(Clock::Current().GetDelta());
    return true;
}

// The path follows a destination that moves a little. After a longer way, another path may be the shorter one.
bool NavMeshAgent::DragDestination(const vec3& point) {
    constexpr float LongestDrag = 1.5f;  // metres
    if (!_destination || glm::distance(point, _plannedDestination) > LongestDrag) return false;
    // This also keeps an incomplete path to an unreachable point, which would otherwise be planned
    // anew at each call.
    if (glm::distance(point, *_destination) < Tolerance) return true;
    _corridor->moveTargetPosition(&point.x, _mesh->_query.get(), _mesh->_filter.get());
    // The target slides along the mesh and can be stopped by an edge. If it didn't get to the
    // point, SetDestination plans instead. Height is left out, as the point may lie above the
    // mesh.
    return glm::length(Flatten(ToVector(_corridor->getTarget()) - point)) < Tolerance;
}

bool NavMeshAgent::Plan(const vec3& point) {
    const auto end = _mesh->FindPlace(point, NavMesh::Reach);
    if (!end) return false;
    const std::vector<uint32_t> polygons = _mesh->FindPolygons({_corridor->getFirstPoly(), _position}, *end);
    if (polygons.empty()) return false;

    vec3 nearest = end->point;
    // When the path ends short of the destination, it aims at the nearest point of its last
    // polygon.
    _mesh->_query->closestPointOnPoly(polygons.back(), &end->point.x, &nearest.x, nullptr);
    _corridor->setCorridor(&nearest.x, polygons.data(), static_cast<int>(polygons.size()));
    _plannedDestination = point;
    return true;
}

// ---- walking

void NavMeshAgent::OnUpdate() {
    const float seconds = Clock::Current().GetDelta();
    if (!FindGround() || seconds <= 0) return;
    if (_destination) Steer(seconds);
    const vec3 offset = _velocity * seconds + GetPush(seconds);
    if (offset != vec3(0)) Slide(offset);

    if (angularSpeed <= 0 || _velocity == vec3(0)) return;
    Transform& transform = GetTransform();
    transform.SetRotation(RotateToward(transform.GetRotation(), LookRotation(_velocity), angularSpeed * seconds));
}

void NavMeshAgent::Steer(float seconds) {
    constexpr int LookAhead = 3;  // corners; those on which it stands are dropped from them
    std::array<vec3, LookAhead> corners;
    std::array<unsigned char, LookAhead> flags;
    std::array<dtPolyRef, LookAhead> polygons;
    const int count = _corridor->findCorners(&corners[0].x, flags.data(), polygons.data(), LookAhead,
                                             _mesh->_query.get(), _mesh->_filter.get());
    if (count == 0) return Stop();

    const vec3 way = Flatten(corners[0] - _position);
    const float distance = glm::length(way);
    const bool isLastCorner = flags[0] & DT_STRAIGHTPATH_END;
    // The end is within this frame's walk, so it goes exactly there instead of overshooting. At 2
    // m/s and 1/60 s these are the last 3.3 cm.
    if (isLastCorner && distance <= glm::length(_velocity) * seconds) {
        Slide(way);
        return Stop();
    }
    // Braking along sqrt(acceleration * distance) takes half the acceleration, so the velocity can
    // follow. With the default values it slows down from 3.5 m/s at 0.61 m before the end, and at
    // 0.2 m it wants 2 m/s.
    const float wanted = isLastCorner ? std::min(speed, std::sqrt(acceleration * distance)) : speed;
    _velocity = MoveToward(_velocity, Normalize(way) * wanted, acceleration * seconds);
}

// Adds up the overlaps with other agents and returns a share of them as an offset. Two agents of
// radius 0.4 that stand 0.6 m apart overlap by 0.2 m; at 1/60 s the share is 12/60, so each that
// gives way moves 4 cm. The share reaches its limit in frames of 1/24 s.
vec3 NavMeshAgent::GetPush(float seconds) const {
    constexpr float Stiffness = 12;        // An overlap shrinks by so many times its size in a second.
    constexpr float GreatestShare = 0.5f;  // of the overlap in one frame, because the other agent gives way too
    constexpr float GoldenAngle = 137.5f;
    if (!givesWay) return vec3(0);
    vec3 push(0);
    float turn = 0;
    for (const NavMeshAgent* other : _navigation->agents) {
        // Counted before any agent is skipped, so the angle follows from the other's place in the
        // list. If the first two agents share a spot, the first leaves at 275 degrees and the
        // second at 137.5.
        turn += GoldenAngle;
        const vec3 away = _position - other->_position;
        const float reach = radius + other->radius;
        // Height counts here, so agents on floors farther apart than `reach` don't push each
        // other.
        if (glm::dot(away, away) >= reach * reach || other == this || !other->_mesh) continue;
        // Agents on the very same spot part in different directions.
        const float distance = glm::length(Flatten(away));
        const vec3 direction = distance > Tolerance ? Flatten(away) / distance : Euler(0, turn, 0) * WorldForward;
        if (reach - distance > Tolerance) push += direction * (reach - distance);
    }
    return push * std::min(Stiffness * seconds, GreatestShare);
}

void NavMeshAgent::Slide(const vec3& offset) {
    const vec3 wanted = _position + offset;
    // The corridor keeps the point on the mesh, so its result becomes the position, not `wanted`.
    // Callers must have found ground before, as `_mesh` is used unchecked.
    _corridor->movePosition(&wanted.x, _mesh->_query.get(), _mesh->_filter.get());
    _position = ToVector(_corridor->getPos());
    GetTransform().SetPosition(_position);
}

}  // namespace engine

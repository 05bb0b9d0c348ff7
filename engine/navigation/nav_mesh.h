#pragma once
// The navigation mesh is the ground on which agents walk. It is baked from the solid colliders on and below its object
// when that is first activated, and it doesn't follow them afterwards. One mesh is in force at a time: the one that was
// enabled last.
//
//     if (const NavMesh* mesh = NavMesh::Current()) corners = mesh->CalculatePath(from, to).corners;

#include <memory>
#include <optional>
#include <vector>

#include "engine/navigation/nav_mesh_baker.h"
#include "engine/scene/component.h"

class dtNavMeshQuery;
class dtQueryFilter;

namespace engine {

class NavMeshAgent;

struct NavPath {
    std::vector<vec3> corners;  // from the start on; empty when one of the ends is off the mesh
    bool isComplete = false;    // An incomplete path ends as near to the destination as it gets.
};

class NavMesh : public Component {
    REFLECTED(NavMesh, Component)
    static void Describe(Fields<NavMesh>& fields);

public:
    NavMesh();
    ~NavMesh() override;

    static NavMesh* Current();  // or none

    // Returns the nearest point of the mesh, or none when that is farther away than the radius.
    std::optional<vec3> SamplePosition(const vec3& point, float radius) const;
    NavPath CalculatePath(const vec3& from, const vec3& to) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class NavMeshAgent;

    static constexpr int LongestPath = 256;  // polygons
    static constexpr float Reach = 1;        // Agents and the ends of paths find the mesh within so many metres.

    struct Place {
        uint32_t polygon = 0;
        vec3 point{0};
    };
    std::optional<Place> FindPlace(const vec3& point, float radius) const;
    // Returns the polygons on the way, which end short of `to` when it can't be reached.
    std::vector<uint32_t> FindPolygons(const Place& from, const Place& to) const;

    NavMeshSettings _settings;
    uint32_t _layers = ~0u;  // of the colliders that count
    BakedNavMesh _mesh;      // none when there is nothing to walk on
    std::unique_ptr<dtNavMeshQuery> _query;
    std::unique_ptr<dtQueryFilter> _filter;
};

// The service through which the mesh and the agents of a run find each other.
class Navigation : public Object {
    REFLECTED(Navigation, Object)
public:
    static Navigation& Current();

    Ref<NavMesh> mesh;
    std::vector<NavMeshAgent*> agents;  // the enabled ones
};

}  // namespace engine

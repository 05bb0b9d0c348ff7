/*
 * Bakes walkable ground from colliders and answers searches on it through Detour. OnCreate builds
 * the mesh, its filter and its query; OnEnable and OnDisable only decide which mesh the Navigation
 * service holds. A path search snaps both ends to polygons with FindPlace, then finds the row of
 * polygons between them, and last the corners of the way through that row.
 */
#include "engine/navigation/nav_mesh.h"

#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Places and paths hold polygon references as uint32_t, and Detour gets pointers to them.
static_assert(std::same_as<dtPolyRef, uint32_t>);

REGISTER(Navigation)
Navigation& Navigation::Current() { return Application::Current().container->GetOrRegister<Navigation>(); }

REGISTER(NavMesh)
void NavMesh::Describe(Fields<NavMesh>& fields) {
    fields("settings", &NavMesh::_settings);
    fields("layers", &NavMesh::_layers);
}

NavMesh::NavMesh() = default;
NavMesh::~NavMesh() = default;

NavMesh* NavMesh::Current() { return Navigation::Current().mesh.Get(); }

void NavMesh::OnCreate() {
    constexpr int SearchNodes = 2048;
    std::vector<Collider*> colliders = GetObject().GetComponentsInChildren<Collider>();
    // What counts is enabled, solid, without a rigidbody and on a chosen layer: layer 3 needs bit
    // 3 of `_layers`.
    std::erase_if(colliders, [this](const Collider* collider) {
        return !collider->IsEnabled() || collider->IsTrigger() || collider->IsGhost() || collider->GetRigidbody() ||
               !(_layers >> collider->GetObject().GetLayer() & 1);
    });
    _mesh = BakeNavMesh(colliders, _settings);
    _filter = std::make_unique<dtQueryFilter>();
    _query = std::make_unique<dtNavMeshQuery>();
    if (dtStatusFailed(_query->init(_mesh.get(), SearchNodes))) throw std::bad_alloc();
}

void NavMesh::OnEnable() { Navigation::Current().mesh = this; }

void NavMesh::OnDisable() {
    // Another mesh that was enabled later may be in force, and it must stay so.
    if (Current() == this) Navigation::Current().mesh = nullptr;
}

std::optional<NavMesh::Place> NavMesh::FindPlace(const vec3& point, float radius) const {
    if (!_mesh) return std::nullopt;
    // Most points lie on the mesh, and a small search finds them much sooner.
    constexpr float Near = 0.1f;
    for (const float distance : {std::min(Near, radius), radius}) {
        const vec3 extents(distance);
        Place place;
        _query->findNearestPoly(&point.x, &extents.x, _filter.get(), &place.polygon, &place.point.x);
        // Detour searches a box, whose corners lie farther away than `distance`, so the true
        // distance is checked too. Polygon 0 means that nothing was found.
        if (place.polygon && glm::distance(place.point, point) <= distance) return place;
    }
    return std::nullopt;
}

std::optional<vec3> NavMesh::SamplePosition(const vec3& point, float radius) const {
    const std::optional<Place> place = FindPlace(point, radius);
    return place ? std::optional(place->point) : std::nullopt;
}

std::vector<uint32_t> NavMesh::FindPolygons(const Place& from, const Place& to) const {
    std::array<dtPolyRef, LongestPath> polygons;
    int count = 0;
    // A corridor keeps one of its places free.
    _query->findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, _filter.get(), polygons.data(), &count,
                     LongestPath - 1);
    return {polygons.begin(), polygons.begin() + count};
}

NavPath NavMesh::CalculatePath(const vec3& from, const vec3& to) const {
    const std::optional<Place> start = FindPlace(from, Reach), end = FindPlace(to, Reach);
    if (!start || !end) return {};
    const std::vector<uint32_t> polygons = FindPolygons(*start, *end);
    if (polygons.empty()) return {};

    std::array<vec3, LongestPath> corners;
    int count = 0;
    _query->findStraightPath(&start->point.x, &end->point.x, polygons.data(), static_cast<int>(polygons.size()),
                             &corners[0].x, nullptr, nullptr, &count, LongestPath);
    // The polygons may end short of the destination, because it can't be reached or is more than
    // 255 polygons away. The corners then lead to the last polygon found.
    return {{corners.begin(), corners.begin() + count}, polygons.back() == end->polygon};
}

}  // namespace engine

/*
 * Lines the upright ends of a cut-out wall with small meshes. SpawnEdgeDecorators keeps the steep
 * edges, joins them into runs with BuildVerticalEdgeRuns, and spreads the decorators of each
 * usable slot evenly along each run. They hang under one holder object, which ClearDecorators
 * later finds by its name. The random strays are seeded from the run, the slot and the place, so
 * the same edges in the same order give the same decorators.
 */
#include "game/walls/edge_decorators.h"

#include <algorithm>
#include <ranges>

#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/render/renderer.h"
#include "engine/render/scenery.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"

namespace game {

namespace {

constexpr const char* DECORATORS_HOLDER_NAME = "_EdgeDecoratorsHolder";

// For an edge in the wall's plane both tests measure the same slope. The second also rejects an
// edge that runs mostly along WorldForward, whose normal could still point sideways.
bool IsVertical(const Edge& edge) {
    constexpr float Least = 0.5f;  // within 60 degrees
    return std::abs(edge.GetNormal().x) >= Least && std::abs(Normalize(edge.v1 - edge.v0).y) >= Least;
}

// Those without a mesh decorate nothing.
auto GetValidEdgeSlotIndices(const std::vector<EdgeMeshSlot>& slots) {
    // The view yields indices rather than slots because names and seeds are built from them, and a
    // slot without a mesh must not shift the others. It holds a reference to the vector, which has
    // to outlive it.
    return std::views::iota(0, static_cast<int>(slots.size())) |
           std::views::filter([&slots](int slot) { return bool(slots[slot].decorMesh); });
}

// A lower density widens the spacing: 0.7 m at density 0.5 becomes 1.4 m, so a 3 m run gets 2.
// Even a very short run gets one. The density must be above 0, which the caller checks, as it is a
// divisor here.
int CountDecorators(const EdgeMeshSlot& slot, float length) {
    const float spacing = std::max(slot.spacingInMeters, 0.01f) / std::min(slot.density, 1.f);
    return std::max(1, static_cast<int>(length / spacing));
}

void SpawnDecorator(SceneObject& holder, std::string name, const EdgeMeshSlot& slot, vec3 position,
                    const vec3& outwards, RandomStream random) {
    vec3 rotation = slot.rotation, scale = slot.baseScale;
    // Each axis draws its own number, first for the position, then the rotation, then the scale.
    // Another order would change the look that a given seed produces.
    if (slot.useRandom)
        for (const auto& [value, most] :
             {std::pair(&position, slot.randomOffset), {&rotation, slot.randomRotation}, {&scale, slot.randomScale}})
            for (int axis = 0; axis < 3; ++axis) (*value)[axis] += most[axis] * random.Range(-1.f, 1.f);

    SceneObject& decorator = SceneObject::Create(std::move(name), &holder);
    Transform& place = decorator.GetTransform();
    place.SetLocalPosition(position);
    // The slot's own rotation applies first, in the mesh's space, and the result is then turned to
    // look away from the wall.
    place.SetLocalRotation(LookRotation(outwards) * Euler(rotation));
    place.SetLocalScale(scale);
    auto& renderer = decorator.AddComponent<MeshRenderer>();
    renderer.SetMesh(slot.decorMesh.Get());
    renderer.SetSharedMaterial(slot.material.Get());
}

}  // namespace

void EdgeMeshSlot::Describe(Fields<EdgeMeshSlot>& fields) {
    FIELDS(name, decorMesh, material, density, spacingInMeters, baseScale, offsetInMeters, rotation, useRandom);
    FIELDS(randomScale, randomRotation, randomOffset, seed);
}

vec3 Edge::GetNormal() const { return Normalize(glm::cross(v1 - v0, WorldForward)); }

// Grows each run from the first unused edge by adding edges that touch its upper or lower end. The
// tolerances follow the cell size: at 4 cells per metre a cell is 0.25 m, so x may differ by
// 0.0875 m and the ends by 0.05 m.
std::vector<EdgeRun> BuildVerticalEdgeRuns(const std::vector<Edge>& edges, float density) {
    const float cell = 1 / std::max(density, 0.5f);
    const float xTolerance = std::max(0.35f * cell, 0.025f), yTolerance = std::max(0.2f * cell, 0.025f);

    struct Upright {
        vec3 bottom, top, normal;
        float x;  // of its middle
        bool isUsed = false;
    };
    std::vector<Upright> uprights;
    for (const Edge& edge : edges) {
        // Edges on the left of a cell run downwards, so the ends are sorted here to let runs join
        // top to bottom. The normal comes from the unsorted edge, since swapping the ends would
        // turn it into the wall.
        const bool isDown = edge.v0.y > edge.v1.y;
        uprights.push_back(
            {isDown ? edge.v1 : edge.v0, isDown ? edge.v0 : edge.v1, edge.GetNormal(), (edge.v0.x + edge.v1.x) / 2});
    }

    std::vector<EdgeRun> runs;
    for (Upright& first : uprights) {
        if (std::exchange(first.isUsed, true)) continue;
        EdgeRun run{first.bottom, first.top, first.normal};
        // The edges may come in any order, so the search repeats until nothing more fits. With
        // edges at heights 0-1, 2-3 and 1-2, the first pass adds 1-2 and the second adds 2-3.
        for (bool hasGrown = true; hasGrown;) {
            hasGrown = false;
            for (Upright& next : uprights) {
                // The normals may differ by about 26 degrees at most, which keeps a left and a
                // right edge at the same x in separate runs.
                if (next.isUsed || std::abs((run.start.x + run.end.x) / 2 - next.x) > xTolerance ||
                    glm::dot(run.normal, next.normal) < 0.9f)
                    continue;
                if (std::abs(next.bottom.y - run.end.y) <= yTolerance)
                    run.end = next.top;
                else if (std::abs(next.top.y - run.start.y) <= yTolerance)
                    run.start = next.bottom;
                else
                    continue;
                next.isUsed = hasGrown = true;
            }
        }
        runs.push_back(run);
    }
    return runs;
}

void SpawnEdgeDecorators(SceneObject& wall, const std::vector<EdgeMeshSlot>& slots, const std::vector<Edge>& edges,
                         float density) {
    if (slots.empty()) return;
    SceneObject& holder = SceneObject::Create(DECORATORS_HOLDER_NAME, &wall);
    holder.AddComponent<Scenery>();  // draws them together
    std::vector<Edge> vertical;
    std::ranges::copy_if(edges, std::back_inserter(vertical), IsVertical);

    constexpr int SeedStep = 10007;
    int run = 0;
    for (const EdgeRun& edge : BuildVerticalEdgeRuns(vertical, density)) {
        ++run;
        const vec3 way = edge.end - edge.start;
        const float length = glm::length(way);
        if (length <= 0.001f) continue;
        // A run goes upwards, so this cross product points to the same side whichever side the
        // wall is on. The normal kept from the first edge tells when to flip it.
        vec3 outwards = Normalize(glm::cross(way, WorldForward));
        if (glm::dot(outwards, edge.normal) < 0) outwards = -outwards;
        for (const int s : GetValidEdgeSlotIndices(slots)) {
            const EdgeMeshSlot& slot = slots[s];
            if (slot.density <= 0) continue;
            const int count = CountDecorators(slot, length);
            // The half step centres each decorator in its share of the run: two on a 3 m run stand
            // at 0.75 m and 2.25 m.
            for (int i = 0; i < count; ++i)
                SpawnDecorator(holder, Format("EdgeDecor_{0}_{1}_{2}", s, run, i), slot,
                               edge.start + way * ((i + 0.5f) / count) + slot.offsetInMeters, outwards,
                               RandomStream(SeedStep * run + 101 * s + 313 * i + slot.seed));
        }
    }
}

// Until the end of the frame, the wall also has the holders that went before.
void ClearDecorators(const SceneObject& wall) {
    // Spawning adds a holder without removing an older one, so the loop goes on after the first
    // match.
    for (const auto& child : wall.GetChildren())
        if (child->GetName() == DECORATORS_HOLDER_NAME) child->Destroy();
}

}  // namespace game

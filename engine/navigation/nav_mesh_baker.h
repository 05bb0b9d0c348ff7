#pragma once
// The baker turns colliders into the polygons on which an agent of a given size can walk.

#include <memory>
#include <span>

#include "engine/space/math.h"

class dtNavMesh;

namespace engine {

class Collider;
template <class T>
class Fields;

// Lengths are in metres.
struct NavMeshSettings {
    float agentRadius = 0.4f;  // The mesh keeps this distance from walls and edges.
    float agentHeight = 1.8f;
    float stepHeight = 0.3f;
    float steepestSlope = 45;  // degrees
    float cellSize = 0.2f;     // Smaller cells follow the colliders more closely, and take longer to bake.
    float smallestArea = 6;    // Islands of fewer square metres, such as the lid of a crate, are left out.

    static void Describe(Fields<NavMeshSettings>& fields);
};

struct BakedNavMeshDeleter {
    void operator()(dtNavMesh* mesh) const;
};
using BakedNavMesh = std::unique_ptr<dtNavMesh, BakedNavMeshDeleter>;

// Boxes and meshes count with their form, and round colliders with the box around them. The result is none when there is
// nothing to walk on.
BakedNavMesh BakeNavMesh(std::span<Collider* const> colliders, const NavMeshSettings& settings);

}  // namespace engine

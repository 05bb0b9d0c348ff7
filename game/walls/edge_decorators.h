#pragma once
// Small things that stick out wherever a cut-out wall ends to one side: splinters, broken bricks.
//
// Lengths are metres, in the wall's own space.
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "game/names.h"

namespace engine {
class SceneObject;
}

namespace game {

// One kind of decorator. Its mesh looks along z, away from the wall.
struct EdgeMeshSlot {
    std::string name = "Edge Mesh Slot";
    Ref<Mesh> decorMesh;
    Ref<Material> material;
    float density = 0.5f;  // 0 to 1: how many of the places have one
    float spacingInMeters = 0.7f;
    vec3 baseScale{1};
    vec3 offsetInMeters{0};
    vec3 rotation{0};  // degrees

    bool useRandom = true;  // Each one strays by at most these amounts, either way.
    vec3 randomScale{0.2f};
    vec3 randomRotation{10};
    vec3 randomOffset{0.05f};
    int32_t seed = 54321;

    static void Describe(Fields<EdgeMeshSlot>& fields);
};

// Where a cell of the wall has no neighbour. With x to the right and y up, its ends run counter-clockwise
// around the cell.
struct Edge {
    vec3 v0, v1;

    vec3 GetNormal() const;  // out of the cell
};

// Edges one above the other.
struct EdgeRun {
    vec3 start, end;  // the lower and the upper end
    vec3 normal;      // out of the wall, at the edge that it began with
};

// `density` is the number of the wall's cells per metre.
std::vector<EdgeRun> BuildVerticalEdgeRuns(const std::vector<Edge>& edges, float density);

// Places decorators of all kinds along the vertical ones of the edges. They are objects under a new child of the wall.
void SpawnEdgeDecorators(SceneObject& wall, const std::vector<EdgeMeshSlot>& slots, const std::vector<Edge>& edges,
                         float density);
// Destroys them at the end of the frame.
void ClearDecorators(const SceneObject& wall);

}  // namespace game

#pragma once
// A barricade: a straight wall of square cells. Masks and shots cut cells out of it. It makes one mesh, which is also the
// form of the collider on its object.
//
// Lengths are metres, in the wall's own space: x runs along it from its middle, y up from its foot, z through it.
#include <string>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/walls/cutout_mask_slot.h"
#include "game/walls/edge_decorators.h"

namespace engine {
class Material;
class MeshCollider;
class MeshRenderer;
class Texture;
}  // namespace engine

namespace game {

enum class TrimMode : int32_t { None, BottomOnly, TopOnly, Both };

class ProceduralCutoutWall : public Component {
    REFLECTED(ProceduralCutoutWall, Component)
    static void Describe(Fields<ProceduralCutoutWall>& fields);

public:
    // These cut a round hole. After runtimeCutoutBatchDelay the wall is made anew, with all the holes that were cut
    // meanwhile.
    void AddCutout(const vec3& worldPoint, float worldRadius);
    void AddCutoutLocal(const vec2& localPoint, float localRadius);
    void ClearRuntimeCutouts(bool regenerate);
    int RuntimeCutoutCount() const { return static_cast<int>(_runtimeCutouts.size()); }  // those in the mesh

    // Tells whether a mask or a shot has cut the wall there.
    bool IsPointMasked(const vec2& localPoint) const;
    bool IsPointMaskedLocal(const vec2& localPoint) const { return IsPointMasked(localPoint); }
    void GenerateWall();  // Makes the mesh, the collider and the decorators anew.
    // It grows with each new mesh, so that others can tell when to look again.
    int MeshGenerationVersion() const { return _meshGenerationVersion; }

    vec3 GetSize() const { return {width, height, thickness}; }
    float GetDensity() const { return density; }  // cells per metre

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct RuntimeCutout {
        vec2 position;
        float radius;
    };
    struct Grid;
    using Triangles = std::vector<uint32_t>;

    void StartBatch();
    Task<> CutPending();

    // The steps of GenerateWall (procedural_cutout_wall_mesh.cpp).
    Grid MakeGrid() const;
    void SmoothHoleBoundaries(Grid& grid) const;
    std::vector<Edge> AddCells(const Grid& grid, MeshData& mesh) const;
    void AddSides(const std::vector<Edge>& edges, MeshData& mesh) const;
    void AddTrims(const Grid& grid, MeshData& mesh, Triangles& triangles) const;
    void AddShadow(const Grid& grid, MeshData& mesh, Triangles& triangles) const;
    void UpdateMaterialsList(bool hasTrim, bool hasShadow);

    float width = 10;
    float height = 4;
    float thickness = 0.4f;

    // Beams run along the foot and along the top, wherever the wall stands there. Each cell has its own piece.
    TrimMode trimMode = TrimMode::Both;
    Ref<Material> trimMaterial;
    float trimDepthOutset = 0.05f;   // out of each face
    float trimWidthPadding = 0.02f;  // beyond both ends of a piece
    float bottomTrimHeight = 0.3f;
    float bottomTrimSink = 0.01f;  // into the ground
    float topTrimHeight = 0.15f;

    std::vector<EdgeMeshSlot> edgeMeshSlots;

    // A dark strip on the ground stands in for the wall's shadow. It is part of the collider too.
    bool enableFakeShadow = true;
    Ref<Material> shadowMaterial;
    float shadowPadding = 0.5f;   // beyond the faces
    float shadowPaddingX = 0.5f;  // beyond the ends
    float shadowYOffset = -0.01f;

    float density = 4;  // cells per metre
    bool smoothEdges = true;
    int32_t smoothingIterations = 2;  // 1 to 4
    float smoothingStrength = 0.65f;  // 0 to 1

    float cutoutThreshold = 0.5f;  // the brightness that cuts
    Ref<Texture> edgeMask;         // of the left end, and mirrored of the right one
    float edgeWidthInMeters = 2;
    CutoutMaskSlot windowSlot{.name = "Window Mask", .maskTexture = {}};
    std::vector<CutoutMaskSlot> additionalSlots;

    bool enableRuntimeCutouts = true;
    float runtimeCutoutBatchDelay = 0.01f;  // seconds

    Ref<MeshRenderer> _meshRenderer;
    Ref<MeshCollider> _meshCollider;
    Mesh _mesh;
    int _meshGenerationVersion = 0;
    std::vector<RuntimeCutout> _runtimeCutouts;
    std::vector<RuntimeCutout> _pendingRuntimeCutouts;
    bool _isBatchWaiting = false;
};

}  // namespace game

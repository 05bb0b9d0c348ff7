#pragma once
// A barricade: a straight wall out of which masks and shots cut holes. It makes the mesh and the collider of its object,
// and both change together.
//
// Lengths are metres, in the wall's own space: x runs along it from its middle, y up from its foot, z through it.
#include <string>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/walls/cutout_grid.h"

namespace engine {
class Material;
class MeshRenderer;
class Texture;
}  // namespace engine

namespace game {

enum class TrimMode : int32_t { None, BottomOnly, TopOnly, Both };

// A picture whose bright parts cut the wall.
struct CutoutMaskSlot {
    std::string name = "Mask Slot";
    Ref<Texture> maskTexture;
    vec2 sizeInMeters{2};
    vec2 offsetInMeters{0};  // of its middle
    float rotation = 0;      // degrees, clockwise

    bool isArray = false;  // repeated side by side, from the offset on
    vec2 arrayCount{1};
    vec2 arraySpacingInMeters{2.5f};

    bool useRandom = false;     // Each repetition is a little different.
    float randomScale = 0.2f;   // at most
    float randomRotation = 15;  // degrees, at most
    int32_t seed = 12345;

    static void Describe(Fields<CutoutMaskSlot>& fields);
};

// Small things that stick out wherever the wall ends to one side: splinters, broken bricks. They look along z, away from
// the wall.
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

class ProceduralCutoutWall : public Component {
    REFLECTED(ProceduralCutoutWall, Component)
    static void Describe(Fields<ProceduralCutoutWall>& fields);

public:
    // These cut a round hole. The next ray passes through it at once. The mesh follows after runtimeCutoutBatchDelay, with
    // all the holes that were cut meanwhile.
    void AddCutout(const vec3& worldPoint, float worldRadius);
    void AddCutoutLocal(const vec2& localPoint, float localRadius);
    void ClearRuntimeCutouts(bool regenerate);
    int RuntimeCutoutCount() const { return static_cast<int>(_runtimeCutouts.size()); }  // those in the mesh

    // Tells whether a mask or a shot has cut the wall there. The point must lie within the wall's width and height.
    bool IsPointMasked(const vec2& localPoint) const;
    bool IsPointMaskedLocal(const vec2& localPoint) const { return IsPointMasked(localPoint); }
    void GenerateWall();  // Makes the mesh and the collider anew.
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

    bool IsPointMaskedByAuthor(const vec2& point) const;
    void RefreshCollider();
    void StartBatch();
    Task<> CutPending();
    void AddTrims(const CutoutGrid& grid);
    void MakeShadow(const CutoutGrid& grid);
    void MakeDecorators(const CutoutGrid& grid);
    MeshRenderer& GetPart(const char* name, Mesh& mesh);

    float width = 10;
    float height = 4;
    float thickness = 0.4f;

    // Beams run along the foot and along the top, wherever the wall stands there.
    TrimMode trimMode = TrimMode::Both;
    Ref<Material> trimMaterial;
    float trimDepthOutset = 0.05f;   // out of each face
    float trimWidthPadding = 0.02f;  // beyond their ends
    float bottomTrimHeight = 0.3f;
    float bottomTrimSink = 0.01f;  // into the ground
    float topTrimHeight = 0.15f;

    std::vector<EdgeMeshSlot> edgeMeshSlots;

    // A dark strip on the ground stands in for the wall's shadow.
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

    CutoutGrid _uncut;  // what the masks have left
    CutoutGrid _grid;   // what the shots have left of that
    std::vector<RuntimeCutout> _runtimeCutouts;
    std::vector<RuntimeCutout> _pendingRuntimeCutouts;
    bool _isBatchWaiting = false;
    int _meshGenerationVersion = 0;
    Mesh _mesh, _shadow, _decorators;
};

}  // namespace game

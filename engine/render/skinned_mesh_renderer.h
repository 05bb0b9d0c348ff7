#pragma once
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"

namespace engine {

// Draws a mesh whose vertices follow bones, which are transforms anywhere in the world. A mesh without bones moves with
// its object.
class SkinnedMeshRenderer : public Renderer {
    REFLECTED(SkinnedMeshRenderer, Renderer)
    static void Describe(Fields<SkinnedMeshRenderer>& fields);

public:
    void SetMesh(Mesh* mesh);
    // The bones are in the order of the mesh's bone indices. A missing bone counts as this object.
    void SetBones(std::vector<Ref<Transform>> bones) { _bones = std::move(bones); }
    const std::vector<Ref<Transform>>& GetBones() const { return _bones; }
    // Finds the bones by their names in the mesh, on and below `skeleton`.
    void FindBones(const SceneObject& skeleton);
    // Finds them in the nearest figure above this object.
    void FindBonesAbove();

    // Weights go from 0 to 100. The mesh's blend shapes are counted in their order, or named. Unknown ones are
    // ignored.
    float GetBlendShape(size_t index) const { return index < _shapeWeights.size() ? _shapeWeights[index] : 0; }
    void SetBlendShape(size_t index, float weight);
    void SetBlendShape(std::string_view name, float weight);

    Mesh* GetMesh() const override { return _mesh.Get(); }
    // The box around all bones, each with the part of the mesh that follows it.
    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

protected:
    void OnCreate() override;

private:
    Mesh& GetShapedMesh(Mesh& level);
    void MeasureReach() const;

    Ref<Mesh> _mesh;
    Ref<SceneObject> _skeleton;  // The bones are found below it, or in the nearest figure above when it is empty.
    std::vector<Ref<Transform>> _bones;
    std::vector<float> _shapeWeights;
    std::unique_ptr<Mesh> _shaped;  // with the blend shapes mixed in
    const Mesh* _shapedLevel = nullptr;
    uint32_t _shapedVersion = 0;
    std::vector<glm::mat3x4> _matrices;

    mutable std::vector<Bounds> _reach;  // of the vertices that follow each bone, in its space
    mutable uint32_t _reachVersion = 0;
};

}  // namespace engine

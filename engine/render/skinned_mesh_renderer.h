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
    // As the mesh's weights count them. A missing one stays where this object is.
    void SetBones(std::vector<Ref<Transform>> bones) { _bones = std::move(bones); }
    const std::vector<Ref<Transform>>& GetBones() const { return _bones; }
    // Takes those that have the names of the mesh's bones, from this object down.
    void FindBones(const SceneObject& skeleton);
    // Takes those of the nearest figure above this object.
    void FindBonesAbove();

    // 0 to 100 each, by the order or the names of the mesh's blend shapes. A name or number that isn't there is
    // ignored.
    float GetBlendShape(size_t index) const { return index < _shapeWeights.size() ? _shapeWeights[index] : 0; }
    void SetBlendShape(size_t index, float weight);
    void SetBlendShape(std::string_view name, float weight);

    Mesh* GetMesh() const override { return _mesh.Get(); }
    // Around the bones, by the reach that the mesh has around each of them.
    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

protected:
    void OnCreate() override;

private:
    Mesh& GetShapedMesh(Mesh& level);
    void MeasureReach() const;

    Ref<Mesh> _mesh;
    Ref<SceneObject> _skeleton;  // where content leaves the bones to their names; none: the nearest figure above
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

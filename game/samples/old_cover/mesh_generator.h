#pragma once
// Turns a density map into three meshes by marching squares: a front face at z = 0, a back face behind it at z = -sideSize,
// and the side walls between them. The two faces are the colliders too. The map's middle lies at the object's origin.
#include <memory>

#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "game/names.h"
#include "game/samples/old_cover/density_map.h"

namespace engine {
class Material;
class MeshCollider;
class MeshRenderer;
}  // namespace engine

namespace game {

class MeshGenerator : public Component {
    REFLECTED(MeshGenerator, Component)
    static void Describe(Fields<MeshGenerator>& fields);

public:
    static constexpr float isoLevel = 0.7f;  // A node is material from this value on.

    void GenerateMesh(const DensityMap& map, float squareSize, float sideSize);
    void SetMaterial(Material* material);  // of the two faces

protected:
    void OnCreate() override;

private:
    Ref<MeshCollider> meshCollider, backMeshCollider;
    Ref<MeshRenderer> _frontMeshObj, _backMeshObj, _sideMeshObj;
    std::shared_ptr<Mesh> _frontMeshInstance, _backMeshInstance, _wallMeshInstance;
};

}  // namespace game

/*
 * Keeps the materials and overriding values of renderers by slot, and turns a mesh renderer into
 * draws. While it is enabled, a renderer stands in the list that Graphics holds. Collecting a mesh
 * goes one of two ways: through merged vertices that may be shared with other renderers, or as a
 * single draw at a fitting level of detail. The materials and values set here also decide whether
 * a mesh without pieces may be merged.
 */
#include "engine/render/renderer.h"

#include <algorithm>
#include <array>

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/graphics.h"
#include "engine/render/mesh.h"
#include "engine/render/scenery.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Renderer)
void Renderer::Describe(Fields<Renderer>& fields) {
    FIELDS(castsShadow, isHidden);
    fields("materials", &Renderer::_materials);
}

Material* Renderer::GetSharedMaterial(size_t slot) const {
    return slot < _materials.size() ? _materials[slot].Get() : nullptr;
}

void Renderer::SetSharedMaterial(Material* material, size_t slot) {
    // Setting slot 3 of a list with one material leaves slots 1 and 2 null, and IsPlain is false
    // while they are.
    if (slot >= _materials.size()) _materials.resize(slot + 1);
    _materials[slot] = material;
}

Material* Renderer::GetMaterial(size_t slot) {
    Material* material = GetSharedMaterial(slot);
    if (!material) return nullptr;
    // A copy replaces the material of its own slot only, so two slots with the same shared
    // material get a copy each.
    const bool isOwn = std::ranges::any_of(_own, [&](const auto& own) { return own.get() == material; });
    if (isOwn) return material;
    _own.push_back(std::make_unique<Material>(*material));
    _materials[slot] = _own.back().get();
    return _own.back().get();
}

ShaderValues& Renderer::GetValues(size_t slot) {
    // Growing moves the pointers but not the values they own, so references returned earlier stay
    // valid.
    if (slot >= _slotValues.size()) _slotValues.resize(slot + 1);
    if (!_slotValues[slot]) _slotValues[slot] = std::make_unique<ShaderValues>();
    return *_slotValues[slot];
}

bool Renderer::HasValues() const {
    // Values that were asked for but never filled don't count.
    return !_values.IsEmpty() || std::ranges::any_of(_slotValues, [](auto& one) { return one && !one->IsEmpty(); });
}

void Renderer::OnEnable() {
    Graphics& graphics = Graphics::Current();
    graphics._renderers.push_back(this);
    ++graphics._renderersVersion;
}
void Renderer::OnDisable() { std::erase(Graphics::Current()._renderers, this); }

REGISTER(MeshRenderer)
void MeshRenderer::Describe(Fields<MeshRenderer>& fields) { fields("mesh", &MeshRenderer::_mesh); }

Bounds MeshRenderer::GetBounds() const {
    const Mesh* mesh = _mesh.Get();
    if (!mesh) return Bounds::Around(GetTransform().GetPosition(), vec3(0));
    const mat4& matrix = GetTransform().GetMatrix();  // brings its version up to date
    if (_placeVersion != GetTransform().GetVersion() || _meshVersion != mesh->GetVersion()) {
        _bounds = mesh->GetBounds().Transformed(matrix);
        _placeVersion = GetTransform().GetVersion();
        _meshVersion = mesh->GetVersion();
    }
    return _bounds;
}

// Fewer materials than submeshes, or none at all, still pass. Three materials on two submeshes
// don't.
bool MeshRenderer::IsPlain() const {
    const auto isOpaque = [](const Ref<Material>& material) { return material && material->blend == Blend::Opaque; };
    return _mesh && GetSharedMaterials().size() <= _mesh->GetData().submeshes.size() && !HasValues() &&
           std::ranges::all_of(GetSharedMaterials(), isOpaque);
}

void MeshRenderer::Collect(DrawList& list) {
    Mesh* mesh = _mesh.Get();
    if (!mesh) return;
    if (list.GetKind() != DrawList::Kind::Alone) {
        if (_merged && _merged->CanDraw(*this)) return _merged->Collect(*this, list);
        // After a move or a change of its mesh, a mesh with pieces is merged anew, in a group of
        // its own.
        if (mesh->HasPieces()) {
            MergedMeshes::Merge(std::array{this});
            return _merged->Collect(*this, list);
        }
    }
    const mat4& matrix = GetTransform().GetMatrix();
    const Bounds bounds = GetBounds();
    // The tolerance is divided by the scale to compare it with errors in the mesh's own units: 0.1
    // at scale 2 allows 0.05.
    list.Add(*this, mesh->GetLevel(list.GetTolerance(bounds) / GetLargestScale(matrix)), matrix, bounds.Center());
}

}  // namespace engine

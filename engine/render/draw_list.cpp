#include "engine/render/draw_list.h"

#include <algorithm>
#include <bit>

#include "engine/render/mesh.h"
#include "engine/render/renderer.h"

namespace engine {

void DrawList::Begin(Kind kind, const Eye& eye) {
    _kind = kind;
    _eye = eye;
    _opaque.clear();
    _volumes.clear();
    _transparent.clear();
}

Gpu::Draw DrawList::MakeDraw(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix) const {
    Gpu::Draw draw{&mesh, int(submesh), &matrix, owner.GetSharedMaterial(slot)};
    if (!owner._values.IsEmpty()) draw.rendererValues = &owner._values;
    if (slot < owner._slotValues.size()) draw.slotValues = owner._slotValues[slot].get();
    return draw;
}

void DrawList::AddVolume(const Renderer& owner, Mesh& box, const mat4& matrix) {
    if (_kind == Kind::Picture && owner.GetSharedMaterial())
        _volumes.push_back({uint64_t(owner.GetSharedMaterial()->order), MakeDraw(owner, 0, box, 0, matrix)});
}

void DrawList::Add(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix,
                   const vec3& center, const Gpu::Bones* bones) {
    Material* material = owner.GetSharedMaterial(slot);
    if (!material) return;
    const bool isOpaque = material->blend == Blend::Opaque;
    if (_kind == Kind::Shadow && !isOpaque) return;
    Gpu::Draw draw = MakeDraw(owner, slot, mesh, submesh, matrix);
    draw.bones = bones;

    if (isOpaque) {
        if (!material->_place.number) material->_place.number = ++_lastPlace;
        if (!mesh._place) mesh._place = ++_lastPlace;
        _opaque.push_back({uint64_t(material->_place.number) << 32 | mesh._place, draw});
        return;
    }
    // Farther ones have smaller keys; the bits of positive floats sort like their values.
    const float distance = std::max(glm::dot(center - _eye.position, _eye.forward), 0.0f);
    const uint64_t order = uint32_t(material->order) ^ 0x80000000u;
    _transparent.push_back({order << 32 | ~std::bit_cast<uint32_t>(distance), draw});
}

void DrawList::Add(const Renderer& owner, Mesh& mesh, const mat4& matrix, const vec3& center, const Gpu::Bones* bones) {
    const size_t submeshes = mesh.GetData().submeshes.size();
    for (size_t slot = 0; slot < owner.GetSharedMaterials().size(); ++slot)
        Add(owner, slot, mesh, std::min(slot, submeshes - 1), matrix, center, bones);
}

void DrawList::Sort() {
    const auto byKey = [](const Item& a, const Item& b) { return a.key < b.key; };
    std::ranges::sort(_opaque, byKey);
    std::ranges::sort(_transparent, byKey);
}

}  // namespace engine

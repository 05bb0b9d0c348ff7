/*
 * Collects the draws for one camera and gives each a number to sort by. Begin stores the camera
 * and clears the three lists, the Add methods fill them, and Sort puts the opaque and transparent
 * ones in order before they are drawn. Opaque draws are grouped by material and mesh, which saves
 * changes of state, while blended ones go by their depth along the view. A shadow list takes
 * opaque draws alone.
 */
#include "engine/render/draw_list.h"

#include <algorithm>
#include <bit>
#include <tuple>

#include "engine/render/graphics.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"

namespace engine {

void DrawList::Begin(Kind kind, const Eye& eye, const std::optional<Frustum>& frustum) {
    _kind = kind;
    _eye = eye;
    _frustum = frustum;
    _round = Graphics::Current().TakeNumber();
    _opaque.clear();
    _volumes.clear();
    _transparent.clear();
}

float DrawList::GetTolerance(const Bounds& bounds) const {
    const float distance = glm::distance(bounds.ClosestPoint(_eye.position), _eye.position);
    // With 0.01 per metre a box 50 metres away may stray by 0.5 metres. For a camera inside the
    // box the distance is 0, so the least tolerance counts.
    return std::max(_eye.leastTolerance, distance * _eye.tolerancePerMetre);
}

int DrawList::GetRing(const Bounds& bounds) const {
    constexpr float RingsPerDoubling = 3;
    if (_kind != Kind::Picture) return 0;
    // Distance 1 gives ring 3, 3 gives 6 and 7 gives 9, so rings widen the farther they are. The
    // added 1 keeps the logarithm from falling below 0.
    return int(RingsPerDoubling * std::log2(1 + glm::distance(bounds.Center(), _eye.position)));
}

Gpu::Draw DrawList::MakeDraw(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix) const {
    Gpu::Draw draw{&mesh, int(submesh), &matrix, owner.GetSharedMaterial(slot)};
    if (!owner._values.IsEmpty()) draw.rendererValues = &owner._values;
    if (slot < owner._slotValues.size() && owner._slotValues[slot] && !owner._slotValues[slot]->IsEmpty())
        draw.slotValues = owner._slotValues[slot].get();
    draw.owner = &owner;
    return draw;
}

void DrawList::AddVolume(const Renderer& owner, Mesh& box, const mat4& matrix) {
    if (_kind == Kind::Picture && owner.GetSharedMaterial())
        _volumes.push_back({uint64_t(owner.GetSharedMaterial()->order), MakeDraw(owner, 0, box, 0, matrix)});
}

void DrawList::Add(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix,
                   const vec3& center, const Gpu::Bones* bones) {
    const auto& submeshes = mesh.GetData().submeshes;
    if (!owner.GetSharedMaterial(slot) || submesh >= submeshes.size() || submeshes[submesh].empty()) return;
    if (owner.GetSharedMaterial(slot)->isVolume) return AddVolume(owner, mesh, matrix);
    Gpu::Draw draw = MakeDraw(owner, slot, mesh, submesh, matrix);
    draw.bones = bones;
    Add(draw, center);
}

void DrawList::AddSelection(const Renderer& owner, size_t slot, Mesh& mesh, IndexSelection& selection) {
    static constexpr mat4 InPlace(1);
    Gpu::Draw draw = MakeDraw(owner, slot, mesh, 0, InPlace);
    draw.selection = &selection;
    Add(draw, owner.GetBounds().Center());
}

void DrawList::Add(const Gpu::Draw& draw, const vec3& center) {
    Material* material = draw.material;
    if (material->blend == Blend::Opaque) {
        // Zero means that no number was given yet. The material fills the upper half of the key
        // and the mesh the lower, so equal materials lie side by side, and equal meshes within
        // them.
        if (!material->_place.number) material->_place.number = uint32_t(Graphics::Current().TakeNumber());
        if (!draw.mesh->_place) draw.mesh->_place = uint32_t(Graphics::Current().TakeNumber());
        _opaque.push_back({uint64_t(material->_place.number) << 32 | draw.mesh->_place, draw});
        return;
    }
    if (_kind == Kind::Shadow) return;
    // Farther ones have smaller keys; the bits of positive floats sort like their values.
    const float distance = std::max(glm::dot(center - _eye.position, _eye.forward), 0.0f);
    // Flipping the top bit makes signed orders sort as unsigned ones: -1 becomes 0x7FFFFFFF and 0
    // becomes 0x80000000.
    const uint64_t order = uint32_t(material->order) ^ 0x80000000u;
    _transparent.push_back({order << 32 | ~std::bit_cast<uint32_t>(distance), draw});
}

void DrawList::Add(const Renderer& owner, Mesh& mesh, const mat4& matrix, const vec3& center, const Gpu::Bones* bones) {
    const size_t submeshes = mesh.GetData().submeshes.size();
    // Without submeshes the subtraction wraps to the largest number, and the other Add drops the
    // slot. With more slots than submeshes, the last submesh is drawn again for each further slot.
    for (size_t slot = 0; slot < owner.GetSharedMaterials().size(); ++slot)
        Add(owner, slot, mesh, std::min(slot, submeshes - 1), matrix, center, bones);
}

void DrawList::Sort() {
    const auto byKey = [](const Item& a, const Item& b) { return a.key < b.key; };
    // Fighters and walls mostly stand before the scenery.
    std::ranges::sort(_opaque, {}, [](const Item& item) {
        return std::tuple(item.draw.material->order, item.draw.selection != nullptr, item.key);
    });
    // Sorted ranges compare equal however they were added, so BindSelection can tell that a
    // selection is unchanged.
    for (const Item& item : _opaque)
        if (item.draw.selection) std::ranges::sort(item.draw.selection->ranges);
    std::ranges::sort(_transparent, byKey);
}

}  // namespace engine

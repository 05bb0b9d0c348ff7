/*
 * Shows and hides triangles of a skinned mesh by rebuilding its index lists from the visibility
 * flags of named groups. Set changes the flags and then has ApplyVisibility rebuild all lists at
 * once. The first rebuild gives the renderer a private copy of the mesh and keeps the original
 * lists. Later rebuilds start from those originals, so a hidden triangle can come back.
 */
#include "game/units/wardrobe/mesh_triangle_groups.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(MeshTriangleGroups)
void MeshTriangleGroups::Describe(Fields<MeshTriangleGroups>& fields) {
    fields("_groups", &MeshTriangleGroups::_groups)("_overrideGroups", &MeshTriangleGroups::_overrideGroups);
}
void MeshTriangleGroups::TriangleGroup::Describe(Fields<TriangleGroup>& fields) {
    fields("groupName", &TriangleGroup::groupName)("triangleIndices", &TriangleGroup::triangleIndices);
    fields("visible", &TriangleGroup::visible)("bones", &TriangleGroup::bones);
}

void MeshTriangleGroups::Set(std::vector<TriangleGroup>& groups, const std::vector<std::string>& names, bool visible) {
    if (names.empty()) return;
    for (TriangleGroup& group : groups)
        if (std::ranges::find(names, group.groupName) != names.end()) group.visible = visible;
    ApplyVisibility();
}

void MeshTriangleGroups::MakeWorkingMesh(SkinnedMeshRenderer& renderer) {
    const MeshData& data = renderer.GetMesh()->GetData();
    // These lists must stay as they are: they are the source of each rebuild, and the triangle
    // numbers of the groups refer to them.
    _originalTriangles = data.submeshes;
    _workingMesh = std::make_unique<Mesh>(data);
    renderer.SetMesh(_workingMesh.get());

    // The strongest weight is the first one.
    const auto getBone = [&](uint32_t vertex) { return data.boneNames[data.weights[vertex].bones[0]]; };
    // The number runs on through the submeshes: if the first has 10 triangles, the second starts
    // at 10. The first corner alone decides which bone a triangle belongs to, and matches are
    // added to the indices that a group already has.
    int32_t triangle = 0;
    for (const std::vector<uint32_t>& corners : _originalTriangles)
        for (size_t i = 0; i < corners.size(); i += 3, ++triangle)
            for (auto* groups : {&_groups, &_overrideGroups})
                for (TriangleGroup& group : *groups)
                    if (std::ranges::find(group.bones, getBone(corners[i])) != group.bones.end())
                        group.triangleIndices.push_back(triangle);
}

size_t MeshTriangleGroups::CountTriangles() const {
    size_t corners = 0;
    for (const std::vector<uint32_t>& submesh : _originalTriangles) corners += submesh.size();
    return corners / 3;
}

void MeshTriangleGroups::ApplyVisibility() {
    auto* renderer = GetComponent<SkinnedMeshRenderer>();
    // The flags that Set has changed are kept even without a mesh, and the next rebuild that finds
    // one applies them.
    if (!renderer || !renderer->GetMesh()) return;
    if (!_workingMesh) MakeWorkingMesh(*renderer);

    std::vector<bool> isHidden(CountTriangles());
    // The pass for visible groups must come last, because it overwrites what the first pass has
    // hidden. A triangle that is in no group stays at false and is shown.
    for (const bool visible : {false, true})  // one that is seen counts more
        for (const auto* groups : {&_groups, &_overrideGroups})
            for (const TriangleGroup& group : *groups)
                if (group.visible == visible)
                    for (const int32_t triangle : group.triangleIndices) isHidden.at(triangle) = !visible;
    MeshData& data = _workingMesh->Edit();
    size_t triangle = 0;
    for (size_t submesh = 0; submesh < _originalTriangles.size(); ++submesh) {
        const std::vector<uint32_t>& all = _originalTriangles[submesh];
        std::vector<uint32_t>& shown = data.submeshes[submesh];
        shown.clear();
        // The number advances for hidden triangles too, or it would no longer match isHidden.
        for (size_t i = 0; i < all.size(); i += 3, ++triangle)
            if (!isHidden[triangle]) shown.insert(shown.end(), &all[i], &all[i] + 3);
    }
}

}  // namespace game

/*
 * Hides and shows parts of a skinned mesh by named groups of triangles. The groups come from the
 * component's fields or, if there are none, from saved JSON, and bones named in a group add their
 * triangles at the first load. A change of visibility sets flags on the groups and then works out
 * the whole mesh anew from a backup of the original corners. The result goes into a copy of the
 * mesh that belongs to this component. Triangles are numbered through the submeshes in order, and
 * the groups, the backup and the writing back rely on that numbering.
 */
#include "game/figures/wardrobe/mesh_triangle_groups.h"

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(MeshTriangleGroups)
void MeshTriangleGroups::Describe(Fields<MeshTriangleGroups>& fields) {
    FIELDS(_groups, _overrideGroups, _savedGroupsJson, _skinnedRenderer, _basisMesh);
}
void MeshTriangleGroups::GizmoColor::Describe(Fields<GizmoColor>& fields) {
    fields("r", &GizmoColor::r)("g", &GizmoColor::g)("b", &GizmoColor::b)("a", &GizmoColor::a);
}
void MeshTriangleGroups::TriangleGroup::Describe(Fields<TriangleGroup>& fields) {
    fields("groupName", &TriangleGroup::groupName)("triangleIndices", &TriangleGroup::triangleIndices);
    fields("visible", &TriangleGroup::visible)("gizmoColor", &TriangleGroup::gizmoColor);
    fields("bones", &TriangleGroup::bones, Use::Authored);
}
void MeshTriangleGroups::GroupsSaveData::Describe(Fields<GroupsSaveData>& fields) {
    fields("groups", &GroupsSaveData::groups)("overrideGroups", &GroupsSaveData::overrideGroups);
}

// ---- groups

void MeshTriangleGroups::TriangleGroup::Add(int32_t triangle) {
    // The list may be filled while the lookup is still empty. Without the rebuild a triangle
    // already in the list would be added twice.
    if (lookup.empty()) RebuildLookup();
    if (lookup.insert(triangle).second) triangleIndices.push_back(triangle);
}

void MeshTriangleGroups::TriangleGroup::Remove(int32_t triangle) {
    if (lookup.empty()) RebuildLookup();
    // The search relies on the list and the lookup holding the same triangles; the lookup decides
    // whether there is something to erase.
    if (lookup.erase(triangle)) triangleIndices.erase(std::ranges::find(triangleIndices, triangle));
}

MeshTriangleGroups::GroupList& MeshTriangleGroups::Groups() {
    EnsureGroupsLoaded();
    return _groups;
}

MeshTriangleGroups::GroupList& MeshTriangleGroups::OverrideGroups() {
    EnsureGroupsLoaded();
    return _overrideGroups;
}

void MeshTriangleGroups::EnsureGroupsLoaded() {
    // The flag is set before the work, so a failed import is not tried again at the next call.
    if (std::exchange(_groupsLoaded, true)) return;
    try {
        // Groups that are already there win over the saved text. If the text can't be parsed, the
        // lists stay as they were and the bones are still added.
        if (_groups.empty()) ImportGroupsJson(_savedGroupsJson);
    } catch (const std::exception& error) {
        Log::Error(std::string("[MeshTriangleGroups] Не удалось восстановить группы из сохранённого JSON: ") +
                   error.what());
    }
    AddTrianglesOfBones();
}

void MeshTriangleGroups::AddTrianglesOfBones() {
    const Mesh* mesh = GetMesh();
    if (!mesh || mesh->GetData().weights.empty()) return;
    const MeshData& data = mesh->GetData();
    const std::vector<uint32_t> corners = GetFlattenedTriangles(*mesh);
    for (GroupList* groups : {&_groups, &_overrideGroups})
        for (TriangleGroup& group : *groups)
            for (const std::string& name : group.bones) {
                // A name that the mesh lacks gives an index one past the last bone, which matches
                // no valid weight. A triangle goes by its first corner alone: the corner at 9
                // decides for triangle 3.
                const auto bone = std::ranges::find(data.boneNames, name) - data.boneNames.begin();
                // The strongest weight of a vertex is its first one.
                for (size_t i = 0; i < corners.size(); i += 3)
                    if (data.weights[corners[i]].bones[0] == bone) group.Add(static_cast<int32_t>(i / 3));
            }
}

std::string MeshTriangleGroups::ExportGroupsJson() const {
    return ToJson(GroupsSaveData{_groups, _overrideGroups}, {TypeTags::None, JsonLayout::Indented});
}

void MeshTriangleGroups::ImportGroupsJson(std::string_view text) {
    if (text.empty()) return;
    const auto data = FromJson<std::optional<GroupsSaveData>>(text);
    // Text without a list of groups changes nothing, while a missing list of overrides empties the
    // present one.
    if (!data || !data->groups) return;
    _groups = *data->groups;
    _overrideGroups = data->overrideGroups.value_or(GroupList());
    for (GroupList* groups : {&_groups, &_overrideGroups})
        for (TriangleGroup& group : *groups) group.RebuildLookup();
    // A direct import counts as the load, so EnsureGroupsLoaded does nothing after it.
    _groupsLoaded = true;
}

// Looks in one of the two lists, so a normal group and an override group may share a name.
MeshTriangleGroups::TriangleGroup& MeshTriangleGroups::GetOrCreateGroup(const std::string& name, bool isOverride) {
    constexpr float GoldenRatio = 0.618034f;  // keeps the hues of any number of groups apart
    GroupList& groups = isOverride ? OverrideGroups() : Groups();
    if (const auto found = std::ranges::find(groups, name, &TriangleGroup::groupName); found != groups.end())
        return *found;
    // Counts the groups of both lists: the first gets hue 0, the second 0.618, and the third
    // 1.236, which wraps to 0.236.
    const float hue = std::fmod(static_cast<float>(_groups.size() + _overrideGroups.size()) * GoldenRatio, 1.f);
    const Color color = Color::FromHsv(hue, 0.65f, 1);
    TriangleGroup& group = *groups.emplace(groups.begin());
    group.groupName = name;
    group.gizmoColor = {color.r, color.g, color.b, 1};
    return group;
}

// Goes by address, not by name, so a copy of a group removes nothing. The mesh stays as it is
// until visibility is next applied.
void MeshTriangleGroups::RemoveGroup(const TriangleGroup& group) {
    for (GroupList* groups : {&Groups(), &OverrideGroups()})
        for (auto present = groups->begin(); present != groups->end(); ++present)
            if (&*present == &group) return void(groups->erase(present));
}

std::vector<std::string> MeshTriangleGroups::GetHiddenNames(const GroupList& groups) {
    std::vector<std::string> names;
    for (const TriangleGroup& group : groups)
        if (!group.visible) names.push_back(group.groupName);
    return names;
}

void MeshTriangleGroups::Set(GroupList& groups, const std::vector<std::string>& names, bool visible) {
    // Names without a group are passed over, and groups that are not named keep their flag.
    for (TriangleGroup& group : groups)
        if (std::ranges::find(names, group.groupName) != names.end()) group.visible = visible;
    ApplyVisibility();
}

// ---- the mesh

SkinnedMeshRenderer* MeshTriangleGroups::SkinnedRenderer() {
    if (!_skinnedRenderer) _skinnedRenderer = GetComponent<SkinnedMeshRenderer>();
    return _skinnedRenderer.Get();
}

Mesh* MeshTriangleGroups::GetMesh() { return SkinnedRenderer() ? _skinnedRenderer->GetMesh() : nullptr; }

// With submeshes of 10 and 5 triangles, triangle 12 is the third of the second submesh and has the
// corners 36 to 38.
std::vector<uint32_t> MeshTriangleGroups::GetFlattenedTriangles(const Mesh& mesh) {
    std::vector<uint32_t> corners;
    for (const auto& submesh : mesh.GetData().submeshes) corners.insert(corners.end(), submesh.begin(), submesh.end());
    return corners;
}

size_t MeshTriangleGroups::TriangleCount() {
    if (HasBackup()) return _originalTrianglesFlat.size() / 3;
    return GetMesh() ? GetFlattenedTriangles(*GetMesh()).size() / 3 : 0;
}

void MeshTriangleGroups::EnsureBackupAndInstance() {
    const Mesh* mesh = GetMesh();
    if (!mesh) return;
    // The backup has to be taken before triangles are collapsed, or hidden ones could not come
    // back.
    if (!HasBackup()) {
        _submeshTriangleCounts.clear();
        for (const auto& submesh : mesh->GetData().submeshes) _submeshTriangleCounts.push_back(submesh.size() / 3);
        _originalTrianglesFlat = GetFlattenedTriangles(*mesh);
    }
    if (_workingMeshInstance) return;
    // Edits go to this copy, so other renderers that use the same mesh keep their triangles.
    _workingMeshInstance = std::make_unique<Mesh>(mesh->GetData());
    _skinnedRenderer->SetMesh(_workingMeshInstance.get());
}

void MeshTriangleGroups::ApplyVisibility() {
    if (!HasBackup()) EnsureBackupAndInstance();
    // Without a mesh there is nothing to write, but the flags stay in the groups for a later call.
    if (!HasBackup()) return;
    EnsureGroupsLoaded();

    std::vector<bool> isHidden(TriangleCount());
    // Hidden groups are marked first and visible ones clear the mark: a triangle in one group of
    // each kind ends up seen. A triangle in no group is seen as well. Numbers beyond the mesh are
    // skipped, and so are negative ones, which become huge as size_t.
    for (const bool visible : {false, true})  // a group that is seen has the last word
        for (const GroupList* groups : {&_groups, &_overrideGroups})
            for (const TriangleGroup& group : *groups)
                if (group.visible == visible)
                    for (const size_t triangle : group.triangleIndices)
                        if (triangle < isHidden.size()) isHidden[triangle] = !visible;
    // Starting from the original corners brings back triangles that an earlier call collapsed.
    std::vector<uint32_t> corners = _originalTrianglesFlat;
    // Three equal corners make a triangle without area, which draws nothing. It keeps its place,
    // so the numbering and the submesh sizes stay valid.
    for (size_t triangle = 0; triangle < isHidden.size(); ++triangle)
        if (isHidden[triangle]) corners[3 * triangle + 1] = corners[3 * triangle + 2] = corners[3 * triangle];
    WriteTriangles(corners);
}

void MeshTriangleGroups::WriteTriangles(const std::vector<uint32_t>& corners) {
    if (!HasBackup() || !GetMesh()) return;
    MeshData& data = _workingMeshInstance->Edit();
    const uint32_t* next = corners.data();
    // Cuts the flat list back into submeshes by the saved counts, so the list must hold exactly
    // three corners for each counted triangle.
    for (size_t submesh = 0; submesh < _submeshTriangleCounts.size(); ++submesh) {
        const uint32_t* const end = next + 3 * _submeshTriangleCounts[submesh];
        data.submeshes[submesh].assign(next, end);
        next = end;
    }
    _workingMeshInstance->AllowLevels();
}

}  // namespace game

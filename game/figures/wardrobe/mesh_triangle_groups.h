#pragma once
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

// Hides parts of a body that clothes cover. A triangle that is in several groups is seen when one of them is.
// Triangles are numbered through all submeshes.
class MeshTriangleGroups : public Component {
    REFLECTED(MeshTriangleGroups, Component)
    static void Describe(Fields<MeshTriangleGroups>& fields);

public:
    struct GizmoColor {
        float r = 0.3f, g = 1, b = 0.4f, a = 1;
        static void Describe(Fields<GizmoColor>& fields);
    };
    struct TriangleGroup {
        std::string groupName;
        std::vector<int32_t> triangleIndices;
        bool visible = true;
        GizmoColor gizmoColor;               // marks the group in authoring tools
        std::unordered_set<int32_t> lookup;  // the same triangles; empty until it is needed
        std::vector<std::string> bones;      // content may name bones: the triangles that follow them most are added

        void RebuildLookup() { lookup = {triangleIndices.begin(), triangleIndices.end()}; }
        void Add(int32_t triangle);
        void Remove(int32_t triangle);
        static void Describe(Fields<TriangleGroup>& fields);
    };
    using GroupList = std::vector<TriangleGroup>;

    // Each changes all groups of these names, and applies the result.
    void SetGroupVisibility(const std::vector<std::string>& names, bool visible) { Set(Groups(), names, visible); }
    void SetOverrideGroupVisibility(const std::vector<std::string>& names, bool visible) {
        Set(OverrideGroups(), names, visible);
    }
    // Collapses the hidden triangles in a copy of the mesh that the renderer has to itself.
    void ApplyVisibility();

    // ---- authoring

    GroupList& Groups();
    GroupList& OverrideGroups();
    // Reads _savedGroupsJson the first time, unless content lists groups. A damaged text is logged.
    void EnsureGroupsLoaded();
    std::string ExportGroupsJson() const;
    void ImportGroupsJson(std::string_view text);  // a damaged text is an exception
    // A new group comes first in its list. The reference holds until that list changes.
    TriangleGroup& GetOrCreateGroup(const std::string& name, bool isOverride);
    void RemoveGroup(const TriangleGroup& group);
    std::vector<std::string> GetHiddenGroupNames() { return GetHiddenNames(Groups()); }
    std::vector<std::string> GetHiddenOverrideGroupNames() { return GetHiddenNames(OverrideGroups()); }

    Mesh* BasisMesh() const { return _basisMesh.Get(); }
    SkinnedMeshRenderer* SkinnedRenderer();  // or none
    bool HasBackup() const { return !_originalTrianglesFlat.empty(); }
    size_t TriangleCount();
    static std::vector<uint32_t> GetFlattenedTriangles(const Mesh& mesh);
    void EnsureBackupAndInstance();
    void RestoreOriginal() { WriteTriangles(_originalTrianglesFlat); }

private:
    struct GroupsSaveData {
        std::optional<GroupList> groups, overrideGroups;
        static void Describe(Fields<GroupsSaveData>& fields);
    };

    static std::vector<std::string> GetHiddenNames(const GroupList& groups);
    void Set(GroupList& groups, const std::vector<std::string>& names, bool visible);
    Mesh* GetMesh();  // of the renderer, or none
    void AddTrianglesOfBones();
    void WriteTriangles(const std::vector<uint32_t>& corners);

    GroupList _groups, _overrideGroups;
    std::string _savedGroupsJson;
    bool _groupsLoaded = false;
    std::vector<uint32_t> _originalTrianglesFlat;
    std::vector<size_t> _submeshTriangleCounts;
    std::unique_ptr<Mesh> _workingMeshInstance;
    Ref<SkinnedMeshRenderer> _skinnedRenderer;  // where content names none, that of its own object
    Ref<Mesh> _basisMesh;
};

}  // namespace game

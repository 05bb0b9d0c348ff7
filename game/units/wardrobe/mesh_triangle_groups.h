#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

// Hides parts of a body that clothes cover. A triangle that is in several groups is seen when one of them is.
class MeshTriangleGroups : public Component {
    REFLECTED(MeshTriangleGroups, Component)
    static void Describe(Fields<MeshTriangleGroups>& fields);

public:
    // All groups of these names.
    void SetGroupVisibility(const std::vector<std::string>& names, bool visible) { Set(_groups, names, visible); }
    void SetOverrideGroupVisibility(const std::vector<std::string>& names, bool visible) {
        Set(_overrideGroups, names, visible);
    }

private:
    struct TriangleGroup {
        std::string groupName;
        bool visible = true;
        std::vector<std::string> bones;        // all triangles that follow one of them most
        std::vector<int32_t> triangleIndices;  // and these, counted through all submeshes

        static void Describe(Fields<TriangleGroup>& fields);
    };

    void Set(std::vector<TriangleGroup>& groups, const std::vector<std::string>& names, bool visible);
    void MakeWorkingMesh(SkinnedMeshRenderer& renderer);
    size_t CountTriangles() const;
    void ApplyVisibility();

    std::vector<TriangleGroup> _groups, _overrideGroups;
    std::vector<std::vector<uint32_t>> _originalTriangles;
    std::unique_ptr<Mesh> _workingMesh;  // that of the renderer, from the first change on
};

}  // namespace game

#pragma once
// Many meshes that stand still are drawn with one call for each material. Every mesh is still left out when the camera
// doesn't see it, and is drawn with fewer triangles when it looks small.
#include <deque>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/gpu.h"
#include "engine/render/renderer.h"

namespace engine {

// The vertices of several renderers at all their levels of detail, placed in the world.
class MergedMeshes {
public:
    // Each of the renderers draws through the result from now on, and shares its ownership.
    static void Merge(std::span<MeshRenderer* const> renderers);

    // False once the renderer has moved or shows something that can't be drawn together with the others.
    bool CanDraw(const MeshRenderer& renderer) const;
    void Collect(const MeshRenderer& renderer, DrawList& list);

private:
    struct Level {
        float error;                        // metres
        std::vector<IndexRange> submeshes;  // in `_indices`
    };
    struct Piece {
        Bounds bounds;
        size_t firstSlot;
        std::vector<Level> levels;  // the finest first
    };
    // A renderer as it was when it was merged.
    struct Member {
        const Mesh* mesh;
        uint32_t meshVersion;
        mat4 matrix;
        std::vector<Piece> pieces;
    };
    // What one list draws with one material.
    struct Choice {
        const DrawList* list;
        Ref<Material> material;
        uint64_t round = 0;
        IndexSelection selection;
    };

    void Add(const MeshRenderer& renderer);
    Level AddLevel(const MeshData& data, const mat4& matrix, float error);
    std::vector<IndexRange>& GetRanges(const MeshRenderer& renderer, size_t slot, DrawList& list);

    Mesh _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Member> _members;
    std::deque<Choice> _choices;
};

// Merges the mesh renderers on and below its object. They stay what they are: they can be switched off, get other
// materials or move. One that moves, has values of its own or is not opaque is drawn alone.
class Scenery : public Component {
    REFLECTED(Scenery, Component)

protected:
    void OnStart() override;

private:
    void Merge();

    bool _isMerged = false;
};

}  // namespace engine

#pragma once
// A figure wears many meshes on the same bones, and a weapon has several in the same place. The merger lets one draw
// stand for all parts that move and look alike. It keeps each merged mesh for as long as it is drawn.
#include <deque>
#include <memory>
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/mesh.h"

namespace engine {

class PartMerger {
public:
    // Where only the outline counts, as in a shadow, parts with different materials are merged too.
    enum class Look : uint8_t { Counts, IsIgnored };

    void Merge(std::vector<DrawList::Item>& items, Look look);
    // Small meshes that change all the time, such as those of particles, are joined anew in each frame when they follow
    // each other in the list and look alike. The order of their triangles stays.
    void JoinNeighbours(std::vector<DrawList::Item>& items);
    // Authored meshes of few vertices that look alike, such as far pickups, are placed in one mesh in each frame.
    void JoinSmallThings(std::vector<DrawList::Item>& items);
    // Frees the meshes that haven't been drawn for a while.
    void EndFrame();

private:
    struct Part {
        Ref<Mesh> mesh;
        uint32_t version;
        int submesh;
        bool operator==(const Part&) const = default;
    };
    struct Whole {
        std::vector<Part> parts;
        std::unique_ptr<Mesh> mesh;
        int idleFrames = 0;
    };

    Mesh& GetWhole();       // of `_parts`
    Mesh& TakeEmptyMesh();  // until the end of the frame

    std::vector<Part> _parts;
    std::vector<Whole> _wholes;
    std::deque<Mesh> _joined;
    size_t _joinedInUse = 0;  // in this frame
};

}  // namespace engine

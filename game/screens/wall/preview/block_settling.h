#pragma once
// The claimed block appears a little squashed and eases to its full height.
#include <vector>

#include "engine/base/object.h"
#include "engine/render/mesh.h"
#include "engine/ui/rect.h"
#include "game/names.h"

namespace game {

class BlockSettling {
public:
    // The block fills the slot, a rectangle in the space of the wall's meshes.
    void Start(const std::vector<Mesh*>& wall, const Rect& slot);
    void Stop() { _meshes.clear(); }
    // Returns whether the meshes have changed.
    bool Advance();

private:
    struct SettlingMesh {
        Ref<Mesh> mesh;
        std::vector<vec3> original;
        std::vector<bool> selected;  // for each vertex, whether it belongs to the block
    };

    std::vector<SettlingMesh> _meshes;  // empty while no block settles
    double _start = 0;                  // unscaled time
    float _center = 0;                  // the height towards which the block is squashed
};

}  // namespace game

#pragma once
// Draws the faces that hits have opened: metal whose skin folds away, and wood with a crater.
#include "game/walls/mesh/emitter/block_triangles.h"

namespace game {

class BlockWounds {
public:
    BlockWounds(const BlockShape& shape, BlockTriangles& triangles, const Transform& wall)
        : _shape(shape), _triangles(triangles), _wall(wall) {}

    void EmitTornFace(const BlockFace& face);
    void EmitScopeScar(const BlockFace& face, ColorBytes color, const ScopeScar& scar);

private:
    void EmitFoldingSkin(const BlockFace& face);
    void EmitScarSurround(const BlockFace& face, ColorBytes color, const Rect& hole);
    void ClipFace(const BlockFace& face, ColorBytes color, bool preserveColor, std::span<const vec3> polygon);

    const BlockShape& _shape;
    BlockTriangles& _triangles;
    const Transform& _wall;
};

}  // namespace game

#pragma once
// Draws the parts of a block's four sides that no neighbour hides, and a diagonal for each corner that is cut off.
#include "game/walls/mesh/emitter/block_triangles.h"

namespace game {

class BlockSides {
public:
    BlockSides(const BlockShape& shape, BlockOutlines& outlines, BlockTriangles& triangles)
        : _shape(shape), _outlines(outlines), _triangles(triangles) {}

    void EmitSides();

private:
    void EmitSealedSide(int edge);
    void EmitTexturedEnd(int edge, const EdgeSpan& fractions, float near, float far);
    void EmitDiagonalEnd(const vec3& from, const vec3& to);

    const BlockShape& _shape;
    BlockOutlines& _outlines;
    BlockTriangles& _triangles;
};

}  // namespace game

#pragma once
// Draws the intact blocks of a wall, a column at a time. A block is a sealed box of faces (BlockFaces) and sides
// (BlockSides). BlockShaper first finds its shape, which all the others only read.
#include "game/walls/mesh/emitter/block_faces.h"
#include "game/walls/mesh/emitter/block_sides.h"

namespace game {

class BlockEmitter {
public:
    BlockEmitter(const BlockWall& wall, BlockOutlines& outlines, BreachChips& chips, const WallAtlasConfig& config);

    // Replaces the content of the mesh with the intact blocks of a column, whose outlines must be up to date.
    void EmitColumn(int32_t column, MeshData& mesh);

private:
    void EmitDisplaced(int32_t index, MeshData& mesh);
    void PrepareSurface();
    void ApplyDamage(size_t firstVertex, MeshData& mesh) const;
    float VertexDamage(float damage, const vec3& position) const;
    void Place(size_t firstVertex, MeshData& mesh) const;

    const BlockWall& _wall;
    const WallAtlasConfig& _config;
    BlockShape _shape;  // of the block that is being drawn
    BlockShaper _shaper;
    PieceSurface _surface;
    BlockPainter _painter;
    BlockTriangles _triangles;
    BlockWounds _wounds;
    BlockFaces _faces;
    BlockSides _sides;
};

}  // namespace game

#pragma once
// Turns the blocks of a wall into meshes. Each build of a wall makes a new mesher, once its blocks are linked.
//
// All work is done for the wall's dirty columns only. That is enough, because whatever changes a block marks the columns of
// all the blocks that touch it. The wall clears the marks after these calls.
#include <vector>

#include "game/walls/mesh/emitter/block_emitter.h"

namespace game {

class WallMesher {
public:
    explicit WallMesher(BlockWall& wall);

    // Brings the outlines up to date. An outline that changes marks further columns.
    void PrepareRenderBounds();

    // The mesher keeps each column's vertices, so it must be given the same mesh each time.
    void RebuildMerged(Mesh& mesh);
    void RebuildColumn(int32_t column, Mesh& mesh);

private:
    void PrepareOutline(int32_t index);
    float RenderHalfDepth(int32_t index) const;
    void ReserveMerged(MeshData& merged);

    BlockWall& _wall;
    WallAtlasConfig& _config;
    BlockOutlines _outlines;
    BreachChips _chips;
    BlockEmitter _emitter;
    std::vector<int32_t> _changedColumns;
    std::vector<MeshData> _columns;  // of a merged mesh
};

}  // namespace game

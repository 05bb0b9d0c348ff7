/*
 * EmitFace runs the whole sequence for one side of the block: edges, frame, then plate, with the
 * frame handing its inner outline to the plate through a shared buffer.
 */
#pragma once
// Draws the two faces of a block, each in a frame of bevel strips that leads to the block's sides.
#include "game/walls/mesh/emitter/block_wounds.h"

namespace game {

class BlockFaces {
public:
    BlockFaces(const BlockShape& shape, BlockTriangles& triangles, BlockWounds& wounds, const WallAtlasConfig& config);

    void EmitFace(float sign);

private:
    using Surface = BlockTriangles::Surface;

    void SetFaceEdges(BlockFace& face) const;
    void AlignPieceFaceCorners(BlockFace& face) const;
    void EmitFrame(const BlockFace& face);
    void EmitBevelStrip(const BlockFace& face, const BlockSegment& outer, const BlockSegment& inner, Surface surface,
                        float shade);
    void EmitNotchedBevel(const BlockFace& face, int edge, const BlockSegment& outer);
    void CloseCorner(const BlockFace& face, int edge);
    void AddNotchedFacePoint(const vec3& point);
    void EmitFacePlate(const BlockFace& face, ColorBytes color);
    void EmitNotchedFace(const BlockFace& face, ColorBytes color);
    BlockSegment OuterSegment(int edge, float sign) const;

    // The owner rewrites this shape for each block, so nothing derived from it may be kept from
    // one block to the next.
    const BlockShape& _shape;
    BlockTriangles& _triangles;
    BlockWounds& _wounds;
    const WallAtlasConfig& _config;
    // Buffers that are reused to save allocations. While a face is cut into ears, an index means
    // the same point in both.
    std::vector<vec3> _notchedFace, _sunkFace;
};

}  // namespace game

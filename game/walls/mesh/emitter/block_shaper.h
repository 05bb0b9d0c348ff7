#pragma once
// The record of the block that is being drawn, with all that its faces, sides and wounds have in common.
#include "game/walls/mesh/breach_chips.h"

namespace game {

// Points are measured from the middle of the block until they become vertices.
struct BlockSegment {
    vec3 Start, End;
};

// The regions of the atlas on a block.
struct BlockCells {
    AtlasCell Front, Back, TopAndBottom, LeftAndRight;
    EdgeSpan VerticalBounds;  // the heights that the cell of the left and right sides spans
};

struct BlockShape {
    int32_t Index = NoBlock;
    const WallBlock* Block = nullptr;
    const BlockOutline* Outline = nullptr;
    const BlockCells* Cells = nullptr;
    vec3 Center{0};  // It includes the block's push.
    vec3 Half{0};
    float Damage = 0;
    ColorBytes Color;
    std::array<int32_t, 4> Mates{};  // on each edge
    int32_t MetalMate = NoBlock;
    uint8_t BendCorners = 0;              // a bit for each corner at which the block's piece bends
    std::array<BlockSegment, 4> Outer{};  // its edges without the cut corners, at z = 0
    const BreachChips* Chips = nullptr;   // They are fitted to its faces, until the next block has its shape.
    BreachChips::FaceRoom FaceRoom;
    bool IsNotched = false;  // Its faces are no plain rectangles.

    bool IsInGroup() const { return Outline->IsInGroup(); }
    bool IsFree(int edge) const { return Mates[edge] == NoBlock; }
    const BreachChip& ChipOn(int edge) const { return (*Chips)[edge]; }
    float FaceUOrientation(float sign) const;       // -1 mirrors the texture of this face
    float GroundSinkAt(float heightInBlock) const;  // how far a point of the wall's foot reaches into the ground
};

class BlockShaper {
public:
    BlockShaper(const BlockWall& wall, BlockOutlines& outlines, BreachChips& chips);

    BlockShape Shape(int32_t index);

private:
    BlockCells PickCells(const WallBlock& block) const;
    AtlasCell EndAtlasCell(const WallBlock& block, bool horizontal, EdgeSpan& verticalBounds) const;
    uint8_t FindBendCorners(const BlockShape& shape) const;
    uint8_t SharedOpenEdges(const BlockShape& shape) const;
    BreachChips::FaceRoom FindFaceRoom(const BlockShape& shape) const;
    ColorBytes SharedFaceTint(const BlockShape& shape) const;

    const BlockWall& _wall;
    BlockOutlines& _outlines;
    BreachChips& _chips;
    std::vector<BlockCells> _cells;  // A block keeps its cells for good, so they are picked once.
};

}  // namespace game

#pragma once
// The blocks of one wall as they stand now, which of them touch, and which columns must be drawn again. BlockWall fills it
// with each build. Afterwards no block is added or removed, but hits change their records.
#include <span>
#include <vector>

#include "game/walls/blocks/wall_block.h"
#include "game/walls/blocks/wall_contacts.h"

namespace game {

class WallModel {
public:
    // The blocks don't need to know their neighbours yet. All columns that have blocks are dirty.
    void Fill(std::vector<WallBlock> blocks, size_t columnCount);

    // These two take an index that names no block.
    bool IsBroken(int32_t index) const { return index < 0 || index >= std::ssize(Blocks) || Blocks[index].Broken; }
    bool HasIntact(int32_t index) const { return !IsBroken(index); }
    // Looks among the bricks that support this block or that it supports. Returns the intact one whose centre is nearest
    // to the point.
    int32_t NearestBrickBeside(int32_t index, const vec3& point, int32_t except = NoBlock) const;

    void MarkDirty(int32_t column);
    void MarkRenderContactsDirty(int32_t index);  // its column, and those of its render contacts
    void MarkOutlineDirty(int32_t index);         // the same, for a change that reaches the outlines of blocks

    std::vector<WallBlock> Blocks;
    std::vector<std::vector<int32_t>> ColumnBlocks;  // for each column of the layout
    WallContacts Contacts;
    int32_t IntactCount = 0;
    std::vector<uint8_t> Dirty;      // for each column
    bool RenderBoundsDirty = false;  // The outlines in the dirty columns must be found again before they are drawn.
};

}  // namespace game

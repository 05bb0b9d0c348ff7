#pragma once
// Which blocks of a wall touch each other.
#include <span>
#include <vector>

#include "game/walls/blocks/wall_block.h"

namespace game {

// A list of block indices for each block. All lists lie in one array.
class BlockLists {
public:
    std::span<const int32_t> operator[](int32_t block) const {
        return {_entries.data() + _starts[block], _entries.data() + _starts[block + 1]};
    }
    // The lists are filled one after another, in the order of the blocks.
    void Add(int32_t entry) { _entries.push_back(entry); }
    void EndList() { _starts.push_back(static_cast<int32_t>(_entries.size())); }

private:
    std::vector<int32_t> _starts{0};
    std::vector<int32_t> _entries;
};

// Each list is in the order of the indices.
struct WallContacts {
    BlockLists Supports;  // the blocks that hold a block up, or that it holds, from the side too
    BlockLists Render;    // the blocks whose look depends on a block
};

// Writes the neighbours, joins, plate mates and face caps into the blocks.
WallContacts LinkNeighbours(std::span<WallBlock> blocks);

}  // namespace game

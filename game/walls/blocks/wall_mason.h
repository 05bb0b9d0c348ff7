#pragma once
// The mason lays the blocks of a wall: column by column, course by course from the ground, and piece by piece from the
// left. The same layout and levels always give the same blocks.
#include <span>
#include <vector>

#include "game/walls/blocks/wall_block.h"

namespace game {

struct WallBuildState;
class WallLayout;
class WallTypePreset;

// How a wall is built when it isn't for a match.
struct WallBuildOptions {
    // The preview of whoever authors presets. It has no colliders and no renderers, only one empty merged mesh, which
    // FlushDirty fills. Its blocks have the stats of their presets, without any balance on top.
    bool renderOnly = false;
    const WallTypePreset* previewPreset = nullptr;            // for every slot
    std::span<const WallTypePreset* const> previewPalette{};  // or one for each level, from level 1 on
    bool presentation = false;                                // It is drawn, but has no colliders.
};

// The blocks know nothing of their neighbours yet.
std::vector<WallBlock> LayBlocks(const WallLayout& layout, const WallBuildState& state,
                                 const WallBuildOptions& options = {});

}  // namespace game

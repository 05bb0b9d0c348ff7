/*
 * Takes over the finished blocks of a wall, indexes them by column and links their neighbours,
 * then records which columns a change has made out of date for drawing.
 */
#include "game/walls/blocks/wall_model.h"

namespace game {

void WallModel::Fill(std::vector<WallBlock> blocks, size_t columnCount) {
    Blocks = std::move(blocks);
    IntactCount = static_cast<int32_t>(Blocks.size());
    ColumnBlocks.assign(columnCount, {});
    // A block's Column must be below columnCount. Indices enter in rising order, and the lists
    // hold for as long as Blocks isn't reordered.
    for (int32_t i = 0; i < IntactCount; ++i) ColumnBlocks[Blocks[i].Column].push_back(i);
    Contacts = LinkNeighbours(Blocks);

    Dirty.clear();
    for (const std::vector<int32_t>& column : ColumnBlocks) Dirty.push_back(!column.empty());
    RenderBoundsDirty = true;
}

int32_t WallModel::NearestBrickBeside(int32_t index, const vec3& point, int32_t except) const {
    int32_t nearest = NoBlock;
    float nearestDistance = 0;  // squared
    for (const int32_t candidate : Contacts.Supports[index]) {
        const WallBlock& block = Blocks[candidate];
        if (candidate == except || !block.IsIntact(WallMaterial::Brick)) continue;
        const float distance = glm::dot(block.Center - point, block.Center - point);
        // NoBlock marks that nothing was found yet, so the first candidate is taken at any
        // distance. On a tie the earlier one stays.
        if (nearest != NoBlock && distance >= nearestDistance) continue;
        nearest = candidate;
        nearestDistance = distance;
    }
    return nearest;
}

void WallModel::MarkDirty(int32_t column) {
    // Columns outside the wall are ignored.
    if (column >= 0 && column < std::ssize(Dirty)) Dirty[column] = true;
}

void WallModel::MarkRenderContactsDirty(int32_t index) {
    MarkDirty(Blocks[index].Column);
    for (const int32_t contact : Contacts.Render[index]) MarkDirty(Blocks[contact].Column);
}

void WallModel::MarkOutlineDirty(int32_t index) {
    RenderBoundsDirty = true;
    MarkRenderContactsDirty(index);
}

}  // namespace game

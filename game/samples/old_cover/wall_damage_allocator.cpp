/*
 * Spreads the hits over the blocks that they may touch. A hit is only noted at first, and the
 * first one starts a short wait in which others can join. Then each block gets its circles in one
 * call, and so rebuilds its meshes once. A grid of cells, filled through AddRegion, spares looking
 * at every block.
 */
#include "game/samples/old_cover/wall_damage_allocator.h"

#include "engine/base/map.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/walls/object_to_hit.h"

namespace game::Legacy {

REGISTER(WallDamageAllocator)
void WallDamageAllocator::Describe(Fields<WallDamageAllocator>& fields) { FIELDS(blockSize, _batchDelay, cellSize); }

void WallDamageAllocator::AddRegion(RegionGenerator& region) {
    // The cell is not updated later, so a block must stay where it was added.
    _regionGrid[GetCell(region.GetTransform().GetPosition())].emplace_back(&region);
}

WallDamageAllocator::Cell WallDamageAllocator::GetCell(vec2 position) const {
    // Rounding down keeps cells equally wide below zero: with a size of 10, -0.5 is in cell -1.
    const vec2 cell = glm::floor(position / static_cast<float>(cellSize));
    return {ToInteger(cell.x), ToInteger(cell.y)};
}

std::array<WallDamageAllocator::Cell, 9> WallDamageAllocator::GetNeighborCells(Cell cell) {
    std::array<Cell, 9> cells;
    // For i = 5 the offsets are 5 / 3 - 1 = 0 and 5 % 3 - 1 = 1, the cell above.
    for (int i = 0; i < std::ssize(cells); ++i) cells[i] = {cell.first + i / 3 - 1, cell.second + i % 3 - 1};
    return cells;
}

bool WallDamageAllocator::CircleIntersectsRectangle(vec2 centre, float radius, vec2 rectMin, vec2 rectMax) {
    // The way to the nearest point of the rectangle, which is zero for a centre inside it. A
    // circle that just touches counts.
    const vec2 way = glm::clamp(centre, rectMin, rectMax) - centre;
    return glm::dot(way, way) <= radius * radius;
}

void WallDamageAllocator::Hit(const vec3& point, float radius) {
    PlayHitSound(HitBodyType::Wall);
    _pendingCircles.push_back({point, radius});
    if (!_isBatching) RunBatch().Forget();
}

// This is a task and no sequence: one that was stopped in its wait would leave the batch open for good.
Task<> WallDamageAllocator::RunBatch() {
    _isBatching = true;
    co_await Seconds(_batchDelay);
    CutPendingCircles();
    _isBatching = false;
}

void WallDamageAllocator::CutPendingCircles() {
    const int halfBlock = blockSize / 2;
    Map<RegionGenerator*, std::vector<CircleToCut>> touched;
    // Taking the whole list leaves an empty one for the next batch.
    for (const CircleToCut& circle : std::exchange(_pendingCircles, {})) {
        // A block is filed only under its middle, so it can reach into the next cell. Half a block
        // and the radius together must not exceed a cell, or a touched block could be missed.
        for (const Cell& cell : GetNeighborCells(GetCell(circle.Position))) {
            const auto regions = _regionGrid.find(cell);
            if (regions == _regionGrid.end()) continue;
            for (const Ref<RegionGenerator>& region : regions->second) {
                if (!region) continue;
                const vec2 middle = region->GetTransform().GetPosition();
                // This is a rough choice by square; Cut then tests the single nodes.
                if (CircleIntersectsRectangle(circle.Position, circle.Radius, middle - vec2(halfBlock),
                                              middle + vec2(halfBlock)))
                    touched[region.Get()].push_back(circle);
            }
        }
    }
    for (const auto& [region, circles] : touched) region->Cut(circles, RegionGenerator::Emptied);
}

}  // namespace game::Legacy

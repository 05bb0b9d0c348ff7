#pragma once
// Collects the hits on the older wall for a moment, and then lets each block that they touch cut all of them at once. It
// stands on the wall's parent.
#include <array>
#include <map>

#include "engine/tasks/task.h"
#include "game/samples/old_cover/region_generator.h"

namespace game::Legacy {

class WallDamageAllocator : public Component {
    REFLECTED(WallDamageAllocator, Component)
    static void Describe(Fields<WallDamageAllocator>& fields);

public:
    using Cell = std::pair<int, int>;

    void AddRegion(RegionGenerator& region);
    void Hit(const vec3& point, float radius);

    Cell GetCell(vec2 position) const;
    static std::array<Cell, 9> GetNeighborCells(Cell cell);
    static bool CircleIntersectsRectangle(vec2 centre, float radius, vec2 rectMin, vec2 rectMax);

private:
    Task<> RunBatch();
    void CutPendingCircles();

    // Both are whole metres, and must suit the size of the wall's blocks.
    int blockSize = 10;  // A circle counts for a block when it touches a square of this size, rounded down to even.
    int cellSize = 10;
    float _batchDelay = 0.01f;  // in seconds

    std::map<Cell, std::vector<Ref<RegionGenerator>>> _regionGrid;
    std::vector<CircleToCut> _pendingCircles;
    bool _isBatching = false;
};

}  // namespace game::Legacy

/*
 * Records the cover on the player's side and whether enough of him shows beside it, and chooses
 * where to shoot. Scan casts the same rays once for cover and once for the player, so both grids
 * can be compared cell by cell. GetShootPoint and GetSafeSegments then work on the cover of the
 * last scan, but take the player's present position.
 */
#include "game/duel/opponents/scanners/player_scanner.h"

#include <cmath>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/transform.h"
#include "game/core/utilities/collections.h"

namespace game::Legacy {

namespace {

constexpr int VisibleFrom = 9;  // cells

// Half the width of the window around the player. With 40 cells, a luck of 0 gives 20, 0.5 gives
// 10 and 1 gives 0, which leaves only his own cell.
int GetReach(float luck, int cells) {
    return static_cast<int>(std::nearbyint((1 - luck) * static_cast<float>(cells) * 0.5f));
}

}  // namespace

REGISTER(PlayerScanner)
void PlayerScanner::Describe(Fields<PlayerScanner>& fields) { FIELDS(_playerMask, _obstacleMask); }

void PlayerScanner::Scan(SideMap& map) {
    const RayGrid rays = map.GetRays(-1, RayLength);
    map.SetCover(PhysicsWorld::Current().CastGrid(rays, _obstacleMask));
    const GridBits player = PhysicsWorld::Current().CastGrid(rays, _playerMask);
    int visible = 0;
    for (int row = 0; row < map.GetHeight(); ++row)
        for (int column = 0; column < map.GetWidth(); ++column)
            visible += player.Get(column, row) && !map.GetCover().Get(column, row);
    _isPlayerVisible = visible >= VisibleFrom;
}

vec3 PlayerScanner::GetShootPoint(const Transform& player, float luck) const {
    const SideMap& map = GetMap();
    const glm::ivec2 center = map.WorldToMatrixPosition(player.GetPosition());
    std::vector<glm::ivec2> cells;
    const auto collect = [&](glm::ivec2 reach) {
        for (int column = std::max(0, center.x - reach.x); column <= std::min(map.GetWidth() - 1, center.x + reach.x);
             ++column)
            for (int row = std::max(0, center.y - reach.y); row <= std::min(map.GetHeight() - 1, center.y + reach.y);
                 ++row)
                if (map.GetCover().Get(column, row)) cells.emplace_back(column, row);
    };
    collect({GetReach(luck, map.GetWidth()), GetReach(luck, map.GetHeight())});
    // A reach of the whole map takes in each cell, wherever the player stands.
    if (cells.empty()) collect({map.GetWidth(), map.GetHeight()});
    if (cells.empty()) return player.GetPosition();
    const glm::ivec2 cell = Random::Current().Pick(cells);
    return map.MatrixToWorldPosition(cell.x, cell.y);
}

std::vector<Segment> PlayerScanner::GetSafeSegments(float threshold, float minWidth, const Transform& player) const {
    const float x = player.GetPosition().x;
    // Sorts by the middle of a stretch, not by its nearer end. For a player at 0, the stretch 3 to
    // 5 comes before 1 to 9.
    return SortedBy(GetMap().GetSafeSegments(threshold, minWidth),
                    [&](const Segment& segment) { return std::abs((segment.x + segment.y) / 2 - x); });
}

}  // namespace game::Legacy

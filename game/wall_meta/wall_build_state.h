#pragma once
#include <string>
#include <vector>

#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

// The blocks that a player gets for free when he first meets the wall in this arena or a later one.
struct ArenaPreset {
    int fromArena = 1;  // Arenas count from 1 here.
    // On each side and in each row, so many columns from the gap outwards get a block of level 1.
    int leftBottom = 0, leftTop = 0, rightBottom = 0, rightTop = 0;
    int bricks = 0;  // The gift after the wall's tutorial, for a player who has already fought duels.

    static void Describe(Fields<ArenaPreset>& fields);
};

// The state holds the level of each slot of a wall: 0 for an empty slot, else a level of WallTypes.
struct WallBuildState {
    static constexpr int LowerBandCourses = 6;

    WallBuildState() = default;
    explicit WallBuildState(int slotCount) : Slots(slotCount) {}

    // A slot that the state doesn't have reads as empty and can't be set.
    int Get(int column, int row) const;
    void Set(int column, int row, int level);  // The level is clamped to those that exist.
    WallBuildState Clone() const { return *this; }

    static int MaxState();
    static int NextState(const WallLayout& layout, int column, int row, int current);
    static WallMaterial MaterialAt(int level, int course);
    static std::string StateName(int level);
    static float ReductionForState(int level);

    // The wall of a new player has both columns beside the gap and the bottom of the right window column.
    static WallBuildState CreateStarter(const WallLayout& layout);
    static int StarterExtraColumn(const WallLayout& layout);  // Returns -1 when the layout has none.
    // Older saves had one level for a whole window column. Returns whether a top slot got the level of its bottom.
    static bool MigrateWindowSplit(const WallLayout& layout, WallBuildState& state);

    static std::vector<ArenaPreset>& ArenaPresets();       // The list is empty until the WallConfig is applied.
    static const ArenaPreset* ArenaPresetFor(int league);  // Leagues count from 0. The result may be null.
    // Fills empty slots only, and returns whether it filled any.
    static bool ApplyArenaPreset(const WallLayout& layout, WallBuildState& state, int league);

    std::vector<int> Slots;  // Indexed by WallLayout::SlotIndex.
};

}  // namespace game

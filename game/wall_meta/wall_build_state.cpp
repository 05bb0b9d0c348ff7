/*
 * Keeps the levels of a wall's slots and fills them for new players, older saves and arena gifts.
 * Get and Set check a slot against the state's own size, so a layout with more columns than the
 * state does no harm. The fill methods rely on this and walk through the layout's columns. The
 * arena presets are not part of a state: one list in the application's container serves all of
 * them.
 */
#include "game/wall_meta/wall_build_state.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/wall_meta/wall_types.h"

namespace game {

namespace {

class ActiveArenaPresets : public Object {
    REFLECTED(ActiveArenaPresets, Object)
public:
    std::vector<ArenaPreset> presets;
};
REGISTER(ActiveArenaPresets)

bool HasSlot(const WallBuildState& state, int column, int row) {
    // The row needs its own check, since a row that is too high would land in the slots of the
    // next column. The index is computed in 64 bits so that a huge column from a damaged save
    // can't overflow.
    return column >= 0 && row >= 0 && row < WallLayout::Rows &&
           int64_t{column} * WallLayout::Rows + row < std::ssize(state.Slots);
}

int GetColumnCount(const ArenaPreset& preset, bool isLeft, int row) {
    if (isLeft) return row == 0 ? preset.leftBottom : preset.leftTop;
    return row == 0 ? preset.rightBottom : preset.rightTop;
}

}  // namespace

void ArenaPreset::Describe(Fields<ArenaPreset>& fields) {
    FIELDS(fromArena, leftBottom, leftTop, rightBottom, rightTop, bricks);
}

int WallBuildState::Get(int column, int row) const {
    return HasSlot(*this, column, row) ? Slots[WallLayout::SlotIndex(column, row)] : 0;
}

void WallBuildState::Set(int column, int row, int level) {
    if (HasSlot(*this, column, row)) Slots[WallLayout::SlotIndex(column, row)] = WallTypes::Clamp(level);
}

int WallBuildState::MaxState() { return WallTypes::Count(); }
int WallBuildState::NextState(const WallLayout&, int, int, int current) {
    // At the highest level the result equals the current one, and a level above it comes back as
    // the highest.
    return current < MaxState() ? current + 1 : MaxState();
}
WallMaterial WallBuildState::MaterialAt(int level, int course) { return WallTypes::MaterialAt(level, course); }
std::string WallBuildState::StateName(int level) { return WallTypes::Name(level); }
float WallBuildState::ReductionForState(int level) { return WallTypes::Reduction(level); }

WallBuildState WallBuildState::CreateStarter(const WallLayout& layout) {
    WallBuildState state(layout.SlotCount());
    for (int column = 0; column < layout.ColumnCount(); ++column) {
        // Distance counts columns outwards from the gap, and those right beside it have 0.
        if (layout.Distance[column] != 0 || !layout.IsSlotUsable(column, 0)) continue;
        for (int row = 0; row < WallLayout::Rows; ++row) state.Set(column, row, 1);
    }
    if (const int extra = StarterExtraColumn(layout); extra >= 0) state.Set(extra, 0, 1);
    return state;
}

int WallBuildState::StarterExtraColumn(const WallLayout& layout) {
    for (int column = 0; column < layout.ColumnCount(); ++column) {
        const bool isRightWindow =
            layout.Columns[column].Kind == WallColumnKind::Window && layout.Columns[column].CenterX > 0;
        // The first match from the left wins. CreateStarter and GrantStarterExtra share this
        // search, so new and older players get the block in the same column.
        if (isRightWindow && layout.Distance[column] == 1 && layout.IsSlotUsable(column, 0)) return column;
    }
    return -1;
}

bool WallBuildState::MigrateWindowSplit(const WallLayout& layout, WallBuildState& state) {
    bool hasChanged = false;
    for (int column = 0; column < layout.ColumnCount(); ++column) {
        if (layout.Columns[column].Kind != WallColumnKind::Window) continue;
        // Only a built bottom with an empty top is copied. A wall saved after the split can look
        // the same, so the caller must make sure that this runs once per record.
        if (state.Get(column, 0) <= 0 || state.Get(column, 1) != 0) continue;
        state.Set(column, 1, state.Get(column, 0));
        hasChanged = true;
    }
    return hasChanged;
}

std::vector<ArenaPreset>& WallBuildState::ArenaPresets() {
    // The first call registers the list, still empty. Callers get the shared list itself and not a
    // copy.
    return Application::Current().container->GetOrRegister<ActiveArenaPresets>().presets;
}

const ArenaPreset* WallBuildState::ArenaPresetFor(int league) {
    const ArenaPreset* best = nullptr;
    // The league is turned into an arena by adding 1. With presets from arenas 1, 3 and 5, league
    // 3 is arena 4 and gets the preset of arena 3. Of two presets for the same arena the first
    // wins. The pointer leads into the shared list and is void once that list is refilled.
    for (const ArenaPreset& preset : ArenaPresets())
        if (preset.fromArena <= league + 1 && (!best || preset.fromArena > best->fromArena)) best = &preset;
    return best;
}

bool WallBuildState::ApplyArenaPreset(const WallLayout& layout, WallBuildState& state, int league) {
    const ArenaPreset* preset = ArenaPresetFor(league);
    if (!preset) return false;
    bool hasChanged = false;
    for (int column = 0; column < layout.ColumnCount(); ++column) {
        for (int row = 0; row < WallLayout::Rows; ++row) {
            // Slots that are already built keep their level, so applying the same preset again
            // changes nothing.
            if (!layout.IsSlotUsable(column, row) || state.Get(column, row) != 0) continue;
            // A count of 2 fills the distances 0 and 1, and a count of 0 fills none. Columns with
            // a negative CenterX belong to the left side.
            if (layout.Distance[column] >= GetColumnCount(*preset, layout.Columns[column].CenterX < 0, row)) continue;
            state.Set(column, row, 1);
            hasChanged = true;
        }
    }
    return hasChanged;
}

}  // namespace game

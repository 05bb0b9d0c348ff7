/*
 * Builds the bot's wall by spending a budget of points, one level at a time, on top of the starter
 * wall. Create derives the budget and the least size from the player's wall, and Spend then picks
 * at random between building new slots and raising built ones. Early matches keep the plain
 * starter wall, and some later ones get extra points. The shared instance remembers the figures of
 * the last wall created.
 */
#include "game/walls/match/wall_bot_builder.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/space/math.h"
#include "game/wall_meta/wall_economy.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_tuning.h"

namespace game {

namespace {

struct Slot {
    int32_t Column, Row;

    friend bool operator==(const Slot&, const Slot&) = default;
};

// The slots on which the next point may be spent.
struct Candidates {
    std::vector<Slot> Build, Upgrade;
};

// At least 1, so a column can't be started before the one inward of it, even if the setting is 0.
int32_t NeededInnerLevel() { return std::max(WallEconomy::Current().AdjacencyNeedState, 1); }

bool IsUnlocked(const WallLayout& layout, int32_t league, int32_t column, int32_t row) {
    return std::max(league, 0) >= WallEconomy::UnlockLeague(layout, column, row);
}

// A negative result counts as 0, so a bonus can't take points away.
int32_t BonusOf(const FormulaValue& formula) { return std::max(RoundToInteger(formula.Value()), 0); }
int32_t ArenaBonus() { return BonusOf(WallTuning::Current().BotPointsPerArena); }
int32_t BoostBonus() { return BonusOf(WallTuning::Current().BotBoostPoints); }

// A slot at its highest level lands in neither list. The league limits new slots only; a built one
// can be raised regardless.
Candidates CollectCandidates(const WallLayout& layout, const WallBuildState& state, int32_t league) {
    Candidates candidates;
    for (int32_t column = 0; column < std::ssize(layout.Columns); ++column)
        for (int32_t row = 0; row < WallLayout::Rows; ++row) {
            if (!layout.IsSlotUsable(column, row)) continue;
            const int32_t level = state.Get(column, row);
            if (level <= 0 && WallBotBuilder::CanBuild(layout, state, league, column, row))
                candidates.Build.push_back({column, row});
            else if (level > 0 && level < WallBuildState::MaxState())
                candidates.Upgrade.push_back({column, row});
        }
    return candidates;
}

// Returns the built slots whose low level alone keeps the next column outward from being started.
std::vector<Slot> CollectUnlockers(const WallLayout& layout, const WallBuildState& state, int32_t league) {
    std::vector<Slot> unlockers;
    for (int32_t column = 0; column < std::ssize(layout.Columns); ++column) {
        const Slot inner{layout.Inner[column], 0};
        // Only the bottom row matters, because CanBuild looks at nothing else of the inner column.
        // Columns that are already started or have no inner one are not held up.
        if (inner.Column < 0 || !layout.IsSlotUsable(column, 0) || state.Get(column, 0) > 0) continue;
        const int32_t level = state.Get(inner.Column, 0);
        // With a needed level of 3, an inner slot at 1 or 2 qualifies. One at 0 doesn't, as it has
        // to be built first. The cap keeps a slot at its highest level out when the setting asks
        // for more than that.
        const bool isTooLow = level > 0 && level < std::min(NeededInnerLevel(), WallBuildState::MaxState());
        if (isTooLow && IsUnlocked(layout, league, column, 0) && std::ranges::count(unlockers, inner) == 0)
            unlockers.push_back(inner);
    }
    return unlockers;
}

// Returns the points that found no slot.
int32_t Spend(int32_t points, WallBuildState& state, const WallLayout& layout, int32_t league, int32_t minSize,
              RandomStream& rnd) {
    // The candidates are collected again for each point, because the last one may have opened a
    // new slot or filled one up.
    for (int32_t builtNew = 0; points > 0; --points) {
        const auto [build, upgrade] = CollectCandidates(layout, state, league);
        if (build.empty() && upgrade.empty()) break;

        const bool isTooSmall = WallBotBuilder::BuiltCount(state) < minSize;
        // Below the least size, or with nothing to raise, a new slot is certain if there is one.
        // The random number is drawn only when there is a real choice, so changing the order of
        // these tests would shift the later draws.
        const bool expands = !build.empty() &&
                             (isTooSmall || upgrade.empty() || rnd.Fraction() < WallBotBuilder::ExpandChance(builtNew));
        // The wall is too small but nothing can be built, so the point goes to a slot that holds
        // up the next column. If there is none, any upgrade will do. The list picked from can't be
        // empty: when the wall doesn't expand, there is something to upgrade.
        const std::vector<Slot> unlockers =
            isTooSmall && !expands ? CollectUnlockers(layout, state, league) : std::vector<Slot>();
        const Slot slot = rnd.Pick(expands ? build : unlockers.empty() ? upgrade : unlockers);
        state.Set(slot.Column, slot.Row, state.Get(slot.Column, slot.Row) + 1);
        builtNew += expands;
    }
    return points;
}

}  // namespace

REGISTER(WallBotBuilder)

WallBotBuilder& WallBotBuilder::Current() { return Application::Current().container->GetOrRegister<WallBotBuilder>(); }

WallBuildState WallBotBuilder::Create(const WallLayout& layout, const WallBuildState& player, int32_t league,
                                      int32_t match, RandomStream& rnd) {
    WallBuildState state = WallBuildState::CreateStarter(layout);
    const bool isStarterMatch = match <= WallTuning::Current().BotStarterMatches;
    const bool boosted = !isStarterMatch && IsBoostedMatch(match);
    // Recorded before the early return, so the figures also describe a starter wall.
    WallBotBuilder& last = Current();
    last._lastMatch = match;
    last._lastBoosted = boosted;
    last._lastPoints = PlayerPoints(state);
    if (isStarterMatch) return state;

    // The budget includes the points already in the starter wall. With a budget of 10 and a
    // starter of 3, Spend gets 7, and if 2 find no slot, 8 are used. If the starter exceeds the
    // budget, Spend returns the negative rest unchanged and the points used equal the starter's.
    const int32_t budget = Points(player, boosted), minSize = MinSize(player);
    last._lastPoints = budget - Spend(budget - PlayerPoints(state), state, layout, league, minSize, rnd);
    Log::Info(
        Format("[Wall] Bot wall: match={0}; league={1}; boosted={2}; player={3}; size={4}/{5} min={6}; "
               "points={7}; used={8}",
               match, league, boosted, PlayerPoints(player), BuiltCount(state), BuiltCount(player), minSize, budget,
               last._lastPoints));
    return state;
}

// With a first match of 5 and a period of 3, matches 5, 8 and 11 are boosted. A period below 1
// boosts the first alone, and a first match below 1 turns boosts off.
bool WallBotBuilder::IsBoostedMatch(int32_t match) {
    const int32_t first = WallTuning::Current().BotBoostFirstMatch, period = WallTuning::Current().BotBoostPeriod;
    if (first < 1 || match < first) return false;
    return period < 1 ? match == first : (match - first) % period == 0;
}

// Each new slot makes the next less likely. From 0.8 with a step of 0.1 and a minimum of 0.3, the
// chance is 0.6 after two and stays at 0.3 from the fifth on. A minimum above the starting chance
// wins.
float WallBotBuilder::ExpandChance(int32_t builtNew) {
    const WallTuning& tuning = WallTuning::Current();
    const float drop = std::max(tuning.BotExpandChanceStep, 0.f) * static_cast<float>(std::max(builtNew, 0));
    return std::max(Clamp01(tuning.BotExpandChanceMin), Clamp01(tuning.BotExpandChance) - drop);
}

// An upper slot needs just the bottom slot of its own column. A bottom slot needs the inner
// column's bottom slot at the needed level, or no inner column at all. Whether the slot is usable
// or already built is left to the caller.
bool WallBotBuilder::CanBuild(const WallLayout& layout, const WallBuildState& state, int32_t league, int32_t column,
                              int32_t row) {
    if (!IsUnlocked(layout, league, column, row)) return false;
    if (row > 0) return state.Get(column, 0) > 0;
    const int32_t inner = layout.Inner[column];
    return inner < 0 || state.Get(inner, 0) >= NeededInnerLevel();
}

// One level is worth one point, for the player's wall as well as the bot's.
int32_t WallBotBuilder::PlayerPoints(const WallBuildState& state) {
    int32_t points = 0;
    for (const int32_t level : state.Slots) points += std::max(level, 0);
    return points;
}

int32_t WallBotBuilder::BuiltCount(const WallBuildState& state) {
    return static_cast<int32_t>(std::ranges::count_if(state.Slots, [](int32_t level) { return level > 0; }));
}

int32_t WallBotBuilder::MinSize(const WallBuildState& player) {
    const float share = Clamp01(WallTuning::Current().BotMinSizeRatio);
    // Rounds up, so half of 5 slots gives 3. The small subtraction keeps a product such as
    // 3.0000002, which is a rounding error, from becoming 4.
    return ToInteger(std::ceil(share * static_cast<float>(BuiltCount(player)) - 0.0001f));
}

int32_t WallBotBuilder::Points(const WallBuildState& player, bool boosted) {
    return PlayerPoints(player) + ArenaBonus() + (boosted ? BoostBonus() : 0);
}

}  // namespace game

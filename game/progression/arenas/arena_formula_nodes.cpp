/*
 * Answers the questions that content formulas ask about the arenas. A formula calls GetValue on a
 * node, which hands the injected manager and the context of the scope to the node's own Read and
 * turns the integer into a float. The nodes for the arena follow an arena set in the context,
 * while the nodes for base values return the plain number of the config, whichever arena is asked
 * about.
 */
#include "game/progression/arenas/arena_formula_nodes.h"

#include "engine/base/register.h"
#include "game/progression/arenas/arena_manager.h"

namespace game {
REGISTER(ArenaNode)
REGISTER(GetArenaLevel)
REGISTER(GetLeagueSelectedIndex)
REGISTER(GetMaxUnlockedArenaLevel)
REGISTER(GetLeagueRecommendedPower)
REGISTER(GetLeagueRequiredVictories)
REGISTER(GetLeagueMinEnemyHealth)
REGISTER(GetLeagueEnemyDifficulty)
REGISTER(GetLeagueCupsPerWin)
REGISTER(GetLeagueCupsPerLose)
REGISTER(GetLeagueMoneyPerWin)
REGISTER(GetArenaBrickPerWin)

namespace {

// Starts from the selected arena and lets an override for GetArenaLevel replace it. With arena 2
// selected and a context set to 5, the result is 5; without an override it is 2.
int32_t GetAskedArena(const ArenaManager& arenas, const FormulaContext& context) {
    return ToInteger(context.Apply(TypeOf<GetArenaLevel>(), static_cast<float>(arenas.SelectedLeagueIndex())));
}

// An entry that the config leaves out counts as 0, so formulas can be evaluated without it.
int32_t GetBaseAmount(const std::shared_ptr<ItemReward>& reward) { return reward ? reward->Amount() : 0; }

}  // namespace

float ArenaNode::GetValue(const FormulaScope& scope, std::span<const float>) const {
    return static_cast<float>(Read(*_arenaManager, scope.context));
}

// The formula itself applies the context's override to this node.
int32_t GetArenaLevel::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return arenas.SelectedLeagueIndex();
}
// Looks up the override of GetArenaLevel, not one of its own type, so one setting in the context
// moves all three arena nodes together.
int32_t GetLeagueSelectedIndex::Read(const ArenaManager& arenas, const FormulaContext& context) const {
    return GetAskedArena(arenas, context);
}
int32_t GetMaxUnlockedArenaLevel::Read(const ArenaManager& arenas, const FormulaContext& context) const {
    return GetAskedArena(arenas, context);
}

int32_t GetLeagueRecommendedPower::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return arenas.ArenaConfig().BasicRecommendedPower;
}
int32_t GetLeagueRequiredVictories::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return arenas.ArenaConfig().BasicRequiredVictories;
}
int32_t GetLeagueMinEnemyHealth::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return arenas.ArenaConfig().MinEnemyHealth;
}
int32_t GetLeagueEnemyDifficulty::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return arenas.ArenaConfig().BasicEnemyDifficultyStep;
}
int32_t GetLeagueCupsPerWin::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return GetBaseAmount(arenas.ArenaConfig().CupsPerWin);
}
int32_t GetLeagueCupsPerLose::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return GetBaseAmount(arenas.ArenaConfig().CupsPerLose);
}
int32_t GetLeagueMoneyPerWin::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return GetBaseAmount(arenas.ArenaConfig().MoneyPerWin);
}
int32_t GetArenaBrickPerWin::Read(const ArenaManager& arenas, const FormulaContext&) const {
    return GetBaseAmount(arenas.ArenaConfig().BricksPerWin);
}

}  // namespace game

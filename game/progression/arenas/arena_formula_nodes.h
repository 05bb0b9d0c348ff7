#pragma once
// What formulas of content read about the arenas.
#include "game/core/formulas/formula.h"

namespace game {

class ArenaManager;

class ArenaNode : public FormulaNode {
    REFLECTED(ArenaNode, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float> arguments) const override;

protected:
    virtual int32_t Read(const ArenaManager& arenas, const FormulaContext& context) const = 0;

private:
    void Construct(Needs needs) { needs(_arenaManager); }

    const ArenaManager* _arenaManager = nullptr;
};

#define ARENA_NODE(Class)                                                                       \
    class Class : public ArenaNode {                                                            \
        REFLECTED(Class, ArenaNode)                                                             \
        int32_t Read(const ArenaManager& arenas, const FormulaContext& context) const override; \
    };

// These three give the arena that the player fights in, from 0; it is always the highest one that is unlocked. A caller
// asks all of them about another arena with FormulaContext().Set<GetArenaLevel>(arena).
ARENA_NODE(GetArenaLevel)
ARENA_NODE(GetLeagueSelectedIndex)
ARENA_NODE(GetMaxUnlockedArenaLevel)

// These give the base values of the arena config.
ARENA_NODE(GetLeagueRecommendedPower)
ARENA_NODE(GetLeagueRequiredVictories)
ARENA_NODE(GetLeagueMinEnemyHealth)
ARENA_NODE(GetLeagueEnemyDifficulty)  // the step from one arena to the next
ARENA_NODE(GetLeagueCupsPerWin)
ARENA_NODE(GetLeagueCupsPerLose)
ARENA_NODE(GetLeagueMoneyPerWin)
ARENA_NODE(GetArenaBrickPerWin)

#undef ARENA_NODE

}  // namespace game

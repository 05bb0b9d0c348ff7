#pragma once
// The arena road: which arenas there are, what a duel brings in each, what the way through them brings.
//
// Numbers that differ from arena to arena are formulas. They read the arena and the base values of this config through
// the nodes of arena_formula_nodes.h.
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/items/rewards/rewards.h"
#include "game/progression/arenas/arena_info.h"

namespace game {

// What a stage of the road brings in some of the arenas, both included.
struct LeagueRewardInfo {
    int32_t MinLevel = 0;
    int32_t MaxLevel = std::numeric_limits<int32_t>::max();
    std::shared_ptr<IReward> Reward;

    static void Describe(Fields<LeagueRewardInfo>& fields);
};

// The road's screen and the manager that pays it both place and fill the stages with these two functions.
// Returns the cups of stage `index` of `count`, which divide the way from `firstCup` to `lastCup` into equal steps.
int32_t GetStageCups(int32_t firstCup, int32_t lastCup, size_t index, size_t count);
// Returns the reward of the last entry that includes the arena, or none.
std::shared_ptr<IReward> FindStageReward(const std::vector<LeagueRewardInfo>& stage, int32_t arena);

// What can be found from an arena on.
struct LeagueUnlockInfo {
    int32_t Level = 0;
    std::vector<UIDRef<ItemsConfig>> Items;

    static void Describe(Fields<LeagueUnlockInfo>& fields);
};

class ArenaConfig : public Asset {
    REFLECTED(ArenaConfig, Asset)
    static void Describe(Fields<ArenaConfig>& fields);

public:
    // The keys of the saves.
    std::string DatabaseKey = "Arenas";
    std::string MatchStatusKey = "MatchStatus";
    std::string LastTrophyDatabaseKey = "LastTrophy";
    std::string LastLeagueIdDatabaseKey = "LastLeagueId";

    // The base values that the formulas below start from.
    int32_t BasicRecommendedPower = 0;
    int32_t BasicRequiredVictories = 0;
    int32_t MinEnemyHealth = 0;
    int32_t BasicEnemyDifficultyStep = 0;

    // The entries for a win name the item that both results give. The coins and bricks of a loss are granted as they
    // stand; the other amounts are base values of the formulas below.
    std::shared_ptr<ItemReward> CupsPerWin, CupsPerLose;
    std::shared_ptr<ItemReward> MoneyPerWin, MoneyPerLose;
    std::shared_ptr<ItemReward> BricksPerWin, BricksPerLose;
    FormulaValue LeagueCupsPerWinReward, LeagueMoneyPerWinReward, ArenaBricksPerWinReward;
    FormulaValue LeagueCupsPerLoseReward;  // the cups that a loss costs

    // How many cups lead through an arena; without a number, 1000.
    FormulaValue ArenaRequiredTotalCups;
    std::shared_ptr<ComplexReward> ArenaCompleteReward;
    // Each list is a stage that every arena has, and says what it brings where: the last one that fits counts.
    std::vector<std::vector<LeagueRewardInfo>> IntermediateABRewards;
    std::vector<LeagueUnlockInfo> ABLeagueUnlockInfos;

    // ---- the opponents
    FormulaValue LeagueRecommendedPower, LeagueMinEnemyHealth, LeagueRequiredVictories;
    FormulaValue LeagueMinEnemyDifficulty, LeagueMaxEnemyDifficulty;  // 0 to 100
    // How likely opponents wear a type of equipment in a rarity, both named by their attributes, behind the last arena
    // that has its own numbers.
    Map<const Type*, Map<const Type*, float>> LoopRarityVariants;

    const std::vector<std::shared_ptr<ArenaInfo>>& ArenasInfo() const { return _arenasInfo; }
    // The road repeats its arenas without end.
    const ArenaInfo* GetArenaId(int32_t index) const;
    const ArenaInfo* GetNextArenaId(int32_t index) const { return GetArenaId(index + 1); }
    const ArenaInfo* GetPreviousArenaId(int32_t index) const {
        return GetArenaId(index + static_cast<int32_t>(_arenasInfo.size()) - 1);
    }

private:
    std::vector<std::shared_ptr<ArenaInfo>> _arenasInfo;
};

}  // namespace game

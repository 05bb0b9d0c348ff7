/*
 * Ties the arena settings to their stored keys and answers three questions about progress: how
 * many cups a stage on the way needs, which reward it gives in an arena, and which arena belongs
 * to an index. The cup and reward helpers are free functions that work only on their arguments,
 * while GetArenaId reads the config's own list.
 */
#include "game/progression/arenas/arena_config.h"

#include <stdexcept>

#include "engine/base/register.h"

namespace game {
REGISTER(ArenaConfig)

void LeagueRewardInfo::Describe(Fields<LeagueRewardInfo>& fields) {
    fields("_minLevel", &LeagueRewardInfo::MinLevel)("_maxLevel", &LeagueRewardInfo::MaxLevel);
    fields("_reward", &LeagueRewardInfo::Reward);
}

int32_t GetStageCups(int32_t firstCup, int32_t lastCup, size_t index, size_t count) {
    // Dividing by count + 1 keeps the stages strictly between the two ends when the gap is wide
    // enough: from 100 to 200 with 3 stages the step is 25, giving 125, 150 and 175. The division
    // drops the remainder, so from 100 to 110 the step is 2 and the stages are 102, 104 and 106.
    const int32_t step = (lastCup - firstCup) / static_cast<int32_t>(count + 1);
    return firstCup + step * static_cast<int32_t>(index + 1);
}

std::shared_ptr<IReward> FindStageReward(const std::vector<LeagueRewardInfo>& stage, int32_t arena) {
    std::shared_ptr<IReward> reward;
    // Both bounds count, and the search does not stop at a match, so the last one wins: with
    // ranges 1 to 5 and 4 to 8, arena 4 gets the second reward. Without a match the result is
    // null.
    for (const LeagueRewardInfo& info : stage)
        if (info.MinLevel <= arena && arena <= info.MaxLevel) reward = info.Reward;
    return reward;
}

void LeagueUnlockInfo::Describe(Fields<LeagueUnlockInfo>& fields) {
    fields("Level", &LeagueUnlockInfo::Level)("Items", &LeagueUnlockInfo::Items);
}

void ArenaConfig::Describe(Fields<ArenaConfig>& fields) {
    fields("_databaseKey", &ArenaConfig::DatabaseKey);
    fields("_matchStatusKey", &ArenaConfig::MatchStatusKey);
    fields("_lastTrophyDatabaseKey", &ArenaConfig::LastTrophyDatabaseKey);
    // FIELDS is given no key of its own and serves members stored under their own name. The others
    // here need an explicit key because it differs from the member, if only in its first letter.
    FIELDS(LastLeagueIdDatabaseKey);
    fields("_basicRecommendedPower", &ArenaConfig::BasicRecommendedPower);
    fields("_basicRequiredVictories", &ArenaConfig::BasicRequiredVictories);
    fields("_minEnemyHealth", &ArenaConfig::MinEnemyHealth);
    fields("_basicEnemyDifficultyStep", &ArenaConfig::BasicEnemyDifficultyStep);
    fields("_cupsPerWin", &ArenaConfig::CupsPerWin);
    fields("_cupsPerLose", &ArenaConfig::CupsPerLose);
    fields("_moneyPerWin", &ArenaConfig::MoneyPerWin);
    fields("_moneyPerLose", &ArenaConfig::MoneyPerLose);
    fields("_bricksPerWin", &ArenaConfig::BricksPerWin);
    fields("_bricksPerLose", &ArenaConfig::BricksPerLose);
    fields("_arenaCompleteReward", &ArenaConfig::ArenaCompleteReward);
    fields("_intermediateABRewardsList", &ArenaConfig::IntermediateABRewards);
    FIELDS(ABLeagueUnlockInfos);
    fields("_loopRarityVariants", &ArenaConfig::LoopRarityVariants);
    FIELDS(_arenasInfo);
    fields("leagueRecommendedPower", &ArenaConfig::LeagueRecommendedPower);
    fields("leagueMinEnemyHealth", &ArenaConfig::LeagueMinEnemyHealth);
    fields("leagueMinEnemyDifficulty", &ArenaConfig::LeagueMinEnemyDifficulty);
    fields("leagueMaxEnemyDifficulty", &ArenaConfig::LeagueMaxEnemyDifficulty);
    fields("leagueRequiredVictories", &ArenaConfig::LeagueRequiredVictories);
    fields("leagueCupsPerWinReward", &ArenaConfig::LeagueCupsPerWinReward);
    fields("leagueCupsPerLoseReward", &ArenaConfig::LeagueCupsPerLoseReward);
    fields("leagueMoneyPerWinReward", &ArenaConfig::LeagueMoneyPerWinReward);
    fields("arenaBricksPerWinReward", &ArenaConfig::ArenaBricksPerWinReward);
    fields("arenaRequiredTotalCups", &ArenaConfig::ArenaRequiredTotalCups);
}

const ArenaInfo* ArenaConfig::GetArenaId(int32_t index) const {
    // Must come before the remainder below, which would divide by zero on an empty list.
    if (_arenasInfo.empty()) throw std::runtime_error("The arena config lists no arenas.");
    // Indexes past the end start over: with 5 arenas, index 12 gives entry 2. The caller gets a
    // plain pointer and no share in owning the arena.
    return _arenasInfo[index % _arenasInfo.size()].get();
}

}  // namespace game

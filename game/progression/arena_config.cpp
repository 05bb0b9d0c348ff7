/*
 * Ties the settings of the arenas to the text keys under which they are stored. The two small
 * record types describe themselves the same way, and ArenaConfig holds them in its own fields. The
 * keys are plain strings, so a member can be renamed freely, while a changed key no longer matches
 * existing data.
 */
#include "game/progression/arena_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ArenaConfig)

void LeagueRewardInfo::Describe(Fields<LeagueRewardInfo>& fields) {
    // Each call returns something that can be called again, so one line can describe several
    // fields.
    fields("_minLevel", &LeagueRewardInfo::MinLevel)("_maxLevel", &LeagueRewardInfo::MaxLevel);
    fields("_reward", &LeagueRewardInfo::Reward);
}

void LeagueUnlockInfo::Describe(Fields<LeagueUnlockInfo>& fields) {
    fields("Level", &LeagueUnlockInfo::Level)("Items", &LeagueUnlockInfo::Items);
}

void ArenaConfig::Describe(Fields<ArenaConfig>& fields) {
    fields("_databaseKey", &ArenaConfig::DatabaseKey)("_matchStatusKey", &ArenaConfig::MatchStatusKey);
    fields("_lastTrophyDatabaseKey", &ArenaConfig::LastTrophyDatabaseKey);
    fields("LastLeagueIdDatabaseKey", &ArenaConfig::LastLeagueIdDatabaseKey);
    fields("_cupsPerWin", &ArenaConfig::CupsPerWin)("_cupsPerLose", &ArenaConfig::CupsPerLose);
    fields("_moneyPerWin", &ArenaConfig::MoneyPerWin)("_moneyPerLose", &ArenaConfig::MoneyPerLose);
    fields("_bricksPerWin", &ArenaConfig::BricksPerWin)("_bricksPerLose", &ArenaConfig::BricksPerLose);
    // The keys follow no single style: some begin with an underscore, some with a small letter,
    // some with a capital. Copy their exact spelling instead of deriving it from the member.
    fields("arenaRequiredTotalCups", &ArenaConfig::ArenaRequiredTotalCups);
    fields("_arenaCompleteReward", &ArenaConfig::ArenaCompleteReward);
    fields("_intermediateABRewardsList", &ArenaConfig::IntermediateABRewards);
    fields("ABLeagueUnlockInfos", &ArenaConfig::ABLeagueUnlockInfos);
    fields("leagueRecommendedPower", &ArenaConfig::LeagueRecommendedPower);
    fields("leagueMinEnemyHealth", &ArenaConfig::LeagueMinEnemyHealth);
    fields("leagueRequiredVictories", &ArenaConfig::LeagueRequiredVictories);
    fields("leagueMinEnemyDifficulty", &ArenaConfig::LeagueMinEnemyDifficulty);
    fields("leagueMaxEnemyDifficulty", &ArenaConfig::LeagueMaxEnemyDifficulty);
    fields("_loopRarityVariants", &ArenaConfig::LoopRarityVariants)("_arenasInfo", &ArenaConfig::_arenasInfo);
}

}  // namespace game

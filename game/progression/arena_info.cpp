/*
 * Describes an arena and the player's record in it, picks the arena's name for the current round,
 * and counts finished games.
 */
#include "game/progression/arena_info.h"

#include "engine/base/register.h"
#include "game/duel/view/location_data.h"

namespace game {
REGISTER(ArenaInfo)
REGISTER(ArenaDatabaseInfo)

void ArenaInfo::Describe(Fields<ArenaInfo>& fields) {
    fields("_id", &ArenaInfo::_id)("_arenaNames", &ArenaInfo::_arenaNames);
    fields("_icon", &ArenaInfo::_icon)("_passiveIcon", &ArenaInfo::_passiveIcon);
    fields("_simpleIcon", &ArenaInfo::_simpleIcon)("_locationData", &ArenaInfo::_locationData);
}

// Goes through Load() on every call, so keep the reference instead of asking repeatedly.
Legacy::LocationData& ArenaInfo::LocationData() const { return _locationData.Load(); }

const std::string& ArenaInfo::GetArenaName(int32_t selectedArena, int32_t arenaCount) const {
    // A round is one pass through all arenas: with 7 arenas, number 16 is in round 2. Without
    // arenas it stays 0, which avoids a division by zero.
    const size_t round = arenaCount > 0 ? selectedArena / arenaCount : 0;
    // The names repeat when the rounds outnumber them, so round 2 with two names takes the first
    // again. The list must not be empty.
    return _arenaNames.at(round % _arenaNames.size());
}

void ArenaDatabaseInfo::Describe(Fields<ArenaDatabaseInfo>& fields) {
    const auto counted = [&](std::string_view name, std::string_view mirror, auto member) {
        // Both keys write the same member, but only the first is read back.
        fields(name, member)(mirror, member, Use::WriteOnly);
    };
    counted("_isUnlocked", "IsUnlocked", &ArenaDatabaseInfo::_isUnlocked);
    counted("_victoriesCount", "VictoriesCount", &ArenaDatabaseInfo::_victoriesCount);
    counted("_rewardedVictoriesCount", "RewardedVictoriesCount", &ArenaDatabaseInfo::_rewardedVictoriesCount);
    counted("_defeatsCount", "DefeatsCount", &ArenaDatabaseInfo::_defeatsCount);
    counted("_totalPlaysCount", "TotalPlaysCount", &ArenaDatabaseInfo::_totalPlaysCount);
}

void ArenaDatabaseInfo::IncreasePlaysAmount(bool isVictory) {
    ++_totalPlaysCount;
    // Exactly one of the two grows with the total; the rewarded count is left alone.
    ++(isVictory ? _victoriesCount : _defeatsCount);
}

}  // namespace game

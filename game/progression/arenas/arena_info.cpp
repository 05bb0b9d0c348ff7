/*
 * Holds what an arena shows and what the player has done in it. An arena reads its location only
 * on request, and picks its name by how often the road has gone round. The record of duels counts
 * up in memory, and its counts are brought into range after they are read from a save.
 */
#include "game/progression/arenas/arena_info.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/progression/arenas/location_data.h"

namespace game {
REGISTER(ArenaInfo)
REGISTER(ArenaDatabaseInfo)

void ArenaInfo::Describe(Fields<ArenaInfo>& fields) {
    fields("_id", &ArenaInfo::_id)("_arenaNames", &ArenaInfo::_arenaNames);
    fields("_icon", &ArenaInfo::_icon)("_passiveIcon", &ArenaInfo::_passiveIcon);
    fields("_simpleIcon", &ArenaInfo::_simpleIcon)("_locationData", &ArenaInfo::_locationData);
}

Legacy::LocationData& ArenaInfo::LocationData() const { return _locationData.Load(); }
void ArenaInfo::FreeLocation() const {
    // The check comes first because LocationData() would load the data just to free its template.
    if (Content::IsLoaded(_locationData.GetName())) Content::Free(LocationData().LocationTemplate().GetName());
}

const std::string& ArenaInfo::GetArenaName(int32_t selectedArena, int32_t arenaCount) const {
    // Each full round moves on to the next name, and the names start over when they run out. With
    // 5 arenas and 3 names, arena 12 is in round 2 and takes the third name.
    const size_t round = arenaCount > 0 ? selectedArena / arenaCount : 0;
    return _arenaNames.at(round % _arenaNames.size());
}

void ArenaDatabaseInfo::Describe(Fields<ArenaDatabaseInfo>& fields) {
    using Info = ArenaDatabaseInfo;
    fields("_isUnlocked", &Info::_isUnlocked)("_victoriesCount", &Info::_victoriesCount);
    fields("_rewardedVictoriesCount", &Info::_rewardedVictoriesCount)("_defeatsCount", &Info::_defeatsCount);
    fields("_totalPlaysCount", &Info::_totalPlaysCount);
    // A saved record repeats its values under their public names.
    fields("IsUnlocked", &Info::_isUnlocked, Use::WriteOnly)("VictoriesCount", &Info::_victoriesCount, Use::WriteOnly);
    fields("RewardedVictoriesCount", &Info::_rewardedVictoriesCount, Use::WriteOnly);
    fields("DefeatsCount", &Info::_defeatsCount, Use::WriteOnly);
    fields("TotalPlaysCount", &Info::_totalPlaysCount, Use::WriteOnly);
}

void ArenaDatabaseInfo::AfterRead() {
    // Negative counts become 0.
    for (int32_t* count : {&_victoriesCount, &_defeatsCount, &_totalPlaysCount})
        *count = std::clamp(*count, 0, MostDuels);
}

void ArenaDatabaseInfo::IncreasePlaysAmount(bool isVictory) {
    ++_totalPlaysCount;
    ++(isVictory ? _victoriesCount : _defeatsCount);
}

}  // namespace game

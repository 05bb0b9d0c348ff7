/*
 * Ties the names in the opponents' config data to the members that hold them, and picks the
 * equipment for an arena. Every arena number gets an entry as long as the config lists at least
 * one.
 */
#include "game/progression/opponent_profiles/enemy_profile_config.h"

#include <stdexcept>

#include "game/items/items_config.h"
#include "game/progression/opponent_profiles/nicknames.h"

namespace game {
REGISTER(EnemyEquipmentData)
REGISTER(EnemyProfileConfig)

void HitsCount::Describe(Fields<HitsCount>& fields) {
    fields("_enemyDamage", &HitsCount::EnemyDamage);
    fields("_maxHitCount", &HitsCount::MaxHitCount);
}

void RangeUpgradeLevel::Describe(Fields<RangeUpgradeLevel>& fields) {
    fields("_rangeLevel", &RangeUpgradeLevel::RangeLevel);
}

void EnemyEquipmentData::Describe(Fields<EnemyEquipmentData>& fields) {
    using Data = EnemyEquipmentData;
    fields("_enemyItemsUpgradeLevelRange", &Data::EnemyItemsUpgradeLevelRange);
    fields("_enemyEquipment", &Data::EnemyEquipment);
    fields("_rarityVariants", &Data::RarityVariants);
    fields("_equipmentVariants", &Data::EquipmentVariants);
}

void EnemyProfileConfig::Describe(Fields<EnemyProfileConfig>& fields) {
    using Config = EnemyProfileConfig;
    fields("_roundHitsCount", &Config::RoundHitsCount);
    fields("_emojiPatternsWeight", &Config::EmojiPatternsWeight);
    fields("_startEnemyAmmoAmount", &Config::StartEnemyAmmoAmount);
    fields("_enemyAmmoPerRoundMin", &Config::EnemyAmmoPerRoundMin);
    fields("_enemyAmmoPerRoundMax", &Config::EnemyAmmoPerRoundMax);
    fields("_enemyAmmoLimit", &Config::EnemyAmmoLimit);
    fields("_enemyBasicAmmoSpawnWeight", &Config::EnemyBasicAmmoSpawnWeight);
    fields("_enemyShotgunAmmoSpawnWeight", &Config::EnemyShotgunAmmoSpawnWeight);
    fields("_enemyMissileAmmoSpawnWeight", &Config::EnemyMissileAmmoSpawnWeight);
}

// These come from a list in the code, not from the config's data, so Describe has no field for
// them.
const std::vector<std::string>& EnemyProfileConfig::Nicknames() const { return game::Nicknames::GetAll(); }

std::pair<const EnemyEquipmentData&, bool> EnemyProfileConfig::GetEnemyEquipmentDataInfo(int32_t arena) const {
    // Checked first, because the size minus one would wrap around for an empty list.
    if (Datas().empty()) throw std::runtime_error("The opponents' config lists no equipment.");
    // With three entries, arena 2 gets the third and false, while arena 3 gets the third and true.
    // The cast makes a negative arena huge, so it also ends up at the last entry.
    const bool isBehindLast = static_cast<size_t>(arena) >= Datas().size();
    return {*Datas().at(isBehindLast ? Datas().size() - 1 : arena), isBehindLast};
}

}  // namespace game

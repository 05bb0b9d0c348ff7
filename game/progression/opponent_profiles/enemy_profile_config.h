#pragma once
// The config of the opponents: what they wear in each arena, how much they may hurt a beginner, how many cartridges they
// get, and which emojis they send.
#include <utility>

#include "game/core/formulas/formula_value.h"
#include "game/core/ids/base_config_with_ids.h"

namespace game {

class ItemsConfig;

enum class EnemyEmojiPattern : int32_t { Disable, RandomAnswer, Passive, Friendly, Emotional, Unfriendly };

// The limits of what an opponent may do to the player in a duel.
struct HitsCount {
    int32_t EnemyDamage = 0;  // the most damage of one hit
    int32_t MaxHitCount = 0;  // -1 means no limit.

    static void Describe(Fields<HitsCount>& fields);
};

// The levels that an opponent's items of one rarity have.
struct RangeUpgradeLevel {
    std::vector<int32_t> RangeLevel;  // the first element is the lower bound, the last one the upper bound

    static void Describe(Fields<RangeUpgradeLevel>& fields);
};

// What opponents wear in an arena. The maps name types of equipment and rarities by their attribute classes.
class EnemyEquipmentData : public AttributableScriptableData {
    REFLECTED(EnemyEquipmentData, AttributableScriptableData)
    static void Describe(Fields<EnemyEquipmentData>& fields);

public:
    using ItemId = UIDRef<ItemsConfig>;

    Map<const Type*, RangeUpgradeLevel> EnemyItemsUpgradeLevelRange;  // by rarity
    // The weight of each item, by type of equipment.
    Map<const Type*, Map<ItemId, float>> EnemyEquipment;

    // The clothes by type: the weight of each rarity, and the pieces. Pieces of one set stand at the same place among
    // those of their rarity.
    Map<const Type*, Map<const Type*, float>> RarityVariants;
    Map<const Type*, std::vector<ItemId>> EquipmentVariants;
};

class EnemyProfileConfig : public BaseConfigWithIds<EnemyEquipmentData> {
    REFLECTED(EnemyProfileConfig, BaseConfigWithIds<EnemyEquipmentData>)
    static void Describe(Fields<EnemyProfileConfig>& fields);

public:
    Map<int32_t, HitsCount> RoundHitsCount;  // by the player's victories; a number without an entry has no limits
    Map<EnemyEmojiPattern, int32_t> EmojiPatternsWeight;

    FormulaValue StartEnemyAmmoAmount;
    FormulaValue EnemyAmmoPerRoundMin, EnemyAmmoPerRoundMax;  // both inclusive
    FormulaValue EnemyAmmoLimit;
    FormulaValue EnemyBasicAmmoSpawnWeight, EnemyShotgunAmmoSpawnWeight, EnemyMissileAmmoSpawnWeight;

    const std::vector<std::string>& Nicknames() const;

    // Returns the equipment of an arena. Arenas beyond the last entry share that entry, and get true.
    std::pair<const EnemyEquipmentData&, bool> GetEnemyEquipmentDataInfo(int32_t arena) const;
};

}  // namespace game

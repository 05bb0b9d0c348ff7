#pragma once
// Who the opponents are: what they wear in which arena, how much they may hurt a beginner, what they shoot with, and
// how they behave.
#include <utility>

#include "game/core/formulas/formula_value.h"
#include "game/core/ids/base_config_with_ids.h"

namespace game {

class ItemsConfig;

enum class EnemyEmojiPattern : int32_t { Disable, RandomAnswer, Passive, Friendly, Emotional, Unfriendly };

// The most that an opponent may do in a duel.
struct HitsCount {
    int32_t EnemyDamage = 0;  // with one hit
    int32_t MaxHitCount = 0;

    static void Describe(Fields<HitsCount>& fields);
};

// The levels that an opponent's items of one rarity have.
struct RangeUpgradeLevel {
    std::vector<int32_t> RangeLevel;  // the first element is the lower bound, the last one the upper bound

    static void Describe(Fields<RangeUpgradeLevel>& fields);
};

// What opponents wear in an arena. Types of equipment and rarities are classes of attributes.
class EnemyEquipmentData : public AttributableScriptableData {
    REFLECTED(EnemyEquipmentData, AttributableScriptableData)
    static void Describe(Fields<EnemyEquipmentData>& fields);

public:
    using ItemId = UIDRef<ItemsConfig>;

    Map<const Type*, RangeUpgradeLevel> EnemyItemsUpgradeLevelRange;  // by rarity
    // By type: how likely each item is.
    Map<const Type*, Map<ItemId, float>> EnemyEquipment;

    // Clothes of opponents who aren't beginners, by type: how likely each rarity is, and the pieces. What belongs
    // together stands at the same place among the pieces of its rarity.
    Map<const Type*, Map<const Type*, float>> RarityVariants;
    Map<const Type*, std::vector<ItemId>> EquipmentVariants;
};

class EnemyProfileConfig : public BaseConfigWithIds<EnemyEquipmentData> {
    REFLECTED(EnemyProfileConfig, BaseConfigWithIds<EnemyEquipmentData>)
    static void Describe(Fields<EnemyProfileConfig>& fields);

public:
    Map<int32_t, HitsCount> RoundHitsCount;  // by the duels that the player has won; without an entry, no limit
    Map<EnemyEmojiPattern, int32_t> EmojiPatternsWeight;

    FormulaValue StartEnemyAmmoAmount;
    FormulaValue EnemyAmmoPerRoundMin, EnemyAmmoPerRoundMax;  // both included
    FormulaValue EnemyAmmoLimit;
    FormulaValue EnemyBasicAmmoSpawnWeight, EnemyShotgunAmmoSpawnWeight, EnemyMissileAmmoSpawnWeight;

    const std::vector<std::string>& Nicknames() const;

    // Those of an arena. Arenas behind the last one that has its own share that one: then true.
    std::pair<const EnemyEquipmentData&, bool> GetEnemyEquipmentDataInfo(int32_t arena) const;
};

}  // namespace game

#pragma once
// The numbers that the screens of chances show. They come from a case's definition alone: a pool's weight is read as a
// percentage, and what the player owns, has reached or has drawn already doesn't count.
#include <cstdint>
#include <vector>

#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class CaseData;
class ItemData;
class ItemsManager;

// The groups of a case's table. Uncommon and super items belong to none.
enum class RarityInfo : int32_t { Legendary = 0, Epic = 1, Rare = 2, Common = 3 };

// `marker` is the class of a RarityAttribute, or none.
bool IsRarity(const Type* marker, RarityInfo rarity);

// Adds up the minimum quantities of the random pools that aren't empty.
int32_t CountRandomCards(const CaseData& data);
// Adds up the minimum quantities of the guaranteed pools that hold an item of this rarity.
int32_t CountGuaranteedCards(const CaseData& data, RarityInfo rarity, const ItemsManager& items);

// Returns the weight of the last random pool of this rarity, or 0.
float GetPoolChance(const CaseData& data, RarityInfo rarity);

// One group of the table, in percent.
struct RarityChances {
    struct Row {
        ItemData* Item;
        float Chance;
    };

    // The group's chance is split by weight among the items of its rarity, in whichever of the random or of the
    // guaranteed pools they stand. Unknown items are skipped.
    static RarityChances Of(const CaseData& data, RarityInfo rarity, bool isRandom, const ItemsManager& items);

    float Chance = 0;
    std::vector<Row> Rows;
};

}  // namespace game

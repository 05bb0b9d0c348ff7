/*
 * Derives card counts and percentages from the pools of a case. A random pool's chance is found by
 * the marker of the pool itself, while guaranteed pools and the rows of the table are matched by
 * the rarity attribute of their items; both tests end in IsRarity. RarityChances::Of joins the
 * two, splitting a pool's chance, or 100 for guaranteed pools, among the matching items.
 */
#include "game/screens/cards/chances/drop_chances.h"

#include <algorithm>

#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/cases_config.h"

namespace game {

bool IsRarity(const Type* marker, RarityInfo rarity) {
    if (!marker) return false;
    switch (rarity) {
        case RarityInfo::Legendary:
            return marker->IsA(TypeOf<LegendaryRarityAttribute>());
        case RarityInfo::Epic:
            return marker->IsA(TypeOf<EpicRarityAttribute>());
        case RarityInfo::Rare:
            return marker->IsA(TypeOf<RareRarityAttribute>());
        case RarityInfo::Common:
            return marker->IsA(TypeOf<CommonRarityAttribute>());
    }
    return false;
}

namespace {

bool HasRarity(const ItemData* item, RarityInfo rarity) {
    const auto* marker = item ? item->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
    return marker && IsRarity(&marker->GetType(), rarity);
}

}  // namespace

int32_t CountRandomCards(const CaseData& data) {
    int32_t count = 0;
    for (const auto& pool : data.DropDatas)
        if (!pool->ItemsToDrop.empty()) count += pool->MinQuantity();
    return count;
}

int32_t CountGuaranteedCards(const CaseData& data, RarityInfo rarity, const ItemsManager& items) {
    const auto matches = [&](const WeightedItemDrop& drop) { return HasRarity(items.GetItemData(drop.Id), rarity); };
    int32_t count = 0;
    // One matching item is enough to count the pool's whole minimum, once. A pool with a minimum
    // of 2 that holds two epic items and a rare one adds 2 for Epic and 2 for Rare.
    for (const auto& pool : data.GuaranteedDropDatas)
        if (std::ranges::any_of(pool->ItemsToDrop, matches)) count += pool->MinQuantity();
    return count;
}

float GetPoolChance(const CaseData& data, RarityInfo rarity) {
    float chance = 0;
    for (const auto& pool : data.DropDatas)
        if (IsRarity(pool->Id, rarity)) chance = pool->Weight;
    return chance;
}

RarityChances RarityChances::Of(const CaseData& data, RarityInfo rarity, bool isRandom, const ItemsManager& items) {
    std::vector<const WeightedItemDrop*> members;
    float totalWeight = 0;
    for (const auto& pool : isRandom ? data.DropDatas : data.GuaranteedDropDatas)
        for (const WeightedItemDrop& drop : pool->ItemsToDrop) {
            // HasRarity is false for an unknown item, so the lookup for the rows below finds a
            // definition for each member.
            if (!HasRarity(items.GetItemData(drop.Id), rarity)) continue;
            members.push_back(&drop);
            totalWeight += drop.Weight;
        }

    RarityChances group{.Chance = isRandom ? GetPoolChance(data, rarity) : 100, .Rows = {}};
    // Without a matching item or a positive weight the group keeps its chance but has no rows,
    // which also avoids a division by zero.
    if (totalWeight <= 0) return group;
    // With a group chance of 30 and weights 1 and 2, the rows get 10 and 20.
    for (const WeightedItemDrop* drop : members)
        group.Rows.push_back({items.GetItemData(drop->Id), group.Chance * (drop->Weight / totalWeight)});
    return group;
}

}  // namespace game

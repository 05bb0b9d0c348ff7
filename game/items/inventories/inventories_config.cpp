/*
 * Describes the inventory settings and keeps inventories paired with their buffers.
 */
#include "game/items/inventories/inventories_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(InventoriesConfig)

void ItemParameters::Describe(Fields<ItemParameters>& fields) { FIELDS(ItemIdRef, Amount); }

void UIDPair::Describe(Fields<UIDPair>& fields) { fields("Key", &UIDPair::Key)("Value", &UIDPair::Value); }

void InventoriesConfig::Describe(Fields<InventoriesConfig>& fields) {
    FIELDS(_inventoryDatabaseKey, _defaultId, _ids, _initialItems);
}

bool InventoriesConfig::TryAddInventoryId(const UID& mainId, const UID& bufferId) {
    // An id clashes in either half of a pair: with (3, 4) listed, (5, 3) is refused. The default
    // pair isn't compared.
    for (const UIDPair& pair : _ids)
        if (pair.Contains(mainId) || pair.Contains(bufferId)) return false;
    _ids.push_back({mainId, bufferId});
    return true;
}

std::vector<UIDInfo> InventoriesConfig::GetIds() const {
    std::vector<UIDInfo> ids;
    const auto add = [&](const UIDPair& pair) {
        ids.emplace_back(pair.Key);
        ids.emplace_back(pair.Value, "Temp");
    };
    // The default pair leads: (1, 2) with (3, 4) listed gives 1, 2, 3, 4, where 2 and 4 are
    // "Temp".
    add(_defaultId);
    for (const UIDPair& pair : _ids) add(pair);
    return ids;
}

}  // namespace game

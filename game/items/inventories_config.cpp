/*
 * Ties the inventories config to its content fields and flattens its pairs of inventory and buffer
 * into one list of ids.
 */
#include "game/items/inventories_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(InventoriesConfig)

void ItemParameters::Describe(Fields<ItemParameters>& fields) {
    fields("ItemIdRef", &ItemParameters::ItemIdRef)("Amount", &ItemParameters::Amount);
}

void UIDPair::Describe(Fields<UIDPair>& fields) { fields("Key", &UIDPair::Key)("Value", &UIDPair::Value); }

void InventoriesConfig::Describe(Fields<InventoriesConfig>& fields) {
    fields("_inventoryDatabaseKey", &InventoriesConfig::_inventoryDatabaseKey);
    fields("_defaultId", &InventoriesConfig::_defaultId)("_ids", &InventoriesConfig::_ids);
    fields("_initialItems", &InventoriesConfig::_initialItems);
}

// The default pair comes first, then the others in content order, key before value: two pairs in
// _ids make 2 + 2 * 2 = 6 ids. Duplicates stay in.
std::vector<int32_t> InventoriesConfig::GetIds() const {
    std::vector<int32_t> ids{_defaultId.Key, _defaultId.Value};
    for (const UIDPair& pair : _ids) ids.insert(ids.end(), {pair.Key, pair.Value});
    return ids;
}

}  // namespace game

#pragma once
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/core/uid.h"

namespace game {

class ItemsConfig;

// So many of an item, in content.
struct ItemParameters {
    static void Describe(Fields<ItemParameters>& fields);

    UIDRef<ItemsConfig> ItemIdRef;
    int32_t Amount = 0;
};

// An inventory and the buffer that goes with it.
struct UIDPair {
    static void Describe(Fields<UIDPair>& fields);

    UID Key;
    UID Value;
};

class InventoriesConfig : public Asset {
    REFLECTED(InventoriesConfig, Asset)
    static void Describe(Fields<InventoriesConfig>& fields);

public:
    using Items = std::vector<ItemParameters>;

    const std::string& InventoryDatabaseKey() const { return _inventoryDatabaseKey; }
    // The inventory that counts wherever none is named.
    int32_t InventoryDefaultId() const { return _defaultId.Key; }
    std::vector<int32_t> GetIds() const;

    // What a new player owns, by inventory.
    const Map<UIDRef<InventoriesConfig>, Items>& InitialItems() const { return _initialItems; }

private:
    std::string _inventoryDatabaseKey = "Inventories";
    UIDPair _defaultId{UID::FromString("Base"), UID::FromString("Temp")};
    std::vector<UIDPair> _ids;
    Map<UIDRef<InventoriesConfig>, Items> _initialItems;
};

}  // namespace game

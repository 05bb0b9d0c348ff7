#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/core/ids/uid.h"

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

    bool Contains(const UID& id) const { return ContainsKey(id) || ContainsValue(id); }
    bool ContainsKey(const UID& id) const { return Key == id; }
    bool ContainsValue(const UID& id) const { return Value == id; }
    std::array<UID, 2> UIDs() const { return {Key, Value}; }

    UID Key;
    UID Value;
};

class InventoriesConfig : public Asset, public IUIDContainer {
    REFLECTED(InventoriesConfig, Asset, IUIDContainer)
    static void Describe(Fields<InventoriesConfig>& fields);

public:
    using Items = std::vector<ItemParameters>;

    const std::string& InventoryDatabaseKey() const { return _inventoryDatabaseKey; }
    // The inventory that counts wherever none is named.
    int32_t InventoryDefaultId() const { return _defaultId.Key; }
    int32_t InventoryTempId() const { return _defaultId.Value; }  // its buffer
    // The pairs beside the default one.
    const std::vector<UIDPair>& Ids() const { return _ids; }
    // Returns false when one of those pairs has either id already.
    bool TryAddInventoryId(const UID& mainId, const UID& bufferId);
    // Each inventory is followed by its buffer, which has the category "Temp".
    std::vector<UIDInfo> GetIds() const override;

    // What a new player owns, by inventory.
    const Map<UIDRef<InventoriesConfig>, Items>& InitialItems() const { return _initialItems; }

private:
    std::string _inventoryDatabaseKey;
    UIDPair _defaultId{UID::FromString("Base"), UID::FromString("Temp")};
    std::vector<UIDPair> _ids;
    Map<UIDRef<InventoriesConfig>, Items> _initialItems;
};

}  // namespace game

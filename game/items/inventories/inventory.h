#pragma once
// The component shows one of the saved inventories to scene objects, and may limit how much it holds. It keeps no items
// of its own. Each change is announced once; changes that others make in the manager are announced while it is enabled.
#include "game/core/attributes/attribute_handler.h"
#include "game/items/inventories/inventories_manager.h"

namespace game {

class CapacityAttribute;

class Inventory : public AttributableComponent, public IItemsContainer {
    REFLECTED(Inventory, AttributableComponent, IItemsContainer)
    static void Describe(Fields<Inventory>& fields);

public:
    using Stacks = InventoriesManager::Stacks;

    const UIDRef<InventoriesConfig>& Id() const { return _inventoryId; }
    // These return none when there is no such inventory.
    const Stacks* Items() const { return GetStacks(_inventoryId); }
    const Stacks* TMPItems() const { return GetStacks(_buferInventoryId); }

    Item* GetItem(int32_t itemId) const override;
    std::vector<std::shared_ptr<Item>> GetItems() const override;
    int32_t GetItemsAmount() const { return CountUnits(Items()); }  // of all stacks together
    using IItemsContainer::ContainsItem;
    // The answer is that of the main inventory, whichever one is named.
    bool ContainsItem(int32_t /*inventoryId*/, int32_t itemId, int32_t amount) const {
        return ContainsItem(itemId, amount);
    }

    bool CanAdd(int32_t amount) const { return HasRoom(Items(), amount); }
    using IItemsContainer::AddItem;
    using IItemsContainer::RemoveItem;
    // An amount that doesn't fit as a whole is refused silently.
    void AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    // The same amount leaves the buffer, if the buffer holds that much.
    void RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    void RemoveAllItems();

    // ---- the buffer, which has the same capacity and raises no events

    Item* GetTempItem(int32_t itemId) const;
    int32_t GetTempItemAmount(int32_t itemId) const;
    bool CanAddTemp(int32_t amount) const { return HasRoom(TMPItems(), amount); }
    void AddTempItem(int32_t itemId, int32_t amount, const PlacementInfo& placement);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager); }
    const Stacks* GetStacks(int32_t inventoryId) const;
    static int32_t CountUnits(const Stacks* stacks);
    bool HasRoom(const Stacks* stacks, int32_t amount) const;
    void Relay(const ItemEvent& from, const ItemEvent& to);

    UIDRef<InventoriesConfig> _inventoryId, _buferInventoryId;
    InventoriesManager* _inventoriesManager = nullptr;
    // Where content names none, that of its own DynamicsTag counts. Without either there is no limit.
    std::shared_ptr<CapacityAttribute> _capacityAttribute;
};

}  // namespace game

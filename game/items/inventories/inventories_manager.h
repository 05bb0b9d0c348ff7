#pragma once
// Everything that the player owns: currencies, cups, experience, cards, cosmetics. An operation that names no inventory
// works on the default one.
//
//     inventories.AddItem(Constants::SoftCurrencyId, 100, "end_level_soft_bonus");
//     if (inventories.ContainsItem(Constants::HardCurrencyId, price)) ...
//
// Every change is saved and told with the place in the game that it comes from.
#include "engine/scene/container.h"
#include "game/core/purchase_state.h"
#include "game/items/inventories/items_container.h"

namespace game {

class DatabaseManager;
class InventoriesConfig;
class ItemsManager;

class InventoriesManager : public Object, public IItemsContainer, public IInitializable, public IPurchaseState {
    REFLECTED(InventoriesManager, Object, IItemsContainer, IInitializable, IPurchaseState)
public:
    using Stacks = Map<int32_t, std::shared_ptr<Item>>;  // by item
    using Inventories = Map<int32_t, Stacks>;

    void Initialize() override;

    // Each returns none or 0 when there is no such stack.
    Item* GetItem(int32_t itemId) const override;
    Item* GetItem(int32_t inventoryId, int32_t itemId) const;
    // These return the same stack for a caller that keeps it, as a view does: card.Initialize(ShareItem(id)).
    std::shared_ptr<Item> ShareItem(int32_t itemId) const;
    std::shared_ptr<Item> ShareItem(int32_t inventoryId, int32_t itemId) const;
    std::vector<std::shared_ptr<Item>> GetItems() const override;
    const Stacks* GetItems(int32_t inventoryId) const;  // or none
    using IItemsContainer::GetItemAmount;
    int32_t GetItemAmount(int32_t inventoryId, int32_t itemId) const;

    using IItemsContainer::ContainsItem;
    bool ContainsItem(int32_t inventoryId, int32_t itemId, int32_t amount) const;
    bool ContainsItem(int32_t inventoryId, const Item& item) const;
    // Only a typed reference names an inventory here: two plain numbers are an item and an amount.
    bool ContainsItem(const std::same_as<UIDRef<InventoriesConfig>> auto& inventory, int32_t itemId) const {
        return ContainsItem(inventory.Id(), itemId, 0);
    }

    using IItemsContainer::AddItem;
    using IItemsContainer::RemoveItem;
    // The first stack of an item is marked as new. An inventory comes to be with its first item.
    void AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    void AddItem(int32_t inventoryId, int32_t itemId, int32_t amount, const PlacementInfo& placement);
    void RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    void RemoveItem(int32_t inventoryId, int32_t itemId, int32_t amount, const PlacementInfo& placement);
    // Adds or removes what is missing or too much.
    void SetItemAmount(int32_t itemId, int32_t amount, const PlacementInfo& placement);
    void SetItemAmount(int32_t inventoryId, int32_t itemId, int32_t amount, const PlacementInfo& placement);

    // Returns the id itself, or the default inventory's id for 0, by which the sources of rewards and prices name it.
    int32_t OrDefault(int32_t inventoryId) const;

    void SaveImmediately();

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;  // tells each difference

private:
    void Construct(Needs needs) { needs(_config, _itemsManager, _databaseManager); }
    void AddInitialItems();
    std::shared_ptr<Item> MakeItem(int32_t itemId, int32_t amount) const;
    void Save();

    const InventoriesConfig* _config = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    std::shared_ptr<Inventories> _inventories = std::make_shared<Inventories>();
};

}  // namespace game

#pragma once
// The two ends of an exchange of items between scene objects, and the attributes by which a store names them.
#include <vector>

#include "game/core/attributes/attribute_handler.h"
#include "game/items/inventories/placement_info.h"
#include "game/items/item.h"

namespace game {

class IItemsContainer;
class IItemsFilter;

// Gives the items of a container away, as far as its filter lets them pass.
class IItemsProvider {
public:
    virtual ~IItemsProvider() = default;
    virtual std::vector<std::shared_ptr<Item>> GetProvidedItems() const = 0;
    virtual bool TryProvide(int32_t itemId, int32_t amount, const PlacementInfo& placement) = 0;
    virtual bool TryProvide(const Item& item, const PlacementInfo& placement) = 0;
};

// Takes items into a container, as far as its filter lets them pass.
class IItemsReceiver {
public:
    using Items = std::vector<std::shared_ptr<Item>>;

    virtual ~IItemsReceiver() = default;
    // These return what the receiver would take of an offer.
    virtual Items GetReceivedItems(const std::vector<int32_t>& itemIds, const std::vector<int32_t>& amounts) const = 0;
    virtual Items GetReceivedItems(const Items& items) const = 0;
    virtual void Receive(int32_t itemId, int32_t amount, const PlacementInfo& placement) = 0;
    virtual void Receive(const Items& items, const PlacementInfo& placement) = 0;
    virtual void SetItemsFilter(std::shared_ptr<IItemsFilter> filter) = 0;
};

class ItemsProvider : public AttributableComponent, public IItemsProvider {
    REFLECTED(ItemsProvider, AttributableComponent, IItemsProvider)
    static void Describe(Fields<ItemsProvider>& fields);

public:
    std::vector<std::shared_ptr<Item>> GetProvidedItems() const override;
    // These return false and remove nothing when the container holds fewer.
    bool TryProvide(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    bool TryProvide(const Item& item, const PlacementInfo& placement) override;

private:
    Ref<IItemsContainer> _itemsContainer;
    std::shared_ptr<IItemsFilter> _itemsFilter;
};

// Flying loot heads for the TransformAttribute in the receiver's ParametersTag.
class ItemsReceiver : public AttributableComponent, public IItemsReceiver {
    REFLECTED(ItemsReceiver, AttributableComponent, IItemsReceiver)
    static void Describe(Fields<ItemsReceiver>& fields);

public:
    Items GetReceivedItems(const std::vector<int32_t>& itemIds, const std::vector<int32_t>& amounts) const override;
    Items GetReceivedItems(const Items& items) const override;
    // These add what the filter selects of the offer. The first one logs a failure of the filter and adds nothing.
    void Receive(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    void Receive(const Items& items, const PlacementInfo& placement) override;
    void SetItemsFilter(std::shared_ptr<IItemsFilter> filter) override { _itemsFilter = std::move(filter); }

private:
    Ref<IItemsContainer> _itemsContainer;
    std::shared_ptr<IItemsFilter> _itemsFilter;
};

class ItemsProviderAttribute : public AbstractValueAttribute<ItemsProviderAttribute, Ref<IItemsProvider>> {
    REFLECTED(ItemsProviderAttribute, Attribute)
};

class ItemsReceiverAttribute : public AbstractValueAttribute<ItemsReceiverAttribute, Ref<IItemsReceiver>> {
    REFLECTED(ItemsReceiverAttribute, Attribute)
};

}  // namespace game

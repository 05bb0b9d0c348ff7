#pragma once
#include "engine/scene/container.h"
#include "game/items/inventories/items_container.h"
#include "game/publisher_sdk/analytics.h"

namespace game {

class ArenaManager;
class InventoriesManager;
class ItemsManager;

// The manager reports all coins and gems that come and go to the publisher, wherever that happens.
class CurrencyAnalyticsManager : public Object, public IInitializable {
    REFLECTED(CurrencyAnalyticsManager, Object, IInitializable)
public:
    void Initialize() override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager, _itemsManager, _arenaManager); }
    Subscription Report(const IItemsContainer::ItemEvent& event, TransactionType transactionType);
    void SendEvent(int32_t itemId, int32_t amount, const PlacementInfo& placement, TransactionType transactionType);

    const InventoriesManager* _inventoriesManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    Subscription _onAdded, _onRemoved;
};

}  // namespace game

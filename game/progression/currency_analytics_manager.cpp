/*
 * Turns inventory changes of the two currencies into transactions for the publisher's analytics.
 * Initialize subscribes to the added and the removed event through Report, whose handler filters
 * out other items and passes the rest to SendEvent. That method completes the transaction with the
 * item's name, the balance and the player's progress in the arenas.
 */
#include "game/progression/currency_analytics_manager.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/attributes/value_attributes.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"

namespace game {
REGISTER(CurrencyAnalyticsManager)

void CurrencyAnalyticsManager::Initialize() {
    _onAdded = Report(_inventoriesManager->OnItemAdded, TransactionType::In);
    _onRemoved = Report(_inventoriesManager->OnItemRemoved, TransactionType::Out);
}

Subscription CurrencyAnalyticsManager::Report(const IItemsContainer::ItemEvent& event,
                                              TransactionType transactionType) {
    // The handler outlives this call, so it holds its own copy of transactionType, which tells the
    // two subscriptions apart.
    return event.Subscribe([=, this](int32_t, int32_t itemId, int32_t amount, const PlacementInfo& placement) {
        if (amount != 0 && (itemId == Constants::SoftCurrencyId || itemId == Constants::HardCurrencyId))
            SendEvent(itemId, amount, placement, transactionType);
    });
}

void CurrencyAnalyticsManager::SendEvent(int32_t itemId, int32_t amount, const PlacementInfo& placement,
                                         TransactionType transactionType) {
    const ItemData* item = _itemsManager->GetItemData(itemId);
    // Missing item data or a missing name attribute doesn't stop the report: the transaction goes
    // out with a fallback name.
    const auto* name = item ? item->GetAttribute<StaticsTag, AnalyticsNameAttribute>() : nullptr;
    // Whatever isn't soft currency is reported as hard, which is right only because Report lets no
    // third id through.
    KelvaraTessik::OnItemTransaction({
        .itemType = itemId == Constants::SoftCurrencyId ? ItemType::soft_currency : ItemType::hard_currency,
        .itemName = name ? name->Value() : "",
        .nbUnits = amount,
        .transactionType = transactionType,
        .balance = _inventoriesManager->GetItemAmount(itemId),
        .level = std::to_string(_arenaManager->GetTotalGames(GameResult::Total)),
        .placement = placement.PlacementId.empty() ? "error" : placement.PlacementId,
        .eventContextProperties = _arenaManager->BuildAnalyticsContext(),
    });
}

}  // namespace game

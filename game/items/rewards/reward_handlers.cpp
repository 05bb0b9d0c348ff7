/*
 * Grants items into an inventory, registers tokens, and sends the parts of a complex reward back
 * through the rewards manager, so that a part may be complex itself. The casts are unchecked and
 * rely on each handler getting just its own class. TryReceive doesn't call CanReceive, so it makes
 * the tests it needs itself.
 */
#include "game/items/rewards/reward_handlers.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(ItemRewardHandler)
REGISTER(TokenRewardHandler)
REGISTER(ComplexRewardHandler)

Task<bool> ItemRewardHandler::CanReceive(std::shared_ptr<IReward>, RewardSource source) {
    co_return !std::holds_alternative<std::monostate>(source);
}

Task<bool> ItemRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    const auto& items = static_cast<const ItemReward&>(*reward);
    if (std::holds_alternative<std::monostate>(source) || !items.HasAmount()) co_return false;
    const int32_t itemId = items.ItemId();
    // Only an InventoryRewardSource names an inventory. A progress level, an area or a finished
    // match passes 0, the default one.
    const auto* inventory = std::get_if<InventoryRewardSource>(&source);
    const int32_t inventoryId = _inventoriesManager->OrDefault(inventory ? inventory->InventoryId : 0);
    // Has to be read before AddItem, or a new item would count as owned and its token would be
    // left out.
    const bool isOwned = _inventoriesManager->ContainsItem(inventoryId, itemId, 0);
    _inventoriesManager->AddItem(inventoryId, itemId, items.Amount(), items.PlacementInfo());
    if (isOwned) co_return true;
    if (const ItemData* data = _itemsManager->GetItemData(itemId))
        if (const auto* token = data->GetAttribute<StaticsTag, TokenIdAttribute>())
            _tokensManager->RegisterToken(token->TokenId(), 1);
    co_return true;
}

Task<bool> TokenRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource) {
    _tokensManager->RegisterToken(static_cast<const TokenReward&>(*reward).TokenId(), 1);
    co_return true;
}

Task<bool> ComplexRewardHandler::CanReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // A reward that lists itself would recurse without end, so that part is refused. A null part
    // fails in the manager, and an empty list passes.
    for (const auto& part : static_cast<const ComplexReward&>(*reward).Rewards())
        if (part == reward || !co_await _rewardsManager->CanReceive(part, source)) co_return false;
    co_return true;
}

Task<bool> ComplexRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // The coroutine's own reward pointer keeps this list alive across the awaits.
    for (const auto& part : static_cast<const ComplexReward&>(*reward).Rewards())
        if (part == reward || !co_await _rewardsManager->TryReceive(part, source)) co_return false;
    co_return true;
}

}  // namespace game

/*
 * Grants the kinds of reward: items go into an inventory, tokens are registered, and a complex
 * reward hands each of its parts back to the rewards manager. That way back lets a complex reward
 * mix kinds and nest. The casts are unchecked, so each handler must be given a reward of its own
 * kind.
 */
#include "game/progression/reward_handlers.h"

#include "engine/base/register.h"
#include "game/core/tags.h"
#include "game/items/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(ItemRewardHandler)
REGISTER(TokenRewardHandler)
REGISTER(ComplexRewardHandler)

void ItemRewardHandler::Construct(InventoriesManager& inventories, ItemsManager& items, TokensManager& tokens) {
    _inventories = &inventories;
    _items = &items;
    _tokens = &tokens;
}

Task<bool> ItemRewardHandler::CanReceive(std::shared_ptr<IReward>, RewardSource source) {
    // Items need to know where they go, so a source that was left empty is refused.
    co_return !std::holds_alternative<std::monostate>(source);
}

Task<bool> ItemRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // Checked again here, since a caller may not have asked CanReceive first.
    if (std::holds_alternative<std::monostate>(source)) co_return false;
    const auto& items = static_cast<const ItemReward&>(*reward);
    const int32_t itemId = items.ItemId();
    const auto* inventory = std::get_if<InventoryRewardSource>(&source);
    // Sources other than an inventory pass 0 and so end up in the default inventory.
    const int32_t inventoryId = _inventories->OrDefault(inventory ? inventory->InventoryId : 0);
    // Must be read before AddItem. Afterwards the new item itself could count as owned, and its
    // token would not be registered.
    const bool isOwned = _inventories->ContainsItem(inventoryId, itemId, 0);
    _inventories->AddItem(inventoryId, itemId, items.Amount(), items.PlacementInfo());
    if (isOwned) co_return true;
    // Reached only for an item that the inventory didn't hold before. Its token, if it has one, is
    // registered once, whatever the amount.
    if (const ItemData* data = _items->GetItemData(itemId))
        if (const auto* token = data->GetAttribute<StaticsTag, TokenIdAttribute>())
            _tokens->RegisterToken(token->TokenId(), 1);
    co_return true;
}

void TokenRewardHandler::Construct(TokensManager& tokens) { _tokens = &tokens; }

Task<bool> TokenRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource) {
    _tokens->RegisterToken(static_cast<const TokenReward&>(*reward).TokenId(), 1);
    co_return true;
}

void ComplexRewardHandler::Construct(RewardsManager& rewards) { _rewards = &rewards; }

Task<bool> ComplexRewardHandler::CanReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // A reward that lists itself as a part is refused, as asking it again would never end.
    for (const auto& part : static_cast<const ComplexReward&>(*reward).Rewards())
        if (part == reward || !co_await _rewards->CanReceive(part, source)) co_return false;
    co_return true;
}

Task<bool> ComplexRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // Parts are granted in order, each awaited before the next. The first failure ends the loop,
    // and the parts before it stay granted.
    for (const auto& part : static_cast<const ComplexReward&>(*reward).Rewards())
        if (part == reward || !co_await _rewards->TryReceive(part, source)) co_return false;
    co_return true;
}

}  // namespace game

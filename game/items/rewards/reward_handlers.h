#pragma once
#include "game/items/rewards/rewards.h"
#include "game/items/rewards/rewards_manager.h"

namespace game {

class InventoriesManager;
class ItemsManager;
class TokensManager;

// Adds the items to the inventory that the source names, or to the default one. The first of its kind also brings the
// token that its definition names.
class ItemRewardHandler : public RewardHandler {
    REFLECTED(ItemRewardHandler, RewardHandler)
public:
    ItemRewardHandler() : RewardHandler(TypeOf<ItemReward>()) {}

    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source) override;
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager, _itemsManager, _tokensManager); }

    InventoriesManager* _inventoriesManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    TokensManager* _tokensManager = nullptr;
};

class TokenRewardHandler : public RewardHandler {
    REFLECTED(TokenRewardHandler, RewardHandler)
public:
    TokenRewardHandler() : RewardHandler(TypeOf<TokenReward>()) {}

    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) override;

private:
    void Construct(Needs needs) { needs(_tokensManager); }

    TokensManager* _tokensManager = nullptr;
};

// Stops at the first part that is refused; what was granted before stays.
class ComplexRewardHandler : public RewardHandler {
    REFLECTED(ComplexRewardHandler, RewardHandler)
public:
    ComplexRewardHandler() : RewardHandler(TypeOf<ComplexReward>()) {}

    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source) override;
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) override;

private:
    void Construct(Needs needs) { needs(_rewardsManager); }

    RewardsManager* _rewardsManager = nullptr;
};

}  // namespace game

#pragma once
#include <vector>

#include "game/items/item_amount.h"
#include "game/items/rewards/reward.h"

namespace game {

class TokensConfig;

// Without its fraction. An infinite amount, which a remote value or a division by zero may make, counts as 0.
int32_t ToRewardAmount(float amount);

class ItemReward : public IReward, public ItemAmount {
    REFLECTED(ItemReward, IReward)
    static void Describe(Fields<ItemReward>& fields);

public:
    using ItemAmount::ItemAmount;

    // Whether the amount is finite. Nobody grants another one: who has paid for it gets his money back.
    bool HasAmount() const;
    int32_t Amount() const { return GetValueWithContext({}); }
    int32_t GetValueWithContext(const FormulaContext& context) const { return ToRewardAmount(GetExactValue(context)); }
    std::string ToText() const override;
};

class TokenReward : public IReward {
    REFLECTED(TokenReward, IReward)
    static void Describe(Fields<TokenReward>& fields);

public:
    const UIDRef<TokensConfig>& TokenId() const { return _tokenId; }
    std::string GetText() const { return std::to_string(_tokenId.Id()); }
    std::string ToText() const override;

private:
    UIDRef<TokensConfig> _tokenId;
};

// Several rewards, granted one after another.
class ComplexReward : public IReward {
    REFLECTED(ComplexReward, IReward)
    static void Describe(Fields<ComplexReward>& fields);

public:
    ComplexReward() = default;
    explicit ComplexReward(std::vector<std::shared_ptr<IReward>> rewards) : _rewards(std::move(rewards)) {}

    const std::vector<std::shared_ptr<IReward>>& Rewards() const { return _rewards; }
    std::string ToText() const override;

private:
    std::vector<std::shared_ptr<IReward>> _rewards;
};

// How many cards an offer gives by the rarity of what the player wears. Screens read it; it can't be granted.
class RarityAmountReward : public IReward {
    REFLECTED(RarityAmountReward, IReward)
    static void Describe(Fields<RarityAmountReward>& fields);

public:
    // The amounts by the class of the RarityAttribute.
    const Map<const Type*, int32_t>& RewardAmount() const { return _rewardAmount; }

private:
    Map<const Type*, int32_t> _rewardAmount;
};

}  // namespace game

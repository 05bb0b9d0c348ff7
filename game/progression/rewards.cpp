/*
 * Registers the reward types, describes their fields for content and names reward sources for the
 * log. Amounts by rarity are looked up by the type of the rarity attribute, not by a number.
 */
#include "game/progression/rewards.h"

#include "engine/base/register.h"
#include "game/items/item_attributes.h"

namespace game {
REGISTER(IReward)
REGISTER(IRewardStatus)
REGISTER(ItemReward)
REGISTER(TokenReward)
REGISTER(ComplexReward)
REGISTER(RarityAmountReward)

std::string_view GetName(const RewardSource& source) {
    // Index 0 is the monostate, a source that wasn't given. Without this line the log would show
    // that type's own name.
    if (source.index() == 0) return "null";
    return std::visit([]<class T>(const T&) { return TypeName<T>(); }, source);
}

void ItemReward::Describe(Fields<ItemReward>& fields) { DescribeAmount(fields); }
void TokenReward::Describe(Fields<TokenReward>& fields) { fields("_tokenId", &TokenReward::_tokenId); }
void ComplexReward::Describe(Fields<ComplexReward>& fields) { fields("_rewards", &ComplexReward::_rewards); }
void RarityAmountReward::Describe(Fields<RarityAmountReward>& fields) {
    fields("_rewardAmount", &RarityAmountReward::_rewardAmount);
}

int32_t RarityAmountReward::GetAmount(const RarityAttribute& rarity) const {
    const int32_t* amount = _rewardAmount.Find(&rarity.GetType());
    // A rarity without an entry gives 0.
    return amount ? *amount : 0;
}

}  // namespace game

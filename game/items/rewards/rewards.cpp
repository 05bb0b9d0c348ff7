/*
 * Lists the fields of the rewards, reduces amounts to whole numbers and builds the texts for the
 * log. ToRewardAmount turns an infinite amount into 0, which looks like a real 0 afterwards.
 * HasAmount therefore tests the exact number.
 */
#include "game/items/rewards/rewards.h"

#include <cmath>

#include "engine/base/format.h"
#include "engine/base/register.h"

namespace game {
REGISTER(IReward)
REGISTER(IRewardStatus)
REGISTER(ItemReward)
REGISTER(TokenReward)
REGISTER(ComplexReward)
REGISTER(RarityAmountReward)

std::string_view GetName(const RewardSource& source) {
    // Index 0 is std::monostate, a source that was not given. The others are logged by the name of
    // their type, without their values.
    if (source.index() == 0) return "null";
    return std::visit([]<class T>(const T&) { return TypeName<T>(); }, source);
}

void ItemReward::Describe(Fields<ItemReward>& fields) { DescribeAmount(fields); }
void TokenReward::Describe(Fields<TokenReward>& fields) { fields("_tokenId", &TokenReward::_tokenId); }
void ComplexReward::Describe(Fields<ComplexReward>& fields) { fields("_rewards", &ComplexReward::_rewards); }
void RarityAmountReward::Describe(Fields<RarityAmountReward>& fields) {
    fields("_rewardAmount", &RarityAmountReward::_rewardAmount);
}

// ---- amounts

int32_t ToRewardAmount(float amount) { return std::isfinite(amount) ? ToInteger(amount) : 0; }
// A finite 0.4 counts as an amount here, although Amount() makes it 0.
bool ItemReward::HasAmount() const { return std::isfinite(GetExactValue({})); }

// ---- for the log

std::string IReward::ToText() const { return std::string(GetType().name); }
std::string ItemReward::ToText() const { return Format("Item reward: {0} Amount:{1}", ItemId().ToText(), Amount()); }
std::string TokenReward::ToText() const { return Format("Token reward: {0}", _tokenId.ToText()); }

std::string ComplexReward::ToText() const {
    std::string text;
    // Skips null parts and the reward itself, which would recurse without end. The texts are
    // joined with nothing between them.
    for (const auto& part : _rewards)
        if (part && part.get() != this) text += part->ToText();
    return text;
}

std::string AreaCompletionRewardSource::ToText() const {
    return Format("AreaCompletionRewardSource(AreaId: {0})", UID::FromId(AreaId).ToText());
}

}  // namespace game

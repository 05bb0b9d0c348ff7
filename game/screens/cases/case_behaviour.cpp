/*
 * Keeps the status of an opened case for the steps that derive from it, and condenses its rewards
 * into a list to show. Rewards that aren't items or amount to less than one are dropped, repeats
 * are merged by item id, and a new entry goes straight to its sorted place.
 */
#include "game/screens/cases/case_behaviour.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/core/ids/constants.h"

namespace game {
namespace {

int32_t GetItemId(const std::shared_ptr<ItemReward>& reward) { return reward->ItemId().Id(); }

int GetSortKey(const std::shared_ptr<ItemReward>& reward) {
    if (GetItemId(reward) == Constants::SoftCurrencyId) return 10;
    return GetItemId(reward) == Constants::HardCurrencyId ? 11 : 0;
}

}  // namespace

REGISTER(CaseBehaviour)

void CaseBehaviour::Initialize(DataRef data) {
    if (const auto* status = data.As<CaseRewardStatus>()) _caseRewardData = *status;
    Behaviour::Initialize(std::move(data));
}

CaseBehaviour::DisplayList CaseBehaviour::BuildDisplayList(const CaseRewardStatus& status,
                                                           const PlacementInfo& placement) {
    DisplayList list;
    for (const auto& reward : status.Rewards) {
        const auto* items = Cast<ItemReward>(reward.get());
        if (!items || items->Amount() < 1) continue;
        const auto same = std::ranges::find(list, items->ItemId().Id(), GetItemId);
        if (same != list.end()) {
            (*same)->SetAmount((*same)->Amount() + items->Amount());
            continue;
        }
        // A new object, because merging adds to its amount and the reward in the status must keep
        // its own.
        const auto shown = Make<ItemReward>(items->ItemId().Id(), items->Amount(), placement);
        // The place is behind equal keys: with keys 0 and 10 in the list, another card (0) lands
        // between them.
        list.insert(std::ranges::upper_bound(list, GetSortKey(shown), {}, GetSortKey), shown);
    }
    return list;
}

}  // namespace game

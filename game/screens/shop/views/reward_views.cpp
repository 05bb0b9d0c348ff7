/*
 * Shows the parts of a complex reward in two ways: in slots that already exist, or as cards
 * spawned for the occasion. The spawning view runs as a task that first ends its previous showing,
 * then adds the cases, hands the plain items to an optional preview, and adds those items in
 * sorted order.
 */
#include "game/screens/shop/views/reward_views.h"

#include <map>

#include "engine/base/register.h"
#include "game/core/ids/constants.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/cards/previews/offer_reward_previews.h"
#include "game/services/assets/assets_manager.h"

namespace game {
REGISTER(ComplexRewardContainer)
REGISTER(OffersComplexRewardView)

void ComplexRewardContainer::Initialize(DataRef data) {
    const auto* reward = data.As<ComplexReward>();
    if (!reward) return;
    _lastData = data;
    // With four views and two rewards, the first two are filled and the last two hidden. Rewards
    // beyond the number of views get no slot.
    for (size_t slot = 0; slot < _views.size(); ++slot) {
        const bool isFilled = slot < reward->Rewards().size();
        _views[slot]->SetActive(isFilled);
        if (isFilled) _views[slot]->Initialize(reward->Rewards()[slot]);
    }
}

// ---- OffersComplexRewardView

void OffersComplexRewardView::Describe(Fields<OffersComplexRewardView>& fields) {
    FIELDS(_cardViewContext, _offerRewardPreview, _baseDataContainerContract, _moneyDataContainerContract);
    FIELDS(_gemsDataContainerContract, _caseDataContainerContract);
}

void OffersComplexRewardView::Initialize(DataRef data) {
    // The task shares ownership of the reward, which must stay alive while cards load.
    if (auto reward = data.Share<ComplexReward>()) ProcessRewardsAsync(std::move(reward)).Forget();
}

// Sort key of a card: lower comes first, and all items other than the two currencies share 0.
static int GetCardOrder(const std::shared_ptr<ItemReward>& reward) {
    const int32_t itemId = reward->ItemId().Id();
    return itemId == Constants::SoftCurrencyId ? 10 : itemId == Constants::HardCurrencyId ? 11 : 0;
}

Task<> OffersComplexRewardView::ProcessRewardsAsync(std::shared_ptr<ComplexReward> reward) {
    const CancelToken showing = _cards.Restart();
    std::vector<std::shared_ptr<ItemReward>> items;
    for (const auto& part : reward->Rewards()) {
        if (Is<CaseReward>(part.get()))
            co_await _cards.Add(*_assetsManager, _caseDataContainerContract, _cardViewContext.Get(), part, showing);
        if (auto item = Cast<ItemReward>(part)) items.push_back(std::move(item));
    }
    if (_offerRewardPreview) _offerRewardPreview->Initialize(items);

    // Coins, item A, gems, item B get the keys 10, 0, 11, 0 and are shown as A, B, coins, gems.
    std::multimap<int, std::shared_ptr<ItemReward>> ordered;  // Equal keys keep their order.
    for (const auto& item : items) ordered.emplace(GetCardOrder(item), item);
    for (const auto& [order, item] : ordered)
        co_await _cards.Add(*_assetsManager, GetItemContract(item->ItemId()), _cardViewContext.Get(), item, showing);
}

const SpawnedViews::Contract& OffersComplexRewardView::GetItemContract(int32_t itemId) const {
    if (itemId == Constants::SoftCurrencyId) return _moneyDataContainerContract;
    return itemId == Constants::HardCurrencyId ? _gemsDataContainerContract : _baseDataContainerContract;
}

}  // namespace game

/*
 * Fills cards that present one fixed offer whose reward is a bundle of items, and starts the
 * purchase on a click. When a popup card is enabled, its base classes set themselves up first, and
 * then its own offer goes through the virtual Initialize. That call runs down the class chain: the
 * plain card, the item views, then the old price or the timer. A click hands the current offer to
 * ExecuteOffer.
 */
#include "game/screens/shop/offers/pack_offer_containers.h"

#include "engine/base/register.h"
#include "game/items/rewards/rewards.h"
#include "game/screens/cards/views/offer_views.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/ui/framework/ui_manager.h"

namespace game {
REGISTER(PackOfferContainer)
REGISTER(NoAdsPackDataContainer)
REGISTER(PopupOfferDataCotainer)

void PackOfferContainer::Describe(Fields<PackOfferContainer>& fields) { FIELDS(_rewardContainers, _rewardTransforms); }

void PackOfferContainer::OnEnable() {
    SimpleOfferContainer::OnEnable();
    CloseWhenBought();
}

void PackOfferContainer::Initialize(DataRef data) {
    SimpleOfferContainer::Initialize(data);
    const auto* offer = data.As<OfferData>();
    const auto* rewards = offer ? Cast<ComplexReward>(offer->Reward().get()) : nullptr;
    if (!rewards) return;
    // Only the parts of a ComplexReward are spread over views. A part that is no item, or whose
    // item has no view in the map, is skipped, so a pack may hold more than the card shows.
    for (const auto& reward : rewards->Rewards()) {
        const auto* item = Cast<ItemReward>(reward.get());
        if (const auto* view = item ? _rewardContainers.Find(item->ItemId()) : nullptr) (*view)->Initialize(reward);
    }
}

void PackOfferContainer::HandleButtonClick() {
    if (IsInteractable() && GetOffer()) ExecuteOffer(GetOffer()).Forget();
}

Transform* PackOfferContainer::GetFlightStart(int32_t itemId) const {
    // An item needs a view as well as a transform. One that the card doesn't show yields null,
    // even if a transform is set for it.
    const auto* start = _rewardContainers.Contains(itemId) ? _rewardTransforms.Find(itemId) : nullptr;
    return start ? start->Get() : nullptr;
}

// ---- NoAdsPackDataContainer

void NoAdsPackDataContainer::Describe(Fields<NoAdsPackDataContainer>& fields) {
    FIELDS(_offersData, _oldPriceDataView);
}

void NoAdsPackDataContainer::OnEnable() {
    PackOfferContainer::OnEnable();
    // The pack is at index 1, and at() throws if the list has fewer than two offers.
    Initialize(_offersData.at(1));
}

void NoAdsPackDataContainer::Initialize(DataRef data) {
    PackOfferContainer::Initialize(data);
    const auto* offer = data.As<OfferData>();
    if (offer && _oldPriceDataView) _oldPriceDataView->Initialize(offer->Price());
}

void NoAdsPackDataContainer::Close() { _uiManager->HideAllUiElements<NoAdsPurchaseScreen>(); }

// ---- PopupOfferDataCotainer

void PopupOfferDataCotainer::Describe(Fields<PopupOfferDataCotainer>& fields) {
    FIELDS(_offerScreen, _offerData, _timerView);
}

void PopupOfferDataCotainer::OnEnable() {
    PackOfferContainer::OnEnable();
    Initialize(_offerData);
}

void PopupOfferDataCotainer::Initialize(DataRef data) {
    PackOfferContainer::Initialize(data);
    if (data.As<OfferData>() && _timerView) _timerView->Initialize(data);
}

void PopupOfferDataCotainer::Close() { _uiManager->HideAllUiElement(_offerScreen->GetType()); }

}  // namespace game

/*
 * Fills in prices on shop cards and on objects in the world: store prices, rewarded videos, and
 * item costs against what a container holds. Each Initialize casts its data to the kind of price
 * it handles and shows nothing new on a mismatch. The store views just set a text, while the video
 * and item views keep their data, subscribe to events and redraw from it. A composite price is
 * split into parts that go to spawned views.
 */
#include "game/screens/shop/views/price_views.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/assets/assets_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/shop/adverts/rewarded_ad_price_handler.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tasks/daily_offers_manager.h"

namespace game {
REGISTER(InAppPriceView)
REGISTER(InAppOldPriceView)
REGISTER(AdsPriceView)
REGISTER(ItemAmountRequirementView)
REGISTER(InterplayPricesContainer)

// ---- money

void InAppPriceView::Describe(Fields<InAppPriceView>& fields) { FIELDS(_amountLabel); }

void InAppPriceView::Initialize(DataRef data) {
    if (const auto* price = data.As<InAppPrice>())
        _amountLabel->SetText(KelvaraTessik::GetLocalizedProductPriceInfo(price->AndroidInAppId()).ToText());
}

void InAppOldPriceView::Describe(Fields<InAppOldPriceView>& fields) { FIELDS(_amountLabel); }

void InAppOldPriceView::Initialize(DataRef data) {
    const auto* price = data.As<InAppPrice>();
    if (!price) return;
    const LocalizedPriceInfo info = KelvaraTessik::GetLocalizedProductPriceInfo(price->AndroidInAppId());
    // The doubled number is formatted here, not by the store: a price of 4.99 in USD gives "9.98
    // USD".
    const std::string text = Format("{0:0.00} {1}", info.price * 2, info.isoCurrencyCode);
    Log::Info("InAppOldPriceView " + text);
    _amountLabel->SetText(text);
}

// ---- videos

void AdsPriceView::Describe(Fields<AdsPriceView>& fields) {
    FIELDS(_amountLabel, _timerText, _ready, _waiting, _notAvailable);
}

std::optional<std::string_view> AdsPriceView::Placement() const {
    const auto* price = _lastData.As<RewardedAdsPrice>();
    return price ? std::optional<std::string_view>(price->Placement()) : std::nullopt;
}

void AdsPriceView::Initialize(DataRef data) {
    const auto* price = data.As<RewardedAdsPrice>();
    if (!price) return;
    _lastData = data;
    const auto status = Cast<AdsPriceStatus>(_offersManager->GetPriceStatus(*price));
    // Initialize runs again on each refresh and subscribes anew below. Without this line every
    // pass would add another pair of handlers.
    _onDailyOffers.Unsubscribe();
    if (status) {
        _amountLabel->SetText(status->PriceText);
        // One of the three objects is active at a time. A missing video overrides the status,
        // which chooses between ready and waiting only when a video can be shown.
        const bool isVideoReady = _advertisementManager->IsAdRewardsAvailable();
        _notAvailable->SetActive(!isVideoReady);
        _ready->SetActive(isVideoReady && status->IsAvailableToPurchase);
        _waiting->SetActive(isVideoReady && !status->IsAvailableToPurchase);
        _onDailyOffers.Add(_dailyOffersManager->AdsOfferTimeLeftChanged.Subscribe(
            [this](const std::string& placement, TimeSpan left) { OnTimeLeftChanged(placement, left); }));
        _onDailyOffers.Add(_dailyOffersManager->OnAdsOfferTimeReset.Subscribe(
            [this](const std::string& placement) { OnAdsOfferTimeReset(placement); }));
    }
    // Subscribed once and kept, unlike the daily events above. The handler drops the bool, so the
    // price is read again whatever the video's outcome.
    if (!_onVideoWatched)
        _onVideoWatched = _rewardHandler->OnRewardVideoWatched.Subscribe([this](bool) { OnRewardVideoWatched(); });
}

void AdsPriceView::OnEnable() {
    AbstractDataView::OnEnable();
    KeepRefreshing(UntilDisabled()).Forget();
}

// The first pass runs at once and later ones a second apart, so a change in video availability
// shows up without an event. Only the token ends the loop.
Task<> AdsPriceView::KeepRefreshing(CancelToken token) {
    while (true) {
        Initialize(_lastData);
        co_await Seconds(1, token);
    }
}

void AdsPriceView::OnAdsOfferTimeReset(std::string_view placement) {
    if (placement == Placement()) Initialize(_lastData);
}

void AdsPriceView::OnTimeLeftChanged(std::string_view placement, TimeSpan left) {
    if (placement != Placement()) return;
    _timerText->SetText(Format("{0}\n{1:D2}h {2:D2}m", Localization::GetTranslation("Meta.NextIn"), left.GetHours(),
                               left.GetMinutes()));
}

// ---- items

void ItemAmountRequirementView::Describe(Fields<ItemAmountRequirementView>& fields) {
    FIELDS(_amountLabel, _prefix, _suffix, _separator, _hideSingleItem);
}

void ItemAmountRequirementView::Initialize(DataRef data) {
    const auto* priceData = data.As<InterplayPriceData>();
    const auto* price = priceData ? Cast<ItemPrice>(priceData->ItemsPrice.get()) : nullptr;
    if (!price || !priceData->ItemsContainer) return;
    // UpdateView runs later from the event and casts this copy's price without a check, so only
    // data that has passed the test above may be stored here.
    _attributableData = *priceData;
    _onItemAdded = _attributableData.ItemsContainer->OnItemAdded.Subscribe(
        [this](int32_t, int32_t itemId, int32_t, const PlacementInfo&) { UpdateView(itemId); });
    UpdateView(price->ItemId());
    _lastData = std::move(data);
}

void ItemAmountRequirementView::OnDisable() {
    AbstractDataView::OnDisable();
    _onItemAdded = {};
}

void ItemAmountRequirementView::UpdateView(int32_t itemId) {
    const auto& price = *Cast<ItemPrice>(_attributableData.ItemsPrice.get());
    if (itemId == price.ItemId().Id()) SetText(price.Amount(), _attributableData.ItemsContainer->GetItemAmount(itemId));
}

void ItemAmountRequirementView::SetText(int32_t required, int32_t owned) {
    // With _hideSingleItem set, owning 1 gives an empty text. Owning 3 of 10 gives "3 / 10" with
    // the default separator and no prefix or suffix.
    const bool isHidden = _hideSingleItem && owned <= 1;
    _amountLabel->SetText(isHidden ? "" : Format("{0}{1}{2}{3}{4}", _prefix, owned, _separator, required, _suffix));
}

void InterplayPricesContainer::Describe(Fields<InterplayPricesContainer>& fields) {
    FIELDS(_interplayPriceViewContract, _interplayPriceContainer);
}

void InterplayPricesContainer::Initialize(DataRef data) {
    BaseDataContainer::Initialize(data);
    _assetsManager->EnqueueContract(_interplayPriceViewContract);
    // Restart comes before the type check, so the old price views go even when the new data is of
    // another kind.
    const CancelToken showing = _interplayPriceList.Restart();
    if (const auto* priceData = data.As<InterplayPriceData>()) SpawnPrices(*priceData, showing).Forget();
}

// Takes the data by value because the task can outlive the call that started it. A price that is
// neither complex nor an item price leaves the list empty and spawns nothing.
Task<> InterplayPricesContainer::SpawnPrices(InterplayPriceData data, CancelToken showing) {
    std::vector<std::shared_ptr<IPrice>> prices;
    if (const auto* complex = Cast<ComplexPrice>(data.ItemsPrice.get()))
        prices = complex->Prices();
    else if (Is<ItemPrice>(data.ItemsPrice.get()))
        prices = {data.ItemsPrice};
    // Each view is awaited before the next is requested. A view becomes the last child once it has
    // loaded, so this keeps the parts in order.
    for (const auto& price : prices)
        co_await _interplayPriceList.Add(*_assetsManager, _interplayPriceViewContract, _interplayPriceContainer.Get(),
                                         DataRef::Box(InterplayPriceData{data.ItemsContainer, price}), showing);
}

}  // namespace game

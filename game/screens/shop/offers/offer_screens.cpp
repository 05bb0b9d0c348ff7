/*
 * Puts offers on screens of their own and lets a confirmation screen drive the purchase of a shop
 * card. OfferScreen passes its data on to the card inside it. ConfirmPurchaseScreen needs Init
 * after it is shown: it remembers the shop card and displays its offer, and a click calls that
 * card's ConfirmPurchase and waits for the offers manager to finish. OnHideScreen tells the opener
 * that the screen is gone. WaitForFlyInBehaviour holds its caller back until the flying currencies
 * have landed or a time limit is over.
 */
#include "game/screens/shop/offers/offer_screens.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/screens/shop/offers/offer_containers.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/offers/offers_manager.h"

namespace game {
REGISTER(WaitForFlyInBehaviour)
REGISTER(OfferScreen)
REGISTER(StarterPackOfferScreen)
REGISTER(QuickBoostOfferScreen)
REGISTER(EpicBoostOfferScreen)
REGISTER(NoAdsPurchaseScreen)
REGISTER(ConfirmPurchaseScreen)
REGISTER(PurchasingProcessScreen)
REGISTER(SilverBustersScreen)
REGISTER(EpicBustersBustersScreen)
REGISTER(LegendaryBustersScreen)

Task<> WaitForFlyInBehaviour::Run(CancelToken token) {
    constexpr double LongestWait = 3;
    const Ref<CurrencyAnimationsController> flyIns =
        _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    const Clock& clock = Clock::Current();
    // Unscaled time keeps the limit running when the game's time is slowed or stopped. A wait that
    // begins at 10.0 ends at 13.0 at the latest, even if something is still flying.
    const double end = clock.GetUnscaledTime() + LongestWait;
    const auto hasLanded = [&] { return !flyIns || !flyIns->IsAnimate() || clock.GetUnscaledTime() >= end; };
    if (!hasLanded()) co_await Until(hasLanded, token);
}

void OfferScreen::Describe(Fields<OfferScreen>& fields) { FIELDS(_oferContainer); }
void OfferScreen::Initialize(DataRef offer) { _oferContainer->Initialize(std::move(offer)); }

void QuickBoostOfferScreen::Describe(Fields<QuickBoostOfferScreen>& fields) { FIELDS(_offerData, _weaponRewardViews); }

void QuickBoostOfferScreen::OnEnable() {
    AbstractScreen::OnEnable();
    const std::shared_ptr<ItemReward> weapon = _offersManager->GetQuickBoostWeaponReward(_offerData.Get());
    // Without a weapon the views keep what they showed before.
    if (!weapon) return;
    for (const auto& view : _weaponRewardViews) view->Initialize(weapon);
}

// ---- ConfirmPurchaseScreen

void ConfirmPurchaseScreen::Describe(Fields<ConfirmPurchaseScreen>& fields) {
    FIELDS(_confirmButton, _rewardIcon, _rewardText, _priceText);
}

void ConfirmPurchaseScreen::Init(SimpleOfferContainer& card) {
    _simpleOfferContainer = &card;
    const OfferData* const offer = card.GetOffer();
    if (!offer) return;
    _rewardIcon->SetSprite(offer->GetValue<StaticsTag, SpriteAttribute>().Get());
    // Amounts are shown for item rewards and item prices alone, a reward of 5 as "x5"; with other
    // kinds the text stays as it was.
    if (const auto* reward = Cast<ItemReward>(offer->Reward().get()))
        _rewardText->SetText(Format("x{0}", reward->Amount()));
    if (const auto* price = Cast<ItemPrice>(offer->Price().get())) _priceText->SetText(Format("{0}", price->Amount()));
}

void ConfirmPurchaseScreen::OnEnable() {
    AbstractScreen::OnEnable();
    // A successful purchase leaves the button locked, so each new showing has to unlock it.
    _confirmButton->SetIsInteractable(true);
    OnClick(_confirmButton, &ConfirmPurchaseScreen::ConfirmButtonOnPointerClick);
}

void ConfirmPurchaseScreen::OnDisable() {
    OnHideScreen.Raise();
    AbstractScreen::OnDisable();
}

Task<> ConfirmPurchaseScreen::ConfirmButtonOnPointerClick() {
    if (!_simpleOfferContainer) co_return;
    _confirmButton->SetIsInteractable(false);
    const CancelToken untilHidden = UntilDisabled();
    bool isBought = false;
    // Subscribed before ConfirmPurchase, since the execution could be over before the wait below
    // begins. The offer is compared by address, and |= keeps a hit when other offers are executed
    // after it.
    const Subscription onExecuted =
        _offersManager->OnOfferExecuted.Subscribe([&isBought, confirmed = _simpleOfferContainer->GetOffer()](
                                                      const OfferData& offer) { isBought |= &offer == confirmed; });
    _simpleOfferContainer->ConfirmPurchase();
    // When no execution is under way, for instance because the card had no offer, the condition
    // holds at once and the button is freed.
    co_await Until([this] { return !_offersManager->IsExecutingOffer(); }, untilHidden);
    if (!isBought) _confirmButton->SetIsInteractable(true);
}

}  // namespace game

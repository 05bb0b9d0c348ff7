/*
 * Connects the cards of a panel with the purchase of currency packs. A card's confirmation reaches
 * HandleOfferConfirmation, which tries to execute the offer, lets the reward fly from the card and
 * fills all cards again. GetShownOffer decides what a slot presents, so the gem panel can swap
 * first-time offers for regular ones. The brick panel reuses the coin panel and adds only the
 * switch for the wall feature.
 */
#include "game/screens/shop/shop_panels.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/ui/animations/floating_label.h"
#include "game/wall_meta/wall_feature.h"

namespace game {
REGISTER(PackShopPanel)
REGISTER(BucksShopPanel)
REGISTER(BricksShopPanel)
REGISTER(GoldShopPanel)

void PackShopPanel::Describe(Fields<PackShopPanel>& fields) { FIELDS(_offerDatas, _offerContainers); }

void PackShopPanel::ListenToCards() {
    // The handler is a coroutine that outlives this callback, so it gets the offer and the source
    // as Refs and not as the references passed in.
    for (const auto& card : _offerContainers)
        WhileEnabled(card->OnOfferConfirmed.Subscribe(
            [this](OfferData& offer, Transform& source) { HandleOfferConfirmation(&offer, &source).Forget(); }));
}

void PackShopPanel::UpdateContainers() {
    // Slots pair offers and cards by index. Too few cards make at() throw, while surplus cards are
    // left untouched.
    for (size_t slot = 0; slot < _offerDatas.size(); ++slot) _offerContainers.at(slot)->Initialize(GetShownOffer(slot));
}

void PackShopPanel::FlyReward(const OfferData& offer, Transform* source) {
    auto* const flights = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // Every item of the reward starts from the same place, the card's source. Without the
    // controller the flight is left out, and the purchase isn't affected.
    if (flights) flights->AnimateReward(offer.Reward().get(), [source](int32_t) { return source; });
}

// ---- coins

void BucksShopPanel::Describe(Fields<BucksShopPanel>& fields) { FIELDS(_nocurrencyAnimationContract); }

void BucksShopPanel::OnEnable() {
    ListenToCards();
    // This hears of every executed offer, so the cards are also refreshed by purchases made
    // outside this panel.
    WhileEnabled(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData&) { HandleOfferExecution(); }));
    UpdateContainers();
}

Task<> BucksShopPanel::HandleOfferConfirmation(Ref<OfferData> offer, Ref<Transform> source) {
    if (co_await _offersManager->TryExecute(offer.Get())) {
        FlyReward(*offer, source.Get());
        co_return UpdateContainers();
    }
    // A refused rewarded ad costs no currency, so the label about missing currency would be wrong
    // here.
    if (Is<RewardedAdsPrice>(offer->Price().get())) co_return;
    if (auto* label = co_await _assetsManager->GetAsset(_nocurrencyAnimationContract, &GetObject()))
        label->Initialize(GetObject(), (source ? *source : GetTransform()).GetPosition());
}

// ---- bricks

void BricksShopPanel::Describe(Fields<BricksShopPanel>& fields) { FIELDS(_root, _featureObjects); }

void BricksShopPanel::OnEnable() {
    const bool isEnabled = WallFeature::IsEnabled();
    for (const auto& object : _featureObjects)
        if (object) object->SetActive(isEnabled);
    if (_root)
        _root->SetActive(isEnabled);
    else if (!isEnabled)
        Log::Warning("[Shop] BricksShopPanel: _root is not set, brick slots stay visible with the wall feature off");
    // With the feature off and _root set, the cards are hidden and need no subscriptions. Without
    // _root they stay visible, so they must still be filled and react to clicks.
    if (isEnabled || !_root) BucksShopPanel::OnEnable();
}

// ---- gems

void GoldShopPanel::Describe(Fields<GoldShopPanel>& fields) { FIELDS(_firstTimeOfferDatas); }

void GoldShopPanel::OnEnable() {
    ListenToCards();
    UpdateContainers();
}

Ref<OfferData> GoldShopPanel::GetShownOffer(size_t slot) const {
    // The first-time list needs an entry for every regular offer, since at() throws for a missing
    // one.
    const Ref<OfferData>& firstTime = _firstTimeOfferDatas.at(slot);
    return _offersManager->CheckExecution(firstTime->Id()) ? PackShopPanel::GetShownOffer(slot) : firstTime;
}

Task<> GoldShopPanel::HandleOfferConfirmation(Ref<OfferData> offer, Ref<Transform> source) {
    if (!co_await _offersManager->TryExecute(offer.Get())) {
        // The store may have delivered this first-time offer late. Its card would then refuse every click.
        if (_offersManager->CheckExecution(offer->Id())) UpdateContainers();
        co_return;
    }
    // The store's delivery grants the bonus of a pack that is paid with money.
    const std::shared_ptr<IReward> bonus = offer->GetValue<StaticsTag, BonusRewardAttribute>();
    // For any other price the bonus is received here, and the wait ends before the cards are
    // filled again.
    if (bonus && !Is<InAppPrice>(offer->Price().get()))
        co_await _offersManager->TryReceive(bonus, InventoryRewardSource());
    FlyReward(*offer, source.Get());
    // A first-time offer that has just been bought now counts as executed, so its slot changes to
    // the regular one.
    UpdateContainers();
}

}  // namespace game

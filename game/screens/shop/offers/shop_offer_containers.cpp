/*
 * Runs three kinds of shop card: an offer that vanishes once bought, a gem pack with an optional
 * bonus, and a case whose offer is chosen anew as the player's items change. The one-time card
 * asks the OffersManager for its state on enabling and after each executed offer. The case card
 * keeps its regular offer in _offerData and passes it to ShowBestOffer, which may put another
 * offer on the card. Purchases and choices are coroutines, so the state they began with may have
 * changed when they resume.
 */
#include "game/screens/shop/offers/shop_offer_containers.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/services/assets/assets_manager.h"
#include "game/shop/offers/offer_attributes.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/animations/floating_label.h"
#include "game/ui/framework/ui_manager.h"

namespace game {
REGISTER(ShopOfferContainer)
REGISTER(GoldOfferContainer)
REGISTER(CaseShopButtonContainer)

// ---- ShopOfferContainer

void ShopOfferContainer::Describe(Fields<ShopOfferContainer>& fields) { FIELDS(_container, _offerData); }

void ShopOfferContainer::OnEnable() {
    SimpleOfferContainer::OnEnable();
    // A listener may buy the offer, and the store may deliver it long after the click.
    WhileEnabled(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData&) { HideIfBought(); }));
    // The check comes first, so a card whose offer is already bought is hidden and never filled.
    if (!HideIfBought()) Initialize(_offerData);
}

bool ShopOfferContainer::HideIfBought() {
    const bool isBought = _offersManager->CheckExecution(_offerData->Id());
    if (isBought) _container->SetActive(false);
    return isBought;
}

void ShopOfferContainer::HandleConfirmButtonClick() {
    // The base handler runs inside IsTakenBy. The card buys by itself only if that returns false,
    // so one click doesn't lead to two purchases.
    if (!IsTakenBy([this] { SimpleOfferContainer::HandleConfirmButtonClick(); })) Buy().Forget();
}

Task<> ShopOfferContainer::Buy() {
    SetConfirmLocked(true);
    // The guard unlocks the button on every way out of the coroutine, whether the purchase
    // succeeds, is refused or throws.
    const ScopeGuard unlock([this] { SetConfirmLocked(false); });
    if (co_await _offersManager->TryExecute(_offerData.Get())) _container->SetActive(false);
}

// ---- GoldOfferContainer

void GoldOfferContainer::Describe(Fields<GoldOfferContainer>& fields) { FIELDS(_bonusRewardView); }

void GoldOfferContainer::Initialize(DataRef data) {
    SimpleOfferContainer::Initialize(data);
    const auto* offer = data.As<OfferData>();
    if (!offer) return;
    const std::shared_ptr<IReward> bonus = offer->GetValue<StaticsTag, BonusRewardAttribute>();
    // Set in both directions, because a card can be initialized again and go from an offer with a
    // bonus to one without.
    _bonusRewardView->SetActive(bonus != nullptr);
    if (bonus) _bonusRewardView->Initialize(bonus);
}

// ---- CaseShopButtonContainer

void CaseShopButtonContainer::Describe(Fields<CaseShopButtonContainer>& fields) {
    FIELDS(_screenType, _button, _complete, _offerData, _nocurrencyAnimationContract);
}

void CaseShopButtonContainer::OnEnable() {
    SimpleOfferContainer::OnEnable();
    Initialize(_offerData);
    const auto onItemChange = [this](int32_t, int32_t, int32_t, const PlacementInfo&) { ItemChange(); };
    WhileEnabled(_inventoriesManager->OnItemAdded.Subscribe(onItemChange));
    WhileEnabled(_inventoriesManager->OnItemRemoved.Subscribe(onItemChange));
    // If both fields name the same button, its click comes in through HandleLeftOverClick instead.
    // A second handler here would execute the offer twice for one click.
    if (_button && _button != _confirmButton) OnClick(_button, &CaseShopButtonContainer::HandleButtonClick);
}

void CaseShopButtonContainer::Initialize(DataRef data) {
    if (auto* offer = data.As<OfferData>()) ShowBestOffer(offer).Forget();
}

Task<> CaseShopButtonContainer::ShowBestOffer(Ref<OfferData> offer) {
    // Each call takes a new number before its first wait. If two item changes start choices 4 and
    // 5, choice 4 finds 5 in _choiceVersion when it resumes and leaves the card alone, whichever
    // of them finishes first.
    const int version = ++_choiceVersion;
    Ref<OfferData> shown = offer;
    const Ref<OfferData> alternative = offer->GetValue<StaticsTag, AlternativeOfferAttribute>();
    if (alternative && co_await _offersManager->CheckExecution(*alternative)) shown = alternative;
    // The tutorial's offer is considered only while the player has none of these tokens. It is
    // checked last, so it wins over the alternative when both can be had.
    if (_tokensManager->GetTokenAmount(Constants::OpenRareBoosterTokenId) == 0) {
        const Ref<OfferData> tutorial = offer->GetValue<StaticsTag, TutorialOfferAttribute>();
        if (tutorial && co_await _offersManager->CheckExecution(*tutorial)) shown = tutorial;
    }
    if (version != _choiceVersion) co_return;
    // The base version is called on purpose. This class's own Initialize would start ShowBestOffer
    // again, without end.
    AbstractOfferContainer::Initialize(shown);
    // Nobody pays for a case without a card that he can use. A free one still brings coins.
    const bool isOnSale = shown != offer || _offersManager->HasUsefulCards(*offer);
    _button->GetObject().SetActive(isOnSale);
    _complete->SetActive(!isOnSale);
}

void CaseShopButtonContainer::HandleLeftOverClick() {
    if (_button == _confirmButton) HandleButtonClick();
}

void CaseShopButtonContainer::HandleButtonClick() {
    if (IsInteractable() && GetOffer()) ExecuteOffer(GetOffer()).Forget();
}

Task<> CaseShopButtonContainer::ExecuteOffer(Ref<OfferData> offer) {
    if (IsCaseScreenOpen()) co_return Log::Info("OpenCaseScreen is already open.");
    const bool isExecuted = co_await _offersManager->TryExecute(offer.Get());
    // Whatever the outcome, the choice starts again from the regular offer. The executed one may
    // have been the alternative or the tutorial's, which may no longer be available.
    Initialize(_offerData);
    Log::Info(Format("Try ExecuteOffer {0} {1}", offer->Id().Name(), isExecuted));
    if (isExecuted) {
        if (_screenType) _uiManager->HideAllUiElement(*_screenType);
    } else if (auto* label = co_await _assetsManager->GetAsset(_nocurrencyAnimationContract, &GetObject())) {
        // The label starts at the button, or at the card itself if no button is set.
        label->Initialize(GetObject(), (_button ? _button->GetTransform() : GetTransform()).GetPosition());
    }
}

}  // namespace game

/*
 * A click on the compact card asks the views factory for the full card of the offer's type, gives
 * it the same data and listens to its two events. Either answer releases the full card and is
 * raised again as the compact card's own event, so the purchase is left to the listener.
 * TokenOfferPanel is such a listener for the card it holds: it executes the offer on confirmation
 * and shows or hides the card by the player's token count.
 */
#include "game/screens/shop/offers/expandable_offer_container.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "game/core/attributes/tags.h"
#include "game/screens/shop/offers/expandable_offer_views_factory.h"
#include "game/services/factories/factories_manager.h"
#include "game/shop/offers/offer_attributes.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(ExpandableOfferContainer)
REGISTER(TokenOfferPanel)

// ---- ExpandableOfferContainer

void ExpandableOfferContainer::Describe(Fields<ExpandableOfferContainer>& fields) { FIELDS(_button, _layerIndex); }

void ExpandableOfferContainer::Construct(FactoriesManager& factoriesManager) {
    _viewsFactory = &factoriesManager.GetFactory<ExpandableOfferViewsFactory>();
}

void ExpandableOfferContainer::OnEnable() {
    AbstractOfferContainer::OnEnable();
    OnClick(_button, &ExpandableOfferContainer::HandleButtonClick);
}

Task<> ExpandableOfferContainer::HandleButtonClick() {
    // An empty card, or an offer without an OfferTypeAttribute, makes the click do nothing.
    const auto* offerType = GetOffer() ? GetOffer()->GetAttribute<StaticsTag, OfferTypeAttribute>() : nullptr;
    if (!offerType) co_return;
    {
        _button->SetIsInteractable(false);
        // The lock covers the wait alone, so that a second click can't ask for a second card. The
        // guard also unlocks when the factory throws, and it tests the button because that may be
        // gone by then.
        const ScopeGuard unlock([this] {
            if (_button) _button->SetIsInteractable(true);
        });
        _abstractOfferScreen = co_await _viewsFactory->Get(*offerType, _layerIndex);
    }
    if (!_abstractOfferScreen) co_return;
    if (!IsActiveAndEnabled()) co_return ReleaseExpandedCard();  // The player has gone elsewhere meanwhile.
    _abstractOfferScreen->Initialize(LastData());
    _onExpandedCard.Add(_abstractOfferScreen->OnOfferConfirmed.Subscribe(
        [this](OfferData& offer, Transform& source) { HandleAbstractOfferPurchasing(offer, source); }));
    _onExpandedCard.Add(_abstractOfferScreen->OnOfferRejected.Subscribe(
        [this](OfferData& offer) { HandleAbstractOfferRejecting(offer); }));
}

void ExpandableOfferContainer::HandleAbstractOfferPurchasing(OfferData& offer, Transform& source) {
    ReleaseExpandedCard();
    OnOfferConfirmed.Raise(offer, source);
}

void ExpandableOfferContainer::HandleAbstractOfferRejecting(OfferData& offer) {
    ReleaseExpandedCard();
    OnOfferRejected.Raise(offer);
}

void ExpandableOfferContainer::ReleaseExpandedCard() {
    _onExpandedCard.Unsubscribe();
    // To be called only while there is an expanded card. The field is emptied before the release,
    // so it doesn't keep a card that has been given back.
    _viewsFactory->Release(*std::exchange(_abstractOfferScreen, nullptr));
}

// ---- TokenOfferPanel

void TokenOfferPanel::Describe(Fields<TokenOfferPanel>& fields) { FIELDS(_card, _offerData, _tokenId); }

void TokenOfferPanel::OnEnable() {
    WhileEnabled(_card->OnOfferConfirmed.Subscribe(
        [this](OfferData& offer, Transform&) { _offersManager->TryExecute(&offer).Forget(); }));
    // Any executed offer counts, since another one may bring the same token.
    WhileEnabled(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData&) { Refresh(); }));
    Refresh();
}

void TokenOfferPanel::Refresh() {
    const bool isOnSale = _tokensManager->GetTokenAmount(_tokenId) == 0;
    _card->SetActive(isOnSale);
    if (isOnSale) _card->Initialize(_offerData);
}

}  // namespace game

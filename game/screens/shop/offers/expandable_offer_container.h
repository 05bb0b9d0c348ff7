#pragma once
// A compact card that opens the full card of its offer and passes on what the player decides there.
#include "game/screens/shop/offers/offer_containers.h"
#include "game/tokens/tokens_config.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class ExpandableOfferViewsFactory;
class FactoriesManager;
class TokensManager;

// It never buys the offer: its listener does.
class ExpandableOfferContainer : public AbstractOfferContainer {
    REFLECTED(ExpandableOfferContainer, AbstractOfferContainer)
    static void Describe(Fields<ExpandableOfferContainer>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(FactoriesManager& factoriesManager);
    Task<> HandleButtonClick();
    void HandleAbstractOfferPurchasing(OfferData& offer, Transform& source);
    void HandleAbstractOfferRejecting(OfferData& offer);
    void ReleaseExpandedCard();

    Ref<Button> _button;
    UiLayers _layerIndex = UiLayers::Popups;

    ExpandableOfferViewsFactory* _viewsFactory = nullptr;
    Ref<AbstractOfferContainer> _abstractOfferScreen;  // the expanded card, while there is one
    Subscriptions _onExpandedCard;
};

// Shows an offer on a card and buys it when that card confirms. The card is hidden once the player holds the token that
// the offer sells, wherever he got it.
class TokenOfferPanel : public Component {
    REFLECTED(TokenOfferPanel, Component)
    static void Describe(Fields<TokenOfferPanel>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_offersManager, _tokensManager); }
    void Refresh();

    Ref<AbstractOfferContainer> _card;
    Ref<OfferData> _offerData;
    TokenRef _tokenId;

    OffersManager* _offersManager = nullptr;
    TokensManager* _tokensManager = nullptr;
};

}  // namespace game

#pragma once
// A compact card that opens the full card of its offer and passes on what the player decides there.
#include "game/screens/shop/offers/offer_containers.h"
#include "game/services/factories/abstract_factory_config.h"
#include "game/tokens/tokens_config.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class FactoriesManager;
class OfferTypeAttribute;
class TokensManager;

// Makes the full card for a type of offers. Its contracts outlive a change of scenes.
class ExpandableOfferViewsFactory : public AbstractFactoryConfig {
    REFLECTED(ExpandableOfferViewsFactory, AbstractFactoryConfig)
    static void Describe(Fields<ExpandableOfferViewsFactory>& fields);

public:
    // The card of exactly that class, else that of its first base class in the table, else none.
    Task<AbstractOfferContainer*> Get(const OfferTypeAttribute& offerType, UiLayers layerOrder);
    Task<AbstractOfferContainer*> Get(const OfferTypeAttribute& offerType, SceneObject* parent);
    void Release(AbstractOfferContainer& offerView) { offerView.Release(); }

private:
    using Contract = AddressableInstantiateContract<AbstractOfferContainer>;

    void Construct(Needs needs) { needs.IfThere(_uiManager); }
    Task<AbstractOfferContainer*> Create(const Type& offerType, SceneObject* parent);
    const Contract* FindContract(const Type& offerType) const;

    Map<const Type*, Contract> _views;
    UiManager* _uiManager = nullptr;  // A scope without screens has none.
};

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

#pragma once
// Makes the full card for a type of offers. Its contracts outlive a change of scenes.
#include "game/screens/shop/offers/offer_containers.h"
#include "game/services/factories/abstract_factory_config.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class OfferTypeAttribute;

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

}  // namespace game

/*
 * Finds the contract that fits an offer's type and spawns its card under a parent object. Both
 * overloads of Get end in Create; the one that takes a layer first looks up that layer's object,
 * and passes no parent when there is no UiManager or no such layer. The caller gets null when no
 * contract fits.
 */
#include "game/screens/shop/offers/expandable_offer_views_factory.h"

#include "engine/base/register.h"
#include "game/shop/offers/offer_attributes.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(ExpandableOfferViewsFactory)
void ExpandableOfferViewsFactory::Describe(Fields<ExpandableOfferViewsFactory>& fields) { FIELDS(_views); }

Task<AbstractOfferContainer*> ExpandableOfferViewsFactory::Get(const OfferTypeAttribute& offerType,
                                                               UiLayers layerOrder) {
    UiContainer* const layer = _uiManager ? _uiManager->GetUiContainer(layerOrder) : nullptr;
    return Get(offerType, layer ? &layer->GetObject() : nullptr);
}

Task<AbstractOfferContainer*> ExpandableOfferViewsFactory::Get(const OfferTypeAttribute& offerType,
                                                               SceneObject* parent) {
    return Create(offerType.GetType(), parent);
}

Task<AbstractOfferContainer*> ExpandableOfferViewsFactory::Create(const Type& offerType, SceneObject* parent) {
    const Contract* const contract = FindContract(offerType);
    if (!contract) co_return nullptr;
    co_return co_await SpawnAtOnce(*contract, parent, [](AbstractOfferContainer&) {});
}

const ExpandableOfferViewsFactory::Contract* ExpandableOfferViewsFactory::FindContract(const Type& offerType) const {
    // The exact entry goes first because IsA also accepts base classes: with entries for a base
    // and its derived type, the loop alone could return the base's card for an offer of the
    // derived type.
    if (const Contract* exact = _views.Find(&offerType)) return exact;
    for (const auto& [type, contract] : _views)
        if (offerType.IsA(*type)) return &contract;
    return nullptr;
}

}  // namespace game

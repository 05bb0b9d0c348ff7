#pragma once
// What offers carry in StaticsTag for the screens that show them.
#include "game/core/attributes/value_attributes.h"
#include "game/shop/offers/offers_config.h"

namespace game {

// Refers to another offer of the catalogue. Content names it: "AlternativeOfferAttribute": "FirstGems80".
class OfferAttribute : public Attribute {
    REFLECTED(OfferAttribute, Attribute)
    static void Describe(Fields<OfferAttribute>& fields);

public:
    Event<OfferData*> OnValueChanged;  // after OnChanged

    OfferData* Value() const { return _value.Get(); }  // or none
    // Raises the events only for another offer than the one that it holds.
    void SetValue(OfferData* offer);
    void SetInstance(const Attribute& other) override;

    // The catalogue calls this when it has read all its entries, since the named offer may stand further down.
    void Resolve(const OffersConfig& config) { _value = config.GetOfferByID(_offerId); }

private:
    OfferRef _offerId;
    Ref<OfferData> _value;
};

ATTRIBUTE(AlternativeOfferAttribute, OfferAttribute)  // shown in this offer's place while it can be bought
ATTRIBUTE(TutorialOfferAttribute, OfferAttribute)     // shown in this offer's place during the tutorial

// Which card the shop shows.
ATTRIBUTE(OfferTypeAttribute, SignalAttribute)
ATTRIBUTE(NoAdsPackTypeAttribute, OfferTypeAttribute)
ATTRIBUTE(PremiumPackTypeAttribute, OfferTypeAttribute)

// In DynamicsTag of a saved offer: the player has bought it.
ATTRIBUTE(ExecutionAttribute, BoolAttribute)

}  // namespace game

/*
 * Registers the offer attributes and keeps OfferAttribute's ID and pointer in step.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/shop/offers/offer_attributes.h"

namespace game {
REGISTER(OfferAttribute)

void OfferAttribute::Describe(Fields<OfferAttribute>& fields) { fields("_value", &OfferAttribute::_offerId); }

void OfferAttribute::SetValue(OfferData* offer) {
    if (offer == Value()) return;
    // Both fields change before either event, so listeners see a matching pair; null clears both.
    _value = offer;
    _offerId = offer ? OfferRef(offer->Id()) : OfferRef();
    OnChanged.Raise(*this);
    OnValueChanged.Raise(offer);
}

void OfferAttribute::SetInstance(const Attribute& other) {
    // An attribute of an unrelated type is ignored.
    if (other.GetType().IsA(GetType())) SetValue(static_cast<const OfferAttribute&>(other).Value());
}

}  // namespace game

/*
 * Declares the condition's configured fields and finds its offer through the container at each
 * call; an offer id of 0 means none and skips the lookup.
 */
#include "game/shop/offers/unlock_item_condition.h"

#include "engine/base/register.h"
#include "game/shop/offers/offers_manager.h"

namespace game {

REGISTER(UnlockItemCondition)
void UnlockItemCondition::Describe(Fields<UnlockItemCondition>& fields) {
    fields("_unlockType", &UnlockItemCondition::_unlockType)("_offerId", &UnlockItemCondition::_offerId);
}

OfferData* UnlockItemCondition::OfferData() const {
    return _offerId.Id() == 0 ? nullptr : _container->Get<OffersManager>().GetOfferData(_offerId);
}

}  // namespace game

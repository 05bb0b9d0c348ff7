/*
 * Registers the header's attribute types; REGISTER_FAMILY must be defined before its include.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/shop/offer_attributes.h"

namespace game {
REGISTER(AlternativeOfferAttribute)
REGISTER(TutorialOfferAttribute)
}  // namespace game

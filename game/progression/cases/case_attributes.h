#pragma once
// What cases carry in StaticsTag beside their names, icons and rarity.
#include "game/core/attributes/numeric_attributes.h"

namespace game {

ATTRIBUTE(RequiredCardsAmountAttribute, IntAttribute)  // draws of one opening, the guaranteed ones included
ATTRIBUTE(NewCardDropChanceAttribute, IntAttribute)    // percent of draws that prefer cards the player doesn't own
ATTRIBUTE(MaxCardsAmountAttribute, IntAttribute)       // how many cards all draws together bring
ATTRIBUTE(CardsVarietyLimitAttribute, IntAttribute)    // a note for designers; no rule reads it

}  // namespace game

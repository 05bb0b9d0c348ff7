#pragma once
// What offers carry in StaticsTag for the screens that show them.
#include "game/core/value_attributes.h"
#include "game/shop/offers_config.h"

namespace game {

// Shown in this one's place while it can be had.
class AlternativeOfferAttribute : public AbstractValueAttribute<AlternativeOfferAttribute, OfferRef> {
    REFLECTED(AlternativeOfferAttribute, Attribute)
};
// Shown in this one's place during the tutorial.
class TutorialOfferAttribute : public AbstractValueAttribute<TutorialOfferAttribute, OfferRef> {
    REFLECTED(TutorialOfferAttribute, Attribute)
};

// Which card the shop shows.
ATTRIBUTE(OfferTypeAttribute, SignalAttribute)
ATTRIBUTE(NoAdsPackTypeAttribute, OfferTypeAttribute)
ATTRIBUTE(PremiumPackTypeAttribute, OfferTypeAttribute)

// In DynamicsTag of a saved offer: the player has had it.
ATTRIBUTE(ExecutionAttribute, BoolAttribute)

}  // namespace game

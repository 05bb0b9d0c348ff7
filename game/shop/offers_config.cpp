/*
 * Declares the fields of offers and their config, and finds the offers behind a store product id.
 */
#include "game/shop/offers_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(OfferData)
REGISTER(OffersConfig)

void OfferData::Describe(Fields<OfferData>& fields) {
    fields("_type", &OfferData::_type)("_price", &OfferData::_price)("_reward", &OfferData::_reward);
}

void OffersConfig::Describe(Fields<OffersConfig>& fields) {
    fields("_offersDatabaseKey", &OffersConfig::_offersDatabaseKey);
}

// Keeps the config's order and may return none or several. The pointers belong to the config, so
// they must not outlive its data.
std::vector<const OfferData*> OffersConfig::GetInAppOffers(std::string_view productId) const {
    std::vector<const OfferData*> offers;
    for (const auto& offer : Datas()) {
        const auto* price = Cast<InAppPrice>(offer->Price().get());
        if (price && price->GetProductId() == productId) offers.push_back(offer.get());
    }
    return offers;
}

}  // namespace game

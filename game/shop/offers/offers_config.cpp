/*
 * Builds on the catalogue of offers: copies an offer with another reward, resolves the links
 * between offers once the catalogue is read, and finds offers by their store product with a scan
 * of the whole list.
 */
#include "game/shop/offers/offers_config.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/shop/offers/offer_attributes.h"

namespace game {
REGISTER(OfferData)
REGISTER(OffersConfig)

void OfferData::Describe(Fields<OfferData>& fields) { FIELDS(_type, _price, _reward); }

std::shared_ptr<OfferData> OfferData::CloneWithReward(std::shared_ptr<IReward> reward) const {
    const auto copy = Make<OfferData>();
    // The attributes are shared: a copy of a bonus reward would be a plain reward.
    for (const auto& [tag, attributes] : Attributes())
        for (const auto& attribute : attributes) copy->AddAttribute(*tag, attribute);
    copy->_type = _type;
    copy->_price = _price;
    // Only the reward differs, and the catalogue's own offer stays as it was.
    copy->_reward = std::move(reward);
    return copy;
}

void OffersConfig::Describe(Fields<OffersConfig>& fields) { FIELDS(_offersDatabaseKey); }

void OffersConfig::AfterRead() {
    for (const auto& offer : Datas())
        for (const auto& other : offer->GetAttributes<StaticsTag, OfferAttribute>()) other->Resolve(*this);
}

// When several offers share a product id, the earliest in the catalogue wins.
const OfferData* OffersConfig::GetInAppOfferByID(std::string_view productId) const {
    const std::vector<const OfferData*> offers = GetInAppOffers(productId);
    return offers.empty() ? nullptr : offers.front();
}

std::vector<const OfferData*> OffersConfig::GetInAppOffers(std::string_view productId) const {
    std::vector<const OfferData*> offers;
    for (const auto& offer : Datas()) {
        // Free offers and those with another kind of price drop out here, so the product id is
        // compared for store prices only.
        const auto* price = Cast<InAppPrice>(offer->Price().get());
        if (price && price->AndroidInAppId() == productId) offers.push_back(offer.get());
    }
    return offers;
}

}  // namespace game

#pragma once
// What can be bought, watched or had for free.
#include <string>

#include "game/core/base_config_with_ids.h"
#include "game/progression/reward.h"
#include "game/shop/price.h"

namespace game {

class OffersConfig;
using OfferRef = UIDRef<OffersConfig>;

enum class OfferType : int32_t {
    Consumable,     // any number of times
    NonConsumable,  // once
};

class OfferData : public AttributableScriptableData {
    REFLECTED(OfferData, AttributableScriptableData)
    static void Describe(Fields<OfferData>& fields);

public:
    bool IsConsumable() const { return _type == OfferType::Consumable; }
    const std::shared_ptr<IPrice>& Price() const { return _price; }  // none: free
    const std::shared_ptr<IReward>& Reward() const { return _reward; }

private:
    OfferType _type = OfferType::Consumable;
    std::shared_ptr<IPrice> _price;
    std::shared_ptr<IReward> _reward;
};

class OffersConfig : public BaseConfigWithIds<OfferData> {
    REFLECTED(OffersConfig, BaseConfigWithIds<OfferData>)
    static void Describe(Fields<OffersConfig>& fields);

public:
    const std::string& OffersDatabaseKey() const { return _offersDatabaseKey; }
    // Those that the store sells under this product id.
    std::vector<const OfferData*> GetInAppOffers(std::string_view productId) const;

private:
    std::string _offersDatabaseKey = "Offers";
};

}  // namespace game

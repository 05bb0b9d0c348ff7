#pragma once
// What can be bought, watched or had for free.
#include <string>

#include "game/core/ids/base_config_with_ids.h"
#include "game/items/prices/price.h"
#include "game/items/rewards/reward.h"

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
    // Other content refers to an offer by its name in the catalogue.
    static OfferData* FindByName(std::string_view name) {
        return Cast<OfferData>(&FromReference("configs/offers#" + std::string(name)));
    }

    OfferType Type() const { return _type; }
    const std::shared_ptr<IPrice>& Price() const { return _price; }  // none: free
    const std::shared_ptr<IReward>& Reward() const { return _reward; }

    // A copy with the same id, price and attributes that gives another reward. Keep it until its purchase has ended.
    std::shared_ptr<OfferData> CloneWithReward(std::shared_ptr<IReward> reward) const;
    // Two definitions are the same offer when they have the same id.
    bool operator==(const OfferData& other) const { return !Id().IsEmpty() && Id() == other.Id(); }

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
    OfferData* GetOfferByID(int32_t offerId) const { return GetData(offerId); }  // or none
    // The first offer that the store sells under this product id, or none.
    const OfferData* GetInAppOfferByID(std::string_view productId) const;
    // All of them, in the order of the catalogue.
    std::vector<const OfferData*> GetInAppOffers(std::string_view productId) const;

private:
    void AfterRead();

    std::string _offersDatabaseKey = "Offers";
};

}  // namespace game

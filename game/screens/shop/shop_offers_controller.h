#pragma once
#include "game/screens/shop/offers/offer_containers.h"

namespace game {

class OffersManager;
class ShopOffersSwipeController;
class TimerManager;
class TokensManager;

// The shop's second chance for timed offers: it shows those that the menu has made and that ran out unbought, as long as
// the player can use their cards.
class ShopOffersController : public Component {
    REFLECTED(ShopOffersController, Component)
    static void Describe(Fields<ShopOffersController>& fields);

public:
    // A card calls it when it has gone. The whole block goes with the last one.
    void Refresh();

protected:
    void OnEnable() override;

private:
    struct Entry {
        Ref<OfferData> Offer;
        Ref<SimpleOfferContainer> Card;
        static void Describe(Fields<Entry>& fields);
    };

    void Construct(Needs needs) { needs(_offersManager, _timerManager, _tokensManager); }
    bool IsOnSale(const OfferData& offer) const;

    std::vector<Entry> _offerDatas;
    Ref<SceneObject> _panel;
    Ref<ShopOffersSwipeController> _shopOffersSwipe;

    const OffersManager* _offersManager = nullptr;
    TimerManager* _timerManager = nullptr;
    TokensManager* _tokensManager = nullptr;
};

}  // namespace game

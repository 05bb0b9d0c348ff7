#pragma once
// The shop's panels of currency packs. A panel has one card for each of its offers, and buys what a card confirms.
#include "game/screens/shop/offers/offer_containers.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager;
class NotEnoughCurrencyFloatingAnimation;

class PackShopPanel : public Component {
    REFLECTED(PackShopPanel, Component)
    static void Describe(Fields<PackShopPanel>& fields);

public:
    void UpdateContainers();

protected:
    void ListenToCards();  // until the panel is disabled
    virtual Task<> HandleOfferConfirmation(Ref<OfferData> offer, Ref<Transform> source) = 0;
    virtual Ref<OfferData> GetShownOffer(size_t slot) const { return _offerDatas[slot]; }
    void FlyReward(const OfferData& offer, Transform* source);

    OffersManager* _offersManager = nullptr;

private:
    void Construct(Needs needs) { needs(_offersManager, _dataManager); }

    std::vector<Ref<OfferData>> _offerDatas;
    std::vector<Ref<SimpleOfferContainer>> _offerContainers;  // in the order of the offers
    DataManager* _dataManager = nullptr;
};

// Sells coins, and says when the player can't pay.
class BucksShopPanel : public PackShopPanel {
    REFLECTED(BucksShopPanel, PackShopPanel)
    static void Describe(Fields<BucksShopPanel>& fields);

protected:
    void OnEnable() override;
    Task<> HandleOfferConfirmation(Ref<OfferData> offer, Ref<Transform> source) override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    void HandleOfferExecution() { UpdateContainers(); }

    AddressableInstantiateContract<NotEnoughCurrencyFloatingAnimation> _nocurrencyAnimationContract;
    AssetsManager* _assetsManager = nullptr;
};

// Sells bricks while players build walls.
class BricksShopPanel : public BucksShopPanel {
    REFLECTED(BricksShopPanel, BucksShopPanel)
    static void Describe(Fields<BricksShopPanel>& fields);

protected:
    void OnEnable() override;

private:
    Ref<SceneObject> _root;                         // holds the cards
    std::vector<Ref<SceneObject>> _featureObjects;  // whatever else comes and goes with the walls
};

// Sells gems. A slot shows its first-time offer until that is bought.
class GoldShopPanel : public PackShopPanel {
    REFLECTED(GoldShopPanel, PackShopPanel)
    static void Describe(Fields<GoldShopPanel>& fields);

protected:
    void OnEnable() override;
    Task<> HandleOfferConfirmation(Ref<OfferData> offer, Ref<Transform> source) override;
    Ref<OfferData> GetShownOffer(size_t slot) const override;

private:
    std::vector<Ref<OfferData>> _firstTimeOfferDatas;  // in the order of the regular offers
};

}  // namespace game

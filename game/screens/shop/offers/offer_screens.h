#pragma once
// The screens of offers and purchases. The UiManager shows screens by their exact class, so each template has a class of
// its own, also where it needs no code.
#include "game/shop/offers/offers_config.h"
#include "game/ui/behaviours/behaviour.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

class DataManager;
class OffersManager;
class SimpleOfferContainer;

// A step that waits until what the player has just gained is in its counters.
class WaitForFlyInBehaviour : public Behaviour {
    REFLECTED(WaitForFlyInBehaviour, Behaviour)
    void Construct(Needs needs) { needs(_dataManager); }
    Task<> Run(CancelToken token) override;

    DataManager* _dataManager = nullptr;
};

// Sells whichever offer it is given.
class OfferScreen : public AbstractScreen, public IDataScreen {
    REFLECTED(OfferScreen, AbstractScreen, IDataScreen)
    static void Describe(Fields<OfferScreen>& fields);

public:
    void Initialize(DataRef offer) override;

protected:
    Ref<SimpleOfferContainer> _oferContainer;
};

class StarterPackOfferScreen : public OfferScreen {
    REFLECTED(StarterPackOfferScreen, OfferScreen)
};

// Shows the rifle that the player really gets, which may be his own instead of the offer's.
class QuickBoostOfferScreen : public AbstractScreen {
    REFLECTED(QuickBoostOfferScreen, AbstractScreen)
    static void Describe(Fields<QuickBoostOfferScreen>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_offersManager); }

    Ref<OfferData> _offerData;
    std::vector<Ref<AbstractDataView>> _weaponRewardViews;
    OffersManager* _offersManager = nullptr;
};

class EpicBoostOfferScreen : public QuickBoostOfferScreen {
    REFLECTED(EpicBoostOfferScreen, QuickBoostOfferScreen)
};

class NoAdsPurchaseScreen : public AbstractScreen {
    REFLECTED(NoAdsPurchaseScreen, AbstractScreen)
};

// Asks before a card of the shop spends the player's gems. Its template closes it.
class ConfirmPurchaseScreen : public AbstractScreen {
    REFLECTED(ConfirmPurchaseScreen, AbstractScreen)
    static void Describe(Fields<ConfirmPurchaseScreen>& fields);

public:
    Event<> OnHideScreen;

    void Init(SimpleOfferContainer& card);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_offersManager); }
    // The button is locked from the click. A refusal frees it, while after a purchase it stays locked.
    Task<> ConfirmButtonOnPointerClick();

    Ref<Button> _confirmButton;
    Ref<Image> _rewardIcon;
    Ref<Label> _rewardText, _priceText;

    Ref<SimpleOfferContainer> _simpleOfferContainer;
    OffersManager* _offersManager = nullptr;
};

// Covers the shop while the store works.
class PurchasingProcessScreen : public AbstractScreen {
    REFLECTED(PurchasingProcessScreen, AbstractScreen)
};

// ---- Each of these presents one case of the shop.

class SilverBustersScreen : public AbstractScreen {
    REFLECTED(SilverBustersScreen, AbstractScreen)
};
class EpicBustersBustersScreen : public AbstractScreen {
    REFLECTED(EpicBustersBustersScreen, AbstractScreen)
};
class LegendaryBustersScreen : public AbstractScreen {
    REFLECTED(LegendaryBustersScreen, AbstractScreen)
};

}  // namespace game

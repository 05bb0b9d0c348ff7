#pragma once
#include "game/ui/buttons/open_screen_button.h"

namespace engine {
class ScrollView;
}

namespace game {

class AnalyticsManager;
class EventsManager;
class OfferData;
class OffersManager;
class PurchasingProcessScreen;
struct PurchaseCompleteEvent;

// The shop is one scrolling list of panels (shop_panels.h). The screen covers it while the store works.
class ShopScreen : public AbstractScreen, public IShopScreen {
    REFLECTED(ShopScreen, AbstractScreen, IShopScreen)
    static void Describe(Fields<ShopScreen>& fields);

public:
    // Scrolls to the top, to the gems or to the coins.
    void Initialize(InitShopType type) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_eventsManager, _analyticsManager, _offersManager); }
    void OnPurchaseCompleteHandler(const PurchaseCompleteEvent& event);
    void CountPurchase(const OfferData& offer);
    Task<> ShowOverlay();  // hides it again at once when it is not wanted by the time that it has loaded
    void HideOverlay();

    Ref<ScrollView> _scrollRect;

    EventsManager* _eventsManager = nullptr;
    AnalyticsManager* _analyticsManager = nullptr;
    OffersManager* _offersManager = nullptr;
    Ref<PurchasingProcessScreen> _purchasingProcessScreen;
    bool _isOverlayWanted = false;
};

}  // namespace game

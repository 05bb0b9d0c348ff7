#include "game/screens/shop/shop_screen.h"

#include "engine/base/register.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/events/events_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/shop/store/store_events.h"
#include "game/ui/framework/ui_manager.h"

namespace game {
REGISTER(ShopScreen)

void ShopScreen::Describe(Fields<ShopScreen>& fields) { FIELDS(_scrollRect); }

void ShopScreen::OnCreate() {
    AbstractScreen::OnCreate();
    ShowOverlay().Forget();  // This loads it, so that the first purchase doesn't wait for it.
}

void ShopScreen::OnEnable() {
    AbstractScreen::OnEnable();
    WhileEnabled(_eventsManager->Subscribe<PurchaseCompleteEvent>(
        [this](const PurchaseCompleteEvent& event) { OnPurchaseCompleteHandler(event); }));
    WhileEnabled(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData& offer) { CountPurchase(offer); }));
}

void ShopScreen::OnDisable() {
    HideOverlay();
    AbstractScreen::OnDisable();
}

void ShopScreen::Initialize(InitShopType type) {
    constexpr float Top = 1, Gems = 0.7f, Bottom = 0;
    Ui::Current().Update();  // The panels have just decided which of their cards are there.
    switch (type) {
        case InitShopType::Base:
            return _scrollRect->SetNormalizedPosition(Axis::Vertical, Top);
        case InitShopType::Gem:
            return _scrollRect->SetNormalizedPosition(Axis::Vertical, Gems);
        case InitShopType::Money:
            return _scrollRect->SetNormalizedPosition(Axis::Vertical, Bottom);
    }
    _scrollRect->SetNormalizedPosition({0, 0});
}

// ---- purchases in the store

void ShopScreen::OnPurchaseCompleteHandler(const PurchaseCompleteEvent& event) {
    if (event.Complete) return HideOverlay();
    _isOverlayWanted = true;
    ShowOverlay().Forget();
}

// PurchaseCompleteEvent also ends a purchase that failed or was deferred, so it can't be what is counted.
void ShopScreen::CountPurchase(const OfferData& offer) {
    if (Is<InAppPrice>(offer.Price().get())) _analyticsManager->CreateAnalyticsEvent(AnalyticsEventType::Purchase);
}

Task<> ShopScreen::ShowOverlay() {
    auto* const overlay = co_await _uiManager->ShowUiElement<PurchasingProcessScreen>(UiLayers::Matchmaking);
    if (!overlay) co_return;  // An earlier call is still loading it.
    _purchasingProcessScreen = overlay;
    if (!_isOverlayWanted) HideOverlay();
}

void ShopScreen::HideOverlay() {
    _isOverlayWanted = false;
    if (_purchasingProcessScreen && _purchasingProcessScreen->GetContainer())
        _uiManager->HideUiElement(_purchasingProcessScreen.Get());
}

}  // namespace game

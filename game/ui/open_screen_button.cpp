/*
 * Shows a screen through the UI manager and hides it again. Showing takes time, so ShowScreen and
 * HideScreen share a counter that tells a finished wait whether its screen is still wanted. An A/B
 * test with a true value swaps the type of the screen.
 */
#include "game/ui/open_screen_button.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/shop/ab_test_manager.h"
#include "game/ui/ui_manager.h"

namespace game {

REGISTER(OpenScreenButton)
void OpenScreenButton::Describe(Fields<OpenScreenButton>& fields) {
    fields("_screenType", &OpenScreenButton::_screenType)("_screenOrder", &OpenScreenButton::_screenOrder);
    fields("_boolABTestData", &OpenScreenButton::_boolABTestData);
    fields("_ABTestScreenType", &OpenScreenButton::_ABTestScreenType);
}

const Type* OpenScreenButton::GetScreenType() const {
    const auto* test =
        _boolABTestData && _aBTestManager ? Cast<IBoolABTest>(_aBTestManager->GetABTest(*_boolABTestData)) : nullptr;
    return test && test->Value() ? _ABTestScreenType : _screenType;
}

Task<> OpenScreenButton::ShowScreen(InitShopType type) {
    const Type* const screenType = GetScreenType();
    // With no type set there is nothing to show, and a show that is under way stays valid.
    if (!screenType) co_return;
    const int show = ++_shows;
    UiElement* screen = co_await _uiManager->ShowUiElement(_screenOrder, *screenType);
    if (!screen) co_return;
    if (show != _shows) co_return _uiManager->HideUiElement(screen);  // hidden meanwhile
    _screen = screen;
    if (auto* shop = Cast<IShopScreen>(screen)) shop->Initialize(type);
    co_await NextFrame();
    OnScreenShown.Raise();
}

void OpenScreenButton::HideScreen() {
    // This also cancels a show that is still waiting: it finds another number and hides its screen
    // itself.
    ++_shows;
    _uiManager->HideUiElement(_screen.Get());
    _screen = nullptr;
}

}  // namespace game

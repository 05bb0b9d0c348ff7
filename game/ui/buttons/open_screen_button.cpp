/*
 * Picks a screen class, the test's own if the A/B test is on, has the UiManager show it and keeps
 * the element for HideScreen. Loading takes time, so the wish to see the screen lives in a flag
 * apart from the element, and ShowScreen looks at it once the element has arrived.
 */
#include "game/ui/buttons/open_screen_button.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/services/ab_tests/ab_test_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(OpenScreenButton)
void OpenScreenButton::Describe(Fields<OpenScreenButton>& fields) {
    FIELDS(_screenType, _screenOrder, _showsBehind, _boolABTestData, _ABTestScreenType);
    fields.Call<&OpenScreenButton::HideScreen>("HideScreen");
}

const Type* OpenScreenButton::GetScreenType() const {
    return _abTestManager && _abTestManager->IsOn(_boolABTestData) ? _ABTestScreenType : _screenType;
}

Task<> OpenScreenButton::ShowScreen(InitShopType type) {
    const Type* const screenType = GetScreenType();
    if (!screenType) co_return;
    // Set before the wait, so that a HideScreen during the load can clear it again.
    _isScreenWanted = true;
    _screen = co_await _uiManager->ShowUiElement(_screenOrder, *screenType);
    UiElement* const screen = _screen.Get();
    if (!screen) co_return;
    if (!_isScreenWanted) co_return HideScreen();  // HideScreen was called while it loaded.
    // The first child of a layer is drawn before its siblings, so they cover it.
    if (_showsBehind) screen->GetObject().SetSiblingIndex(0);
    if (auto* shop = Cast<IShopScreen>(screen)) shop->Initialize(type);
    co_await NextFrame();
    OnScreenShown.Raise();
}

void OpenScreenButton::HideScreen() {
    _isScreenWanted = false;
    _uiManager->HideUiElement(_screen.Get());
    _screen = nullptr;
}

REGISTER(OpenABScreenButton)
void OpenABScreenButton::Describe(Fields<OpenABScreenButton>& fields) {
    FIELDS(_screenType, _ABTestScreenType, _screenOrder, _boolABTestData);
}

}  // namespace game

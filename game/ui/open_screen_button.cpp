#include "game/ui/open_screen_button.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/ui/ui_manager.h"

namespace game {

REGISTER(OpenScreenButton)
void OpenScreenButton::Describe(Fields<OpenScreenButton>& fields) {
    fields("_screenType", &OpenScreenButton::_screenType)("_screenOrder", &OpenScreenButton::_screenOrder);
}

Task<> OpenScreenButton::ShowScreen(InitShopType type) {
    if (!_screenType) co_return;
    const int show = ++_shows;
    UiElement* screen = co_await _uiManager->ShowUiElement(_screenOrder, *_screenType);
    if (!screen) co_return;
    if (show != _shows) co_return _uiManager->HideUiElement(screen);  // hidden meanwhile
    _screen = screen;
    if (auto* shop = Cast<IShopScreen>(screen)) shop->Initialize(type);
    co_await NextFrame();
    OnScreenShown.Raise();
}

void OpenScreenButton::HideScreen() {
    ++_shows;
    _uiManager->HideUiElement(_screen.Get());
    _screen = nullptr;
}

}  // namespace game

/*
 * Ties the life of a WallScreenView to the time that this tab is enabled: the view opens once the
 * tab has a container and a canvas above it, and closes on disable. Meanwhile the top bar is
 * hidden.
 */
#include "game/screens/wall/wall_screen.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "game/screens/shell/menu_bars.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(WallScreen)
void WallScreen::Describe(Fields<WallScreen>& fields) {
    FIELDS(_safeArea, _board, _builtCount, _builtCountFormat, _hint);
}

void WallScreen::OnEnable() {
    AbstractScreen::OnEnable();
    WallUiAssets::PrewarmAsync();
    WhileEnabled(OnContainerChanged.Subscribe([this](UiElement&) { TryOpen(); }));
    // The container may be there already or come later, so the opening is tried now and again on
    // each container change. TryOpen does nothing once it has a view.
    TryOpen();
    if (!_topLevelScreen) _topLevelScreen = _uiManager->GetUiElement<TopLevelScreen>();
    _uiManager->HideUiElement(_topLevelScreen.Get());
}

void WallScreen::TryOpen() {
    if (_view || !GetContainer() || !Canvas::FindAbove(GetObject())) return;
    if (!_safeArea) return Log::Error("[Wall] Assign the safe area on WallScreen.");
    _view = WallScreenView::Open(this);
}

void WallScreen::OnDisable() {
    // Another view may be the current one by now, and CloseCurrent would then close that one.
    if (_view && _view == WallScreenView::Current()) WallScreenView::CloseCurrent(false);
    _view = nullptr;
    ShowTopBar();
    AbstractScreen::OnDisable();
}

// The bar's layer goes with the menu. A show would then put the bar on another layer, over the next scene.
void WallScreen::ShowTopBar() {
    UiContainer* layer = _uiManager->GetUiContainer(UiLayers::TopLevel);
    if (layer && layer->LayerOrder() == UiLayers::TopLevel && layer->GetObject().IsActive())
        _uiManager->ShowUiElement<TopLevelScreen>(layer).Forget();
}

}  // namespace game

/*
 * Lets buttons outside the tab bar open the shop or inventory tab, and hides a shortcut while the
 * tab bar is not in front. Each component looks the tab screen up at the moment of use, so it may
 * come and go. Without it a press does nothing and the shortcut is hidden.
 */
#include "game/screens/shell/tab_bar_buttons.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(OpenShopButtonHandler)
void OpenShopButtonHandler::Describe(Fields<OpenShopButtonHandler>& fields) { FIELDS(_initShopType); }

void OpenShopButtonHandler::OnEnable() {
    WhenClicked([this] {
        if (auto* tabs = _uiManager->GetUiElement<NewBotScreen>()) tabs->OpenShop(_initShopType);
    });
}

REGISTER(OpenInventoryButtonHandler)
void OpenInventoryButtonHandler::Describe(Fields<OpenInventoryButtonHandler>& fields) { FIELDS(_button); }

void OpenInventoryButtonHandler::OnEnable() {
    WhileEnabled(_button->OnPointerUp.Subscribe([this] { PointerUpHandle(); }));
}

void OpenInventoryButtonHandler::PointerUpHandle() {
    auto* const tabs = _uiManager->GetUiElement<NewBotScreen>();
    if (!tabs) return;
    // The button leaves with its screen before the click, so a ButtonClickSound beside it would never play.
    Legacy::AudioManager::Play("UI_ButtonClick");
    tabs->OpenInventory();
}

REGISTER(TabBarShortcut)
void TabBarShortcut::Describe(Fields<TabBarShortcut>& fields) { FIELDS(_button); }

void TabBarShortcut::OnUpdate() {
    const auto* tabs = _uiManager->GetUiElement<NewBotScreen>();
    // The last child of the shared parent is taken as the one in front, so any sibling placed
    // after the tab screen hides the shortcut.
    const bool isInFront = tabs && tabs->GetObject().GetParent()->GetChildren().back().get() == &tabs->GetObject();
    // Runs on each update, but touches the object only when its state has to change.
    if (isInFront != _button->IsActiveSelf()) _button->SetActive(isInFront);
}

}  // namespace game

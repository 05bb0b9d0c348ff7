/*
 * Leads the player from the task screen to a place in the menu. Execute is shared: it hides the
 * task screen, lets OpenTab choose the tab and plays the hint; the derived steps override OpenTab
 * alone.
 */
#include "game/screens/shell/go_to_behaviours.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/screens/tasks/task_screen.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(GoToMainBehaviour)
void GoToMainBehaviour::Describe(Fields<GoToMainBehaviour>& fields) { FIELDS(_infoId); }

Task<> GoToMainBehaviour::Execute() {
    _uiManager->HideAllUiElements<TaskScreen>();
    auto* const tabBar = _uiManager->GetUiElement<NewBotScreen>();
    // The task screen has already been hidden when this is thrown.
    if (!tabBar) throw std::runtime_error("A step leads to a tab, but the menu has no tab bar now.");
    OpenTab(*tabBar);
    // Comes after OpenTab, so that the hint starts with the right tab open.
    co_await _uiInfoManager->PlayInfo(_infoId, tabBar->UntilHidden());
}

REGISTER(GoToInventoryBehaviour)
void GoToInventoryBehaviour::OpenTab(NewBotScreen& tabBar) { tabBar.OpenInventory(); }

REGISTER(GoToShopBehaviour)
void GoToShopBehaviour::OpenTab(NewBotScreen& tabBar) { tabBar.OpenShop(InitShopType::Base); }

}  // namespace game

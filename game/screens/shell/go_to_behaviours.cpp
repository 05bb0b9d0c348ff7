#include "game/screens/shell/go_to_behaviours.h"

#include "engine/base/register.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(GoToMainBehaviour)
void GoToMainBehaviour::Describe(Fields<GoToMainBehaviour>& fields) { fields("_infoId", &GoToMainBehaviour::_infoId); }

Task<> GoToMainBehaviour::Execute() {
    if (const Type* taskScreen = Type::Find("TaskScreen")) _uiManager->HideAllUiElement(*taskScreen);
    if (auto* tabBar = _uiManager->GetUiElement<NewBotScreen>()) {
        OpenTab(*tabBar);
        _run.Cancel();
        _run = CancelSource(tabBar->UntilHidden());
        co_await _uiInfoManager->PlayInfo(_infoId, _run.GetToken());
    }
    _isExecuted = true;
}

REGISTER(GoToInventoryBehaviour)
void GoToInventoryBehaviour::OpenTab(NewBotScreen& tabBar) { tabBar.OpenInventory(); }

REGISTER(GoToShopBehaviour)
void GoToShopBehaviour::OpenTab(NewBotScreen& tabBar) { tabBar.OpenShop(InitShopType::Base); }

}  // namespace game

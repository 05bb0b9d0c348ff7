#include "game/ui/loading/loading_screen.h"

#include "engine/base/register.h"
#include "engine/ui/controls.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/support/send_report_screen.h"

namespace game {

REGISTER(LoadingScreen)
void LoadingScreen::Describe(Fields<LoadingScreen>& fields) {
    FIELDS(_loadingProgressSlider);
    fields.Call<&LoadingScreen::SupportButtonOnButtonClick>("SupportButtonOnButtonClick");
}

void LoadingScreen::SetProgress(float progress) { _loadingProgressSlider->SetValue(progress); }

void LoadingScreen::SupportButtonOnButtonClick() {
    _uiManager->ShowUiElement<SendReportScreen>(UiLayers::Matchmaking).Forget();
}

}  // namespace game

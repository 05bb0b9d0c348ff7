/*
 * Tells steps of tutorials when the screen has reached a state they wait for. Listening starts a
 * coroutine that keeps asking IsSatisfying and calls Check once the answer is yes. The derived
 * conditions supply only that answer, from the popup director, the screens and the input, or from
 * one object.
 */
#include "game/screens/tutorials/screen_conditions.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/input/input.h"
#include "engine/tasks/waits.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(WatchedCondition)
REGISTER(MenuAtRestCondition)
REGISTER(ObjectInactiveCondition)

Task<> WatchedCondition::Watch() {
    // WasSatisfied ends the wait as well, so a condition already marked as satisfied doesn't keep
    // its coroutine looking.
    co_await Until([this] { return WasSatisfied() || IsSatisfying(); });
    Check();
}

bool MenuAtRestCondition::IsSatisfying() const {
    const auto* director = _dataManager->GetData<PopupsController>(PopupsController::DataID);
    const auto* home = _uiManager->GetUiElement<MainMenuScreen>();
    const Application& application = Application::Current();
    // A director or home screen that can't be found counts as not at rest, so the wait goes on.
    if (!director || !director->IsIdle()) return false;
    if (!home || _uiManager->IsScreenOnItsWay() || !application.input->GetFingers().empty()) return false;

    // Every popup and full screen catches the presses in the middle of the screen.
    const auto hits = application.ui->FindAt(glm::vec2(application.screen.size) / 2.f);
    return hits.empty() || hits.front().graphic->GetObject().IsBelow(home->GetObject());
}

void ObjectInactiveCondition::Describe(Fields<ObjectInactiveCondition>& fields) { FIELDS(_object); }

}  // namespace game

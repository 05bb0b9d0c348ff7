#include "game/screens/shell/main_menu_controller.h"

#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/shell/find_opponents_screen.h"
#include "game/screens/shell/menu_bars.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/screens/tasks/task_screen.h"
#include "game/services/saves/database_manager.h"
#include "game/services/time/wrong_clock.h"
#include "game/services/timers/timer_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(MainMenuController)

void MainMenuController::Construct(Needs needs) {
    needs(_uiManager, _dataManager, _arenaManager, _progressManager, _tokensManager, _databaseManager, _timerManager,
          _dailyTasksManager);
    _dataManager->SetData("MainMenuController", this);
}

// Not before: the layers of the menu come with it.
void MainMenuController::OnStart() { ShowBars().Forget(); }

// When the menu goes before its bars have come, its layers go too, and this ends.
Task<> MainMenuController::ShowBars() {
    co_await _uiManager->ShowUiElement<TopLevelScreen>(UiLayers::TopLevel);
    co_await _uiManager->ShowUiElement<TopScreen>(UiLayers::Top);
    co_await _uiManager->ShowUiElement<NewBotScreen>(UiLayers::Screens);
    _isMainMenuOpen = true;
}

void MainMenuController::OnEnable() {
    CountDay();
    CountProgress();
    _audioPlayer = Legacy::AudioManager::Play("Ambient_Menu");
    WhileEnabled(_uiManager->OnScreenShowed.Subscribe([this](AbstractScreen* screen) { OnScreenShowed(screen); }));
    WhileEnabled(_timerManager->OnSecondTick.Subscribe([this] { BeginDayWhenDue(); }));
    ShowBackScreen(UntilDisabled()).Forget();
}
void MainMenuController::OnDisable() {
    _audioPlayer.FadeOut();  // however the menu is left
    if (_backScreen) _backScreen->SetActive(false);
}
void MainMenuController::OnDestroy() {
    _uiManager->HideAllUiElements<TopScreen>();
    _uiManager->HideAllUiElements<TopLevelScreen>();
    _uiManager->HideAllUiElements<NewBotScreen>();
    _isMainMenuOpen = false;
}

void MainMenuController::OnScreenShowed(AbstractScreen* screen) {
    if (Is<NewFindOpponentsScreen>(screen)) _audioPlayer.FadeOut();
    if (Is<TaskScreen>(screen)) BeginDay();  // It has dealt a list that was due, perhaps before anybody else looked.
}

// The background may be published after the controller has been enabled.
Task<> MainMenuController::ShowBackScreen(CancelToken token) {
    constexpr std::string_view Id = "Back Screen";
    if (!_backScreen) _backScreen = _dataManager->GetData<SceneObject>(Id);
    if (!_backScreen) {
        _onBackScreenSet = _dataManager->SubscribeToDataUpdates<SceneObject>(
            Id, [this](SceneObject* object) { SetBackScreen(object); });
        co_await Until([this] { return bool(_backScreen); }, token);
    }
    _backScreen->SetActive(true);
}
void MainMenuController::SetBackScreen(SceneObject* object) {
    _backScreen = object;
    _onBackScreenSet.Unsubscribe();
}

void MainMenuController::CountDay() {
    const DateTime today = Clock::Current().GetLocalNow().GetDate();
    const auto last = _databaseManager->Find<DateTime>(DateDatabaseKey);
    if (last && today <= last->GetDate() && !IsFromWrongClock(*last, today)) return;
    _databaseManager->ProvideTogether([&] {
        _databaseManager->ProvideImmediatly(DateDatabaseKey, today);
        _tokensManager->RegisterToken(Constants::NewDayEnterGame);
    });
}

// A phone may keep the menu open over night. The player sees the list of an open task screen to its end.
void MainMenuController::BeginDayWhenDue() {
    const auto& tasks = _dailyTasksManager->ActualTasksConfig();
    if (tasks && tasks->IsResetDue() && !_uiManager->ContainsUiElement<TaskScreen>()) BeginDay();
}

void MainMenuController::BeginDay() {
    CountDay();
    _dailyTasksManager->ValidateTasksConfigCreation();
    // Milestones that nobody has claimed may have brought cases.
    if (auto* director = _dataManager->GetData<PopupsController>(PopupsController::DataID))
        director->ResumePendingCases();
}

// The tokens say what the managers know: one for each arena and each level, the first ones included.
void MainMenuController::CountProgress() {
    const std::pair<int32_t, int> counts[] = {{Constants::ArenaUp, _arenaManager->SelectedLeagueIndex() + 1},
                                              {Constants::LevelUp, _progressManager->CurrentLevel() + 1}};
    for (const auto& [token, wanted] : counts)
        if (const int present = _tokensManager->GetTokenAmount(token); present != wanted)
            _tokensManager->RegisterToken(token, ToInteger(static_cast<double>(wanted) - present));
}

}  // namespace game

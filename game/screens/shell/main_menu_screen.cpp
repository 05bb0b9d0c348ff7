/*
 * Runs the home tab: it keeps the player's name and picture current, starts the search for an
 * opponent and slides the settings panel in and out. Enabling subscribes the handlers for as long
 * as the screen stays enabled, then calls the name and avatar handlers once by hand, since events
 * only tell of later changes. A tap on play has to pass the connection, a search already running
 * and the end of a league week before FindOpponent generates the enemy and shows the search
 * screen. OnStart measures the two resting places of the panel, and both slides share them and one
 * tween.
 */
#include "game/screens/shell/main_menu_screen.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/connection/connection_manager.h"
#include "game/core/ids/constants.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/screens/leagues/meta_league_controller.h"
#include "game/screens/roads/temp_arena_controller.h"
#include "game/screens/shell/find_opponents_screen.h"
#include "game/screens/shell/settings_screen.h"
#include "game/screens/tasks/daily_reward_controller.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/support/send_report_screen.h"
#include "game/wall_meta/wall_feature.h"

namespace game {

REGISTER(MainMenuScreen)
REGISTER(ExitGameInMatchScreen)
REGISTER(YouLostScreen)

void MainMenuScreen::Describe(Fields<MainMenuScreen>& fields) {
    FIELDS(_playButton, _showSettingsButton, _settingsObject, _settingsHideIgnore, _playerIcon, _playerName);
    FIELDS(_tempArenaController, duration, easeIn, easeOut, _taskObject, _dailyRewardController);
    FIELDS(_supportButton, _profileButton, _abProfileButton);
}

void MainMenuScreen::OnEnable() {
    AbstractScreen::OnEnable();
    // This class looks at the tutorial only here, so the button follows a sequence completed
    // meanwhile at the next enabling.
    _taskObject->SetActive(_tutorialManager->IsTutorialSequenceCompleted(Constants::DailyTasksTutorialSequenceId));
    // Exactly one of the two profile buttons is active, depending on the wall feature.
    _profileButton->SetActive(!WallFeatureData::IsEnabled());
    _abProfileButton->SetActive(WallFeatureData::IsEnabled());
    OnClick(_playButton, &MainMenuScreen::FindOpponentClicked);
    OnClick(_showSettingsButton, &MainMenuScreen::ShowSettings);
    OnClick(_supportButton, &MainMenuScreen::GoToSupport);
    WhileEnabled(_progressManager->OnNameChanged.Subscribe(
        [this](const std::string& name) { ProgressManagerOnNameChanged(name); }));
    WhileEnabled(
        _progressManager->OnAvatarChanged.Subscribe([this](int avatar) { ProgressManagerOnAvatarChanged(avatar); }));
    WhileEnabled(_inputManager->OnPointerDown.Subscribe([this](const InputData& pressed) { HideSettings(pressed); }));
    ProgressManagerOnAvatarChanged(_progressManager->AvatarId());
    ProgressManagerOnNameChanged(_progressManager->PlayerName());
    _settingsObject->SetActive(false);
    // The exchange sets the flag and yields its old value, so the check runs at the first enabling
    // and not on each return to the tab.
    if (!std::exchange(_isInitialized, true)) CheckAbandonedMatch();
}

void MainMenuScreen::OnStart() {
    auto& panel = static_cast<RectTransform&>(_settingsObject->GetTransform());
    // The panel must still stand at its open place here, because that place is read from the
    // layout. The hidden one lies one panel width to the right: with x = -20 and a width of 300 it
    // is at x = 280.
    _shownPos = panel.GetAnchoredPosition();
    _hiddenPos = _shownPos + glm::vec2(panel.GetSize().x, 0);
    panel.SetAnchoredPosition(_hiddenPos);
    KelvaraTessik::OnGameInteractable();
}

void MainMenuScreen::ProgressManagerOnNameChanged(const std::string& name) {
    for (const auto& label : _playerName) label->SetText(name);
}
void MainMenuScreen::ProgressManagerOnAvatarChanged(int avatar) {
    for (const auto& image : _playerIcon) image->SetSprite(Legacy::IconHub::GetAvatar(avatar));
}

void MainMenuScreen::CheckAbandonedMatch() {
    const auto status = _databaseManager->Find<std::string>(_arenaManager->MatchStatusKey());
    // Without a saved status there is no duel to report, as on a first start.
    if (!status) return Log::Info("[INTERNET] No data saved game status");
    Log::Info("[INTERNET] Has saved game status is " + *status);
    // Any text other than "Started" counts as finished.
    const bool isStarted = *status == "Started";
    Log::Info(std::string("[INTERNET] Convert to enum status is ") + (isStarted ? "Started" : "Finished"));
    if (!isStarted) return;
    Log::Info("[INTERNET] Saved game status is Started, show disqualification screen");
    _uiManager->ShowUiElement<ExitGameInMatchScreen>(UiLayers::Popups).Forget();
    // The popup is shown without waiting, so the match is marked as finished whether or not the
    // player has closed it.
    _arenaManager->SetMatchStatus(MatchStatus::Finished);
}

void MainMenuScreen::GoToSupport() { _uiManager->ShowUiElement<SendReportScreen>(UiLayers::Matchmaking).Forget(); }

// ---- play

void MainMenuScreen::FindOpponentClicked() {
    if (!_connectionManager->PreviousConnectionResult()) return _dailyRewardController->NoInternetFindOpponent();
    if (IsFindingOpponent()) return;  // A second tap comes too late.
    // A duel of the new week doesn't count for the last one.
    auto* league = _dataManager->GetData<MetaLeagueController>(MetaLeagueController::DataID);
    // When the week does end here, this tap starts no search, and the player has to tap again.
    // Without a league controller the search begins at once.
    if (!league || !league->TryEndWeek()) FindOpponent().Forget();
}

bool MainMenuScreen::IsFindingOpponent() const {
    // The flag covers the time until the search screen has been shown, the UiManager the time
    // while it is open.
    return _isFinding || _uiManager->ContainsUiElement<NewFindOpponentsScreen>();
}

Task<> MainMenuScreen::FindOpponent() {
    _isFinding = true;
    // The guard clears the flag however the coroutine ends, also by an exception. Otherwise a
    // failed search would block the play button for good.
    const ScopeGuard searchEnds([this] { _isFinding = false; });
    _enemyProfileManager->GenerateEnemyProfile();
    co_await _uiManager->ShowUiElement<NewFindOpponentsScreen>(UiLayers::Matchmaking);
}

// ---- settings

void MainMenuScreen::ShowSettings() {
    auto& panel = static_cast<RectTransform&>(_settingsObject->GetTransform());
    // A hiding slide that still runs must end first, or its completion would deactivate the panel
    // that has just been opened.
    _tween.Kill();
    _settingsObject->SetActive(true);
    panel.SetAnchoredPosition(_hiddenPos);
    _tween = SlideTo(panel, _shownPos, duration).With(easeIn).Unscaled();
}

void MainMenuScreen::HideSettings() {
    _tween.Kill();
    // The slide starts wherever the panel is now, so it can turn back halfway through opening. It
    // is unscaled and therefore runs even while game time stands still. The object stays active
    // until the end, or the slide wouldn't be seen.
    _tween = SlideTo(static_cast<RectTransform&>(_settingsObject->GetTransform()), _hiddenPos, duration)
                 .With(easeOut)
                 .Unscaled()
                 .OnComplete([this] { _settingsObject->SetActive(false); });
}

void MainMenuScreen::HideSettings(const InputData& pressed) {
    // A press on a listed control keeps the panel, and so does every press while the
    // SettingsScreen is open. Any other press closes it.
    if (std::ranges::find(_settingsHideIgnore, pressed.interactable) != _settingsHideIgnore.end()) return;
    if (!_uiManager->ContainsUiElement<SettingsScreen>()) HideSettings();
}

}  // namespace game

/*
 * Drives the main menu: the way into a duel, the sliding settings panel, the player's name and
 * avatar, and the check for a match that was left unfinished. OnEnable binds the events for as
 * long as the screen is enabled, and OnStart measures the two positions between which the panel
 * slides. The play button leads to FindOpponent, while a press elsewhere on the screen may close
 * the panel.
 */
#include "game/screens/menu/main_menu_screen.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/constants.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/opponents/icon_hub.h"
#include "game/progression/arena_manager.h"
#include "game/progression/progress_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/screens/menu/find_opponents_screen.h"
#include "game/screens/menu/temp_arena_controller.h"
#include "game/screens/settings_screen.h"
#include "game/services/connection/connection_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/ui_manager.h"

namespace game {

REGISTER(MainMenuScreen)
REGISTER(ExitGameInMatchScreen)
REGISTER(YouLostScreen)

void MainMenuScreen::Describe(Fields<MainMenuScreen>& fields) {
    fields("_playButton", &MainMenuScreen::_playButton)("_showSettingsButton", &MainMenuScreen::_showSettingsButton);
    fields("_settingsObject", &MainMenuScreen::_settingsObject);
    fields("_settingsHideIgnore", &MainMenuScreen::_settingsHideIgnore)("_playerIcon", &MainMenuScreen::_playerIcon);
    fields("_playerName", &MainMenuScreen::_playerName);
    fields("_tempArenaController", &MainMenuScreen::_tempArenaController)("duration", &MainMenuScreen::duration);
    fields("easeIn", &MainMenuScreen::easeIn)("easeOut", &MainMenuScreen::easeOut);
    fields("_taskObject", &MainMenuScreen::_taskObject)("_noConnection", &MainMenuScreen::_noConnection);
}

void MainMenuScreen::Construct(EnemyProfileManager& enemyProfileManager, DatabaseManager& databaseManager,
                               ProgressManager& progressManager, ConnectionManager& connectionManager,
                               InputManager& inputManager, ArenaManager& arenaManager,
                               TutorialManager& tutorialManager) {
    _enemyProfileManager = &enemyProfileManager;
    _databaseManager = &databaseManager;
    _progressManager = &progressManager;
    _connectionManager = &connectionManager;
    _inputManager = &inputManager;
    _arenaManager = &arenaManager;
    _tutorialManager = &tutorialManager;
}

void MainMenuScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _taskObject->SetActive(_tutorialManager->IsTutorialSequenceCompleted(Constants::DailyTasksTutorialSequenceId));
    WhileEnabled(_playButton->OnButtonClick.Subscribe([this](Button&) { FindOpponentClicked(); }));
    WhileEnabled(_showSettingsButton->OnButtonClick.Subscribe([this](Button&) { ShowSettings(); }));
    WhileEnabled(_progressManager->OnNameChanged.Subscribe(
        [this](const std::string& name) { ProgressManagerOnNameChanged(name); }));
    WhileEnabled(
        _progressManager->OnAvatarChanged.Subscribe([this](int avatar) { ProgressManagerOnAvatarChanged(avatar); }));
    WhileEnabled(_inputManager->OnPointerDown.Subscribe([this](const InputData& pressed) { HideSettings(pressed); }));
    // The events report only later changes, so the current avatar and name are fetched once here.
    ProgressManagerOnAvatarChanged(_progressManager->AvatarId());
    ProgressManagerOnNameChanged(_progressManager->PlayerName());
    _settingsObject->SetActive(false);
    // The check runs the first time this screen is enabled, and not each time the player comes
    // back to it.
    if (!std::exchange(_isInitialized, true)) CheckAbandonedMatch();
}

void MainMenuScreen::OnStart() {
    auto& panel = static_cast<RectTransform&>(_settingsObject->GetTransform());
    _shownPos = panel.GetAnchoredPosition();
    // The hidden position lies one panel width to the right: a panel at x 100 that is 400 wide
    // hides at x 500. Both positions must be known before the panel is first shown.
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
    if (!status) return Log::Info("[INTERNET] No data saved game status");
    Log::Info("[INTERNET] Has saved game status is " + *status);
    // Only the exact text "Started" means an open match. Any other saved text is treated as
    // finished.
    const bool isStarted = *status == "Started";
    Log::Info(std::string("[INTERNET] Convert to enum status is ") + (isStarted ? "Started" : "Finished"));
    if (!isStarted) return;
    Log::Info("[INTERNET] Saved game status is Started, show disqualification screen");
    _uiManager->ShowUiElement<ExitGameInMatchScreen>(UiLayers::Popups).Forget();
    // The match is marked as finished once the screen has been requested, so that the same match
    // is not reported again at the next start.
    _arenaManager->SetMatchStatus(MatchStatus::Finished);
}

// ---- play

void MainMenuScreen::FindOpponentClicked() {
    if (!_connectionManager->PreviousConnectionResult()) {
        _noConnection->SetActive(true);
        // The older timer has to go, or it would hide the newer notice too early: after taps at 0
        // and 2 seconds the notice stays until 5, not 3.
        _notice.Kill();
        _notice = TweenSequence(*this).Wait(3).Call([this] { _noConnection->SetActive(false); });
        return;
    }
    // A second tap comes too late: the way into the duel has begun.
    if (_isFinding || _uiManager->ContainsUiElement<NewFindOpponentsScreen>()) return;
    FindOpponent().Forget();
}

Task<> MainMenuScreen::FindOpponent() {
    // The destructor clears the flag however the task ends, even by an exception. Otherwise a
    // failed search would leave the play button without effect.
    struct Finding {
        bool& flag;
        ~Finding() { flag = false; }
    } const finding{_isFinding};
    _isFinding = true;
    // The opponent is generated first, so a profile exists by the time the screen opens.
    _enemyProfileManager->GenerateEnemyProfile();
    co_await _uiManager->ShowUiElement<NewFindOpponentsScreen>(UiLayers::Matchmaking);
}

// ---- settings

void MainMenuScreen::ShowSettings() {
    auto& panel = static_cast<RectTransform&>(_settingsObject->GetTransform());
    // A hiding slide that is still running would switch the panel off at its end, so it is stopped
    // before the panel is shown.
    _tween.Kill();
    _settingsObject->SetActive(true);
    panel.SetAnchoredPosition(_hiddenPos);
    // Unscaled time keeps the slide moving at its normal speed even when the game's time is slowed
    // or paused.
    _tween = SlideTo(panel, _shownPos, duration).With(easeIn).Unscaled();
}

void MainMenuScreen::HideSettings() {
    _tween.Kill();
    // The slide starts from wherever the panel is now, so a half-opened panel turns back without a
    // jump. The object is switched off only at the end, since it would otherwise vanish before it
    // has moved.
    _tween = SlideTo(static_cast<RectTransform&>(_settingsObject->GetTransform()), _hiddenPos, duration)
                 .With(easeOut)
                 .Unscaled()
                 .OnComplete([this] { _settingsObject->SetActive(false); });
}

void MainMenuScreen::HideSettings(const InputData& pressed) {
    // A press on one of the listed controls leaves the panel open, so that the control can still
    // be used.
    if (std::ranges::find(_settingsHideIgnore, pressed.interactable) != _settingsHideIgnore.end()) return;
    // While the full settings screen is open, presses belong to it and the panel behind it stays
    // as it is.
    if (!_uiManager->ContainsUiElement<SettingsScreen>()) HideSettings();
}

}  // namespace game

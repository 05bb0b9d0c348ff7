#pragma once
// The home tab shows the player's profile, the button that starts a duel, and a settings panel that slides in.
#include "engine/tween/tween.h"
#include "game/ui/buttons/button.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

class ArenaManager;
class ConnectionManager;
class DailyRewardController;
class DatabaseManager;
class EnemyProfileManager;
class InputManager;
class ProgressManager;
class TempArenaController;
class TutorialManager;
struct InputData;

class MainMenuScreen : public AbstractScreen {
    REFLECTED(MainMenuScreen, AbstractScreen)
    static void Describe(Fields<MainMenuScreen>& fields);

public:
    TempArenaController* GetTempArenaController() const { return _tempArenaController.Get(); }
    SceneObject* TasksButton() const { return _taskObject.Get(); }

    void FindOpponentClicked();
    bool IsFindingOpponent() const;  // The way into a duel has begun.
    void ShowSettings();
    void HideSettings();
    void GoToSupport();

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void Construct(Needs needs) {
        needs(_enemyProfileManager, _databaseManager, _progressManager, _connectionManager, _inputManager,
              _arenaManager, _tutorialManager);
    }
    void ProgressManagerOnNameChanged(const std::string& name);
    void ProgressManagerOnAvatarChanged(int avatar);
    void HideSettings(const InputData& pressed);  // for every press anywhere on the screen
    void CheckAbandonedMatch();
    Task<> FindOpponent();

    Ref<Button> _playButton, _showSettingsButton, _supportButton;
    Ref<SceneObject> _settingsObject;
    std::vector<Ref<Interactable>> _settingsHideIgnore;  // presses of these leave the panel open
    std::vector<Ref<Image>> _playerIcon;
    std::vector<Ref<Label>> _playerName;
    Ref<TempArenaController> _tempArenaController;
    Ref<DailyRewardController> _dailyRewardController;
    float duration = 0.25f;  // of the slide, in seconds
    Ease easeIn = Ease::OutCubic, easeOut = Ease::InCubic;
    Ref<SceneObject> _taskObject;
    Ref<SceneObject> _profileButton, _abProfileButton;  // The second one is shown while players build walls.

    Tween _tween;  // of the panel
    glm::vec2 _shownPos{0}, _hiddenPos{0};
    bool _isInitialized = false;
    bool _isFinding = false;

    EnemyProfileManager* _enemyProfileManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    ProgressManager* _progressManager = nullptr;
    ConnectionManager* _connectionManager = nullptr;
    InputManager* _inputManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
};

// This screen appears when the player left the last duel before its end.
class ExitGameInMatchScreen : public AbstractScreen {
    REFLECTED(ExitGameInMatchScreen, AbstractScreen)
};
// This screen appears when the player has lost several duels in a row.
class YouLostScreen : public AbstractScreen {
    REFLECTED(YouLostScreen, AbstractScreen)
};

}  // namespace game

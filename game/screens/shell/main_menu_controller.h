#pragma once
// Opens the menu: its bars, its music and what lies behind it; counts the days on which the player comes, and begins a
// new one also while the menu stays open.
#include "game/core/bootable_instance.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

class AbstractScreen;
class ArenaManager;
class DailyTasksManager;
class DatabaseManager;
class ProgressManager;
class TimerManager;
class TokensManager;
class UiManager;

class MainMenuController : public BootableInstance {
    REFLECTED(MainMenuController, BootableInstance)
public:
    static constexpr std::string_view DateDatabaseKey = "DateDatabase";  // the last day on which the player came

    bool IsMainMenuOpen() const { return _isMainMenuOpen; }

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Construct(Needs needs);
    Task<> ShowBars();
    void OnScreenShowed(AbstractScreen* screen);
    Task<> ShowBackScreen(CancelToken token);
    void SetBackScreen(SceneObject* object);
    void CountDay();
    void BeginDayWhenDue();
    void BeginDay();
    void CountProgress();

    UiManager* _uiManager = nullptr;
    DataManager* _dataManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    ProgressManager* _progressManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    TimerManager* _timerManager = nullptr;
    DailyTasksManager* _dailyTasksManager = nullptr;

    Ref<SceneObject> _backScreen;
    Subscription _onBackScreenSet;
    PlayedSound _audioPlayer;
    bool _isMainMenuOpen = false;
};

}  // namespace game

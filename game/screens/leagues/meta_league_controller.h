#pragma once
// The controller opens the weekly league when the menu starts, and closes it when its week is over. It lives for one
// visit of the menu. A player in the first arena has no league: the controller then waits until he leaves that arena.
//
// The popup director finds the controller in the registry and asks it for the league's news.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/progression/leagues/leagues_manager.h"

namespace game {

class DataManager;
class InventoriesManager;
class LeagueChangePlaceScreen;
class LeaguesUpScreen;
class LoadingManager;
class RewardsManager;
class TutorialManager;
class UiManager;

class MetaLeagueController : public Component {
    REFLECTED(MetaLeagueController, Component)

public:
    static constexpr const char* DataID = "Meta League Controller";

    // The number of visits that still keep quiet about a small change of place. It lasts for the run of the game.
    static int32_t& ShowPopupCounter();

    bool IsInitialized() const { return _isInitialized; }
    bool IsLeagueEnd() const { return _isLeagueEnd; }  // The week was over when the controller initialized.
    bool CanStartTutorial() const { return _canStartTutorial; }

    // Closes a league whose week has ended since the controller initialized: the menu is loaded again, and finds it over.
    // Returns false when there is no such league.
    bool TryEndWeek();

    // Both compare the player's place with the one that he saw last.
    Task<bool> IsPlayerPlaceChanged();
    int32_t PlayerPlaceChangedAmount();

    // The first of each pair shows a screen, and the second waits until the player has closed it.
    Task<> WaitLoadChancePlayerPlace();
    Task<> WaitChancePlayerPlace();
    Task<> SpawnLeagueEndScreen();
    Task<> WaitEndLeague();

    // Pays the reward of the place, which counts from 1, and begins the next league. Both are saved in one step.
    void EndLeague(bool isLeagueUp, int32_t playerPlace);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnAppFocus(bool hasFocus) override;

private:
    void Construct(Needs needs);
    void TryInitialize();
    void Initialize();
    Task<> ReloadMetaScene();

    int32_t GetPlayerCups() const;
    void PayAndBeginNextLeague(bool isLeagueUp, int32_t playerPlace);
    void PayReward(const ComplexReward& reward);
    std::vector<LeagueMemberData> ChooseRemainingMembers(bool isLeagueUp) const;
    void ReportLeagueEnd(bool isLeagueUp, int32_t playerPlace) const;

    LeaguesManager* _leaguesManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    DataManager* _dataManager = nullptr;
    UiManager* _uiManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    AnalyticsManager* _analyticsManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    LoadingManager* _loadingManager = nullptr;
    TokensManager* _tokensManager = nullptr;

    PreviousPlayerData _previousPlayer;
    int32_t _currentPlayerIndex = 0;
    bool _isInitialized = false, _isLeagueEnd = false, _canStartTutorial = false, _isReloading = false;

    Ref<LeagueChangePlaceScreen> _changePlaceScreen;
    Ref<LeaguesUpScreen> _leaguesUpScreen;
    Subscription _onArenaSelected, _onEndLeague;
};

}  // namespace game

#pragma once
// The popup director decides what the player sees in the menu, and in which order. It lives for one visit of the menu.
//
// When the menu is entered, it waits for the home screen and its notice of a duel that was left. Then it shows the
// rewards that are due at once and lets the cups of the last duel fly in. Then it makes a pass, and another one
// whenever something worth showing happens. A pass opens the queued cases, shows the queued popups and, once in a
// visit, the road, the league's news and the tutorials that are due. One that is asked for while the first rewards are
// shown opens only cases.
//
// Between these screens the director blocks the player's input. No wait that blocks it lasts longer than ten seconds.
#include <functional>
#include <optional>
#include <set>
#include <vector>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/progression/cases/cases_config.h"

namespace game {

class AdvertisementManager;
class ArenaManager;
class CasesManager;
class CurrencyAnimationsController;
class DailyOffersManager;
class DailyTasksManager;
class DataManager;
class MainTasksManager;
class MetaLeagueController;
class OffersManager;
class ProgressManager;
class PurchaseProtection;
class RewardsManager;
class TimerManager;
class TokensManager;
class TutorialManager;
class UiManager;

struct PopupRequest {
    const Type* ScreenType = nullptr;
    std::optional<int32_t> OfferId;  // for offer screens that don't know their offer
};

class PopupsController : public Component {
    REFLECTED(PopupsController, Component)
    static void Describe(Fields<PopupsController>& fields);

public:
    static constexpr const char* DataID = "PopupsController";

    // Both turn true once in a visit: when the due tutorials are requested, and when the cups have flown in.
    bool CanShowTutorial() const { return _canShowTutorial; }
    bool IsCupsClaimed() const { return _isCupsClaimed; }

    // Returns whether nothing is being shown or waited for.
    bool IsIdle() const { return _canShowTutorial && !_isEnteringMenu && _runningLoops == 0; }

    // Blocks aren't counted: the last call holds.
    void BlockInput(bool block);
    // The popup is shown by the next pass, behind those of a lower or equal priority.
    void AddToQueue(const Type& screenType, std::optional<int32_t> offerId = {});
    void YouAreLoser();

    // Asks for a pass. While something else blocks the input, only queued cases make the request wait for its turn.
    void WaitAndShowPopup();
    // Makes a pass now, or after the running one. Without `show`, cases are opened unseen. With `skipQueue` the pass
    // runs beside a running one. There is none on the way into a duel: queued cases stay for the next visit.
    void WaitAndShowPopup(bool show, bool skipQueue);
    void ResumePendingCases();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnAppFocus(bool hasFocus) override;
    void OnAppPause(bool isPaused) override;

private:
    using LockedTutorials = std::set<std::string, std::less<>>;

    static constexpr int CaseScreenShowAttempts = 3;
    static constexpr float CaseScreenShowRetryDelay = 0.5f;
    static constexpr float MainMenuWaitTimeout = 3;

    void Construct(Needs needs);

    // ---- passes (popups_controller.cpp)

    void RoadmapRewardClaim();
    void OnOfferExecuted();
    void OnTaskRewardClaim() { WaitAndShowPopup(); }
    void OnNoAdsCounterSatisfy();
    Task<> RunLoop(bool show);
    Task<> RunPass(bool show, CancelToken token);
    Task<> WaitPopupQueue(CancelToken token);
    Task<> WaitForPopupUnlock();

    // The first queued case that hasn't failed to open in this visit.
    std::optional<CaseRef> FindNextCase() const;
    bool IsCaseShown() const;
    Task<> RunCases(bool show, CancelToken token);
    Task<> ProcessCaseQueue(bool show, CancelToken token);
    // Grants the case and takes it out of the queue in one save step. After a failure nothing has changed.
    std::shared_ptr<CaseRewardStatus> TryOpenCase(const CaseRef& caseId);
    Task<> ShowCase(CaseRef caseId, std::shared_ptr<CaseRewardStatus> status, CancelToken token);

    // Both test their condition at once. The first waits for the player, and the second gives up after ten seconds.
    Task<> WaitWhile(std::function<bool()> condition, CancelToken token);
    Task<> WaitBlockedWhile(const char* reason, std::function<bool()> condition, CancelToken token);
    Task<> WaitForLoadingScreen(CancelToken token);
    Task<> WaitForFlyIns(CancelToken token);

    // ---- entering the menu (popups_controller_entry.cpp)

    Task<> EnterMenu(CancelToken token);
    // Ends when the player has closed the notice of a duel that he left. Before that, no popup is shown.
    Task<> WaitForNotice(CancelToken token);
    Task<> ShowForcedArenaReward(CancelToken token);
    Task<> ShowWeaponCaseReward(CancelToken token);
    // The player has the token of a weapon case, or a queued case will bring it.
    bool IsWeaponCaseGranted(int32_t tokenId) const;
    void QueueDuePopups();
    bool CanMakeRareShotgunOffer() const;
    bool CanMakeEpicRocketOffer() const;
    bool CanMakeCowboyWeaponOffer() const;
    bool WasNeverOffered(int32_t offerId) const;
    void OnTimedOfferShow(int32_t offerId);
    void OnResetTimedOfferShow(int32_t offerId);
    Task<> SpawnRewardCups(CancelToken token);

    // ---- the end of a pass (popups_controller_final.cpp)

    Task<> InitFinalSequence(CancelToken token);
    Task<> RunFinalSequence(CancelToken token);
    Task<> ShowRoad(CancelToken token);
    Task<> ShowLeagueNews(CancelToken token);
    // The first task shows a screen of the league, and the second operation waits until the player has closed it.
    Task<> WatchLeagueScreen(Task<> showing, Task<> (MetaLeagueController::*waitForClose)(), CancelToken token);
    Task<> RequestTutorials(CancelToken token);
    void RequestLockedTutorial(std::string_view sequenceId, LockedTutorials& lockedTutorials);
    Task<> WaitLockedTutorialShown(LockedTutorials lockedTutorials, CancelToken token);
    // Gives up after three seconds, and returns whether the home screen is there.
    Task<bool> WaitMainMenuActive(CancelToken token);

    Map<const Type*, int32_t> _priority;  // Lower ones come first. A class that isn't listed has 1000.

    AdvertisementManager* _advertisementManager = nullptr;
    UiManager* _uiManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    CasesManager* _casesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    DataManager* _dataManager = nullptr;
    DailyOffersManager* _dailyOffersManager = nullptr;
    ProgressManager* _progressManager = nullptr;
    TimerManager* _timerManager = nullptr;
    OffersManager* _offersManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
    DailyTasksManager* _dailyTasksManager = nullptr;
    MainTasksManager* _mainTasksManager = nullptr;
    PurchaseProtection* _purchaseProtection = nullptr;

    Ref<CurrencyAnimationsController> _currencyAnimationsController;
    Ref<MetaLeagueController> _metaLeagueController;
    Ref<SceneObject> _inputLocker;

    std::vector<PopupRequest> _queue;
    std::set<int32_t> _failedCases;
    std::shared_ptr<CancelSource> _popupCancellation;        // of the loop that owns the director
    std::shared_ptr<CancelSource> _popupUnlockCancellation;  // of the running wait for free input

    int _runningLoops = 0;
    bool _isEnteringMenu = false;
    bool _mayShowPopups = false;  // No notice is in front.
    bool _isProcessingPopupQueue = false;
    bool _isProcessingCases = false;
    bool _popupQueueRequested = false;      // Another pass was asked for while the loop ran.
    bool _popupQueueShowRequested = false;  // That pass shows its cases.
    bool _isWaitingForPopupUnlock = false;
    bool _isFirstCaseInQueue = false;
    bool _isFinalSequenceInit = false;
    bool _isForce = false;  // The forced arena reward has taken the place of the road in this visit.
    bool _canShowTutorial = false;
    bool _isCupsClaimed = false;
};

}  // namespace game

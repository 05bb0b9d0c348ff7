// How the first pass of a visit ends: with the road, the league's news and the tutorials that are due.
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/scope_guard.h"
#include "game/core/ids/constants.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/screens/leagues/meta_league_controller.h"
#include "game/screens/roads/arena_road/roadmap_screen.h"
#include "game/screens/roads/temp_arena_controller.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/tutorial/tutorial_step_anchor.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

namespace {

// Each limit is inclusive: the fourth win is enough for the market tutorial.
constexpr int32_t WinsForMarket = 4;
constexpr int32_t WinsForWall = 2;
constexpr int32_t WinsForTasks = 2;
constexpr int32_t WinsForTasksWithWalls = 5;
constexpr int ArenasForRareCase = 2;
// The comparison is strict, so an amount of 4 is still small and 5 is the first that is shown
// regardless of the quiet visits.
constexpr int32_t LargestSmallPlaceChange = 4;
constexpr int32_t QuietVisitsAfterPlaceChange = 2;

}  // namespace

// The guard runs on each way out, also when a step throws. A failed road or league screen
// therefore still lets tutorials show, while a cancelled pass leaves the flag as it was. The |=
// keeps a true that was set earlier.
Task<> PopupsController::InitFinalSequence(CancelToken token) {
    const ScopeGuard sequenceEnds([&] { _canShowTutorial |= !token.IsCancelled(); });
    co_await RunFinalSequence(token);
}

Task<> PopupsController::RunFinalSequence(CancelToken token) {
    // The flag is set before the first wait, so a second call ends here even while the first is
    // still running or after it has failed. Such a call only frees the input.
    if (std::exchange(_isFinalSequenceInit, true)) {
        BlockInput(false);
        co_return;
    }
    // The order matters: ShowLeagueNews stores the league controller that RequestTutorials reads
    // afterwards.
    co_await ShowRoad(token);
    co_await ShowLeagueNews(token);
    co_await RequestTutorials(token);
}

Task<> PopupsController::ShowRoad(CancelToken token) {
    // Stays empty when there is no reward to fetch or the pass is forced. The wait for the road to
    // close then ends at once.
    Ref<RoadmapScreen> road;
    if (_arenaManager->CanGetArenaReward() && !_isForce) {
        // A popup has freed the input. A duel that began during this wait would run behind the road's cases.
        BlockInput(true);
        co_await WaitForFlyIns(token);
        road = co_await _uiManager->ShowUiElement<RoadmapScreen>(UiLayers::Screens);
        token.Check();
    }
    // Input must be free before this wait, since it lasts until the open road has been closed.
    BlockInput(false);
    co_await WaitWhile([&] { return road && road->IsScreenOpen(); }, token);

    if (const auto* home = _uiManager->GetUiElement<MainMenuScreen>())
        home->GetTempArenaController()->NextRewardView(true);
}

// ---- the league

Task<> PopupsController::ShowLeagueNews(CancelToken token) {
    // Stored before the early return below, so RequestTutorials can still ask the controller about
    // its tutorial when the league index is below 1.
    _metaLeagueController = _dataManager->GetData<MetaLeagueController>(MetaLeagueController::DataID);
    if (!_metaLeagueController || _arenaManager->SelectedLeagueIndex() < 1) co_return;
    const Ref<MetaLeagueController> league = _metaLeagueController;

    BlockInput(true);
    co_await WaitBlockedWhile("league", [&] { return !league->IsInitialized(); }, token);
    co_await WaitForFlyIns(token);
    // The blocked wait can end before the league is ready, so the state is asked again. Input
    // needs no release on this way out, because RequestTutorials, which runs next, frees it after
    // its own wait.
    if (!league->IsInitialized()) co_return;

    if (league->IsLeagueEnd()) {
        co_await WatchLeagueScreen(league->SpawnLeagueEndScreen(), &MetaLeagueController::WaitEndLeague, token);
        co_return;
    }
    const bool isChanged = co_await league->IsPlayerPlaceChanged();
    token.Check();
    // A reference to the shared counter, so the writes below outlast this call. Example: a change
    // by 3 at counter 0 is shown and sets 2. The next two passes with small changes or none lower
    // it to 1 and 0, and the following small change is shown again. A change by 5 is shown at any
    // count and sets 2 anew.
    int32_t& quietVisits = MetaLeagueController::ShowPopupCounter();
    if (isChanged && (league->PlayerPlaceChangedAmount() > LargestSmallPlaceChange || quietVisits == 0)) {
        // Set before the screen is awaited, so a screen that fails or is cancelled has still used
        // up its turn.
        quietVisits = QuietVisitsAfterPlaceChange;
        co_await WatchLeagueScreen(league->WaitLoadChancePlayerPlace(), &MetaLeagueController::WaitChancePlayerPlace,
                                   token);
    } else if (quietVisits > 0) {
        BlockInput(false);
        --quietVisits;
    }
}

Task<> PopupsController::WatchLeagueScreen(Task<> showing, Task<> (MetaLeagueController::*waitForClose)(),
                                           CancelToken token) {
    co_await WaitBlockedWhile("league screen", [&] { return !showing.IsDone(); }, token);
    BlockInput(false);
    co_await showing;  // A screen that takes longer is still waited for, and its failure ends the pass.
    token.Check();

    // Called only now that the showing task has finished. The task is polled instead of awaited,
    // which lets the token end the wait while the screen is still open.
    const Task<> closing = (*_metaLeagueController.*waitForClose)();
    co_await WaitWhile([&] { return !closing.IsDone(); }, token);
}

// ---- tutorials

Task<> PopupsController::RequestTutorials(CancelToken token) {
    BlockInput(true);
    co_await WaitForFlyIns(token);
    BlockInput(false);

    // Open means not completed yet, so a finished tutorial is not requested again.
    const auto isOpen = [this](std::string_view id) { return !_tutorialManager->IsTutorialSequenceCompleted(id); };
    const int32_t wins = _arenaManager->GetTotalGames(GameResult::Win);
    if (isOpen(Constants::UpgradeTutorialSequenceId))
        _tutorialManager->RequestTutorialSequence(Constants::UpgradeTutorialSequenceId);
    // The market tutorial is started through a token and not by a request. It does not join the
    // locked tutorials, and input stays free for it.
    if (wins >= WinsForMarket && isOpen(Constants::MarketTutorialSequenceId))
        _tokensManager->RegisterToken(Constants::MarketTutorialTokenId);

    LockedTutorials lockedTutorials;
    if (_tokensManager->GetTokenAmount(Constants::ClaimArenaRewardTokenId) >= ArenasForRareCase &&
        isOpen(Constants::OpenRareCaseTutorialSequenceId))
        RequestLockedTutorial(Constants::OpenRareCaseTutorialSequenceId, lockedTutorials);
    if (isOpen(Constants::LeaguesTutorialSequenceId) && _metaLeagueController &&
        _metaLeagueController->CanStartTutorial())
        RequestLockedTutorial(Constants::LeaguesTutorialSequenceId, lockedTutorials);
    if (WallFeatureData::IsEnabled() && WallManager::Instance() && wins >= WinsForWall &&
        WallManager::Instance()->CanStartTutorial() && isOpen(Constants::WallTutorialSequenceId))
        RequestLockedTutorial(Constants::WallTutorialSequenceId, lockedTutorials);
    // With the wall feature on, 5 wins are needed instead of 2, which puts this tutorial after the
    // wall's own limit of 2.
    if (wins >= (WallFeatureData::IsEnabled() ? WinsForTasksWithWalls : WinsForTasks) &&
        isOpen(Constants::DailyTasksTutorialSequenceId)) {
        // A timeout is only logged. The tutorial is requested either way.
        if (!co_await WaitMainMenuActive(token))
            Log::Error(
                Format("[SupportDiagnostics] Main menu did not become active before the daily tasks "
                       "tutorial; timeout={0}; mainMenuFound={1}",
                       MainMenuWaitTimeout, _uiManager->ContainsUiElement<MainMenuScreen>()));
        RequestLockedTutorial(Constants::DailyTasksTutorialSequenceId, lockedTutorials);
    }
    // Set before the wait below. The guard in InitFinalSequence would set it only once that wait
    // was over.
    _canShowTutorial = true;

    // Input was blocked again only if something was added to this set, so with an empty set there
    // is nothing to free.
    if (lockedTutorials.empty()) co_return;
    co_await WaitLockedTutorialShown(lockedTutorials, token);
    BlockInput(false);
}

// Blocks the input before the request and leaves it blocked. The caller has to free it after
// WaitLockedTutorialShown, which compares the ids collected here with the active sequence.
void PopupsController::RequestLockedTutorial(std::string_view sequenceId, LockedTutorials& lockedTutorials) {
    BlockInput(true);
    _tutorialManager->RequestTutorialSequence(sequenceId);
    lockedTutorials.emplace(sequenceId);
}

Task<> PopupsController::WaitLockedTutorialShown(LockedTutorials lockedTutorials, CancelToken token) {
    const double end = Clock::Current().GetUnscaledTime() + MainMenuWaitTimeout;
    // The wait ends on the first of four events: the time is up, no sequence is active, the active
    // one is not in the set, or its anchor has been seen. With two tutorials requested, the first
    // one seen is enough. A missing anchor counts as not seen yet.
    const auto isStillUnseen = [&] {
        const TutorialSequence* const active = _tutorialManager->GetActiveTutorialSequence();
        if (Clock::Current().GetUnscaledTime() >= end || !active || !lockedTutorials.contains(active->Id()))
            return false;
        const TutorialStepAnchor* const anchor = _tutorialManager->GetActiveTutorialStepAnchor();
        return !anchor || !anchor->IsSeenByPlayer();
    };
    co_await WaitWhile(isStillUnseen, token);
}

Task<bool> PopupsController::WaitMainMenuActive(CancelToken token) {
    const double end = Clock::Current().GetUnscaledTime() + MainMenuWaitTimeout;
    // The screen is looked up anew on each check, because it may not exist yet when the wait
    // begins.
    const auto isActive = [this] {
        const auto* home = _uiManager->GetUiElement<MainMenuScreen>();
        return home && home->IsActiveAndEnabled();
    };
    co_await WaitWhile([&] { return Clock::Current().GetUnscaledTime() < end && !isActive(); }, token);
    // Asked once more after the wait, so a menu that became active just as the time ran out still
    // counts.
    co_return isActive();
}

}  // namespace game

/*
 * Runs the menu's queue of cases and popups. Manager events and a return to the app lead to
 * WaitAndShowPopup(), which starts a loop, marks another pass for the running loop, or waits until
 * the input is free. RunLoop() repeats RunPass() as long as a pass is requested or an openable
 * case is queued. A pass waits for the loading screen, opens cases, then shows the popups in
 * _queue and enters the final sequence. _popupCancellation names the loop that owns the shared
 * flags, so a loop compares it with its own source before it resets them.
 */
#include "game/screens/shell/popups/popups_controller.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/prices/purchase_protection.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"

namespace game {

namespace {

constexpr int32_t UnlistedPriority = 1000;
constexpr float PauseBeforePopups = 0.1f;
constexpr float PauseBetweenPopups = 0.3f;
constexpr double LongestBlockedWait = 10;

void Trace(const std::string& text) { Log::Info("[SupportDiagnostics] " + text); }

}  // namespace

REGISTER(PopupsController)
void PopupsController::Describe(Fields<PopupsController>& fields) { FIELDS(_priority); }

void PopupsController::Construct(Needs needs) {
    needs(_advertisementManager, _uiManager, _arenaManager, _casesManager, _rewardsManager, _dataManager,
          _progressManager, _timerManager, _offersManager, _tokensManager, _tutorialManager, _purchaseProtection,
          _dailyOffersManager, _dailyTasksManager, _mainTasksManager);
    _dataManager->SetData(DataID, this);
}

void PopupsController::OnEnable() {
    // Both flags are set before the subscriptions, because the handlers and WaitAndShowPopup()
    // read them, and line by line OnEnable() may already call OnNoAdsCounterSatisfy() itself.
    _isEnteringMenu = true;
    _mayShowPopups = false;
    _inputLocker = _dataManager->GetData<SceneObject>("InputLocker");
    _currencyAnimationsController =
        _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);

    WhileEnabled(_advertisementManager->OnNoAdsCounterSatisfy.Subscribe([this] { OnNoAdsCounterSatisfy(); }));
    // The counter may have been satisfied before this subscription existed. The manager's flag
    // keeps that event until the handler clears it.
    if (_advertisementManager->NoAdsPopupShow) OnNoAdsCounterSatisfy();
    WhileEnabled(_progressManager->OnLevelUpdate.Subscribe([this] { WaitAndShowPopup(); }));
    WhileEnabled(_arenaManager->OnArenaRewardClaimed.Subscribe([this] { RoadmapRewardClaim(); }));
    WhileEnabled(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData&) { OnOfferExecuted(); }));
    WhileEnabled(_dailyTasksManager->OnRewardClaim.Subscribe([this] { OnTaskRewardClaim(); }));
    WhileEnabled(_mainTasksManager->OnRewardClaim.Subscribe([this] { OnTaskRewardClaim(); }));
    // Starts last, when the subscriptions and the looked-up objects that the entry uses are in
    // place.
    EnterMenu(UntilDisabled()).Forget();
}

void PopupsController::OnDisable() {
    // The member is emptied before Cancel(), so the guard in WaitForPopupUnlock() no longer finds
    // its own source and leaves the flag alone. That is why the flag is reset here.
    if (const auto unlockWait = std::exchange(_popupUnlockCancellation, nullptr)) unlockWait->Cancel();
    _isWaitingForPopupUnlock = false;
    // The same pattern as above: the guard in RunLoop() then only lowers _runningLoops, and the
    // loop's flags are reset here instead.
    if (const auto loop = std::exchange(_popupCancellation, nullptr)) {
        loop->Cancel();
        _isProcessingPopupQueue = _popupQueueRequested = _popupQueueShowRequested = _isFinalSequenceInit = false;
    }
    // A cancelled loop doesn't free the input itself, so this call must follow the cancelling.
    BlockInput(false);
}

void PopupsController::OnAppFocus(bool hasFocus) {
    if (hasFocus) ResumePendingCases();
}
void PopupsController::OnAppPause(bool isPaused) {
    if (!isPaused) ResumePendingCases();
}

void PopupsController::BlockInput(bool block) {
    if (_inputLocker) _inputLocker->SetActive(block);
    // Set even when no locker object was found, because WaitAndShowPopup() and
    // WaitForPopupUnlock() read this flag to learn whether the input is blocked.
    _uiManager->LockedByPopupQueue = block;
}

// ---- requests

void PopupsController::AddToQueue(const Type& screenType, std::optional<int32_t> offerId) {
    const auto getPriority = [this](const PopupRequest& request) {
        const int32_t* const priority = _priority.Find(request.ScreenType);
        return priority ? *priority : UnlistedPriority;
    };
    // Keeps the address of the type, which is also the key for _priority, so the type object must
    // outlive the request.
    const PopupRequest request{&screenType, offerId};
    // Finds the first request with a greater number and inserts before it, which keeps the queue
    // sorted and equal requests in order of arrival. With 1, 5, 5, 1000 queued, a new 5 lands just
    // before the 1000.
    _queue.insert(std::ranges::upper_bound(_queue, getPriority(request), {}, getPriority), request);
}

// Only queues the screen and asks for no pass. When QueueDuePopups() calls it, the pass at the end
// of EnterMenu() shows it.
void PopupsController::YouAreLoser() { AddToQueue(TypeOf<YouLostScreen>()); }

// The road is on the screen, and the running pass waits for it to close. Its cases are opened above it.
void PopupsController::RoadmapRewardClaim() { WaitAndShowPopup(true, true); }

void PopupsController::OnOfferExecuted() {
    // Cleared before the pass is requested. RunCases() waits on this flag, so a pass started first
    // could stand still for up to ten seconds.
    _dailyOffersManager->AnimationsBlockedByClaiming = false;
    WaitAndShowPopup();
}

void PopupsController::OnNoAdsCounterSatisfy() {
    // Cleared at once, so that the next OnEnable() doesn't queue the same popup again.
    _advertisementManager->NoAdsPopupShow = false;
    AddToQueue(TypeOf<NoAdsPurchaseScreen>());
    // The way into the menu ends with a pass. An earlier one would free the input while the cups fly in.
    if (IsActiveAndEnabled() && !_isEnteringMenu) WaitAndShowPopup();
}

void PopupsController::ResumePendingCases() {
    // Cases that failed to open don't count here, so they don't start a pass at each return to the
    // app.
    if (IsActiveAndEnabled() && FindNextCase()) WaitAndShowPopup();
}

void PopupsController::WaitAndShowPopup() {
    // A running loop reads the two flags after its current pass, so nothing is started here. The
    // log line is written only for the first request that is put off.
    if (_isProcessingPopupQueue) {
        if (!_popupQueueRequested && FindNextCase())
            Log::Info(
                Format("[PurchaseProtection] Case popup deferred until the active queue completes; caseQueueCount={0}",
                       _casesManager->CaseIdToObtainQueue().size()));
        _popupQueueRequested = _popupQueueShowRequested = true;
    } else if (!_uiManager->LockedByPopupQueue) {
        WaitAndShowPopup(true, false);
    } else if (FindNextCase()) {
        WaitForPopupUnlock().Forget();
    }
}

void PopupsController::WaitAndShowPopup(bool show, bool skipQueue) {
    // The way into the menu ends with a pass, and a case that opens on the way into a duel would lie over it.
    const auto* home = _uiManager->GetUiElement<MainMenuScreen>();
    if (!IsActiveAndEnabled() || !_mayShowPopups || (home && home->IsFindingOpponent())) return;
    // With skipQueue a second loop starts at once and becomes the owner, even if one is running.
    if (skipQueue || !_isProcessingPopupQueue) return RunLoop(show).Forget();
    // Adds to an earlier request instead of replacing it: a request with show=false must not hide
    // the cases of one with show=true.
    _popupQueueShowRequested |= show;
    _popupQueueRequested = true;
}

Task<> PopupsController::WaitForPopupUnlock() {
    // One waiting task is enough, since it looks at the whole case queue when it wakes. Further
    // calls end here.
    if (std::exchange(_isWaitingForPopupUnlock, true)) co_return;
    // This source is tied to the component's destruction, not to its disabling, so OnDisable() has
    // to cancel it.
    const auto source = _popupUnlockCancellation = std::make_shared<CancelSource>(UntilDestroyed());
    const ScopeGuard waitEnds([&] {
        // After a disable and a new enable, another wait may own the flag. Only the current owner
        // may reset it.
        if (_popupUnlockCancellation != source) return;
        _popupUnlockCancellation = nullptr;
        _isWaitingForPopupUnlock = false;
    });
    co_await WaitWhile([this] { return _uiManager->LockedByPopupQueue; }, source->GetToken());
    // Checks again that the component is enabled and a case is queued, since both may have changed
    // during the wait.
    ResumePendingCases();
}

// ---- passes

// A loop that starts beside a running one takes the director over. The older loop runs to its end.
Task<> PopupsController::RunLoop(bool show) {
    // Counts older loops too, which _isProcessingPopupQueue doesn't tell apart. IsIdle() relies on
    // the count.
    ++_runningLoops;
    _isProcessingPopupQueue = true;
    // Replacing the shared source makes this loop the owner without cancelling the older one,
    // which keeps its own copy.
    const auto source = _popupCancellation = std::make_shared<CancelSource>(UntilDisabled());
    const ScopeGuard loopEnds([&] {
        --_runningLoops;
        if (_popupCancellation != source) return;
        _popupCancellation = nullptr;
        _isProcessingPopupQueue = false;
    });
    // Guards run in reverse order, so this one still sees _popupCancellation before loopEnds
    // clears it. An older loop that ends while a newer one runs leaves the input alone; if the
    // newer one has ended already, the member is null and the older loop frees it. This also
    // covers a pass that failed while the input was blocked.
    const ScopeGuard inputIsFreed([&] {
        if (!source->IsCancelled() && (!_popupCancellation || _popupCancellation == source)) BlockInput(false);
    });
    try {
        do {
            // Once one request wants its cases shown, the later passes of this loop show theirs
            // too.
            show |= _popupQueueShowRequested;
            // Cleared before the pass, so that a request made during it survives and brings
            // another round.
            _popupQueueRequested = _popupQueueShowRequested = false;
            co_await RunPass(show, source->GetToken());
        } while (_popupQueueRequested || FindNextCase());
    } catch (const std::exception& error) {
        // A failure ends the whole loop, not just the pass. Popups still in _queue wait for the
        // next request.
        Log::Error(std::string("[SupportDiagnostics] Popup queue failed: ") + error.what());
        Log::Exception();
    }
}

Task<> PopupsController::RunPass(bool show, CancelToken token) {
    Trace(Format("Popup queue started; show={0}; caseQueueCount={1}; popupQueueCount={2}", show,
                 _casesManager->CaseIdToObtainQueue().size(), _queue.size()));
    // Another loop may be showing a case, which waits for the player's taps.
    const bool findsCaseShown = IsCaseShown();
    if (!findsCaseShown) BlockInput(true);
    Trace("Popup queue waiting for loading screen");
    co_await WaitForLoadingScreen(token);
    Trace("Popup queue loading wait completed");

    // A pass that found a case on the screen goes in even with none of its own to open: RunCases()
    // then waits for the other loop's run of cases to end.
    if (FindNextCase() || findsCaseShown) co_await RunCases(show, token);
    co_await Seconds(PauseBeforePopups, token);

    // The popup of a first reward may be open. The way into the menu ends with a pass, which shows the rest.
    if (_isEnteringMenu) co_return BlockInput(false);

    if (_queue.empty()) {
        Trace("Popup queue completed without additional popups");
    } else {
        co_await WaitPopupQueue(token);
        Trace("Popup queue completed");
    }
    co_await InitFinalSequence(token);
}

Task<> PopupsController::WaitPopupQueue(CancelToken token) {
    while (!_queue.empty()) {
        // Copied and removed before the first co_await. AddToQueue() may change the vector during
        // the waits, and a second loop must not take the same request.
        const PopupRequest request = _queue.front();
        _queue.erase(_queue.begin());
        BlockInput(true);
        UiElement* const popup = co_await _uiManager->ShowUiElement(UiLayers::Screens, *request.ScreenType);
        // The menu may have been left while the screen loaded, so the token is checked before the
        // popup is touched.
        token.Check();
        if (auto* offerScreen = Cast<OfferScreen>(popup)) {
            if (request.OfferId)
                offerScreen->Initialize(_offersManager->GetOfferData(*request.OfferId));
            else
                Log::Error(Format("[SupportDiagnostics] Offer screen queued without offer id; screen={0}",
                                  request.ScreenType->name));
        }

        // The player needs the input to close the popup, and this wait has no time limit. The
        // input is blocked again only for the short pause after it.
        BlockInput(false);
        co_await WaitWhile([&] { return _uiManager->ContainsUiElement(*request.ScreenType); }, token);
        BlockInput(true);
        co_await Seconds(PauseBetweenPopups, token);
        // Must come before the next wait, which is also unlimited and may depend on the player
        // going back to the home screen.
        BlockInput(false);

        // Popups appear only over the home screen, unless a case is waiting behind them.
        co_await WaitWhile([this] { return !_uiManager->ContainsUiElement<MainMenuScreen>() && !FindNextCase(); },
                           token);
        Log::Info(Format("Next in PopupQueue {0}", _queue.empty() ? "" : _queue.front().ScreenType->name));
    }
}

// ---- cases

std::optional<CaseRef> PopupsController::FindNextCase() const {
    // The result is a copy, so it stays usable after TryOpenCase() has removed the case from the
    // manager's queue.
    for (const CaseRef& caseId : _casesManager->CaseIdToObtainQueue())
        if (!_failedCases.contains(caseId.Id())) return caseId;
    return std::nullopt;
}

bool PopupsController::IsCaseShown() const { return _uiManager->ContainsUiElement<NewOpenCaseScreen>(); }

Task<> PopupsController::RunCases(bool show, CancelToken token) {
    const auto isBlocked = [this] { return _dailyOffersManager->AnimationsBlockedByClaiming; };
    Trace(Format("Popup queue waiting for offer animations; blocked={0}", isBlocked()));
    co_await WaitBlockedWhile("offer animations", isBlocked, token);
    Trace("Popup queue offer animation wait completed");

    // Only one run opens cases at a time. It asks for the next case after each one, so it also
    // takes those added meanwhile, and the second loop has nothing left to do once it ends. The
    // cases follow the `show` of the run that opens them. No co_await stands between this test and
    // setting the flag, so two loops can't both get through.
    if (_isProcessingCases) {
        co_await WaitWhile([this] { return _isProcessingCases; }, token);
        co_return;
    }
    _isProcessingCases = true;
    const ScopeGuard runEnds([this] { _isProcessingCases = false; });
    // Each round either takes its case out of the queue or adds it to _failedCases, so the loop
    // comes to an end.
    for (bool first = true; FindNextCase(); first = false) {
        _isFirstCaseInQueue = first;
        co_await ProcessCaseQueue(show, token);
    }
}

Task<> PopupsController::ProcessCaseQueue(bool show, CancelToken token) {
    // Needs a queued case that hasn't failed. RunCases() has just tested for one.
    const CaseRef caseId = *FindNextCase();
    Trace(Format("Case popup processing started; caseId={0}; show={1}", caseId.ToString(), show));
    // The rewards are granted here, before anything is shown. The screen only presents them, so a
    // case opened unseen pays out just the same.
    const std::shared_ptr<CaseRewardStatus> status = TryOpenCase(caseId);
    token.Check();
    if (!status) {
        // The case stays in the manager's queue, but FindNextCase() passes over it. Otherwise the
        // same case would be tried over and over.
        _failedCases.insert(caseId.Id());
        Log::Error("[SupportDiagnostics] Case could not be opened and stays queued; caseId=" + caseId.ToString());
        co_return;
    }

    if (show) co_await ShowCase(caseId, status, token);
    // ShowCase() returns as soon as the screen is initialized. This wait lasts until the player
    // has closed it.
    co_await WaitWhile([this] { return IsCaseShown(); }, token);
    BlockInput(true);
    Trace("Case popup processing completed; caseId=" + caseId.ToString());

    // TryOpenCase() returns null for a case without data, so the data exists here. The experience
    // itself was granted there; this only animates it.
    const auto experience = _casesManager->GetCaseData(caseId)->ExpCurrencyReward;
    if (experience && experience->Amount() > 0 && _currencyAnimationsController)
        _currencyAnimationsController->Animate(
            Constants::ExpItemId, experience->Amount(), _currencyAnimationsController->GetTransform(),
            ProggresInfo{_progressManager->CurrentExp(), _progressManager->CurrentLevel(), _progressManager->MaxExp()});
}

std::shared_ptr<CaseRewardStatus> PopupsController::TryOpenCase(const CaseRef& caseId) {
    const CaseData* const data = _casesManager->GetCaseData(caseId);
    if (!data) return nullptr;
    auto status = Make<CaseRewardStatus>();
    status->CaseId = caseId.Id();
    status->FirstCaseInQueue = _isFirstCaseInQueue;
    // The presence of the attribute decides; its value isn't read.
    status->NoOpenCase = data->GetAttribute<StaticsTag, MaxCardsAmountAttribute>() != nullptr;
    // Whatever must succeed or fail together with the opening belongs in this lambda, because
    // TryTogether() treats it as one step.
    const auto open = [&] {
        status->Rewards = _casesManager->OpenCaseSpecific(caseId);
        _casesManager->RemoveCaseFromQueue(caseId);
        if (data->ExpCurrencyReward)
            _rewardsManager->TryReceive(data->ExpCurrencyReward, InventoryRewardSource{}).GetResult();
        if (data->TokenReward) _rewardsManager->TryReceive(data->TokenReward, InventoryRewardSource{}).GetResult();
        return true;
    };
    // A false result and an exception both end in nullptr. The status, perhaps half filled, is
    // then dropped.
    try {
        if (_purchaseProtection->TryTogether(open)) return status;
    } catch (const std::exception&) {
        Log::Exception("while opening a case");
    }
    return nullptr;
}

Task<> PopupsController::ShowCase(CaseRef caseId, std::shared_ptr<CaseRewardStatus> status, CancelToken token) {
    NewOpenCaseScreen* screen = nullptr;
    // Tries up to three times with half a second between attempts, so the pauses add at most one
    // second. An exception and a null screen count alike.
    for (int attempt = 1; attempt <= CaseScreenShowAttempts && !screen; ++attempt) {
        try {
            screen = co_await _uiManager->ShowUiElement<NewOpenCaseScreen>(UiLayers::Loading);
        } catch (const std::exception&) {
            Log::Error(Format("[SupportDiagnostics] New case screen failed to load; caseId={0}; attempt={1}",
                              caseId.ToString(), attempt));
            Log::Exception();
        }
        token.Check();
        // C++ allows no co_await inside a catch block, so the pause stands after it. The last
        // attempt has none.
        if (!screen && attempt < CaseScreenShowAttempts) co_await Seconds(CaseScreenShowRetryDelay, token);
    }
    // Freed before the null check, so that a screen that never appeared doesn't leave the input
    // blocked.
    BlockInput(false);
    if (!screen) {
        Log::Error(
            Format("[SupportDiagnostics] New case screen was not created; caseId={0}; "
                   "reward processing had already started",
                   caseId.ToString()));
        co_return;
    }
    screen->Initialize(*status);
    Trace("New case screen initialized; caseId=" + caseId.ToString());
}

// ---- waits

Task<> PopupsController::WaitWhile(std::function<bool()> condition, CancelToken token) {
    // Checked first, so a cancelled caller stops here even when there is nothing to wait for.
    token.Check();
    if (condition()) co_await Until([&] { return !condition(); }, token);
}

Task<> PopupsController::WaitBlockedWhile(const char* reason, std::function<bool()> condition, CancelToken token) {
    const Clock& clock = Clock::Current();
    const double end = clock.GetUnscaledTime() + LongestBlockedWait;
    co_await WaitWhile([&] { return condition() && clock.GetUnscaledTime() < end; }, token);
    // Tests the condition again to tell a timeout from a normal end. A timeout is only logged, and
    // the caller goes on as if the condition had ended.
    if (condition()) Log::Warning(Format("[SupportDiagnostics] Popup queue stopped waiting; reason={0}", reason));
}

Task<> PopupsController::WaitForLoadingScreen(CancelToken token) {
    return WaitBlockedWhile("loading screen", [this] { return _uiManager->ContainsUiElement<LoadingScreen>(); }, token);
}

Task<> PopupsController::WaitForFlyIns(CancelToken token) {
    // Without a controller the condition is false, and the wait ends at once.
    return WaitBlockedWhile(
        "fly-in", [this] { return _currencyAnimationsController && _currencyAnimationsController->IsAnimate(); },
        token);
}

}  // namespace game

/*
 * Runs the panel of daily rewards, which has three groups: the first is open from the start, and a
 * rewarded video opens each of the other two. The number of rewards claimed today decides which
 * group is shown and whether a video is due. A completed video registers a token, and the token's
 * event sets a local flag and refreshes the view. View updates may wait for the replay of a claim,
 * so version counters let outdated ones drop out. Enabling the panel also starts a connection
 * check, which ends in the connected panel or a brief notice.
 */
#include "game/screens/tasks/daily_reward_controller.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/connection/connection_manager.h"
#include "game/core/localization/localization.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/screens/tasks/daily_task_reward_view.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tokens/token_conditions.h"
#include "game/tokens/tokens_manager.h"

namespace game {

REGISTER(DailyRewardController)
void DailyRewardController::Describe(Fields<DailyRewardController>& fields) {
    FIELDS(_rewardsObject, _bonusRewardsObject, _secondBonusRewardsObject, _watchAdObject, _adObject);
    FIELDS(_watchAdNotAvailableObject, _watchAdButton, _rewardClaimedButton, _showWatchAdToken,
           _showSecondWatchAdToken);
    FIELDS(_timerText, _arenaText, _winsText, _connectionPanel, _connectionPanelGroup, _noConnectionPanel);
    FIELDS(_noConnectionPanelGroup, _showWatchAdbehaviour);
}

void DailyRewardController::Construct(Needs needs, Container& container) {
    needs(_dailyOffersManager, _tokensManager, _arenaManager, _advertisementManager, _connectionManager);
    if (_showWatchAdbehaviour) Inject({_showWatchAdbehaviour}, container);
}

void DailyRewardController::OnEnable() {
    // Makes tasks left from an earlier enabling stale, since they compare the version they started
    // with.
    ++_enableVersion;
    // OnDisable cancels the timer that would have hidden the notice, so it may still be visible
    // from last time.
    _noConnectionPanelGroup->SetAlpha(0);
    if (_showWatchAdbehaviour) _showWatchAdbehaviour->Initialize(nullptr);
    Subscribe();
    // Must run before the checks below: IsBonusUnlockRequired reads the local flags, not the
    // tokens.
    ReadUnlockTokens();
    // The view update waits for the replay of a group's last chest, so that group must be the one that is shown.
    if (_dailyOffersManager->AnimationsBlockedByClaiming && IsBonusUnlockRequired(Claimed())) ShowGroup(Claimed() - 1);
    RefreshView();
    Check(UntilDisabled()).Forget();
    CheckConnection(_enableVersion).Forget();
}

void DailyRewardController::OnDisable() {
    // Changing both versions stops view updates and connection checks that are still waiting, as
    // neither takes a cancel token.
    ++_enableVersion;
    ++_updateViewVersion;
    _cancellationTokenSource.Cancel();
}

void DailyRewardController::Subscribe() {
    // A good result also removes the notice of no connection. A bad one only hides the connected
    // panel; the notice itself comes from CheckConnection.
    WhileEnabled(_connectionManager->OnConnectionResult.Subscribe([this](bool isConnected) {
        if (isConnected) _noConnectionPanelGroup->SetAlpha(0);
        ShowConnected(isConnected);
    }));
    WhileEnabled(OnRewardVideoWatched.Subscribe([this](bool isCompleted) { HandleVideoWatched(isCompleted); }));
    WhileEnabled(
        _dailyOffersManager->OnTaskRewardClaimed.Subscribe([this](const TaskPtr& task) { HandleTaskClaimed(*task); }));
    WhileEnabled(_dailyOffersManager->TimeLeftChanged.Subscribe([this](TimeSpan left) {
        _timerText->SetText(Format("{0:D2}:{1:D2}:{2:D2}", left.GetHours(), left.GetMinutes(), left.GetSeconds()));
    }));
    WhileEnabled(_dailyOffersManager->OnDailyTasksReset.Subscribe([this] {
        ReadUnlockTokens();
        LogState("Daily tasks reset");
        RefreshView();
    }));
    // The road may bring a new arena, and the settings another language, while the panel is below them.
    WhileEnabled(_arenaManager->OnArenaSelected.Subscribe([this] { UpdateView(); }));
    WhileEnabled(Localization::languageChanged().Subscribe([this] { UpdateView(); }));
    WhileEnabled(_watchAdButton->OnButtonClick.Subscribe([this](Button&) { WatchAd(); }));
    WhileEnabled(_tokensManager->OnTokenRegistered.Subscribe(
        [this](const TokenRef& token, int amount) { HandleTokenRegistered(token, amount); }));
}

// ---- the groups

void DailyRewardController::ReadUnlockTokens() {
    // The flags are copies of the token amounts, read on enabling and on a daily reset. In
    // between, HandleTokenRegistered sets them.
    _firstBonusUnlocked = _tokensManager->GetTokenAmount(_showWatchAdToken) > 0;
    _secondBonusUnlocked = _tokensManager->GetTokenAmount(_showSecondWatchAdToken) > 0;
}

int32_t DailyRewardController::Claimed() const { return _dailyOffersManager->RewardsClaimedToday(); }

bool DailyRewardController::IsRewardGroupUnlocked(int32_t group) const {
    return group == 0 || (group == 1 && _firstBonusUnlocked) || (group == 2 && _secondBonusUnlocked);
}

// Number of claims at which the video for a group falls due. Opening a group counts as a claim
// too, hence the added group - 1. With 3 rewards per group, group 1 is due at 3 claims and group 2
// at 7: three rewards, one unlock, three rewards.
int32_t DailyRewardController::GetUnlockThreshold(int32_t group) const {
    return group * _dailyOffersManager->RewardsPerGroup() + group - 1;
}

// True only at the exact threshold. Once the unlock itself is claimed, the count has moved past
// it.
bool DailyRewardController::IsBonusUnlockRequired(int32_t claimed) const {
    return (claimed == GetUnlockThreshold(1) && !_firstBonusUnlocked) ||
           (claimed == GetUnlockThreshold(2) && !_secondBonusUnlocked);
}

int32_t DailyRewardController::GetUnlockedBonusGroupCount() const {
    if (!_firstBonusUnlocked) return 0;
    return _secondBonusUnlocked ? 2 : 1;
}

// Counts the claims that were unlocks, not wins. With thresholds 3 and 7 and three groups, 3
// claims contain none, 4 contain one and 8 contain two.
int32_t DailyRewardController::GetClaimedAdTaskCount(int32_t claimed, int32_t groupCount) const {
    int32_t count = 0;
    for (int32_t group = 1; group < groupCount; ++group) count += GetUnlockThreshold(group) < claimed;
    return count;
}

// ---- the view

std::vector<DailyTaskRewardView*> DailyRewardController::GetShownSlots() const {
    std::vector<DailyTaskRewardView*> slots;
    for (const auto& group : {_rewardsObject, _bonusRewardsObject, _secondBonusRewardsObject})
        std::ranges::copy(group->GetComponentsInChildren<DailyTaskRewardView>(), std::back_inserter(slots));
    return slots;
}

void DailyRewardController::RefreshView() {
    for (DailyTaskRewardView* slot : GetShownSlots()) slot->Refresh();
    UpdateView();
}

// Each call takes a new version, so of several updates waiting for the same replay only the latest
// goes on.
void DailyRewardController::UpdateView() { UpdateViewAsync(++_updateViewVersion, _enableVersion).Forget(); }

Task<> DailyRewardController::UpdateViewAsync(int updateVersion, int enableVersion) {
    const auto isCurrent = [&] {
        return updateVersion == _updateViewVersion && enableVersion == _enableVersion && IsActiveAndEnabled();
    };
    LogState("UpdateView");
    const int32_t claimed = Claimed(), perGroup = _dailyOffersManager->RewardsPerGroup();
    // Unlocks are taken out of the shown wins: 4 claims with a threshold of 3 give 3 wins.
    const int32_t wins = std::max(0, claimed - GetClaimedAdTaskCount(claimed, _dailyOffersManager->RewardGroupCount()));
    // Only opened groups count towards the total. With 3 per group and one bonus group open it is
    // 6, capped by the day's total.
    const int32_t total =
        std::min(perGroup + perGroup * GetUnlockedBonusGroupCount(), _dailyOffersManager->TotalDailyRewards());

    const bool isUnlockDue = IsBonusUnlockRequired(claimed);
    if (isUnlockDue) {
        co_await WaitForClaimReplay();
        // The panel may have been disabled, or a newer update started, during the wait. This run
        // must then leave the view alone.
        if (!isCurrent()) co_return;
        ShowAdAvailability();
    }
    _watchAdObject->SetActive(isUnlockDue);

    // The league index starts at zero, the number on display at one.
    _arenaText->SetText(
        Format("{0} {1}", Localization::GetTranslation("Meta.Arena"), _arenaManager->SelectedLeagueIndex() + 1));
    _winsText->SetText(
        Format("{0} {1}/<color=#FCCB02>{2}</color>", Localization::GetTranslation("Meta.Wins"), wins, total));

    if (isUnlockDue) {
        co_await WaitForClaimReplay();
        if (!isCurrent()) co_return;
    }
    ShowGroup(claimed);
    _rewardClaimedButton->GetObject().SetActive(wins >= _dailyOffersManager->TotalDailyRewards());
}

// The wait takes no cancel token and can outlast the panel's enabled time, so callers must check
// afterwards that they are still current.
Task<> DailyRewardController::WaitForClaimReplay() {
    const auto isOver = [this] { return !_dailyOffersManager->AnimationsBlockedByClaiming; };
    if (!isOver()) co_await Until(isOver);
}

// With thresholds 3 and 7, claims 0 to 2 show the first group, 3 to 6 the second, and 7 or more
// the third. A bonus group is therefore already shown while its video is still due. OnEnable
// passes one claim less to keep the previous group up for its replay.
void DailyRewardController::ShowGroup(int32_t claimed) {
    _rewardsObject->SetActive(claimed < GetUnlockThreshold(1));
    _bonusRewardsObject->SetActive(claimed >= GetUnlockThreshold(1) && claimed < GetUnlockThreshold(2));
    _secondBonusRewardsObject->SetActive(claimed >= GetUnlockThreshold(2));
}

// The menu's popups wait for the replay of a claim. When no shown slot replays it, they would wait for ever.
void DailyRewardController::ReleaseUnseenClaim() {
    // A reference into the manager: clearing it here also ends the waits in WaitForClaimReplay.
    bool& isBlocked = _dailyOffersManager->AnimationsBlockedByClaiming;
    if (isBlocked && std::ranges::none_of(GetShownSlots(), &DailyTaskRewardView::IsReplayingClaim)) isBlocked = false;
}

// ---- the video that opens a group

Task<> DailyRewardController::Check(CancelToken token) {
    // Availability is polled, so a video that becomes ready while the panel is open enables the
    // button about a second later at most.
    while (true) {
        if (IsBonusUnlockRequired(Claimed())) ShowAdAvailability();
        co_await Seconds(1, token);
    }
}

void DailyRewardController::ShowAdAvailability() {
    const bool isAvailable = _advertisementManager->IsAdRewardsAvailable();
    _watchAdNotAvailableObject->SetActive(!isAvailable);
    _adObject->SetActive(isAvailable);
    _watchAdButton->SetIsInteractable(isAvailable);
}

void DailyRewardController::WatchAd() {
    LogState("Ad button clicked");
    // The video may end after this object is gone, so the callback holds a Ref and tests it
    // instead of capturing this. The result then passes through the controller's own event, which
    // HandleVideoWatched hears only while the panel is enabled.
    const auto completion = [self = Ref<DailyRewardController>(this)](bool isCompleted) {
        if (self) self->OnRewardVideoWatched.Raise(isCompleted);
    };
    _advertisementManager->ShowRewardedVideo(completion, "add_daily_chests");
}

void DailyRewardController::HandleVideoWatched(bool isCompleted) {
    LogState(Format("Ad callback completed={0}", isCompleted));
    if (!isCompleted) return;
    // The claim count is read now, not when the button was clicked. Only the token is registered
    // here; the flag and the view follow in HandleTokenRegistered.
    if (Claimed() == GetUnlockThreshold(1) && !_firstBonusUnlocked) {
        Log::Info("[DailyRewards] Registering first unlock token");
        _tokensManager->RegisterToken(_showWatchAdToken);
    } else if (Claimed() == GetUnlockThreshold(2) && !_secondBonusUnlocked) {
        Log::Info("[DailyRewards] Registering second unlock token");
        _tokensManager->RegisterToken(_showSecondWatchAdToken);
    } else {
        LogState("Ad callback had no matching unlock branch");
    }
}

void DailyRewardController::HandleTokenRegistered(const TokenRef& token, int amount) {
    const bool isFirst = token == _showWatchAdToken, isSecond = token == _showSecondWatchAdToken;
    Log::Info(Format("[DailyRewards] Token registered id={0}, value={1}, isFirst={2}, isSecond={3}", token.ToText(),
                     amount, isFirst, isSecond));
    if (!isFirst && !isSecond) return;
    (isFirst ? _firstBonusUnlocked : _secondBonusUnlocked) = true;
    // Ends any update that is waiting for the replay. The flag above is set first, so the refresh
    // below no longer finds this unlock due.
    _dailyOffersManager->AnimationsBlockedByClaiming = false;
    LogState("Unlock token handled");
    RefreshView();
}

void DailyRewardController::HandleTaskClaimed(const Tasks::Task& task) {
    Log::Info(Format("[DailyRewards] Task claimed id={0}, claimedToday={1}", task.Id().ToText(), Claimed()));
    LogState("Task reward claimed");
    // The handler of an unlock's token refreshes the view. Tasks that a reset has dealt while the panel was shown hear of
    // the token after that handler, and then the view needs another refresh.
    if (const auto* unlock = Cast<ContainTokenCondition>(task.CompleteCondition().get())) {
        // An unset flag means that the token's handler has yet to run and will refresh the view
        // itself. A set flag means it has already run, so control falls through to the refresh
        // below.
        if (unlock->TokenId() == _showWatchAdToken && !_firstBonusUnlocked) return;
        if (unlock->TokenId() == _showSecondWatchAdToken && !_secondBonusUnlocked) return;
    }
    RefreshView();
}

// Prints the local flags next to the manager's token amounts, so that a difference between them
// can be seen in the log.
void DailyRewardController::LogState(std::string_view source) const {
    Log::Info(
        Format("[DailyRewards] {0} |claimed={1}, threshold1={2}, threshold2={3}, firstLocal={4}, secondLocal={5}, ",
               source, Claimed(), GetUnlockThreshold(1), GetUnlockThreshold(2), _firstBonusUnlocked,
               _secondBonusUnlocked) +
        Format("firstToken={0}, secondToken={1}, unlockRequired={2}, animationsBlocked={3}",
               _tokensManager->GetTokenAmount(_showWatchAdToken),
               _tokensManager->GetTokenAmount(_showSecondWatchAdToken), IsBonusUnlockRequired(Claimed()),
               _dailyOffersManager->AnimationsBlockedByClaiming));
}

// ---- the connection

Task<> DailyRewardController::CheckConnection(int enableVersion) {
    // The panel stays hidden and lets pointers through until the answer arrives.
    ShowConnected(false);
    const bool isConnected = co_await _connectionManager->IsConnected(false);
    // An answer that belongs to an earlier enabling is dropped; the later one runs its own check.
    if (enableVersion != _enableVersion || !IsActiveAndEnabled()) co_return;
    if (isConnected)
        ShowConnected(true);
    else
        NoInternetFindOpponent();
}

void DailyRewardController::ShowConnected(bool isConnected) {
    _connectionPanelGroup->SetAlpha(isConnected ? 1 : 0);
    _connectionPanelGroup->SetCatchesPointers(isConnected);
    if (isConnected) _connectionPanel->Play();
}

void DailyRewardController::NoInternetFindOpponent() {
    _noConnectionPanel->Stop();
    // Puts a fresh source in place and stops the timer of an earlier notice. Otherwise a notice
    // shown again after 2 seconds would be hidden by the old timer 1 second later.
    std::exchange(_cancellationTokenSource, {}).Cancel();
    _noConnectionPanelGroup->SetAlpha(1);
    _noConnectionPanel->Play();
    ShowConnected(false);
    HideNoticeLater(_cancellationTokenSource.GetToken()).Forget();
}

Task<> DailyRewardController::HideNoticeLater(CancelToken token) {
    constexpr double NoticeSeconds = 3;
    // When the token is cancelled, the task ends here and the line below does not run, so a newer
    // notice stays visible.
    co_await Seconds(NoticeSeconds, token);
    _noConnectionPanelGroup->SetAlpha(0);
}

}  // namespace game

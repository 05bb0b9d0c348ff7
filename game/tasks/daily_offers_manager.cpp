/*
 * Restores the saved daily state, deals new copies of the configured tasks when a reset has
 * passed, and pays each task once it is done. Start repairs the loaded data, syncs the clock,
 * chooses between dealing and resuming, and only then starts the countdown and the cooldown loop.
 * Dealt and resumed tasks both pass through StartDayTasks, whose subscriptions turn progress into
 * saves and a satisfied task into a claim. The limited videos share the same data object: ClaimAds
 * counts and starts a cooldown, and CheckAdsCooldowns ends it.
 */
#include "game/tasks/daily_offers_manager.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/time/daily_reset_countdown.h"
#include "game/services/time/safe_time_service.h"
#include "game/services/time/wrong_clock.h"
#include "game/tokens/tokens_manager.h"

namespace game {

namespace {
// It equals the TimerFinish of a new AdsOfferState, so a fresh entry reads as having no cooldown.
constexpr DateTime Unset;
constexpr double SyncTimeout = 2;  // seconds
// A smaller configured count is raised to this.
constexpr int32_t MinGroupCount = 3;
constexpr int32_t MostClaims = 1'000'000'000;  // A saved count is cut to this, which leaves room to count on.

// Two missing conditions compare as equal, and a missing one differs from one that is present.
const Type* GetClass(const std::shared_ptr<Condition>& condition) {
    return condition ? &condition->GetType() : nullptr;
}

// The map must exist by now. A count of -5 becomes 0, and 2'000'000'000 becomes 1'000'000'000.
void LimitCounts(DailyOffersManagerData& data) {
    const auto limit = [](int32_t& count) { count = std::clamp(count, 0, MostClaims); };
    limit(data.RewardsClaimedToday);
    limit(data.RewardsClaimedTotal);
    for (auto& [placement, state] : *data.AdsOffers) limit(state.Claimed);
}
}  // namespace

REGISTER(DailyOffersManagerData)
REGISTER(DailyOffersManager)

void AdsOfferState::Describe(Fields<AdsOfferState>& fields) {
    fields("Claimed", &AdsOfferState::Claimed)("TimerFinish", &AdsOfferState::TimerFinish);
}

void DailyOffersManagerData::Describe(Fields<DailyOffersManagerData>& fields) {
    fields("LastResetUtc", &Self::LastResetUtc)("Tasks", &Self::Tasks);
    fields("RewardsClaimedToday", &Self::RewardsClaimedToday)("RewardsClaimedTotal", &Self::RewardsClaimedTotal);
    // These names stay described so that MigrateGemCounter can pick up what an older save holds.
    fields("AdsGemClaimed", &Self::AdsGemClaimed)("AdsGetTimerfinish", &Self::AdsGetTimerfinish);
    fields("AdsOffers", &Self::AdsOffers);
}

void DailyOffersManager::Construct(Needs needs) {
    needs(_dailyOffersConfig, _objectResolver, _databaseManager, _rewardsManager, _tokensManager);
    _safeTime = Make<SafeTimeService>();
}

// ---- the day

Task<> DailyOffersManager::Start() {
    // When nothing is found, the default data object stays in place, so the code below needs no
    // null check.
    if (auto saved = _databaseManager->Find<DailyOffersManagerData>(_dailyOffersConfig->DailyOffersConfigKey))
        _managerData = std::move(saved);
    // The migration comes first because it creates a missing AdsOffers map, which LimitCounts
    // dereferences.
    MigrateGemCounter();
    LimitCounts(*_managerData);

    const CancelToken token = _loopCts.GetToken();
    // The choice below depends on the time, so the sync goes first. Its result is not used: the
    // steps after it take whatever UtcNow gives.
    co_await _safeTime->TrySyncWithServer(token, TimeSpan::FromSeconds(SyncTimeout));
    // Dispose may have cancelled the token during the wait. A disposed manager must not start a
    // countdown.
    token.Check();
    const DateTime last = GetLastReset();
    // An earlier stored reset means that a new day has begun. The second test covers a stored time
    // that came from a clock set wrongly. Otherwise the saved tasks go on.
    if (_managerData->LastResetUtc < last || IsFromWrongClock(_managerData->LastResetUtc, last))
        ResetDailyOffers(last);
    else
        LoadTasks();
    CheckAdsCooldowns();

    _countdown = Make<DailyResetCountdown>([this](CancelToken stop) { return _safeTime->GetUtcNow(stop); }, ResetHour(),
                                           ResetMinute());
    _countdownSubscriptions.Add(_countdown->Tick.Subscribe([this](TimeSpan left) { TimeLeftChanged.Raise(left); }));
    _countdownSubscriptions.Add(_countdown->ResetReached.Subscribe([this] {
        // A clock that was set back and forward again reaches a day that has already been dealt.
        if (const DateTime last = GetLastReset(); last != _managerData->LastResetUtc) ResetDailyOffers(last);
    }));
    _countdown->Start();
    // The loop is detached and uses this object, so it must end through the token that Dispose
    // cancels.
    WatchAdsCooldowns(token).Forget();
}

// The countdown is still null when Dispose comes while Start is waiting for the sync.
void DailyOffersManager::Dispose() {
    if (_countdown) _countdown->Stop();
    _countdownSubscriptions.Unsubscribe();
    _loopCts.Cancel();
}

// It is computed from the clock at each call, so calls before and after a reset differ. Code that
// needs one consistent value keeps it in a local.
DateTime DailyOffersManager::GetLastReset() const {
    return DailyResetCountdown::GetLastResetUtc(_safeTime->UtcNow(), ResetHour(), ResetMinute());
}

void DailyOffersManager::Save() const {
    _databaseManager->ProvideByQueue(_dailyOffersConfig->DailyOffersConfigKey, _managerData);
}

void DailyOffersManager::ResetDailyOffers(DateTime lastReset) {
    _managerData->LastResetUtc = lastReset;
    Log::Info(Format("ResetDailyOffers {0}", lastReset.ToText()));

    // The old handlers go first, so that stopping the tasks and removing the tokens can't trigger
    // a progress save or a claim for the old day.
    _taskSubscriptions = {};
    for (const TaskPtr& task : Tasks())
        if (task) task->Dispose();
    // Removes the whole amount held, and skips a token of which there is none.
    const auto clear = [this](const TokenRef& token) {
        if (const int count = _tokensManager->GetTokenAmount(token); count > 0)
            _tokensManager->UnregisterToken(token, count);
    };
    std::ranges::for_each(_dailyOffersConfig->DailyTokens, clear);
    clear(_dailyOffersConfig->BonusRewardsUnlockToken);

    // RewardsClaimedTotal stays, because DailyReward chooses its stage by it.
    _managerData->RewardsClaimedToday = 0;
    // A resting placement keeps its count. With a limit of 5, one at 5 with three hours left stays
    // at 5 until its cooldown ends, while one at 3 without a timer goes back to 0.
    for (auto& [placement, state] : *_managerData->AdsOffers)
        if (state.TimerFinish == Unset) state.Claimed = 0;

    // Copies are dealt because each has conditions of its own. Progress therefore never lands in
    // the config's tasks.
    TaskList& tasks = _managerData->Tasks.emplace();
    for (const auto& entry : _dailyOffersConfig->Datas()) tasks.push_back(Make<Tasks::Task>(entry->GetTask()));
    // Listeners of the reset event already find the new list started. The save comes last and
    // holds the new tasks, the cleared counters and LastResetUtc together.
    StartDayTasks();
    OnDailyTasksReset.Raise();
    Save();
}

void DailyOffersManager::ResetAllTimers() {
    ResetDailyOffers(GetLastReset());
    // The loop runs over a copy of the map, since FinishAdsCooldown writes to the real one and
    // raises events. Entries without a running timer are cleared as well.
    for (const auto& [placement, state] : Map(*_managerData->AdsOffers)) FinishAdsCooldown(placement);
}

// ---- the chests

const TaskList& DailyOffersManager::Tasks() const {
    // The shared empty list lets callers loop without asking whether tasks have been dealt.
    static const TaskList none;
    return _managerData->Tasks ? *_managerData->Tasks : none;
}

void DailyOffersManager::LoadTasks() {
    if (!_managerData->Tasks) return;
    // Saved tasks that no longer fit the config are replaced by a new deal, which also clears the
    // day's counters. ResetDailyOffers starts the new tasks itself, hence the return.
    if (!DoTasksMatchConfig()) return ResetDailyOffers(GetLastReset());
    StartDayTasks();
    // The game may have ended between the save of a task that was done and the save of its claim.
    for (const TaskPtr& task : Tasks()) TryClaimTask(task);
}

// Compares the number of tasks, their order and the classes of their conditions. A changed reward
// or target number alone does not count as a mismatch, so the saved copies stay in use.
bool DailyOffersManager::DoTasksMatchConfig() const {
    return std::ranges::equal(Tasks(), _dailyOffersConfig->Datas(), [](const TaskPtr& saved, const auto& entry) {
        const Tasks::Task& authored = entry->GetTask();
        return saved && GetClass(saved->CompleteCondition()) == GetClass(authored.CompleteCondition()) &&
               GetClass(saved->AppearanceCondition()) == GetClass(authored.AppearanceCondition());
    });
}

// The handlers capture the shared pointer because the task's events pass a plain reference, while
// the manager's events pass a TaskPtr.
void DailyOffersManager::StartDayTasks() {
    StartTasks(Tasks(), *_objectResolver);
    for (const TaskPtr& task : Tasks()) {
        _taskSubscriptions.Add(task->OnProgressChanged.Subscribe([this, task](Tasks::Task&, int32_t value) {
            OnTaskProgressChanged.Raise(task, value);
            Save();
        }));
        // Listeners hear of the finished task before it is claimed.
        _taskSubscriptions.Add(task->OnSatisfied.Subscribe([this, task](Tasks::Task&) {
            OnTaskSatisfied.Raise(task);
            TryClaimTask(task);
        }));
        _taskSubscriptions.Add(task->OnAppeared.Subscribe([this, task](Tasks::Task&) { OnTaskAppeared.Raise(task); }));
        // A group of conditions has no single value to report, so its progress is only saved.
        _taskSubscriptions.Add(task->OnMemberCounted.Subscribe([this] { Save(); }));
    }
}

void DailyOffersManager::TryClaimTask(const TaskPtr& task) {
    // LoadTasks and the OnSatisfied handler can both get here for one task. This check keeps the
    // second call from paying again.
    if (!task->CanBeClaimed()) return;
    Log::Info(Format("ClaimTask {0} IsClaimed: {1} IsAccessible:{2}", task->Id().ToText(), task->IsClaimed(),
                     task->IsAccessible()));
    // The grant, the claimed flag and the counters belong together. Keeping one without the others
    // could lose a reward or pay it twice.
    _databaseManager->ProvideTogether([&] {
        // The grant starts before the counters rise, since DailyReward reads RewardsClaimedTotal:
        // the first claim uses stage 0, not 1.
        _rewardsManager->TryReceive(task->Reward(), InventoryRewardSource()).Forget();
        task->Claim();
        AnimationsBlockedByClaiming = true;
        ++_managerData->RewardsClaimedToday;
        ++_managerData->RewardsClaimedTotal;
        OnTaskRewardClaimed.Raise(task);
        Save();
    });
}

// The floor of 1 keeps the division and remainder in IsBonusRewardUnlockRequired away from zero.
int32_t DailyOffersManager::RewardsPerGroup() const { return std::max(_dailyOffersConfig->RewardsPerGroup, 1); }

int32_t DailyOffersManager::RewardGroupCount() const {
    return std::max(_dailyOffersConfig->ABTestRewardGroupCount, MinGroupCount);
}

// Counts the groups beyond the free one. With three groups, 5 tokens give 2.
int32_t DailyOffersManager::UnlockedBonusRewardGroups() const {
    const int32_t tokens = _tokensManager->GetTokenAmount(_dailyOffersConfig->BonusRewardsUnlockToken);
    return std::clamp(tokens, 0, RewardGroupCount() - 1);
}

// Groups count from 0, and group 0 is open without a token. One token opens group 1.
bool DailyOffersManager::IsRewardGroupUnlocked(int32_t group) const {
    return group >= 0 && group <= UnlockedBonusRewardGroups();
}

// True only at the border of a locked group. With three groups of 3 and no token, it holds after 3
// claims but not after 4. With one token it holds after 6, and after all 9 it is false.
bool DailyOffersManager::IsBonusRewardUnlockRequired() const {
    const int32_t claimed = RewardsClaimedToday();
    return claimed > 0 && claimed < TotalDailyRewards() && claimed % RewardsPerGroup() == 0 &&
           !IsRewardGroupUnlocked(claimed / RewardsPerGroup());
}

// The check keeps tokens from being added before the player has reached a locked group.
bool DailyOffersManager::UnlockNextBonusRewardGroup() {
    if (!IsBonusRewardUnlockRequired()) return false;
    _tokensManager->RegisterToken(_dailyOffersConfig->BonusRewardsUnlockToken);
    return true;
}

bool DailyOffersManager::IsBonusRewardsUnlockToken(const TokenRef& token) const {
    return token == _dailyOffersConfig->BonusRewardsUnlockToken;
}

// ---- the limited videos

std::string_view DailyOffersManager::GemAdsPlacement() const {
    const RewardedAdsPrice* price = _dailyOffersConfig->GemAdsPrice();
    return price ? std::string_view(price->Placement()) : std::string_view();
}

bool DailyOffersManager::IsLimitedAdsPlacement(std::string_view placement) const {
    const RewardedAdsPrice* bricks = _dailyOffersConfig->BrickAdsPrice();
    // An empty placement is refused even if the brick price has an empty one.
    return IsGemPlacement(placement) || (!placement.empty() && bricks && placement == bricks->Placement());
}

int32_t DailyOffersManager::GetAdsClaimed(std::string_view placement) const {
    // Find is used so that a mere question adds no entry to the map.
    const AdsOfferState* state = placement.empty() ? nullptr : _managerData->AdsOffers->Find(placement);
    return state ? state->Claimed : 0;
}

bool DailyOffersManager::IsAdsOfferAvailable(const RewardedAdsPrice* price) const {
    // With a limit of 3, counts 0 to 2 are available and 3 is not.
    return price && (price->UseLimit() == 0 || GetAdsClaimed(price->Placement()) < price->UseLimit());
}

bool DailyOffersManager::IsHardCurrencyAdsOfferAvailable() const {
    const RewardedAdsPrice* price = _dailyOffersConfig->GemAdsPrice();
    return AdsGemClaimed() < (price ? price->UseLimit() : 0);
}

void DailyOffersManager::ClaimAds(const RewardedAdsPrice* price) {
    if (!price || !IsLimitedAdsPlacement(price->Placement())) return;
    const std::string& placement = price->Placement();
    AdsOfferState& state = (*_managerData->AdsOffers)[placement];
    // With a limit of 3, the first two videos leave the timer unset and the third starts eight
    // hours of rest. With a limit of 0 the raised count doesn't match, so no cooldown starts.
    const bool isLimitReached = ++state.Claimed == price->UseLimit();
    state.TimerFinish = isLimitReached ? _safeTime->UtcNow() + AdsOfferCooldown : Unset;
    if (isLimitReached) {
        OnAdsOfferTimeStarted.Raise(placement);
        if (IsGemPlacement(placement)) OnHardCurrencyAdsOfferTimeStarted.Raise();
    }
    if (IsGemPlacement(placement)) _tokensManager->RegisterToken(Constants::ShopFreeGemsTokenId);
    Save();
}

Task<> DailyOffersManager::WatchAdsCooldowns(CancelToken token) {
    while (true) {
        // The check precedes the wait, so the first pass needs no extra second. Cancelling the
        // token ends the loop at the wait.
        CheckAdsCooldowns();
        co_await Seconds(1, token);
    }
}

void DailyOffersManager::CheckAdsCooldowns() {
    const DateTime now = _safeTime->UtcNow();
    // Finished placements are gathered first, because FinishAdsCooldown writes to the map and
    // raises events, which must not happen while the loop walks it.
    std::vector<std::string> finished;
    for (auto& [placement, state] : *_managerData->AdsOffers) {
        if (state.TimerFinish == Unset) continue;
        // A cooldown can't rightly end later than eight hours from now. A finish that a wrong
        // clock put 20 hours ahead is pulled back to eight.
        if (const DateTime latest = now + AdsOfferCooldown; IsFromWrongClock(state.TimerFinish, latest)) {
            state.TimerFinish = latest;
            Save();
        }
        if (state.TimerFinish <= now) {
            finished.push_back(placement);
            continue;
        }
        AdsOfferTimeLeftChanged.Raise(placement, state.TimerFinish - now);
        if (IsGemPlacement(placement)) HardCurrencyAdsOfferTimeLeftChanged.Raise(state.TimerFinish - now);
    }
    for (const std::string& placement : finished) FinishAdsCooldown(placement);
}

void DailyOffersManager::FinishAdsCooldown(const std::string& placement) {
    Log::Info("OnAdsTimerFinished " + placement);
    (*_managerData->AdsOffers)[placement] = {};
    OnAdsOfferTimeReset.Raise(placement);
    if (IsGemPlacement(placement)) OnHardCurrencyAdsOfferTimeReset.Raise();
    Save();
}

void DailyOffersManager::MigrateGemCounter() {
    DailyOffersManagerData& data = *_managerData;
    // A loaded save may lack the map. Other methods dereference it without a check.
    if (!data.AdsOffers) data.AdsOffers.emplace();
    // Without a gem placement there is no key to move the old values to, so they stay as they are.
    if (GemAdsPlacement().empty() || (data.AdsGemClaimed == 0 && data.AdsGetTimerfinish == Unset)) return;
    data.AdsOffers->Add(std::string(GemAdsPlacement()), {data.AdsGemClaimed, data.AdsGetTimerfinish});
    // Clearing the old members keeps the next start from migrating them again.
    data.AdsGemClaimed = 0;
    data.AdsGetTimerfinish = Unset;
}

}  // namespace game

#pragma once
// The manager runs the daily cycle on the trusted clock. Once a day it deals the tasks of the daily chests, each of which
// pays as soon as it is done, and clears the day's tokens and counters. It also counts the videos of the shop's two
// limited placements, and rests a placement that has reached its limit.
#include <optional>

#include "engine/base/date_time.h"
#include "engine/scene/container.h"
#include "game/tasks/daily_offers_config.h"

namespace game {

class DailyResetCountdown;
class DatabaseManager;
class RewardsManager;
class SafeTimeService;
class TokensManager;

struct AdsOfferState {
    int32_t Claimed = 0;   // videos since the counter was last cleared
    DateTime TimerFinish;  // The cooldown ends at this moment of UTC. It is unset while none runs.
    static void Describe(Fields<AdsOfferState>& fields);
};

class DailyOffersManagerData : public Object {
    REFLECTED(DailyOffersManagerData, Object)
    static void Describe(Fields<DailyOffersManagerData>& fields);

public:
    DateTime LastResetUtc;
    std::optional<TaskList> Tasks;
    int32_t RewardsClaimedToday = 0, RewardsClaimedTotal = 0;
    // Older saves count the gem videos in these two members.
    int32_t AdsGemClaimed = 0;
    DateTime AdsGetTimerfinish;
    std::optional<Map<std::string, AdsOfferState>> AdsOffers{std::in_place};  // by placement
};

class DailyOffersManager : public Object, public IInitializable, public IDisposable {
    REFLECTED(DailyOffersManager, Object, IInitializable, IDisposable)
public:
    static constexpr TimeSpan AdsOfferCooldown{8 * TimeSpan::TicksPerHour};

    void Initialize() override { Start().Forget(); }
    void Dispose() override;

    // ---- the day

    Event<TimeSpan> TimeLeftChanged{Failures::Logged};  // It tells the time to the next reset every second.
    Event<> OnDailyTasksReset{Failures::Logged};

    int32_t ResetHour() const { return _dailyOffersConfig->ResetHour; }
    int32_t ResetMinute() const { return _dailyOffersConfig->ResetMinute; }
    // For developers: it begins the day anew and ends every cooldown.
    void ResetAllTimers();

    // ---- the chests

    Event<const TaskPtr&, int32_t> OnTaskProgressChanged{Failures::Logged};
    Event<const TaskPtr&> OnTaskSatisfied{Failures::Logged};
    Event<const TaskPtr&> OnTaskAppeared{Failures::Logged};
    Event<const TaskPtr&> OnTaskRewardClaimed{Failures::Logged};

    // Every claim sets it, and the menu clears it when the player has seen the claim. Popups wait meanwhile.
    bool AnimationsBlockedByClaiming = false;

    const TaskList& Tasks() const;  // of this day; `Tasks::` is the namespace of the class Task
    int32_t RewardsClaimedToday() const { return _managerData->RewardsClaimedToday; }
    int32_t RewardsClaimedTotal() const { return _managerData->RewardsClaimedTotal; }
    // Does nothing for a task that is not done or is claimed.
    void TryClaimTask(const TaskPtr& task);

    // The day's rewards come in groups. The first is free, and each bonus token opens one more.
    // The game has no such token: DailyRewardController decides which groups are open.
    int32_t RewardsPerGroup() const;
    int32_t RewardGroupCount() const;
    int32_t TotalDailyRewards() const { return RewardsPerGroup() * RewardGroupCount(); }
    int32_t UnlockedBonusRewardGroups() const;
    bool IsRewardGroupUnlocked(int32_t group) const;
    bool IsBonusRewardUnlockRequired() const;
    bool UnlockNextBonusRewardGroup();  // It returns whether an unlock was required.
    bool IsBonusRewardsUnlockToken(const TokenRef& token) const;

    // ---- the limited videos; the first three events pass the placement, and the others are those of the gems

    Event<const std::string&, TimeSpan> AdsOfferTimeLeftChanged{Failures::Logged};
    Event<const std::string&> OnAdsOfferTimeStarted{Failures::Logged};
    Event<const std::string&> OnAdsOfferTimeReset{Failures::Logged};
    Event<TimeSpan> HardCurrencyAdsOfferTimeLeftChanged{Failures::Logged};
    Event<> OnHardCurrencyAdsOfferTimeStarted{Failures::Logged};
    Event<> OnHardCurrencyAdsOfferTimeReset{Failures::Logged};

    std::string_view GemAdsPlacement() const;  // empty when there is none
    bool IsLimitedAdsPlacement(std::string_view placement) const;
    int32_t GetAdsClaimed(std::string_view placement) const;
    int32_t AdsGemClaimed() const { return GetAdsClaimed(GemAdsPlacement()); }
    // A price without a limit is always available.
    bool IsAdsOfferAvailable(const RewardedAdsPrice* price) const;
    // A gems offer without a limit counts as unavailable here.
    bool IsHardCurrencyAdsOfferAvailable() const;
    // Counts one watched video. It does nothing for none or for a placement that isn't limited.
    void ClaimAds(const RewardedAdsPrice* price);
    void GemAdsClaim() { ClaimAds(_dailyOffersConfig->GemAdsPrice()); }

private:
    void Construct(Needs needs);
    Task<> Start();
    Task<> WatchAdsCooldowns(CancelToken token);
    DateTime GetLastReset() const;
    void Save() const;

    void ResetDailyOffers(DateTime lastReset);
    void LoadTasks();
    bool DoTasksMatchConfig() const;
    void StartDayTasks();

    void MigrateGemCounter();
    void CheckAdsCooldowns();
    void FinishAdsCooldown(const std::string& placement);
    bool IsGemPlacement(std::string_view placement) const {
        return !placement.empty() && placement == GemAdsPlacement();
    }

    const DailyOffersConfig* _dailyOffersConfig = nullptr;
    Container* _objectResolver = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    TokensManager* _tokensManager = nullptr;

    std::shared_ptr<DailyOffersManagerData> _managerData = Make<DailyOffersManagerData>();
    std::shared_ptr<SafeTimeService> _safeTime;
    std::shared_ptr<DailyResetCountdown> _countdown;
    CancelSource _loopCts;
    Subscriptions _countdownSubscriptions, _taskSubscriptions;
};

}  // namespace game

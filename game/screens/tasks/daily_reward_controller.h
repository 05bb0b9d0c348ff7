#pragma once
// The panel of the daily chests on the home screen. DailyOffersManager pays a chest as soon as its duel is won, and the
// panel replays that. The chests come in three groups, and a video opens the second and the third for the day. Each such
// unlock is a daily task too, so the manager counts it among the day's rewards.
#include "game/tasks/task.h"
#include "game/tokens/tokens_config.h"
#include "game/ui/buttons/button.h"

namespace engine {
class AlphaGroup;
class ClipPlayer;
}  // namespace engine

namespace game {

class AdvertisementManager;
class ArenaManager;
class ConnectionManager;
class DailyOffersManager;
class DailyTaskRewardView;
class TokensManager;

class DailyRewardController : public Component {
    REFLECTED(DailyRewardController, Component)
    static void Describe(Fields<DailyRewardController>& fields);

public:
    Event<bool> OnRewardVideoWatched;  // It tells whether the video was completed.

    void RefreshView();  // the shown slots, and then all that UpdateView does
    void UpdateView();   // the labels, the groups and the offer of the video
    // Shows the notice about the missing connection for a moment, in place of the panel.
    void NoInternetFindOpponent();

    bool IsRewardGroupUnlocked(int32_t group) const;
    // The unlock of a group is due when exactly so many rewards have been claimed today.
    int32_t GetUnlockThreshold(int32_t group) const;
    bool IsBonusUnlockRequired(int32_t claimed) const;
    int32_t GetUnlockedBonusGroupCount() const;
    // Returns how many of the claimed rewards were unlocks.
    int32_t GetClaimedAdTaskCount(int32_t claimed, int32_t groupCount) const;

protected:
    void OnEnable() override;
    void OnUpdate() override { ReleaseUnseenClaim(); }
    void OnDisable() override;

private:
    void Construct(Needs needs, Container& container);
    void Subscribe();
    void ReadUnlockTokens();
    int32_t Claimed() const;
    std::vector<DailyTaskRewardView*> GetShownSlots() const;

    Task<> UpdateViewAsync(int updateVersion, int enableVersion);
    Task<> WaitForClaimReplay();
    void ShowGroup(int32_t claimed);
    void ReleaseUnseenClaim();

    Task<> Check(CancelToken token);
    void ShowAdAvailability();
    void WatchAd();
    void HandleVideoWatched(bool isCompleted);
    void HandleTokenRegistered(const TokenRef& token, int amount);
    void HandleTaskClaimed(const Tasks::Task& task);
    void LogState(std::string_view source) const;

    Task<> CheckConnection(int enableVersion);
    void ShowConnected(bool isConnected);
    Task<> HideNoticeLater(CancelToken token);

    Ref<SceneObject> _rewardsObject, _bonusRewardsObject, _secondBonusRewardsObject;  // the three groups of slots
    Ref<SceneObject> _watchAdObject;                                                  // the whole offer of a video
    Ref<SceneObject> _adObject, _watchAdNotAvailableObject;
    Ref<Button> _watchAdButton;
    Ref<Button> _rewardClaimedButton;  // It is shown once all chests of the day are won.
    TokenRef _showWatchAdToken, _showSecondWatchAdToken;
    Ref<Label> _timerText, _arenaText, _winsText;
    Ref<ClipPlayer> _connectionPanel, _noConnectionPanel;
    Ref<AlphaGroup> _connectionPanelGroup, _noConnectionPanelGroup;
    std::shared_ptr<IBehaviour> _showWatchAdbehaviour;  // or none

    bool _firstBonusUnlocked = false, _secondBonusUnlocked = false;
    // Work that has waited compares these with the values that it began with, and ends when they have changed.
    int _enableVersion = 0, _updateViewVersion = 0;
    CancelSource _cancellationTokenSource;  // of the running notice

    DailyOffersManager* _dailyOffersManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;
    ConnectionManager* _connectionManager = nullptr;
};

}  // namespace game

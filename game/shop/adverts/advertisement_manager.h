#pragma once
// The game's one door to adverts: when one may come between duels, and what watching one earns.
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/items/inventories/placement_info.h"

namespace game {

class AdvertisementManagerData;
class DatabaseManager;
class InventoriesManager;
class PurchaseProtection;
class RewardedAdClaimData;
class RewardsManager;
class TimerManager;
class TokensManager;

class AdvertisementManager : public Object, public IInitializable, public IDisposable {
    REFLECTED(AdvertisementManager, Object, IInitializable, IDisposable)
public:
    using Completion = std::function<void(bool)>;  // may be none

    // For testers: videos count as watched, and nothing comes between duels.
    bool SkipRV = false;
    bool SkipInterstitial = false;

    // The menu is to offer a game without adverts; whoever does so clears it.
    bool NoAdsPopupShow = false;
    Event<> OnNoAdsCounterSatisfy{Failures::Logged};  // the first advert between duels of this run is over

    void Initialize() override;
    void Dispose() override;

    // Between duels. `completion` is told whether it was shown, and isn't called when it isn't time for one.
    void ShowInterstitial(Completion completion, bool ignoreConditions, const std::string& type);
    // Whether the game without adverts is on sale, which it is from the first interstitial on.
    bool IsNoAdButtonAvailable() const;

    bool IsAdRewardsAvailable() const;
    // The same question for views that ask it again and again.
    std::function<bool()> CheckingAdRewardsAvailable() const;
    // `completion` is told whether it was watched.
    void ShowRewardedVideo(Completion completion, const std::string& type);

    // A video for items. The player gets them exactly once when he has earned them, even if the game ends meanwhile.
    // `completion` is told whether he has them, when the video is closed.
    void ShowRewardedVideoForItemReward(int32_t itemId, int32_t amount, PlacementInfo placement, Completion completion,
                                        const std::string& type);
    bool IsItemRewardedAdInProgress() const { return _activeRewardedAd.has_value(); }

private:
    // The item claim whose video is running. The reward and the dismissal may be reported in either order.
    struct RewardedAdFlow {
        Completion callback;
        std::string claimId;
        bool isSettlementStarted = false;
        bool isSettlementFinished = false;
        bool hasSettlementSucceeded = false;
        bool isDismissed = false;
    };

    void Construct(Needs needs);
    void CompleteInterstitial(bool isShown);
    static Task<> PlayRewardedVideo(Completion completion, std::string type);

    bool CanClaim(int32_t amount) const;
    // Whether the active flow belongs to the pending claim and hasn't begun to settle it.
    bool CanStartSettlement() const;
    void HandleRewardReceived(const std::string& adUnitId);
    void HandleDismissal(bool isCompleted);
    void ConfirmAndSettle();
    void TryFinishFlow();
    void FinishFlow(bool hasItems);
    // Grants what is still missing of the pending claim and clears the claim, in one save. After false or an exception
    // the claim is still owed.
    bool SettlePendingClaim();
    Task<> RecoverConfirmedClaim();
    void SaveNow();

    TimerManager* _timerManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    PurchaseProtection* _protection = nullptr;

    std::shared_ptr<AdvertisementManagerData> _managerData;
    int _interstitialCounter = 0;  // shown in this run
    std::optional<RewardedAdFlow> _activeRewardedAd;
    Subscription _onToken, _onRewardReceived;
};

}  // namespace game

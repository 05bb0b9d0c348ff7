#pragma once
// Adverts: when one may come between duels, and what watching one earns.
#include <functional>
#include <memory>
#include <string>

#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/items/placement_info.h"

namespace game {

struct AdvertisementManagerData;
class DatabaseManager;
class PurchaseProtection;
class RewardsManager;
class TimerManager;
class TokensManager;

class AdvertisementManager : public Object, public IInitializable {
    REFLECTED(AdvertisementManager, Object, IInitializable)
public:
    using Completion = std::function<void(bool)>;  // may be none

    // For testers: videos count as watched, and nothing comes between duels.
    bool SkipRV = false;
    bool SkipInterstitial = false;

    // The menu is to offer a game without adverts; whoever does so clears it.
    bool NoAdsPopupShow = false;
    Event<> OnNoAdsCounterSatisfy;  // the first advert between duels of this run is over

    void Initialize() override;

    // Between duels. `completion` is told whether it was shown, and isn't called when it isn't time for one.
    void ShowInterstitial(Completion completion, bool ignoreConditions, const std::string& type);
    // Whether the game without adverts is on sale: from the first one on.
    bool IsNoAdButtonAvailable() const;

    bool IsAdRewardsAvailable() const;
    // `completion` is told whether it was watched.
    void ShowRewardedVideo(Completion completion, const std::string& type);

    // A video for items. The player gets them once he has earned them, over any end of the game, and exactly once.
    // `completion` is told whether he has them, when the video is closed.
    void ShowRewardedVideoForItemReward(int32_t itemId, int32_t amount, PlacementInfo placement, Completion completion,
                                        const std::string& type);
    bool IsItemRewardedAdInProgress() const { return _isClaiming; }

private:
    void Construct(TimerManager& timers, DatabaseManager& saves, TokensManager& tokens, RewardsManager& rewards,
                   PurchaseProtection& protection);
    void CompleteInterstitial(bool isShown);
    bool CanClaim(int32_t amount) const;
    Task<> Watch(Completion completion, std::string type);
    // Grants the claim that was earned; false when that failed, and then it is still owed.
    bool Settle();
    Task<> SettleLater();
    void SaveNow();

    TimerManager* _timers = nullptr;
    DatabaseManager* _saves = nullptr;
    TokensManager* _tokens = nullptr;
    RewardsManager* _rewards = nullptr;
    PurchaseProtection* _protection = nullptr;

    std::shared_ptr<AdvertisementManagerData> _record;
    int _interstitials = 0;  // of this run
    bool _isClaiming = false;
    Subscription _onToken;
};

}  // namespace game

#pragma once
// Pays a RewardedAdsPrice by showing a video, and counts the uses of a limited placement.
#include <string>

#include "engine/base/event.h"
#include "game/items/prices/purchases_manager.h"

namespace game {

class AdvertisementManager;
class DailyOffersManager;

class AdsPriceStatus : public IPriceStatus {
    REFLECTED(AdsPriceStatus, IPriceStatus)
public:
    std::string PriceText;  // the uses that are left and the limit: "2/3"
    bool IsAvailableToPurchase = false;
};

class RewardedAdPriceHandler : public PriceHandler {
    REFLECTED(RewardedAdPriceHandler, PriceHandler)
public:
    RewardedAdPriceHandler() : PriceHandler(TypeOf<RewardedAdsPrice>()) {}

    // The video of a price has closed. The argument tells whether it was watched; its use is already counted.
    Event<bool> OnRewardVideoWatched{Failures::Logged};

    void Initialize() override;
    std::shared_ptr<IPriceStatus> GetPriceStatus(const IPrice& price, InventoryPurchaseSource source) override;
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    // Ends when the video has closed. A payment during another one is refused, because one video would pay both.
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

private:
    void Construct(Needs needs) { needs(_dailyOffersManager, _advertisementManager); }
    void CompleteReward(bool isCompleted);

    DailyOffersManager* _dailyOffersManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;

    std::shared_ptr<RewardedAdsPrice> _currentRewardedAdsPrice;  // none while nothing is being paid
    bool _isWatchedRewardVideo = false;                          // the payment waits for the video to close
    bool _isWatchedRewardVideoComplete = false;
    Subscription _onVideoWatched;
};

}  // namespace game

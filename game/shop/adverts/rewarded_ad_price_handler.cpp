/*
 * Takes a watched video as payment for a price. TryPurchase marks the payment as running and asks
 * AdvertisementManager for a video; the answer is raised through OnRewardVideoWatched to
 * CompleteReward, which ends the wait and counts the advert against a limited placement.
 * Initialize must have subscribed before the first purchase, or nothing would end that wait.
 */
#include "game/shop/adverts/rewarded_ad_price_handler.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tasks/daily_offers_manager.h"

namespace game {
REGISTER(AdsPriceStatus)
REGISTER(RewardedAdPriceHandler)

void RewardedAdPriceHandler::Initialize() {
    _onVideoWatched = OnRewardVideoWatched.Subscribe([this](bool isCompleted) { CompleteReward(isCompleted); });
}

std::shared_ptr<IPriceStatus> RewardedAdPriceHandler::GetPriceStatus(const IPrice& price, InventoryPurchaseSource) {
    const auto* adsPrice = Cast<RewardedAdsPrice>(&price);
    if (!adsPrice) return nullptr;
    const int32_t limit = adsPrice->UseLimit();
    const auto status = Make<AdsPriceStatus>();
    // Shows what is left: 2 claimed of 5 gives 3/5.
    status->PriceText = Format("{0}/{1}", limit - _dailyOffersManager->GetAdsClaimed(adsPrice->Placement()), limit);
    status->IsAvailableToPurchase = _dailyOffersManager->IsAdsOfferAvailable(adsPrice);
    return status;
}

Task<bool> RewardedAdPriceHandler::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource) {
    Log::Info(Format("Can purchase {0}", price ? price->ToText() : ""));
    const auto* adsPrice = Cast<RewardedAdsPrice>(price.get());
    if (!adsPrice) co_return false;
    // A limit of 0 means no limit here, so the daily count isn't asked.
    if (adsPrice->UseLimit() == 0) co_return true;
    Log::Info(Format("Can purchase {0} - {1}/{2}", adsPrice->Placement(),
                     _dailyOffersManager->GetAdsClaimed(adsPrice->Placement()), adsPrice->UseLimit()));
    co_return _dailyOffersManager->IsAdsOfferAvailable(adsPrice);
}

Task<bool> RewardedAdPriceHandler::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource) {
    const std::shared_ptr<RewardedAdsPrice> adsPrice = Cast<RewardedAdsPrice>(price);
    if (!adsPrice || _currentRewardedAdsPrice) co_return false;
    _currentRewardedAdsPrice = adsPrice;
    // Both flags are set before the video, since with SkipRV its answer arrives inside
    // ShowRewardedVideo.
    _isWatchedRewardVideo = true;
    _isWatchedRewardVideoComplete = false;
    // Clears the price on every way out, including an exception; otherwise the check above would
    // refuse each later payment.
    const ScopeGuard paymentEnds([this] { _currentRewardedAdsPrice.reset(); });

    if (adsPrice->IsFree()) {
        // A free price skips the video but still counts against a limited placement.
        CompleteReward(true);
        co_return true;
    }
    _advertisementManager->ShowRewardedVideo([this](bool isCompleted) { OnRewardVideoWatched.Raise(isCompleted); },
                                             adsPrice->Placement());
    if (_isWatchedRewardVideo) co_await Until([this] { return !_isWatchedRewardVideo; });
    co_return _isWatchedRewardVideoComplete;
}

void RewardedAdPriceHandler::CompleteReward(bool isCompleted) {
    _isWatchedRewardVideoComplete = isCompleted;
    _isWatchedRewardVideo = false;
    // The wait is over even for a video that wasn't completed; only a completed one is counted.
    if (!isCompleted || !_currentRewardedAdsPrice) return;
    const std::string& placement = _currentRewardedAdsPrice->Placement();
    if (!_dailyOffersManager->IsLimitedAdsPlacement(placement)) return;
    Log::Info(Format("Complete video Reward {0} {1}", placement, _dailyOffersManager->GetAdsClaimed(placement)));
    _dailyOffersManager->ClaimAds(_currentRewardedAdsPrice.get());
}

}  // namespace game

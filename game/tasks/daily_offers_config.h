#pragma once
// The config of the daily cycle: when a day begins, its chests, and the two offers whose videos are limited.
#include "game/shop/offers/offers_config.h"
#include "game/tasks/task.h"
#include "game/tokens/tokens_config.h"

namespace game {

class DailyOfferData : public AttributableScriptableData {
    REFLECTED(DailyOfferData, AttributableScriptableData)
    static void Describe(Fields<DailyOfferData>& fields);

public:
    Tasks::Task& GetTask() const { return *_task; }  // It has the id of its entry.

private:
    void AfterRead();

    TaskPtr _task;
};

// The entries stand in the order of the day's tasks.
class DailyOffersConfig : public BaseConfigWithIds<DailyOfferData> {
    REFLECTED(DailyOffersConfig, BaseConfigWithIds<DailyOfferData>)
    static void Describe(Fields<DailyOffersConfig>& fields);

public:
    int32_t ResetHour = 0, ResetMinute = 0;  // UTC
    std::string DailyOffersConfigKey = "DailyOffers";
    std::vector<TokenRef> DailyTokens;  // Every reset takes these away.
    TokenRef BonusRewardsUnlockToken;   // Its count is the number of bonus groups that are open.
    int32_t RewardsPerGroup = 5;
    int32_t ABTestRewardGroupCount = 3;
    Ref<OfferData> HardCurrencyAdsOffer, BrickAdsOffer;

    // Each returns none unless its offer is paid with a video.
    const RewardedAdsPrice* GemAdsPrice() const;
    const RewardedAdsPrice* BrickAdsPrice() const;

private:
    void AfterRead();
};

}  // namespace game

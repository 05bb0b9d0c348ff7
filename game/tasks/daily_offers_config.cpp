/*
 * Reads the daily config and checks it once it is read. Bad data ends the reading with a
 * FormatError, so later code can use the reset time and the tasks without checking them again.
 */
#include "game/tasks/daily_offers_config.h"

#include "engine/base/register.h"

namespace game {

REGISTER(DailyOfferData)
void DailyOfferData::Describe(Fields<DailyOfferData>& fields) { FIELDS(_task); }

void DailyOfferData::AfterRead() {
    // GetTask dereferences _task without a check, so an entry that lacks one has to be refused
    // here.
    if (!_task) throw FormatError("a daily offer needs a _task");
}

REGISTER(DailyOffersConfig)
void DailyOffersConfig::Describe(Fields<DailyOffersConfig>& fields) {
    FIELDS(ResetHour, ResetMinute, DailyOffersConfigKey, DailyTokens, BonusRewardsUnlockToken, RewardsPerGroup);
    FIELDS(ABTestRewardGroupCount, HardCurrencyAdsOffer, BrickAdsOffer);
}

void DailyOffersConfig::AfterRead() {
    // Accepts 0:00 to 23:59. Midnight has to be written as 0:00, since an hour of 24 is refused.
    if (ResetHour < 0 || ResetHour > 23 || ResetMinute < 0 || ResetMinute > 59)
        throw FormatError("ResetHour and ResetMinute are no time of the day");
    for (const auto& entry : Datas()) entry->GetTask().SetId(entry->Id());
}

// Null covers two cases: no offer is set, or its price is of another kind.
static const RewardedAdsPrice* GetAdsPrice(const Ref<OfferData>& offer) {
    return offer ? Cast<RewardedAdsPrice>(offer->Price().get()) : nullptr;
}

const RewardedAdsPrice* DailyOffersConfig::GemAdsPrice() const { return GetAdsPrice(HardCurrencyAdsOffer); }
const RewardedAdsPrice* DailyOffersConfig::BrickAdsPrice() const { return GetAdsPrice(BrickAdsOffer); }

}  // namespace game

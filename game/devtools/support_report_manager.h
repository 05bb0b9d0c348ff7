#pragma once
#include <string>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

// This is a placeholder for the service that will collect the report that a player sends to the support.
class SupportReportManager : public Object {
    REFLECTED(SupportReportManager, Object)
public:
    // Does nothing yet: no report exists that could hold the purchase. The shop already calls it after each purchase
    // with real money. `isRestored` is true when the purchase arrived outside a purchase flow that the player began.
    void RecordRealMoneyPurchase(const std::string& productId, int32_t softCurrencyBefore, int32_t softCurrencyAfter,
                                 int32_t hardCurrencyBefore, int32_t hardCurrencyAfter, bool isRewardGranted,
                                 bool isRestored);
};

}  // namespace game

#pragma once
#include <string>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

// What a player sends when he reports a problem.
class SupportReportManager : public Object {
    REFLECTED(SupportReportManager, Object)
public:
    // Somebody paid real money. `isRestored`: not within the purchase that the player began.
    void RecordRealMoneyPurchase(const std::string& productId, int32_t softCurrencyBefore, int32_t softCurrencyAfter,
                                 int32_t hardCurrencyBefore, int32_t hardCurrencyAfter, bool isRewardGranted,
                                 bool isRestored);
};

}  // namespace game

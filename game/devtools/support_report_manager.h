#pragma once
#include <string>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

// What a player sends when he reports a problem.
class SupportReportManager : public Object {
    REFLECTED(SupportReportManager, Object)
public:
    struct Currencies {
        int32_t SoftCurrency = 0;
        int32_t HardCurrency = 0;
    };

    // Somebody paid real money. `isRestored`: not within the purchase that the player began.
    void RecordRealMoneyPurchase(const std::string& productId, Currencies before, Currencies after, bool isGranted,
                                 bool isRestored);
};

}  // namespace game

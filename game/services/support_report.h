#pragma once
// What the shop and the screens need of the support report (game/devtools/report), which stands above them.
#include <cstdint>
#include <string>

#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

// What the player has entered into the form.
struct SupportReportData {
    std::string UserName, UserEmail, UserDescription;
    std::string UserScreenshotPath;  // It is empty when he has attached no picture.
};

enum class ReportOutcome : uint8_t {
    Sent,
    Failed,      // The service refused it or didn't answer in time.
    NotWritten,  // Its files could not be written, mostly because the phone is full.
    NoAddress,   // This build has nowhere to send it.
    Busy,        // Another report is still on its way.
};

class ISupportReport {
public:
    virtual ~ISupportReport() = default;

    // It never throws, and goes on when nobody waits for it any more.
    virtual Task<ReportOutcome> SubmitReport(SupportReportData userReport) = 0;
    // `isRestored` is true when the purchase arrived outside a purchase flow that the player began.
    virtual void RecordRealMoneyPurchase(const std::string& productId, int32_t softCurrencyBefore,
                                         int32_t softCurrencyAfter, int32_t hardCurrencyBefore,
                                         int32_t hardCurrencyAfter, bool isRewardGranted, bool isRestored) = 0;
};

}  // namespace game

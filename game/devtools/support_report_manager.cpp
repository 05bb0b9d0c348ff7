#include "game/devtools/support_report_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(SupportReportManager)

// Reports can't be sent yet.
void SupportReportManager::RecordRealMoneyPurchase(const std::string&, int32_t, int32_t, int32_t, int32_t, bool, bool) {
}

}  // namespace game

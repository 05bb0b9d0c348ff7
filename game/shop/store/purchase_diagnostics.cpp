/*
 * Builds the log line for one stage of a store purchase out of named fields, with the stage in
 * `path`.
 */
#include "game/shop/store/purchase_diagnostics.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/strings.h"

namespace game {

std::string DescribePurchase(std::string_view path, std::string_view productId, std::string_view transactionId,
                             bool isRewarded, std::string_view more) {
    // A blank id is written as a word, so that the field stays visible: a blank transaction gives
    // "transactionId=empty".
    const auto orEmpty = [](std::string_view id) { return engine::IsBlank(id) ? "empty" : id; };
    // No separator stands before {5}, which is why `more` has to bring its own.
    return engine::Format(
        "[PurchaseProtection] IAP diagnostic; path={0}; productId={1}; transactionId={2}; rewarded={3}; "
        "sessionSeconds={4:F1}{5}",
        path, orEmpty(productId), orEmpty(transactionId), isRewarded, engine::Clock::Current().GetRealTime(), more);
}

}  // namespace game

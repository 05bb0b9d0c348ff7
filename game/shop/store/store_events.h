#pragma once
// What the store tells and is told through the EventsManager.
#include <string>

namespace game {

// A purchase in the store has begun (false) or ended (true).
struct PurchaseCompleteEvent {
    bool Complete;
};

// The player wants back what he once bought for good.
struct RestorePurchasesRequestEvent {};

// What was bought in the store under this product id has arrived.
struct ReceiveInAppContentEvent {
    std::string InAppId;
};

}  // namespace game

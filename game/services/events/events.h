#pragma once
// What is told through the EventsManager.
#include <cstdint>
#include <string>

namespace game {

// The player has won a duel.
struct GameWonEvent {};

// The buttons of the main menu that are locked at first.
enum class ButtonsKey : int32_t { Shop, Leagues, Wall, DailyTasks };

struct ButtonUnlockEvent {
    ButtonsKey ButtonKey;
};

// The player looks through his scope, or no longer.
struct AimingActiveEvent {
    bool IsActive;
};

// The customization window has opened or closed.
struct OpenCustomizationWindowEvent {
    bool IsOpen;
};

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

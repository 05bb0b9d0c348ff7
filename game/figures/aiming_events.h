#pragma once
// What aiming tells through the EventsManager.

namespace game {

// The player looks through his scope, or no longer.
struct AimingActiveEvent {
    bool IsActive;
};

}  // namespace game

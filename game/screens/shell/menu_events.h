#pragma once
// What the screens of the menu tell each other through the EventsManager.
#include <cstdint>

namespace game {

// The buttons of the main menu that are locked at first.
enum class ButtonsKey : int32_t { Shop, Leagues, Wall, DailyTasks };

// A button of the main menu has been unlocked.
struct ButtonUnlockEvent {
    ButtonsKey ButtonKey;
};

// The customization window has opened or closed.
struct OpenCustomizationWindowEvent {
    bool IsOpen;
};

}  // namespace game

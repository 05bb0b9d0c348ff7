#pragma once
// The game's page of the publisher's debug screen. It shows the timer before the first interstitial, and the cheats.
#include "game/publisher_sdk/debug_screen.h"

namespace game {

class CheatsConfig;

class OstrelCustomDebugger : public CustomDebugger {
    REFLECTED(OstrelCustomDebugger, CustomDebugger)
public:
    // The timer manager reports the seconds in each frame while that timer runs; an open page follows them.
    static void SetMyString(float currentTimer);
    // These cheats appear from the next time that the page is opened.
    static void SetCheats(CheatsConfig* cheats);

    std::string GetTitle() const override { return "Ostrel Debugger"; }
    int GetOrderIndex() const override { return 0; }
    void SetupScreen(Screen& screen) override;
};

}  // namespace game

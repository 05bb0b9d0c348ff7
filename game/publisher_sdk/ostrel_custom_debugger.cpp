/*
 * Fills a debug page with the text of the interstitial timer and the views of the cheats. The
 * text, the cheats and the open screen are kept in a state object in the application's container,
 * so the static setters work without a page. SetMyString changes the text and refreshes the screen
 * if one is open, while SetupScreen reads the state when a page is built.
 */
#include "game/publisher_sdk/ostrel_custom_debugger.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "game/services/ab_tests/interstitial_timer_data.h"
#include "game/services/cheats/cheats_config.h"

namespace game {
REGISTER(OstrelCustomDebugger)

namespace {

// A page is made anew each time the screen opens; this is what lasts for the whole run.
class OstrelDebuggerState : public Object {
    REFLECTED(OstrelDebuggerState, Object)
public:
    std::string timerText;
    Ref<Screen> screen;  // empty while it is closed
    Ref<CheatsConfig> cheats;
};
REGISTER(OstrelDebuggerState)

OstrelDebuggerState& State() { return Application::Current().container->GetOrRegister<OstrelDebuggerState>(); }

}  // namespace

void OstrelCustomDebugger::SetMyString(float currentTimer) {
    const int delay = OstrelInterstitialTimerData::GetData()->delayInSecondsBeforeFirstInterstitialAd;
    OstrelDebuggerState& state = State();
    // The time shown stops at the delay: with a delay of 900, a timer at 905.3 still reads "900sec
    // / 900sec".
    state.timerText = Format("{0:0}sec / {1}sec", std::min(currentTimer, static_cast<float>(delay)), delay);
    if (state.screen) state.screen->RefreshWidgets();
}

void OstrelCustomDebugger::SetCheats(CheatsConfig* cheats) { State().cheats = cheats; }

void OstrelCustomDebugger::SetupScreen(Screen& screen) {
    // The label gets a function instead of a text, so that it can read the newest timerText when
    // the widgets are refreshed.
    screen.Label("First interstitial timer", [] { return State().timerText; });
    State().screen = &screen;
    if (const Ref<CheatsConfig> cheats = State().cheats)
        cheats->ForEach([&](CheatBase& cheat) { cheat.CreateKelvaraDebugView(screen); });
}

}  // namespace game

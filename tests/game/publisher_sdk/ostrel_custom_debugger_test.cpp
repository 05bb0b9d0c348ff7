/*
 * Opens the debug page in a running game and reads the texts on the screen. The length of the
 * first interstitial timer comes from the remote items in the content, which the test changes
 * before the managers start, and the cheat buttons come from a config handed over through
 * SetCheats.
 */
#include "game/publisher_sdk/ostrel_custom_debugger.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/ui/ui.h"
#include "game/core/ids/constants.h"
#include "game/publisher_sdk/remote_items.h"
#include "game/services/ab_tests/ab_test_manager.h"
#include "game/services/cheats/cheats_config.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/timers/timer_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::Contains;
using testing::IsSupersetOf;

// Registered by name, so that the "type" in the authored cheats config can create it.
class RichCheat : public CheatBase {
    REFLECTED(RichCheat, CheatBase)
    void CreateKelvaraDebugView(Screen& screen) override {
        screen.Button("Get rich", [] {});
    }
};
REGISTER(RichCheat)

struct DebugPageTest : GameTest {
    std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (const ShownElement& element : application->ui->ListShown()) texts.push_back(element.text);
        return texts;
    }
};

TEST_F(DebugPageTest, FollowsTheTunedTimerAndShowsTheCheats) {
    ReadAuthored(
        R"({ "items": [ { "type": "OstrelInterstitialTimerData", "delayInSecondsBeforeFirstInterstitialAd": 5 } ] })",
        Content::Load<RemoteItems>("publisher_sdk/remote_items"));
    Start<GameManager, DatabaseManager, ABTestManager, TimerManager>();
    const auto cheats = Authored<CheatsConfig>(R"({ "_cheats": [ { "type": "RichCheat" } ] })");
    OstrelCustomDebugger::SetCheats(cheats.get());
    // The timer runs for 900 seconds, yet the page must show the tuned 5 as its end.
    Get<TimerManager>().StartTimer(std::string(Constants::FirstInterstitialTimer), 900);
    Screen::Open();
    Pass(2);
    EXPECT_THAT(Texts(), IsSupersetOf({"Ostrel Debugger", "First interstitial timer: 2sec / 5sec", "Get rich"}));
    Pass(6);
    // 2 + 6 = 8 seconds have passed, but the shown time stops at the tuned 5.
    EXPECT_THAT(Texts(), Contains("First interstitial timer: 5sec / 5sec"));
}

}  // namespace game

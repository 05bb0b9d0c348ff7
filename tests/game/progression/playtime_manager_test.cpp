/*
 * Checks that played time carries over a restart, stands still while the time scale is 0 and is
 * reported once for each full 60 seconds, also after a reset.
 */
#include "game/progression/playtime_manager.h"

#include <gmock/gmock.h>

#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using PlaytimeTest = GameWith<GameManager, DatabaseManager, PlaytimeManager>;

TEST_F(PlaytimeTest, CountsOverVisits) {
    std::vector<float> minutes;
    const auto listen = [&] {
        return Get<PlaytimeManager>().OnTimeSpend.Subscribe([&](float seconds) { minutes.push_back(seconds); });
    };
    Subscription subscription = listen();
    Pass(45.5);
    Restart();
    subscription = listen();
    EXPECT_EQ(Get<PlaytimeManager>().PlayedTime().GetTotalSeconds(), 45);
    Clock::Current().SetTimeScale(0);
    Pass(30);
    Clock::Current().SetTimeScale(1);
    EXPECT_THAT(minutes, testing::IsEmpty()) << "a stopped game isn't played";
    // The 45 seconds from before the restart and these 16 pass 60 together, so one report comes.
    // The 30 seconds at time scale 0 add nothing.
    Pass(16);
    EXPECT_THAT(minutes, testing::ElementsAre(60));

    Get<PlaytimeManager>().ResetSecondsPlayed();
    Pass(61);
    EXPECT_THAT(minutes, testing::ElementsAre(60, 60));
}

}  // namespace
}  // namespace game

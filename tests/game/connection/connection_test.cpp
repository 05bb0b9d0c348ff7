/*
 * Tests when ConnectionManager checks the connection and what it tells its subscribers. Most tests
 * switch a simulated internet on and off in the config and let time pass in steps of a quarter
 * second; the last one asks a local web server. Two things are watched: the result of the latest
 * check, and the list of results told through the event, which leaves out short losses. Checking
 * begins with the fifth duel, so the tests call Win(1) after the four wins of the fixture.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "game/connection/connection_manager.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/addresses.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/game_test.h"
#include "tests/web_server.h"

namespace game {

struct ConnectionTest : GameTest {
    // Shared with the manager: the tests change it after the start and rely on the manager seeing
    // the new values.
    const std::shared_ptr<ConnectionConfig> config = Make<ConnectionConfig>();
    std::vector<bool> told;
    Subscription onResult;

    ConnectionTest() {
        // In this mode the answer comes from the Internet field of the config and not from the
        // web.
        config->DebugMode = true;
        // Sets how long a loss is tolerated: in the tests 2 seconds pass silently and 5 are told.
        config->Inaccuracy = 3;
        config->CheckInterval = 1;
        Add<ConnectionManager>(*config);
        Start<GameManager, DatabaseManager, EventsManager, TokensManager, ItemsManager, InventoriesManager,
              RewardsManager, AttributeFormulaManager, ArenaManager>();
        // Four duels still count as a new player; one more starts the checks.
        Win(4);
        onResult = Get<ConnectionManager>().OnConnectionResult.Subscribe(
            [this](bool isConnected) { told.push_back(isConnected); });
    }
    void Win(int duels) {
        while (--duels >= 0) Get<ArenaManager>().IncreasePlaysAmount(true);
    }
};

TEST_F(ConnectionTest, TellsALossThatLastsAndEachReturn) {
    Win(1);
    const auto& connection = Get<ConnectionManager>();
    config->Internet = true;
    Pass(2, 0.25);
    EXPECT_THAT(told, testing::ElementsAre(true));

    config->Internet = false;
    Pass(2, 0.25);
    // The check has noticed the loss, though nothing has been told yet.
    EXPECT_FALSE(connection.PreviousConnectionResult());
    config->Internet = true;
    Pass(5, 0.25);
    // The return is told even when the loss before it was not, hence a second true in a row.
    EXPECT_THAT(told, testing::ElementsAre(true, true));  // it was too short

    config->Internet = false;
    Pass(5, 0.25);
    EXPECT_THAT(told, testing::ElementsAre(true, true, false));

    config->Internet = true;
    // Asking with false returns the fresh answer but leaves the remembered result as it was. In
    // debug mode the answer is there without a frame in between.
    EXPECT_TRUE(Get<ConnectionManager>().IsConnected(false).GetResult());
    EXPECT_FALSE(connection.PreviousConnectionResult());
}

TEST_F(ConnectionTest, OneLostRequestInterruptsNoDuel) {
    // Takes the values the game really uses, so a change of the authored config can break this
    // test.
    const auto& authored = Content::Load<ConnectionConfig>("configs/connection");
    config->Inaccuracy = authored.Inaccuracy;
    config->CheckInterval = authored.CheckInterval;
    config->Internet = true;
    Win(1);
    const auto& connection = Get<ConnectionManager>();
    // Waits at each step just until a check has seen the change, which makes the loss as short as
    // one failed check.
    for (const bool isConnected : {true, false, true}) {
        config->Internet = isConnected;
        while (connection.PreviousConnectionResult() != isConnected) Pass(0.25, 0.25);
    }
    // Leaves time for a late report of the loss to show up.
    Pass(60, 0.25);
    EXPECT_THAT(told, testing::Not(testing::Contains(false)));
}

TEST_F(ConnectionTest, FindsAReturnWithinSecondsWhoeverHasMissedIt) {
    config->CheckInterval = 10;
    config->Internet = true;
    Win(1);
    Pass(2, 0.25);  // The next check of its own is far away.
    config->Internet = false;
    // Asking with true lets the manager know of the loss, though its own check has not come round.
    EXPECT_FALSE(Get<ConnectionManager>().IsConnected(true).GetResult());
    Pass(1.5, 0.25);
    config->Internet = true;
    // Only 3 seconds have passed since the loss, far less than the interval of 10, so the return
    // is found by quicker checks.
    Pass(1.5, 0.25);
    EXPECT_TRUE(Get<ConnectionManager>().PreviousConnectionResult());
}

TEST_F(ConnectionTest, ChecksInEachFrameWhenNoPauseIsSet) {
    config->CheckInterval = 0;
    config->Internet = true;
    Pass(2, 0.25);
    Win(1);
    // Half a second is two frames of 0.25, which must be enough to notice each change.
    Pass(0.5, 0.25);
    EXPECT_TRUE(Get<ConnectionManager>().PreviousConnectionResult());
    config->Internet = false;
    Pass(0.5, 0.25);
    EXPECT_FALSE(Get<ConnectionManager>().PreviousConnectionResult());
}

TEST_F(ConnectionTest, LeavesNewPlayersAlone) {
    // Without a fifth duel even 10 seconds bring no event, and the result counts as connected.
    Pass(10, 0.25);
    EXPECT_TRUE(Get<ConnectionManager>().IsConnected(true).GetResult());
    EXPECT_TRUE(Get<ConnectionManager>().PreviousConnectionResult());
    EXPECT_TRUE(told.empty());
}

TEST_F(ConnectionTest, AsksTheAddress) {
    Win(1);
    // Frames of length 0 move the request on without running down the pause before the next check.
    const auto ask = [&] {
        const Task<bool> isConnected = Get<ConnectionManager>().IsConnected(false);
        while (!isConnected.IsDone()) application->Frame(0);
        return isConnected.GetResult();
    };
    config->DebugMode = false;
    // The test has not set an address of its own yet, and the answer is still yes.
    EXPECT_TRUE(ask());
    // The answers are given in this order, one per request: 204 counts as connected, 503 does not.
    WebServer server({"HTTP/1.1 204 No Content\r\n\r\n", "HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n"});
    Addresses::Get().CheckURL = server.address;
    EXPECT_TRUE(ask());
    EXPECT_FALSE(ask());
    // No server answers here, which counts as a lost connection like the 503.
    Addresses::Get().CheckURL = "http://127.0.0.1:1";
    EXPECT_FALSE(ask());
}

}  // namespace game

/*
 * Checks how a tournament is joined, ranked, settled and paid, with saved data and a clock that
 * the tests control. A test usually writes the saved state with Store and then calls Open, which
 * builds a new core that reads it. Coins and saves outlive a core, so opening another one shows
 * what was really kept.
 */
#include "game/samples/tournament/tournament_core.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/services/game_data.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using namespace GameDataKeys;

struct TournamentTest : GameTest {
    TournamentTest() {
        AddAll();
        Start();
    }

    // Each bot wins `rate` cups an hour. The object goes with the first scene, so no frame may pass while it is used.
    Legacy::TournamentCore& Open(int rate = 1) {
        // Stays inactive so that the settings can be overwritten and the services injected before
        // Initialize runs.
        SceneObject& object = SceneObject::InstantiateInactive(Content::Load<SceneObject>("samples/tournament"));
        auto& core = *object.GetComponent<Legacy::TournamentCore>();
        const std::string number = std::to_string(rate);
        // The same lowest and highest rate leaves nothing to chance in how fast the bots win.
        ReadAuthored(R"({ "botMinCupsPerHour": )" + number + R"(, "botMaxCupsPerHour": )" + number + "}", core);
        application->container->Inject(core);
        // No frame runs here, so the initialization has to finish without waiting for one.
        core.Initialize().GetResult();
        return core;
    }
    // The stored tournament began so many days ago, and the player looked at it so many days ago.
    void Store(double startedDaysAgo, double seenDaysAgo) {
        const DateTime now = Clock::Current().GetUtcNow();
        GameData::Save(K_START, (now - TimeSpan::FromDays(startedDaysAgo)).ToText());
        // The tests expect the right end all the same, so it has to follow from the start.
        GameData::Save(K_END, "unreadable");
        GameData::Save(K_LAST, (now - TimeSpan::FromDays(seenDaysAgo)).ToText());
    }
    int32_t GetCoins() { return Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId); }
};

TEST_F(TournamentTest, LetsANewPlayerJoinOneThatIsUnderWay) {
    Legacy::TournamentCore& core = Open();
    EXPECT_THAT(core.GetTimeLeftUtc().GetTotalDays(), testing::AllOf(testing::Ge(0.6), testing::Le(3)));
    EXPECT_EQ(core.GetPlayerRank(), 100);

    // A negative number must not put him below zero, or the leader's cups added next wouldn't
    // bring him level with the leader.
    core.IncrementPlayerCups(-5);
    core.IncrementPlayerCups(core.GetBoard().front().cups);
    EXPECT_TRUE(core.GetBoard().front().isPlayer) << "he stands above the bots that have as many cups";
    EXPECT_EQ(core.GetBoard().at(1).name, "Zyph0r");
    // A second core knows just what the first one saved, so this shows that his cups were stored.
    EXPECT_EQ(Open().GetPlayerRank(), 1);
}

TEST_F(TournamentTest, SettlesEachTournamentThatEndedWhileThePlayerWasAwayOnce) {
    Store(9, 6);
    GameData::Save(K_PCUPS, 24);
    const int32_t coins = GetCoins();
    Legacy::TournamentCore& core = Open();
    EXPECT_EQ(GetCoins(), coins + 500) << "he wins the first one, and is last in the second";
    EXPECT_EQ(core.GetBoard().front().cups, 24);
    // The exact comparison works because the clock stands still between Store and here.
    EXPECT_EQ(core.GetTimeLeftUtc(), TimeSpan::FromDays(3));

    // After a restart the same absence must not be paid a second time.
    Restart();
    EXPECT_EQ(Open().GetPlayerRank(), 100) << "his settled cups don't rank again";
    EXPECT_EQ(GetCoins(), coins + 500);
}

TEST_F(TournamentTest, PaysByTiersAndBringsStoredListsTo99Bots) {
    // The ranks lie on both sides of the tiers' edges: 10 still pays 100, 50 pays 20 and 51
    // nothing. Just the first entry names the tuple type; the others are converted to it.
    for (const auto& [botsAhead, rank, pay] :
         {std::tuple(0, 1, 500), {6, 7, 100}, {9, 10, 100}, {49, 50, 20}, {50, 51, 0}, {120, 100, 0}}) {
        SCOPED_TRACE(rank);
        Store(1, 0);
        // These bots have five cups and the player has none, so six of them put him on rank 7,
        // above the added bots without cups. Of 120 bots 99 stay, which makes him the last of 100.
        GameData::Save(K_BCUPS, std::vector<int>(botsAhead, 5));
        // With a rate of 0 no bot wins a cup in the three days that pass below, so the stored list
        // decides the rank.
        Legacy::TournamentCore& core = Open(0);
        EXPECT_EQ(GameData::Load(K_BCUPS).size(), 99u);

        std::tuple<bool, int32_t, int32_t> result;
        const auto remember = [&](bool isSettled, int32_t coins, int32_t lastRank) {
            result = {isSettled, coins, lastRank};
        };
        core.TrySettleFromNetwork(remember).GetResult();
        // While the tournament runs, nothing is settled, and the callback gets no coins and -1 as
        // the rank.
        EXPECT_EQ(result, std::tuple(false, 0, -1));
        // It began a day ago, so it is now four days old and over. The next round stores its dates
        // from this later time.
        Clock::Current().SetUtcNow(Clock::Current().GetUtcNow() + TimeSpan::FromDays(3));
        core.TrySettleFromNetwork(remember).GetResult();
        EXPECT_EQ(result, std::tuple(true, pay, rank));
    }
}

}  // namespace
}  // namespace game

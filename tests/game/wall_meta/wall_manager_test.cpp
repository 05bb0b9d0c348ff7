#include "game/wall_meta/wall_manager.h"

#include <thread>

#include "engine/base/files.h"
#include "engine/content/content.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchase_protection.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/addresses.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/wall_meta/wall_config.h"
#include "game/wall_meta/wall_feature.h"
#include "tests/game/game_test.h"
#include "tests/web_server.h"

namespace game {

struct WallManagerTest : GameTest {
    static constexpr int LeftWindow = 1, Starter = 4, RightWindow = 5, Outer = 6;

    WallManagerTest() {
        Start<GameManager, DatabaseManager, EventsManager, AttributeFormulaManager, AnalyticsManager, TimerManager,
              TokensManager, TutorialManager, ItemsManager, InventoriesManager, RewardsManager, PurchaseProtection,
              ArenaManager, AdvertisementManager, WallManager>();
        SwitchOn();
        Own(100, 500, 20);
    }

    void SwitchOn(bool isOn = true) {
        WallFeatureData::Current().wallEnabled = isOn;
        Pass(0.1);
    }
    void Own(int bricks, int coins, int gems) {
        Get<InventoriesManager>().SetItemAmount(Constants::BricksCurrencyId, bricks, {});
        Get<InventoriesManager>().SetItemAmount(Constants::SoftCurrencyId, coins, {});
        Get<InventoriesManager>().SetItemAmount(Constants::HardCurrencyId, gems, {});
    }
    WallManager& Wall() { return Get<WallManager>(); }
    std::array<int, 3> Owned() { return {Wall().Bricks(), Wall().Soft(), Wall().Gems()}; }
    double SecondsLeft(int column, int row = 0) { return Wall().SlotJobLeft(column, row).GetTotalSeconds(); }
    std::string GetRefusal(int column, int row) {
        std::string reason;
        Wall().CanUpgrade(column, row, &reason);
        return reason;
    }
    std::filesystem::path GetFile() const { return folder.path / "wall_save.database"; }
    void StartWith(const std::string& record) {
        Get<DatabaseManager>().FlushPendingWrites();
        ReplaceFile(GetFile(), record);
        KillAndRestart();
    }
    // Returns a record of the current form, which has a wall of so many empty slots unless `members` has its own.
    static std::string Record(const std::string& members, int slotCount = 22) {
        Json record = ParseJson("{" + members + "}");
        if (!record.Find("Slots")) record["Slots"] = Json::List(slotCount, 0);
        for (const char* flag : {"WindowSplit", "StarterExtra"})
            if (!record.Find(flag)) record[flag] = true;
        return ToText(record);
    }
    void Anchor(TimeSpan ahead = {}) { Wall().GetClock().OnServerAnchor(application->clock->GetUtcNow() + ahead); }
    static void SetTimeServer(const std::string& address) { Addresses::Get().timeServer = address; }
    // A server is set, but it can't be reached. The clock has noticed it.
    void LoseTimeServer() {
        SetTimeServer("http://");
        application->OnFocus.Raise(true);
    }
};

TEST_F(WallManagerTest, ABlockIsPaidWaitedForAndClaimed) {
    Wall().StartUpgrade(LeftWindow, 0);
    EXPECT_EQ(Owned(), (std::array{90, 440, 20}));
    EXPECT_EQ(Wall().Claim(LeftWindow, 0), -1);
    Pass(29.9);
    EXPECT_NEAR(SecondsLeft(LeftWindow), 0.1, 0.001);
    Pass(0.2);
    EXPECT_TRUE(Wall().AnyReady());
    EXPECT_EQ(Wall().State().Get(LeftWindow, 0), 0);
    EXPECT_EQ(Wall().Claim(LeftWindow, 0), 2);
    EXPECT_EQ(Wall().Claim(LeftWindow, 0), -1);

    Restart();
    EXPECT_EQ(Wall().State().Get(LeftWindow, 0), 1);
    EXPECT_EQ(Wall().JobCount(), 0);
    const std::string events = ReadFile(folder.path / "KelvaraAnalyticsSDK/events.txt");
    EXPECT_NE(events.find(R"("arena":1,"player level":1,"walls built":6,"wall level":1)"), std::string::npos) << events;
}

TEST_F(WallManagerTest, ARefusalTellsItsFirstReason) {
    EXPECT_EQ(GetRefusal(Outer, 0), "UNLOCKS IN ARENA 2");
    EXPECT_EQ(GetRefusal(LeftWindow, 1), "BUILD BELOW FIRST");
    WallEconomy::Current().UnlockLeagueOuterBottom = 0;
    EXPECT_EQ(GetRefusal(0, 0), "BUILD THE NEXT COLUMN INWARD FIRST");
    EXPECT_FALSE(Wall().CanUpgrade(3, 0));
    EXPECT_FALSE(Wall().CanUpgrade(11, 0));
    Own(19, 99, 0);
    EXPECT_EQ(GetRefusal(Starter, 0), "NOT ENOUGH BRICKS");
    Own(20, 99, 0);
    EXPECT_EQ(GetRefusal(Starter, 0), "NOT ENOUGH COINS");
    Wall().StartUpgrade(Starter, 0);
    EXPECT_EQ(Wall().JobCount(), 0);
    Own(20, 100, 0);
    Wall().StartUpgrade(Starter, 0);
    EXPECT_EQ(GetRefusal(Starter, 0), "BUILD IN PROGRESS");
    EXPECT_FALSE(Wall().AnyAffordable());
    Wall().CheatSetAll(5);
    EXPECT_EQ(GetRefusal(Starter, 0), "MAX");
    SwitchOn(false);
    EXPECT_EQ(GetRefusal(Starter, 0), "UNAVAILABLE");
}

TEST_F(WallManagerTest, AVideoHalvesAJobOnceAndGemsFinishIt) {
    Get<AdvertisementManager>().SkipRV = true;
    Wall().StartUpgrade(Starter, 0);
    Pass(20, 0.25);
    std::vector<bool> answers;
    for (int time = 0; time < 2; ++time)
        Wall().HalveWithRv(Starter, 0, [&](bool isWatched) { answers.push_back(isWatched); });
    EXPECT_EQ(answers, (std::vector{true, false}));
    EXPECT_NEAR(SecondsLeft(Starter), 140, 0.01);

    Own(0, 0, 2);
    EXPECT_FALSE(Wall().SkipWithGems(Starter, 0));
    Own(0, 0, 4);
    EXPECT_TRUE(Wall().SkipWithGems(Starter, 0));
    EXPECT_FALSE(Wall().SkipWithGems(Starter, 0));
    KillAndRestart();
    EXPECT_EQ(Wall().Gems(), 1);
    EXPECT_EQ(Wall().SlotJobState(Starter, 0), WallJobState::Ready);
}

TEST_F(WallManagerTest, AKillKeepsThePaymentWithItsJobAndMostOfItsTime) {
    Wall().StartUpgrade(LeftWindow, 0);
    KillAndRestart();
    EXPECT_EQ(Owned(), (std::array{90, 440, 20}));
    EXPECT_EQ(SecondsLeft(LeftWindow), 30);
    SwitchOn();
    Pass(15);
    KillAndRestart();
    EXPECT_LE(SecondsLeft(LeftWindow), 20);
    EXPECT_GE(SecondsLeft(LeftWindow), 14.5);

    SwitchOn();
    Pass(3);
    const double left = SecondsLeft(LeftWindow);
    application->OnPause.Raise(true);
    KillAndRestart();
    EXPECT_EQ(SecondsLeft(LeftWindow), left);
}

TEST_F(WallManagerTest, ThePhonesClockCreditsTheTimeAwayWhereNoServerIsSet) {
    Wall().StartUpgrade(Starter, 0);
    Play("pause\n calendar 100 seconds\n resume");
    EXPECT_NEAR(SecondsLeft(Starter), 200, 0.1);
    Play("calendar 50 seconds\n restart");
    SwitchOn();
    EXPECT_NEAR(SecondsLeft(Starter), 150, 0.5);
    Play("pause\n calendar -9 hours\n resume");  // Nothing is taken back.
    EXPECT_NEAR(SecondsLeft(Starter), 150, 0.5);
}

TEST_F(WallManagerTest, OnlyAServerCreditsTheTimeAwayOnceOneIsSet) {
    LoseTimeServer();
    Wall().StartUpgrade(Starter, 0);
    const DateTime start = Wall().UtcNow();
    for (const char* jump : {"calendar 5 hours", "calendar -9 hours"}) {
        Play(jump);
        Pass(1);
        EXPECT_NEAR((Wall().UtcNow() - start).GetTotalSeconds(), 300 - SecondsLeft(Starter), 0.01);
    }
    EXPECT_NEAR(SecondsLeft(Starter), 298, 0.1);

    Anchor(TimeSpan::FromHours(1));  // The first anchor has nothing to compare with.
    const double left = SecondsLeft(Starter);
    EXPECT_GT(left, 297);
    Pass(10);
    Restart();  // The wall is off and asks nobody.
    Anchor(TimeSpan::FromHours(1) + TimeSpan::FromSeconds(100));
    EXPECT_NEAR(SecondsLeft(Starter), left - 110, 0.01);
    Anchor();  // A server that is behind takes nothing back.
    EXPECT_NEAR(SecondsLeft(Starter), left - 110, 0.01);
}

TEST_F(WallManagerTest, TheClockAsksEachMinuteUntilAServerAnswersAndAgainAfterAnAbsence) {
    WallClock& clock = Wall().GetClock();
    LoseTimeServer();
    const int attempts = clock.SyncAttempts();
    Pass(125, 0.25);
    EXPECT_EQ(clock.SyncAttempts(), attempts + 2);
    EXPECT_FALSE(clock.HasServerTime());

    WebServer server({"HTTP/1.1 200 OK\r\nDate: Tue, 06 Jan 2026 12:00:00 GMT\r\n\r\n"});
    SetTimeServer(server.address);
    clock.Sync();
    for (int tries = 0; tries < 5000 && !clock.HasServerTime(); ++tries) {
        application->Frame(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    Pass(90, 0.25);
    EXPECT_EQ(DateTime(clock.ServerNowTicks()), DateTime(2026, 1, 6, 12, 1, 30));
    EXPECT_EQ(clock.SyncAttempts(), attempts + 3);

    LoseTimeServer();
    EXPECT_FALSE(clock.HasServerTime());
    EXPECT_EQ(clock.SyncAttempts(), attempts + 4);
}

TEST_F(WallManagerTest, AFailedTransactionLeavesNoTrace) {
    ExpectError("[Wall] transaction failed, rolled back");
    int changes = 0;
    const Subscription onChanged = Wall().OnChanged.Subscribe([&] { ++changes; });
    const auto expectUntouched = [&] {
        EXPECT_EQ(Owned(), (std::array{100, 500, 20}));
        EXPECT_EQ(Wall().JobCount(), 0);
    };

    Get<DatabaseManager>().FlushPendingWrites();
    const auto obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    std::filesystem::create_directory(obstacle);
    Wall().StartUpgrade(LeftWindow, 0);
    std::filesystem::remove(obstacle);
    expectUntouched();

    // Inside the batch of a purchase the restored record is what that batch writes.
    auto batch = Get<DatabaseManager>().BeginWriteBatch();
    EXPECT_FALSE(Wall().Atomic([&] {
        Wall().CheatStartLongJob();
        Wall().AddBricks(50);
        throw std::runtime_error("no mortar");
    }));
    batch.Commit();
    batch.Dispose();
    EXPECT_EQ(changes, 0);
    KillAndRestart();
    expectUntouched();
}

TEST_F(WallManagerTest, ATransactionThatIsDurableStandsThoughItsFileLagsBehind) {
    int changes = 0;
    const Subscription onChanged = Wall().OnChanged.Subscribe([&] { ++changes; });
    const auto obstacle = folder.path / "wall_save.database.tmp";
    Get<DatabaseManager>().FlushPendingWrites();
    std::filesystem::create_directory(obstacle);
    Wall().StartUpgrade(LeftWindow, 0);
    std::filesystem::remove(obstacle);
    EXPECT_EQ(changes, 1);
    EXPECT_NE(log.find("[Wall] transaction durable, replay deferred: "), std::string::npos);
    KillAndRestart();
    EXPECT_EQ(Wall().JobCount(), 1);
    EXPECT_EQ(Owned(), (std::array{90, 440, 20}));
}

TEST_F(WallManagerTest, OlderRecordsAreBroughtUpToDate) {
    StartWith(Record(R"("Slots": [1,0,2,0,3,3,0,0,4,4,5,0,1,2])"));
    EXPECT_EQ(Wall().State().Slots, (std::vector{1, 0, 2, 0, 3, 3, 0, 0, 4, 4, 5, 0, 1, 2, 0, 0, 0, 0, 0, 0, 0, 0}));

    StartWith(
        Record(R"("Slots": [0,0,3,0,1,1,0,0,1,1,1,0,0,0], "WindowSplit": false, "JobColumn": 5, "JobTarget": 2)"));
    EXPECT_EQ(Wall().State().Get(LeftWindow, 1), 3);
    EXPECT_EQ(Wall().State().Get(RightWindow, 1), 2);

    StartWith(Record(R"("JobColumn": 4, "JobTarget": 2, "JobStartUtcTicks": 10, "JobEndUtcTicks": 70, "Jobs": null)"));
    ASSERT_EQ(Wall().JobCount(), 1);
    EXPECT_EQ(Wall().JobAt(Starter, 0)->TotalTicks, 60);
    EXPECT_EQ(Wall().JobAt(Starter, 0)->RemainingTicks, 60);

    StartWith(Record(R"("JobColumn": 4, "JobTarget": 2, "Jobs": [null, {"Column": 4, "Target": 3}])"));
    EXPECT_EQ(Wall().JobCount(), 1);
    EXPECT_EQ(Wall().SlotJobTarget(Starter, 0), 3);

    StartWith(Record(R"("StarterExtra": false)"));
    EXPECT_EQ(Wall().State().Get(RightWindow, 0), 1);
    StartWith(Record(R"("StarterExtra": false, "Jobs": [{"Column": 5, "Target": 1}])"));
    EXPECT_EQ(Wall().State().Get(RightWindow, 0), 0);
}

TEST_F(WallManagerTest, ADamagedRecordIsKeptAsideAndStrayJobsAreDropped) {
    ExpectError("[Wall] save read failed: ");
    ExpectError("It has 20 slots.");
    ExpectError("it is kept as wall_save.database.unreadable");
    for (const std::string& record : {std::string(R"({"Slots": [1,)"), Record("", 20)}) {
        StartWith(record);
        EXPECT_EQ(Wall().State().Slots, WallBuildState::CreateStarter(Wall().Layout()).Slots);
    }
    EXPECT_EQ(ReadFile(GetFile().string() + ".unreadable2"), Record("", 20));

    StartWith(Record(R"("WindowSplit": false, "JobColumn": 99, "TutorialColumn": 2147483647, "TutorialBricks": 7,
                        "Jobs": [{"Column": -1}, {"Column": 3}, {"Column": 4, "Row": 2},
                                 {"Column": 4, "Target": 2147483647, "RemainingTicks": 9e18,
                                  "ServerAnchorTicks": 9e18, "CreditedSinceAnchorTicks": 9e18}])"));
    Pass(0.1);
    Anchor();
    EXPECT_EQ(Wall().JobCount(), 1);
    EXPECT_LE(Wall().SlotJobTarget(Starter, 0), 1000);
    EXPECT_NE(log.find("[Wall] job at (99,0) lies outside the wall"), std::string::npos);
    EXPECT_EQ(Wall().Bricks(), 107);
}

TEST_F(WallManagerTest, EachBegunDuelCountsOnceTowardsTheUnlock) {
    Wall().OnMatchFinished();
    for (int duel = 0; duel < 2; ++duel) {
        EXPECT_FALSE(Wall().IsUnlocked());
        Wall().BeginMatch();
        Wall().OnMatchFinished();
        Wall().OnMatchFinished();
    }
    EXPECT_EQ(Wall().MatchesPlayed(), 2);
    EXPECT_TRUE(Wall().IsUnlocked());
    SwitchOn(false);
    EXPECT_FALSE(Wall().IsUnlocked());
}

TEST_F(WallManagerTest, AVeteranMeetsTheTutorialOneDuelLaterAndGetsHisGiftAfterIt) {
    for (int duel = 0; duel < 7; ++duel) Get<ArenaManager>().IncreasePlaysAmount(false);
    WallBuildState::ArenaPresets()[0].bricks = 30;
    Wall().CheatReset();
    Pass(0.1);
    EXPECT_EQ(Wall().MatchesPlayed(), 7);
    EXPECT_FALSE(Wall().CanStartTutorial());
    Get<ArenaManager>().IncreasePlaysAmount(false);
    EXPECT_TRUE(Wall().CanStartTutorial());
    EXPECT_EQ(Wall().Bricks(), 0);

    Get<TutorialManager>().CompleteTutorialSequence(Constants::WallTutorialSequenceId);
    Pass(0.5);
    EXPECT_EQ(Wall().Bricks(), 30);
}

// The tutorial has its steps here but no anchors, so the test moves it on by hand.
struct WallTutorialRulesTest : WallManagerTest {
    TutorialManager& Tutorials() { return Get<TutorialManager>(); }
    void AdvanceTo(std::string_view step) {
        for (int steps = 0; steps < 20 && Tutorials().ActiveTutorialStepId() != step; ++steps)
            Tutorials().CompleteTutorialStep(Tutorials().ActiveTutorialStepId());
    }

    WallTutorialRulesTest() {
        Tutorials().CompleteTutorialSequence("Game Tutorial");
        Tutorials().RequestTutorialSequence(Constants::WallTutorialSequenceId);
        AdvanceTo(WallManager::SelectStepId);
    }
};

TEST_F(WallTutorialRulesTest, ItsTimerWaitsForItsStepAndCompletesIt) {
    Wall().StartUpgrade(LeftWindow, 0);
    Pass(40, 0.25);
    EXPECT_EQ(SecondsLeft(LeftWindow), 30);
    AdvanceTo(WallManager::TimerStepId);
    Pass(1);
    EXPECT_NEAR(SecondsLeft(LeftWindow), 29, 0.01);
    EXPECT_TRUE(Wall().SkipWithGems(LeftWindow, 0));
    EXPECT_EQ(Wall().Gems(), 20);
    Pass(0.1);
    EXPECT_NE(Tutorials().ActiveTutorialStepId(), WallManager::TimerStepId);
}

TEST_F(WallTutorialRulesTest, OnlyItsFirstBuildIsFree) {
    EXPECT_EQ(Wall().CostBricks(LeftWindow, 0), 10);
    Tutorials().CompleteTutorialStep(std::string(WallManager::SelectStepId));
    Wall().StartUpgrade(LeftWindow, 0);
    EXPECT_EQ(Owned(), (std::array{100, 500, 20}));
    EXPECT_EQ(Wall().CostBricks(Starter, 0), 20);
}

TEST_F(WallTutorialRulesTest, AnInterruptedBuildIsUndoneAndRefunded) {
    Wall().StartUpgrade(Starter, 0);
    KillAndRestart();
    EXPECT_EQ(Owned(), (std::array{80, 400, 20}));
    Pass(0.1);
    EXPECT_EQ(Owned(), (std::array{100, 500, 20}));
    EXPECT_EQ(Wall().JobCount(), 0);
    EXPECT_NE(log.find("unfinished wall tutorial: build at (4,0) rolled back to state 1"), std::string::npos);
}

}  // namespace game

/*
 * Books the earnings of finished duels and checks that they arrive whole, in a fixed order, and
 * outlive a kill of the program. Book wraps the finish mark and the earnings in one saved step,
 * and Belongings sums up the player's state in a line that can be compared before and after a
 * restart. Other tests listen to the events of tokens and items, or read the lines that analytics
 * wrote to a file.
 */
#include "game/duel/result/match_booking.h"

#include <gmock/gmock.h>

#include <fstream>

#include "game/progression/currency_analytics_manager.h"
#include "game/services/analytics/analytics_manager.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::AllOf;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;

struct MatchBookingTest : EconomyTest {
    MatchBookingTest() {
        ReadAuthored(R"({ "entries": { "PlayGame": {}, "GiveGameplayMoney": {} } })", *tokensConfig);
        AddAll<AnalyticsManager, CurrencyAnalyticsManager, MatchBooking>();
        Start();
    }
    // All that a duel changes.
    std::string Belongings() {
        // Reads as duels, trophies, coins, gems, bricks and status: "1 duels 15 567 2 10 Finished"
        // has 15 trophies and 567 coins.
        const auto& arenas = Get<ArenaManager>();
        std::string all = std::to_string(arenas.GetTotalGames(GameResult::Total)) + " duels";
        for (const int32_t item : {Constants::TrophiesCurrencyId, Coins, Gems, Constants::BricksCurrencyId})
            all += " " + std::to_string(AmountOf(item));
        return all + " " + *Get<DatabaseManager>().Find<std::string>(arenas.MatchStatusKey());
    }
    void Begin() {
        Get<ArenaManager>().SetMatchStatus(MatchStatus::Started);
        // Leaves time for the new status to be stored, since a test kills the program right after
        // Begin.
        Pass(2);
    }
    void Book(const MatchEarnings& earnings) {
        MatchBooking& booking = Get<MatchBooking>();
        // Mark and earnings share one step, so that a kill finds both or neither.
        booking.SaveInOneStep([&] {
            booking.MarkFinished();
            booking.Book(earnings, "test");
        });
    }

    // What the publisher has heard, one line for each event.
    std::vector<std::string> ReadEvents(std::string_view name) const {
        std::ifstream file(folder.path / "KelvaraAnalyticsSDK/events.txt");
        std::vector<std::string> events;
        for (std::string line; std::getline(file, line);)
            if (line.find(name) != std::string::npos) events.push_back(line);
        return events;
    }

    const MatchEarnings won{.Victory = true, .Cups = 15, .Money = 67, .Gems = 2, .Bricks = 10};
};

TEST_F(MatchBookingTest, ADuelIsThereOnceOrWasLeft) {
    Begin();
    EXPECT_EQ(Belongings(), "0 duels 0 500 0 0 Started");
    Book(won);
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Finished");
    KillAndRestart();  // at once
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Finished");

    // The second duel is begun but not booked: after the kill the status is Started, while the
    // count and the amounts are still those of the first.
    Begin();
    KillAndRestart();
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Started");
}

TEST_F(MatchBookingTest, ALoserNeverHasLessThanNoCups) {
    Book({.Victory = true, .Cups = 7});
    // 7 cups less 5 leave 2; the next loss would lead to -3 and stops at 0, and a further one
    // changes nothing.
    for (const int32_t left : {2, 0, 0}) {
        Book({.Cups = 5});
        EXPECT_EQ(AmountOf(Constants::TrophiesCurrencyId), left);
    }
}

TEST_F(MatchBookingTest, ListenersHearOfTheCountThenOfCupsCoinsGemsAndBricks) {
    std::vector<int32_t> heard;
    // Tokens and items go into one list, so that their order relative to each other can be
    // checked.
    const Subscription onToken = Get<TokensManager>().OnTokenRegistered.Subscribe(
        [&](const TokenRef& token, int) { heard.push_back(token.Id()); });
    const Subscription onItem = Get<InventoriesManager>().OnItemAdded.Subscribe(
        [&](int32_t, int32_t item, int32_t, const PlacementInfo&) { heard.push_back(item); });
    Book(won);
    EXPECT_THAT(heard, ElementsAre(Constants::PlayGame, Constants::TrophiesCurrencyId, Coins,
                                   Constants::GiveGameplayMoney, Gems, Constants::BricksCurrencyId));
}

TEST_F(MatchBookingTest, GemsAreGrantedEvenWhenThereAreNoneButBricksAreNot) {
    using Grant = std::pair<int32_t, int32_t>;
    std::vector<Grant> grants;
    const Subscription onItem = Get<InventoriesManager>().OnItemAdded.Subscribe(
        [&](int32_t, int32_t item, int32_t amount, const PlacementInfo&) { grants.emplace_back(item, amount); });
    Book({.Cups = 5, .Money = 15});
    EXPECT_THAT(grants, ElementsAre(Grant(Coins, 15), Grant(Gems, 0)));
}

TEST_F(MatchBookingTest, ThePublisherHearsOfTheDuelAsItWasBeforeItCounted) {
    Book(won);
    // Attempts and match are still 1 here, while the transactions of the same booking already
    // carry currentmatch 2.
    EXPECT_THAT(ReadEvents("game_finished"),
                ElementsAre(ContainsRegex(R"("pvpresult":"win","pvpattempts":1,"currentarena":1,"maxarenaindex":1,)"
                                          R"("currentmatch":1,"player_power":[0-9]+,"enemy_power":[0-9]+,)"
                                          R"("level":"1","status":true,"score":15)")));
}

TEST_F(MatchBookingTest, ThePublisherHearsOfCoinsAndGemsThatComeAndGo) {
    Book(won);  // brings cups and bricks too
    Inventories().RemoveItem(Coins, 7, {});
    // Adding nothing leaves no line, so three remain: coins in, gems in, coins out. The last has
    // no placement and says "error"; its balance is 567 - 7 = 560.
    Inventories().AddItem(Gems, 0, "test");
    EXPECT_THAT(
        ReadEvents("item_transaction"),
        ElementsAre(
            AllOf(HasSubstr(R"("currentarena":1,"maxarenaindex":1,"currentmatch":2,)"), HasSubstr(R"("soft_currency")"),
                  HasSubstr(R"("nbUnits":67,"transactionType":"In","balance":567,"level":"1","placement":"test")")),
            AllOf(HasSubstr(R"("hard_currency")"),
                  HasSubstr(R"("nbUnits":2,"transactionType":"In","balance":2,"level":"1","placement":"test")")),
            HasSubstr(R"("nbUnits":7,"transactionType":"Out","balance":560,"level":"1","placement":"error")")));
}

TEST_F(MatchBookingTest, WhatFailsCostsNothingElse) {
    ExpectError("a failing subscriber");
    const Subscription failing = Get<TokensManager>().OnTokenRegistered.Subscribe(
        [](const TokenRef&, int) { throw std::runtime_error("a failing subscriber"); });
    Begin();
    Book(won);
    EXPECT_THAT(log, HasSubstr("a failing subscriber"));
    // The leading space leaves the number of duels out of the comparison: the amounts and the
    // status must come through the exception.
    EXPECT_THAT(Belongings(), HasSubstr(" 15 567 2 10 Finished"));
}

TEST_F(MatchBookingTest, ADuelThatCantBeWrittenIsWrittenLater) {
    ExpectError("Is a directory");
    Begin();
    const auto obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    // A directory under the name of the temporary file keeps that file from being opened, so that
    // saving fails.
    std::filesystem::create_directory(obstacle);
    Book(won);
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Finished");
    std::filesystem::remove(obstacle);
    // With the obstacle gone, the pending write gets another chance before the kill.
    Pass(2);
    KillAndRestart();
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Finished");
}

}  // namespace game

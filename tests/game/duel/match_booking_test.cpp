/*
 * Books won and lost duels and compares what the player owns before and after as one line of text.
 * The fixture writes its own amounts into the arena configuration, so the expected sums don't
 * depend on the game's balance. Begin must come first, because it stores the match status that
 * Belongings reads; Book then pays out and finishes the duel.
 */
#include "game/duel/match_booking.h"

#include <gmock/gmock.h>

#include "game/services/analytics/analytics_manager.h"
#include "game/walls/wall_feature.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::AnyOf;
using testing::HasSubstr;

struct MatchBookingTest : EconomyTest {
    MatchBookingTest() {
        ReadAuthored(R"({
            "_cupsPerWin": { "_itemId": "TrophiesCurrencyId", "_amountFormula": 15 },
            "_cupsPerLose": { "_itemId": "TrophiesCurrencyId", "_amountFormula": 5 },
            "_moneyPerWin": { "_itemId": "SoftCurrencyId", "_amountFormula": 60 },
            "_moneyPerLose": { "_itemId": "SoftCurrencyId", "_amountFormula": 15 },
            "_bricksPerWin": { "_itemId": "BricksCurrencyId", "_amountFormula": 10 },
            "_bricksPerLose": { "_itemId": "BricksCurrencyId", "_amountFormula": 3 } })",
                     *arenaConfig);
        ReadAuthored(R"({ "entries": { "PlayGame": {}, "GiveGameplayMoney": {} } })", *tokensConfig);
        AddAll<AnalyticsManager, MatchBooking, WallFeatureData>();
        Start();
        // Bricks are paid only while the wall is enabled; the test of the loser switches it off
        // and gets none of the 3 per defeat.
        Get<WallFeatureData>().wallEnabled = true;
    }
    // All that a duel changes.
    std::string Belongings() {
        const auto& arenas = Get<ArenaManager>();
        std::string all = std::to_string(arenas.GetTotalGames(GameResult::Total)) + " duels";
        // The order in the text is cups, coins, gems, bricks, so "1 duels 15 567 2 10" means 567
        // coins and 10 bricks.
        for (const int32_t item : {Constants::TrophiesCurrencyId, Coins, Gems, Constants::BricksCurrencyId})
            all += " " + std::to_string(AmountOf(item));
        return all + " " + *Get<DatabaseManager>().Find<std::string>(arenas.MatchStatusKey());
    }
    void Begin() {
        Get<ArenaManager>().SetMatchStatus(MatchStatus::Started);
        Pass(2);
    }
};

TEST_F(MatchBookingTest, ADuelIsThereOnceOrWasLeft) {
    Begin();
    EXPECT_EQ(Belongings(), "0 duels 0 500 0 0 Started");
    const MatchEarnings won = Get<MatchBooking>().Book(true, {.Money = 7, .Gems = 2});
    EXPECT_EQ(won.Money, 67);
    // The 7 coins picked up come on top of the 60 for winning: 500 + 67 = 567.
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Finished");
    KillAndRestart();  // at once
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Finished");

    Begin();
    KillAndRestart();
    // A duel that was begun but not booked keeps the status Started across the restart and changes
    // nothing else.
    EXPECT_EQ(Belongings(), "1 duels 15 567 2 10 Started");
}

TEST_F(MatchBookingTest, WhoLosesKeepsNothingThatHePickedUp) {
    Get<WallFeatureData>().wallEnabled = false;
    for (int duel = 0; duel < 2; ++duel) {
        Begin();
        Get<MatchBooking>().Book(false, {.Money = 7, .Gems = 2});
    }
    EXPECT_EQ(Belongings(), "2 duels 0 530 0 0 Finished");  // never less than no cups
}

TEST_F(MatchBookingTest, WhatFailsCostsNothingElse) {
    // The subscription has to stay in a variable, since the subscriber must still be there when
    // Book registers tokens.
    const Subscription failing = Get<TokensManager>().OnTokenRegistered.Subscribe(
        [](const TokenRef&, int) { throw std::runtime_error("a failing subscriber"); });
    Begin();
    Get<MatchBooking>().Book(true, {});
    EXPECT_THAT(log, HasSubstr("a failing subscriber"));
    EXPECT_THAT(Belongings(), HasSubstr(" 15 560 0 10 Finished"));
}

}  // namespace game

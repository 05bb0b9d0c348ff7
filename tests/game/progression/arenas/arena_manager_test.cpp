/*
 * Checks the road of arenas: cups unlock arenas and pay rewards on the way, and duels are counted
 * for each arena. The fixture fills the arena and case configs before Start(), so the expected
 * sums follow from the numbers written there. Tests either hand cups to the manager or put them
 * into the inventory with Reach(), then compare what was paid. Several tests kill and restart the
 * game, which shows that progress comes back from the save and that rewards are not paid again.
 */
#include "game/progression/arenas/arena_manager.h"

#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/base/serializer.h"
#include "game/progression/arenas/arena_formula_nodes.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;

struct ArenasTest : EconomyTest {
    static constexpr int32_t Cups = Constants::TrophiesCurrencyId;

    // Spans of 300, 400, 500 ...; stages after a third and two thirds.
    ArenasTest() {
        // The first arena takes 300 cups and the second 400, so they end at totals of 300 and 700.
        // The stages of the first lie at 100 and 200, and the first stage of the second at 300 +
        // 400 / 3, about 433. The first stage pays 1 + 100 * arena coins. The second pays a case
        // in arena 0.
        ReadAuthored(R"({
            "_arenasInfo": [ { "_arenaNames": ["Yard", "Yard again"] }, { "_arenaNames": ["Peak"] } ],
            "_cupsPerWin": { "_itemId": "TrophiesCurrencyId", "_amountFormula": 15 },
            "leagueRequiredVictories": 2, "leagueMinEnemyDifficulty": -5, "leagueMaxEnemyDifficulty": 140,
            "arenaRequiredTotalCups": { "formula": "formulas/by_arena", "first": 300, "step": 100 },
            "_intermediateABRewardsList": [
                [ { "_reward": { "type": "ItemReward", "_itemId": "SoftCurrencyId",
                                 "_amountFormula": { "formula": "formulas/by_arena", "first": 1, "step": 100 } } } ],
                [ { "_reward": { "type": "CaseReward", "_caseId": "Chest", "_amountFormula": 1 } },
                  { "_minLevel": 1, "_reward": { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 10 } } ] ],
            "_arenaCompleteReward": { "_rewards": [
                { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 1 } ] } })",
                     *arenaConfig);
        ReadAuthored(R"({ "entries": { "Chest": {
            "SoftCurrencyReward": { "_itemId": "SoftCurrencyId", "_amountFormula": 0 } } } })",
                     *casesConfig);
        Start();
    }
    ArenaManager& Arenas() { return Get<ArenaManager>(); }
    // Sets the cups that are owned, which CanGetArenaReward() goes by. Walk() gets its cups as an
    // argument and leaves the owned ones alone.
    void Reach(int32_t cups) { Inventories().SetItemAmount(Cups, cups, {}); }
    // What came of it: coins, gems, cases.
    std::vector<int32_t> Walk(int32_t cups) {
        const int32_t coins = AmountOf(Coins), gems = AmountOf(Gems);
        const size_t cases = Get<CasesManager>().CaseIdToObtainQueue().size();
        Arenas().TryGetArenaReward(cups);
        return {AmountOf(Coins) - coins, AmountOf(Gems) - gems,
                static_cast<int32_t>(Get<CasesManager>().CaseIdToObtainQueue().size() - cases)};
    }
};

TEST_F(ArenasTest, UnlockWhereTheSumsSay) {
    EXPECT_FALSE(Arenas().TryUnlockArenas(299));
    // One call unlocks one arena, even when the cups suffice for two. The third call fails because
    // the next arena ends at 300 + 400 + 500 = 1200.
    EXPECT_TRUE(Arenas().TryUnlockArenas(700));
    EXPECT_EQ(Arenas().SelectedLeagueIndex(), 1);
    EXPECT_TRUE(Arenas().TryUnlockArenas(700));
    EXPECT_FALSE(Arenas().TryUnlockArenas(700));
    EXPECT_EQ(Arenas().SelectedLeagueIndex(), 2);
    // Two entries serve the whole road in turn, so arena 2 comes back to the first entry and shows
    // its second name.
    EXPECT_EQ(Arenas().GetCurrentArenaInfo()->GetArenaName(2, 2), "Yard again");

    Pass(3);
    KillAndRestart();
    EXPECT_EQ(Arenas().SelectedLeagueIndex(), 2);
    EXPECT_TRUE(Arenas().GetCurrentArenaDatabaseInfo()->IsUnlocked());
    // An arena that has not been reached has no record.
    EXPECT_FALSE(Arenas().GetArenaDatabaseInfo(3));

    arenaConfig->ArenaRequiredTotalCups = FormulaValue(-1);
    // A negative requirement is replaced by 1000, so the road can't run backwards.
    EXPECT_EQ(Arenas().GetRequiredCupsPerLevel(0), 1000);
}

TEST_F(ArenasTest, TheRoadPaysEachStageOnce) {
    EXPECT_THAT(Walk(99), ElementsAre(0, 0, 0));
    Reach(250);
    EXPECT_TRUE(Arenas().CanGetArenaReward());
    // 250 cups pass the stages at 100 and 200: one coin, then one case.
    EXPECT_THAT(Walk(250), ElementsAre(1, 0, 1));
    EXPECT_FALSE(Arenas().CanGetArenaReward());
    Reach(300);
    EXPECT_TRUE(Arenas().CanGetArenaReward());
    // The gem is for completing the first arena at 300. The 101 coins are 1 + 100 * 1 for the
    // stage at about 433, and the next stage, at about 567, is not reached.
    EXPECT_THAT(Walk(450), ElementsAre(101, 1, 0));  // the second arena, and its first stage
    EXPECT_EQ(Arenas().SelectedLeagueIndex(), 1);
    Pass(3);
    KillAndRestart();
    EXPECT_THAT(Walk(450), ElementsAre(0, 0, 0));
    for (const int32_t cups : {0, 450}) EXPECT_THAT(Walk(cups), ElementsAre(0, 0, 0));  // lost and won again
}

TEST_F(ArenasTest, OneWalkAtATime) {
    // The subscriber asks for rewards in the middle of a payment. The inner call must pay nothing,
    // or the stages would be paid twice.
    const Subscription again = Arenas().OnArenaRewardClaimed.Subscribe([&] { Arenas().TryGetArenaReward(250); });
    EXPECT_THAT(Walk(250), ElementsAre(1, 0, 1));
}

TEST_F(ArenasTest, TheFirstStagesCanBePaidBeforeTheRoadIsSeen) {
    Reach(350);
    EXPECT_EQ(Arenas().TryGetForceArenaReward(Get<CasesManager>()).size(), 2);  // coins, and what was in the case
    EXPECT_EQ(AmountOf(Coins), 501);
    // The grant ends at the second stage, though the 350 cups held would also complete the arena.
    EXPECT_EQ(Arenas().LastTrophy(), 200);
    EXPECT_TRUE(Arenas().TryGetForceArenaReward(Get<CasesManager>()).empty());
}

TEST_F(ArenasTest, TheNextRewardShowsWhenItIsNear) {
    const auto next = [&](int32_t cups) {
        Reach(cups);
        std::shared_ptr<IReward> reward;
        float progress = 0;
        // The progress returned is the place of the reward on the arena's span: 1/3 for the first
        // stage and 1 for its end. It stays 0 while nothing is near.
        const bool isNear = Arenas().CanGetArenaReward(0.1f, reward, progress);
        EXPECT_EQ(isNear, reward != nullptr);
        return progress;
    };
    EXPECT_EQ(next(95), 0);
    EXPECT_FLOAT_EQ(next(99), 1 / 3.f);
    // Pays both stages, so the end of the arena at 300 is next. With a share of 0.1 it is near
    // from 300 - 30 = 270 cups on.
    Walk(200);
    EXPECT_EQ(next(269), 0);
    EXPECT_EQ(next(270), 1);
}

TEST_F(ArenasTest, CountDuels) {
    ExpectError("Match played callback failed");
    ExpectError("a failing subscriber");
    const auto flags = [&](bool isVictory) {
        Arenas().IncreasePlaysAmount(isVictory);
        return std::pair(Arenas().ShowYouAreLoser(), Arenas().CanShowQuickBoost());
    };
    const Subscription first = Arenas().OnMatchPlayed.Subscribe([](bool) {});
    // The failing subscriber sits between two others, so `told` shows that an exception doesn't
    // keep the later one from being called.
    const Subscription failing =
        Arenas().OnMatchPlayed.Subscribe([](bool) { throw std::runtime_error("a failing subscriber"); });
    int told = 0;
    const Subscription last = Arenas().OnMatchPlayed.Subscribe([&](bool) { ++told; });
    EXPECT_EQ(flags(false), std::pair(false, false));
    EXPECT_EQ(flags(true), std::pair(false, false));
    EXPECT_EQ(flags(false), std::pair(false, false));
    // The second defeat in a row sets the first flag. The earlier defeat didn't count towards it
    // because a victory came between.
    EXPECT_EQ(flags(false), std::pair(true, false));
    EXPECT_THAT(log, HasSubstr("a failing subscriber"));
    EXPECT_THAT(log, HasSubstr("Match played callback failed; result=True; callbackIndex=1; callbacksCount=3"));
    EXPECT_EQ(told, 4);
    Arenas().ForceUnlockArena();
    EXPECT_EQ(flags(false), std::pair(false, true));
    EXPECT_EQ(flags(true), std::pair(false, false));
    // The wins of the arena before don't count here: this one has one of the two victories it
    // requires.
    EXPECT_FALSE(Arenas().IsCurrentArenaComplete());
    Arenas().IncreasePlaysAmount(true);
    EXPECT_TRUE(Arenas().IsCurrentArenaComplete());
    Pass(3);
    KillAndRestart();
    // Arena 0 had 1 win and 3 defeats, arena 1 has 2 wins and 1 defeat. The totals cover both, 3
    // wins in 7 duels, while GetPlayResults() tells of the current arena alone.
    EXPECT_EQ(Arenas().GetTotalGames(GameResult::Win), 3);
    EXPECT_EQ(Arenas().GetTotalGames(GameResult::Total), 7);
    EXPECT_EQ(Arenas().GetPlayResults(false), 1);
}

TEST_F(ArenasTest, TheCountsOfAnEditedSaveDoNotOverflow) {
    // These are the largest 32-bit numbers, so one more duel or a sum over the arenas would
    // overflow if they were taken as they are.
    const std::string record = R"({"$type": "ArenaDatabaseInfo", "_victoriesCount": 2147483647,
                                   "_defeatsCount": 2147483647, "_totalPlaysCount": 2147483647})";
    Pass(3);
    ReplaceFile(folder.path / "Arenas.database",
                R"({"0": )" + record + R"(, "1": )" + record + R"(, "2": )" + record + "}");
    KillAndRestart();

    for (const bool isVictory : {false, true}) {
        Arenas().IncreasePlaysAmount(isVictory);
        // The counts were cut to MostDuels on loading, and the duel just played adds one.
        EXPECT_EQ(Arenas().GetPlayResults(isVictory), ArenaDatabaseInfo::MostDuels + 1);
    }
    EXPECT_GT(Arenas().GetCurrentArenaDatabaseInfo()->TotalPlaysCount(), 0);
    // The sum over three full records is cut to the same limit.
    for (const GameResult result : {GameResult::Win, GameResult::Lose, GameResult::Total})
        EXPECT_EQ(Arenas().GetTotalGames(result), ArenaDatabaseInfo::MostDuels);
}

TEST_F(ArenasTest, AKilledDuelIsFoundAsStarted) {
    for (const MatchStatus status : {MatchStatus::Started, MatchStatus::Finished}) {
        Arenas().SetMatchStatus(status);
        Pass(3);
        KillAndRestart();
        // The status is saved as text, so a duel cut off by the kill can be told from a finished
        // one after the restart.
        EXPECT_EQ(*Get<DatabaseManager>().Find<std::string>(Arenas().MatchStatusKey()),
                  status == MatchStatus::Started ? "Started" : "Finished");
    }
}

TEST_F(ArenasTest, TheForcedGrantLeavesOtherRewardsToTheRoad) {
    // The second stage now pays a list with a gem instead of a case. The forced grant gives the
    // coin of the first stage and stops there, and the walk then pays the gem without repeating
    // the coin.
    arenaConfig->IntermediateABRewards[1][0].Reward = arenaConfig->ArenaCompleteReward;
    Reach(250);
    EXPECT_EQ(Arenas().TryGetForceArenaReward(Get<CasesManager>()).size(), 1);
    EXPECT_THAT(Walk(250), ElementsAre(0, 1, 0));
}

TEST_F(ArenasTest, DuelsGiveTheItemOfAWinAndTheAmountsOfTheFormulas) {
    ReadAuthored(R"({
        "_moneyPerWin": { "_itemId": "SoftCurrencyId", "_amountFormula": 60 },
        "_moneyPerLose": { "_itemId": "HardCurrencyId", "_amountFormula": 7 },
        "leagueMoneyPerWinReward": { "formula": "formulas/arenas/money_per_win", "step": 15.5 },
        "leagueCupsPerLoseReward": 4 })",
                 *arenaConfig);
    Arenas().ForceUnlockArena();
    // Arena 1 gives 60 + 15.5 * 1 = 75.5, cut to 75. With arena 4 in the context below it is 60 +
    // 15.5 * 4 = 122.
    EXPECT_EQ(Arenas().GetMoneyPerGame(true)->Amount(), 75);
    EXPECT_EQ(Arenas().GetMoneyPerGame(false)->Amount(), 7);
    // A defeat pays its own amount, 7, but in the item of a win: the hard currency named in
    // _moneyPerLose is not used.
    EXPECT_EQ(Arenas().GetMoneyPerGame(false)->ItemId().Id(), Coins);
    EXPECT_EQ(Arenas().GetCupsPerGame(false)->Amount(), 4);
    EXPECT_EQ(arenaConfig->LeagueMoneyPerWinReward.GetValueWithContext(FormulaContext().Set<GetArenaLevel>(4)), 122)
        << "every node that reads the arena follows the context";
}

TEST_F(ArenasTest, ASavedRecordHasItsMirrorsBehindItsFields) {
    const std::string saved = ToJson(*Arenas().GetCurrentArenaDatabaseInfo());
    // The record holds the count twice, as a field and as a mirror of it, and the order in the
    // text is part of the format.
    EXPECT_LT(saved.find("\"_totalPlaysCount\""), saved.find("\"IsUnlocked\""));
    EXPECT_THAT(saved, HasSubstr("\"TotalPlaysCount\""));
}

TEST_F(ArenasTest, DifficultyStaysWithinItsRange) {
    // The config asks for -5 to 140, and the result is held within 0 to 100.
    EXPECT_EQ(Arenas().GetEnemyDifficulty(0), 0);
    EXPECT_EQ(Arenas().GetEnemyDifficulty(1), 100);
}

}  // namespace game

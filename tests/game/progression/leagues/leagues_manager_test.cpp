/*
 * Fills weekly leagues with 99 made-up members and the player, moves the clock and checks how
 * cups, places and end dates follow. A test sets the time and the player's cups, generates a
 * league, moves the time on and calls CalculateMembersCups, which gives the members what they
 * earned since their last accrual. The results are read from the saved record. Members are random,
 * so the checks are mostly ranges.
 */
#include "game/progression/leagues/leagues_manager.h"

#include <gmock/gmock.h>

#include <map>
#include <ranges>
#include <set>

#include "engine/content/content.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/opponent_profiles/nicknames.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::Ge;
using testing::Le;

struct LeaguesTest : GameTest {
    LeaguesTest() {
        AddAll();
        Start();
        // The time is fixed so that the week ends on Monday, January 12, whatever day the tests
        // run on.
        Leagues().SetCheatTime(true, DateTime(2026, 1, 7, 12, 0, 0));  // a Wednesday
        SetCups(120);
    }
    void SetCups(int32_t cups) { Get<InventoriesManager>().SetItemAmount(Constants::TrophiesCurrencyId, cups, "test"); }
    LeaguesManager& Leagues() { return Get<LeaguesManager>(); }
    // Asks for the record on each call, so a test sees the current one after a new league has been
    // generated.
    SaveLeagueData& Record() { return *Leagues().SaveLeaguesData(); }
    std::vector<int32_t> CupsOf(Cohorts cohort) {
        std::vector<int32_t> cups;
        for (const LeagueMemberData& member : Record().Members)
            if (member.Cohort == cohort) cups.push_back(member.Cups);
        return cups;
    }
};

TEST_F(LeaguesTest, RankThePlayerAmong99OthersUntilMonday) {
    EXPECT_EQ(Leagues().LeagueIndex(), 0);
    Leagues().GenerateNewLeague({}, false);
    std::map<Cohorts, int> cohorts;
    std::set<std::string> names;
    for (const LeagueMemberData& member : Record().Members) {
        ++cohorts[member.Cohort];
        names.insert(member.Nickname);
        EXPECT_THAT(member.Cups, AllOf(Ge(60), Le(220)));
    }
    EXPECT_EQ(cohorts, (std::map<Cohorts, int>{{Cohorts::Afk, 30},
                                               {Cohorts::Low, 30},
                                               {Cohorts::Medium, 20},
                                               {Cohorts::Hard, 14},
                                               {Cohorts::Pro, 5},
                                               {Cohorts::None, 1}}));
    // The player is the last of the 100 members and is left out, because the 120 cups would break
    // the order. The search is for a neighbour that is greater or equal, so two equal amounts
    // would fail as well.
    const auto others = Record().Members | std::views::take(99);
    EXPECT_EQ(std::ranges::adjacent_find(others, std::greater_equal(), &LeagueMemberData::Cups), others.end())
        << "the members are made with ascending cups";
    EXPECT_THAT(names.size(), Ge(97u));  // few have the same name
    EXPECT_TRUE(Record().GetRanking()[Record().PreviousPlayerData.Index]->IsPlayer);
    EXPECT_EQ(Record().LeagueEndDateTime, DateTime(2026, 1, 12));

    // Sunday evening still belongs to the week that ends at midnight, while half an hour into
    // Monday the league gets the whole new week.
    for (const auto& [now, end] : {std::pair(DateTime(2026, 1, 11, 18, 0, 0), DateTime(2026, 1, 12)),
                                   {DateTime(2026, 1, 12, 0, 30, 0), DateTime(2026, 1, 19)}}) {
        Leagues().SetCheatTime(true, now);
        Leagues().GenerateNewLeague({}, false);
        EXPECT_EQ(Record().LeagueEndDateTime, end);
    }
}

TEST_F(LeaguesTest, MembersPlayWhileThePlayerIsAway) {
    Leagues().GenerateNewLeague({}, false);
    const DateTime start(2026, 1, 7, 12, 0, 0);
    // Everybody starts from zero at a known time, so the cups read below are exactly what was
    // gained since.
    for (LeagueMemberData& member : Record().Members) {
        member.Cups = 0;
        member.LastCupsAccrualTime = start;
    }
    Leagues().SetCheatTime(true, start + TimeSpan::FromHours(50));
    // The player's cups come from the inventory. The calculation has to copy them over the 0 set
    // above.
    SetCups(150);
    for (int i = 0; i < 2; ++i) {  // the second time brings nothing
        Leagues().CalculateMembersCups();
        EXPECT_THAT(CupsOf(Cohorts::None), ElementsAre(150));
        EXPECT_THAT(CupsOf(Cohorts::Afk), Each(0));
        EXPECT_THAT(CupsOf(Cohorts::Low), Each(AllOf(Ge(12), Le(18))));
        EXPECT_THAT(CupsOf(Cohorts::Hard), Each(AllOf(Ge(24), Le(36))));  // twice in 40 hours
    }
    // A hard member gains 12 to 18 cups every 20 hours. At hour 50 two gains are paid and 10 hours
    // are left over. The third gain at hour 60 comes only if those 10 hours were kept, so the
    // accrual time must move to hour 40 and not to the moment of the calculation.
    Leagues().SetCheatTime(true, start + TimeSpan::FromHours(60));
    Leagues().CalculateMembersCups();
    EXPECT_THAT(CupsOf(Cohorts::Low), Each(AllOf(Ge(12), Le(18))));
    EXPECT_THAT(CupsOf(Cohorts::Hard), Each(AllOf(Ge(36), Le(54))));
}

TEST_F(LeaguesTest, AreSavedInOneStepWithTheirNotifications) {
    Leagues().GenerateNewLeague({}, false);
    // Writes out what the new league left pending and clears the log, so the batch found below can
    // only come from the calculation.
    Get<DatabaseManager>().FlushPendingWrites();
    log.clear();
    Leagues().CalculateMembersCups();
    EXPECT_THAT(log, testing::HasSubstr("Save batch committed; files=2"));
}

TEST_F(LeaguesTest, CupsThatAreWonAfterTheWeekDontCount) {
    Leagues().GenerateNewLeague({}, false);
    // From Wednesday noon to the end of the league on Monday there are 108 hours, but the clock is
    // set to Saturday of the following week, 248 hours on. Counted to the end, a hard member has
    // five gains; counted to the present it would have twelve.
    const DateTime start(2026, 1, 7, 12, 0, 0), saturday(2026, 1, 17, 20, 0, 0);
    for (LeagueMemberData& member : Record().Members) {
        member.Cups = 0;
        member.LastCupsAccrualTime = start;
    }
    Leagues().SetCheatTime(true, saturday);
    for (int look = 0; look < 10; ++look) Leagues().CalculateMembersCups();  // Extra cups come with every fifth.
    EXPECT_THAT(CupsOf(Cohorts::Low), Each(AllOf(Ge(24), Le(36))));          // twice in 108 hours
    EXPECT_THAT(CupsOf(Cohorts::Hard), Each(AllOf(Ge(60), Le(90))));         // five times

    // Those who come along have nothing to catch up on.
    Leagues().GenerateNewLeague(Record().CopyRanking(), false);
    // Those who are taken along last gained cups in the old week. Their accrual has to start anew
    // with the league, or the next calculation would pay them for the time in between.
    const std::vector<int32_t> before = CupsOf(Cohorts::Low);
    Leagues().CalculateMembersCups();
    EXPECT_EQ(CupsOf(Cohorts::Low), before);
}

TEST_F(LeaguesTest, GoOnFromTodayWhenTheyBeganOnAWrongDate) {
    // The cheat time is switched off so that the date commands below take effect.
    Leagues().SetCheatTime(false, {});
    Play("date 2027-05-05");
    Leagues().GenerateNewLeague({}, false);
    Play("date 1970-01-01");  // The phone has lost its date for a moment.
    Leagues().CalculateMembersCups();
    EXPECT_EQ(Record().LeagueEndDateTime, DateTime(2027, 5, 10));

    // An earlier but believable date, unlike the one in 1970, moves the end of the league to the
    // next Monday. The accrual times must move too: left in 2027, they would keep the members from
    // gaining anything in the two days that follow.
    Play("date 2026-03-03");
    Leagues().CalculateMembersCups();
    EXPECT_EQ(Record().LeagueEndDateTime, DateTime(2026, 3, 9));
    const std::vector<int32_t> before = CupsOf(Cohorts::Hard);
    Play("calendar 2 days");
    Leagues().CalculateMembersCups();
    for (size_t i = 0; i < before.size(); ++i) EXPECT_GT(CupsOf(Cohorts::Hard)[i], before[i]);
}

TEST_F(LeaguesTest, AWeekOfFiveDuelsADayEndsAmongTheFirstTenAndOneADayDoesNot) {
    // Plays a week from Monday and returns the player's place, counted from 1. Each duel changes
    // the cups first and then recalculates, so the ranking sees the new amount.
    const auto playWeek = [this](const std::vector<int32_t>& cupsOfEachDuel) {
        Leagues().SetCheatTime(false, {});
        Play("date 2026-03-02");
        int32_t cups = 120;
        SetCups(cups);
        Leagues().GenerateNewLeague({}, false);
        for (int day = 0; day < 7; ++day) {
            for (const int32_t change : cupsOfEachDuel) {
                SetCups(cups += change);
                Leagues().CalculateMembersCups();
            }
            Clock::Current().SetUtcNow(Clock::Current().GetUtcNow() + TimeSpan::FromDays(1));
            Leagues().CalculateMembersCups();
        }
        return Record().GetPlayerIndex() + 1;
    };
    // Five duels bring 35 cups a day and lead from 120 to 365 in a week; one duel a day leads to
    // 225. The members are random, so the week is repeated 30 times to show that the place doesn't
    // hang on luck.
    for (int week = 0; week < 30; ++week) {
        EXPECT_LE(playWeek({15, -5, 15, -5, 15}), 10);
        EXPECT_GT(playWeek({15}), 10);
    }
}

TEST_F(LeaguesTest, LeadUpAndTakeOthersAlong) {
    Leagues().GenerateNewLeague({}, false);
    const std::vector<LeagueMemberData> friends{{.Nickname = "Anna", .Cups = 120, .LastCupsAccrualTime = {}}};
    // The flag leads one league up. The fourth is the last, so the index stays there.
    for (const int league : {2, 3, 4, 4}) {
        Leagues().GenerateNewLeague(friends, true);
        EXPECT_EQ(Leagues().LeagueIndex(), league);
        EXPECT_EQ(Record().Members.size(), 100u);
    }
    const auto ranking = Record().GetRanking();
    const int32_t place = Record().PreviousPlayerData.Index;
    EXPECT_EQ(ranking[place - 1]->Nickname, "Anna");  // the player is behind who has as many cups
    // Places 4 and 7 share one reward.
    EXPECT_EQ(Leagues().GetCurrentLeagueData()->GetLeagueReward(7),
              Leagues().GetCurrentLeagueData()->GetLeagueReward(4));
    for (int32_t i = 1; i <= 100; ++i) EXPECT_TRUE(Leagues().GetCurrentLeagueData()->GetLeagueCaseReward(i)) << i;
    SetCups(500);
    Leagues().GenerateNewLeague({}, false);
    EXPECT_EQ(Leagues().LeagueIndex(), 3);
}

TEST_F(LeaguesTest, AreKeptUnlessTheContentHasThemNoMore) {
    Leagues().GenerateNewLeague({}, false);
    Leagues().WinMatch();
    const std::string before = ToJson(Record());
    Restart();
    EXPECT_EQ(ToJson(Record()), before);
    EXPECT_THAT(before, testing::HasSubstr(R"("Cohort":5)")) << "cohorts are saved as numbers";

    // A recalculation has to cope with having no league at all, which counts as index 0.
    Leagues().SetCurrentLeagueData(nullptr);
    Leagues().CalculateMembersCups();
    EXPECT_EQ(Leagues().LeagueIndex(), 0);

    // No league in the content has the id 17. After the calculation and the restart the player is
    // in a full first league again.
    const auto gone = std::make_shared<SaveLeagueData>();
    gone->CurrentLeagueId = 17;
    Leagues().SetCurrentLeagueData(gone);
    Leagues().CalculateMembersCups();
    Restart();
    EXPECT_EQ(Record().Members.size(), 100u);
    EXPECT_EQ(Leagues().LeagueIndex(), 1);
}

TEST_F(LeaguesTest, MakeDoWithFewNamesAndCups) {
    // A single name must do for 99 members, and with 3 cups a spread below the player's amount
    // could fall under zero. Names may repeat here but not be empty.
    ReadAuthored(R"({ "names": ["Anna"] })", Content::Load<Nicknames>("configs/nicknames"));
    SetCups(3);
    Leagues().GenerateNewLeague({}, false);
    EXPECT_EQ(Record().Members.size(), 100u);
    for (const LeagueMemberData& member : Record().Members) {
        EXPECT_GE(member.Cups, 0);
        EXPECT_NE(member.Nickname, "");
    }
}

}  // namespace game

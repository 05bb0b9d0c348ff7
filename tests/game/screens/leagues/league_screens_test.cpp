/*
 * The weekly league is played through the running menu: its table, the screen for a change of
 * place, and the end of the week with its rewards. The fixture starts a league, and the tests then
 * edit the saved record, the cups or the calendar and let the menu react. PutPlayerAt fixes the
 * ranking, while FlipMedal and AcceptStay walk through the screens that end a week. Restarts and
 * kills show what was really saved.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/leagues/league_change_place_screen.h"
#include "game/screens/leagues/leagues_screen.h"
#include "game/screens/leagues/leagues_up_screen.h"
#include "game/screens/leagues/meta_league_controller.h"
#include "game/screens/shell/button_unlock_screen.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

using testing::HasSubstr;

// The weeks end on Mondays, so the league that starts here ends 7 days later and the following
// ones after 14 and 21 days.
const DateTime Monday(2026, 3, 2);

// The player has just left the first arena, on a Monday, and stands in the bronze league.
struct LeagueMenuTest : MenuTest {
    // Arena 2 is what makes a league begin, and 110 cups are too few for the 150 that lead to the
    // next league.
    LeagueMenuTest() {
        Play(R"(
            date 2026-03-02
            given arena 2 110
            wait-for-menu
        )");
    }

    LeaguesManager& Leagues() { return Get<LeaguesManager>(); }
    // The pointer is null until a league has begun, which the constructor has seen to.
    SaveLeagueData& Record() { return *Leagues().SaveLeaguesData(); }
    int32_t GetCoins() { return Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId); }
    int GetTokens(int32_t token) { return Get<TokensManager>().GetTokenAmount(token); }
    MetaLeagueController& Controller() {
        return *Get<DataManager>().GetData<MetaLeagueController>(MetaLeagueController::DataID);
    }

    // The others stop playing and get different cups, so that `index` of them are ahead of the player.
    void PutPlayerAt(int32_t index) {
        // The player is the last of the 100 members and keeps his cups. The others get distinct
        // values around his, and the comparison at the end skips his own value. With index 2 they
        // have +2, +1, -1, -2 and so on, so exactly two are ahead and nobody ties with him. His
        // cups therefore have to be set before this call.
        for (int32_t i = 0; i < 99; ++i) {
            Record().Members[i].Cups = Record().Members.back().Cups + index - i - (i >= index);
            Record().Members[i].Cohort = Cohorts::Afk;
        }
        Leagues().ProvideCurrentLeagueToDatabase();
    }
    // Returns while the loading screen is still up, so the caller has to wait for whatever comes
    // next.
    void ReloadMenu() {
        Leagues().ForceEndLeague();
        Play("wait-shown LoadingScreen");
    }
    // The last button depends on the outcome: "Finish" when the cup goal was reached, "Continue"
    // when the player stays or moves down.
    void FlipMedal(const std::string& lastButton) {
        Play("wait-for Prompt/Flip 90\n tap Prompt/Flip\n wait-for Result/" + lastButton);
    }
    // Claim is hit several times in a row, so a reward that could be paid twice would show in the
    // coins.
    void AcceptStay() {
        FlipMedal("Continue");
        Play("tap Result/Continue\n wait-for Content/Claim\n hammer Content/Claim 3");
    }
};

// This uses the plain menu fixture, because the league fixture has already left the first arena.
TEST_F(MenuTest, BeginsNoLeagueBeforeTheSecondArena) {
    EXPECT_EQ(Get<LeaguesManager>().SaveLeaguesData(), nullptr);
    Get<ArenaManager>().TryUnlockArenas(100);
    EXPECT_EQ(Get<LeaguesManager>().LeagueIndex(), 1);
}

// ---- the table

TEST_F(LeagueMenuTest, PinsThePlayerBelowTheListOrCentresHimInIt) {
    // The list holds the first 50, so index 72, which is place 73, gets a pinned row of its own,
    // and 51 rows are counted.
    PutPlayerAt(72);
    Play(R"(
        tap ButtonsPanel/Leagues
        wait 1
        expect-count Row 51
        expect-text Pinned/Row/Place 73
        expect-text Pinned/Row/Progress 110/150 to next league
        expect Pinned/Row/Pin
        expect-sprite Content/Row[2]/Medal medals/silver
        expect-sprite Content/Row[1]/Case cases/epic_closed
        tap LeaguesTab
    )");
    // The place that was last seen is stored when the player leaves the ranking tab.
    EXPECT_EQ(Record().PreviousPlayerData.Index, 72);

    PutPlayerAt(30);
    // There is no league above the last one, so the progress counts towards a cup goal instead.
    Record().CurrentLeagueId = Leagues().GetAllLeaguesData().back()->Id();
    Play(R"(
        tap RankingTab
        wait 1
        expect-count Row 50
        expect-text Row[Player#5294]/Progress 110/2000 to the cup goal
        expect-not Pinned/Row
        expect-text Row[Player#5294]/Place 31
    )");
    SceneObject& ranking = *ui().GetUiElement<LeaguesScreen>()->GetObject().Find("Safe/Content/Ranking");
    const SceneObject& list = *ranking.Find("Board/List");
    // The second round follows after the ranking was switched off and on, which must centre the
    // player's row again and not leave the list at its top.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_NEAR(list.GetComponentsInChildren<RankingView>().at(30)->GetTransform().GetPosition().y,
                    list.GetTransform().GetPosition().y, 0.01f);
        ranking.SetActive(false);
        ranking.SetActive(true);
        Pass(3);
    }
    Restart();
    EXPECT_EQ(Record().PreviousPlayerData.Index, 30);
}

TEST_F(LeagueMenuTest, MarksThoseWhoMoveUpExceptInTheHighestLeague) {
    // 2100 is above the goal of both leagues below. The one member ahead of the player gets 2101,
    // so his row is tested for the mark as well.
    Record().Members.back().Cups = 2100;
    PutPlayerAt(1);
    for (const auto& [league, mark] : {std::pair(0, "expect"), {3, "expect-not"}}) {
        Record().CurrentLeagueId = Leagues().GetAllLeaguesData()[league]->Id();
        Play("tap ButtonsPanel/Leagues\n wait 1\n expect-text Row[Player#5294]/Ready Cup goal reached!\n" +
             std::string(mark) + " Row[Player#5294]/Up\n " + mark +
             " Content/Row[1]/Up\n tap ButtonsPanel/Home\n wait 0.2");
    }
}

TEST_F(LeagueMenuTest, ListsEverythingOnceHoweverFastTheTabsChange) {
    // With slow loads the rows of one tab are still arriving when the other one opens. A list that
    // was filled by two visits would have more than 50 rows.
    PutPlayerAt(3);
    Play("slow-loads 5\n tap ButtonsPanel/Leagues\n wait-for LeaguesTab");
    for (int round = 0; round < 3; ++round) Play("hammer LeaguesTab 1\n hammer RankingTab 1");
    Play(R"(
        wait 1
        expect-count Row 50
        tap LeaguesTab
        wait 0.5
        expect-count League 3
        expect-text League[1]/Name Diamond
        expect-text League[3]/Name Silver
        expect-text "Current league/Name" Bronze
        tap InfoButton
        wait 0.5
        expect-text "Top ten/Text" 4th-10th
        expect-text Content/First/Rewards/Second/Amount x800
    )");
}

TEST_F(LeagueMenuTest, EndsWithThisWeekOnceAWrongDateIsCorrected) {
    // The league is made on a Wednesday in 2027 and ends on the Monday after it, a minute less
    // than five days away when the timer is read. Once the date is back in 2026, on a Tuesday, it
    // would last more than a year, so its end has to move to the Monday of that week, six days
    // ahead.
    Play("date 2027-05-05");
    Leagues().GenerateNewLeague({}, false);
    Play(R"(
        tap ButtonsPanel/Leagues
        wait-text Header/Timer/Time 4d 23h 59m
        pause
        date 2026-03-03
        resume
        wait 61
        expect-text Header/Timer/Time 5d 23h 59m
    )");
}

TEST_F(LeagueMenuTest, CountsDownAndNamesTheLeagueInTheUnlockPopup) {
    // 26 hours, 5 minutes and 59 seconds show as 1d 02h 05m, since the seconds are cut off.
    // Waiting 61 seconds is sure to pass the minute.
    Record().LeagueEndDateTime = Leagues().GetNow() + TimeSpan::FromSeconds(26 * 3600 + 5 * 60 + 59);
    Play("tap ButtonsPanel/Leagues\n wait-text Header/Timer/Time 1d 02h 05m\n wait 61");
    Play("expect-text Header/Timer/Time 1d 02h 04m\n open ButtonUnlockScreen");
    ui().GetUiElement<ButtonUnlockScreen>()->ShowScreen(ButtonsKey::Leagues);
    Play("expect-sprite Unlock/Icon leagues/bronze");
}

// ---- a change of place

TEST_F(LeagueMenuTest, ShowsSmallChangesOfPlaceOnEveryThirdVisitAndLargeOnesAlways) {
    Content::Load<LeaguesConfig>("configs/leagues").MembersAmount = 0;  // Nobody wins extra cups.
    Record().PreviousPlayerData.Index = 50;
    // The first visit shows a move by one place, the next two small moves stay hidden, and the
    // fourth visit shows one again. Then 52 is five places from 47 and appears at once, although
    // the visit before had a screen too. The second 52 is no change.
    for (const auto& [index, isShown] :
         {std::pair(49, true), {48, false}, {45, false}, {47, true}, {52, true}, {52, false}}) {
        SCOPED_TRACE(index);
        PutPlayerAt(index);
        ReloadMenu();
        Play("wait-for-menu\n wait 1");
        ASSERT_EQ(ui().ContainsUiElement<LeagueChangePlaceScreen>(), isShown);
        if (!isShown) continue;

        Play("wait-for Safe/Exit\n expect-count Row 100");
        EXPECT_EQ(Record().PreviousPlayerData.Index, index);
        for (const RankingView* row :
             ui().GetUiElement<LeagueChangePlaceScreen>()->GetObject().GetComponentsInChildren<RankingView>()) {
            const int place = std::stoi(row->GetObject().Find("Place")->GetComponent<Label>()->GetText());
            // The rows are 156 high and hang from the top, so place 1 is centred at -78 and place
            // 2 at -234. Once the climb is over, each row has to be where its number says.
            EXPECT_NEAR(row->GetRect().GetAnchoredPosition().y, -156 * (place - 0.5f), 0.1f);
        }
        Play("expect-text Row[Player#5294]/Place " + std::to_string(index + 1) + "\n tap Safe/Exit\n wait 1");
    }
}

TEST_F(LeagueMenuTest, LetsAPlayerWhoIsNoMemberLeaveTheClimb) {
    // The player is the last member, so this removes him. The screen then has no rows to move but
    // must still offer its exit.
    Record().Members.pop_back();
    ReloadMenu();
    Play("wait-for Safe/Exit\n expect-count Row 0\n tap Safe/Exit\n wait-gone LeagueChangePlaceScreen\n wait-for Play");
}

// ---- the end of the week

TEST_F(LeagueMenuTest, RemindsAnAbsentPlayerOfTheLeagueItsLastDayAndItsEnd) {
    Play("restart\n wait-for-menu");
    // The days add up: Tuesday, then Sunday as the last day of the week, then the Monday on which
    // the next one begins.
    for (const auto& [daysLater, title] :
         {std::pair(1, "The league goes on"), {5, "The league ends soon"}, {1, "A new league has begun"}}) {
        const std::string message = std::string("[Notifications] ") + title;
        // The log keeps everything, so the message must be absent before the step, or finding it
        // afterwards would prove nothing.
        EXPECT_THAT(log, testing::Not(HasSubstr(message)));
        Play("calendar " + std::to_string(daysLater) + " days\n wait 3");
        EXPECT_THAT(log, HasSubstr(message));
    }
}

TEST_F(LeagueMenuTest, EndsOneWeekAndPaysOnceWhateverTheCalendarDoes) {
    const int32_t coins = GetCoins();
    // Many weeks go by, but one league was open, so one end is shown and one reward of 100 is
    // paid. The new date is a Tuesday, 6 April 2027, and the next league ends on the Monday after
    // it.
    Play("calendar 400 days\n restart");
    AcceptStay();
    EXPECT_EQ(GetCoins(), coins + 100);
    const DateTime end = Record().LeagueEndDateTime;
    EXPECT_EQ(end, DateTime(2027, 4, 12));
    EXPECT_EQ(Record().Members.size(), 100u);
    Pass(3);
    EXPECT_THAT(Get<CasesManager>().CaseIdToObtainQueue(), testing::IsEmpty()) << "the case opens in this visit";

    // Going back a week and forward again never passes the new end, so no league may close and the
    // end must not move.
    for (const char* change : {"calendar -7 days", "calendar 7 days"}) {
        Play(std::string(change) + "\n restart\n wait-for-menu\n wait 1\n expect-not LeaguesUpScreen");
        EXPECT_EQ(Record().LeagueEndDateTime, end);
    }
}

TEST_F(LeagueMenuTest, EndsAWeekThatRanOutDuringADuelOrBeforeTheTableWasOpened) {
    // The week runs out while the duel is on. The duel and its case are finished first, and the
    // end of the league waits for the menu.
    Play(R"(
        tap Play
        wait-shown "Player health" 30
        calendar 7 days
        repeat
            aim Opponent/Figure/Hips/Spine/Chest/Neck/Head 3
        until Victory 300
        wait-for Continue
        tap Continue
        wait-for OpenCase/Collect 90
        tap OpenCase/Collect
    )");
    AcceptStay();
    EXPECT_EQ(Record().LeagueEndDateTime, Monday + TimeSpan::FromDays(14));

    Pass(3);
    // The new league has other members, so the player is put where he was last seen. Otherwise a
    // change of place could come up after the restart.
    PutPlayerAt(Record().PreviousPlayerData.Index);
    // Here the date changes after the menu has started, so opening the table has to notice that
    // the week is over.
    Play("restart\n wait-for-menu\n calendar 7 days\n tap ButtonsPanel/Leagues");
    AcceptStay();
    EXPECT_EQ(Record().LeagueEndDateTime, Monday + TimeSpan::FromDays(21));
}

TEST_F(LeagueMenuTest, ClosesAWeekThatRanOutInTheOpenMenuInPlaceOfTheNextDuel) {
    // Two defeats bring "Bad luck" and a boost, and the cups fly in.
    ArenaManager& arenas = Get<ArenaManager>();
    for (int defeat = 0; defeat < 2; ++defeat) arenas.IncreasePlaysAmount(false);
    // These cups wait to be shown in the menu, and with the defeats above they give it several
    // things to do besides ending the league.
    arenas.PreviousCupsRewardData = {15};
    int loads = 0;
    std::vector<std::string_view> shown;
    const auto onShown = ui().OnScreenShowed.Subscribe([&](AbstractScreen* screen) {
        // The event can also come without a screen.
        if (!screen) return;
        loads += Is<LoadingScreen>(screen);
        shown.push_back(screen->GetType().name);
    });
    Play("calendar 7 days\n hammer Safe/Play 5");
    Play("wait-for Prompt/Flip 90");
    // Five quick taps on Play must lead to a single reload, with no duel and no offer in between.
    EXPECT_EQ(loads, 1);
    for (const char* unwanted : {"NewFindOpponentsScreen", "YouLostScreen", "QuickBoostOfferScreen"})
        EXPECT_THAT(shown, testing::Not(testing::Contains(unwanted)));
    EXPECT_EQ(arenas.PreviousCupsRewardData.Reward, 0);

    // A league that stays open for whatever reason is no obstacle.
    ui().HideUiElement<LeaguesUpScreen>();
    // With the screen gone, the same button must start a search again.
    Play("wait-for Safe/Play\n tap Safe/Play\n wait-shown Search");
}

TEST_F(LeagueMenuTest, SavesTheRewardAndTheNextLeagueTogether) {
    // 160 cups are above the 150 for the next league. They are set before the ranking, which is
    // derived from them.
    Play("given arena 2 160\n wait 0.1");
    PutPlayerAt(0);
    const int32_t coins = GetCoins();
    Play("calendar 7 days\n restart");

    FlipMedal("Finish");
    // Flipping the medal only shows the result. A kill at this point must leave the coins and the
    // league as they were, and the same end is offered again.
    KillAndRestart();
    EXPECT_EQ(GetCoins(), coins);
    EXPECT_EQ(Leagues().LeagueIndex(), 1);

    FlipMedal("Finish");
    Play("expect-text Result/Place #1\n hammer Result/Finish 1");
    // The app dies right after Finish is tapped, so the reward, the tokens and the new league must
    // already be saved by then. If one of them came later, it would be lost or paid twice.
    KillAndRestart();
    EXPECT_EQ(GetCoins(), coins + 800) << "the reward is that of the league that has ended";
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);
    EXPECT_EQ(GetTokens(Constants::LeagueFirstPlaceTokenId), 1);
    EXPECT_EQ(GetTokens(Constants::LeagueUpTokenId), 1);
    EXPECT_EQ(Leagues().LeagueIndex(), 2);
    EXPECT_EQ(Record().LeagueEndDateTime, Monday + TimeSpan::FromDays(14));
}

TEST_F(LeagueMenuTest, TheEndOfAWeekTellsWhereThePlayerGoesOnAndWhoHeIsNow) {
    struct Case {
        int league, cups;
        std::string lastButton, shown;
    };
    // Bronze with 160 moves up, silver stays with 160 but falls with 140, and the highest league
    // cannot move up even at its goal of 2000. The text continues an "expect-text" command and may
    // hold further lines of the script.
    for (const auto& [league, cups, lastButton, shown] : {
             Case{1, 160, "Finish", "Promoted You move up!\n expect-text League Silver\n expect-text BonusUp/New +5%"},
             Case{2, 160, "Continue", "Stay Your league for the new week\n expect-text League Silver"},
             Case{2, 140, "Continue", "League Bronze\n expect-text Result/Bonus/Value +0%\n expect-not Promoted"},
             Case{4, 2000, "Finish", "League Diamond\n expect-text Result/Bonus/Value +15%\n expect-not Promoted"},
         }) {
        SCOPED_TRACE(shown);
        // Leagues are numbered from 1, the list from 0.
        const LeagueData& ended = *Leagues().GetAllLeaguesData()[league - 1];
        Record().CurrentLeagueId = ended.Id();
        // The record keeps its own copy of the cup goal, so it has to follow when the league is
        // exchanged.
        Record().LeagueCupsAmount = ended.LeagueCupsAmount;
        Get<InventoriesManager>().SetItemAmount(Constants::TrophiesCurrencyId, cups, "test");
        PutPlayerAt(0);
        // The name changes after the league was made, and the table below must show the new one.
        Get<ProgressManager>().SetPlayerName("Bob " + std::to_string(cups));
        Controller().SpawnLeagueEndScreen().Forget();
        FlipMedal(lastButton);
        Play("expect-text " + shown);
        // Only this way leads on to a page with the table. The reward is not claimed there, and
        // the screen is just hidden before the next round.
        if (lastButton == "Continue")
            Play("tap Result/Continue\n wait 0.5\n expect-text First/Name Bob " + std::to_string(cups));
        ui().HideUiElement<LeaguesUpScreen>();
        Pass(1);
    }
}

TEST_F(LeagueMenuTest, TakesAlongTheWeakestQuarterOfThoseWhoShareThePlayersFate) {
    const int32_t coins = GetCoins();
    // The cups run from 110 to 208. Of the 40 members below 150 a quarter is 10, from "old 0" to
    // "old 9". Of the 59 others it is 14, rounded down, from "old 40" to "old 53".
    for (const auto& [isLeagueUp, firstKept, keptCount] : {std::tuple(false, 0, 10), {true, 40, 14}}) {
        for (int32_t i = 0; i < 99; ++i) {
            Record().Members[98 - i].Cups = 110 + i;  // Forty are below the threshold.
            Record().Members[98 - i].Nickname = "old " + std::to_string(i);
        }
        // With 100 members, 101 is a place that no reward covers.
        Controller().EndLeague(isLeagueUp, 101);

        std::vector<int32_t> kept;
        // Newcomers have other names, so the prefix finds those who were taken along, and the
        // number after it tells how strong they were.
        for (const LeagueMemberData& member : Record().Members)
            if (member.Nickname.starts_with("old ")) kept.push_back(std::stoi(member.Nickname.substr(4)));
        ASSERT_EQ(std::ssize(kept), keptCount);
        EXPECT_EQ(kept.front(), firstKept);
        EXPECT_EQ(kept.back(), firstKept + keptCount - 1);
    }
    EXPECT_EQ(GetCoins(), coins) << "a place without an interval brings nothing";
    EXPECT_THAT(log, HasSubstr("League Ended"));
}

}  // namespace
}  // namespace game

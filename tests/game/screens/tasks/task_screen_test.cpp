/*
 * Plays the task screen through its buttons and checks the order of its cards, the payment of
 * tasks and milestones, and the change of the day. Progress comes from tokens registered directly
 * with the manager, so no duel is needed except for the banner. Amounts are read before a claim
 * and compared afterwards, often across a kill, which shows that a payment was saved and made
 * once. Cards and controllers are looked up below the open screen, so Open has to come first, and
 * again after each kill.
 */
#include "game/screens/tasks/task_screen.h"

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_events.h"
#include "game/screens/tasks/tasks_controller.h"
#include "game/services/events/events_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

constexpr int32_t Coins = Constants::SoftCurrencyId, Points = UID::Hash("DailyTaskPoints");

// The first day's list is dealt. Its task for three head shots pays 80 coins and the 10 points of the first milestone,
// which pays 100 coins.
struct TaskScreenTest : MenuTest {
    void Register(int32_t token, int amount) { Get<TokensManager>().RegisterToken(token, amount); }
    int32_t AmountOf(int32_t itemId) { return Get<InventoriesManager>().GetItemAmount(itemId); }
    void Open() { Play("wait-for Home/Safe/Tasks\n tap Home/Safe/Tasks\n wait-for \"Main tab\"\n wait 0.5"); }
    SceneObject& Daily() { return *ui().GetUiElement<TaskScreen>()->GetObject().FindBelow("Daily"); }
    // The ids of the daily list's cards, from top to bottom and without the name of their sequence.
    std::string Cards() {
        // Cutting eight characters requires that each id is at least that long, as substr throws
        // otherwise. Each id is followed by a space, so the expected lists end with one as well.
        std::string ids;
        for (const TaskContainer* card : Daily().GetComponentsInChildren<TaskContainer>())
            ids += card->LastData().As<Tasks::Task>()->Id().Name().substr(8) + " ";
        return ids;
    }
};

TEST_F(TaskScreenTest, SortsDoneThenOpenThenClaimedTasks) {
    Register(Constants::PlayGame, 1);
    Register(Constants::DealDamageRifle, 300);
    // Three head shots finish their task. The rifle task has only advanced with 300 damage, yet it
    // moves ahead of Begin, while without progress it stands behind Win.
    Register(Constants::HeadShot, 3);
    Open();
    EXPECT_EQ(Cards(), "HeadShots RifleDamage Begin Play PlayOn Win PlayTime FreeGems ");
    // This makes five games in all, which finishes Begin and Play too. The first three cards can
    // now be claimed.
    Register(Constants::PlayGame, 4);
    Play("tap Frame/Safe/Close\n wait 0.2");
    Open();
    // The claims go from the third card up to the first, because a claimed card moves to the end
    // and would shift the cards below it.
    Play(
        "tap Task[3]/State/Claim\n wait 1.2\n tap Task[2]/State/Claim\n wait 1.2\n tap Task[1]/State/Claim\n wait 1.2");
    EXPECT_EQ(Cards(), "RifleDamage PlayOn Win PlayTime FreeGems HeadShots Play Begin ");
}

TEST_F(TaskScreenTest, ATaskThatIsDoneWhileTheListIsOpenCanBeClaimedAtOnce) {
    Open();
    Play("expect-not State/Claim");
    Register(Constants::HeadShot, 3);
    Play("wait 0.2\n expect-text Task[1]/Progress/Count 3/3\n tap Task[1]/State/Claim\n wait 1.2");
    EXPECT_EQ(Cards(), "Begin Play PlayOn Win RifleDamage PlayTime FreeGems HeadShots ");
}

TEST_F(TaskScreenTest, FiveTapsPayOnceAndAKillLosesNothing) {
    Register(Constants::HeadShot, 3);
    // Read after the task is done but before it is claimed, so the differences below are the
    // claims alone: 80 for the task, then 80 + 100 = 180 with the milestone.
    const int32_t coins = AmountOf(Coins);
    Open();
    Play("hammer Task[1]/State/Claim 5\n crash");
    Open();
    EXPECT_EQ(AmountOf(Coins), coins + 80);
    Play("expect-not State/Claim\n hammer \"Milestone 10/Take\" 5\n crash");
    Open();
    // Ten points don't reach the milestone at 30, so the taps on it must pay nothing. The points
    // stay at 10, as a claimed milestone doesn't use them up.
    Play("expect \"Milestone 10/Taken\"\n hammer \"Milestone 10/Take\" 5\n hammer \"Milestone 30/Take\" 5");
    EXPECT_EQ(AmountOf(Coins), coins + 180);
    EXPECT_EQ(AmountOf(Points), 10);
}

TEST_F(TaskScreenTest, AMainTaskReportsOnlyTheClaimThatPays) {
    Register(Constants::HeadShot, 1);
    Open();
    Play("tap \"Daily tab\"\n wait 0.2\n hammer Task[1]/State/Claim 5");
    Restart();
    const std::string events = ReadFile(folder.path / "KelvaraAnalyticsSDK/events.txt");
    EXPECT_NE(events.find("\"task name\":\"HeadShot\""), events.npos);
    // The first and the last place are the same only if the text occurs once. That would also hold
    // if it were missing, so the line above looks for the task's name first.
    EXPECT_EQ(events.find("Global Task Completed"), events.rfind("Global Task Completed"));
}

TEST_F(TaskScreenTest, AnOpenMenuBeginsTheNewDayUnlessItShowsTheTasks) {
    // He has reached all milestones and claimed none. The last one brings a case.
    Get<InventoriesManager>().AddItem(Points, 50, "test");
    const int32_t coins = AmountOf(Coins);
    Open();
    // While the tasks are shown the new day has to wait, so neither the coins nor the count of
    // days may change yet.
    Play("calendar 1 days\n wait 3");
    EXPECT_EQ(AmountOf(Coins), coins);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame), 1);

    Play("tap Frame/Safe/Close\n wait-shown OpenCase 3\n tap-through");
    // The first milestone alone pays 100 coins. The case may add more, so this is a lower bound.
    EXPECT_GE(AmountOf(Coins), coins + 100);
    EXPECT_EQ(AmountOf(Points), 0);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame), 2);
    Play("expect-counter \"Top level/Coins\" SoftCurrencyId\n expect-not Home/Safe/Tasks/Badge");

    // A duel counts for the tasks of its day.
    Play("calendar 1 days\n wait 1.1");
    const auto today = Get<DailyTasksManager>().ActualTasksConfig();
    EXPECT_FALSE(today->IsResetDue());
    Restart();
    WaitForMenu();
    // The restart must find the list that was dealt for this day and not deal another one.
    EXPECT_EQ(Get<DailyTasksManager>().ActualTasksConfig()->TasksSequense()->ID(), today->TasksSequense()->ID());
}

TEST_F(TaskScreenTest, WhoOpensTheTasksRightAfterMidnightBeginsTheDayAsWell) {
    Get<InventoriesManager>().AddItem(Points, 50, "test");
    // Waiting for a tick puts the next one almost a second away, so the tap comes before the
    // menu's own check and the screen has to begin the day. The flag is declared before the
    // subscription and so outlives the callback that sets it.
    bool hasTicked = false;  // The menu looks for a new day each second.
    const Subscription onTick = Get<TimerManager>().OnSecondTick.Subscribe([&] { hasTicked = true; });
    while (!hasTicked) application->Frame();
    Play("calendar 1 days\n tap Home/Safe/Tasks\n wait-shown OpenCase 3\n tap-through");
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NewDayEnterGame), 2);
}

TEST_F(TaskScreenTest, AMilestoneThatCannotBePaidOrIsOutdatedIsNotClaimed) {
    Get<InventoriesManager>().AddItem(Points, 30, "test");
    Open();
    auto& controller = *Daily().GetComponent<TasksController>();
    const auto milestones = Get<DailyTasksManager>().ActualTasksConfig()->GetSortedMilestones();
    // With 30 points both milestones are reached, so only the missing reward and the replaced list
    // can stop their claims. The pointers keep them at hand after the list is replaced.
    const MilestonePtr broken = milestones[0].value, outdated = milestones[1].value;
    ReadJson(R"({ "_reward": null })", *broken);
    controller.ClaimProgressReward(broken).Forget();
    // A claim that fails has to give back its reservation as well, or the milestone could not be
    // claimed later.
    EXPECT_FALSE(broken->IsClaimed() || broken->IsReserved);

    Get<DailyTasksManager>().SetTasksConfig(true);
    const int32_t gems = AmountOf(Constants::HardCurrencyId);
    controller.ClaimProgressReward(outdated).Forget();
    EXPECT_EQ(AmountOf(Constants::HardCurrencyId), gems);
}

TEST_F(TaskScreenTest, TheBadgeStaysLitUntilTheReachedMilestoneIsClaimedToo) {
    // No task is done, so the reached milestone alone lights the badge.
    Get<InventoriesManager>().AddItem(Points, 10, "test");
    Open();
    Play(R"(
        expect "Daily tab/Badge"
        expect-not "Main tab/Badge"
        expect "Milestone 10/Ready"
        tap "Milestone 10/Take"
        wait 0.1
        expect-not "Daily tab/Badge")");
}

TEST_F(TaskScreenTest, AnAutomaticMilestoneIsPaidOnce) {
    Register(Constants::HeadShot, 3);
    const int32_t coins = AmountOf(Coins);
    Open();
    // The flag is set on the live controller, which exists only once the screen is open. The claim
    // of the task then pays the milestone without a tap, and the taps on it must not pay a second
    // time.
    ReadJson(R"({ "_isAutoClaimProgressReward": true })", *Daily().GetComponent<TasksController>());
    Play("tap Task[1]/State/Claim\n wait-shown \"Milestone 10/Taken\"\n hammer \"Milestone 10/Take\" 5\n crash");
    Open();
    EXPECT_EQ(AmountOf(Coins), coins + 180);
}

TEST_F(TaskScreenTest, ClosingWhileCardsArriveOrAnimateLeavesOneCardForEachTask) {
    Register(Constants::HeadShot, 3);
    // Slow loads keep the cards on their way while the screen closes. Cards that arrive late must
    // not be added to those of the next opening.
    Play("slow-loads 20\n tap Home/Safe/Tasks\n wait-for Frame/Safe/Close\n tap Frame/Safe/Close");
    Open();
    Play("wait 2\n tap Task[1]/State/Claim\n wait-for Frame/Safe/Close\n tap Frame/Safe/Close");
    Open();
    Pass(1);
    EXPECT_EQ(Cards(), "Begin Play PlayOn Win RifleDamage PlayTime FreeGems HeadShots ");
    // A card whose animation was cut off by closing must be back at its full size.
    for (const TaskContainer* card : Daily().GetComponentsInChildren<TaskContainer>())
        EXPECT_EQ(card->GetTransform().GetLocalScale().x, 1);
}

TEST_F(TaskScreenTest, AWinThatCompletesATaskShowsItsBannerAtTheResult) {
    // The tasks that the shots of the duel would advance are done beforehand, so only the win brings a banner.
    Register(Constants::HeadShot, 3);
    Register(Constants::DealDamageRifle, 500);
    // These two wins and the one of the duel make the three that the task asks for.
    for (int win = 0; win < 2; ++win) Get<EventsManager>().Fire(GameWonEvent{});
    Play(R"(
        tap-through
        tap Safe/Play
        wait 12
        repeat
            aim Opponent/Figure/Hips/Spine/Chest/Neck/Head 3
        until Victory 300
        wait-shown "Task banner/Sheet"
        wait-text "Task banner/Sheet/Title" Win 3 duels
        wait-text "Task banner/Sheet/Bar/Progress" Done!
        expect Victory)");
}

// The cards and the bars state the points and thresholds as plain texts.
TEST_F(TaskScreenTest, ShowsThePointsThatTheListsPay) {
    Open();
    for (const auto& [list, name] : {std::pair("tasks/daily", "Daily"), std::pair("tasks/main", "Main")}) {
        const auto& config = Content::Load<TasksConfig>(list);
        for (const auto& [threshold, milestone] : config.DailyTasksRewards())
            Play(Format("expect-text \"{0}/Page/Head/Bar/Milestone {1}/State\" {1}", name, threshold));
        for (const auto& sequence : config.TaskSequenses())
            for (const TaskPtr& task : sequence->ActiveTasks()) {
                const auto* reward = Cast<ComplexReward>(task->Reward().get());
                if (!reward) continue;
                // The cast is unchecked and relies on the lists naming the points as the first
                // part of each combined reward.
                const auto& points = static_cast<const ItemReward&>(*reward->Rewards().front());
                EXPECT_TRUE(points.ItemId() == config.ExpId() && points.Amount() == 10) << task->Id().Name();
            }
        // The tap comes after the daily page has been checked and brings up the page that the
        // second pass reads.
        Play("tap \"Main tab\"\n wait 0.2");
    }
}

}  // namespace
}  // namespace game

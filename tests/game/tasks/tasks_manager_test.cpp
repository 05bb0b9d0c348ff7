/*
 * Deals lists of daily and main tasks from authored configs and checks how they are counted,
 * claimed, saved and replaced. Head shots are registered as tokens, which the tasks' conditions
 * count, and a claimed task pays an item into the inventories. The daily list changes with the
 * local date and pays its milestones when it does, whereas the main list is refilled as tasks are
 * claimed. Tests reach the managers through Daily and Main, and either call may itself deal a new
 * list.
 */
#include "game/tasks/tasks_manager.h"

#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

constexpr int32_t Gems = Constants::HardCurrencyId, Points = UID::Hash("DailyTaskPoints");

// A task for so many head shots. It pays one point, and `more` adds members to it.
std::string HeadShots(const std::string& id, int count, const std::string& more = "") {
    // The text in `more` is pasted in as it is, so it has to end with a comma unless it is empty.
    return R"({ "_dataId": ")" + id + R"(", )" + more + R"(
        "_completeCondition": { "type": "RegisterTokenCondition", "_tokenId": "HeadShot", "_satisfyingValue": )" +
           std::to_string(count) + R"( },
        "_reward": { "type": "ItemReward", "_itemId": "DailyTaskPoints", "_amountFormula": 1 } })";
}

// One milestone as a JSON member: at so many points it pays so many gems.
std::string GemsAt(int threshold, int gems) {
    return '"' + std::to_string(threshold) + R"(": { "_reward": { "_rewards": [
        { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": )" +
           std::to_string(gems) + " } ] } }";
}

const std::string NeedsShotgun =
    R"("_appearanceCondition": { "type": "ContainTokenCondition", "_tokenId": "GetShotgunTokenId" },)";

struct TasksTest : GameTest {
    // The milestones are listed out of order on purpose of the test: payment has to follow their
    // thresholds. Their gems, 1, 10, 100 and 1000, differ so that a sum tells which were paid.
    // Sequence A has four tasks but shows at most three.
    std::shared_ptr<TasksConfig> dailyConfig = Authored<TasksConfig>(
        R"({ "_expId": "DailyTaskPoints", "_isRepeatable": true, "_resetAtLocalMidnight": true,
             "_dailyTasksRewards": { )" +
        GemsAt(150, 100) + "," + GemsAt(50, 1) + "," + GemsAt(100, 10) + "," + GemsAt(200, 1000) + R"( },
             "_taskSequenses": [
                 { "_id": "A", "_maxTask": 3, "_activeTasks": [ )" +
        HeadShots("a1", 2, R"("_isDependentOnPrevious": true,)") + "," + HeadShots("a2", 1, NeedsShotgun) + "," +
        HeadShots("a3", 5, R"("_isDependentOnPrevious": true,)") + "," + HeadShots("a4", 1) + R"( ] },
                 { "_id": "B", "_activeTasks": [ )" +
        HeadShots("b1", 1) + R"( ] },
                 { "_id": "C", "_activeTasks": [
                     { "_dataId": "time", "_completeCondition": { "type": "PlayTimeCondition", "_satisfyingValue": 2 } },
                     { "_dataId": "level", "_completeCondition":
                         { "type": "ReachUpgradeLevel", "_upgradeId": "Woodpecker", "_satisfyingValue": 2 } },
                     { "_dataId": "case", "_completeCondition": { "type": "VoidCondition" },
                       "_reward": { "type": "CaseReward", "_caseId": "WoodenCase", "_amountFormula": 1 } } ] } ] })");
    // Up to three tasks are shown, and new ones come once fewer than two are left unclaimed. Six
    // tasks are enough for one full refill and one that runs short.
    std::shared_ptr<TasksConfig> mainConfig = Authored<TasksConfig>(
        R"({ "_expId": "MainTaskPoints", "_taskSequenses": [ { "_id": "M", "_maxTask": 3, "_minTask": 2, "_activeTasks": [ )" +
        HeadShots("m1", 1) + "," + HeadShots("m2", 1) + "," + HeadShots("m3", 9) + "," + HeadShots("m4", 1) + "," +
        HeadShots("m5", 1) + "," + HeadShots("m6", 1) + " ] } ] }");

    TasksTest() {
        // Ten minutes before local midnight, so a short skip reaches the next day.
        application->clock->SetUtcNow(DateTime(2026, 3, 1, 23, 50, 0, DateTime::Kind::Local).ToUtc());
        Replace<DailyTasksManager>(*dailyConfig);
        Replace<MainTasksManager>(*mainConfig);
        AddAll();
        Start();
    }

    DailyTasksManager& Daily() { return Loaded<DailyTasksManager>(); }
    MainTasksManager& Main() { return Loaded<MainTasksManager>(); }
    // Validates the list before handing out the manager. After a change of the clock this is the
    // moment when a new list is dealt, so a bare call of Daily() in a test has an effect.
    template <class Manager>
    Manager& Loaded() {
        Get<Manager>().ValidateTasksConfigCreation();
        return Get<Manager>();
    }
    static TaskPtr At(const TasksManager& manager, size_t index) {
        return manager.ActualTasksConfig()->ActiveTasks().at(index);
    }
    static std::string Ids(const TasksManager& manager) {
        std::string ids;
        for (const TaskPtr& task : manager.ActualTasksConfig()->ActiveTasks()) ids += task->Id().Name() + " ";
        return ids;
    }
    void Shoot(int heads) { Get<TokensManager>().RegisterToken(Constants::HeadShot, heads); }
    void Skip(TimeSpan span) { application->clock->SetUtcNow(application->clock->GetUtcNow() + span); }
    int32_t AmountOf(int32_t itemId) { return Get<InventoriesManager>().GetItemAmount(itemId); }
};

TEST_F(TasksTest, AreDealtAnewWhenTheyWereDealtOnAWrongDate) {
    // The days add up: the same date, 400 ahead, back to the first date, then a week before it. A
    // list from 400 days ahead is replaced, but one from a week ahead is kept.
    for (const auto& [days, ids] :
         {std::pair(0, "a1 a3 "), {400, "b1 "}, {-400, "time level case "}, {-7, "time level case "}}) {
        Skip(TimeSpan::FromDays(days));
        EXPECT_EQ(Ids(Daily()), ids) << days;
    }
}

TEST_F(TasksTest, SavesWhatTheMembersOfAGroupHaveCounted) {
    // Both members of the group need two shots, and one is fired per round. The second round can
    // complete the task only if the first shot was saved for both members before the kill.
    const std::string member = R"({ "type": "RegisterTokenCondition", "_tokenId": "HeadShot", "_satisfyingValue": 2 })";
    ReadAuthored(R"({ "_taskSequenses": [ { "_id": "G", "_activeTasks": [ { "_dataId": "both",
                     "_completeCondition": { "type": "AndCondition", "_conditions": [ )" +
                     member + "," + member + " ] } } ] } ] }",
                 *dailyConfig);
    for (const bool isDone : {false, true}) {
        EXPECT_EQ(Ids(Daily()), "both ");
        // Written before the shot, so that the next flush has to notice the new count by itself.
        Get<DatabaseManager>().FlushPendingWrites();  // the list as it was dealt
        Shoot(1);
        EXPECT_EQ(At(Daily(), 0)->CanBeClaimed(), isDone);
        Get<DatabaseManager>().FlushPendingWrites();
        KillAndRestart();
    }
}

TEST_F(TasksTest, DealsTheNextSequenceAfterEachLocalMidnight) {
    EXPECT_EQ(Ids(Daily()), "a1 a3 ");
    // 23:59, still the same day; one more minute makes it midnight.
    Skip(TimeSpan::FromMinutes(9));
    EXPECT_EQ(Ids(Daily()), "a1 a3 ");
    Skip(TimeSpan::FromMinutes(1));
    EXPECT_EQ(Ids(Daily()), "b1 ");

    // A clock set back by a week keeps the list. A jump of 400 days moves on by one sequence, to
    // C, and not by one for each day.
    Skip(TimeSpan::FromDays(-7));
    Restart();
    EXPECT_EQ(Ids(Daily()), "b1 ");
    Skip(TimeSpan::FromDays(400));
    Restart();
    EXPECT_EQ(Ids(Daily()), "time level case ");

    // After C the sequences begin again with A. The token now lets a2 appear, which takes the
    // third place, so a4 stays out.
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    Daily().SetTasksConfig(true);
    EXPECT_EQ(Ids(Daily()), "a1 a2 a3 ");
}

TEST_F(TasksTest, KeepsProgressAndPaysATaskOnce) {
    std::string told;
    // Deals the list first; without it there would be no task to count the shot.
    Daily();
    Shoot(1);
    Restart();
    const Subscription changed = Daily().OnTaskChanged.Subscribe([&](const TaskPtr& t) { told += t->Id().Name(); });
    const Subscription done = Daily().OnTaskSatisfied.Subscribe([&](const TaskPtr&) { told += "!"; });
    // One shot of two: a task that isn't done can't be claimed, and the attempt must not spoil it.
    EXPECT_FALSE(Daily().TryClaimTask(At(Daily(), 0)));
    Shoot(1);
    // The second shot changes a1, completes it and then reaches a3. So a3 counts although it stays
    // inaccessible until a1 is claimed.
    EXPECT_EQ(told, "a1!a3");
    EXPECT_TRUE(At(Daily(), 0)->IsAccessible());
    EXPECT_FALSE(At(Daily(), 1)->IsAccessible());

    EXPECT_TRUE(Daily().TryClaimTask(At(Daily(), 0)));
    EXPECT_FALSE(Daily().TryClaimTask(At(Daily(), 0)));
    EXPECT_TRUE(At(Daily(), 1)->IsAccessible());
    KillAndRestart();
    EXPECT_FALSE(Daily().TryClaimTask(At(Daily(), 0)));
    // One point, after two refused attempts to claim the same task again, the last of them after a
    // kill.
    EXPECT_EQ(AmountOf(Points), 1);
}

TEST_F(TasksTest, SavesACaseTogetherWithTheClaimThatPaidIt) {
    // Moves on from A through B to C, whose third task has a condition that needs nothing and can
    // be claimed at once.
    for (int day = 0; day < 2; ++day) Daily().SetTasksConfig(true);
    ASSERT_TRUE(Daily().TryClaimTask(At(Daily(), 2)));
    KillAndRestart();
    EXPECT_FALSE(Daily().TryClaimTask(At(Daily(), 2)));
    // Exactly one case: had just one of claim and case been written, the queue would be empty or
    // the task could be claimed again.
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);
}

TEST_F(TasksTest, CountsMinutesAndUpgradeLevels) {
    for (int day = 0; day < 2; ++day) Daily().SetTasksConfig(true);
    Get<UpgradeManager>().AddUpgradeLevel(UID::Hash("Woodpecker"), 1);
    // 110 seconds are short of the two minutes, and one level is short of the two. With 45 seconds
    // and one level more, both tasks are done.
    Pass(110, 0.25);
    EXPECT_FALSE(At(Daily(), 0)->CanBeClaimed() || At(Daily(), 1)->CanBeClaimed());
    Get<UpgradeManager>().AddUpgradeLevel(UID::Hash("Woodpecker"), 1);
    Pass(45, 0.25);
    EXPECT_TRUE(At(Daily(), 0)->CanBeClaimed() && At(Daily(), 1)->CanBeClaimed());
}

TEST_F(TasksTest, ATaskOfYesterdayNeitherCountsNorPays) {
    // These are kept from the old list, as a screen might hold them over midnight.
    const TaskPtr done = At(Daily(), 0), open = At(Daily(), 1);
    Shoot(2);
    Skip(TimeSpan::FromHours(1));
    EXPECT_FALSE(Daily().TryClaimTask(done));
    // The open task needs 5 and had 2. Counting these shots would complete it, so it must have
    // stopped listening when the new list was dealt.
    Shoot(5);
    EXPECT_FALSE(open->CompleteCondition()->WasSatisfied());
}

TEST_F(TasksTest, AResetPaysTheReachedMilestonesOnceAndTakesThePoints) {
    const auto& milestones = Daily().ActualTasksConfig()->DailyTasksRewards();
    (*milestones.Find(50))->SetClaimed();
    (*milestones.Find(150))->SetCompleted();
    Daily().SaveToDatabase();
    // 120 points reach the milestones at 50 and 100. The one at 50 is already claimed, and the one
    // at 150 is marked as completed, which is enough to be paid.
    Get<InventoriesManager>().AddItem(Points, 120, "test");
    const int32_t gems = AmountOf(Gems);

    Skip(TimeSpan::FromHours(1));
    Daily();
    EXPECT_EQ(AmountOf(Points), 0);
    EXPECT_LT(log.find("exp=100; playerExp=120"), log.find("exp=150; playerExp=120"));
    KillAndRestart();  // The payment is written, but the new list is not.
    EXPECT_EQ(Ids(Daily()), "b1 ");
    // 10 for the milestone at 100 and 100 for the one at 150. The kill shows that they aren't paid
    // a second time when the new list is dealt again.
    EXPECT_EQ(AmountOf(Gems), gems + 110);
    EXPECT_EQ(AmountOf(Points), 0);
}

TEST_F(TasksTest, AMilestoneThatWasClaimedOnAFullDiskIsNotPaidAgain) {
    ExpectError("Is a directory");
    const std::filesystem::path obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    Daily();
    const int32_t gems = AmountOf(Gems);
    // With this directory in the way the batch can't be written, so the claim below exists in
    // memory but not on the disk.
    std::filesystem::create_directory(obstacle);
    (*Daily().ActualTasksConfig()->DailyTasksRewards().Find(100))->SetClaimed();
    Daily().SaveToDatabase();
    Get<InventoriesManager>().AddItem(Points, 120, "test");
    Skip(TimeSpan::FromHours(1));
    EXPECT_EQ(Ids(Daily()), "b1 ");
    std::filesystem::remove(obstacle);
    Restart();
    EXPECT_EQ(Ids(Daily()), "b1 ");
    // Just the gem of the milestone at 50. The one at 100 was claimed in memory, and that has to
    // hold through the failed writes and the restart.
    EXPECT_EQ(AmountOf(Gems), gems + 1);
}

TEST_F(TasksTest, RefillsTheMainListOnceEnoughTasksAreClaimed) {
    const auto copy = Main().ActualTasksConfig();
    Shoot(1);
    Main().TryClaimTask(At(Main(), 0));
    Main().UpdateTasksConfig();
    // One claimed task leaves two open, which is still the minimum. The second claim leaves one,
    // so the claimed tasks go and the list is filled up to three.
    EXPECT_EQ(Ids(Main()), "m1 m2 m3 ");
    Main().TryClaimTask(At(Main(), 1));
    Main().UpdateTasksConfig();
    EXPECT_EQ(Ids(Main()), "m3 m4 m5 ");

    Skip(TimeSpan::FromDays(400));
    // Still the same object: the refill changed it in place, and the date doesn't replace the main
    // list.
    EXPECT_EQ(Main().ActualTasksConfig(), copy);
    Restart();
    Main();
    Shoot(1);
    for (const size_t index : {1, 2}) EXPECT_TRUE(Main().TryClaimTask(At(Main(), index)));
    Main().UpdateTasksConfig();
    // Only m6 was left to add, so the list stays shorter than three. m3 has kept its two shots
    // through the refills and the restart.
    EXPECT_EQ(Ids(Main()), "m3 m6 ");
    EXPECT_EQ(At(Main(), 0)->CompleteCondition()->Progress(), 2);
}

}  // namespace
}  // namespace game

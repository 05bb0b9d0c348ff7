/*
 * Checks that the steps behind a task's "go to" bring up the right screen and put a hand on what
 * the player should press. A step runs as a task that stays open until the hand goes, so a test
 * keeps that task while scripted time and taps pass. The first fixture builds steps from JSON and
 * runs them alone. The second runs the configured tasks and follows the hand to see that their
 * progress grows.
 */
#include "game/screens/shell/go_to_behaviours.h"

#include "engine/base/format.h"
#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/tasks/tasks_config.h"
#include "tests/game/authored.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

struct GoToTest : MenuTest {
    // With this tutorial named, the shop stays locked until the player has four wins, which some
    // tests therefore grant first.
    GoToTest() : MenuTest({"Market Tutorial"}) {}

    // The hint goes into the JSON as it is, so it must hold no quotes. Services are injected
    // before Initialize runs.
    template <class Step>
    std::shared_ptr<Step> MakeStep(const std::string& hint) {
        const auto step = Authored<Step>(R"({ "_infoId": ")" + hint + R"(" })");
        application->container->Inject(*step);
        step->Initialize(nullptr);
        return step;
    }
    // The step is run twice, as the button of a task may be pressed twice.
    void ExpectHand(IBehaviour& step, const std::string& hand) {
        for (int run = 0; run < 2; ++run) {
            const Task<> going = step.Execute();
            EXPECT_FALSE(going.IsDone());
            // The path is pasted into the script, so one with a space brings its own quotes. The
            // tap lands at the left edge, away from the hand, because any touch has to end the
            // step.
            Play("wait 1\n expect " + hand + "\n tap-at 2 480\n wait 0.1\n expect-not " + hand);
            EXPECT_TRUE(going.IsDone());
            EXPECT_FALSE(step.IsExecuted());
        }
    }
};

TEST_F(GoToTest, EachStepLeadsToAHandThatGoesWithTheNextTouch) {
    Play("given wins 4\n wait-for-menu\n tap-through");
    ExpectHand(*MakeStep<GoToMainBehaviour>("PlayHint"), "Play/Hint/Hand/Finger");
    ExpectHand(*MakeStep<GoToInventoryBehaviour>("InventoryHint"), "Equipment/Hint/Hand/Finger");
    ExpectHand(*MakeStep<GoToShopBehaviour>("ShopHint"), "Wooden/Hint/Hand/Finger");
    ExpectHand(*MakeStep<GoToShopBehaviour>("FreeGemsHint"), "\"Gem packs/Hint/Hand/Finger\"");
}

TEST_F(GoToTest, TheHandInGearComesOnceTheRifleCanBeUpgraded) {
    // Without coins no upgrade can be paid, so the screen opens without a hand and the step waits
    // on.
    Play("given item SoftCurrencyId 0\n wait-for-menu");
    const auto step = MakeStep<GoToInventoryBehaviour>("InventoryHint");
    const Task<> going = step->Execute();
    Play("wait 1\n expect \"Rifle slot\"\n expect-not Equipment/Hint/Hand/Finger");
    // The same run of the step must notice the coins, as it is not executed again.
    Get<InventoriesManager>().AddItem(Constants::SoftCurrencyId, 500, "test");
    Play("wait 0.2\n expect Equipment/Hint/Hand/Finger\n tap \"Rifle slot/Card tile/Press\"");
    Play("wait 0.5\n tap Upgrade/Buy\n wait 3\n expect-token UpgradeWeapon 1\n expect-not Equipment/Hint/Hand/Finger");
}

TEST_F(GoToTest, TheShopScrollsDownToTheHandWhenAnOfferThatRanOutStandsAboveIt) {
    Play("given wins 4\n given arena 3\n wait-for-menu\n tap-through");  // The weapon offers have been made.
    // A time span of zero lets the offer run out at once.
    Get<TimerManager>().SetTimer(TimerRef(UID::FromName("RareShotgunTimer")), TimeSpan());
    ExpectHand(*MakeStep<GoToShopBehaviour>("ShopHint"), "Wooden/Hint/Hand/Finger");
    Play("expect-count Timed/Block 1");
    ExpectHand(*MakeStep<GoToShopBehaviour>("FreeGemsHint"), "\"Gem packs/Hint/Hand/Finger\"");
}

TEST_F(GoToTest, AStepWhoseHintNeverComesEndsWithTheMenuAndFailsWithoutIt) {
    const auto step = MakeStep<GoToShopBehaviour>("ShopHint");  // The shop is still locked.
    const Task<> going = step->Execute();
    Pass(1);
    EXPECT_FALSE(going.IsDone());
    ui().HideAllUiElements<NewBotScreen>();
    Pass(1);
    EXPECT_TRUE(going.IsDone());
    // Without the tab bar the failure has to be there at once, with no frame in between.
    EXPECT_THROW(step->Execute().GetResult(), std::runtime_error);
}

// A player who can pay for everything presses "Go", and does once what the hand shows him.
struct TaskHandTest : MenuTest {
    TaskHandTest() {
        Play(R"(
            given wins 4
            given worn Kestrel 500
            given item SoftCurrencyId 100000
            given item HardCurrencyId 1000
            wait-for-menu
            tap-through)");
    }
    void TapWhereTheHandPoints() {
        const auto finger = Ui::Current().FindShown("Hint/Hand/Finger");
        // ASSERT_TRUE leaves only this method, so without a hand the test goes on untapped.
        ASSERT_TRUE(finger);
        const SceneObject& hand = *finger->object->GetParent();
        // The hand's own origin, (0, 0, 1), is carried to the screen, and the division by z below
        // undoes the perspective.
        const glm::vec3 tip =
            Canvas::FindAbove(hand)->GetRoot().GetToPixels(static_cast<const RectTransform&>(hand.GetTransform())) *
            glm::vec3(0, 0, 1);
        // These pixels count from below and taps from above: on a screen 960 high, 200 becomes
        // 760.
        Play(Format("tap-at {0} {1}", tip.x / tip.z, application->screen.size.y - tip.y / tip.z));
    }
    // A level takes several upgrades. He is short of one.
    void ComeCloseToALevel() {
        const auto& progress = Get<ProgressManager>();
        // With 45 needed and none gained, this adds 44.
        Get<InventoriesManager>().AddItem(Constants::ExpItemId, progress.MaxExp() - progress.CurrentExp() - 1, "test");
    }
};

TEST_F(TaskHandTest, WhoDoesWhatTheHandInGearOrShopPointsAtHasMovedTheTaskOn) {
    int tasks = 0;
    for (const char* list : {"tasks/main", "tasks/daily"})
        for (const auto& sequence : Content::Load<TasksConfig>(list).TaskSequenses())
            for (const TaskPtr& authored : sequence->ActiveTasks()) {
                const std::string text = ToJson(*authored);
                // These lead to the play button, thus into a duel and not to gear or shop.
                if (text.find("GoToMainBehaviour") != text.npos) continue;
                SCOPED_TRACE(authored->Id().Name());
                ++tasks;
                const auto task = std::make_shared<Tasks::Task>(*authored);
                StartTasks({task}, *application->container);
                if (text.find("LevelUp") != text.npos) ComeCloseToALevel();
                // The menu is not restarted between tasks, so only growth counts and not the value
                // itself.
                const float before = task->CompleteCondition()->Progress();
                const Task<> going = task->ExecuteGoTo();
                Play("wait 1");
                TapWhereTheHandPoints();
                // A card is upgraded, a video is watched, or a case opens.
                Play(R"(wait 1
                        tap-if-there Upgrade/Buy
                        wait 5
                        tap-if-there Answers/Yes
                        tap-through
                        tap-if-there Window/Close
                        wait-for ButtonsPanel/Home
                        tap ButtonsPanel/Home
                        wait-for Home/Safe/Tasks)");
                EXPECT_GT(task->CompleteCondition()->Progress(), before);
            }
    // If no task were found, the loops would check nothing and still pass.
    EXPECT_GT(tasks, 0);
}

}  // namespace
}  // namespace game

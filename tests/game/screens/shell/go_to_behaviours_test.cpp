#include "game/screens/shell/go_to_behaviours.h"

#include "game/services/timers/timer_manager.h"
#include "tests/game/authored.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

struct GoToTest : MenuTest {
    GoToTest() : MenuTest({"Market Tutorial"}) {}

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
    ExpectHand(*MakeStep<GoToShopBehaviour>("FreeGemsHint"), "FreeGems/Hint/Hand/Finger");
}

TEST_F(GoToTest, TheShopScrollsDownToTheHandWhenAnOfferThatRanOutStandsAboveIt) {
    Play("given wins 4\n given arena 3\n wait-for-menu\n tap-through");  // The weapon offers have been made.
    Get<TimerManager>().SetTimer(TimerRef(UID::FromName("RareShotgunTimer")), TimeSpan());
    ExpectHand(*MakeStep<GoToShopBehaviour>("ShopHint"), "Wooden/Hint/Hand/Finger");
    Play("expect-count Timed/Block 1");
    ExpectHand(*MakeStep<GoToShopBehaviour>("FreeGemsHint"), "FreeGems/Hint/Hand/Finger");
}

TEST_F(GoToTest, AStepWhoseHintNeverComesEndsWithTheMenuAndFailsWithoutIt) {
    const auto step = MakeStep<GoToShopBehaviour>("ShopHint");  // The shop is still locked.
    const Task<> going = step->Execute();
    Pass(1);
    EXPECT_FALSE(going.IsDone());
    ui().HideAllUiElements<NewBotScreen>();
    Pass(1);
    EXPECT_TRUE(going.IsDone());
    EXPECT_THROW(step->Execute().GetResult(), std::runtime_error);
}

}  // namespace
}  // namespace game

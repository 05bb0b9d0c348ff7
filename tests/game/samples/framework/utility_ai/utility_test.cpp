/*
 * Ratings are checked first as plain functions, then through an agent that picks among actions by
 * them. FixedAction lets a test set the rating and the busy flag by hand and count the updates.
 * The last tests leave the captain and the trainee to their own actions and follow them by action
 * name, by damage done or by what the agent logs.
 */
#include <gmock/gmock.h>

#include "game/samples/framework/utility_ai/utility_agent.h"
#include "game/samples/framework/utility_ai/utility_calculator.h"
#include "tests/game/samples/framework/skirmish.h"

namespace game {
namespace {

using testing::HasSubstr;
using namespace UtilityCalculator;

TEST(UtilityCalculatorTest, WeightsAreZeroAtAndBeyondTheirLimits) {
    // The limits are 2 and 6. At 3 a quarter of the way is done, so the near weight is 1 - 1/4 =
    // 0.75 and the far one 0.25. Exactly at a limit both are 0, so the near weight does not reach
    // 1 at distance 2.
    const struct {
        float distance, near, far;
    } cases[] = {{1, 0, 0}, {2, 0, 0}, {3, 0.75f, 0.25f}, {6, 0, 0}, {9, 0, 0}};
    for (const auto& [distance, near, far] : cases) {
        EXPECT_FLOAT_EQ(CalculateDistanceWeight(vec3(0), WorldRight * distance, 2, 6), near);
        EXPECT_FLOAT_EQ(CalculateInverseDistanceWeight(vec3(0), WorldRight * distance, 2, 6), far);
    }
    // The limit is a percentage of the maximum: 50 of 200 is 25 percent, half of the limit, which
    // gives 0.5. 120 of 200 is 60 percent, beyond it, which gives 0.
    EXPECT_FLOAT_EQ(CalculateHealthWeight(HealthAttribute(50, 0, 200), 50), 0.5f);
    EXPECT_FLOAT_EQ(CalculateHealthWeight(HealthAttribute(120, 0, 200), 50), 0);
}

TEST(UtilityCalculatorTest, AUnitFacesWhatLiesWithinFiveDegreesOrAtItsOwnPlace) {
    const Application application{{}};
    const Transform& unit = SceneObject::Create("Unit").GetTransform();
    EXPECT_TRUE(IsFacingTarget(unit, Euler(0, 4, 0) * WorldForward));
    EXPECT_FALSE(IsFacingTarget(unit, Euler(0, 6, 0) * WorldForward));
    // A target at the unit's own place has no direction and counts as faced.
    EXPECT_TRUE(IsFacingTarget(unit, vec3(0)));
}

// An action whose rating and readiness to be interrupted are set by the test. The name is a view,
// so the text given must outlive the action; the tests pass literals.
struct FixedAction : IAction {
    FixedAction(std::string_view name, float utility) : name(name), utility(utility) {}
    std::string_view Name() const override { return name; }
    bool CanBeInterrupted() const override { return !isBusy; }
    float CalculateUtility() override { return utility; }
    void Enter() override {}
    void Exit() override {}
    void Update() override { ++updates; }

    std::string_view name;
    float utility;
    bool isBusy = false;
    int updates = 0;
};

using UtilityTest = EmptyYardTest;

TEST_F(UtilityTest, AnyOtherActionThatRatesAboveZeroReplacesOneThatIsNotBusy) {
    Unit& captain = Spawn("Captain", {0, 0, 9}, false);
    auto& agent = *captain.GetComponent<BasicUtilityAIAgent>();
    const auto first = std::make_shared<FixedAction>("first", 0.9f),
               second = std::make_shared<FixedAction>("second", 0.9f);
    // While busy, the first action keeps its place against an equal rating, and the second is not
    // updated at all.
    first->isBusy = true;
    agent.AddAction(first);
    agent.AddAction(second);
    Pass(0.5);
    EXPECT_EQ(agent.CurrentActionName(), "first");
    EXPECT_EQ(second->updates, 0);

    first->isBusy = false;
    // 0.6 is below the 0.9 of the running action and still wins, so the running action's own
    // rating does not protect it.
    second->utility = 0.6f;
    application->Frame();
    EXPECT_EQ(agent.CurrentActionName(), "second");

    Health(captain).SetValue(0);
    Pass(0.5);
    EXPECT_FALSE(agent.CurrentAction());
    // The one update comes from the frame in which it took over; none follows after the death.
    EXPECT_EQ(second->updates, 1);
}

TEST_F(UtilityTest, TheCaptainPatrolsThenClosesInFiresAndReloads) {
    Unit& captain = Spawn("Captain", {0, 0, 8});
    const auto& agent = *captain.GetComponent<BasicUtilityAIAgent>();
    PassUntil([&] { return std::abs(Position(captain).x) > 1.5f; });
    EXPECT_EQ(agent.CurrentActionName(), "PatrolAction");

    Aim(captain, *player);
    Pass(1);
    EXPECT_EQ(agent.CurrentActionName(), "ChasingAction");
    PassUntil([&] { return agent.CurrentActionName() == "RangeAttackAction"; });
    // He opens fire from 6 - 1 + 0.4 = 5.4 m.
    EXPECT_NEAR(glm::distance(Position(captain), Position(*player)), 6 - 1 + 0.4f, 0.1f);
    // Three hits of 22 take 200 to exactly 134. Damage of another size could step over that value,
    // and the wait would not be met.
    PassUntil([&] { return Health(*player).Value() == 200 - 3 * 22; });
}

TEST_F(UtilityTest, TheAgentForDevelopersLogsItsRatingsAndAttacks) {
    Unit& unit = Spawn("Trainee", {0, 0, -8});
    Pass(5.5);
    EXPECT_THAT(log, HasSubstr("GroundAttackAction 0.8"));
    EXPECT_THAT(log, HasSubstr("<color=green>Атака из-по земли завершена</color>"));
    // Has to be checked before health is lowered, because the log keeps growing and the laser
    // attack is rated from then on.
    EXPECT_THAT(log, Not(HasSubstr("LaserAttackAction")));
    Health(unit).SetValue(2);
    Pass(5);
    EXPECT_THAT(log, HasSubstr("LaserAttackAction 0.4"));
    EXPECT_FALSE(IsHurt(*player));
}

}  // namespace
}  // namespace game

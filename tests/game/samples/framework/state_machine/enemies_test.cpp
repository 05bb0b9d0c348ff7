/*
 * A state machine is first stepped by hand with states that log their calls, then the enemies of
 * the skirmish sample fight in an empty yard. EnemiesTest::Watch records the name of each state a
 * unit enters, and the tests compare that list with the expected order; states entered before the
 * call are missing from it. Aim gives a unit its target, and effects on the weapon, such as
 * attack, shoot or reload, tell a test when to step in. Distances, damage and durations are
 * checked against simulated time.
 */
#include <gmock/gmock.h>

#include "engine/input/input.h"
#include "game/figures/devices/device_attribute_handler.h"
#include "game/samples/framework/animations/animations_controller.h"
#include "game/samples/framework/state_machine/enemy_controllers.h"
#include "game/samples/framework/state_machine/state_conditions.h"
#include "tests/game/samples/framework/skirmish.h"

namespace game {
namespace {

using testing::ElementsAre;

// Writes "+" on entering, a space on updating and "-" on leaving, each followed by the name. The
// states share one string by reference, so it shows the order of calls across states and must
// outlive them.
struct ToldState : BaseState {
    ToldState(std::string name, std::string& told) : name(std::move(name)), told(told) {}
    void Enter(IStateMachine&) override { told += "+" + name; }
    void Update() override { told += " " + name; }
    void Exit() override { told += "-" + name; }

    std::string name;
    std::string& told;
};

TEST(StateMachineTest, TakesTheFirstTransitionThatHoldsAfterTheUpdate) {
    std::string told;
    const auto a = Make<ToldState>("a", told), b = Make<ToldState>("b", told), c = Make<ToldState>("c", told);
    StateMachine machine;
    // An Or of nothing is false and an And of nothing is true, so the first transition is passed
    // over and the second, to b, is taken. The third would hold too but comes later.
    machine.AddTransition(std::make_shared<BaseTransition>(a, c, AI::Or({})));
    machine.AddTransition(std::make_shared<BaseTransition>(a, b, AI::And({})));
    machine.AddTransition(std::make_shared<BaseTransition>(a, c, std::make_shared<AI::TrueCondition>()));
    machine.SetData("Place", DataRef::Box(vec3(1)));
    machine.ChangeState(a);
    // The string grows as follows: ChangeState adds "+a", the first update " a-a+b", the second "
    // b", and Reset "-b". The update after Reset adds nothing, as no state is active.
    machine.LogicUpdate();
    machine.LogicUpdate();
    machine.Reset();
    machine.LogicUpdate();
    EXPECT_EQ(told, "+a a-a+b b-b");
    EXPECT_EQ(machine.ActiveStateName(), "None");
    // Reset leaves the state but keeps the data, while a key that was not set yields nothing.
    EXPECT_TRUE(machine.GetData<vec3>("Place"));
    EXPECT_FALSE(machine.GetData<vec3>("Time"));
}

struct EnemiesTest : EmptyYardTest {
    void Watch(const Unit& unit) {
        watching = unit.GetComponent<EnemyController>()->GetStateMachine().OnStateEnter.Subscribe(
            [this](const IState& state) { states.emplace_back(state.Name()); });
    }

    std::vector<std::string> states;
    // Held as a member so that listening goes on after Watch returns.
    Subscription watching;
};

TEST_F(EnemiesTest, ConditionsReadKeysDistancesAndTheFacingError) {
    const AI::KeyPressedCondition isPressed(Key::Space);
    for (const bool isDown : {true, false}) {
        application->input->Feed(KeySample{Key::Space, isDown});
        Pass(0.1);
        EXPECT_EQ(isPressed.Check(), isDown);
    }

    Unit& unit = Spawn("Brawler", {0, 0, -6}, false);
    Transform &body = unit.GetTransform(), &playersBody = player->GetTransform();
    // The two stand about 3 m apart, so the limits 3.1 and 2.9 enclose the real distance. A
    // missing target fails the condition whatever the limit.
    EXPECT_TRUE(AI::DistanceCondition(body, &playersBody, 3.1f).Check());
    EXPECT_FALSE(AI::DistanceCondition(body, &playersBody, 2.9f).Check());
    EXPECT_FALSE(AI::DistanceCondition(body, nullptr, 100).Check());

    const AI::FacingTargetCondition isFacing(unit, body, 10);
    EXPECT_FALSE(isFacing.Check());
    Aim(unit, *player);
    for (const auto& [degreesOff, isEnough] : {std::pair{26.f, true}, {-26.f, true}, {29.f, false}, {180.f, false}}) {
        // A yaw of 180 looks straight at the player, which makes degreesOff the error. 26 degrees
        // still count as facing and 29 do not, so the 10 given to the condition is not a plain
        // limit in degrees.
        body.SetEulerAngles({0, 180 + degreesOff, 0});
        EXPECT_EQ(isFacing.Check(), isEnough) << degreesOff;
    }
}

TEST_F(EnemiesTest, AControllerThatIsEnabledAgainBuildsOneMachine) {
    Unit& unit = Spawn("Brawler", {0, 0, -3}, false);
    auto& controller = *unit.GetComponent<EnemyController>();
    const Ref<Device> club = &Weapon(unit);
    // With an empty hand the machine stays without a state, so the enabling and disabling below
    // happens before it has started. The reference taken above lets the club be handed back later.
    unit.SetValue<VariablesTag, DeviceAttribute>(nullptr);
    Watch(unit);
    for (const bool isEnabled : {false, true, false, true}) controller.SetEnabled(isEnabled);
    Pass(0.1);
    EXPECT_FALSE(controller.GetStateMachine().ActiveState());

    unit.SetValue<VariablesTag, DeviceAttribute>(club);
    Pass(0.1);
    // A second entry in the list would mean that the repeated enabling had started the machine
    // more than once.
    EXPECT_THAT(states, ElementsAre("IdleState"));
}

TEST_F(EnemiesTest, ABrawlerRunsUpStrikesRestsAndStrikesAgain) {
    Unit& brawler = Spawn("Brawler", {0, 0, -3});
    Watch(brawler);
    auto& animations = *brawler.GetComponent<AnimationsController>();
    // Switched off and on so that the count of swings below also shows whether the controller
    // reports each finished animation once after being enabled again.
    animations.SetEnabled(false);
    animations.SetEnabled(true);
    int swings = 0;
    const Subscription counting = animations.OnAnimationFinishEnter.Subscribe([&](const std::string&) { ++swings; });

    PassUntil([&] { return IsHurt(*player); });
    // The brawler strikes from 1.2 * 0.75 + 0.4 = 1.3 m.
    EXPECT_NEAR(glm::distance(Position(brawler), Position(*player)), 1.2f * 0.75f + 0.4f, 0.1f);
    // The second blow of 9 brings 200 down to 182, about 1.05 seconds after the first.
    EXPECT_NEAR(PassUntil([&] { return Health(*player).Value() == 200 - 2 * 9; }), 0.35 + 0.7, 0.12);
    EXPECT_EQ(swings, 2);
    // Idle entries are dropped wherever they fall, so the list below fixes just the order of
    // chasing and attacking.
    std::erase(states, "IdleState");
    EXPECT_THAT(states, ElementsAre("ChasingState", "AttackState", "ChasingState", "AttackState", "ChasingState"));
}

TEST_F(EnemiesTest, AMusketeerWalksAroundTheCratesAndEmptiesHisMagazine) {
    // Both get the same x with the crates between them, so the musketeer has no target after half
    // a second and must be given one.
    player->GetComponent<NavMeshAgent>()->Warp({-2.6f, 0, -8.3f});
    Unit& musketeer = Spawn("Musketeer", {-2.6f, 0, -2});
    Pass(0.5);
    Watch(musketeer);
    EXPECT_FALSE((musketeer.GetValue<VariablesTag, CombatTargetAttribute>()));

    Aim(musketeer, *player);
    PassUntil([&] { return HasAnyEffect<ReloadEffectAttribute>(Weapon(musketeer)); });
    EXPECT_EQ(states.front(), "ChasingState");
    EXPECT_EQ(states.back(), "ShootingState");
    states.clear();
    // ShootingState lasts through the whole reload of 2.2 seconds; the next state entered is the
    // first entry after the list was cleared.
    EXPECT_NEAR(PassUntil([&] { return !states.empty(); }), 2.2, 0.05);
    EXPECT_THAT(states, ElementsAre("IdleState"));
    EXPECT_LT(Health(*player).Value(), 200 - 6);
}

TEST_F(EnemiesTest, AMusketeerWhoseTargetIsGoneKeepsHisRoundsForOneInRange) {
    Unit& musketeer = Spawn("Musketeer", {0, 0, -5}, false);
    Aim(musketeer, *player);
    PassUntil([&] { return HasAnyEffect<ShootEffectAttribute>(Weapon(musketeer)); });
    // The target is taken away while a shot is under way. He must fall back to idling and enter no
    // other state in the following second.
    musketeer.SetValue<VariablesTag, CombatTargetAttribute>(nullptr);
    Watch(musketeer);
    Pass(1);
    EXPECT_THAT(states, ElementsAre("IdleState"));

    // From z -5 to z 12 is 17 m, which is out of range, so he has to chase with the number of
    // rounds unchanged.
    player->GetComponent<NavMeshAgent>()->Warp({0, 0, 12});
    const float rounds = Weapon(musketeer).GetValue<CharacteristicsTag, MagazineCapacityAttribute>();
    Aim(musketeer, *player);
    Pass(1.5);
    EXPECT_EQ(states.back(), "ChasingState");
    EXPECT_EQ((Weapon(musketeer).GetValue<CharacteristicsTag, MagazineCapacityAttribute>()), rounds);
}

TEST_F(EnemiesTest, ABrawlerWhoseHandIsEmptiedInMidSwingFightsOnWhenItIsFilledAgain) {
    Unit& brawler = Spawn("Brawler", {0, 0, -8}, false);
    Aim(brawler, *player);
    auto& hand = *brawler.GetComponent<DeviceAttributeHandler>();
    PassUntil([&] { return HasAnyEffect<AttackEffectAttribute>(Weapon(brawler)); });
    // Disabling the handler in mid-swing must keep the blow from landing. Once it is enabled, the
    // brawler attacks again without being given his target anew.
    hand.SetEnabled(false);
    Pass(1);
    EXPECT_FALSE(IsHurt(*player));
    hand.SetEnabled(true);
    PassUntil([&] { return IsHurt(*player); });
}

TEST_F(EnemiesTest, GuardsPatrolUntilOneOfThemSeesThePlayer) {
    Find("Guards").SetActive(true);
    Unit &left = *Find("Left guard").GetComponent<Unit>(), &sentry = *Find("Sentry").GetComponent<Unit>();
    const vec3 sentrysPost = Position(sentry);
    // The left guard has to pass both ends of his walk, while the sentry stays within 0.1 m of his
    // post.
    PassUntil([&] { return Position(left).x > -1.2f; });
    PassUntil([&] { return Position(left).x < -5.8f; });
    EXPECT_LT(glm::distance(Position(sentry), sentrysPost), 0.1f);

    Aim(left, *player);
    // The target given to one guard is shared within the same call, as no frame has passed.
    // Dropping a dead target may take one frame.
    EXPECT_TRUE((sentry.GetValue<VariablesTag, CombatTargetAttribute>()));
    Health(*player).SetValue(0);
    application->Frame();
    EXPECT_FALSE((sentry.GetValue<VariablesTag, CombatTargetAttribute>()));
}

TEST_F(EnemiesTest, AnEnemyThatDiesInMidAttackLiesStillAndFightsAgainInItsNextLife) {
    for (const char* kind : {"Brawler", "Musketeer", "Captain"}) {
        SCOPED_TRACE(kind);
        Unit& unit = Spawn(kind, {0, 0, -4});
        Pass(0.1);
        // Either effect will do, because the kinds do not all attack in the same way.
        PassUntil([&] { return HasAnyEffect<AttackEffectAttribute, ShootEffectAttribute>(Weapon(unit)); });
        const Device& weapon = Weapon(unit);
        Health(unit).SetValue(0);
        const vec3 grave = Position(unit);
        EXPECT_NEAR(PassUntil([&] { return !unit.GetObject().IsActive(); }), 3, 0.05);
        // Compared exactly: a body that slides even slightly during the 3 seconds fails.
        EXPECT_EQ(Position(unit), grave);
        EXPECT_TRUE(unit.GetAttributes<EffectsTag>().empty());
        EXPECT_TRUE(weapon.GetAttributes<EffectsTag>().empty());

        // The pool hands out first those that have waited longer.
        for (Unit* other; (other = &Spawn(kind, {2, 0, -5})) != &unit;) other->Release();
        // Restored so that the wait below ends with a hit from the new life and not with damage
        // left from the last one.
        Health(*player).SetValue(200);
        EXPECT_FALSE(IsHurt(unit));
        PassUntil([&] { return IsHurt(*player); });
        unit.Release();
    }
}

}  // namespace
}  // namespace game

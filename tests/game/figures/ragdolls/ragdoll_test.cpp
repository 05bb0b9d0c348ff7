/*
 * Puts one figure through hits, falls, recovery, death and reuse, and judges its pose by the
 * positions of its bones at chosen moments. The fixture lays a floor and builds a figure with two
 * skeletons, an animated one and a fallen one. Attacks go through the unit or straight to the
 * controller, then Pass runs frames, and Where reads the skeleton that is active at that time. The
 * waits are fitted to the time-out of 2 seconds that the fixture sets, so a change to it moves the
 * moments at which the checks hold.
 */
#include "engine/animation/animator.h"
#include "engine/physics/rigidbody.h"
#include "game/figures/ragdolls/dismemberment_controller.h"
#include "game/figures/ragdolls/ragdoll_controller.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {
namespace {

struct RagdollTest : SceneTest {
    // The place of a bone in the skeleton that is shown.
    vec3 Where(const char* bone) const {
        return (animated.IsActive() ? animated : fallen).FindBelow(bone)->GetTransform().GetPosition();
    }
    bool IsUpright() const { return animated.IsActive() && !fallen.IsActive() && Where("Head").y > 1.4f; }

    // The box is 1 high and centred at -0.5, so its top lies at y = 0.
    SceneObject& ground =
        Place(R"({ "components": [ { "type": "BoxCollider", "center": [0, -0.5, 0], "size": [99, 1, 99] } ] })");
    SceneObject& figure = Place(R"({ "template": "figures/falling",
        "components": [
            { "type": "Unit" }, { "type": "CombatTarget", "_attributable": "#" },
            { "type": "RagdollHitHandler", "_transform": "#Chest", "_ragdollController": "#", "_knockbackForce": 80 },
            { "type": "RagdollDeathHandler", "_transform": "#Chest", "_ragdollController": "#", "_knockbackForce": 80 } ],
        "set": { ":RagdollController": { "isRecoverable": true, "timeOut": 2 } } })");
    // These references reach into the figure, so they must be declared after it.
    const SceneObject &animated = *figure.Find("Figure"), &fallen = *figure.Find("Ragdoll");
    const Animator& animator = *animated.GetComponent<Animator>();
    IAttributable& unit = *figure.GetComponent<IAttributable>();
    RagdollController& controller = *figure.GetComponent<RagdollController>();
};

TEST_F(RagdollTest, FallsBackwardFromAHitThatHurtsAndGetsUpWhereItLies) {
    Attack(unit, 0);
    Pass(0.1);
    EXPECT_TRUE(IsUpright());
    Attack(unit, 1);
    // This stops just short of the time-out of 2 seconds, so the pose read here is the last one of
    // the fall. The next 0.08 seconds lead to 2.03 and past it.
    Pass(1.95);
    const vec3 hips = Where("Hips"), head = Where("Head");
    EXPECT_LT(head.y, 0.5f);
    EXPECT_LT(hips.z, -0.3f);
    // Physics decides on which side the figure lands, so the expected animation is derived from
    // the pose.
    const bool isOnFace = fallen.Find("Hips")->GetTransform().GetForward().y < 0;

    Pass(0.08);
    EXPECT_TRUE(animated.IsActive());
    EXPECT_TRUE(IsNear(Where("Head"), head, 0.25f)) << "the blend begins in the pose in which it lay";
    EXPECT_TRUE(IsNear(figure.GetTransform().GetPosition(), {hips.x, 0, hips.z}, 0.05f));
    Pass(0.6);
    EXPECT_EQ(animator.GetState(), isOnFace ? "GetUpFromFace" : "GetUpFromBack");
    Pass(1.5);
    EXPECT_TRUE(IsUpright());
}

TEST_F(RagdollTest, FallsAwayFromItsAttacker) {
    const SceneObject& attacker = Place(R"({ "position": [-5, 0, 0], "components": [ { "type": "CombatTarget" } ] })");
    Attack(unit, 1, attacker.GetComponent<ICombatTarget>());
    Pass(1.5);
    EXPECT_GT(Where("Head").x, 0.8f);
}

TEST_F(RagdollTest, AHitWhileItLiesOrGetsUpStartsOver) {
    const Task<> first = controller.Hit({0, 1.2f, 0}, -WorldForward, 80, 0);
    Pass(1.5);
    controller.Hit(Where("Hips"), WorldRight, 1, 0).Forget();
    EXPECT_LT(Where("Head").y, 0.5f) << "it stays down";
    // The second hit came at 1.5 seconds and moves the end of the time-out from 2 to 3.5. At 3
    // seconds the figure therefore still lies, and 0.7 later it is getting up.
    Pass(1.5);
    EXPECT_TRUE(first.IsDone());
    EXPECT_FALSE(animated.IsActive());

    Pass(0.7);
    ASSERT_TRUE(animated.IsActive());
    controller.Hit(Where("Hips"), WorldRight, 1, 0).Forget();
    Pass(1);
    EXPECT_FALSE(animated.IsActive() || animator.IsEnabled());
    const Task<> standing = controller.StandUp();
    Pass(0.4);
    EXPECT_FALSE(standing.IsDone());
    Pass(0.2);
    EXPECT_TRUE(standing.IsDone() && animator.IsEnabled());
}

TEST_F(RagdollTest, TheDeadIgnoreHitsAndAFigureThatIsUsedAgainStands) {
    int hits = 0;
    const Subscription counting = controller.OnHitted.Subscribe([&] { ++hits; });
    unit.AddAttribute<EffectsTag, DeathAttribute>();
    Attack(unit, 1);
    EXPECT_EQ(hits, 1);
    Pass(4);
    EXPECT_FALSE(animated.IsActive()) << "the dead stay down";
    figure.SetActive(false);
    // The death must be gone before the figure is switched on again.
    unit.RemoveAttribute<EffectsTag, DeathAttribute>();
    figure.SetActive(true);
    Pass(1);
    EXPECT_TRUE(IsUpright());
    EXPECT_EQ(figure.GetTransform().GetPosition(), vec3(0));
    Attack(unit, 1);
    Pass(5);
    EXPECT_TRUE(IsUpright()) << "it recovers again in its next life";
}

}  // namespace
}  // namespace game

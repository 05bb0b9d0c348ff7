/*
 * Moves units by feeding finger samples to the input or by setting their move attributes, then
 * runs frames and compares positions and effects. A finger sample becomes the stick's direction,
 * then the player's input axis and move effect. Other units get their attributes directly, and the
 * nav mesh decides whether and where they walk. The last test turns a bare transform without the
 * skirmish scene.
 */
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "game/samples/framework/movement/joystick.h"
#include "game/samples/framework/movement/movement_handlers.h"
#include "game/samples/framework/movement/transform_extensions.h"
#include "game/services/scene_data/data_manager.h"
#include "tests/game/samples/framework/skirmish.h"

namespace game {
namespace {

struct MovementTest : EmptyYardTest {
    // Puts a finger down and moves it by this share of the stick's travel.
    void Push(vec2 deflection) {
        constexpr vec2 Start{270, 300};
        constexpr float Travel = 65;  // pixels of this screen
        Touch(0, Start, true);
        Touch(0, Start + deflection * Travel, true);
    }
    void Touch(int finger, vec2 position, bool isTouching) {
        application->input->Feed(FingerSample{.finger = finger, .touching = isTouching, .position = position});
        application->Frame();
    }
    vec3 Axis() { return player->GetValue<VariablesTag, InputAxisAttribute>(); }

    Joystick& joystick = *Get<DataManager>().GetData<Joystick>("Joystick");
};

TEST_F(MovementTest, TheStickLeadsTheUnitAsTheCameraSeesTheGround) {
    Find("Main Camera").GetTransform().SetEulerAngles({52, 90, 0});
    // A camera yaw of 90 makes up on the stick world +x and right world -z. Deflections of 0.3 and
    // 0.4 keep their size, 0.6 already counts as a full 1, and 3 is cut to 1.
    const std::pair<vec2, vec3> cases[] = {
        {{0, 0.3f}, {0.3f, 0, 0}}, {{0, 0.6f}, {1, 0, 0}}, {{3, 0}, {0, 0, -1}}, {{-0.4f, 0}, {0, 0, 0.4f}}};
    for (const auto& [deflection, axis] : cases) {
        Push(deflection);
        EXPECT_LE(glm::length(joystick.Direction()), 1.001f);
        EXPECT_LT(glm::distance(Axis(), axis), 0.01f);
        // Push has already run a frame with the stick deflected, so the start is taken after it. A
        // full axis then covers 4.5 * 0.2 = 0.9.
        const vec3 start = Position(*player);
        Pass(0.2);
        EXPECT_LT(glm::distance(Position(*player) - start, axis * 4.5f * 0.2f), 0.1f);
        EXPECT_TRUE(HasAnyEffect<MoveEffectAttribute>(*player));
        Touch(0, {}, false);
        EXPECT_FALSE(HasAnyEffect<MoveEffectAttribute>(*player));
    }
}

TEST_F(MovementTest, TheReleaseOfAnyFingerLetsGoOfTheStick) {
    int changes = 0;
    const Subscription counting = joystick.OnDirectionChanged.Subscribe([&](vec2) { ++changes; });
    Push({1, 0});
    application->Frame();
    EXPECT_EQ(changes, 2);
    // This clears the direction without a notification: the count stays at the 2 that the push and
    // an idle frame gave.
    joystick.SetIsInteractable(false);
    application->Frame();
    EXPECT_EQ(joystick.Direction(), vec2(0));
    EXPECT_EQ(changes, 2);

    joystick.SetIsInteractable(true);
    Touch(1, {20, 20}, true);
    Touch(1, {20, 20}, false);
    EXPECT_EQ(joystick.Direction(), vec2(0));
    EXPECT_FALSE(Find("Joystick/Base").IsActive());
    // Finger 0 has been down since the first push, so even the first sample here is a move and not
    // a press.
    Push({0, 1});
    EXPECT_EQ(joystick.Direction(), vec2(0, 1)) << "the finger that is still down leads on with its next move";
}

TEST_F(MovementTest, AStickThatIsHiddenUnderAFingerIsLetGo) {
    Push({1, 0});
    joystick.GetObject().SetActive(false);
    Touch(0, {300, 300}, true);
    // The finger lifts while the stick is hidden, so no later release can clear the direction once
    // the stick is shown.
    Touch(0, {}, false);
    joystick.GetObject().SetActive(true);
    application->Frame();
    EXPECT_EQ(joystick.Direction(), vec2(0));
    EXPECT_FALSE(Find("Joystick/Base").IsActive());
}

TEST_F(MovementTest, ADeadPlayerNeitherRunsNorShootsAndComesBackArmed) {
    const Unit& enemy = Spawn("Brawler", {0, 0, -4}, false);
    Health(*player).SetValue(0);
    Aim(*player, enemy);
    Push({1, 0});
    Pass(1);
    EXPECT_NEAR(Position(*player).x, 0, 0.01f);
    EXPECT_FALSE(IsHurt(enemy));

    // The finger stays down through death and return, so the player runs again without a new push:
    // 0.6 seconds at 4.5 is about 2.7.
    PassUntil([&] { return !IsHurt(*player); });
    Aim(*player, enemy);
    Pass(0.6);
    EXPECT_GT(Position(*player).x, 2);
    EXPECT_TRUE(IsHurt(enemy));
    EXPECT_TRUE(HasAnyEffect<ImmortalEffectAttribute>(*player));
    Pass(3);
    EXPECT_FALSE(HasAnyEffect<ImmortalEffectAttribute>(*player));
}

TEST_F(MovementTest, AUnitWalksToTheNearestPlaceOfTheMeshAndWaitsWhileItIsOffIt) {
    Unit& unit = Spawn("Brawler", {40, 0, 0}, false);
    for (int frame = 0; frame < 30; ++frame) {
        // The last request alone names x = 15. Stopping at 8.5 shows that the newest request is
        // kept while the unit is off the mesh, and that the walk ends at the nearest place on it.
        unit.SetValue<VariablesTag, MovePositionAttribute>({frame < 29 ? 0 : 15, 0, -7});
        application->Frame();
    }
    EXPECT_FALSE(HasAnyEffect<MoveEffectAttribute>(unit));

    unit.GetComponent<NavMeshAgent>()->Warp({3, 0, -8});
    Pass(0.5);
    EXPECT_TRUE(HasAnyEffect<MoveEffectAttribute>(unit));
    EXPECT_NEAR((unit.GetValue<CharacteristicsTag, MovementSpeedAttribute>()), 3.2f, 0.05f);
    PassUntil([&] { return !HasAnyEffect<MoveEffectAttribute>(unit); });
    EXPECT_LT(glm::distance(Position(unit), {8.5f, 0, -7}), 0.4f);
}

TEST_F(MovementTest, AHandlerThatIsDisabledForgetsTheMoveThatWaitsForTheMesh) {
    Unit& unit = Spawn("Brawler", {40, 0, 0}, false);
    auto& handler = *unit.GetComponent<MovePointAttributeHandler>();
    unit.SetValue<VariablesTag, MovePositionAttribute>({-5, 0, -7});
    handler.SetEnabled(false);
    unit.GetComponent<NavMeshAgent>()->Warp({3, 0, -8});
    // This request comes while the handler is disabled. Enabling it must take up neither this one
    // nor the earlier one.
    unit.SetValue<VariablesTag, MovePositionAttribute>({0, 0, -7});
    handler.SetEnabled(true);
    Pass(0.5);
    EXPECT_LT(glm::distance(Position(unit), {3, 0, -8}), 0.1f);
}

TEST_F(MovementTest, AWalkerGoesWhereItFacesAndItsPaceRunsDown) {
    SceneObject& object = SceneObject::Instantiate(Content::Load<SceneObject>("samples/framework/walker"));
    Unit& unit = *object.GetComponent<Unit>();
    const Animator& animator = *object.GetComponentInChildren<Animator>();
    object.GetComponent<NavMeshAgent>()->Warp({2, 0, -11});
    unit.SetValue<VariablesTag, MoveDirectionAttribute>(WorldRight);
    application->Frame();
    // The walker starts out facing +z and moves along its facing while it turns, so the first
    // frame carries it farther in z than in x.
    EXPECT_GT(Position(unit).z + 11, Position(unit).x - 2);
    Pass(0.7);
    EXPECT_GT(object.GetTransform().GetForward().x, 0.99f);
    EXPECT_EQ(animator.GetFloat("Speed"), 1);

    unit.SetValue<VariablesTag, MoveDirectionAttribute>(vec3(0));
    EXPECT_NEAR(PassUntil([&] { return animator.GetFloat("Speed") == 0; }), 0.5, 0.02);
}

TEST(TransformExtensionsTest, TurnsByDegreesOrByAShareAndNeverTowardTheSky) {
    const Application application{{}};
    Transform& transform = SceneObject::Create("Turned").GetTransform();
    // The target bears 90 degrees, whatever its height. A limit of 30 degrees gives 30, and half
    // of the remaining 60 then gives 60.
    TransformExtensions::LookAtTarget(transform, {5, 3, 0}, 30);
    EXPECT_NEAR(transform.GetEulerAngles().y, 30, 0.1f);
    TransformExtensions::LookAtTargetSmooth(transform, {5, 3, 0}, 0.5f);
    EXPECT_NEAR(transform.GetEulerAngles().y, 60, 0.1f);
    // A target straight overhead has no horizontal direction, so even a full share changes
    // nothing.
    TransformExtensions::LookAtTargetSmooth(transform, {0, 3, 0}, 1);
    EXPECT_NEAR(transform.GetEulerAngles().y, 60, 0.1f);
    TransformExtensions::LookAtTarget(transform, {5, 3, 0}, 200);
    EXPECT_NEAR(transform.GetForward().x, 1, 1e-4f);
}

}  // namespace
}  // namespace game

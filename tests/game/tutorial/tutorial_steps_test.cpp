/*
 * Checks the two halves of a tutorial step: the anchors, which decide when it ends, and the
 * actions, which change the scene while it runs. A test stages objects that carry both, begins the
 * lesson, and then either causes the awaited event or ends the step by hand. The action tests look
 * at the scene during the step and after it, because some changes are undone and others are meant
 * to stay.
 */
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/core/attributes/attribute_handler.h"
#include "game/core/attributes/tags.h"
#include "game/core/scene_object_instance.h"
#include "game/items/item_attributes.h"
#include "tests/game/tutorial/lesson_test.h"

namespace game {
namespace {

// The two fixtures add nothing; they sort the tests by name into what ends a step and what a step
// does.
struct AnchorsTest : LessonTest {};
struct StepActionsTest : LessonTest {};

TEST_F(AnchorsTest, WaitForTheirOwnEventAndOnlyInTheirOwnStep) {
    Stage(R"({ "template": "ui/buttons/green", "name": "Go" },
             { "name": "Door", "position": [0, 0, 50], "components": [
                   { "type": "BoxCollider", "isTrigger": true }, { "type": "TutorialStepTriggerAnchor", "_id": "Three" } ] },
             { "name": "Guest", "position": [0, 0, 90], "components": [ { "type": "BoxCollider" } ] })",
          R"({ "type": "TutorialStepInteractableAnchor", "_id": "One", "_interactable": "#Go" },
             { "type": "TutorialStepTapAnchor", "_id": "Two" })");
    // Moves the guest into the door and out again. Time passes after both moves so that the
    // trigger can notice them, and the guest ends where it began, so the visit can be repeated.
    const auto visit = [&] {
        Transform& guest = Part("Guest").GetTransform();
        const vec3 outside = guest.GetPosition();
        guest.SetPosition(Part("Door").GetTransform().GetPosition());
        Pass(0.1);
        guest.SetPosition(outside);
        Pass(0.1);
    };
    // Made before the lesson begins, so this tap must not count for step "One" later.
    Play("tap Go");
    BeginLesson();
    Play("tap-at 20 20");
    visit();
    EXPECT_EQ(Step(), "One");
    // "Two" waits for a tap anywhere, yet the tap that ends "One" must not end it as well.
    Play("tap Go");
    EXPECT_EQ(Step(), "Two");
    // The first tap ends "Two". The second falls in "Three", which waits for the door and ignores
    // it.
    Play("tap-at 20 20\n tap Go");
    EXPECT_EQ(Step(), "Three");
    visit();
    EXPECT_TRUE(Tutorials().IsTutorialSequenceCompleted("Lesson"));
}

TEST_F(AnchorsTest, WaitForAnotherSequenceAndThenForTheirDelay) {
    // Left open after the id's key, so that both anchors can add their own id and the rest.
    const std::string waits = R"({ "type": "TutorialStepTutorialAnchor", "_sequenceId": "Game Tutorial", "_id": )";
    Stage("{}", waits + R"("One", "_delaySeconds": 2 }, )" + waits + R"("Two" })");
    BeginLesson();
    // Longer than the delay of 2, to show that the delay does not run until the other sequence is
    // completed.
    Pass(3);
    Tutorials().CompleteTutorialSequence("Game Tutorial");
    Pass(1.9);
    EXPECT_EQ(Step(), "One");
    // Now 2.1 seconds have passed since the completion and "One" ends. "Two" waits for the same
    // sequence without a delay, so it ends at once and "Three" is active.
    Pass(0.2);
    EXPECT_EQ(Step(), "Three");
}

TEST_F(AnchorsTest, ComplainOnceAboutAPopupQueueThatNeverAllowsTutorials) {
    Stage("{}", R"({ "type": "TutorialStepWaitingPopups", "_id": "One" })");
    const std::string complaint = "popup queue; step=Anchors; waited=10; the tutorial cannot continue.";
    ExpectError(complaint);
    BeginLesson();
    Pass(9.9);
    // The complaint is due after 10 seconds, so 9.9 must still be silent.
    EXPECT_EQ(log.find(complaint), log.npos);
    Pass(15);
    // Another 15 seconds would leave room for a repeat. The first and the last find are the same
    // place, so there is none.
    EXPECT_EQ(log.find(complaint), log.rfind(complaint));
    EXPECT_EQ(Step(), "One");
}

TEST_F(StepActionsTest, UndoTheirChangeOnlyWhereTheyAreAskedTo) {
    // The flag that asks for the undo has a different name from action to action: "_autoDeactive",
    // "_autoReset" and "_autoDeactivate". "Gone" has none, so it stays off.
    Stage(R"({ "name": "Gone" }, { "name": "Back" }, { "name": "Shelf", "anchoredPosition": [300, 300] },
             { "template": "ui/text", "name": "Moved", "anchoredPosition": [10, 20] })",
          Anchor("One", R"(
              { "type": "TutorialStepDisableObjects", "_objects": ["#Gone"] },
              { "type": "TutorialStepDisableObjects", "_objects": ["#Back"], "_autoDeactive": true },
              { "type": "TutorialStepSetText", "_label": "#Moved", "_text": "Menu.Home", "_autoReset": true },
              { "type": "TutorialStepChangeTransform", "_target": "#Moved", "_container": "#Shelf", "_autoDeactivate": true },
              { "type": "TutorialStepHideUiElement", "_screenType": "TutorScreen" })"));
    Label& label = Find<Label>("Moved");
    label.SetText("Before");
    BeginLesson();
    EXPECT_FALSE(Part("Back").IsActive());
    EXPECT_EQ(label.GetText(), "Menu.Home");
    // The label keeps its place on the screen under its new parent: 10 seen from a shelf at 300 is
    // 10 - 300 = -290.
    EXPECT_NEAR(label.GetRect().GetAnchoredPosition().x, -290, 0.01);
    EndStep();
    EXPECT_FALSE(Part("Gone").IsActive());
    EXPECT_TRUE(Part("Back").IsActive());
    EXPECT_EQ(label.GetText(), "Before");
    EXPECT_EQ(label.GetObject().GetParent(), canvas);
    // Compared exactly, while the place under the shelf above is allowed a small error.
    EXPECT_EQ(label.GetRect().GetAnchoredPosition(), vec2(10, 20));
}

TEST_F(StepActionsTest, ChangeHandlersAttributesAndRectanglesForGood) {
    // Ends with the brace that closes the action, so adding and removing use exactly the same tag
    // and attribute.
    const std::string boots = R"("_attributable": "#Thing", "_tag": "StaticsTag",
                                 "_attribute": { "type": "BootsTypeAttribute" } })";
    Stage(R"({ "name": "Frame", "size": [400, 300] }, { "name": "Thing", "components": [
                 { "type": "AttributableSceneObjectInstance" }, { "type": "AbstractHandler" }, { "type": "AlphaGroup" },
                 { "type": "NavMeshAgent" } ] })",
          Anchor("One", R"(
              { "type": "TutorialStepDeactivateHandlers", "_abstractHandlers": ["#Thing"] },
              { "type": "TutorialStepSetNavMeshSpeed", "_agent": "#Thing", "_speed": 7 },
              { "type": "TutorialStepCanvasAlpha", "_group": "#Thing", "_alpha": 0.25, "_duration": 0.2 },
              { "type": "TutorialRectSettings", "_rect": "#Thing", "_anchorMax": [1, 0], "_sizeDelta": [-80, 50] },
              { "type": "TutorialStepAddAttribute", )" +
                            boots) +
              "," +
              Anchor("Three", R"(
              { "type": "TutorialStepActivateHandlers", "_abstractHandlers": ["#Thing"] },
              { "type": "TutorialRectSettings", "_rect": "#Thing", "_parent": "#Frame", "_sizeDelta": [5, 5] },
              { "type": "TutorialStepRemoveAttribute", )" +
                                  boots));
    const auto isMarked = [&] {
        return Find<AttributableSceneObjectInstance>("Thing").ContainAttribute<StaticsTag, BootsTypeAttribute>();
    };
    BeginLesson();
    EndStep();
    // Longer than the fade of 0.2 seconds. The fade has to finish although its step has already
    // ended.
    Pass(0.3);
    EXPECT_FALSE(Find<AbstractHandler>("Thing").IsActive());
    EXPECT_EQ(Find<AlphaGroup>("Thing").GetAlpha(), 0.25f);
    // The anchors span 1080 in width and nothing in height, so the size is 1080 - 80 = 1000 by 0 +
    // 50 = 50.
    EXPECT_EQ(Find<RectTransform>("Thing").GetSize(), vec2(1000, 50));
    EXPECT_TRUE(isMarked());
    EXPECT_EQ(Find<NavMeshAgent>("Thing").speed, 7);
    EndStep();
    EXPECT_TRUE(Find<AbstractHandler>("Thing").IsActive());
    // With a parent given, the rectangle takes the frame's size and the 5 by 5 is not used.
    EXPECT_EQ(Find<RectTransform>("Thing").GetSize(), vec2(400, 300));
    EXPECT_FALSE(isMarked());
}

TEST_F(StepActionsTest, ABounceThatBeginsAgainDoesNotGrow) {
    Stage(R"({ "name": "Ball", "scale": [2, 2, 2] })",
          Anchor("One", R"({ "type": "TutorialStepBounce", "_target": "#Ball", "_loops": 0 })"));
    const auto scale = [&] { return Part("Ball").GetTransform().GetLocalScale().x; };
    BeginLesson();
    for (int time = 0; time < 2; ++time) {
        Pass(0.2);
        EXPECT_GT(scale(), 2);
        // Switching the anchors off and on starts the bounce again in the middle. The scale must
        // first return to 2, or the next bounce would start from the enlarged ball and grow from
        // round to round.
        Part("Anchors").SetActive(false);
        Part("Anchors").SetActive(true);
        EXPECT_EQ(scale(), 2);
    }
    Pass(1.25 + 0.2);  // A second bounce would be at its height.
    EXPECT_EQ(scale(), 2);
}

TEST_F(StepActionsTest, ScrollOnlyAsFarAsTheListAllows) {
    // Left open so that a case can close it or add a zone first.
    const std::string toMark =
        R"({ "type": "TutorialStepSetScreenPosition", "_scrollView": "#List", "_target": "#Mark")";
    // The list shows 1000. A mark at 1500 is brought to the middle, 1500 - 500 = 1000, and with
    // the zone -3 to the top, 1500. A mark at 2900 would need 2400, but a page of 3000 ends at
    // 3000 - 1000 = 2000. A page of 800 fits and does not scroll.
    const struct {
        int height, depth;
        std::string action;
        float scrolled;
    } cases[] = {
        {3000, 1500, toMark + "}", 1000},
        {3000, 1500, toMark + R"(, "_zone": -3 })", 1500},
        {3000, 2900, toMark + "}", 2000},
        {800, 700, toMark + "}", 0},
        {3000, 0, R"({ "type": "TutorialABTestGoldCase", "_scrollView": "#List" })", 500},
    };
    for (const auto& [height, depth, action, scrolled] : cases) {
        // The depth is negated because y grows upwards and the mark hangs from the top of the
        // page.
        Stage(R"({ "name": "List", "size": [1000, 1000], "components": [ { "type": "ScrollView", "content": "#Page" } ],
                   "children": [ { "name": "Page", "anchors": "fill top", "pivot": [0.5, 1], "size": [0, )" +
                  std::to_string(height) + R"(], "children": [ { "name": "Mark", "anchors": "top",
                      "anchoredPosition": [0, )" +
                  std::to_string(-depth) + "] } ] } ] }",
              Anchor("One", action));
        BeginLesson();
        Pass(0.2);
        EXPECT_NEAR(Find<RectTransform>("Page").GetAnchoredPosition().y, scrolled, 0.1) << action;
    }
}

}  // namespace
}  // namespace game

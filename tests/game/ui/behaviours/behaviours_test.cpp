/*
 * Runs lists of behaviours on real scene objects and checks what they leave behind: a text, an
 * alpha, a scale, whether an object is active. Show builds the objects and their steps from JSON,
 * Execute starts the list, and Pass moves the game's time on so that steps with a duration can
 * advance. The popup of the fixture serves the tests of normal order, interruption and restart.
 * The others show a smaller layout and look their controller up again, since Find searches the
 * canvas shown last.
 */
#include <gmock/gmock.h>

#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/services/touch/interactable.h"
#include "game/ui/behaviours/behaviours_controller.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {
namespace {

struct BehavioursTest : ScreenTest {
    BehavioursTest() : controller(ShowPopup()) { controller.Initialize(nullptr); }
    // The steps run in sequence, so their times add up: "one" at 0 s, the fade until 0.5 s, the
    // delay until 1.5 s and then "two", the scaling until 2.5 s, and last the text is disabled.
    // The waits in the tests are chosen to fall a little after these points.
    BehavioursController& ShowPopup() {
        Show(R"({ "name": "Popup",
                  "components": [ { "type": "AlphaGroup" }, { "type": "BehavioursController", "_behaviours": [
                    { "type": "SetTextsValueBehaviour", "_textsValue": [ { "element": "#Popup/Text", "value": "one" } ] },
                    { "type": "FadeBehaviour", "_alphaGroup": "#Popup", "_duration": 0.5 },
                    { "type": "ComplexBehaviour", "_behaviours": [
                        { "type": "DelayBehaviour", "_delay": 1 },
                        { "type": "SetTextsValueBehaviour", "_textsValue": [ { "element": "#Popup/Text", "value": "two" } ] } ] },
                    { "type": "TransformScaleOverTimeBehaviour", "_rect": "#Popup", "_endScale": [2, 2, 2], "_duration": 1 },
                    { "type": "EnableDisableElementBehaviour", "_disableElements": ["#Popup/Text"] } ] } ],
                  "children": [ { "name": "Text", "components": [ { "type": "Label" } ] } ] })");
        return Find<BehavioursController>("Popup");
    }
    std::string GetText() { return Find<Label>("Text").GetText(); }
    float GetScale() { return Find<RectTransform>("Popup").GetLocalScale().x; }

    BehavioursController& controller;
};

TEST_F(BehavioursTest, RunOneAfterAnother) {
    controller.Execute();
    EXPECT_EQ(GetText(), "one");  // instant steps are done within the call
    // The fade has already set its start value, although no time has passed since Execute.
    EXPECT_EQ(Find<AlphaGroup>("Popup").GetAlpha(), 0);
    Pass(0.6);
    EXPECT_EQ(Find<AlphaGroup>("Popup").GetAlpha(), 1);
    EXPECT_EQ(GetText(), "one");
    Pass(1);
    EXPECT_EQ(GetText(), "two");
    // At 1.6 s the scaling has run for about 0.1 s of its 1 s. A value below 1 shows that it grows
    // from a smaller start and not from the object's own scale of 1.
    EXPECT_LT(GetScale(), 1);
    Pass(1);
    EXPECT_EQ(GetScale(), 2);
    EXPECT_FALSE(Find<Label>("Text").GetObject().IsActive());
}

TEST_F(BehavioursTest, JumpToTheirEnd) {
    controller.Execute();
    Pass(0.2);
    controller.Interrupt();
    Pass(0.1);
    // At 0.2 s only the fade was under way. The later steps had not begun, yet an interrupt takes
    // them to their ends too.
    EXPECT_EQ(Find<AlphaGroup>("Popup").GetAlpha(), 1);
    EXPECT_EQ(GetText(), "two");
    EXPECT_EQ(GetScale(), 2);

    // What was interrupted before it began does nothing later.
    controller.Execute();
    // The second run is still in its fade of 0.5 s here, so only a leftover of the first run could
    // have changed the scale.
    Pass(0.1);
    EXPECT_EQ(GetScale(), 2);
}

TEST_F(BehavioursTest, WaitForThePlayer) {
    Show(
        R"({ "name": "Go on", "components": [ { "type": "Interactable" }, { "type": "BehavioursController", "_behaviours": [
                { "type": "WaitButonClickBehaviour", "_button": "#Go on" },
                { "type": "EnableDisableElementBehaviour", "_disableElements": ["#Go on"] } ] } ] })");
    auto& steps = Find<BehavioursController>("Go on");
    auto& button = Find<Interactable>("Go on");
    steps.Initialize(nullptr);
    button.PointerClick({});  // too early
    steps.Execute();
    Pass(1);
    // The click made before the step began isn't remembered: a whole second later the step is
    // still waiting.
    EXPECT_TRUE(button.GetObject().IsActive());
    button.PointerClick({});
    Pass(0.1);
    EXPECT_FALSE(button.GetObject().IsActive());
}

TEST_F(BehavioursTest, BeginAgainWhileTheyRun) {
    controller.Execute();
    // The first run is now in its delay and would set "two" 0.5 s from here. The new run needs 1.5
    // s for that, so "one" after 0.7 s proves the old run is gone, and "two" after 1.6 s proves
    // the new one goes on.
    Pass(1);
    controller.Initialize(nullptr);
    controller.Execute();
    Pass(0.7);  // the first run would have come to its second text
    EXPECT_EQ(GetText(), "one");
    Pass(0.9);
    EXPECT_EQ(GetText(), "two");
}

TEST_F(BehavioursTest, ReachTheirEndsInOrderWhenInterrupted) {
    Show(R"({ "name": "Popup", "components": [ { "type": "BehavioursController", "_behaviours": [
                { "type": "TransformScaleOverTimeBehaviour", "_rect": "#Popup", "_endScale": [2, 2, 2], "_duration": 1 },
                { "type": "TransformScaleBehaviour", "_rect": "#Popup", "_scale": [3, 3, 3] } ] } ] })");
    auto& steps = Find<BehavioursController>("Popup");
    steps.Initialize(nullptr);
    steps.Execute();
    Pass(0.2);
    steps.Interrupt();
    Pass(0.1);
    // Both steps write the same scale. Finished in the wrong order they would leave 2.
    EXPECT_EQ(GetScale(), 3);
}

TEST_F(BehavioursTest, EndAtAStepThatFails) {
    ExpectError("the delay of a behaviour is negative");
    Show(R"({ "name": "Popup", "components": [ { "type": "BehavioursController", "_behaviours": [
                { "type": "DelayBehaviour", "_delay": -1 },
                { "type": "TransformScaleBehaviour", "_rect": "#Popup", "_scale": [3, 3, 3] } ] } ] })");
    Find<BehavioursController>("Popup").Execute();
    Pass(0.1);
    // The object still has its own scale: the step after the failed one didn't run.
    EXPECT_EQ(GetScale(), 1);
    EXPECT_THAT(log, testing::HasSubstr("negative"));
    // Here the error reaches the caller as an exception, while that of the negative delay goes to
    // the log.
    EXPECT_THROW(Initialize(Behaviours{nullptr}, nullptr), std::logic_error);
}

}  // namespace
}  // namespace game

/*
 * Feeds finger samples into the application and compares, word for word, what the buttons were
 * told. Touch sends one sample and runs one frame, Watch turns each event of an Interactable into
 * a line such as "left down", and Told hands over the lines and empties the list. So each
 * expectation covers just what happened since the one before, and the order of events counts as
 * much as their number. Later tests add handlers that fail, a scroll view and an object in the
 * world to the same two buttons.
 */
#include <gmock/gmock.h>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"
#include "tests/game/game_test.h"

namespace game {

using testing::ElementsAre;
using testing::IsEmpty;

// Two buttons on a screen of 540 x 960 pixels: the left one in the lower left corner, the right one in the lower right.
struct TouchTest : GameWith<DataManager, InputManager> {
    TouchTest() {
        canvas.AddComponent<Canvas>();
        left = &Add("left", canvas, {0, 0});
        right = &Add("right", canvas, {1, 0});
        application->Frame();
    }

    Interactable& Add(const std::string& name, SceneObject& parent, vec2 corner) {
        RectTransform& rect = RectTransform::Create(name, parent);
        // With anchor and pivot in the same corner the button sits right in it. Its 400 units make
        // 200 pixels here, so the left one ends at x = 200, the right one begins at x = 340, and
        // {270, 500} hits neither.
        rect.SetAnchor(corner).SetPivot(corner).SetSizeDelta({400, 400});
        rect.GetObject().AddComponent<Image>();
        return Watch(rect.GetObject().AddComponent<Interactable>());
    }
    // May be called more than once for the same object: each call adds another set of subscribers,
    // and every line then comes once more.
    Interactable& Watch(Interactable& interactable) {
        const std::pair<Event<>*, const char*> events[] = {
            {&interactable.OnPointerEnter, "enter"}, {&interactable.OnPointerExit, "exit"},
            {&interactable.OnPointerDown, "down"},   {&interactable.OnPointerDrag, "drag"},
            {&interactable.OnPointerHold, "hold"},   {&interactable.OnPointerUp, "up"},
            {&interactable.OnPointerClick, "click"}};
        for (const auto& [event, what] : events)
            subscriptions.Add(event->Subscribe(
                [this, name = interactable.GetObject().GetName(), what] { told.push_back(name + " " + what); }));
        return interactable;
    }
    void Touch(vec2 position, bool touching = true) {
        application->input->Feed(FingerSample{.touching = touching, .position = position});
        application->Frame();
    }
    std::vector<std::string> Told() { return std::exchange(told, {}); }

    InputManager& input = Get<InputManager>();
    SceneObject& canvas = SceneObject::Create("Canvas");
    Interactable *left, *right;
    std::vector<std::string> told;
    // Declared after `told`, so the subscriptions end before the list that they write to.
    Subscriptions subscriptions;
};

TEST_F(TouchTest, TapsHoldsAndFingersThatSlideOff) {
    Touch({50, 50});
    Touch({90, 50}, false);
    EXPECT_THAT(Told(), ElementsAre("left down", "left drag", "left up", "left click"));  // however far it moved
    Touch({50, 50});
    // Long enough for a hold, which doesn't prevent the click.
    Pass(1.1);
    Touch({50, 50}, false);
    EXPECT_THAT(Told(), ElementsAre("left down", "left hold", "left up", "left click"));
    Touch({50, 50});
    Touch({500, 50});
    Touch({500, 50}, false);
    // The press ends as soon as the finger leaves, before the other button is entered. Letting go
    // over the right one is then neither an up nor a click for anybody.
    EXPECT_THAT(Told(), ElementsAre("left down", "left exit", "left up", "right enter"));
    // Selected is where the press began, current is what lies under the finger.
    EXPECT_EQ(input.GetSelectedInteractable(0), left);
    EXPECT_EQ(input.GetCurrentInteractable(0), right);
    EXPECT_EQ(input.GetTouch(0)->AbsoluteDelta(), vec2(450, 0));
    Touch({270, 500});
    // 202 is just outside the left button and 198 just inside.
    Touch({202, 50});
    Touch({198, 50}, false);
    EXPECT_THAT(Told(), ElementsAre("right exit", "left enter"));  // it was pressed beside
}

TEST_F(TouchTest, AHandlerThatFailsCostsNeitherTheClickNorTheGame) {
    ExpectError("it is broken");
    const auto fail = [] { throw std::runtime_error("it is broken"); };
    // These stand behind the recorder from the constructor and in front of the one added below, so
    // the lines of the second recorder show that the calls went on past the failure.
    for (Event<>* event : {&left->OnPointerDown, &left->OnPointerUp, &left->OnPointerClick})
        subscriptions.Add(event->Subscribe(fail));
    for (auto* event : {&input.OnPointerDown, &input.OnPointerUp, &input.OnPointerMove})
        subscriptions.Add(event->Subscribe([=](const InputData&) { fail(); }));
    subscriptions.Add(application->input->OnFinger.Subscribe([=](const FingerSample&) { fail(); }));
    Watch(*left);  // once more, behind those that fail
    Touch({50, 50});
    Touch({50, 50}, false);
    EXPECT_THAT(Told(), ElementsAre("left down", "left down", "left up", "left up", "left click", "left click"));
}

TEST_F(TouchTest, AFingersRecordIsThereFromTheStartAndKnowsTheMovementOfThisFrame) {
    ASSERT_TRUE(input.GetTouch(0) && input.GetTouch(10));
    EXPECT_EQ(input.GetTouch(11), nullptr);
    // Inside the fixture the plain name means its method Touch, so the type needs the namespace.
    const game::Touch& touch = *input.GetTouch(0);
    subscriptions.Add(touch.Press.Subscribe([&](const game::Touch&) { told.push_back("press"); }));
    subscriptions.Add(touch.Hold.Subscribe([&](const game::Touch&) { told.push_back("hold"); }));
    subscriptions.Add(touch.Release.Subscribe([&](const game::Touch&) { told.push_back("release"); }));
    Touch({50, 50});
    // Two samples within one frame: the movement is their sum, from 50 over 60 to 80, which makes
    // 30, but there is one hold and one drag for both.
    application->input->Feed(FingerSample{.touching = true, .position = {60, 50}});
    Touch({80, 50});
    EXPECT_EQ(touch.Delta(), vec2(30, 0));
    // A frame without a sample still counts as a hold and a drag, with no movement.
    application->Frame();
    EXPECT_EQ(touch.Delta(), vec2(0));
    Touch({80, 50}, false);
    EXPECT_EQ(left->GetInputData().touch, &touch);
    // The finger's own record is told before the button each time. Its "hold" comes with each
    // frame of the touch, unlike the button's, which needs a long press.
    EXPECT_THAT(Told(), ElementsAre("press", "left down", "hold", "left drag", "hold", "left drag", "release",
                                    "left up", "left click"));
}

TEST_F(TouchTest, APressEndsBeforeLaterSubscribersHearOfTheExitAlsoAfterAllWereCleared) {
    Touch({50, 50});
    Touch({50, 50}, false);
    left->ClearAllPointerEvent();
    Watch(*left);
    Told();
    Touch({50, 50});
    // Subscribed while the press is already going on, and so behind whatever the press itself has
    // added.
    subscriptions.Add(left->OnPointerExit.Subscribe([&] { told.push_back("later"); }));
    Touch({270, 500});
    // The up is raised in the midst of the exit: after the recorder that was there before the
    // press, but before this later subscriber.
    EXPECT_THAT(Told(), ElementsAre("left down", "left exit", "left up", "later"));
}

TEST_F(TouchTest, SwitchedOffOrHiddenNothingIsFelt) {
    right->SetIsInteractable(false);
    Touch({500, 50});
    Touch({500, 50}, false);
    EXPECT_THAT(Told(), IsEmpty());
    Touch({50, 50});
    Told();
    left->SetActive(false);
    Touch({50, 50}, false);
    left->SetActive(true);
    Pass(2);
    // A button hidden during a press gets no exit, up or click, and showing it again doesn't bring
    // a hold after 2 seconds.
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(TouchTest, APressThatEndsWhileTheButtonIsOffNeverBecomesAClick) {
    Touch({50, 50});
    left->SetIsInteractable(false);
    Touch({50, 50}, false);
    left->SetIsInteractable(true);
    Pass(2);
    Touch({500, 50});
    // The exit is told but neither an up nor a click, nor a hold once the button is on again. The
    // next press elsewhere starts afresh.
    EXPECT_THAT(Told(), ElementsAre("left down", "left exit", "right enter", "right down"));
}

TEST_F(TouchTest, WhatFingersDoWhileTheInputIsOffIsMadeUpFor) {
    subscriptions.Add(input.OnPointerUp.Subscribe([this](const InputData&) { told.push_back("any up"); }));
    Touch({50, 50});
    input.SetEnabled(false);
    Touch({50, 50}, false);
    input.SetEnabled(true);
    // The missed release is told by the time the input is on again, without another frame. It ends
    // the press but is no click.
    EXPECT_THAT(Told(), ElementsAre("left down", "any up", "left up"));
    Touch({50, 50});
    Touch({50, 50}, false);
    EXPECT_THAT(Told(), ElementsAre("left down", "any up", "left up", "left click"));
    input.SetEnabled(false);
    Touch({50, 50});
    input.SetEnabled(true);
    // A finger that came down meanwhile is made up for in the same way.
    EXPECT_THAT(Told(), ElementsAre("left down"));
}

TEST_F(TouchTest, WhoScrollsDoesNotClick) {
    RectTransform& view = RectTransform::Create("View", canvas);
    // The view takes the upper 400 pixels, from y = 560 to 960, with its middle at y = 760, where
    // the row is touched. The buttons lie below it.
    view.SetAnchor({0.5f, 1}).SetPivot({0.5f, 1}).SetSizeDelta({1000, 800});
    view.GetObject().AddComponent<Image>();
    RectTransform& content = RectTransform::Create("Content", view.GetObject());
    content.SetSizeDelta({1000, 4000});
    view.GetObject().AddComponent<ScrollView>().SetContent(&content);
    Add("row", content.GetObject(), {0.5f, 0.5f});
    application->Frame();
    Touch({270, 760});
    Touch({270, 790});
    Pass(1);  // it stands still again
    Touch({270, 790}, false);
    // 30 pixels of scrolling cost the click, even after a second of rest at the end; the row hears
    // no drag or hold either. Outside a scroll view 40 pixels still made a click.
    EXPECT_THAT(Told(), ElementsAre("row down", "row up"));
    Touch({270, 760});
    Touch({270, 790}, false);  // a flick without a sample between
    EXPECT_THAT(Told(), ElementsAre("row down", "row up"));
}

TEST_F(TouchTest, ThingsInTheWorldAreTouchedThroughTheCamera) {
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    // The input finds the camera under this name in the DataManager.
    Get<DataManager>().SetData<Camera>("Main Camera", &camera);
    SceneObject& crate = SceneObject::Create("crate");
    crate.GetTransform().SetPosition({0, 0, 10});
    crate.AddComponent<BoxCollider>();
    Watch(crate.AddComponent<Interactable>());
    // The middle of the screen, above both buttons, so that the touch goes on into the world and
    // meets the crate straight ahead.
    Touch({270, 480});
    // Destroyed while it is pressed: the release must reach nobody, and the input must not keep a
    // pointer to it.
    crate.DestroyNow();
    Touch({270, 480}, false);
    EXPECT_THAT(Told(), ElementsAre("crate down"));
    EXPECT_EQ(input.GetCurrentInteractable(0), nullptr);
}

}  // namespace game

/*
 * Plays short texts of finger steps against a running application and checks what arrives as input
 * and what the script says when it fails. The script sends fingers, text and wheel to the
 * application's input, where FakeScreen listens and changes what it shows. The script asks that
 * screen in turn for the elements it waits for, taps or reads. Play() drives the frames, as the
 * steps take time, and turns a failure during them into a string.
 */
#include "playtest/script/finger_script.h"

#include <gmock/gmock.h>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

using playtest::FingerScript;
using testing::HasSubstr;

// A button that is there from the second second on; pressing it opens a shop with a text field.
class FakeScreen : public IShownElements {
public:
    // Both subscriptions capture this, so the screen must stay where it was built. They are kept
    // in a member and so last as long as the screen.
    explicit FakeScreen(Application& application) {
        _subscriptions.Add(application.input->OnFinger.Subscribe([this](const FingerSample& sample) {
            // Opens on lifting the finger, and only at exactly the button's position, so a tap
            // must end on the position that ListShown() reports.
            if (!sample.touching && sample.position == Button) _isShopOpen = true;
            path.push_back(sample.position);
        }));
        _subscriptions.Add(
            application.input->OnText.Subscribe([this](const TextSample& sample) { _name += sample.text; }));
    }

    std::vector<ShownElement> ListShown() override {
        // The third value tells whether an element can be pressed. The title can't, which the
        // failure tests rely on.
        std::vector<ShownElement> shown{{"Canvas/Home/Title", {5, 5}, false, "Hello"}};
        // Depends on the application's clock, so the button appears only when frames go by, and
        // steps that wait for it really have to wait.
        if (Clock::Current().GetUnscaledTime() > 1) shown.push_back({"Canvas/Home/Play Now", Button, true, "PLAY"});
        if (_isShopOpen) shown.push_back({"Canvas/Shop/Name", {50, 60}, true, _name});
        return shown;
    }
    std::optional<ShownElement> FindShown(std::string_view name) override {
        // The first match in the order of the list wins. It is copied into the result, since the
        // list is gone after the loop.
        for (const ShownElement& element : ListShown())
            if (IsNamed(element.path, name)) return element;
        return std::nullopt;
    }

    static constexpr glm::vec2 Button{100, 200};
    std::vector<glm::vec2> path;

private:
    Subscriptions _subscriptions;
    bool _isShopOpen = false;
    std::string _name;
};

class FingerScriptTest : public testing::Test {
protected:
    // Empty when all steps went well, otherwise what the script says.
    std::string Play(const std::string& text) {
        // Stands before the try, so an exception for a text with mistakes leaves Play() and isn't
        // returned as a string. RefusesAScriptWithMistakesAsAWhole catches it there.
        const std::unique_ptr<FingerScript, Retirer> script(new FingerScript(
            "test.txt", text,
            {.takePicture = [this](const std::filesystem::path& file) { _picture = file; }, .elements = &_screen}));
        const auto task = script->Play();
        // The limit of 3000 frames keeps a script that never ends from hanging the test run.
        for (int frame = 0; frame < 3000 && !task.IsDone(); ++frame) _application.Frame();
        try {
            // Throws the failure of a step, which becomes the returned text.
            task.GetResult();
            return "";
        } catch (const std::exception& error) {
            return error.what();
        }
    }

    Application _application{ApplicationSettings{}};
    // Subscribes to the application's input while it is built, so it must be declared after the
    // application.
    FakeScreen _screen{_application};
    std::filesystem::path _picture;
};

TEST_F(FingerScriptTest, PlaysAVisitToTheShop) {
    // Blank lines, indentation and lines with # are no steps. A name may be the end of a path, as
    // in Name for Canvas/Shop/Name, and needs quotes when it has blanks, while a text or a file
    // name simply runs to the end of its line.
    EXPECT_EQ(Play(R"(
        # The button takes its time.
        expect-not Shop/Name
        expect Title
        wait-for "Home/Play Now"
        tap "Play Now"
        type Shop/Name Bob the Builder
        expect-text Name Bob the Builder
        picture folder/shop picture.png
        quit
    )"),
              "");
    // The callback only keeps the path and writes no picture, so the folder needn't exist.
    EXPECT_EQ(_picture, "folder/shop picture.png");
    EXPECT_TRUE(_application.IsQuitting());
}

TEST_F(FingerScriptTest, DragsFromAPicturesUpperLeftCorner) {
    _application.screen.size = {540, 960};
    const double start = _application.clock->GetUnscaledTime();
    EXPECT_EQ(Play("drag 100 900 300 800 0.5"), "");
    EXPECT_NEAR(_application.clock->GetUnscaledTime() - start, 0.5, 0.1);
    EXPECT_GT(_screen.path.size(), 25u) << "a finger doesn't leap";
    // Scripts count y from the top as pictures do, input counts it from the bottom: on a screen
    // 960 high, 900 becomes 60 and the end at 800 becomes 160.
    EXPECT_EQ(_screen.path.front(), glm::vec2(100, 60));
    EXPECT_EQ(_screen.path.back(), glm::vec2(300, 160));
}

TEST_F(FingerScriptTest, PinchesWithTwoFingersAndTurnsTheWheel) {
    _application.screen.size = {540, 960};
    std::vector<float> distances;
    const Subscription onFinger = _application.input->OnFinger.Subscribe([&](const FingerSample& sample) {
        const auto& fingers = _application.input->GetFingers();
        // Measures only when the second finger reports and both are down, so that the distance is
        // between two touching fingers.
        if (sample.finger == 1 && fingers.size() == 2)
            distances.push_back(glm::distance(fingers[0].position, sample.position));
    });
    WheelSample wheel;
    const Subscription onWheel = _application.input->OnWheel.Subscribe([&](const WheelSample& one) { wheel = one; });
    // The middle, the distance at the start and at the end, then the seconds. The wheel's y of 900
    // turns into 60 as in a drag.
    EXPECT_EQ(Play("pinch 270 400 100 300 0.5\nwheel 10 900 -3"), "");
    ASSERT_GT(distances.size(), 25u);
    EXPECT_EQ(distances.front(), 100);
    EXPECT_EQ(distances.back(), 300);
    // Both fingers must be lifted at the end, or the next step would start with them still down.
    EXPECT_TRUE(_application.input->GetFingers().empty());
    EXPECT_EQ(wheel.position, glm::vec2(10, 60));
    EXPECT_EQ(wheel.notches, glm::vec2(0, -3));
}

TEST_F(FingerScriptTest, LetsTheCalendarButNoFramePassDuringAPause) {
    std::vector<std::pair<double, DateTime>> moments;
    // Called on pause and on resume, so two moments are kept, each with the frame clock and the
    // calendar.
    const Subscription onPause = _application.OnPause.Subscribe(
        [&](bool) { moments.emplace_back(_application.clock->GetUnscaledTime(), _application.clock->GetUtcNow()); });
    EXPECT_EQ(Play("pause\ncalendar 2 days\ncalendar -90 minutes\nresume"), "");
    ASSERT_EQ(moments.size(), 2u);
    // Compared exactly: even a single frame between pause and resume would move this clock.
    EXPECT_EQ(moments[1].first, moments[0].first);
    // 2 days less 90 minutes are 48 - 1.5 = 46.5 hours.
    EXPECT_EQ((moments[1].second - moments[0].second).GetTotalSeconds(), 46.5 * 3600);
    // Play() returns these messages, so they come up when the step is played and not when the text
    // is read.
    EXPECT_THAT(Play("calendar 2 weeks"), HasSubstr("the unit is"));
    EXPECT_THAT(Play("date tomorrow"), HasSubstr("this is no date"));
}

TEST_F(FingerScriptTest, AimsUntilItHasSeenWhatItWaitsFor) {
    SceneObject& target = SceneObject::Create("Target");
    target.GetTransform().SetPosition({3, -2, 50});
    SceneObject& eye = SceneObject::Create("Eye");
    const auto& camera = eye.AddComponent<Camera>();
    // Closes the loop in place of a game's own controls: the script moves a finger, this turns the
    // camera by 0.2 degrees per unit moved, and the target shifts on the screen until it is in the
    // middle.
    const Subscription turning = _application.input->OnFinger.Subscribe([&](const FingerSample& sample) {
        eye.GetTransform().SetLocalEulerAngles(eye.GetTransform().GetLocalEulerAngles() +
                                               0.2f * glm::vec3(-sample.delta.y, sample.delta.x, 0));
    });
    // The button shows after the first second, so the aiming goes round several times before until
    // is content. Its 5 is the limit in seconds.
    EXPECT_EQ(Play("repeat\naim Target 0.3\nuntil \"Play Now\" 5"), "");
    const glm::vec2 middle = glm::vec2(_application.screen.size) / 2.f;
    EXPECT_LT(glm::distance(glm::vec2(camera.WorldToScreen({3, -2, 50})), middle), 20);
}

TEST_F(FingerScriptTest, TellsWhereItFailedAndWhatItSawInstead) {
    const struct {
        const char* text;
        const char* failure;
    } cases[] = {
        {"\nwait-for Shop 2", "test.txt:2: wait-for Shop 2: it isn't on the screen after 2 s"},
        {"tap Title", "test.txt:1: tap Title: it can't be pressed"},
        {"expect-not Title", "Canvas/Home/Title is on the screen"},
        {"expect-text Title Hell", "its text is \"Hello\""},
        {"repeat\nwait 0.5\nuntil Shop 1", "test.txt:3: until Shop 1: it isn't on the screen"},
        {"expect itle", "\n  Canvas/Home/Title \"Hello\" (can't be pressed)"},
    };
    for (const auto& one : cases) EXPECT_THAT(Play(one.text), HasSubstr(one.failure)) << one.text;
}

TEST_F(FingerScriptTest, RefusesAScriptWithMistakesAsAWhole) {
    try {
        Play("wait\njump 3\ntap\nhold Fire long\nwait 1 2\nexpect-text Title\nwait 1\ntap Card[Old Rifle]");
        // Reached only when nothing was thrown.
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(),
                     "test.txt:1: wait: a number is missing\n"
                     "test.txt:2: jump 3: there is no such step\n"
                     "test.txt:3: tap: its name is missing\n"
                     "test.txt:4: hold Fire long: long is no number\n"
                     "test.txt:5: wait 1 2: too much at its end: 2\n"
                     "test.txt:6: expect-text Title: its text is missing\n"
                     "test.txt:8: tap Card[Old Rifle]: a bracket is missing; a name with blanks stands in quotes");
    }
}

}  // namespace
}  // namespace engine

// A player's finger on the game's own elements, as their templates make them.
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"
#include "engine/ui/list_box.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"
#include "engine/ui/ui.h"
#include "game/names.h"
#include "playtest/script/finger_script.h"

namespace game {
namespace {

using playtest::FingerScript;

// Loads the real templates from the content folder and works them with finger scripts, frame by
// frame. Anything the log reports to the listener fails the test, so a template with a mistake in
// it is noticed even if the script gets through.
class GalleryTest : public testing::Test {
protected:
    GalleryTest() { canvas.AddComponent<Canvas>(); }
    SceneObject& Show(const std::string& name, SceneObject& parent) {
        return SceneObject::Instantiate(Content::Load<SceneObject>("ui/" + name), &parent);
    }
    // Fails the test with what the script missed.
    void Play(const std::string& text) {
        const std::unique_ptr<FingerScript, Retirer> script(new FingerScript("script", text, {}));
        const auto task = script->Play();
        // The limit keeps a script that never ends from hanging the test.
        for (int frame = 0; frame < 3000 && !task.IsDone(); ++frame) application.Frame();
        EXPECT_NO_THROW(task.GetResult());
    }

    // Has to stay the first member: the listener needs its log, and the canvas is created in its
    // scene, both while the members are being initialized.
    Application application{{.data = {}, .content = "content"}};
    std::shared_ptr<const void> listener =
        application.log->Listen([](const LogMessage& message) { ADD_FAILURE() << message.text; });
    SceneObject& canvas = SceneObject::Create("Canvas");
};

TEST_F(GalleryTest, TapsHoldsDragsAndScrolls) {
    SceneObject& button = Show("button", canvas);
    // 600 units are 300 pixels, and scripts count y from the top, so the button's middle is at 480
    // - 300 = 180. The drag below starts there and lets go 120 pixels further down.
    static_cast<RectTransform&>(button.GetTransform()).SetAnchoredPosition({0, 600});
    int pushes = 0;
    const auto onPushed = button.AddComponent<PushButton>().OnPushed.Subscribe([&] { ++pushes; });
    Play("tap Button\n hold Button 1.2");
    EXPECT_EQ(pushes, 2);
    Play("drag 270 180 270 300 0.3");  // off the button
    EXPECT_EQ(pushes, 2);
    // Gives the button time to return to its size.
    for (int i = 0; i < 30; ++i) application.Frame();
    EXPECT_EQ(button.GetTransform().GetLocalScale(), glm::vec3(1));  // it looks released

    SceneObject& list = Show("list", canvas);
    std::string pushed;
    std::vector<Subscription> onRows;
    for (int i = 1; i <= 100; ++i) {
        SceneObject& row = Show("row", *list.Find("Content"));
        // The script finds rows by name, and each instance of the template would otherwise have
        // the same one.
        row.SetName("Row" + std::to_string(i));
        Show("text", row).GetComponent<Label>()->SetText("Place " + std::to_string(i));
        // Each subscription is kept until the end of the test. i is captured by value, as it is
        // gone when a row is pushed.
        onRows.push_back(
            row.AddComponent<PushButton>().OnPushed.Subscribe([&, i] { pushed += std::to_string(i) + " "; }));
    }
    // Rows are 166 units apart, two units are one pixel. The list shows a little more than four of them.
    Play(R"(
        tap Row2
        expect-text Row4 Place 4
        expect-not Row6
        drag 270 600 270 434 0.5
        expect-not Row1
        expect Row6
        tap Row3
    )");
    // The drag covers 166 pixels, which are 332 units or two rows: Row1 has left and Row6 has come
    // in. It started and ended on rows, yet it pushed none of them.
    EXPECT_EQ(pushed, "2 3 ");
    // Quick strokes of 320 pixels, 640 units each. Sixty of them make 38400 units, far more than
    // the 16600 of a hundred rows, so the list surely reaches its end.
    for (int i = 0; i < 60; ++i) Play("drag 270 640 270 320 0.05");
    // The wait lets the list come to rest, so that the tap meets Row100 and not a moving list.
    Play("wait 3\n expect-text Row100 Place 100\n tap Row100");
    EXPECT_EQ(pushed, "2 3 100 ");
    // 0 is the lower end of the list.
    EXPECT_NEAR(list.GetComponent<ScrollView>()->GetNormalizedPosition().y, 0, 1e-3);
}

TEST_F(GalleryTest, WorksAsItLooks) {
    SceneObject& gallery = Show("gallery/basics", canvas);
    Play(R"(
        tap Switch
        tap Checkbox
        type Field Fox
        expect-text Field Fox
        tap ListBox
        tap Choices/Русский
        expect-text ListBox Русский
    )");
    // Both were on in the template, and one tap has turned each off.
    EXPECT_FALSE(gallery.FindBelow("Switch")->GetComponent<Toggle>()->IsOn());
    EXPECT_FALSE(gallery.FindBelow("Checkbox")->GetComponent<Toggle>()->IsOn());
    EXPECT_EQ(gallery.FindBelow("Field")->GetComponent<TextInput>()->GetText(), "Fox");
    // The choice has to arrive in the control itself as well as in the text it shows.
    EXPECT_EQ(gallery.FindBelow("ListBox")->GetComponent<ListBox>()->GetIndex(), 1);
}

}  // namespace
}  // namespace game

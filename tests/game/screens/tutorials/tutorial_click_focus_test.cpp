/*
 * Checks how two focus hands share one click blocker, and where that blocker leaves its hole. The
 * fixture stages a list with two buttons and a hand under each. The tests switch hands on through
 * their scene objects, let time pass with Play or Pass, and then read the blocker, its panels and
 * the scroll view.
 */
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "tests/game/tutorial/lesson_test.h"

namespace game {
namespace {

struct ClickFocusTest : LessonTest {
    // Two buttons with a hand each stand in a list.
    ClickFocusTest() {
        Stage(R"({ "template": "ui/list", "size": [1000, 1000], "set": { "Content": { "children": [
            { "template": "ui/buttons/green", "name": "First",
              "children": [ { "template": "tutorial/focus_hand", "name": "First hand" } ] },
            { "template": "ui/buttons/green", "name": "Second",
              "children": [ { "template": "tutorial/focus_hand", "name": "Second hand" } ] } ] } } })");
    }
};

TEST_F(ClickFocusTest, OnlyTheFirstHandDimsAndItLeavesNothingBehind) {
    Part("First hand").SetActive(true);
    Part("Second hand").SetActive(true);
    Play(R"(wait-for First
            expect-blocked Second
            expect-count TutorialClickBlocker 1
            expect "First hand"
            expect-not "Second hand")");
    EXPECT_FALSE(Find<ScrollView>("List").IsEnabled());

    // Both hands were active, but the second one was held back. Switching it off must leave its
    // canvas enabled and the first hand's block in place.
    Part("Second hand").SetActive(false);
    EXPECT_TRUE(Find<Canvas>("Second hand").IsEnabled());
    Play("wait 0.1\n expect-blocked Second");

    // The hand doesn't come back with a screen that was closed while it pointed.
    Part("List").SetActive(false);
    Part("List").SetActive(true);
    Play("wait-for Second 0.1\n expect-count TutorialClickBlocker 0");
    EXPECT_TRUE(Find<ScrollView>("List").IsEnabled());
}

TEST_F(ClickFocusTest, TheHoleFollowsItsTargetOverTheEdgeOfTheScreen) {
    Part("First hand").SetActive(true);
    Find<RectTransform>("List").SetAnchoredPosition({-700, 0});
    Pass(0.1);
    const RectTransform& target = Find<RectTransform>("First");
    const float right = Find<RectTransform>("TutorialClickBlocker").ToLocal(target.GetWorldCorners()[2]).x;
    // The list moved 700 to the left, so the panel on that side has no room and must stop at zero
    // width.
    EXPECT_EQ(Find<RectTransform>("Panel 2").GetSize().x, 0);
    // Panel 3 runs from the target's right edge to x = 540, so an edge at -100 would give it a
    // width of 640.
    EXPECT_NEAR(Find<RectTransform>("Panel 3").GetSize().x, 540 - right, 0.1);
    EXPECT_NEAR(Find<RectTransform>("Panel 0").GetSize().y + Find<RectTransform>("Panel 1").GetSize().y,
                1920 - target.GetSize().y, 0.1);
}

}  // namespace
}  // namespace game

// Whoever taps twice, or again and again at one place, pays only for what he meant.
#include "playtest/script/elements.h"
#include "tests/game/screens/wall/wall_screen_test.h"

namespace game {
namespace {

struct RepeatedTapsTest : WallScreenTest {
    struct Case {
        std::string way;     // to a button
        std::string button;  // where the taps begin
        int taps;
        double pause;       // between them, in seconds
        std::string below;  // what costs something, and lies under the finger at the end
        std::string paid;
    };

    static Rect PixelsOf(const std::string& name) {
        const auto found = playtest::FindActive(name);
        EXPECT_FALSE(found.empty()) << name;
        const auto* rect = found.empty() ? nullptr : Cast<RectTransform>(&found[0]->GetTransform());
        if (!rect) return {};
        return {rect->LocalToScreen(rect->GetRect().min), rect->LocalToScreen(rect->GetRect().max)};
    }

    // Taps where this button is now, whatever is there later, and returns the place.
    vec2 TapAgain(const std::string& button, int taps, double pause) {
        const Rect area = PixelsOf(button);
        const vec2 finger = glm::mix(area.min, area.max, vec2(0.6f, 0.5f));
        for (int tap = 0; tap < taps; ++tap)
            Play(Format("tap-at {0} {1}\n wait {2}", finger.x, application->screen.size.y - finger.y, pause));
        return finger;
    }

    void Expect(const Case& expected) {
        SCOPED_TRACE(expected.way + expected.button);
        Restart();
        WaitForMenu();
        Give(Constants::HardCurrencyId, 900);
        Give(Constants::SoftCurrencyId, 20000);
        for (const char* card :
             {"Kestrel", "Longwatch", "Sunspear", "Dragonmaw", "Thunderjug", "StormJacket", "StormBoots"})
            Get<InventoriesManager>().AddItem(UID::FromName(card).Id(), 40, "test");
        Play(expected.way);

        std::string paid;
        const Subscription onPaid = Get<InventoriesManager>().OnItemRemoved.Subscribe(
            [&](int32_t, int32_t item, int32_t, const PlacementInfo&) {
                if (item == Constants::HardCurrencyId) paid += "gems ";
                if (item == Constants::SoftCurrencyId) paid += "coins ";
                if (item == Constants::BricksCurrencyId) paid += "bricks ";
            });
        const vec2 finger = TapAgain(expected.button, expected.taps, expected.pause);
        Pass(1);
        EXPECT_EQ(paid, expected.paid);
        const Rect below = PixelsOf(expected.below);
        EXPECT_TRUE(below.Contains(finger));
    }
};

TEST_F(RepeatedTapsTest, PayOnlyForWhatTheyBeganOn) {
    const std::string shop = "tap ButtonsPanel/Shop\n wait 0.2\n scroll-to Wooden/Buy\n wait 1\n ";
    const std::string gear = "tap ButtonsPanel/Inventory\n wait 1\n ";
    const Case cases[]{
        // "Finish now" appears where "Upgrade" was.
        {"tap ButtonsPanel/Wall\n wait-shown WallPreview\n wait 0.7\n tap WallSlot_2_0\n wait 1.1\n ", "Window/Confirm",
         5, 0.4, "Window/Instant", "bricks coins "},
        // The window of a card opens with "Upgrade all you can" under the finger.
        {gear, "Card tile[Kestrel]/Press", 4, 0.4, "All levels/Buy", ""},
        // The progress that covers "Upgrade" meanwhile is no button, so nothing is refused.
        {gear + "tap \"Card tile[Kestrel]/Press\"\n wait 1.1\n ", "Upgrade/Buy", 24, 0.3, "Upgrade/Buy",
         "coins coins coins coins "},
        // A case opens and closes, and its price is there again.
        {shop, "Legendary/Buy", 100, 0.3, "Legendary/Buy", "gems "},
    };
    for (const Case& each : cases) Expect(each);
}

TEST_F(RepeatedTapsTest, LeaveTheChoiceOfAnEmojisSlotOpen) {
    Play("tap ButtonsPanel/Inventory\n wait 0.5\n tap \"Show looks\"\n open EmojiCardScreen owned Laugh\n wait 1");
    TapAgain("Content/Equip", 2, 0.2);
    Play("wait 0.5\n expect \"Equip panel\"\n tap-at 270 300\n wait 0.5\n expect-not \"Equip panel\"");
}

// A swipe is no tap: who scrolls beside a price and then presses it buys.
TEST_F(RepeatedTapsTest, BeginAnewAfterASwipe) {
    OpenShopAt("Wooden/Buy");
    Pass(1);
    Give(Constants::HardCurrencyId, 900);
    const Rect price = PixelsOf("Legendary/Buy");
    const float x = price.GetCenter().x, top = application->screen.size.y - price.max.y;
    Play(Format("drag {0} {1} {2} {1} 0.2\n wait 0.2\n tap-at {0} {3}", x, top - 5, x + 30, top + 10));
    Play("wait-shown OpenCase 1");
}

// He taps where "Play" is, three times a second: through the rewards, a case and whatever else there is.
TEST_F(RepeatedTapsTest, LeadFromAVictoryToTheNextDuelInNoTime) {
    Play("given wins 4\n wait-for-menu\n tap-through\n wait-for Safe/Play");
    const vec2 finger = PixelsOf("Safe/Play").GetCenter();
    const std::string tap =
        Format("\n repeat\n tap-at {0} {1}\n wait 0.2\n until ", finger.x, application->screen.size.y - finger.y);
    Play("tap Safe/Play\n repeat\n wait 0.2\n win-duel\n until Continue 60\n wait-for Continue\n tap Continue");
    const double start = application->clock->GetUnscaledTime();
    Play(tap + "OpenCase 20" + tap + "\"Find opponent\" 20");
    EXPECT_LT(application->clock->GetUnscaledTime() - start, 15);
}

}  // namespace
}  // namespace game

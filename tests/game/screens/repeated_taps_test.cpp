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
        std::vector<double> pauses;  // between them, in seconds. Each is tried by itself.
        std::string below;           // what costs something, and lies under the finger at the end
        std::string paid;
        double firstPause = 0;  // in which he watches what the first tap has done, or 0 for one like the others
        vec2 spot{0.6f, 0.5f};  // of the button
        vec2 screen{540, 960};
    };

    static Rect PixelsOf(const std::string& name) {
        const auto found = playtest::FindActive(name);
        EXPECT_FALSE(found.empty()) << name;
        const auto* rect = found.empty() ? nullptr : Cast<RectTransform>(&found[0]->GetTransform());
        if (!rect) return {};
        return {rect->LocalToScreen(rect->GetRect().min), rect->LocalToScreen(rect->GetRect().max)};
    }

    // Taps where this button is now, whatever is there later, and returns the place.
    vec2 TapAgain(const std::string& button, int taps, double pause, double firstPause = 0, vec2 spot = {0.6f, 0.5f}) {
        const Rect area = PixelsOf(button);
        const vec2 finger = glm::mix(area.min, area.max, spot);
        for (int tap = 0; tap < taps; ++tap)
            Play(Format("tap-at {0} {1}\n wait {2}", finger.x, application->screen.size.y - finger.y,
                        tap == 0 && firstPause > 0 ? firstPause : pause));
        return finger;
    }

    void Expect(const Case& expected, double pause) {
        SCOPED_TRACE(Format("{0}{1}, each {2} s", expected.way, expected.button, pause));
        Restart();
        application->screen.size = expected.screen;
        WaitForMenu();
        Give(Constants::HardCurrencyId, 900);
        Give(Constants::SoftCurrencyId, 20000);
        wall().CheatReset();
        Give(Constants::BricksCurrencyId, 100);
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
        const vec2 finger = TapAgain(expected.button, expected.taps, pause, expected.firstPause, expected.spot);
        Pass(1);
        EXPECT_EQ(paid, expected.paid);
        const Rect below = PixelsOf(expected.below);
        EXPECT_TRUE(below.Contains(finger));
    }
};

TEST_F(RepeatedTapsTest, PayOnlyForWhatIsMeant) {
    const std::string shop = "tap ButtonsPanel/Shop\n wait 0.2\n scroll-to Wooden/Buy\n wait 1\n ";
    const std::string bricks = "tap ButtonsPanel/Shop\n wait 0.2\n scroll-to Coins250/Buy\n wait 1\n ";
    const std::string gear = "tap ButtonsPanel/Inventory\n wait 1\n ";
    const std::string block =
        "tap ButtonsPanel/Wall\n wait-shown WallPreview\n wait 0.7\n tap WallSlot_2_0\n wait 1.1\n ";
    const std::vector<double> quick{0.2, 0.4}, slow{0.55, 0.7, 0.85}, any{0.3, 0.6, 0.85}, steady{0.3};
    const vec2 low{0.6f, 0.2f}, longPhone{540, 1170};
    const Case cases[]{
        // "Finish now" appears where "Upgrade" was.
        {block, "Window/Confirm", 5, any, "Window/Instant", "bricks coins "},
        // The window of a card opens with "Upgrade all you can" under the finger.
        {gear, "Card tile[Kestrel]/Press", 4, quick, "All levels/Buy", ""},
        // That of another card has "Upgrade" there. Who looks before he taps again means it.
        {gear, "Card tile[Longwatch]/Press", 4, quick, "Upgrade/Buy", "", 0, low},
        {gear, "Card tile[Longwatch]/Press", 4, slow, "Upgrade/Buy", "coins ", 0, low},
        // "Buy it?" opens with its price over that of the pack, which only asks.
        {bricks, "Bricks1200/Buy", 3, quick, "Confirm", "", 0, low, longPhone},
        {bricks, "Bricks1200/Buy", 2, slow, "Bricks1200/Buy", "gems ", 0, low, longPhone},
        // The progress that covers "Upgrade" meanwhile is no button, so nothing is refused.
        {gear + "tap \"Card tile[Kestrel]/Press\"\n wait 1.1\n ", "Upgrade/Buy", 24, steady, "Upgrade/Buy",
         "coins coins coins coins "},
        // A case opens and closes, and its price is there again.
        {shop, "Legendary/Buy", 60, any, "Legendary/Buy", "gems "},
        {shop, "Legendary/Buy", 60, any, "Legendary/Buy", "gems ", 1.5},
        {shop, "Wooden/Buy", 60, any, "Wooden/Buy", "coins "},
        {shop, "Wooden/Buy", 60, any, "Wooden/Buy", "coins ", 1.5},
    };
    for (const Case& each : cases)
        for (const double pause : each.pauses) Expect(each, pause);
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

/*
 * Sends touches through the input of a running game to buttons built from JSON, and counts the
 * clicks that come out. Before a test shows its own layout, the fixture writes two screens, the
 * config that names them and an A/B test. Much here depends on timing: a tap that closely follows
 * another must not press what has just appeared or been uncovered under the finger, and a button
 * that costs something is stricter still. The last two tests do without touches and call
 * OpenScreenButton directly, first with the A/B test off and on, then while a screen is still
 * leaving.
 */
#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "game/services/ab_tests/ab_test_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/ui/buttons/button_handlers.h"
#include "game/ui/buttons/open_screen_button.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {
namespace {

// The two shops add nothing to their base. They are separate types so that ContainsUiElement can
// tell which one was opened.
class OldShop : public AbstractScreen {
    REFLECTED(OldShop, AbstractScreen)
};
class NewShop : public AbstractScreen {
    REFLECTED(NewShop, AbstractScreen)
};
class NewShopTest : public IABTestData, public IBoolABTest {
    REFLECTED(NewShopTest, IABTestData, IBoolABTest)
    bool Value() const override { return isOn; }
    void SetValue(bool value) override { isOn = value; }

public:
    // Static, so that a test can switch the value without getting hold of the instance that is
    // made from the config.
    static inline bool isOn = false;
};
REGISTER(OldShop)
REGISTER(NewShop)
REGISTER(NewShopTest)

struct ButtonTest : ScreenTest {
    ButtonTest() {
        Write("old", R"({ "transform": "RectTransform", "components": [ { "type": "OldShop" } ] })");
        // The delay keeps this screen leaving for a second, which gives the last test time to
        // change its mind meanwhile.
        Write("new", R"({ "transform": "RectTransform", "components": [
            { "type": "NewShop", "_hideBehaviours": [ { "type": "DelayBehaviour", "_delay": 1 } ] } ] })");
        Write("ui", R"({ "type": "UiConfig", "_elementsContracts": {
            "OldShop": { "Contract": { "_assetReference": "old" } },
            "NewShop": { "Contract": { "_assetReference": "new" }, "IsSingleton": true } } })");
        Write("tests", R"({ "type": "ABTestConfig", "_abTests": [ { "type": "NewShopTest" } ] })");
        Write("game_scope", R"({ "components": [ { "type": "GameScope", "_servicesInstallers": [
            { "service": "ABTestManager", "with": ["tests"] }, { "service": "UiManager", "with": ["ui"] } ] } ] })");
        Add<ABTestManager>();
        Add<DataManager>();
        Add<AssetsManager>();
        Add<InputManager>();
        Add<UiManager>();
    }
    // The components are pasted in behind those of the button, so the text has to be empty or
    // begin with a comma. x is in canvas units.
    static std::string MakeButton(const std::string& name, int x, const std::string& components) {
        return R"({ "name": ")" + name + R"(", "size": [200, 100], "anchoredPosition": [)" + std::to_string(x) +
               R"(, 0], "components": [ { "type": "Image" }, { "type": "Button" })" + components + "] }";
    }
    // Takes x in canvas units from the middle, like MakeButton. The canvas is 540 x 960 pixels, so
    // Tap(300) touches pixel 270 + 150 = 420, at half the height. Press and release take a frame
    // each.
    void Tap(float x) {
        Touch({270 + x / 2, 480});
        Touch({270 + x / 2, 480}, false);
    }
};

TEST_F(ButtonTest, LooksLikeItsState) {
    // Each look has a scale of its own: 1 for Active, which names no scale, 2 for Active while
    // pressed and 3 for Lock.
    Show(MakeButton("Play", 0, R"(, { "type": "ButtonStateController", "_buttonStates": {
            "Active": { "_defaultStateBehaviours": [ { "type": "TransformScaleBehaviour", "_rect": "#Play" } ],
                        "_pressedStateBehaviours": [ { "type": "TransformScaleBehaviour", "_rect": "#Play",
                                                       "_scale": [2, 2, 2] } ] },
            "Lock": { "_defaultStateBehaviours": [ { "type": "TransformScaleBehaviour", "_rect": "#Play",
                                                     "_scale": [3, 3, 3] } ] } } })"));
    Button& button = Find<Button>("Play");
    int clicks = 0;
    const auto onClick = button.OnButtonClick.Subscribe([&](Button&) { ++clicks; });
    auto scale = [&] { return button.GetTransform().GetLocalScale().x; };
    EXPECT_EQ(button.GetState(), ButtonState::Active);
    Touch({270, 480});
    EXPECT_EQ(scale(), 2);
    Touch({270, 480}, false);
    EXPECT_EQ(scale(), 1);
    button.SetState(ButtonState::Lock);
    EXPECT_EQ(scale(), 3);
    Tap(0);  // a state is only a look
    EXPECT_EQ(clicks, 2);
    // Unlike the state, this does keep clicks away: the count stays at 2.
    button.SetIsInteractable(false);
    Tap(0);
    EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonTest, TheSecondTapOfADoubleTapPressesNothingThatHasJustAppearedThere) {
    // Finish lies exactly where Build is, and Close lies beside them. Both are hidden until the
    // click on Build swaps the buttons, so the next tap at that place meets a button the player
    // hasn't seen yet.
    Show(MakeButton("Build", 0, "") + "," + MakeButton("Finish", 0, R"(, { "type": "PressLook" })") + "," +
         MakeButton("Close", 300, ""));
    Button &build = Find<Button>("Build"), &finish = Find<Button>("Finish"), &close = Find<Button>("Close");
    int builds = 0, finishes = 0, closes = 0;
    const Subscription clicks[] = {
        build.OnButtonClick.Subscribe([&](Button&) {
            ++builds;
            build.SetActive(false);
            finish.SetActive(true);
            close.SetActive(true);
        }),
        finish.OnButtonClick.Subscribe([&](Button&) { ++finishes; }),
        close.OnButtonClick.Subscribe([&](Button&) { ++closes; }),
    };
    finish.SetActive(false);
    close.SetActive(false);

    Tap(0);
    // This tap and the one 0.3 s later both land on Finish and are dropped. The later one is 5
    // pixels off, which still counts as the same place.
    Tap(0);
    Pass(0.3);
    Tap(10);
    EXPECT_EQ(finish.GetComponent<Image>()->GetTint(), Color::White) << "it looks like any other";
    // Close appeared in the same moment as Finish, but under no earlier tap, so it takes its first
    // tap.
    Tap(300);
    EXPECT_EQ(std::tuple(builds, finishes, closes), std::tuple(1, 0, 1));
    Pass(0.1);
    // Finish has been visible for 0.4 s by now, and a tap somewhere else has come in between.
    Tap(0);
    EXPECT_EQ(finishes, 1);

    // One that comes back long after the press was waited for.
    finish.SetActive(false);
    Pass(1.1);
    finish.SetActive(true);
    // No time passes between the return of Finish and this tap, but the last tap was more than a
    // second ago, so it can't be the second half of a double tap.
    Tap(0);
    EXPECT_EQ(finishes, 2);
}

TEST_F(ButtonTest, TheSecondTapOfADoubleTapPressesNothingThatTheFirstHasUncovered) {
    // Close covers Card. Card is active all along, so the time since it appeared says nothing;
    // what matters is the tap that uncovered it.
    Show(MakeButton("Card", 0, "") + "," + MakeButton("Close", 0, ""));
    Button& close = Find<Button>("Close");
    int cards = 0;
    const Subscription clicks[] = {
        Find<Button>("Card").OnButtonClick.Subscribe([&](Button&) { ++cards; }),
        close.OnButtonClick.Subscribe([&](Button&) { close.SetActive(false); }),
    };
    // Lets both buttons grow old, so that a dropped tap can't be put down to their having just
    // appeared.
    Pass(2);
    Tap(0);
    Pass(0.3);
    Tap(10);
    EXPECT_EQ(cards, 0);
    Pass(0.1);
    // Comes 0.4 s after the tap that closed the cover and 0.1 s after the dropped one. The dropped
    // tap hasn't prolonged the wait.
    Tap(0);
    EXPECT_EQ(cards, 1);
}

// Tells the taps meant for Buy from those left over from tapping something else in the same place.
// A series that starts on Buy buys each time, while one that starts on another element buys
// nothing until the finger pauses or moves. After a tap that pressed another button the pause has
// to be longer than after one on a plain panel.
TEST_F(ButtonTest, OneThatCostsSomethingTakesOnlyTheTapsOfASeriesThatAreMeantForIt) {
    Show(R"({ "name": "Buy", "size": [200, 100], "components": [ { "type": "Image" },
              { "type": "Button", "_pays": true } ] },
            { "name": "Panel", "size": [200, 100], "components": [ { "type": "Image" } ] },)" +
         MakeButton("Other", 0, ""));
    int purchases = 0;
    Button& buy = Find<Button>("Buy");
    const auto onBuy = buy.OnButtonClick.Subscribe([&](Button&) { ++purchases; });
    // One letter for each tap: what lies on top then (Buy, Panel, Other). Buy appears only after the tap of an "N", which
    // hits Other. A dot is a pause long enough to look, a blank is a longer one, and "<" moves the finger to the left.
    const std::map<std::string, int> purchasesByTaps{
        {"BBB", 3}, {"BPPB", 2}, {"B PPB", 2}, {"BOB", 1},    {"OBBB", 0},  {"PB", 0},
        {"O B", 1}, {"O<B", 1},  {"P.B", 1},   {"PB.BB", 2},  {"O.B.B", 0}, {"B.O.B", 1},
        {"NBB", 0}, {"N.BB", 2}, {"NB.B", 1},  {"N.BO.B", 1}, {"N O.B", 0}};
    // Taps are about 0.45 s apart, 0.6 s with a dot and 1.15 s with a blank. So "PB" buys nothing
    // and "P.B" buys once, but after Other 0.6 s is too short ("O.B.B" gives 0) and 1.15 s is
    // enough ("O B" gives 1). In "PB.BB" the first B is dropped and the two after the dot count.
    for (const auto& [taps, expected] : purchasesByTaps) {
        purchases = 0;
        // A "<" takes the finger from 20 to -80, which is 50 pixels. That is still on the buttons,
        // which reach from -100 to 100.
        float place = 20;
        for (const char tap : taps) {
            if (tap == '.') Pass(0.15);
            if (tap == ' ') Pass(0.7);
            if (tap == '<') place -= 100;
            if (tap == '.' || tap == ' ' || tap == '<') continue;
            // The cover is set before the wait, so what a tap hits has been on top for 0.45 s.
            // Leaving it until just before the tap would test something else.
            Find<RectTransform>("Panel").GetObject().SetActive(tap == 'P');
            Find<Button>("Other").SetActive(tap == 'O' || tap == 'N');
            if (tap == 'N') buy.SetActive(false);
            Pass(0.45);
            Tap(place);
            // Changes something only after an "N", where Buy was hidden during the tap.
            buy.SetActive(true);
        }
        EXPECT_EQ(purchases, expected) << taps;
        Tap(400);  // The next series begins somewhere else.
        Pass(2);
    }
}

TEST_F(ButtonTest, ActsWithoutCodeOfItsScreen) {
    Show(MakeButton("A", -300,
                    R"(, { "type": "EventInvokeButtonHandler", "_events": ["#Pulse:PulseAnimation.Stop"] })") +
         "," + MakeButton("B", 0, "") + "," + MakeButton("C", 300, "") + R"(, { "name": "Pulse", "components": [
            { "type": "PulseAnimation", "_playOnEnamle": true },
            { "type": "SwapButtonsHandler", "_buttons": ["#A", "#B", "#C"] } ] })");
    // The pulse has begun with the first frame, so the scale has already left 1. Otherwise the
    // check after the tap would prove nothing.
    EXPECT_NE(Find<RectTransform>("Pulse").GetLocalScale().x, 1);
    Tap(-300);
    EXPECT_EQ(Find<RectTransform>("Pulse").GetLocalScale().x, 1);
    // The tapped button of the group becomes Active and the other two NoCurrency.
    Tap(0);
    EXPECT_EQ(Find<Button>("A").GetState(), ButtonState::NoCurrency);
    EXPECT_EQ(Find<Button>("B").GetState(), ButtonState::Active);
    EXPECT_EQ(Find<Button>("C").GetState(), ButtonState::NoCurrency);
}

TEST_F(ButtonTest, OpensAnotherScreenForPlayersInATest) {
    Show(R"({ "name": "Layer", "components": [ { "type": "UiContainer" } ] },
            { "name": "Shop", "components": [ { "type": "OpenScreenButton", "_screenType": "OldShop",
              "_boolABTestData": "NewShopTest", "_ABTestScreenType": "NewShop" } ] })");
    auto& button = Find<OpenScreenButton>("Shop");
    for (const bool isOn : {false, true}) {
        // Set before the button is used, since the choice between the two screens is made when it
        // shows one.
        NewShopTest::isOn = isOn;
        button.ShowScreen().Forget();
        EXPECT_EQ(Get<UiManager>().ContainsUiElement<NewShop>(), isOn);
        EXPECT_EQ(Get<UiManager>().ContainsUiElement<OldShop>(), !isOn);
        // Takes the old shop away before the second round, which expects it to be absent.
        button.HideScreen();
    }
}

TEST_F(ButtonTest, ShowsOrHidesAScreenOnItsWayAsItWasToldLast) {
    Show(R"({ "name": "Layer", "components": [ { "type": "UiContainer" } ] },
            { "name": "Shop", "components": [ { "type": "OpenScreenButton", "_screenType": "NewShop" } ] })");
    auto& button = Find<OpenScreenButton>("Shop");
    int shown = 0;
    const auto onShown = button.OnScreenShown.Subscribe([&] { ++shown; });
    const auto reopen = [&] {  // The show has to wait until the screen has left.
        button.HideScreen();
        button.ShowScreen().Forget();
    };
    // Nothing is open yet, so the hide has no effect and the show counts at once. The two calls
    // after it find the screen open: its hide takes a second, both shows have to wait, and
    // together they bring it back once. That makes 2.
    reopen();
    Pass(0.1);
    reopen();
    reopen();
    Pass(2);
    EXPECT_TRUE(Get<UiManager>().ContainsUiElement<NewShop>());
    EXPECT_EQ(shown, 2);

    reopen();
    // The hide is the last word, so the waiting show is dropped and the count stays at 2.
    button.HideScreen();
    Pass(2);
    EXPECT_FALSE(Get<UiManager>().ContainsUiElement<NewShop>());
    EXPECT_EQ(shown, 2);
}

}  // namespace
}  // namespace game

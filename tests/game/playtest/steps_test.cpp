// Other tests rely on these steps, so each step is also shown to fail when it should.
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/content/palette.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/ui/buttons/button.h"
#include "playtest/script/elements.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using playtest::FingerScript;
using testing::HasSubstr;

// Runs scripts that are meant to fail and compares what they say, in the game that GameTest sets
// up.
struct StepsTest : GameTest {
    // Returns why the script failed, or an empty text.
    std::string GetFailure(const std::string& text) {
        // Lives outside the loop, so that one script goes on across restarts, and is disposed of
        // by Retirer on every way out.
        const std::unique_ptr<FingerScript, Retirer> script(new FingerScript("script", text, {}));
        try {
            // Each pass is one start of the game. A script that restarts ends its task with a
            // result other than End, and the next Play takes it up again. The limit of twenty
            // turns a script that restarts forever into a failure.
            for (int start = 0; start < 20; ++start) {
                const auto task = script->Play();
                while (!task.IsDone()) application->Frame();
                if (task.GetResult() == FingerScript::Then::End) return "";
                Restart();
            }
            return "it never ends";
        } catch (const std::exception& error) {
            return error.what();
        }
    }
    // A part of the message is enough. A script that succeeds gives an empty text, which contains
    // none of the messages, so it is reported as well.
    void ExpectFailures(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [text, failure] : cases) EXPECT_THAT(GetFailure(text), HasSubstr(failure)) << text;
    }
};

// A list of thirty equal rows, of which four are in view. Each has a name and a button.
struct ListStepsTest : StepsTest {
    ListStepsTest() {
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        SceneObject& list = SceneObject::Instantiate(Content::Load<SceneObject>("ui/list"), &canvas);
        // Rows count from 1, as the index in a script does, while images counts from 0: images[1]
        // belongs to Row[2].
        for (int number = 1; number <= 30; ++number) {
            SceneObject& row = RectTransform::Create("Row", *list.Find("Content")).SetSizeDelta({800, 150}).GetObject();
            RectTransform::Create("Name", row)
                .GetObject()
                .AddComponent<Label>()
                .SetText("Place " + std::to_string(number));
            SceneObject& buy = RectTransform::Create("Buy", row).SetAnchoredPosition({300, 0}).GetObject();
            images.push_back(&buy.AddComponent<Image>());
            // The number is captured by value, so each button keeps that of its own row.
            subscriptions.Add(
                buy.AddComponent<PushButton>().OnPushed.Subscribe([=, this] { pushed.push_back(number); }));
        }
    }

    std::vector<Image*> images;
    // The numbers of the rows whose buttons were pushed, in the order of the pushes.
    std::vector<int> pushed;
    // Declared last and therefore destroyed first, while the list that the callbacks write to
    // still exists.
    Subscriptions subscriptions;
};

TEST_F(ListStepsTest, ChoosesAmongEqualRowsAndScrollsToThem) {
    // expect-count counts rows out of view too, whereas expect-not Row[17] holds because that row
    // must first be scrolled to. Brackets take an index or the text that a row shows; quotes keep
    // a text with a space together.
    Play(R"(
        expect-count Row 30
        expect-count Row[3]/Buy 1
        tap Row[2]/Buy
        tap "Row[Place 3]/Buy"
        expect-not Row[17]
        scroll-to Row[17]
        tap Row[17]/Buy
        scroll-to "Row[Place 30]/Buy"
        tap Row[30]/Buy
        scroll-to Row[1]
        hammer Row[1]/Buy 3
    )");
    EXPECT_THAT(pushed, testing::ElementsAre(2, 3, 17, 30, 1, 1, 1));
    // There is no row 0 or 31. Row 20 exists, but the script above ended at the top of the list,
    // so it is out of view and gets the same message. "Place" alone matches no row, as the whole
    // text counts.
    ExpectFailures({{"tap Row[0]/Buy", "isn't on the screen"},
                    {"tap Row[31]/Buy", "isn't on the screen"},
                    {"tap Row[20]/Buy", "isn't on the screen"},
                    {"tap Row[Place]/Buy", "isn't on the screen"},
                    {"scroll-to Canvas", "in no list"},
                    {"expect-count Row 4", "there are 30"}});
}

TEST_F(ListStepsTest, SeesWhatAnElementShows) {
    images[1]->SetSprite(Sprites::Find("ui/row"));
    images[1]->SetColor(Palette::Find("gold"));
    images[1]->SetFillAmount(0.5f);
    images[1]->GetComponent<PushButton>()->SetInteractable(false);
    // tap-if-there passes over the blocked button without pushing it, so pushed stays empty.
    // wait-shown is content with a button that can't be pressed, but wait-for, among the failures
    // below, is not. Row[9] is out of view and counts as gone.
    Play(R"(
        expect-sprite Row[2]/Buy ui/row
        expect-color Row[2]/Buy gold
        expect-fill Row[2]/Buy 0.5
        expect-blocked Row[2]/Buy
        tap-if-there Row[2]/Buy
        wait-shown Row[2]/Buy
        wait-text Row[2]/Name Place 2
        wait-gone Row[9]
    )");
    EXPECT_THAT(pushed, testing::IsEmpty());
    // Row[1] was left as it was built, so the checks that Row[2] has passed must fail on it. The 1
    // at the end of a waiting step is its limit in seconds.
    ExpectFailures({{"expect-sprite Row[1]/Buy ui/row", "another sprite"},
                    {"expect-color Row[1]/Buy gold", "its colour is"},
                    {"expect-fill Row[1]/Buy 0.5", "filled to 1"},
                    {"expect-fill Row[1]/Name 1", "it has no Image"},
                    {"expect-blocked Row[1]/Buy", "it can be pressed"},
                    {"wait-for Row[2]/Buy 1", "can't be pressed after 1 s"},
                    {"wait-shown Row[9] 1", "isn't on the screen after 1 s"},
                    {"wait-gone Row[2] 1", "is on the screen after 1 s"},
                    {"wait-text Row[2]/Name Place", "its text is \"Place 2\""},
                    {"repeat\nuntil-pressable Row[2]/Buy 1", "can't be pressed"}});
}

// Each round waits 1 s, so the limit of 3 s is reached after about three restarts. If every
// restart began the count anew, GetFailure would use up its twenty starts and say "it never ends".
TEST_F(StepsTest, ALoopRunsOutOfTimeAcrossRestarts) {
    ExpectFailures({{"repeat\nwait 1\nrestart\nuntil Nothing 3", "isn't on the screen"}});
}

TEST_F(StepsTest, OnlyARestartLetsTheGameSave) {
    // The crash has to come first: once the restart has written the farewell, the file would be
    // there for the crash too.
    for (const std::string step : {"crash", "restart"}) {
        // Stands for a game that saves when it quits.
        const Subscription onQuit = application->OnQuit.Subscribe([&] { ReplaceFile(folder.path / "farewell", "!"); });
        ReplaceFile(folder.path / step, "!");
        Play("calendar 3 days\n" + step);
        EXPECT_TRUE(exists(folder.path / step)) << "what was saved before stays";
        EXPECT_EQ(exists(folder.path / "farewell"), step == "restart");
    }
    // Both rounds add 3 days, which neither the crash nor the restart may lose: 2 * 3 * 86400 =
    // 518400 s.
    EXPECT_NEAR((application->clock->GetUtcNow() - ApplicationSettings().startDate).GetTotalSeconds(), 6 * 86400, 1);
}

TEST_F(StepsTest, SlowLoadsTakeFrames) {
    Play("slow-loads 5");
    const Task<> load = Content::Prepare("ui/list");
    // The load must be unfinished before each of the five frames and done right after the fifth.
    for (int frame = 0; frame < 5; ++frame) {
        EXPECT_FALSE(load.IsDone());
        application->Frame();
    }
    EXPECT_TRUE(load.IsDone());
}

TEST_F(StepsTest, AnErrorMustBeAnnouncedAndAnAnnouncedOneMustCome) {
    playtest::ErrorWatch watch;
    watch.Watch(*application);
    // This watch knows of "flood" alone. The script's announcement doesn't reach it, so the error
    // about the wall is a complaint here, and a warning doesn't count as the announced error.
    watch.Expect("flood");
    Play("expect-error no such\nallow-error flood");
    Log::Warning("flood");
    Log::Error("there is no such wall");
    EXPECT_EQ(watch.GetComplaints(),
              "This error was logged and not announced: there is no such wall\n"
              "This error was announced and not logged: flood");
}

TEST_F(StepsTest, BeginsFromTheGivenState) {
    AddAll();
    Start();
    // As a crash doesn't let the game save, what is found after it must have been stored when it
    // was given.
    Play(R"(
        given tutorial Game Tutorial
        given item SoftCurrencyId 700
        given item Kestrel
        given wins 4
        given token NoAdsTokenId
        given language RU
        wait-for-menu
        expect-text Coins 700
        crash
        wait-for-menu
        expect-item SoftCurrencyId 700
        expect-item Kestrel 1
        expect-token NoAdsTokenId 1
    )");
    EXPECT_EQ(Get<ArenaManager>().GetTotalGames(GameResult::Win), 4);
    EXPECT_EQ(Localization::LanguageCode(), "RU");

    Button& play = *playtest::FindActive("Safe/Play").at(0)->GetComponent<Button>();
    play.SetState(ButtonState::NoCurrency);
    Play("expect-state Safe/Play NoCurrency");
    // Some cases below name things that don't exist, and an error logged about them must not fail
    // the test.
    AllowError("Nothing");
    ExpectFailures({{"expect-state Safe/Play Active", "its state is NoCurrency"},
                    {"expect-item Kestrel 2", "the player has 1"},
                    {"expect-token NoAdsTokenId 0", "the player has 1"},
                    {"expect-token Nothing 0", "no such token"},
                    {"given item Nothing", "no such item"},
                    {"given token Nothing", "no such token"},
                    {"given tutorial Nothing", "no such tutorial"},
                    {"given language Nothing", "no such language"},
                    {"given arena 0", "no such arena"}});

    // Scripts count arenas from 1 and SelectedLeagueIndex counts from 0, so 3 becomes 2. That is
    // also why arena 0 was refused above.
    Play("given arena 3");
    EXPECT_EQ(Get<ArenaManager>().SelectedLeagueIndex(), 2);
}

}  // namespace
}  // namespace game

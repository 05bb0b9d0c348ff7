/*
 * Plays small dialogues through the real dialogue view and checks what it shows, how taps move it
 * on and when the ending callback runs. Prepare writes the dialogue and its config and stages the
 * view, so it has to come before Talk, which starts the dialogue and counts its ending. After that
 * the tests let time pass or tap the view, and read its label and portraits.
 */
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/tutorial/narrative/narrative_views.h"
#include "tests/game/tutorial/lesson_test.h"

namespace game {
namespace {

struct NarrativeTest : LessonTest {
    int endings = 0;

    // The dialogue "Talk" has these steps, and the view types a letter in this time.
    void Prepare(const std::string& steps, const std::string& delay = "0.1") {
        Write("talk", R"({ "type": "NarrativeDialogData", "ID": "Talk", "NarrativeSteps": [ )" + steps + " ] }");
        Write("configs/narrative", R"({ "type": "NarrativeGlobalConfig", "Dialogs": ["talk"] })");
        // The delay is a string because it is pasted into the JSON that overrides the field of the
        // view's text bubble.
        Stage(R"({ "template": "tutorial/dialogue/view",
                   "set": { "Bubble:NarrativeTextView": { "DelayBetweenLetters": )" +
              delay + " } } }");
    }
    // Makes one step out of speeches separated by commas. An empty string gives a step without
    // lines.
    static std::string Says(const std::string& lines) {
        return R"({ "type": "TextDialog", "SpeechParameters": [ )" + lines + " ] }";
    }
    // The dialogue is stored as "Talk". The default id differs in case, so the tests that use it
    // also rely on a lookup that ignores case.
    void Talk(std::string_view id = "tALK") {
        Get<NarrativeManager>().Play(id, [this] { ++endings; });
    }
    NarrativeView& View() { return Find<NarrativeView>("Dialogue"); }
    std::string Line() { return Find<Label>("Text").GetText(); }
    // Returns the last child of that side's holder, or null while nobody stands there.
    SceneObject* Portrait(const std::string& side) {
        const auto& children = Part(side).Find("Holder")->GetChildren();
        return children.empty() ? nullptr : children.back().get();
    }
};

TEST_F(NarrativeTest, TypesWholeLettersAndWaitsForTaps) {
    Prepare(Says(R"({ "Speech": "Привет!", "VoiceKey": "Nobody" }, { "Speech": "Bye" })"));
    Talk();
    // A click before the first line is there must not count: typing still starts with no letter
    // shown.
    View().OnClick();
    while (Line().empty()) application->Frame();
    // The whole line is in the label from the start, and the tag hides what follows it. Typing
    // moves the tag along.
    EXPECT_EQ(Line(), "<alpha=#00>Привет!");
    Pass(0.25, 0.25);
    // At 0.1 a letter, 0.25 shows two letters, and 0.06 more makes 0.31 and shows three. These
    // letters take two bytes each in UTF-8, so the tag has to move by letters and not by bytes.
    EXPECT_EQ(Line(), "Пр<alpha=#00>ивет!");
    Pass(0.06, 0.06);
    EXPECT_EQ(Line(), "При<alpha=#00>вет!");

    // A tap while the line is being typed completes it and does not go on to the next one. The
    // second tap does that.
    Play("tap Dialogue\n wait 2");
    EXPECT_EQ(Line(), "Привет!");
    Play("tap Dialogue\n wait 2");
    EXPECT_EQ(Line(), "Bye");
    EXPECT_EQ(endings, 0);
    Play("tap Dialogue\n expect-not Dialogue");
    EXPECT_EQ(endings, 1);
}

TEST_F(NarrativeTest, ATranslatedLineFollowsTheLanguageFromOnePlayToTheNext) {
    Prepare(R"({ "type": "TranslatedDialog", "Keys": ["Menu.Shop", "Menu.Play"] })", "0");
    // The list takes its element type from the first entry, which is why that one spells out
    // std::pair and the second can use plain braces.
    for (const auto& [language, lines] : {std::pair("RU", std::pair("Лавка", "В БОЙ")), {"EN", {"Shop", "PLAY"}}}) {
        Localization::SetLanguage(language);
        // The second round plays the same dialogue after the language has changed, so its keys
        // have to be translated anew for each play.
        Talk();
        Pass(1);
        EXPECT_EQ(Line(), lines.first);
        Play("tap Dialogue");
        EXPECT_EQ(Line(), lines.second);
        Play("tap Dialogue\n expect-not Dialogue");
    }
}

TEST_F(NarrativeTest, AStepWithoutLinesSkipsNothingAndALineWithoutDelayIsThereAtOnce) {
    // The empty step must neither hold up the dialogue nor take "First" with it when it is passed
    // over.
    Prepare(Says("") + "," + Says(R"({ "Speech": "First" })") + "," + Says(R"({ "Speech": "Second" })"), "0");
    Talk();
    while (Line().empty()) application->Frame();
    EXPECT_EQ(Line(), "First");
}

TEST_F(NarrativeTest, EndsAtOnceWithoutStepsWithoutAViewOrWithAnUnknownId) {
    Prepare("");
    Talk();
    // Read right after Talk, without a frame in between: a dialogue with nothing to show runs its
    // callback before Play returns.
    EXPECT_EQ(endings, 1);
    // An unknown id is logged as an error, yet the callback still runs, so a caller waiting for
    // the end is not stuck.
    ExpectError("could not find dialog Chat");
    Talk("Chat");
    EXPECT_EQ(endings, 2);

    Prepare(Says(R"({ "Speech": "Anybody there?" })"));
    // This time the dialogue has a line but no view to show it in. That too counts as an ending.
    Part("Dialogue").DestroyNow();
    Talk();
    EXPECT_EQ(endings, 3);
}

TEST_F(NarrativeTest, PortraitsStayFromStepToStepAndReturnInTheNextDialogue) {
    Prepare(R"({ "type": "SlideBoth", "CharacterLeftVisual": "tutorial/dialogue/captain" },
               { "type": "SlideBoth", "CharacterLeftVisual": "tutorial/dialogue/captain",
                 "CharacterRightVisual": "tutorial/dialogue/captain" },
               { "type": "Rotate", "CharacterRightVisual": "tutorial/dialogue/trader" },
               { "type": "FX", "FXLeft": "effects/ui_burst", "DestroyAfterSeconds": 1 }, )" +
            Says(R"({ "Speech": "Hello" })"));
    // The second dialogue replaces the first, whose callback never runs.
    for (int time = 0; time < 2; ++time) {
        Talk();
        Pass(0.3);
        // Kept to compare with later: the second step names the same captain for the left side,
        // and he must stay the same object instead of being made again.
        const Ref<SceneObject> captain = Portrait("Left");
        ASSERT_TRUE(captain);
        Pass(1.5);
        EXPECT_EQ(Portrait("Left"), captain.Get());
        EXPECT_EQ(Portrait("Right")->GetName(), "Trader");
        // The burst lives for one second. It is there 1.8 seconds into the dialogue and gone by
        // 3.3.
        EXPECT_TRUE(Part("Left").Find("Burst"));
        Pass(1.5);
        EXPECT_FALSE(Part("Left").Find("Burst"));
    }
    Play("tap Dialogue");
    EXPECT_EQ(endings, 1);
}

}  // namespace
}  // namespace game

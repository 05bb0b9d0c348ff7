/*
 * Checks which tutorial sequence the manager plays next, how steps and sequences are completed,
 * and what is remembered after a restart. The first fixture writes a handful of made-up sequences
 * with different priorities and activation modes, and its tests compare the active step and a log
 * of events with what they expect. The second fixture plays the game's own first duel with its
 * real steps and hints. Progress goes through the database manager, so several tests restart the
 * managers and look at where play resumes.
 */
#include "game/tutorial/tutorial_manager.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {

struct TutorialManagerTest : ScreenTest {
    std::string told;
    Subscriptions subscriptions;

    TutorialManagerTest() {
        const auto write = [this](const std::string& name, const std::string& fields) {
            Write(name, R"({ "type": "TutorialSequence", )" + fields + " }");
        };
        // Sequences without an activation mode begin by themselves when their turn comes. "Shop"
        // also waits for its condition, and the manual ones wait for a request.
        write("welcome", R"("_id": "Welcome", "_tutorialSteps": ["Hello", "Bye"])");
        write("menu", R"("_id": "Menu", "_tutorialSteps": ["Play"])");
        write("rules", R"("_id": "Rules", "_tutorialSteps": ["Read"])");
        write("shop", R"("_id": "Shop", "_activationMode": "Condition", "_tutorialSteps": ["Buy"],
                         "_activationCondition": { "type": "VoidCondition" })");
        write("game",
              R"("_id": "Game Tutorial", "_activationMode": "Manual", "_tutorialSteps": ["Aim", "Shoot", "Win"])");
        write("empty", R"("_id": "Empty", "_activationMode": "Manual")");
        // The highest priority plays first: Menu with 10, then Welcome and Rules, which share 5
        // and keep the order of the list. The entry with 30 names no sequence and has to be passed
        // over, and Shop with 20 is held back by its condition.
        Write("tutorials", R"({ "type": "TutorialConfig", "_tutorialDatabaseKey": "Tutorials",
            "_tutorialSequenceEntries": [
                { "_priority": 30 }, { "_sequence": "welcome", "_priority": 5 }, { "_sequence": "menu", "_priority": 10 },
                { "_sequence": "rules", "_priority": 5 }, { "_sequence": "shop", "_priority": 20 },
                { "_sequence": "game" }, { "_sequence": "empty" } ],
            "_tutorialSequences": ["rules"] })");
        Write("saves", ReadFile(GetContentFolder() / "configs/saves.json"));
        Write("game_scope", R"({ "components": [ { "type": "GameScope", "_servicesInstallers": [
            { "service": "DatabaseManager", "with": ["saves"] },
            { "service": "TutorialManager", "with": ["tutorials"] } ] } ] })");
        Add<GameManager>();
        Add<DatabaseManager>();
        Add<TutorialManager>();
        // Makes the managers begin from the files written above. A test that rewrites a config has
        // to restart them again for the same reason.
        Restart();
    }
    TutorialManager& Tutorials() { return Get<TutorialManager>(); }
    std::string Active() {
        const TutorialSequence* const sequence = Tutorials().GetActiveTutorialSequence();
        // Gives text such as "Menu: Play", or "none" when no sequence is active.
        return sequence ? sequence->Id() + ": " + Tutorials().ActiveTutorialStepId() : "none";
    }
    // Three events write into one string, so a test can check their order as well as their number.
    void Listen() {
        const auto tell = [this](const char* what) {
            // The inner function outlives this call, so it captures the pointer by value. That
            // pointer leads to a string literal, which stays valid.
            return [this, what](const std::string& id) { told += what + id + "; "; };
        };
        subscriptions.Add(Tutorials().OnSequenceStarted.Subscribe(tell("begins ")));
        subscriptions.Add(Tutorials().OnStepCompleted.Subscribe(tell("")));
        subscriptions.Add(Tutorials().OnSequenceCompleted.Subscribe(tell("passed ")));
    }
};

TEST_F(TutorialManagerTest, PlaysOneAfterAnotherByPriorityAndRemembersThem) {
    EXPECT_EQ(Active(), "Menu: Play");
    EXPECT_FALSE(Tutorials().RequestTutorialSequence("Menu"));
    // Rules is still waiting its turn, and a request does not let it push Menu aside.
    EXPECT_FALSE(Tutorials().RequestTutorialSequence("Rules"));
    Listen();
    // "Hello" belongs to a sequence that is not active yet. Completing it is ignored and leaves no
    // trace in the log below.
    Tutorials().CompleteTutorialStep("Hello");
    Tutorials().CompleteTutorialStep("Play");
    EXPECT_EQ(told, "Play; passed Menu; begins Welcome; ");

    KillAndRestart();
    EXPECT_TRUE(Tutorials().IsTutorialSequenceCompleted("Menu"));
    EXPECT_FALSE(Tutorials().RequestTutorialSequence("Menu"));
    EXPECT_EQ(Active(), "Welcome: Hello");
    Tutorials().SkipActiveTutorial();
    // Welcome and Rules have the same priority, so the order of the entries decides. Skipping a
    // sequence lets the next one begin at once.
    EXPECT_EQ(Active(), "Rules: Read");
}

TEST_F(TutorialManagerTest, KnowsWhichStepsAreBehindThePlayer) {
    Tutorials().CompleteTutorialSequence("Menu");
    const auto isCompleted = [&](const char* step) {
        return Tutorials().IsTutorialStepCompleted("Game Tutorial", step);
    };
    // Asked for while Welcome is active. Once Welcome and Rules are behind, the game tutorial is
    // the active one and its first step can be completed.
    Tutorials().RequestTutorialSequence("Game Tutorial");
    EXPECT_FALSE(isCompleted("Aim"));
    for (const char* sequence : {"Welcome", "Rules"}) Tutorials().CompleteTutorialSequence(sequence);
    Tutorials().CompleteTutorialStep("Aim");
    EXPECT_EQ(Active(), "Game Tutorial: Shoot");
    EXPECT_TRUE(isCompleted("Aim"));
    EXPECT_FALSE(isCompleted("Shoot"));
    EXPECT_FALSE(isCompleted("Win"));
    // Completing a whole sequence also counts the steps that were not played, here "Shoot" and
    // "Win".
    Tutorials().CompleteTutorialSequence("Game Tutorial");
    EXPECT_TRUE(isCompleted("Win"));

    EXPECT_THROW(Tutorials().IsTutorialStepCompleted("Nothing", "Aim"), std::invalid_argument);
    EXPECT_THROW(Tutorials().RequestTutorialSequence("Nothing"), std::invalid_argument);
    // This sequence exists but has no steps to play, and is refused like an unknown one.
    EXPECT_THROW(Tutorials().RequestTutorialSequence("Empty"), std::invalid_argument);
    // Unlike a request, completing an unknown sequence is quietly ignored; an exception here would
    // fail the test.
    Tutorials().CompleteTutorialSequence("Nothing");
    // Step ids must be unique within a sequence. A second "Aim" would leave it unclear whether
    // that step is behind the player.
    EXPECT_THROW(Authored<TutorialSequence>(R"({ "_id": "Twice", "_tutorialSteps": ["Aim", "Win", "Aim"] })"),
                 FormatError);
}

TEST_F(TutorialManagerTest, ASequenceWithAConditionWaitsForTheFirstDuel) {
    Listen();
    Pass(1);
    // Completed without having been started: its steps and its end are announced, but no
    // beginning, and Menu stays active.
    Tutorials().CompleteTutorialSequence("Game Tutorial");
    EXPECT_EQ(told, "Aim; Shoot; Win; passed Game Tutorial; ");
    EXPECT_EQ(Active(), "Menu: Play");
    // Gives the manager time to notice that the condition is met. Shop then goes before Welcome,
    // as 20 beats 5.
    Pass(0.1);
    Tutorials().CompleteTutorialStep("Play");
    EXPECT_EQ(Active(), "Shop: Buy");
}

TEST_F(TutorialManagerTest, ASequenceThatIsSkippedIsPassedBeforeItsStepsAreAnnounced) {
    // A subscriber may ask about the sequence from inside the event. By the first announced step
    // it must already count as passed, or the request would start it again.
    const Subscription asking = Tutorials().OnStepCompleted.Subscribe([this](const std::string& step) {
        EXPECT_TRUE(Tutorials().IsTutorialStepCompleted("Welcome", step));
        EXPECT_FALSE(Tutorials().RequestTutorialSequence("Welcome"));
    });
    Listen();
    Tutorials().CompleteTutorialSequence("Welcome");
    // The second call must announce nothing and must not store the name twice; the checks below
    // would show both.
    Tutorials().CompleteTutorialSequence("Welcome");
    EXPECT_EQ(told, "Hello; Bye; passed Welcome; ");
    EXPECT_EQ(Active(), "Menu: Play");
    EXPECT_THAT(*Get<DatabaseManager>().Find<std::vector<std::string>>("Tutorials"), testing::ElementsAre("Welcome"));
}

TEST_F(TutorialManagerTest, ASubscriberThatFailsCostsNoProgress) {
    ExpectError("no screen");
    const Subscription failing =
        Tutorials().OnSequenceCompleted.Subscribe([](const std::string&) { throw std::runtime_error("no screen"); });
    // The subscriber throws while Menu is being completed. The error is logged, Welcome begins all
    // the same, and Menu is still remembered after the kill.
    Tutorials().CompleteTutorialStep("Play");
    EXPECT_THAT(log, testing::HasSubstr("no screen"));
    EXPECT_EQ(Active(), "Welcome: Hello");
    KillAndRestart();
    EXPECT_EQ(Active(), "Welcome: Hello");
}

TEST_F(TutorialManagerTest, TheNextBeginsThoughTheLastCannotBeSaved) {
    ExpectError("Is a directory");
    // A directory with the name of the temporary file makes writing it fail, even for a user who
    // may write anywhere.
    const std::filesystem::path obstacle = folder.path / "Tutorials.database.tmp";
    std::filesystem::create_directory(obstacle);
    Tutorials().CompleteTutorialStep("Play");
    EXPECT_EQ(Active(), "Welcome: Hello");
    std::filesystem::remove(obstacle);
    // Menu could not be saved at the time, but it was kept in memory: once the obstacle is gone, a
    // restart still finds it passed.
    Restart();
    EXPECT_EQ(Active(), "Welcome: Hello");
}

TEST_F(TutorialManagerTest, PlaysThePlainListInItsOrderWhenThereAreNoEntries) {
    // Without entries there are no priorities, so Rules now comes before Menu, the reverse of the
    // order in the other tests.
    Write("tutorials", R"({ "type": "TutorialConfig", "_tutorialDatabaseKey": "Tutorials",
                            "_tutorialSequences": ["rules", "menu"] })");
    Restart();
    EXPECT_EQ(Active(), "Rules: Read");
    Tutorials().SkipActiveTutorial();
    EXPECT_EQ(Active(), "Menu: Play");
}

struct AuthoredTutorials : GameTest {
    AuthoredTutorials() {
        Start<GameManager, DatabaseManager, TokensManager, ItemsManager, InventoriesManager, TutorialManager>();
    }
    bool IsCompleted(std::string_view step) {
        return Get<TutorialManager>().IsTutorialStepCompleted(Constants::GameTutorialSequenceId, step);
    }
};

TEST_F(AuthoredTutorials, TheFirstDuelIsOne) {
    auto& tutorials = Get<TutorialManager>();
    tutorials.RequestTutorialSequence(Constants::GameTutorialSequenceId);
    SceneObject::Instantiate(Content::Load<SceneObject>("tutorial/steps"));
    const SceneObject& hints = SceneObject::Instantiate(Content::Load<SceneObject>("duel/hud/tutorial"));
    // The name must exist among the hints, as the result is dereferenced without a check.
    const auto isShown = [&](std::string_view hint) { return hints.FindBelow(hint)->IsActive(); };
    // Time alone does not end the first step. It waits for the token registered below.
    Pass(5);
    EXPECT_EQ(tutorials.ActiveTutorialStepId(), "First Shot");
    EXPECT_FALSE(isShown("Duck"));
    Get<TokensManager>().RegisterToken(Constants::TutorialStepTokenId);
    // The hint appears within RegisterToken, before another frame. From here on the steps run on
    // time: 3.1 seconds end "Show Good" and 3.6 more end "Show Loot".
    EXPECT_TRUE(isShown("Duck"));
    EXPECT_FALSE(IsCompleted("Show Good"));
    Pass(3.1);
    EXPECT_TRUE(IsCompleted("Show Good"));
    EXPECT_FALSE(isShown("Duck"));
    EXPECT_TRUE(isShown("Loot"));
    EXPECT_FALSE(IsCompleted("Show Loot"));
    Pass(3.6);
    EXPECT_TRUE(IsCompleted("Show Loot"));
    EXPECT_FALSE(isShown("Loot"));
    Get<TokensManager>().RegisterToken(Constants::TutorialCompleteTokenId);
    EXPECT_TRUE(tutorials.IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId));
}

}  // namespace game

/*
 * Gives tutorial tests a private copy of the game's content with a three-step lesson added, and
 * the managers needed to play it. A test first calls Stage with JSON for its elements and anchors,
 * then BeginLesson, and then moves on with EndStep or with whatever event its anchor waits for.
 * Step and Overlay read the resulting state from the managers, while Part reaches into the staged
 * canvas.
 */
#pragma once
// A screen of the test's own, with the game's real overlay and a tutorial "Lesson" of the steps "One", "Two" and "Three".
#include "engine/ui/ui.h"
#include "game/presentation/audio/audio_data.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/tutorial/narrative/narrative_manager.h"
#include "game/tutorial/tutor_screen.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {

struct LessonTest : ScreenTest {
    LessonTest() {
        // Copied before the lesson is written, because a copy without an overwrite option reports
        // an error on a file that already exists.
        std::filesystem::copy(GetContentFolder(), folder.path / "content", std::filesystem::copy_options::recursive);
        // In manual mode the lesson waits for RequestTutorialSequence, so a test can finish
        // staging before the first step begins.
        Write("lesson", R"({ "type": "TutorialSequence", "_id": "Lesson", "_activationMode": "Manual",
                             "_tutorialSteps": ["One", "Two", "Three"] })");
        // The game's own sequence is listed too, which lets tests complete "Game Tutorial" beside
        // the lesson.
        Write("configs/tutorials", R"({ "type": "TutorialConfig", "_tutorialDatabaseKey": "Tutorials",
                                        "_tutorialSequences": ["lesson", "tutorial/sequences/game"] })");
        Add<GameManager>();
        Add<DatabaseManager>();
        Add<DataManager>();
        Add<InputManager>();
        Add<AssetsManager>();
        Add<AudioDataManager>();
        Add<UiManager>();
        Add<TutorialManager>();
        Add<NarrativeManager>();
    }

    // The anchors stand on an object "Anchors" beside the elements.
    void Stage(const std::string& elements, const std::string& anchors = "") {
        // Both arguments are pasted into a JSON list. The text goes on with a comma after the
        // elements, so they must not be empty; a test that needs none passes "{}".
        Show(elements + R"(, { "name": "Anchors", "components": [ )" + anchors + R"( ] },
             { "name": "Popups", "anchors": "fill", "size": [0, 0],
               "components": [ { "type": "UiContainer", "_layerOrder": "Popups" } ] })");
    }
    // The actions are JSON objects separated by commas. Anchor("One", "X") gives an anchor with
    // the id "One" and the behaviors [ X ].
    static std::string Anchor(const std::string& step, const std::string& actions) {
        return R"({ "type": "TutorialStepAnchor", "_id": ")" + step + R"(", "_tutorialStepBehaviors": [ )" + actions +
               " ] }";
    }

    TutorialManager& Tutorials() { return Get<TutorialManager>(); }
    void BeginLesson() { Tutorials().RequestTutorialSequence("Lesson"); }
    std::string Step() { return Tutorials().ActiveTutorialStepId(); }
    // Completes whichever step is active, so repeated calls walk from "One" to "Two" to "Three".
    void EndStep() { Tutorials().CompleteTutorialStep(Step()); }
    // Null while there is no overlay, which tests use to check that it is gone.
    TutorScreen* Overlay() { return Get<UiManager>().GetUiElement<TutorScreen>(); }
    // The name must exist below the canvas, since the result is dereferenced at once.
    SceneObject& Part(const std::string& name) { return *canvas->FindBelow(name); }
};

}  // namespace game

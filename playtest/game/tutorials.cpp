/*
 * Marks tutorials as passed without playing them, for C++ callers through PassMenuTutorials and
 * for finger scripts through steps. The steps that take a tutorial's name reach the manager
 * through GetTutorials, which fails the step when there is no such sequence. `given due` changes
 * nothing itself: CompleteSetUp, which runs when a block of given steps ends, collects the names
 * from such steps and hands them to PassMenuTutorials as the ones to leave alone.
 */
#include "playtest/game/tutorials.h"

#include <algorithm>

#include "game/core/ids/constants.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "playtest/game/services.h"

namespace playtest {

using namespace game;

void PassMenuTutorials(Container& services, const std::vector<std::string>& dueTutorials) {
    TutorialManager& tutorials = services.Get<TutorialManager>();
    for (const TutorialSequence* sequence : tutorials.GetConfig().TutorialSequences())
        if (sequence->Id() != Constants::GameTutorialSequenceId &&
            std::ranges::count(dueTutorials, sequence->Id()) == 0)
            tutorials.CompleteTutorialSequence(sequence->Id());

    // The menu gives the token that opens the shop only while the shop's tutorial is still to come.
    TokensManager& tokens = services.Get<TokensManager>();
    // Once the tutorial counts as passed, the menu gives no token any more, so it is registered
    // here. The check of the amount keeps a second call from adding another.
    if (tutorials.IsTutorialSequenceCompleted(Constants::MarketTutorialSequenceId) &&
        tokens.GetTokenAmount(Constants::MarketTutorialTokenId) == 0)
        tokens.RegisterToken(Constants::MarketTutorialTokenId);
}

namespace {

// Fail throws, so whoever gets the manager back can rely on `step.text` naming an existing
// sequence.
Task<TutorialManager*> GetTutorials(FingerScript& script, Step step) {
    TutorialManager* tutorials = co_await GetService<TutorialManager>(script, step);
    if (!tutorials->GetTutorialSequence(step.text)) script.Fail(step, "there is no such tutorial");
    co_return tutorials;
}

Task<> GivenTutorial(FingerScript& script, Step step) {
    (co_await GetTutorials(script, step))->CompleteTutorialSequence(step.text);
}

// This step only checks its name. CompleteSetUp reads it.
Task<> GivenDue(FingerScript& script, Step step) {
    if ((co_await GetTutorials(script, step))->IsTutorialSequenceCompleted(step.text))
        script.Fail(step, "the player has passed it already");
}

// Any step that sets up a player passes the tutorials of the menu, and this one does nothing else.
Task<> GivenNoMenuTutorials(FingerScript& script, Step step) { co_await GetService<TutorialManager>(script, step); }

Task<> ExpectPassed(FingerScript& script, Step step) {
    const TutorialManager* tutorials = co_await GetTutorials(script, step);
    if (!tutorials->IsTutorialSequenceCompleted(step.text))
        script.Fail(step, "it isn't passed, and the active step is \"" + tutorials->ActiveTutorialStepId() + "\"");
}

// Closes a loop: while the tutorial isn't passed and the loop is younger than the given seconds,
// TryRepeatLoop sends the script back to the loop's first step. When the time is up, ExpectPassed
// fails the step and names the active tutorial step.
Task<> RepeatUntilPassed(FingerScript& script, Step step) {
    const bool isPassed = (co_await GetTutorials(script, step))->IsTutorialSequenceCompleted(step.text);
    if (!isPassed && !script.TryRepeatLoop(step.numbers[0])) co_await ExpectPassed(script, step);
}

void CompleteSetUp(const FingerScript& script) {
    bool isPlayerGiven = false;
    std::vector<std::string> dueTutorials;
    for (const Step& step : script.GetPlayedSteps()) {
        // Choosing a language alone makes no player, so a script with only that step keeps all its
        // tutorials.
        isPlayerGiven |= step.verb->name.starts_with("given") && step.verb->name != "given language";
        // The step is recognised by its function, so its verb can be renamed without a change
        // here.
        if (step.verb->play == GivenDue) dueTutorials.push_back(step.text);
    }
    Container& services = *Application::Current().container;
    if (isPlayerGiven && services.Find<TutorialManager>()) PassMenuTutorials(services, dueTutorials);
}

const Verbs verbs{
    {"given tutorial", "t", GivenTutorial},
    {"given due", "t", GivenDue},
    {"given no menu tutorials", "", GivenNoMenuTutorials},
    {"expect-passed", "t", ExpectPassed},
    {"until-passed", "#t", RepeatUntilPassed},
};
const AfterSetUp afterSetUp(CompleteSetUp);

}  // namespace
}  // namespace playtest

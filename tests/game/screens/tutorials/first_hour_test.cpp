// The career of tests/runs/first_hour.txt, played by somebody who makes it as hard as he can for the tutorials.
#include <set>

#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/content/content.h"
#include "game/tutorial/tutorial_manager.h"
#include "playtest/script/finger_script.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using playtest::FingerScript;

struct FirstHourTest : GameTest {
    static constexpr int MostMoves = 2500;

    FirstHourTest() {
        AddAll();
        Start();
    }

    TutorialManager& Tutorials() { return Get<TutorialManager>(); }
    // The active sequence and step, or nothing.
    std::string Place() {
        const TutorialSequence* sequence = Tutorials().GetActiveTutorialSequence();
        return sequence ? sequence->Id() + "/" + Tutorials().ActiveTutorialStepId() : "";
    }
    // The black market opens only for a player who looks for it, and samples are no part of the game.
    std::vector<const TutorialSequence*> GetCareer() {
        auto sequences = Tutorials().GetConfig().TutorialSequences();
        std::erase(sequences, Tutorials().GetTutorialSequence("Black Market Tutorial"));
        std::erase_if(sequences, [](const auto* sequence) { return sequence->Id().starts_with("Sample:"); });
        return sequences;
    }
    bool IsThrough() {
        return std::ranges::all_of(
            GetCareer(), [&](const auto* sequence) { return Tutorials().IsTutorialSequenceCompleted(sequence->Id()); });
    }

    // Only the first duel is fought out, because the later ones have no tutorial.
    void WinDuel() {
        if (Tutorials().IsTutorialSequenceCompleted("Game Tutorial")) Play("win-duel");
    }

    void PlayCareer(const std::function<void()>& move) {
        for (int moves = 0; !IsThrough(); ++moves) {
            if (moves == MostMoves) Play("expect \"a way on from " + Place() + "\"");
            move();
            if (HasFailure()) return;
            WinDuel();
        }
        Play(R"(
            repeat
                play-on
            until-pressable Safe/Play 120
            expect-not Tutor
            expect Home/Safe/Tasks
            expect-not Shop/Lock
            expect-not Leagues/Lock
            expect-not Wall/Lock)");
    }
};

TEST_F(FirstHourTest, SurvivesAKillAtEveryStep) {
    // The game is killed when it rests in a step for the first time. Some steps end in the call that begins them.
    std::set<std::string> killedAt;
    const auto isAtNewStep = [&] { return !Place().empty() && !killedAt.contains(Place()); };
    PlayCareer([&] {
        {
            const std::unique_ptr<FingerScript, Retirer> script(new FingerScript("move", "play-on", {}));
            const auto move = script->Play();
            while (!move.IsDone() && !isAtNewStep()) application->Frame();
        }
        if (!isAtNewStep()) return;
        killedAt.insert(Place());
        KillAndRestart();
    });
    for (const TutorialSequence* sequence : GetCareer())
        EXPECT_TRUE(killedAt.contains(sequence->Id() + "/" + sequence->TutorialSteps().front())) << sequence->Id();
}

struct RandomTapsTest : FirstHourTest, testing::WithParamInterface<int> {};

TEST_P(RandomTapsTest, NeverLockThePlayerIn) {
    constexpr int TapsForEachStep = 25;
    RandomStream random(GetParam());
    Map<std::string, int> taps;
    application->content->framesForEachLoad = GetParam() % 2 * 4;
    PlayCareer([&] {
        if (Place().empty() || taps[Place()]++ >= TapsForEachStep) return Play("play-on");
        const glm::ivec2 screen = application->screen.size;
        const int x = random.Range(0, screen.x), y = random.Range(0, screen.y);
        const int slide = random.Value() < 0.2f ? random.Range(-200, 200) : 0;
        Play(Format("drag {0} {1} {0} {2} {3}", x, y, y + slide, random.Range(0.02f, 0.3f)));
    });
}
INSTANTIATE_TEST_SUITE_P(FirstSlice, RandomTapsTest, testing::Values(1));
INSTANTIATE_TEST_SUITE_P(OtherSlices, RandomTapsTest, testing::Values(2, 3, 4));

}  // namespace
}  // namespace game

// Somebody presses, swipes and types without a plan, leaves the game and comes back, and turns the phone's calendar.
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/content/content.h"
#include "engine/ui/text_input.h"
#include "engine/ui/ui.h"
#include "game/core/ids/constants.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/mishaps/belongings.h"
#include "tests/game/mishaps/veteran_test.h"

namespace game {
namespace {

struct Session {
    int seed;
    int minutes;
};

class RandomFingersTest : public VeteranTest, public testing::WithParamInterface<Session> {
protected:
    RandomFingersTest() {
        if (GetParam().seed % 3 == 0) {  // Every third session is a new player's, with all tutorials to come.
            std::filesystem::remove_all(folder.path);
            KillAndRestart();
        }
        errors.Watch(*application);
    }

    // Returns the seconds of the game that the move took.
    double Move() {
        const float chance = _random.Value();
        if (chance < 0.003f) {
            ++settings.seed;
            // What was saved outlives a kill, whatever screen it belongs to. A removed token is saved with the next change.
            Get<TokensManager>().RegisterToken(Constants::PlayGame, 0);
            Get<DatabaseManager>().FlushPendingWrites();
            const Belongings belongings = CaptureBelongings(*application->container);
            // No frame passes between the looks: the first ones of a start may open the menu, which counts a new day.
            const bool isCrash = _random.Value() < 0.5f;
            _steps.push_back(isCrash ? "crash" : "restart");
            isCrash ? KillAndRestart() : Restart();
            EXPECT_EQ(Compare(belongings, CaptureBelongings(*application->container)), "");
            application->content->framesForEachLoad = _random.Range(0, 2) * 4;
            errors.Watch(*application);
            return 0;
        }
        const double start = application->clock->GetUnscaledTime();
        if (chance < 0.02f)
            Do(JumpInCalendar());
        else if (chance < 0.03f)
            Do("pause\n" + JumpInCalendar() + "\n resume");
        else if (chance < 0.07f)
            FinishDuel(_random.Value() < 0.6f);
        else if (chance < 0.15f)
            Do(Format("wait {0}", _random.Range(0.1f, 3.f)));
        else if (chance < 0.35f)
            Do(TouchAnywhere());
        else if (chance < 0.45f)
            PressTwoTogether();
        else
            PressSomething();
        return application->clock->GetUnscaledTime() - start;
    }

    std::string GetLastSteps() const {
        constexpr size_t Count = 20;
        std::string text = "The last steps:";
        for (const std::string& step : std::span(_steps).last(std::min(Count, _steps.size()))) text += "\n" + step;
        return text;
    }

    // This watch stops the test at the move that caused an error.
    playtest::ErrorWatch errors;

private:
    void Do(const std::string& steps) {
        _steps.push_back(steps);
        Play(steps);
    }

    std::string JumpInCalendar() {
        static constexpr std::array Jumps{"10 minutes", "3 hours",  "9 hours", "1 days",  "1 days",   "7 days",
                                          "400 days",   "-2 hours", "-1 days", "-8 days", "-400 days"};
        return Format("calendar {0}", _random.Pick(Jumps));
    }

    std::string PickPixel() {
        const int x = _random.Range(0, application->screen.size.x);
        return Format("{0} {1}", x, _random.Range(0, application->screen.size.y));
    }

    std::string TouchAnywhere() {
        const std::string from = PickPixel(), to = PickPixel();
        const float chance = _random.Value(), seconds = _random.Range(0.02f, 0.6f);
        if (chance < 0.4f) return "tap-at " + from;
        return Format("{0} {1} {2} {3}", chance < 0.9f ? "drag" : "pinch", from, to, seconds);
    }

    static std::vector<ShownElement> ListPressable() {
        std::vector<ShownElement> elements = Ui::Current().ListShown();
        std::erase_if(elements, [](const ShownElement& element) { return !element.pressable; });
        return elements;
    }

    // Two fingers press two buttons, and leave them together or one after the other.
    void PressTwoTogether() {
        const std::vector<ShownElement> elements = ListPressable();
        if (elements.empty()) return;
        const std::array pressed{&_random.Pick(elements), &_random.Pick(elements)};
        const std::array places{pressed[0]->position, pressed[1]->position};
        _steps.push_back("# two fingers on " + pressed[0]->path + " and " + pressed[1]->path);
        for (const bool touching : {true, false})
            for (const int finger : {0, 1}) {
                application->input->Feed(
                    FingerSample{.finger = finger, .touching = touching, .position = places[finger]});
                Pass(_random.Range(0, 3) / 60.);
            }
        Pass(0.1);
    }

    // What has seldom been pressed is preferred, which leads the fingers into the far corners of the game.
    void PressSomething() {
        const std::vector<ShownElement> elements = ListPressable();
        if (elements.empty()) return Do(TouchAnywhere());
        const ShownElement* chosen = &_random.Pick(elements);
        for (int draw = 0; draw < 3; ++draw)
            if (const ShownElement& other = _random.Pick(elements); _presses[other.path] < _presses[chosen->path])
                chosen = &other;
        ++_presses[chosen->path];

        const bool isField = chosen->object && chosen->object->GetComponent<TextInput>();
        const std::string pixel =
            Format("{0} {1}", chosen->position.x, application->screen.size.y - chosen->position.y);
        std::string steps = "# " + chosen->path;
        for (int taps = _random.Value() < 0.15f ? 3 : 1; taps > 0; --taps)
            steps += Format("\n drag {0} {0} 0.01", pixel);
        Do(steps);
        if (isField) Type();
        if (_random.Value() < 0.6f) Do("wait 0.4");
    }

    // The text goes nowhere if the field has closed under the finger.
    void Type() {
        static constexpr std::array Texts{"Bob", "{0} <b>%s\\", "Ж三日月 and a good deal more than fits"};
        const std::string text = _random.Pick(Texts);
        _steps.push_back("# types " + text);
        application->input->Feed(TextSample{text});
        Pass(0.05);
    }

    RandomStream _random{static_cast<uint64_t>(GetParam().seed)};
    std::vector<std::string> _steps;
    Map<std::string, int> _presses;  // by path
};

TEST_P(RandomFingersTest, BreakNothingAndADuelCanBePlayed) {
    constexpr double SecondsBetweenDuels = 300;
    for (double played = 0; played < GetParam().minutes * 60;) {
        for (const double end = played + SecondsBetweenDuels; played < end;) {
            played += Move();
            ASSERT_EQ(errors.GetComplaints(), "") << GetLastSteps();
            ASSERT_FALSE(HasFailure()) << GetLastSteps();
        }
        PlayDuel();
        ASSERT_FALSE(HasFailure()) << GetLastSteps();
        log.clear();
    }
}

auto Sessions(int firstSeed, int count, int minutes) {
    std::vector<Session> sessions;
    for (int seed = firstSeed; seed < firstSeed + count; ++seed) sessions.push_back({seed, minutes});
    return testing::ValuesIn(sessions);
}
std::string NameBySeed(const testing::TestParamInfo<Session>& test) { return std::to_string(test.param.seed); }

INSTANTIATE_TEST_SUITE_P(Short, RandomFingersTest, Sessions(1, 1, 10), NameBySeed);
// These 24 hours run with `./test long/random_fingers`.
INSTANTIATE_TEST_SUITE_P(DISABLED_Long, RandomFingersTest, Sessions(101, 24, 60), NameBySeed);

}  // namespace
}  // namespace game

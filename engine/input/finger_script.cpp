/*
 * Plays a script, one step a line, through the same Input that a player's fingers and keys feed.
 * The constructor reads all lines into _steps and reports the mistakes of all of them in one
 * exception. Play then runs the steps in order, each a task that feeds samples, looks up shown
 * elements or calls the application. The steps share _next, the index of the step to run: Repeat
 * remembers it and Until sets it back, which makes a loop. A step that can't be done throws
 * through Fail.
 */
#include "engine/input/finger_script.h"

#include <algorithm>
#include <cstdlib>
#include <iomanip>
#include <sstream>
#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"

namespace engine {

REGISTER(FingerScript)

namespace {

constexpr float TapSeconds = 0.1f;
constexpr float WaitForSeconds = 20;

// From a picture's pixels, y down.
glm::vec2 ToScreen(float x, float y) { return {x, static_cast<float>(Application::Current().screen.size.y) - y}; }

}  // namespace

// Ties a word of the script to its method. Read checks the arguments by `takes`, and the methods
// then index step.numbers unchecked, so the two must agree: Drag uses numbers[0] to numbers[4] and
// needs five #. After a ? the list may be empty, which WaitFor tests.
struct Verb {
    std::string_view name;
    std::string_view takes;  // n: a name, t: the rest of the line, #: a number, ?: a number or nothing
    Task<> (FingerScript::*play)(FingerScript::Step);

    static const std::vector<Verb> all;
};

const std::vector<Verb> Verb::all = {
    {"wait", "#", &FingerScript::Wait},
    {"wait-for", "n?", &FingerScript::WaitFor},
    {"tap", "n", &FingerScript::Tap},
    {"hold", "n#", &FingerScript::Hold},
    {"tap-at", "##", &FingerScript::TapAt},
    {"drag", "#####", &FingerScript::Drag},
    {"aim", "n#", &FingerScript::Aim},
    {"type", "nt", &FingerScript::Type},
    {"function-key", "#", &FingerScript::FunctionKey},
    {"expect", "n", &FingerScript::Expect},
    {"expect-not", "n", &FingerScript::ExpectNot},
    {"expect-text", "nt", &FingerScript::ExpectText},
    {"repeat", "", &FingerScript::Repeat},
    {"until", "n#", &FingerScript::Until},
    {"picture", "t", &FingerScript::Picture},
    {"kill", "", &FingerScript::Kill},
    {"quit", "", &FingerScript::Quit},
};

FingerScript::FingerScript(std::string name, std::string_view text, IShownElements& elements, TakePicture takePicture)
    : _name(std::move(name)), _elements(elements), _takePicture(std::move(takePicture)) {
    std::string mistakes;
    std::istringstream lines{std::string(text)};
    std::string source;
    for (int line = 1; std::getline(lines, source); ++line) {
        const auto begin = source.find_first_not_of(" \t\r");
        // Blank lines and comments are skipped but still counted, so the numbers in messages match
        // the script.
        if (begin == source.npos || source[begin] == '#') continue;
        // Cutting \r as well lets a script with Windows line ends read the same.
        source = source.substr(begin, source.find_last_not_of(" \t\r") + 1 - begin);
        try {
            _steps.push_back(Read(line, source));
        } catch (const std::invalid_argument& mistake) {
            mistakes +=
                Format("{0}{1}:{2}: {3}: {4}", mistakes.empty() ? "" : "\n", _name, line, source, mistake.what());
        }
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
}

FingerScript::Step FingerScript::Read(int line, const std::string& source) const {
    std::istringstream words(source);
    std::string word;
    words >> word;
    const auto verb = std::ranges::find(Verb::all, word, &Verb::name);
    if (verb == Verb::all.end()) throw std::invalid_argument("there is no such step");

    // The step keeps a pointer into Verb::all, which holds because that vector is const and never
    // grows.
    Step step{line, source, &*verb, {}, {}, {}};
    for (const char kind : verb->takes) {
        if (kind == 't') {
            // Takes everything up to the line's end, spaces included, so a t can only be the last
            // argument.
            std::getline(words >> std::ws, step.text);
            if (step.text.empty()) throw std::invalid_argument("its text is missing");
        } else if (kind == 'n') {
            // A name with spaces needs quotes: tap "Play button" reads one name, while tap Play
            // button reads Play and fails below because button is left over.
            if (!(words >> std::quoted(step.name))) throw std::invalid_argument("its name is missing");
        } else if (words >> word) {
            const auto number = ParseNumber(word);
            if (!number) throw std::invalid_argument(word + " is no number");
            step.numbers.push_back(static_cast<float>(*number));
        } else if (kind != '?') {
            throw std::invalid_argument("a number is missing");
        }
    }
    words.clear();
    if (words >> word) throw std::invalid_argument("too much at its end: " + word);
    return step;
}

Task<> FingerScript::Play() {
    for (_next = 0; _next < _steps.size();) {
        co_await EndOfFrame();  // everything is in its place
        // _next moves on before the step runs. So Repeat finds in it the index of the step after
        // itself, and what Until writes to it isn't overwritten.
        const Step& step = _steps[_next++];
        co_await (this->*step.verb->play)(step);
    }
}

Task<> FingerScript::Wait(Step step) { co_await UnscaledSeconds(step.numbers[0]); }

Task<> FingerScript::WaitFor(Step step) {
    const float seconds = step.numbers.empty() ? WaitForSeconds : step.numbers[0];
    const double end = Clock::Current().GetUnscaledTime() + seconds;
    for (;;) {
        const auto element = _elements.FindShown(step.name);
        if (element && element->pressable) co_return;
        // The time is checked after the element, so even a limit of 0 seconds gives it one look.
        if (Clock::Current().GetUnscaledTime() >= end)
            Fail(step, Format("{0} after {1} s", element ? "it can't be pressed" : "it isn't on the screen", seconds));
        co_await EndOfFrame();
    }
}

Task<> FingerScript::Tap(Step step) {
    // The place is found once; an element that moves during the press isn't followed.
    const glm::vec2 place = FindPressable(step);
    co_await Press(place, place, TapSeconds);
}

Task<> FingerScript::Hold(Step step) {
    const glm::vec2 place = FindPressable(step);
    co_await Press(place, place, step.numbers[0]);
}

Task<> FingerScript::TapAt(Step step) {
    const glm::vec2 place = ToScreen(step.numbers[0], step.numbers[1]);
    co_await Press(place, place, TapSeconds);
}

Task<> FingerScript::Drag(Step step) {
    co_await Press(ToScreen(step.numbers[0], step.numbers[1]), ToScreen(step.numbers[2], step.numbers[3]),
                   step.numbers[4]);
}

// Like a player who looks at it: the farther away it is, the faster he moves.
Task<> FingerScript::Aim(Step step) {
    constexpr float Haste = 0.04f;  // of the distance, in a frame
    constexpr float Near = 1;       // pixels
    Input& input = *Application::Current().input;
    const Clock& clock = Clock::Current();
    const glm::vec2 size = Application::Current().screen.size;
    const double end = clock.GetUnscaledTime() + step.numbers[0];
    glm::vec2 finger = size / 2.f;
    input.Feed(FingerSample{.touching = true, .position = finger, .pressure = 1});
    // Ends after ten frames in a row with the object less than a pixel from the middle, or when
    // the time is up, which is no failure. A frame without the object or a main camera neither
    // adds to the count nor resets it.
    for (int steady = 0; steady < 10 && clock.GetUnscaledTime() < end;) {
        co_await EndOfFrame();
        const SceneObject* thing = Scenes::Current().FindObject(step.name);
        const Camera* camera = Camera::GetMain();
        if (!thing || !camera) continue;
        const glm::vec2 way = glm::vec2(camera->WorldToScreen(thing->GetTransform().GetPosition())) - size / 2.f;
        steady = glm::length(way) < Near ? steady + 1 : 0;
        // An object 200 pixels right of the middle moves the finger 8 pixels to the right in this
        // frame. At the screen's edge the finger stops.
        finger = glm::clamp(finger + way * Haste, glm::vec2(0), size);
        input.Feed(FingerSample{.touching = true, .position = finger, .pressure = 1});
    }
    // touching is left out and so false: the finger lifts where it last was.
    input.Feed(FingerSample{.position = finger});
    co_await NextFrame();
}

Task<> FingerScript::Type(Step step) {
    // The tap comes first and is over, release included, before the text is fed.
    co_await Tap(step);
    Application::Current().input->Feed(TextSample{step.text});
    co_await NextFrame();
}

Task<> FingerScript::FunctionKey(Step step) {
    const float number = step.numbers[0];
    // Checked before the cast below, which counts on F1 to F12 having consecutive values: 5 gives
    // F1 + 4, which is F5.
    if (number < 1 || number > 12) Fail(step, "the function keys are 1 to 12");
    const auto key = static_cast<Key>(static_cast<int>(Key::F1) + static_cast<int>(number) - 1);
    // Press and release go into separate frames, so that the game can see the key held.
    for (const bool isDown : {true, false}) {
        Application::Current().input->Feed(KeySample{key, isDown});
        co_await NextFrame();
    }
}

Task<> FingerScript::Expect(Step step) {
    if (!_elements.FindShown(step.name)) Fail(step, "it isn't on the screen");
    co_return;
}

Task<> FingerScript::ExpectNot(Step step) {
    if (const auto element = _elements.FindShown(step.name)) Fail(step, element->path + " is on the screen");
    co_return;
}

Task<> FingerScript::ExpectText(Step step) {
    const auto element = _elements.FindShown(step.name);
    if (!element) Fail(step, "it isn't on the screen");
    if (element->text != step.text) Fail(step, Format("its text is \"{0}\"", element->text));
    co_return;
}

Task<> FingerScript::Repeat(Step) {
    // This is the step after repeat, so going round doesn't run Repeat again and _repeatedSince
    // stays the time of the first round. There is one mark only: a second repeat replaces the
    // first.
    _repeated = _next;
    _repeatedSince = Clock::Current().GetUnscaledTime();
    co_return;
}

Task<> FingerScript::Until(Step step) {
    // The test stands at the loop's end, so the steps between run at least once.
    if (_elements.FindShown(step.name)) co_return;
    // The limit covers all rounds together but is checked only here. With a limit of 12 s and
    // rounds of 5 s, the step fails after 15 s.
    if (Clock::Current().GetUnscaledTime() >= _repeatedSince + step.numbers[0]) Fail(step, "it isn't on the screen");
    _next = _repeated;
}

Task<> FingerScript::Picture(Step step) {
    _takePicture(step.text);
    co_return;
}

// _Exit ends the process at once, without destructors or exit handlers, so nothing that is saved
// on the way out gets saved.
Task<> FingerScript::Kill(Step) { std::_Exit(EXIT_SUCCESS); }

Task<> FingerScript::Quit(Step) {
    Application::Current().Quit();
    co_return;
}

// Until the game has seen the finger leave.
Task<> FingerScript::Press(glm::vec2 from, glm::vec2 to, float seconds) {
    Input& input = *Application::Current().input;
    const Clock& clock = Clock::Current();
    const double start = clock.GetUnscaledTime();
    input.Feed(FingerSample{.touching = true, .position = from, .pressure = 1});
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        // The lower bound on seconds avoids a division by zero, and a press of 0 seconds still
        // lasts a frame. In a drag of 0.5 s from x 100 to 300, part is 0.4 after 0.2 s and the
        // finger is at 180.
        part = std::min(1.f, static_cast<float>(clock.GetUnscaledTime() - start) / std::max(seconds, 0.001f));
        if (from != to) input.Feed(FingerSample{.touching = true, .position = glm::mix(from, to, part), .pressure = 1});
    }
    input.Feed(FingerSample{.position = to});
    co_await NextFrame();
}

glm::vec2 FingerScript::FindPressable(const Step& step) const {
    const auto element = _elements.FindShown(step.name);
    if (!element) Fail(step, "it isn't on the screen");
    if (!element->pressable) Fail(step, "it can't be pressed");
    return element->position;
}

// Always throws, so callers may use the element right after their check. The list of what is shown
// lets a reader of the log see a misspelt name or an element that covers another.
void FingerScript::Fail(const Step& step, const std::string& reason) const {
    std::string text =
        Format("{0}:{1}: {2}: {3}\nOn the screen, from front to back:", _name, step.line, step.source, reason);
    for (const ShownElement& element : _elements.ListShown()) {
        text += "\n  " + element.path;
        if (!element.text.empty()) text += " \"" + element.text + "\"";
        if (!element.pressable) text += " (can't be pressed)";
    }
    throw std::runtime_error(text);
}

}  // namespace engine

/*
 * Reads the text of a script into steps and plays them one after another as a coroutine. Verbs and
 * AfterSetUp objects in other files register what a script can do, and the constructor looks up
 * each line among them, so mistakes show before anything is played. Play goes on from `_next`;
 * when a block of given steps ends, it runs the completions and returns with Then::Restart, and
 * the next call continues behind the block. Steps steer it with Ask and the loop methods, or end
 * it with Fail.
 */
#include "playtest/script/finger_script.h"

#include <algorithm>
#include <iomanip>
#include <sstream>
#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"

namespace playtest {

REGISTER(FingerScript)

namespace {

// Filled before main begins, like the registry of classes.
std::vector<Verb>& GetVerbs() {
    // A local static exists from its first use on. The objects that register verbs are built in no
    // fixed order across files, so a plain global might not be there yet.
    static std::vector<Verb> verbs;
    return verbs;
}

std::vector<void (*)(const FingerScript&)>& GetCompletions() {
    static std::vector<void (*)(const FingerScript&)> completions;
    return completions;
}

bool SetsUp(const Step& step) { return step.verb->name.starts_with("given"); }

// The blank after both texts makes the verb end where a word ends: "walls-offside" doesn't match
// "walls-off", but a line with nothing else than "walls-off" does. If several verbs match, the
// first registered one wins.
const Verb& FindVerb(const std::string& line) {
    const auto verb = std::ranges::find_if(
        GetVerbs(), [&](const Verb& one) { return (line + ' ').starts_with(std::string(one.name) + ' '); });
    if (verb == GetVerbs().end()) throw std::invalid_argument("there is no such step");
    return *verb;
}

// Each character of `takes` reads one argument: `t` the rest of the line, `o` the same but
// possibly empty, `n` a name, quoted if it has blanks, `?` a number that may be left out, and
// others such as `#` a number that must be there. With "n#", the line "expect-broken Wall 3" gives
// the name "Wall" and the number 3.
void ReadArguments(const std::string& line, Step& step) {
    std::istringstream words(line.substr(step.verb->name.size()));
    std::string word;
    for (const char kind : step.verb->takes) {
        if (kind == 't' || kind == 'o') {
            std::getline(words >> std::ws, step.text);
            if (kind == 't' && step.text.empty()) throw std::invalid_argument("its text is missing");
        } else if (kind == 'n') {
            if (!(words >> std::quoted(step.name))) throw std::invalid_argument("its name is missing");
            if (std::ranges::count(step.name, '[') != std::ranges::count(step.name, ']'))
                throw std::invalid_argument("a bracket is missing; a name with blanks stands in quotes");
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
}

// Goes through all lines before it throws, so that one run reports all mistakes. Skipped lines are
// counted too, which keeps the numbers true to the text.
std::vector<Step> ReadSteps(const std::string& name, std::string_view text) {
    std::vector<Step> steps;
    std::string mistakes;
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        const auto begin = line.find_first_not_of(" \t\r");
        if (begin == line.npos || line[begin] == '#') continue;
        // Also drops the carriage return of Windows line ends: in "  walls-off\r" the text runs
        // from 2 to 10, which leaves 9 characters.
        line = line.substr(begin, line.find_last_not_of(" \t\r") + 1 - begin);
        Step step;
        step.place = Format("{0}:{1}: {2}", name, number, line);
        try {
            step.verb = &FindVerb(line);
            ReadArguments(line, step);
            steps.push_back(step);
        } catch (const std::invalid_argument& mistake) {
            mistakes += Format("{0}{1}: {2}", mistakes.empty() ? "" : "\n", step.place, mistake.what());
        }
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    return steps;
}

}  // namespace

Verbs::Verbs(std::initializer_list<Verb> verbs) { GetVerbs().insert(GetVerbs().end(), verbs); }

AfterSetUp::AfterSetUp(void (*complete)(const FingerScript&)) { GetCompletions().push_back(complete); }

FingerScript::FingerScript(const std::string& name, std::string_view text, Host host)
    : _host(std::move(host)), _steps(ReadSteps(name, text)) {}

// Puts the steps behind the given steps at the start, or at the end if there are no others. It
// doesn't adjust `_next`, and Play holds a reference into `_steps` while a step runs, so call it
// before Play.
void FingerScript::InsertAfterSetUp(const std::string& name, std::string_view text) {
    const std::vector<Step> steps = ReadSteps(name, text);
    _steps.insert(std::ranges::find_if_not(_steps, SetsUp), steps.begin(), steps.end());
}

Task<FingerScript::Then> FingerScript::Play() {
    _then = Then::End;
    _isPaused = false;
    bool isSettingUp = false;
    while (_next < _steps.size() && _then == Then::End) {
        // At the end of a frame everything is in its place. The game gets no frame to react to a half-made state.
        if (!isSettingUp && !_isPaused) co_await EndOfFrame();
        const Step& step = _steps[_next++];
        co_await step.verb->play(*this, step);
        isSettingUp = SetsUp(step);
        // With two given steps and then a press, this holds only after the second. Asking for a
        // restart ends the loop with `_next` at the press, where the next call of Play begins.
        if (isSettingUp && (_next == _steps.size() || !SetsUp(_steps[_next]))) {
            for (const auto complete : GetCompletions()) complete(*this);
            Ask(Then::Restart);
        }
    }
    // Adds up the time of all starts: 12 s in the first and 3 s in the second make 15. Until a new
    // clock runs, GetTime would count this start twice.
    _timeOfEarlierStarts = GetTime();
    co_return _then;
}

double FingerScript::GetTime() const { return _timeOfEarlierStarts + Clock::Current().GetUnscaledTime(); }

IShownElements& FingerScript::GetElements() const { return _host.elements ? *_host.elements : Ui::Current(); }

// Play has already moved `_next` past the step that calls this, so the loop begins with the step
// after it.
void FingerScript::BeginLoop() {
    _loopBegin = _next;
    _loopTime = GetTime();
}

// The time is compared only when a round is over, so the last round may end later than `seconds`.
// Since it is the script's time, it also runs on across restarts.
bool FingerScript::TryRepeatLoop(double seconds) {
    if (GetTime() >= _loopTime + seconds) return false;
    _next = _loopBegin;
    return true;
}

// Always throws, and callers count on it: they use a pointer right after a check that fails the
// step when it is null.
void FingerScript::Fail(const Step& step, const std::string& reason) const {
    std::string text = Format("{0}: {1}\nOn the screen, from front to back:", step.place, reason);
    for (const ShownElement& element : GetElements().ListShown()) {
        text += "\n  " + element.path;
        if (!element.text.empty()) text += " \"" + element.text + "\"";
        if (!element.pressable) text += " (can't be pressed)";
    }
    throw std::runtime_error(text);
}

}  // namespace playtest

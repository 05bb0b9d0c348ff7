// The steps in which something happens to the phone or to the run.
#include <cstdlib>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "playtest/script/error_watch.h"
#include "playtest/script/finger_script.h"

namespace playtest {
namespace {

// Reads lines such as "calendar 2 days": the number lands in numbers[0] and the unit in the text.
// It only works on a virtual clock, because the calendar of a real one isn't the script's to move.
Task<> MoveCalendar(FingerScript& script, Step step) {
    Clock& clock = Clock::Current();
    if (!clock.IsVirtual()) script.Fail(step, "only a headless run has a calendar of its own");
    const Map<std::string, int64_t> units{{"second", TimeSpan::TicksPerSecond},
                                          {"minute", TimeSpan::TicksPerMinute},
                                          {"hour", TimeSpan::TicksPerHour},
                                          {"day", TimeSpan::TicksPerDay}};
    // One final s is dropped, so "day" and "days" find the same entry. None of the four units ends
    // in s itself.
    if (step.text.ends_with('s')) step.text.pop_back();
    const int64_t* const ticks = units.Find(step.text);
    if (!ticks) script.Fail(step, "the unit is seconds, minutes, hours or days");
    // The product is taken in seconds, so parts of a unit count too: 1.5 hours give 3600 * 1.5 =
    // 5400 seconds.
    clock.SetUtcNow(clock.GetUtcNow() + TimeSpan::FromSeconds(TimeSpan(*ticks).GetTotalSeconds() * step.numbers[0]));
    co_return;
}

// The text is parsed before the clock is looked at, so a wrong date is reported as such in any
// kind of run.
Task<> SetDate(FingerScript& script, Step step) {
    const auto date = DateTime::Parse(step.text);
    if (!date) script.Fail(step, "this is no date");
    if (!Clock::Current().IsVirtual()) script.Fail(step, "only a headless run has a calendar of its own");
    Clock::Current().SetUtcNow(date->ToUtc());
    co_return;
}

// Focus goes before the pause begins, and Resume raises the two events in the opposite order.
// SetPaused also keeps frames from the game between the steps that follow.
Task<> Pause(FingerScript& script, Step) {
    script.SetPaused(true);
    Application::Current().OnFocus.Raise(false);
    Application::Current().OnPause.Raise(true);
    co_return;
}

Task<> Resume(FingerScript& script, Step) {
    script.SetPaused(false);
    Application::Current().OnPause.Raise(false);
    Application::Current().OnFocus.Raise(true);
    co_return;
}

// Ask only notes the wish. Play returns it once this step is over, and the steps behind it wait
// for the host's next Play.
Task<> Restart(FingerScript& script, Step) {
    script.Ask(FingerScript::Then::Restart);
    co_return;
}

Task<> Crash(FingerScript& script, Step) {
    script.Ask(FingerScript::Then::Crash);
    co_return;
}

// _Exit ends the process at once, without destructors or exit handlers, and with a code that means
// success. Complaints gathered so far would be lost that way, so they fail the step first. No
// later step is played.
Task<> Kill(FingerScript& script, Step step) {
    if (const ErrorWatch* errors = script.GetHost().errors; errors && !errors->GetComplaints().empty())
        script.Fail(step, errors->GetComplaints());
    std::_Exit(EXIT_SUCCESS);
}

Task<> Quit(FingerScript&, Step) {
    Application::Current().Quit();
    co_return;
}

// The setting belongs to the content of the current application. The number is cut to a whole one,
// so 2.9 counts as 2.
Task<> SlowLoads(FingerScript&, Step step) {
    Application::Current().content->framesForEachLoad = static_cast<int>(step.numbers[0]);
    co_return;
}

// A host without an error watch makes this step and AllowError do nothing.
Task<> ExpectError(FingerScript& script, Step step) {
    if (ErrorWatch* errors = script.GetHost().errors) errors->Expect(step.text);
    co_return;
}

Task<> AllowError(FingerScript& script, Step step) {
    if (ErrorWatch* errors = script.GetHost().errors) errors->Allow(step.text);
    co_return;
}

// The second text decides where Step holds the arguments: a function may read numbers[0] unchecked
// only because its verb has a # there.
const Verbs verbs{
    {"calendar", "#t", MoveCalendar},
    {"date", "t", SetDate},
    {"pause", "", Pause},
    {"resume", "", Resume},
    {"restart", "", Restart},
    {"crash", "", Crash},
    {"kill", "", Kill},
    {"quit", "", Quit},
    {"slow-loads", "#", SlowLoads},
    {"expect-error", "t", ExpectError},
    {"allow-error", "t", AllowError},
};

}  // namespace
}  // namespace playtest

#pragma once
// A finger script says what a player does and sees, one step a line. docs/finger_scripts.md lists all steps.
//
//     given wins 4
//     wait-for Home/Play
//     tap Home/Play
//     expect-text Top/Cups 15
//
// The fingers take the same way as real ones, through Input. A feature adds steps of its own in a file of its own below
// playtest/game: a function for each step, and a `Verbs` constant that names them.
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/object.h"
#include "engine/input/shown_elements.h"
#include "engine/tasks/task.h"

namespace playtest {

using namespace engine;

class ErrorWatch;
class FingerScript;
struct Verb;

// One line of a script.
struct Step {
    std::string place;  // the file, the number of the line and the line itself
    const Verb* verb = nullptr;
    std::string name;
    std::string text;
    std::vector<float> numbers;
};

// A kind of step. A verb that begins with "given" sets up the saves: the game restarts after the last such step.
struct Verb {
    std::string_view name;
    // One letter for each argument. n: a name, #: a number, ?: a number or nothing, t: the rest of the line,
    // o: the rest of the line or nothing.
    std::string_view takes;
    Task<> (*play)(FingerScript&, Step);
};

// Makes verbs known to all scripts.
struct Verbs {
    Verbs(std::initializer_list<Verb> verbs);
};

// Adds a function that completes each run of "given" steps, before the game restarts.
struct AfterSetUp {
    explicit AfterSetUp(void (*complete)(const FingerScript&));
};

class FingerScript : public Object {
    REFLECTED(FingerScript, Object)

public:
    // What the script needs of whoever plays it.
    struct Host {
        ErrorWatch* errors = nullptr;
        std::function<void(const std::filesystem::path&)> takePicture = {};
        IShownElements* elements = nullptr;  // none: those of the current application
    };
    // What the host must do when Play returns. After a restart or a crash it calls Play again.
    enum class Then { End, Restart, Crash };

    // Throws all mistakes of the text, a line for each. They call the script `name`.
    FingerScript(const std::string& name, std::string_view text, Host host);
    // Puts further steps behind the "given" steps with which the script begins.
    void InsertAfterSetUp(const std::string& name, std::string_view text);

    // Plays the next steps in the current application. The failure of a step names its line and lists the screen.
    Task<Then> Play();

    // ---- for steps

    const Host& GetHost() const { return _host; }
    IShownElements& GetElements() const;
    std::span<const Step> GetPlayedSteps() const { return std::span(_steps).first(_next); }
    // Ends Play after the current step.
    void Ask(Then then) { _then = then; }
    // A paused game gets no frames between two steps, as on a phone.
    void SetPaused(bool isPaused) { _isPaused = isPaused; }
    void BeginLoop();
    // Goes back to the step behind BeginLoop. Returns false instead once the loop has run for so many seconds.
    bool TryRepeatLoop(double seconds);
    [[noreturn]] void Fail(const Step& step, const std::string& reason) const;

private:
    double GetTime() const;  // Unlike the clock of the game, it goes on across restarts.

    const Host _host;
    std::vector<Step> _steps;
    size_t _next = 0;
    size_t _loopBegin = 0;
    double _loopTime = 0;
    double _timeOfEarlierStarts = 0;
    bool _isPaused = false;
    Then _then = Then::End;
};

}  // namespace playtest

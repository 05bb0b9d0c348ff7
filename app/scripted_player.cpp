/*
 * Joins the script options into one finger script, plays it beside the game and translates how it
 * ended into what the run does next. A release build compiles only a factory that returns null.
 * The run calls Begin at each start of the game, then GetWish between frames and Judge at the end.
 * The task exists only from the first Begin on, so neither of the other two may come earlier.
 */
#include "app/scripted_player.h"

#ifdef NDEBUG

std::unique_ptr<IScriptedPlayer> IScriptedPlayer::Make(const Options&,
                                                       std::function<void(const std::filesystem::path&)>) {
    return nullptr;
}

#else

#include <stdexcept>

#include "engine/application.h"
#include "engine/base/files.h"
#include "playtest/script/crash.h"
#include "playtest/script/error_watch.h"
#include "playtest/script/finger_script.h"

namespace {

using namespace playtest;

// The steps that --language and --screen stand for.
std::string GetStepsOf(const Options& options) {
    // The language comes first, so it is set before the screen opens. Without either option the
    // steps are empty.
    std::string steps;
    if (!options.language.empty()) steps += "given language " + options.language + "\n";
    if (!options.screen.empty())
        steps += "given tutorial Game Tutorial\nwait-for-menu\nopen " + options.screen + "\nwait 1.5\n";
    return steps;
}

class ScriptedPlayer : public IScriptedPlayer {
public:
    // Without --fingers no file is read, and the steps from the command line are all that the
    // script is given.
    ScriptedPlayer(const Options& options, std::function<void(const std::filesystem::path&)> takePicture)
        : _options(options),
          _script(new FingerScript(options.fingers, options.fingers.empty() ? "" : ReadFile(options.fingers),
                                   {.errors = &_errors, .takePicture = std::move(takePicture)})) {
        _script->InsertAfterSetUp("the command line", GetStepsOf(options));
    }

    void Begin() override {
        // Each start makes a new application, so the watch has to be set again.
        _errors.Watch(Application::Current());
        _playing.emplace(_script->Play());
    }

    Wish GetWish() const override {
        if (!_playing->IsDone()) return Wish::GoOn;
        // Has to come before GetResult, which throws for a failed step. The run then quits in
        // order, and Judge reports the failure.
        if (_playing->HasFailed()) return Wish::Quit;
        const FingerScript::Then then = _playing->GetResult();
        if (then == FingerScript::Then::End) return Wish::Nothing;
        return then == FingerScript::Then::Restart ? Wish::Restart : Wish::Crash;
    }

    void Crash(const std::filesystem::path& saves, const std::function<void()>& endGame) override {
        EndWithoutSaving(saves, endGame);
    }

    void Judge() override {
        if (!_playing->IsDone()) {
            const std::string script = _options.fingers.empty() ? "the command line" : _options.fingers.string();
            throw std::runtime_error(script + ": the run ended before its last step" +
                                     (_options.seconds ? "; it needs more --seconds" : ""));
        }
        // Called only for the exception that a failed step left in the task.
        _playing->GetResult();
        if (_options.headless && !_errors.GetComplaints().empty()) throw std::runtime_error(_errors.GetComplaints());
    }

private:
    const Options _options;
    // Declared before the script, which holds its address, and so destroyed after it.
    ErrorWatch _errors;
    const std::unique_ptr<FingerScript, Retirer> _script;
    std::optional<Task<FingerScript::Then>> _playing;
};

}  // namespace

std::unique_ptr<IScriptedPlayer> IScriptedPlayer::Make(const Options& options,
                                                       std::function<void(const std::filesystem::path&)> takePicture) {
    // A headless run without a script gets a player too, because Judge reports the errors it has
    // logged.
    if (!options.HasScript() && !options.headless) return nullptr;
    return std::make_unique<ScriptedPlayer>(options, std::move(takePicture));
}

#endif

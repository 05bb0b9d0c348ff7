#pragma once
// The phone of a career runs the whole game headless, and lets plain code tap and wait: each call returns when its frames
// have passed.
#include <functional>
#include <optional>
#include <string>

#include "engine/application.h"
#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "playtest/script/error_watch.h"

namespace playtest {

using namespace engine;

class Phone {
public:
    // Any call that lets frames pass throws this when `shouldKill` has answered true. The catcher calls KillAndRestart.
    struct Killed {};

    Event<> OnStarted;                 // The game's services run, for the first time or again.
    Event<double> OnFrame;             // A frame is over, and took so many seconds of the processor.
    std::function<bool()> shouldKill;  // It is asked after each frame, and may be empty.

    explicit Phone(ApplicationSettings settings) : _settings(std::move(settings)) {
        AllowError("No more candidates to drop");  // Cases may run short when most cards are at their last level.
    }

    void Start();
    // The game gets no chance to save, and starts again at the same moment of the calendar.
    void KillAndRestart();
    // The player leaves the game in the background, and comes back at this time.
    void PutAwayUntil(DateTime time);

    Application& GetApplication() { return *_application; }
    template <class Service>
    Service& Get() {
        return _application->container->Get<Service>();
    }
    double GetTime() const;           // The seconds that the game has run in all its starts.
    double GetWorkedSeconds() const;  // The seconds that the processor has worked for it since the last start.
    std::string GetLoggedErrors() const { return _errors.GetComplaints(); }
    void AllowError(std::string text) { _errors.Allow(std::move(text)); }

    void Frame();
    void Pass(double seconds);
    // Returns false when the condition hasn't come true in time.
    bool WaitUntil(const std::function<bool()>& condition, double seconds);
    // Plays steps of a finger script. A step that fails throws.
    void Play(const std::string& steps);

    void Tap(glm::vec2 pixel);
    // These wait a moment until the element can be pressed, and return false when it can't.
    bool TryTap(std::string_view name);
    bool TryTap(const SceneObject& object);  // It scrolls to the object when that is in a list.

private:
    void ScrollTo(const SceneObject& object);

    ApplicationSettings _settings;
    ErrorWatch _errors;
    std::optional<Application> _application;
    double _timeOfEarlierStarts = 0;
    double _workBefore = 0;  // seconds, before the last start
};

}  // namespace playtest

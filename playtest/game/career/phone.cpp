/*
 * Turns the frames of the headless game into plain calls that return when their time has passed.
 * Start must come first, since nearly all else reaches into the application that it creates. Frame
 * is the base on which Pass, WaitUntil, Play, Tap and TryTap rest, so each of them reports its
 * frames by OnFrame and may end in Killed. KillAndRestart carries the date, the seed and the time
 * so far over to the next application.
 */
#include "playtest/game/career/phone.h"

#include <ctime>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/device/notifications.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui.h"
#include "game/services/device/notifications_manager.h"
#include "game/startup/game_scope.h"
#include "game/tutorial/tutorial_manager.h"
#include "playtest/game/menu_ways.h"
#include "playtest/script/crash.h"
#include "playtest/script/elements.h"
#include "playtest/script/fingers.h"

namespace playtest {

using namespace game;

namespace {

constexpr double FrameSeconds = 1.0 / 30;
constexpr double GlanceSeconds = 0.25;  // A look at the screen costs more than a frame, so he doesn't look in each.
constexpr double PatienceSeconds = 2;   // for a button to appear
constexpr double AnswerSeconds = 0.5;   // for the screen to answer a tap

// Of this thread, so that other programs don't count.
double GetProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace

void Phone::Start() {
    _workBefore = GetProcessorSeconds();
    _application.emplace(_settings);
    _errors.Watch(*_application);
    _application->container->GetOrRegister<Notifications>().RegisterChannel({NotificationsManager::Channel, {}, {}});
    // The frames of the loading below go straight to the application, not through Frame, so
    // OnFrame and `shouldKill` have no part in them.
    Content::Load<GameScope>("game_scope").Build();
    while (!_application->container->Find<TutorialManager>()) _application->Frame(FrameSeconds);
    OnStarted.Raise();
}

void Phone::KillAndRestart() {
    // Time and date are read while the old application still exists. GetTime already contains the
    // earlier starts, so its sum replaces the field: 100 s before and 40 s in this start give 140.
    _timeOfEarlierStarts = GetTime();
    _settings.startDate = _application->clock->GetUtcNow();
    ++_settings.seed;  // Otherwise each start would draw the same opponents and cards.
    EndWithoutSaving(_settings.data, [this] { _application.reset(); });
    Start();
}

void Phone::PutAwayUntil(DateTime time) {
    _application->OnFocus.Raise(false);
    _application->OnPause.Raise(true);
    _application->clock->SetUtcNow(time);
    _application->OnPause.Raise(false);
    _application->OnFocus.Raise(true);
}

double Phone::GetTime() const { return _timeOfEarlierStarts + _application->clock->GetUnscaledTime(); }

double Phone::GetWorkedSeconds() const { return GetProcessorSeconds() - _workBefore; }

void Phone::Frame() {
    const double start = GetProcessorSeconds();
    _application->Frame(FrameSeconds);
    OnFrame.Raise(GetProcessorSeconds() - start);
    if (shouldKill && shouldKill()) throw Killed();
}

void Phone::Pass(double seconds) {
    // Time passes in whole frames, so a glance of 0.25 s takes 8 frames of 1/30 s.
    for (const double end = GetTime() + seconds; GetTime() < end;) Frame();
}

bool Phone::WaitUntil(const std::function<bool()>& condition, double seconds) {
    // The condition is asked before the time, so one that holds already costs no frame, and one
    // that comes true during the last glance still counts.
    for (const double end = GetTime() + seconds; !condition(); Pass(GlanceSeconds))
        if (GetTime() >= end) return false;
    return true;
}

void Phone::Play(const std::string& steps) {
    const std::unique_ptr<FingerScript, Retirer> script(new FingerScript("career", steps, {}));
    const auto playing = script->Play();
    while (!playing.IsDone()) Frame();
    playing.GetResult();
}

void Phone::Tap(glm::vec2 pixel) {
    for (const Task<> tap = TapPixel(pixel); !tap.IsDone();) Frame();
    Pass(AnswerSeconds);
}

bool Phone::TryTap(std::string_view name) {
    std::optional<glm::vec2> pixel;
    if (!WaitUntil([&] { return (pixel = FindPressable(Ui::Current(), {name})).has_value(); }, PatienceSeconds))
        return false;
    Tap(*pixel);
    return true;
}

bool Phone::TryTap(const SceneObject& object) {
    // The object may vanish while frames pass. After ScrollTo only this Ref is used, and it is
    // tested before each look.
    const Ref<const SceneObject> target(&object);
    std::optional<ShownElement> element;
    const auto isPressable = [&] {
        element = target ? Ui::Current().Describe(*target) : std::nullopt;
        return element && element->pressable;
    };
    if (!isPressable()) ScrollTo(object);
    if (!WaitUntil(isPressable, PatienceSeconds)) return false;
    Tap(element->position);
    return true;
}

void Phone::ScrollTo(const SceneObject& object) {
    const auto* list = object.GetComponentInParents<ScrollView>();
    const auto shown = list ? Ui::Current().Describe(list->GetObject()) : std::nullopt;
    if (!shown || !shown->pressable) return;
    // Objects in a list often share one path, so the step also needs the place among them, counted
    // from 1.
    const auto equals = FindActive(object.GetPath());
    const auto number = std::ranges::find(equals, &object) - equals.begin() + 1;
    // Killed is no std::runtime_error, so it passes through this catch and reaches whoever
    // restarts the game.
    try {
        Play(Format("scroll-to \"{0}[{1}]\"", object.GetPath(), number));
    } catch (const std::runtime_error&) {
        // The list has changed or closed under his finger. The caller finds that the object can't be pressed.
    }
}

}  // namespace playtest

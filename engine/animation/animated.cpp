/*
 * Advances the enabled animation components and hands on the events they pass. OnEnable and
 * OnDisable maintain a list shared through the application, which Animations::Update walks twice,
 * with Advance and then with TellEvents. Between the two, events gathered by Pass wait in
 * `_passed`.
 */
#include "engine/animation/animated.h"

#include <cmath>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Animated)
void Animated::Describe(Fields<Animated>& fields) {
    fields("unscaled", &Animated::isUnscaled);
    FIELDS(speed);
}

void Animated::OnEnable() { Application::Current().animations->_running.emplace_back(this); }
void Animated::OnDisable() {
    // Update may be passing through the list, so the entry stays and is emptied.
    for (Ref<Animated>& running : Application::Current().animations->_running)
        if (running == this) running = nullptr;
}

void Animated::Pass(const Animation& animation, double from, double to) {
    if (animation.events.empty() || animation.length <= 0) return;
    const double length = animation.length;
    // Starts a turn early to catch an event at or just past the end of the previous loop; the time
    // test drops those already raised. With length 2 and an event at 0.5, going from 1.9 to 2.6
    // checks turns 0 and 1 and raises the one at 2.5.
    const auto first = static_cast<int64_t>(std::max(from, 0.0) / length) - 1;
    const auto last = animation.loops ? static_cast<int64_t>(to / length) : 0;
    for (int64_t turn = std::max<int64_t>(first, 0); turn <= last; ++turn)
        for (const AnimationEvent& event : animation.events)
            if (const double time = turn * length + event.time; time > from && time <= to) _passed.push_back(event);
}

void Animated::TellEvents() {
    // Taking the list first lets a receiver cause new events without disturbing this loop.
    const std::vector<AnimationEvent> passed = std::exchange(_passed, {});
    // Size and enabled state are read again at each step, since a receiver may change the
    // components or disable this one, which then stops the delivery.
    for (const AnimationEvent& event : passed)
        for (size_t i = 0; i < GetObject().GetComponents().size() && IsActiveAndEnabled(); ++i)
            if (auto* receiver = Cast<IAnimationEventReceiver>(GetObject().GetComponents()[i].get()))
                receiver->ReceiveEvent(event);
}

void Animations::Update() {
    std::erase_if(_running, [](const Ref<Animated>& animated) { return !animated; });
    // Components enabled during the update are appended beyond this count and wait for the next
    // frame. Indexes stay valid when that makes the vector grow.
    const size_t count = _running.size();
    const auto forEach = [&](const auto& call) {
        for (size_t i = 0; i < count; ++i) {
            const Ref<Animated> animated = _running[i];
            if (!animated) continue;
            // An exception is logged and the other components still get their turn. The call may
            // have destroyed the component, hence the second check of the reference.
            try {
                call(*animated);
            } catch (...) {
                Log::Exception(animated ? animated->GetObject().GetPath() : "");
            }
        }
    };
    forEach([&](Animated& animated) {
        animated.Advance((animated.isUnscaled ? _clock.GetUnscaledDelta() : _clock.GetDelta()) * animated.speed);
    });
    forEach([](Animated& animated) { animated.TellEvents(); });
}

}  // namespace engine

#pragma once
// A change of a value over time, from whatever the value is when the change begins:
//
//     FadeTo(hint, 0, 0.3f);
//     _pulse = ScaleTo(icon, 1.1f, 0.5f).With(Ease::InOutSine).BackAndForth().Unscaled();
//     co_await MoveTo(card, slot, 0.25f).After(0.1f);
//
// Such named helpers live beside what they change. Any other value can be changed as well:
//
//     Tween::To(*this, &Road::_progress, 1, 0.3f);
//     Tween::To(lamp, &Transform::GetLocalPosition, &Transform::SetLocalPosition, vec3(0, 2, 0), 1);
//     Tween::Between(*this, 0, coins, 0.7f, [this](int count) { Show(count); });
//
// A tween begins by itself and advances from the next frame on; it ends silently with the object that it changes. It
// needs no handle. With one it can be stopped, and played again after its end.
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/tween/motion.h"

namespace engine {

class Clock;

class Tween {
public:
    static constexpr int Forever = 0;

    Tween() = default;  // none: every call is ignored

    // ---- what changes

    // A value that two members of the object read and write.
    template <std::derived_from<Object> T, class Get, class Set>
    static Tween To(T& object, Get get, Set set, std::type_identity_t<std::decay_t<std::invoke_result_t<Get, T&>>> end,
                    float seconds) {
        return Along(
            object, get, set, [end](const auto& start, float t) { return Interpolate(start, end, t); }, seconds);
    }
    // A member variable.
    template <std::derived_from<Object> T, class V, class C>
    static Tween To(T& object, V C::* member, std::type_identity_t<V> end, float seconds) {
        return To(object, member, [member](T& owner, const V& value) { owner.*member = value; }, end, seconds);
    }
    // Shows each value on the way to a function.
    template <class V, std::invocable<V> Show>
    static Tween Between(Object& owner, V start, std::type_identity_t<V> end, float seconds, Show show) {
        return To(
            owner, [start](Object&) { return start; }, [show](Object&, const V& value) { show(value); }, end, seconds);
    }
    // Any way from the present value: way(start, t), with t from 0 to 1 and sometimes beyond.
    template <std::derived_from<Object> T, class Get, class Set, class Way>
    static Tween Along(T& object, Get get, Set set, Way way, float seconds) {
        return Tween(std::make_shared<detail::ValueMotion<T, Get, Set, Way>>(object, get, set, way, seconds));
    }

    // ---- options, which are set when the tween is created

    // The default is OutQuad.
    const Tween& With(Ease ease, float overshoot = UsualOvershoot) const;
    // The function maps the elapsed time to the progress of the change, both from 0 to 1.
    const Tween& With(Curve ease) const;
    const Tween& After(float seconds) const;
    const Tween& Loop(int times = Forever) const;          // each time anew from the start
    const Tween& BackAndForth(int times = Forever) const;  // Each direction counts as one time.
    const Tween& Unscaled() const;                         // goes on while the game's time is stopped
    // Ends silently with this object too.
    const Tween& BoundTo(Object& object) const;
    // After each change.
    const Tween& OnStep(std::function<void()> step) const;
    // At the end, also by Complete; not after a Kill.
    const Tween& OnComplete(std::function<void()> complete) const;

    // ---- afterwards

    bool IsActive() const;  // True while it plays or is paused.

    void Pause() const;
    void Play() const;           // towards the end, from where it is
    void PlayBackwards() const;  // towards the start
    void Restart() const;        // from the start, after the delay again
    void Rewind() const;         // to the start, paused

    // Stops where it is, for good. OnComplete is not called, waiters go on.
    void Kill() const;
    // Jumps to the end; an endless one to the end of its present turn.
    void Complete() const;

    // An awaiting coroutine resumes when the tween has ended or was killed.
    Completion<>::Awaiter Wait(CancelToken token = {}) const;
    Completion<>::Awaiter operator co_await() const { return Wait(); }

    // Kills all tweens that change this object, including those inside sequences.
    static void KillAll(const Object& object);

protected:
    explicit Tween(std::shared_ptr<detail::Motion> motion);

    std::shared_ptr<detail::Motion> _motion;

private:
    friend class TweenSequence;
    void Start() const;
};

// Tweens that follow each other, and play and stop as one:
//
//     _sequence = TweenSequence(*this)
//         .Append(ScaleTo(card, 1.2f, 0.3f).With(Ease::OutBack))
//         .Join(FadeTo(glow, 1, 0.3f))
//         .Wait(0.5f)
//         .Call([this] { Leave(); })
//         .Unscaled();
class TweenSequence : public Tween {
public:
    // Ends silently with its owner.
    explicit TweenSequence(Object& owner);

    TweenSequence& Append(const Tween& tween);  // when everything before has ended
    TweenSequence& Join(const Tween& tween);    // together with the one before
    TweenSequence& Wait(float seconds);
    TweenSequence& Call(std::function<void()> function);  // on the way forward only

private:
    void Add(const Tween& tween, double start);
};

// The tweens of a run.
class Tweens {
public:
    explicit Tweens(const Clock& clock) : _clock(clock) {}

    void Update();  // once a frame

private:
    friend class Tween;

    const Clock& _clock;
    std::vector<std::shared_ptr<detail::Motion>> _motions;  // in the order in which they were set going
};

}  // namespace engine

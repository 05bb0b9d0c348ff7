#pragma once
// What tweens are made of. Game code uses tween.h.
#include <cmath>
#include <concepts>
#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <memory>
#include <optional>
#include <utility>

#include "engine/base/object.h"
#include "engine/space/curve.h"
#include "engine/tasks/completion.h"
#include "engine/tween/ease.h"

namespace engine {

// The value at t between two others, or beyond them. A type of its own may have its own way.
template <class V>
V Interpolate(const V& from, const V& to, float t) {
    if (t == 1) return to;
    if constexpr (std::integral<V>)
        return static_cast<V>(std::nearbyint(double(from) + (double(to) - double(from)) * t));
    else
        return from + (to - from) * t;
}
inline glm::quat Interpolate(const glm::quat& from, const glm::quat& to, float t) { return glm::slerp(from, to, t); }

namespace detail {

// A change on its way: how it plays, and where it is in time.
class Motion {
public:
    enum class State : uint8_t { Playing, Paused, AtEnd, Killed };

    Motion(Object& target, float seconds, Ease ease) : ease(ease), duration(seconds), target(&target) {}
    Motion(const Motion&) = delete;
    virtual ~Motion() = default;

    State GetState() const { return _state; }
    bool IsActive() const { return _state <= State::Paused; }
    bool HasBegun() const { return _hasBegun; }
    // Returns the seconds of all turns without the delay. They are infinite for an endless motion.
    double GetTotal() const;

    void SetDelay(float seconds);
    void Advance(float seconds);  // a frame later
    // Puts it somewhere between 0 and the total: how a sequence moves its parts.
    void Seek(double time);
    bool Play(bool backwards);  // whether it can
    void Pause();
    void Rewind(bool withDelay);  // and pause there
    void Complete();
    void Kill();
    // Stops what changes this object.
    virtual void KillOf(const Object& object);

    // ---- how it plays

    Ease ease;
    bool turnsBack = false;
    bool isUnscaled = false;
    bool isListed = false;  // moved by the frame
    bool isPart = false;    // moved by a sequence
    float overshoot = UsualOvershoot;
    float duration;  // of one turn
    int turns = 1;   // 0: endless
    float delay = 0;
    int64_t since = 0;  // the frame in which it was set going
    Ref<Object> target;

    // What few tweens have.
    struct Extras {
        Ref<Object> bound;
        bool isBound = false;
        Curve ease;
        std::function<void()> step, complete;
        std::optional<Completion<>> ended;  // for those who wait
    };
    Extras& GetExtras();

protected:
    virtual void Begin() {}
    // Turns count from 0; t is eased, 0 at the start of the change and 1 at its end.
    virtual void Show(int64_t turn, double t) = 0;

private:
    bool IsOrphan() const { return !target || (_extras && _extras->isBound && !_extras->bound); }
    void GoTo(double time);
    void End(State state);

    State _state = State::Playing;
    bool _hasBegun = false;
    bool _isBackwards = false;
    double _time = 0;  // since the end of the delay, negative within it
    std::unique_ptr<Extras> _extras;
};

// A value of an object that takes its way from the present value.
template <class T, class Get, class Set, class Way>
class ValueMotion final : public Motion {
public:
    using Value = std::decay_t<std::invoke_result_t<Get, T&>>;

    ValueMotion(T& object, Get get, Set set, Way way, float seconds)
        : Motion(object, seconds, Ease::OutQuad), _object(&object), _get(get), _set(set), _way(way) {}

private:
    void Begin() override { _start = std::invoke(_get, *_object); }
    void Show(int64_t, double t) override { std::invoke(_set, *_object, _way(_start, float(t))); }

    T* const _object;
    const Get _get;
    const Set _set;
    const Way _way;
    Value _start{};
};

}  // namespace detail
}  // namespace engine

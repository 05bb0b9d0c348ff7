/*
 * Holds the handles, the sequences and the frame update of tweens. A Tween shares its Motion with
 * the list in Tweens, where Start puts it, and Update advances the listed motions once a frame. A
 * sequence is itself a motion in that list; its parts leave the list and are moved by the sequence
 * through Seek. Ended motions drop out of the list too, and playing them again lists them anew.
 */
#include "engine/tween/tween.h"

#include <algorithm>
#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/event.h"

namespace engine {

using State = detail::Motion::State;

// ---- one tween

Tween::Tween(std::shared_ptr<detail::Motion> motion) : _motion(std::move(motion)) { Start(); }

void Tween::Start() const {
    Tweens& tweens = *Application::Current().tweens;
    // Update skips a motion in the frame that set it going, so the time before its start isn't
    // counted.
    _motion->since = tweens._clock.GetFrame();
    if (_motion->isListed) return;
    _motion->isListed = true;
    tweens._motions.push_back(_motion);
}

const Tween& Tween::With(Ease ease, float overshoot) const {
    _motion->ease = ease;
    _motion->overshoot = overshoot;
    return *this;
}
const Tween& Tween::With(Curve ease) const {
    _motion->GetExtras().ease = std::move(ease);
    return *this;
}
const Tween& Tween::After(float seconds) const {
    _motion->SetDelay(seconds);
    return *this;
}
const Tween& Tween::Loop(int times) const {
    // Anything below 1 becomes 0, which means endless.
    _motion->turns = std::max(times, 0);
    return *this;
}
const Tween& Tween::BackAndForth(int times) const {
    _motion->turnsBack = true;
    return Loop(times);
}
const Tween& Tween::Unscaled() const {
    _motion->isUnscaled = true;
    return *this;
}
const Tween& Tween::BoundTo(Object& object) const {
    _motion->GetExtras().bound = &object;
    // Tells a motion that was never bound from one whose object is gone; in both cases `bound` is
    // empty.
    _motion->GetExtras().isBound = true;
    return *this;
}
const Tween& Tween::OnStep(std::function<void()> step) const {
    _motion->GetExtras().step = std::move(step);
    return *this;
}
const Tween& Tween::OnComplete(std::function<void()> complete) const {
    _motion->GetExtras().complete = std::move(complete);
    return *this;
}

bool Tween::IsActive() const { return _motion && _motion->IsActive(); }

// Whoever is called meanwhile may drop this very handle: the calls below hold on to the motion.

void Tween::Pause() const {
    if (_motion) _motion->Pause();
}
void Tween::Play() const {
    if (const Tween tween = *this; _motion && _motion->Play(false)) tween.Start();
}
void Tween::PlayBackwards() const {
    if (const Tween tween = *this; _motion && _motion->Play(true)) tween.Start();
}
void Tween::Restart() const {
    const Tween tween = *this;
    if (!_motion) return;
    // Leaves it paused before its delay, so Play must follow.
    tween._motion->Rewind(true);
    tween.Play();
}
void Tween::Rewind() const {
    if (const auto motion = _motion) motion->Rewind(false);
}
void Tween::Kill() const {
    if (_motion) _motion->Kill();
}
void Tween::Complete() const {
    if (const auto motion = _motion) motion->Complete();
}

Completion<>::Awaiter Tween::Wait(CancelToken token) const {
    // Nothing will signal the end any more, so the caller gets a completion that is already set.
    if (!IsActive()) {
        const Completion<> done;
        done.Set();
        return done.Wait(std::move(token));
    }
    auto& ended = _motion->GetExtras().ended;
    // All who wait share one completion, made for the first of them.
    if (!ended) ended.emplace();
    return ended->Wait(std::move(token));
}

void Tween::KillAll(const Object& object) {
    // Whoever waits for one of them goes on at once, and may start others.
    const auto motions = Application::Current().tweens->_motions;
    // Parts of a sequence are not in the list; the sequence passes the call on to them.
    for (const auto& motion : motions) motion->KillOf(object);
}

// ---- sequences

namespace {

// Moves a position, _time, over parts sorted by start. Show translates turns and eased time into
// moves of that position, and each move seeks the tweens it touches and runs the functions it
// passes.
class SequenceMotion final : public detail::Motion {
public:
    explicit SequenceMotion(Object& owner) : Motion(owner, 0, Ease::Linear) {}

    // What plays at a certain time of the sequence: a tween or a function.
    struct Part {
        // In the sequence's time. The start lies behind the tween's own delay; for a function both
        // are the same.
        double start, end;
        std::shared_ptr<Motion> motion;
        std::function<void()> function;
        bool isDone = false;  // of a function
    };

    double GetLength() const { return _length; }
    double GetLastStart() const { return _lastStart; }

    // The part may have a delay after the time at which it is added.
    void Add(double time, Part part) {
        // Without the delay, so that a tween joined to a delayed one doesn't wait for that delay
        // as well.
        _lastStart = time;
        // A part that ends before the present end gives a negative number, which Lengthen ignores.
        Lengthen(part.end - _length);
        // Parts with the same start stay in the order in which they were added.
        const auto later = std::upper_bound(_parts.begin(), _parts.end(), part.start,
                                            [](double start, const Part& other) { return start < other.start; });
        _parts.insert(later, std::move(part));
    }
    void Lengthen(double seconds) {
        _length += std::max(seconds, 0.0);
        // Motion computes turns and total from `duration`, so it must change along with the
        // length.
        duration = static_cast<float>(_length);
    }

    // It ends with the last of its parts.
    void KillOf(const Object& object) override {
        Motion::KillOf(object);
        bool isLeft = false;
        for (const Part& part : _parts) {
            if (part.motion) part.motion->KillOf(object);
            // Functions count as left, so a sequence that holds one goes on without its tweens.
            isLeft |= !part.motion || part.motion->GetState() != State::Killed;
        }
        if (!isLeft) Kill();
    }

private:
    void Show(int64_t turn, double t) override {
        // Each Show takes a new number. If a callback moves the sequence, the outer loops see
        // another number and stop.
        const uint32_t move = ++_move;
        // Turns that a long frame skipped are played through one by one, so their functions still
        // run.
        while (turn != _turn && IsOn(move)) {
            const int step = turn > _turn ? 1 : -1;
            if (turnsBack) {
                // Goes to the end of the turn being left: from turn 0 forwards that is the full
                // length, from turn 1 it is 0, and from turn 1 backwards the length again.
                MoveTo((_turn + (step > 0)) % 2 ? _length : 0);
            } else {
                MoveTo(step > 0 ? _length : 0);
                // Jumping to the other end resets the parts, so that they can play in the next
                // turn.
                MoveTo(step > 0 ? 0 : _length);
            }
            _turn += step;
        }
        if (IsOn(move)) MoveTo(t * _length);
    }

    // False once a part has stopped or moved the sequence.
    bool IsOn(uint32_t move) const { return move == _move && GetState() != State::Killed; }

    void MoveTo(double time) {
        const uint32_t move = _move;
        // Standing still counts as forwards; otherwise a function at time 0 would not run on the
        // first move to 0.
        const bool isForward = time >= _time;
        _time = time;
        if (isForward) {
            for (size_t i = 0; i < _parts.size() && IsOn(move); ++i)
                if (Part& part = _parts[i]; time >= part.start) Forward(part, time);
        } else {
            // Goes from the last part to the first, so when several change the same value, the
            // earliest has the last word. At 0 parts without length are reset too, which no time
            // before their end would reach.
            for (size_t i = _parts.size(); i-- > 0 && IsOn(move);)
                if (Part& part = _parts[i]; time < part.end || time == 0) Back(part, time);
        }
    }
    static void Forward(Part& part, double time) {
        if (part.motion) {
            // A finished part is left alone, or it would overwrite what later parts do to the same
            // value. One that is passed gets its exact total, free of rounding.
            if (part.motion->GetState() != State::AtEnd)
                part.motion->Seek(time < part.end ? time - part.start : part.motion->GetTotal());
        } else if (!part.isDone) {
            // Set before the call, so a function that moves the sequence doesn't run itself again.
            part.isDone = true;
            // The copy stays alive if the function adds a part and the vector moves its elements.
            const auto function = part.function;
            function();
        }
    }
    static void Back(Part& part, double time) {
        part.isDone = false;
        // A tween that hasn't begun must stay so: seeking would make it read its start value too
        // early.
        if (part.motion && part.motion->HasBegun()) part.motion->Seek(time - part.start);
    }

    std::vector<Part> _parts;  // by start
    double _length = 0;
    double _lastStart = 0;
    int64_t _turn = 0;
    double _time = 0;
    uint32_t _move = 0;
};

SequenceMotion& ToSequence(const std::shared_ptr<detail::Motion>& motion) {
    // Holds because the constructor of TweenSequence makes no other kind of motion.
    return static_cast<SequenceMotion&>(*motion);
}

}  // namespace

TweenSequence::TweenSequence(Object& owner) : Tween(std::make_shared<SequenceMotion>(owner)) {}

void TweenSequence::Add(const Tween& tween, double time) {
    detail::Motion& motion = *tween._motion;
    if (motion.turns == Forever) throw std::logic_error("a sequence can't wait for the end of an endless tween");
    // Update drops it from the list from now on, and Play refuses it.
    motion.isPart = true;
    // Delay and total are read here, so a tween must be fully set up before it is added.
    const double start = time + motion.delay;
    ToSequence(_motion).Add(time, {start, start + motion.GetTotal(), tween._motion, nullptr});
}

TweenSequence& TweenSequence::Append(const Tween& tween) {
    // Starts at the end of everything so far, not of the last part: after a tween of 2 seconds and
    // a joined one of 5, the next starts at 5.
    Add(tween, ToSequence(_motion).GetLength());
    return *this;
}
TweenSequence& TweenSequence::Join(const Tween& tween) {
    Add(tween, ToSequence(_motion).GetLastStart());
    return *this;
}
TweenSequence& TweenSequence::Wait(float seconds) {
    ToSequence(_motion).Lengthen(seconds);
    return *this;
}
TweenSequence& TweenSequence::Call(std::function<void()> function) {
    const double now = ToSequence(_motion).GetLength();
    // Takes no time, so whatever is appended next starts at the same moment.
    ToSequence(_motion).Add(now, {now, now, nullptr, std::move(function)});
    return *this;
}

// ---- all of them

void Tweens::Update() {
    const int64_t frame = _clock.GetFrame();
    bool hasEnded = false;
    // Callbacks may append to the list, so it is walked by index, and only up to the old count:
    // new tweens wait for the next frame.
    for (size_t i = 0, count = _motions.size(); i < count; ++i) {
        detail::Motion& motion = *_motions[i];
        if (motion.isPart || !motion.IsActive()) {
            hasEnded = true;
        } else if (motion.GetState() == State::Paused) {
            // Only the list still holds it.
            if (_motions[i].use_count() == 1) motion.Kill();  // nobody can play it again
        } else if (motion.since != frame) {
            try {
                motion.Advance(motion.isUnscaled ? _clock.GetUnscaledDelta() : _clock.GetDelta());
            } catch (...) {
                // A failure ends this motion alone; the others still get their frame.
                motion.Kill();
                detail::LogFailure();
            }
        }
    }
    if (!hasEnded) return;
    std::erase_if(_motions, [](const auto& motion) {
        // Cleared for those that go, so that Start can list them again.
        motion->isListed = !motion->isPart && motion->IsActive();
        return !motion->isListed;
    });
}

}  // namespace engine

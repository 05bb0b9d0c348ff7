/*
 * Turns queued samples of fingers, wheel, keys and text into state for one frame and into events.
 * Feed only queues. Deliver first clears what belonged to the last frame, then hands the samples
 * in order to the Take for their type, which updates the state before it raises the event, so a
 * handler already sees the change. When a sample would hide a change made in the same frame,
 * delivery stops there and the rest stays queued.
 */
#include "engine/input/input.h"

#include <algorithm>

namespace engine {

void Input::Feed(InputSample sample) {
    const auto* finger = std::get_if<FingerSample>(&sample);
    if (finger && (finger->finger < 0 || finger->finger >= FingerSample::Most)) return;
    _waiting.push_back(std::move(sample));
}

Finger* Input::Find(int index) {
    const auto place = std::ranges::find(_fingers, index, &Finger::index);
    return place == _fingers.end() ? nullptr : &*place;
}

// Also holds back a finger that touches again in the frame in which it lifted, since its entry is
// still Ended. Press, release and press of one finger, fed at once, thus take three frames.
bool Input::MustWait(const InputSample& sample) {
    if (const auto* touch = std::get_if<FingerSample>(&sample)) {
        const Finger* finger = Find(touch->finger);
        return finger && finger->phase == (touch->touching ? Finger::Phase::Ended : Finger::Phase::Began);
    }
    const auto* key = std::get_if<KeySample>(&sample);
    return key && !key->down && WentDown(key->key);
}

void Input::Deliver() {
    std::erase_if(_fingers, [](const Finger& finger) { return finger.phase == Finger::Phase::Ended; });
    for (Finger& finger : _fingers) {
        finger.phase = Finger::Phase::Still;
        finger.delta = {0, 0};
    }
    _wentDown.reset();

    // What a handler feeds is for the next frame.
    for (size_t left = _waiting.size(); left > 0 && !MustWait(_waiting.front()); --left) {
        InputSample sample = std::move(_waiting.front());
        _waiting.pop_front();
        std::visit([this](auto& one) { Take(one); }, sample);
    }
}

void Input::Take(FingerSample& sample) {
    Finger* finger = Find(sample.finger);
    // A finger that lifts elsewhere has moved there first. Only so a quick flick is told from a tap.
    if (!sample.touching && finger && finger->phase != Finger::Phase::Ended && finger->position != sample.position) {
        FingerSample move = sample;
        move.touching = true;
        Take(move);
    }

    std::optional<glm::vec2>& last = _last[sample.finger];
    sample.delta = last ? sample.position - *last : glm::vec2{0, 0};
    last = sample.position;
    // The next touch of a finger starts with a delta of zero. The mouse keeps its place, so it has
    // deltas while it hovers.
    if (!sample.touching && !sample.mouse) last.reset();
    _pointer = sample.position;

    if (!finger && sample.touching)
        finger = &_fingers.emplace_back(Finger{
            .index = sample.finger, .phase = Finger::Phase::Began, .start = sample.position, .mouse = sample.mouse});
    if (finger) {
        finger->position = sample.position;
        finger->pressure = sample.pressure;
        // A finger that began in this frame stays Began with a delta of zero, even if it moves on
        // at once; the sample still carries the delta.
        if (finger->phase != Finger::Phase::Began) finger->delta += sample.delta;
        if (!sample.touching)
            finger->phase = Finger::Phase::Ended;
        else if (finger->phase == Finger::Phase::Still && finger->delta != glm::vec2{0, 0})
            finger->phase = Finger::Phase::Moved;
    }
    OnFinger.Raise(sample);
}

void Input::Take(const WheelSample& sample) { OnWheel.Raise(sample); }

void Input::Take(const KeySample& sample) {
    if (IsDown(sample.key) == sample.down) return;
    _down[Slot(sample.key)] = sample.down;
    if (sample.down) _wentDown.set(Slot(sample.key));
    OnKey.Raise(sample);
}

void Input::Take(const TextSample& sample) { OnText.Raise(sample); }

}  // namespace engine

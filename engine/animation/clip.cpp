/*
 * Stores an animation as tracks of keys and samples it through curves. AfterRead checks the keys
 * and makes one curve for each number in them; Sample depends on these curves, so it has to run
 * after any change of the keys or of `loops`. Values come out in the order of the tracks, the same
 * as in GetTargets.
 */
#include "engine/animation/clip.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "engine/space/rotation.h"

namespace engine {

REGISTER(Animation)
void Animation::Describe(Fields<Animation>& fields) { FIELDS(name, length, loops, events); }
// With a length of 2, a time of 5.5 becomes 1.5 when looping and 2 otherwise. The remainder is
// taken in double, so long playing doesn't make it coarse.
float Animation::GetPlace(double time) const {
    if (loops && length > 0) return static_cast<float>(std::fmod(time, length));
    return std::min(static_cast<float>(time), length);
}
void AnimationEvent::Describe(Fields<AnimationEvent>& fields) { FIELDS(time, text); }

REGISTER(Clip)
void Clip::Describe(Fields<Clip>& fields) { fields("tracks", &Clip::_tracks); }
void Clip::Track::Describe(Fields<Track>& fields) {
    FIELDS(target, keys);
    fields("straight", &Track::isStraight);
}

Clip::Clip(float length, std::vector<Track> tracks) : _tracks(std::move(tracks)) {
    this->length = length;
    AfterRead();
}

namespace {

// Gives the keys slopes that never overshoot a value: the harmonic mean of those on both sides. A round curve has the
// same slope at its start and its end.
void Smooth(std::vector<CurveKey>& keys, bool isRound) {
    const size_t count = keys.size();
    const auto slope = [&](size_t from, size_t to) {
        // Two keys may share a time, and the lower bound keeps the division from being one by
        // zero.
        return (keys[to].value - keys[from].value) / std::max(keys[to].time - keys[from].time, 1e-5f);
    };
    const auto through = [](float before, float after) {
        // Slopes of 1 and 3 give 1.5. Where the direction turns or one side is level the result is
        // 0, so a peak stays at its key.
        return before * after <= 0 ? 0 : 2 * before * after / (before + after);
    };
    for (size_t i = 1; i + 1 < count; ++i)
        keys[i].inTangent = keys[i].outTangent = through(slope(i - 1, i), slope(i, i + 1));
    if (isRound && count > 2)
        keys[0].outTangent = keys[count - 1].inTangent = through(slope(count - 2, count - 1), slope(0, 1));
}

}  // namespace

std::vector<Curve> MakeCurves(const AnimationKeys& keys, bool isRound, bool isStraight) {
    if (keys.empty()) throw std::runtime_error("there are no keys");
    std::vector<Curve> curves;
    // Number 0 of a key is its time, so a key of four numbers yields three curves.
    for (size_t number = 1; number < keys[0].size(); ++number) {
        std::vector<CurveKey> points;
        for (const auto& key : keys) {
            if (key.size() != keys[0].size() || (!points.empty() && key[0] < points.back().time))
                throw std::runtime_error("a key has another size or is out of order");
            points.push_back({key[0], key[number]});
        }
        if (isStraight)
            for (size_t i = 1; i < points.size(); ++i)
                points[i - 1].outTangent = points[i].inTangent =
                    (points[i].value - points[i - 1].value) / std::max(points[i].time - points[i - 1].time, 1e-5f);
        else
            Smooth(points, isRound && points.front().value == points.back().value);
        curves.push_back({std::move(points)});
    }
    return curves;
}

void Clip::AfterRead() {
    _targets.clear();
    for (Track& track : _tracks) {
        _targets.push_back(track.target);
        track._isFlag = track.target.ends_with(".active");
        track._isRotation = track.target.ends_with(".rotation");
        try {
            track._curves = MakeCurves(track.keys, loops, track.isStraight);
        } catch (const std::exception& error) {
            throw std::runtime_error("\"" + track.target + "\": " + error.what());
        }
        // A sample has room for four numbers, and a rotation needs exactly its three Euler angles.
        if (track._curves.size() > 4 || (track._isRotation && track._curves.size() != 3))
            throw std::runtime_error("\"" + track.target + "\" has keys of a wrong size");
    }
}

void Clip::Sample(float time, const AnimatorParameters&, std::span<vec4> values) const {
    for (size_t i = 0; i < _tracks.size(); ++i) {
        const Track& track = _tracks[i];
        vec4& value = values[i];
        if (track._isFlag) {  // A flag has the value of the last key before this time.
            // Times before the first key get the value of that key.
            value.x = track.keys[0][1];
            for (const auto& key : track.keys)
                if (key[0] <= time) value.x = key[1];
            continue;
        }
        for (size_t number = 0; number < track._curves.size(); ++number)
            value[int(number)] = track._curves[number].At(time);
        if (track._isRotation) {
            // The angles are interpolated first and converted afterwards, as the animator mixes
            // rotations as quaternions.
            const quat rotation = Euler(vec3(value));
            value = {rotation.x, rotation.y, rotation.z, rotation.w};
        } else if (track._curves.size() == 1) {
            // A single number fills all components, so one curve can scale an object evenly on its
            // three axes.
            value = vec4(value.x);
        }
    }
}

}  // namespace engine

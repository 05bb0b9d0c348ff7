#pragma once
#include "engine/animation/animation.h"
#include "engine/space/curve.h"

namespace engine {

// Each key holds a time, followed by the numbers at that time. Keys are in order of time.
using AnimationKeys = std::vector<std::vector<float>>;
// Returns a curve for each number of the keys, which is smooth or runs straight from key to key. A round curve ends
// with the slope with which it begins, for loops. Throws when keys differ in size or are out of order.
std::vector<Curve> MakeCurves(const AnimationKeys& keys, bool isRound, bool isStraight = false);

// An animation made of keys:
//
//     { "type": "Clip", "length": 0.6,
//       "tracks": [ { "target": "Panel:CanvasGroup._alpha", "keys": [[0, 0], [0.3, 1]] },
//                   { "target": "Panel.scale", "keys": [[0, 0.8, 0.8, 1], [0.4, 1.1, 1.1, 1], [0.6, 1, 1, 1]] } ],
//       "events": [ { "time": 0.6, "text": "Shown" } ] }
class Clip : public Animation {
    REFLECTED(Clip, Animation)
    static void Describe(Fields<Clip>& fields);
    void AfterRead();

public:
    struct Track {
        std::string target;
        AnimationKeys keys;       // For a scale, a single number stands for all axes.
        bool isStraight = false;  // Values run straight from key to key, and not smoothly.

        static void Describe(Fields<Track>& fields);

    private:
        friend class Clip;
        std::vector<Curve> _curves;  // one for each number
        bool _isFlag = false, _isRotation = false;
    };

    Clip() = default;
    Clip(float length, std::vector<Track> tracks);

    const std::vector<std::string>& GetTargets() const override { return _targets; }
    void Sample(float time, const AnimatorParameters& parameters, std::span<vec4> values) const override;

private:
    std::vector<Track> _tracks;
    std::vector<std::string> _targets;
};

}  // namespace engine

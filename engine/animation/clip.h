#pragma once
#include "engine/animation/animation.h"
#include "engine/space/curve.h"

namespace engine {

// Each the time and the numbers at that time, in order of time.
using AnimationKeys = std::vector<std::vector<float>>;
// A curve for each of the numbers, softly through the keys or straight from one to the next. One that goes round ends as
// it begins. Fails for keys of different size or out of order.
std::vector<Curve> MakeCurves(const AnimationKeys& keys, bool isRound, bool isStraight = false);

// An animation by keys:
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
        AnimationKeys keys;       // a single number counts for all axes of a scale
        bool isStraight = false;  // straight from key to key; otherwise softly through them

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

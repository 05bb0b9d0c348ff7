#pragma once
#include <vector>

namespace engine {

template <class T>
class Fields;

// A point of a curve with the slopes at which the curve arrives and leaves, in value per time.
struct CurveKey {
    float time = 0;
    float value = 0;
    float inTangent = 0;
    float outTangent = 0;

    static void Describe(Fields<CurveKey>& fields);
};

// A value over time: cubic between its keys, level before the first and after the last one. Keys are in order of time;
// an infinite tangent holds the earlier value up to the later key.
struct Curve {
    std::vector<CurveKey> keys;

    // Straight from one point to another.
    static Curve Line(float startTime, float startValue, float endTime, float endValue);
    // The same with a gentle start and end.
    static Curve Ease(float startTime, float startValue, float endTime, float endValue);

    // 0 without keys.
    float At(float time) const;
    // The time of the last key; 0 without keys.
    float End() const { return keys.empty() ? 0 : keys.back().time; }

    static void Describe(Fields<Curve>& fields);
};

}  // namespace engine

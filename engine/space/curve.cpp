/*
 * Builds curves from keys and evaluates them. At finds the two keys around a time and blends
 * between them with a cubic that meets both values and both slopes.
 */
#include "engine/space/curve.h"

#include <algorithm>
#include <cmath>

#include "engine/base/fields.h"

namespace engine {

void CurveKey::Describe(Fields<CurveKey>& fields) { FIELDS(time, value, inTangent, outTangent); }
void Curve::Describe(Fields<Curve>& fields) { FIELDS(keys); }

Curve Curve::Line(float startTime, float startValue, float endTime, float endValue) {
    const float slope = (endValue - startValue) / (endTime - startTime);
    return {{{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}}};
}

Curve Curve::Ease(float startTime, float startValue, float endTime, float endValue) {
    // The tangents stay 0, so a quarter of the way from 0 to 10 the value is only 1.5625.
    return {{{startTime, startValue}, {endTime, endValue}}};
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    // The first key strictly later than time, so span is above zero and, of several keys at one
    // time, the last counts.
    const auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;

    const CurveKey& from = next[-1];
    const float span = next->time - from.time;
    const float leave = from.outTangent * span, arrive = next->inTangent * span;
    if (!std::isfinite(leave) || !std::isfinite(arrive)) return from.value;
    const float t = (time - from.time) / span;
    const float rise = next->value - from.value;
    // At t = 1 the tangent terms cancel and exactly rise is left.
    return from.value + t * (leave + t * (3 * rise - 2 * leave - arrive + t * (leave + arrive - 2 * rise)));
}

}  // namespace engine

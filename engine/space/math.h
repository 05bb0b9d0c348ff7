#pragma once
// Numbers and vectors. Space is left-handed: x right, y up, z forward; metres and degrees.
#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/mat4x4.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace engine {

using glm::mat4;
using glm::vec2;
using glm::vec3;
using glm::vec4;

inline constexpr vec3 WorldRight{1, 0, 0};
inline constexpr vec3 WorldUp{0, 1, 0};
inline constexpr vec3 WorldForward{0, 0, 1};

inline float Clamp01(float value) { return std::clamp(value, 0.f, 1.f); }

// Between the two ends, never beyond (glm::mix goes on beyond them). Numbers, vectors and colours.
template <class V>
V Lerp(const V& from, const V& to, float t) {
    return from + (to - from) * Clamp01(t);
}

// Where value lies between from (0) and to (1), never beyond; 0 when the two are equal.
inline float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}

// 0 to 1 with a gentle start and end.
inline float SmoothStep(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

// The remainder in [0, length), also for negative values.
inline float Repeat(float value, float length) {
    const float rest = value - std::floor(value / length) * length;
    return rest >= 0 && rest < length ? rest : 0;
}

// The shortest turn from one angle to another, in (-180, 180].
inline float ShortestAngle(float from, float to) {
    const float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

// Whether two numbers differ by no more than rounding errors.
bool NearlyEqual(float a, float b);

// Length 1, or zero for a vector shorter than 1e-5.
template <class V>
V Normalize(const V& vector) {
    const float length = glm::length(vector);
    return length < 1e-5f ? V(0) : vector / length;
}

// In degrees, 0 to 180; 0 when one of them is zero.
float AngleBetween(const vec3& a, const vec3& b);

// Straight to the target by at most `step`. Numbers and vectors.
template <class V>
V MoveToward(const V& current, const V& target, float step) {
    const V way = target - current;
    const float distance = glm::length(way);
    return distance <= step || distance == 0 ? target : current + way * (step / distance);
}

// Follows a target like a critically damped spring: about `smoothTime` seconds behind it, without overshooting.
// `velocity` is the state between the calls; start it at zero. Numbers and vectors.
template <class V>
V SmoothDamp(const V& current, const V& target, V& velocity, float smoothTime, float deltaTime) {
    const float omega = 2 / std::max(smoothTime, 1e-4f);
    const float x = omega * deltaTime;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const V offset = current - target;
    const V push = (velocity + offset * omega) * deltaTime;
    const V next = target + (offset + push) * decay;
    if (glm::dot(offset, next - target) < 0) {
        velocity = V(0);
        return target;
    }
    velocity = (velocity - push * omega) * decay;
    return next;
}

// Smooth noise in 0..1 that changes over a distance of about 1 and is 0.5 wherever both coordinates are whole.
float GradientNoise(float x, float y);

}  // namespace engine

#pragma once
// Numbers and vectors as the movement of units needs them, beyond engine/space/math.h.
#include "engine/space/rotation.h"
#include "engine/space/shapes.h"
#include "game/names.h"

namespace game {

// Unlike the engine's Lerp and InverseLerp, these go on beyond both ends.
namespace ExtensionFloat {
inline float Lerp(float a, float b, float t) { return b * t + (1 - t) * a; }
inline float InverseLerp(float a, float b, float value) { return (value - a) / (b - a); }
}  // namespace ExtensionFloat

// Maps one range to the other, and never goes beyond the output range (its lower end counts first).
float Remap(float value, float inputMin, float inputMax, float outputMin, float outputMax);

// These change the caller's vector and return it.
inline vec3& WithX(vec3& vector, float x) { return vector = {x, vector.y, vector.z}; }
inline vec3& WithY(vec3& vector, float y) { return vector = {vector.x, y, vector.z}; }
inline vec3& WithZ(vec3& vector, float z) { return vector = {vector.x, vector.y, z}; }

inline vec3 ExcludeX(const vec3& vector) { return {0, vector.y, vector.z}; }
inline vec3 ExcludeY(const vec3& vector) { return {vector.x, 0, vector.z}; }
inline vec3 ExcludeZ(const vec3& vector) { return {vector.x, vector.y, 0}; }

// A point of the screen (0 to 1) from its middle.
inline vec3 ViewportCenter(const vec3& point) { return {point.x - 0.5f, point.y - 0.5f, 0}; }

// Anywhere in a box of this size around the origin.
vec3 GetRandomPointInBounds(const Bounds& bounds);

inline bool ContainsLayer(uint32_t layers, int layer) { return layers >> (layer & 31) & 1; }

// Where on the ground a character that looks along `forward` moves, seen from itself: x to its side, z ahead; of length
// 1, or zero, rounded to 3 decimals.
vec3 GetAnimatorMovementDirection(const vec3& forward, const vec3& direction);
// How fast it moves as its animation blends: up to 0.5 walking, up to 1 running.
float GetAnimatorMovementParam(float walkingSpeed, float runningSpeed, float speed);

}  // namespace game

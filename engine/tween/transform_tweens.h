#pragma once
// Moving, turning and growing scene objects over time; see tween.h.
#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "engine/tween/tween.h"

namespace engine {

inline Tween MoveTo(Transform& transform, const vec3& position, float seconds) {
    return Tween::To(transform, &Transform::GetPosition, &Transform::SetPosition, position, seconds);
}
inline Tween MoveLocalTo(Transform& transform, const vec3& position, float seconds) {
    return Tween::To(transform, &Transform::GetLocalPosition, &Transform::SetLocalPosition, position, seconds);
}

inline Tween ScaleTo(Transform& transform, const vec3& scale, float seconds) {
    return Tween::To(transform, &Transform::GetLocalScale, &Transform::SetLocalScale, scale, seconds);
}
inline Tween ScaleTo(Transform& transform, float scale, float seconds) {
    return ScaleTo(transform, vec3(scale), seconds);
}
// A blow that makes it swing to `amount` more; see Punched.
inline Tween PunchScale(Transform& transform, const vec3& amount, float seconds, int swings = 10,
                        float elasticity = 1) {
    return Tween::Along(
               transform, &Transform::GetLocalScale, &Transform::SetLocalScale,
               [=](const vec3& start, float t) { return start + amount * Punched(t, swings, elasticity); }, seconds)
        .With(Ease::Linear);
}

// The shorter way round.
inline Tween RotateTo(Transform& transform, const quat& rotation, float seconds) {
    return Tween::To(transform, &Transform::GetRotation, &Transform::SetRotation, rotation, seconds);
}
inline Tween RotateLocalTo(Transform& transform, const quat& rotation, float seconds) {
    return Tween::To(transform, &Transform::GetLocalRotation, &Transform::SetLocalRotation, rotation, seconds);
}
// Turns it by so many degrees about each local axis, which may be several turns.
inline Tween Turn(Transform& transform, const vec3& degrees, float seconds) {
    return Tween::Along(
        transform, &Transform::GetLocalRotation, &Transform::SetLocalRotation,
        [=](const quat& start, float t) { return start * Euler(degrees * t); }, seconds);
}

}  // namespace engine

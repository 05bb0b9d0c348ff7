/*
 * Switches a figure between animation and physics. OnCreate gathers the bodies and colliders, and
 * SetFalling is the one switch for them and the animation. Fall saves the pose before it switches,
 * and StandUp restores it afterwards. While the figure falls, OnFixedUpdate watches for calm and
 * puts all bodies to sleep together, after which IsAtRest returns true.
 */
#include "engine/animation/ragdoll.h"

#include <limits>

#include "engine/animation/animated.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Ragdoll)
void Ragdoll::Describe(Fields<Ragdoll>& fields) {
    fields("animation", &Ragdoll::_animation);
    fields("fallsAtOnce", &Ragdoll::_fallsAtOnce);
}

void Ragdoll::OnCreate() {
    for (Rigidbody* body : GetObject().GetComponentsInChildren<Rigidbody>(Inactive::Include)) _bones.push_back({body});
    // Ghosts and triggers are left out, so SetFalling never turns them on or off.
    for (Collider* collider : GetObject().GetComponentsInChildren<Collider>(Inactive::Include))
        if (!collider->IsGhost() && !collider->IsTrigger()) _colliders.emplace_back(collider);
    SetFalling(false);
}

void Ragdoll::OnStart() {
    if (_fallsAtOnce) Fall();
}

void Ragdoll::SetFalling(bool isFalling) {
    _isFalling = isFalling;
    _fallingSeconds = _calmSeconds = 0;
    // The animation must not write to the bones while physics moves them.
    if (_animation) _animation->SetEnabled(!isFalling);
    for (const Ref<Collider>& collider : _colliders)
        if (collider) collider->SetEnabled(isFalling);
    for (const Bone& bone : _bones)
        if (bone.body) bone.body->SetKinematic(!isFalling);
}

void Ragdoll::Fall(const vec3& velocity) {
    // A second call would otherwise save the fallen pose as the one to stand up to.
    if (_isFalling) return;
    for (Bone& bone : _bones) {
        if (!bone.body) continue;
        bone.position = bone.body->GetTransform().GetLocalPosition();
        bone.rotation = bone.body->GetTransform().GetLocalRotation();
    }
    SetFalling(true);
    // The bodies get their velocity only after SetFalling has made them non-kinematic.
    for (const Bone& bone : _bones)
        if (bone.body) bone.body->SetVelocity(velocity);
}

void Ragdoll::StandUp() {
    if (!_isFalling) return;
    // Physics must let go of the bodies before their saved places are written back.
    SetFalling(false);
    for (const Bone& bone : _bones) {
        if (!bone.body) continue;
        bone.body->GetTransform().SetLocalPosition(bone.position);
        bone.body->GetTransform().SetLocalRotation(bone.rotation);
    }
}

// The body whose centre of mass is nearest takes the whole impulse. At equal distances the first
// one found is kept. This doesn't start a fall by itself.
void Ragdoll::Push(const vec3& impulse, const vec3& point) {
    Rigidbody* nearest = nullptr;
    float distance = std::numeric_limits<float>::infinity();
    for (const Bone& bone : _bones) {
        if (!bone.body) continue;
        const float other = glm::distance(bone.body->GetCenterOfMass(), point);
        if (other < distance) nearest = bone.body.Get(), distance = other;
    }
    if (nearest) nearest->AddImpulseAt(impulse, point);
}

// A heap of so many bodies may tremble for long. So the longer it takes, the more movement counts as rest.
void Ragdoll::OnFixedUpdate() {
    if (!_isFalling || IsAtRest()) return;
    constexpr float Patience = 0.5f;
    const float step = Clock::Current().GetDelta();
    _fallingSeconds += step;
    // The limits start at 0.1 and 30. After 10 seconds of falling they have grown to 0.5 and 180.
    const float speed = 0.1f + 0.04f * _fallingSeconds, turnSpeed = 30 + 15 * _fallingSeconds;
    const bool isCalm = std::ranges::all_of(_bones, [&](const Bone& bone) {
        return !bone.body || (glm::length(bone.body->GetVelocity()) < speed &&
                              glm::length(bone.body->GetAngularVelocity()) < turnSpeed);
    });
    // A single body above a limit starts the count again, so all must be calm for half a second
    // without a break. Bodies that are gone count as calm.
    _calmSeconds = isCalm ? _calmSeconds + step : 0;
    if (_calmSeconds < Patience) return;
    for (const Bone& bone : _bones)
        if (bone.body) bone.body->Sleep();
}

bool Ragdoll::IsAtRest() const {
    for (const Bone& bone : _bones)
        if (bone.body && !bone.body->IsAsleep()) return false;
    // A standing figure is never at rest in this sense, even if its bodies sleep. A falling one
    // without bodies is at rest at once.
    return _isFalling;
}

}  // namespace engine

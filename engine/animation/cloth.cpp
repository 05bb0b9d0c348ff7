/*
 * Swings chains of bones by treating the end of each bone as a point on a spring. Rebuild cuts the
 * chains into links and records their resting rotations. Each late update then pulls every end
 * towards its resting place, keeps it out of the colliders and at its bone's length, and turns the
 * bone to it. Links keep their position and velocity from frame to frame.
 */
#include "engine/animation/cloth.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Cloth)
void Cloth::Describe(Fields<Cloth>& fields) {
    FIELDS(rootBones, colliders);
    fields("stiffness", &Cloth::_stiffness);
    fields("damping", &Cloth::_damping);
    fields("gravity", &Cloth::_gravity);
}

// Old links get their resting rotation back first, or a swung pose would be recorded as the new
// rest. A chain A, B, C gives the links A-B and B-C. The last bone has no end to follow and gets
// no link.
void Cloth::Rebuild() {
    for (const Link& link : std::exchange(_links, {}))
        if (link.bone) link.bone->SetLocalRotation(link.rest);
    for (const Ref<Transform>& root : rootBones)
        for (Transform* bone = root.Get(); bone && !bone->GetObject().GetChildren().empty();) {
            Transform* end = &bone->GetObject().GetChildren().front()->GetTransform();
            _links.push_back({bone, end, bone->GetLocalRotation(), vec3(0)});
            bone = end;
        }
    _isPlaced = false;
}

vec3 Cloth::PushOut(vec3 point) const {
    for (const Ref<Collider>& collider : colliders) {
        if (!collider) continue;
        const Bounds bounds = collider->GetBounds();
        // Bounds of 0.4 by 1 by 0.6 give a ball with a radius of 0.2.
        const float radius = std::min({bounds.Size().x, bounds.Size().y, bounds.Size().z}) / 2;
        if (glm::distance(point, bounds.Center()) < radius)
            point = bounds.Center() + Normalize(point - bounds.Center()) * radius;
    }
    return point;
}

void Cloth::OnLateUpdate() {
    constexpr float LongestStep = 1.f / 30;  // seconds; longer ones would overshoot
    constexpr float Jump = 1;                // metres in one frame: the figure was put somewhere else
    const float step = std::min(Clock::Current().GetDelta(), LongestStep);
    // The velocity below is divided by `step`, so it can't be 0.
    if (step <= 0) return;
    for (Link& link : _links) {
        if (!link.bone || !link.end) continue;
        // Starting from rest keeps turns from adding up over the frames. Parents are already
        // turned here, so `resting` follows their swing.
        link.bone->SetLocalRotation(link.rest);
        const vec3 pivot = link.bone->GetPosition(), resting = link.end->GetPosition();
        if (!_isPlaced || glm::distance(link.position, resting) > Jump) link.position = resting;

        // At a stiffness of 60, an end 0.1 m off its place is pulled with 6 m/s².
        link.velocity += ((resting - link.position) * _stiffness - vec3(0, _gravity, 0)) * step;
        const vec3 direction = Normalize(PushOut(link.position + link.velocity * step) - pivot);
        const vec3 position = pivot + direction * glm::distance(pivot, resting);
        // The velocity comes from the way really gone, so what a collider or the bone's length
        // held back is lost. At a damping of 5, a step of 1/60 s keeps about 92% of it.
        link.velocity = (position - link.position) / step * std::exp(-_damping * step);
        link.position = position;
        const vec3 restingDirection = Normalize(resting - pivot);
        if (direction != vec3(0) && restingDirection != vec3(0))
            link.bone->SetRotation(quat(restingDirection, direction) * link.bone->GetRotation());
    }
    _isPlaced = true;
}

}  // namespace engine

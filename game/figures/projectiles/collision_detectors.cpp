/*
 * Finds what a projectile touches on its way and raises OnCollisionDetected for it. Begin waits
 * for the placement, sizes the buffer of positions by the speed, subscribes to the
 * MovePositionAttribute and makes a first sweep. Each later position leads through
 * HandleValueChanges and Sweep to the query of the derived class: a ray, a sphere, a sphere
 * limited to a cone, or the contacts that a trigger has gathered. Sweeps start at the oldest
 * position kept, so their stretches can overlap and one collider can be reported more than once.
 */
#include "game/figures/projectiles/collision_detectors.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/utilities/movement_math.h"

namespace game {
REGISTER(ProjectileCollisionDetector)
REGISTER(ProjectileRaycastCollisionDetector)
REGISTER(ProjectileSpherecastCollisionDetector)
REGISTER(ProjectileSpherecastAngleCollisionDetector)
REGISTER(ProjectileColliderAngleCollisionDetector)

namespace {

// A speed of 1 m/s keeps 15 positions, 10 m/s keeps 4, and 20 m/s or more keep one.
size_t GetBufferSize(float speed) {
    constexpr float AtOneMetre = 15, LessForTenfoldSpeed = 10.5f;
    // At 3 m/s this is 15 - 10.5 * 0.477, about 10. At 100 m/s it would be -6, which as an
    // unsigned size would be huge, hence the lower bound of 1. A speed of 0 has no logarithm and
    // is handled apart.
    return speed > 0 ? std::max(RoundToInteger(AtOneMetre - LessForTenfoldSpeed * std::log10(speed)), 1) : 1;
}

// Heights don't count, and the cone's edge is inside.
bool CheckAngleHit(const vec3& forward, const vec3& toTarget, float coneDegrees) {
    // The angle is the cone's full opening, so 90 degrees allow 45 to either side.
    return AngleBetween(ExcludeY(forward), ExcludeY(toTarget)) <= coneDegrees / 2;
}

std::optional<ColliderHit> Convert(const std::optional<RayHit>& hit) {
    return hit ? std::optional(ColliderHit(*hit)) : std::nullopt;
}

std::vector<ColliderHit> Convert(const std::vector<RayHit>& hits) { return {hits.begin(), hits.end()}; }

}  // namespace

ColliderHit::ColliderHit(engine::Collider* collider, const vec3& point, const vec3& normal)
    : Collider(collider), HitPoint(point), HitNormal(normal) {}

void ProjectileCollisionDetector::Describe(Fields<ProjectileCollisionDetector>& fields) {
    FIELDS(_attributable, _transform, _maxDistance, _bulletRadius, _detectAllCollisions, _ignoreOtherCollisions);
    FIELDS(_triggerInteraction, _detectionMask);
}

// The factory places the projectile after it has become active, so the detector waits for the end of the updates.
Task<> ProjectileCollisionDetector::Begin(CancelToken untilDisabled) {
    co_await AfterLateUpdates(untilDisabled);
    // The speed is read once. A later change of speed doesn't alter how many positions are kept.
    _bufferSize = GetBufferSize(_attributable->GetValue<CharacteristicsTag, MovementSpeedAttribute>());
    _previousPosition = _transform->GetPosition();
    // This must come before the subscription, since HandleValueChanges takes an empty buffer to
    // mean that the projectile has been put away.
    _positionsBuffer.push_back(_previousPosition);
    const auto& movePosition = _attributable->GetOrAddAttribute<VariablesTag, MovePositionAttribute>();
    WhileEnabled(movePosition.OnValueChanged.Subscribe([this](const vec3& position) { HandleValueChanges(position); }));

    const vec3 reach = Normalize(_attributable->GetValue<VariablesTag, MoveDirectionAttribute>()) * _bulletRadius;
    // The first sweep covers the radius behind the starting point, and so finds what the
    // projectile already touches. At x = 5, flying along x with a radius of 0.2, it runs from 4.8
    // to 5. The shifted position also gives the first movement a direction to be measured from.
    _previousPosition -= reach;
    Sweep(_previousPosition, _previousPosition + reach);
}

void ProjectileCollisionDetector::HandleValueChanges(const vec3& position) {
    if (_positionsBuffer.empty()) return;  // An earlier subscriber has put the projectile away.
    const vec3 reach = Normalize(position - _previousPosition) * _bulletRadius;
    // The radius lengthens the sweep at both ends. From a kept 1 to a new 2 with a radius of 0.2,
    // it runs from 0.8 to 2.2.
    Sweep(_positionsBuffer.front() - reach, position + reach);
    // A listener may have put the projectile away during the sweep. Storing the position then
    // would carry it over into the next flight.
    if (!IsActiveAndEnabled()) return;
    _previousPosition = position;
    // The oldest position goes before the new one is added, so the buffer never exceeds its size.
    // With a size of 1 a sweep covers the latest step, with 4 the latest four.
    if (_positionsBuffer.size() >= _bufferSize) _positionsBuffer.pop_front();
    _positionsBuffer.push_back(position);
}

void ProjectileCollisionDetector::Sweep(const vec3& start, const vec3& end) {
    if (_detectAllCollisions) {
        // The list is complete before the first hit is reported, so nothing a listener does can
        // change which hits it holds.
        for (const ColliderHit& hit : DetectAllCollisions(start, end, _triggerInteraction)) CollisionDetected(hit);
    } else if (const auto hit = DetectCollision(start, end, _triggerInteraction)) {
        CollisionDetected(*hit);
    }
}

void ProjectileCollisionDetector::CollisionDetected(const ColliderHit& hit) {
    if (!hit.Collider) return;  // It has been destroyed since it was found.
    if (_ignoreOtherCollisions && !ContainsLayer(_detectionMask, hit.Collider->GetObject().GetLayer())) return;
    OnCollisionDetected.Raise(hit);
}

float ProjectileCollisionDetector::GetSweepLength(const vec3& start, const vec3& end) const {
    // With a limit of 5 a sweep of 8 m checks only the 5 m nearest to its start.
    return std::min(glm::distance(start, end), _maxDistance);
}

// ---- ray

std::optional<ColliderHit> ProjectileRaycastCollisionDetector::DetectCollision(const vec3& start, const vec3& end,
                                                                               Triggers triggers) {
    // The direction has length 1, because the reach is passed separately in metres.
    const Ray ray{start, Normalize(end - start)};
    return Convert(PhysicsWorld::Current().RayCast(ray, GetSweepLength(start, end), _detectionMask, triggers));
}

std::vector<ColliderHit> ProjectileRaycastCollisionDetector::DetectAllCollisions(const vec3& start, const vec3& end,
                                                                                 Triggers triggers) {
    const Ray ray{start, Normalize(end - start)};
    return Convert(PhysicsWorld::Current().RayCastAll(ray, GetSweepLength(start, end), _detectionMask, triggers));
}

// ---- sphere

std::optional<ColliderHit> ProjectileSpherecastCollisionDetector::DetectCollision(const vec3& start, const vec3& end,
                                                                                  Triggers triggers) {
    // The centre of the sphere travels the whole sweep, which is already a radius longer than the
    // way. Its front therefore gets two radii past the newest position.
    return Convert(PhysicsWorld::Current().SphereCast({start, Normalize(end - start)}, _bulletRadius,
                                                      GetSweepLength(start, end), _detectionMask, triggers));
}

std::vector<ColliderHit> ProjectileSpherecastCollisionDetector::DetectAllCollisions(const vec3& start, const vec3& end,
                                                                                    Triggers triggers) {
    return Convert(PhysicsWorld::Current().SphereCastAll({start, Normalize(end - start)}, _bulletRadius,
                                                         GetSweepLength(start, end), _detectionMask, triggers));
}

// ---- sphere within a cone

void ProjectileSpherecastAngleCollisionDetector::Describe(Fields<ProjectileSpherecastAngleCollisionDetector>& fields) {
    FIELDS(_angle);
}

std::optional<ColliderHit> ProjectileSpherecastAngleCollisionDetector::DetectCollision(const vec3& start,
                                                                                       const vec3& end,
                                                                                       Triggers triggers) {
    const auto hit = ProjectileSpherecastCollisionDetector::DetectCollision(start, end, triggers);
    // Only the one hit that the cast returns is tested. If it lies outside the cone the result is
    // empty, even when another collider lies inside. With an angle of 60 and a sweep along x, a
    // point 2 ahead and 1 aside is at 26.6 degrees and counts; one 1 ahead and 1 aside is at 45
    // and doesn't.
    return hit && CheckAngleHit(end - start, Normalize(hit->HitPoint - start), _angle) ? hit : std::nullopt;
}

std::vector<ColliderHit> ProjectileSpherecastAngleCollisionDetector::DetectAllCollisions(const vec3& start,
                                                                                         const vec3& end,
                                                                                         Triggers triggers) {
    auto hits = ProjectileSpherecastCollisionDetector::DetectAllCollisions(start, end, triggers);
    // Here each hit is tested by itself, so one outside the cone doesn't hide the others.
    std::erase_if(hits, [&](const ColliderHit& hit) {
        return !CheckAngleHit(end - start, Normalize(hit.HitPoint - start), _angle);
    });
    return hits;
}

// ---- trigger within a cone

void ProjectileColliderAngleCollisionDetector::Describe(Fields<ProjectileColliderAngleCollisionDetector>& fields) {
    FIELDS(_angle, _collider, _obstaclesMask);
}

// The next flight must not report what this one touched.
void ProjectileColliderAngleCollisionDetector::OnDisable() {
    ProjectileCollisionDetector::OnDisable();
    // Contacts that no sweep has fetched yet are dropped here.
    _triggerHits.clear();
}

void ProjectileColliderAngleCollisionDetector::OnTriggerEnter(Collider& other) {
    if (!ContainsLayer(_detectionMask, other.GetObject().GetLayer())) return;
    const Transform &own = _collider->GetTransform(), &target = other.GetTransform();
    const vec3 way = target.GetPosition() - own.GetPosition();
    // The cone opens from the trigger's own position along its forward axis, whatever the
    // direction of movement. What counts is the position of the other object, not the place where
    // the colliders touch.
    if (!CheckAngleHit(own.GetForward(), way, _angle)) return;
    // An obstacle on the straight line shields the target. The ray runs as far as the target's
    // position, so a target whose own layer is in the obstacle mask can shield itself.
    if (PhysicsWorld::Current().RayCast({own.GetPosition(), way}, glm::length(way), _obstaclesMask,
                                        _triggerInteraction))
        return;
    // Entering a trigger gives no contact point, so the target's position and forward axis serve
    // as point and normal. The hit is reported at the next sweep.
    _triggerHits.emplace_back(&other, target.GetPosition(), target.GetForward());
}

std::optional<ColliderHit> ProjectileColliderAngleCollisionDetector::DetectCollision(const vec3& start, const vec3& end,
                                                                                     Triggers triggers) {
    // This call empties the store, so contacts after the first are dropped and not kept for a
    // later sweep.
    const std::vector<ColliderHit> hits = DetectAllCollisions(start, end, triggers);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::vector<ColliderHit> ProjectileColliderAngleCollisionDetector::DetectAllCollisions(const vec3&, const vec3&,
                                                                                       Triggers) {
    // The ends of the sweep don't matter, since the trigger has already done the detecting.
    // Swapping in an empty list reports each stored contact once.
    return std::exchange(_triggerHits, {});
}

}  // namespace game

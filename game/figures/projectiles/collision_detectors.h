#pragma once
// A detector finds what the projectile of its object hits. Whenever the mover sets a new position, it sweeps the path
// since the projectile's last few positions, lengthened by the projectile's radius at both ends. A slow projectile
// remembers more positions, so it can report one collider on several steps.
#include <deque>
#include <optional>
#include <vector>

#include "engine/physics/physics_world.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/core/attributes/attributable.h"

namespace game {

struct ColliderHit {
    ColliderHit(engine::Collider* collider, const vec3& point, const vec3& normal);
    explicit ColliderHit(const RayHit& hit) : ColliderHit(hit.collider, hit.point, hit.normal) {}

    Ref<engine::Collider> Collider;
    vec3 HitPoint, HitNormal;
};

class ProjectileCollisionDetector : public Component {
    REFLECTED(ProjectileCollisionDetector, Component)
    static void Describe(Fields<ProjectileCollisionDetector>& fields);

public:
    Event<const ColliderHit&> OnCollisionDetected;  // It is raised within the sweep.

protected:
    void OnEnable() override { Begin(UntilDisabled()).Forget(); }
    void OnDisable() override { _positionsBuffer.clear(); }

    virtual std::optional<ColliderHit> DetectCollision(const vec3& start, const vec3& end, Triggers triggers) = 0;
    virtual std::vector<ColliderHit> DetectAllCollisions(const vec3& start, const vec3& end, Triggers triggers) = 0;
    float GetSweepLength(const vec3& start, const vec3& end) const;

    float _bulletRadius = 0.5f;  // metres
    Triggers _triggerInteraction = Triggers::Skip;
    uint32_t _detectionMask = RayLayers;

private:
    Task<> Begin(CancelToken untilDisabled);
    void HandleValueChanges(const vec3& position);
    void Sweep(const vec3& start, const vec3& end);
    void CollisionDetected(const ColliderHit& hit);

    Ref<IAttributable> _attributable;
    Ref<Transform> _transform;
    float _maxDistance = 10;              // The longest sweep, in metres.
    bool _detectAllCollisions = false;    // A sweep reports every hit, and not only the first.
    bool _ignoreOtherCollisions = false;  // A hit outside the mask is dropped.
    std::deque<vec3> _positionsBuffer;    // the oldest first
    size_t _bufferSize = 1;
    vec3 _previousPosition{0};
};

class ProjectileRaycastCollisionDetector : public ProjectileCollisionDetector {
    REFLECTED(ProjectileRaycastCollisionDetector, ProjectileCollisionDetector)
protected:
    std::optional<ColliderHit> DetectCollision(const vec3& start, const vec3& end, Triggers triggers) override;
    std::vector<ColliderHit> DetectAllCollisions(const vec3& start, const vec3& end, Triggers triggers) override;
};

class ProjectileSpherecastCollisionDetector : public ProjectileCollisionDetector {
    REFLECTED(ProjectileSpherecastCollisionDetector, ProjectileCollisionDetector)
protected:
    std::optional<ColliderHit> DetectCollision(const vec3& start, const vec3& end, Triggers triggers) override;
    std::vector<ColliderHit> DetectAllCollisions(const vec3& start, const vec3& end, Triggers triggers) override;
};

// The sphere's hits count only within a horizontal cone around the sweep. When the first hit lies outside, a detector
// that reports only the first hit reports none.
class ProjectileSpherecastAngleCollisionDetector : public ProjectileSpherecastCollisionDetector {
    REFLECTED(ProjectileSpherecastAngleCollisionDetector, ProjectileSpherecastCollisionDetector)
    static void Describe(Fields<ProjectileSpherecastAngleCollisionDetector>& fields);

protected:
    std::optional<ColliderHit> DetectCollision(const vec3& start, const vec3& end, Triggers triggers) override;
    std::vector<ColliderHit> DetectAllCollisions(const vec3& start, const vec3& end, Triggers triggers) override;

private:
    float _angle = 90;  // degrees from edge to edge
};

// The detector collects what enters a trigger within a horizontal cone and isn't hidden behind an obstacle. The next
// sweep reports it.
class ProjectileColliderAngleCollisionDetector : public ProjectileCollisionDetector {
    REFLECTED(ProjectileColliderAngleCollisionDetector, ProjectileCollisionDetector)
    static void Describe(Fields<ProjectileColliderAngleCollisionDetector>& fields);

protected:
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    std::optional<ColliderHit> DetectCollision(const vec3& start, const vec3& end, Triggers triggers) override;
    std::vector<ColliderHit> DetectAllCollisions(const vec3& start, const vec3& end, Triggers triggers) override;

private:
    float _angle = 90;        // degrees from edge to edge
    Ref<Collider> _collider;  // The trigger, which stands on the detector's own object.
    uint32_t _obstaclesMask = 0;
    std::vector<ColliderHit> _triggerHits;
};

}  // namespace game

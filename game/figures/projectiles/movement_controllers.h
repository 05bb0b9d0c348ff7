#pragma once
// A movement controller flies the projectile of its object. It begins one frame after the projectile became active, when
// the factory has set the attributes, and gives the projectile a DeathAttribute when the flight is over.
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "engine/tasks/task.h"
#include "game/core/attributes/attributable.h"

namespace game {

class MoveDirectionAttribute;
class MovementSpeedAttribute;
class MovePositionAttribute;
class ProjectileCollisionDetector;

class AbstractProjectileMovementController : public Component {
    REFLECTED(AbstractProjectileMovementController, Component)
    static void Describe(Fields<AbstractProjectileMovementController>& fields);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _isDead = false; }

    virtual Task<> Fly(CancelToken untilDisabled) = 0;
    // Detectors sweep within this call, and whoever hears of their hits may put the projectile away. The call then
    // throws Cancelled.
    void MoveTo(const vec3& position, const CancelToken& untilDisabled);
    // Turns the projectile along its last step, and returns that step.
    vec3 FinishStep();
    void Die();

    Ref<IAttributable> _attributable;
    Ref<Transform> _transform;
    Ref<MovementSpeedAttribute> _movementSpeedAttribute;
    Ref<MoveDirectionAttribute> _moveDirectionAttribute;
    bool _isDead = false;

private:
    void HandleAttributeAdding(const Type& tag, const Attribute& attribute);
    void HandlePositionChanges(const vec3& position);
    Task<> InitiateMovement(CancelToken untilDisabled);

    Ref<MovePositionAttribute> _movePositionAttribute;
    vec3 _previousPosition{0};
};

// The projectile is launched with a velocity, which is its MoveDirectionAttribute, and flies on from there.
class LaunchedProjectileMovementController : public AbstractProjectileMovementController {
    REFLECTED(LaunchedProjectileMovementController, AbstractProjectileMovementController)
    static void Describe(Fields<LaunchedProjectileMovementController>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;
    Task<> Launch(vec3 velocity, bool useGravity, CancelToken untilDisabled);

private:
    void HandleDirectionChanges(const vec3& direction) { _speed = glm::length(direction); }

    float _maxDistance = 50;  // metres along its path
    float _totalDistance = 0;
    float _speed = 0;
};

// The projectile sets out straight toward its target.
class ProjectileMovementController : public LaunchedProjectileMovementController {
    REFLECTED(ProjectileMovementController, LaunchedProjectileMovementController)
    static void Describe(Fields<ProjectileMovementController>& fields);

protected:
    Task<> Fly(CancelToken untilDisabled) override;

private:
    bool _useGravity = false;
};

enum class AnglePriority { Low, High };

// The projectile is thrown so that it falls on its target. A target out of its reach is an error, and it dies at once.
class ProjectileBallisticMovementController : public LaunchedProjectileMovementController {
    REFLECTED(ProjectileBallisticMovementController, LaunchedProjectileMovementController)
    static void Describe(Fields<ProjectileBallisticMovementController>& fields);

protected:
    Task<> Fly(CancelToken untilDisabled) override;

private:
    AnglePriority _anglePriority = AnglePriority::Low;
};

// The projectile follows an arc of a fixed height, at its speed over the ground. It dies at the target, or where its
// detector finds something.
class ProjectileArcMovementController : public AbstractProjectileMovementController {
    REFLECTED(ProjectileArcMovementController, AbstractProjectileMovementController)
    static void Describe(Fields<ProjectileArcMovementController>& fields);

public:
    // `t` is the part of the flight that has passed.
    static float GetVerticalPosition(float startHeight, float endHeight, float peakHeight, float t);

protected:
    void OnEnable() override;
    void OnDisable() override;
    Task<> Fly(CancelToken untilDisabled) override;

private:
    void HandleCollision() { _isCollided = true; }

    Ref<ProjectileCollisionDetector> _collisionDetector;  // or none
    float _height = 0;                                    // metres that are added in the middle of the flight
    bool _isCollided = false;
};

}  // namespace game

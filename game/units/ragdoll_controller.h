#pragma once
// Characters that fall when they are hit or die, and get up again when they can.
#include <string>
#include <vector>

#include "engine/space/rotation.h"
#include "game/units/death_handlers.h"

namespace engine {
class Ragdoll;
class Renderer;
class Rigidbody;
}  // namespace engine

namespace game {

// On a figure with a Ragdoll.
class RagdollController : public Component {
    REFLECTED(RagdollController, Component)
    static void Describe(Fields<RagdollController>& fields);

public:
    Event<bool> OnAbleChanged;  // it falls (true) or gets up
    Event<> OnKilled, OnHitted;

    // A push in newton seconds from a point. Bodies within the radius of it share it; the nearest one gets it whole.
    void Hit(const vec3& position, const vec3& direction, float force, float radius);
    void Kill(const vec3& position, const vec3& direction, float force, float radius);
    void StandUp();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    struct Bone {
        Ref<Transform> transform;
        vec3 position;
        quat rotation;
    };
    void AddForce(const vec3& position, const vec3& impulse, float radius) const;
    std::vector<Bone> ReadPose() const;
    void PlaceRoot(bool isOnFace) const;
    Task<> LieAndStandUp();
    Task<> GetUp();

    Ref<Ragdoll> _ragdoll;
    Ref<Animator> _animator;
    Ref<Transform> _hips;
    bool isRecoverable = false;
    float timeOut = 1;  // seconds that it lies
    uint32_t groundLayerMask = 1;
    std::string _forwardState, _backwardState;  // of the animator: it gets up from its back, from its face
    SequenceId _gettingUp = 0;
};

// Swaps a part of the body for a broken one whose pieces fly off.
class DismembermentController : public Component {
    REFLECTED(DismembermentController, Component)
    static void Describe(Fields<DismembermentController>& fields);

public:
    void Execute();
    void Reset();

protected:
    void OnDisable() override { Reset(); }

private:
    struct MemberVariant {
        Ref<SceneObject> view;
        std::vector<Ref<Rigidbody>> pieces;  // each below the bone from which it starts

        static void Describe(Fields<MemberVariant>& fields);
    };
    float force = 1, torqueForce = 1;
    std::vector<MemberVariant> variants;  // the first one is whole
};

// Falls from every attack that hurts.
class RagdollHitHandler : public AttributeHandler {
    REFLECTED(RagdollHitHandler, AttributeHandler)
    static void Describe(Fields<RagdollHitHandler>& fields);

protected:
    void OnEnable() override;

private:
    Ref<RagdollController> _ragdollController;
    float _knockbackForce = 1;
};

class RagdollDeathHandler : public DeathHandler {
    REFLECTED(RagdollDeathHandler, DeathHandler)
    static void Describe(Fields<RagdollDeathHandler>& fields);

public:
    void Kill() override;

private:
    Ref<RagdollController> _ragdollController;
    Ref<DismembermentController> _dismembermentController;  // or none
    float _knockbackForce = 1;
};

}  // namespace game

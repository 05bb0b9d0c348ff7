#include "game/figures/ragdolls/ragdoll_controller.h"

#include <limits>

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/utilities/movement_math.h"

namespace game {
REGISTER(RagdollPreset)
REGISTER(RagdollController)
REGISTER(RagdollPoseKeeper)

BoneTransform::BoneTransform(const Rigidbody& body)
    : BoneTransform(body.GetTransform().GetLocalPosition(), body.GetTransform().GetLocalRotation()) {}

void AnimatorNames::Describe(Fields<AnimatorNames>& fields) { FIELDS(state, clip); }

void JointParams::Describe(Fields<JointParams>& fields) {
    FIELDS(mass, drag, axis, swingAxis, lowTwistLimit, highTwistLimit, swing1Limit, swing2Limit);
}

void RagdollPreset::Describe(Fields<RagdollPreset>& fields) { FIELDS(jointParams); }

void RagdollController::Describe(Fields<RagdollController>& fields) {
    FIELDS(isRecoverable, groundLayerMask, timeOut, forwardAnimatorNames, backwardAnimatorNames, container);
    FIELDS(ragdollPreset, rootTransform, animator, hips, rigidbodies, bones);
}

void RagdollController::OnCreate() {
    if (bones.size() != rigidbodies.size()) throw std::runtime_error("a ragdoll needs one body for each bone");
    _isRecoverable = isRecoverable;
    DisableRigidbodies();
    for (const auto& bone : bones) _animationBoneTransforms.emplace_back(bone->GetPosition(), bone->GetRotation());
    _ragdollBoneTransforms = _animationBoneTransforms;
}

void RagdollController::OnEnable() {
    isRecoverable = _isRecoverable;
    container->SetActive(false);
    animator->GetObject().SetActive(true);
    animator->SetEnabled(true);
}

void RagdollController::CancelGetUp() { std::exchange(_source, CancelSource()).Cancel(); }

void RagdollController::SetKinematic(bool isKinematic) {
    for (const auto& body : rigidbodies) body->SetKinematic(isKinematic);
}

// ---- falling

Task<> RagdollController::Hit(vec3 position, vec3 direction, float force, float radius) {
    CancelGetUp();
    const CancelToken token = _source.GetToken();
    direction = Normalize(WithY(direction, 1));
    SetAble(true).Forget();
    AddForce(position, direction, force, radius);
    OnHitted.Raise();
    if (!isRecoverable) co_return;
    try {
        co_await Seconds(timeOut, token);
    } catch (const Cancelled&) {
        co_return;
    }
    SetAble(false).Forget();
}

void RagdollController::Kill(const vec3& position, const vec3& direction, float force, float radius) {
    isRecoverable = false;
    Hit(position, direction, force, radius).Forget();
    OnKilled.Raise();
}

static float GetDistanceToBounds(const Rigidbody& body, const vec3& position) {
    float least = std::numeric_limits<float>::infinity();
    for (const auto& component : body.GetObject().GetComponents())
        if (const auto* collider = Cast<Collider>(component.get()))
            least = std::min(least, glm::distance(collider->GetBounds().ClosestPoint(position), position));
    return std::isinf(least) ? glm::distance(body.GetCenterOfMass(), position) : least;
}

void RagdollController::AddForce(const vec3& position, const vec3& direction, float force, float radius) {
    Rigidbody* nearest = nullptr;
    float least = 0;
    std::vector<Rigidbody*> inRadius;
    for (const auto& body : rigidbodies) {
        const float distance = GetDistanceToBounds(*body, position);
        if (!nearest || distance < least) {
            nearest = body.Get();
            least = distance;
        }
        if (distance <= radius) inRadius.push_back(body.Get());
    }
    for (Rigidbody* body : inRadius) body->AddImpulse(direction * force / static_cast<float>(inRadius.size()));
    if (nearest) nearest->AddImpulse(direction * force);
}

Task<> RagdollController::SetAble(bool value) {
    OnAbleChanged.Raise(value);
    if (value) MoveBodiesToBones();
    animator->GetObject().SetActive(!value);
    container->SetActive(value);
    SetKinematic(!value);
    if (value) {
        animator->SetEnabled(false);
        co_return;
    }

    const bool isFlipped = hips->GetTransform().GetForward().y < 0;
    PlaceRoot(isFlipped);
    const CancelToken token = _source.GetToken();
    co_await BlendToAnimation(isFlipped, token);
    // After a new hit the character is a ragdoll again, and its animator stays off.
    if (!token.IsCancelled()) animator->SetEnabled(true);
}

void RagdollController::MoveBodiesToBones() {
    for (size_t i = 0; i < bones.size(); ++i)
        rigidbodies[i]->GetTransform().SetPositionAndRotation(bones[i]->GetPosition(), bones[i]->GetRotation());
}

void RagdollController::MoveBonesToBodies() {
    if (!container->IsActiveSelf()) return;  // The character isn't lying.
    for (size_t i = 0; i < bones.size(); ++i) {
        const Transform& body = rigidbodies[i]->GetTransform();
        bones[i]->SetPositionAndRotation(body.GetPosition(), body.GetRotation());
    }
}

// ---- getting up

// The root goes to the ground below the hips and looks along the body. The hips stay where they are.
void RagdollController::PlaceRoot(bool isFlipped) {
    constexpr float LongestDrop = 10;  // metres
    Transform& pelvis = hips->GetTransform();
    const vec3 position = pelvis.GetPosition();
    const quat rotation = pelvis.GetRotation();
    const vec3 along = Normalize(ExcludeY(pelvis.GetUp()));
    if (const auto ground = PhysicsWorld::Current().RayCast({position, -WorldUp}, LongestDrop, groundLayerMask))
        rootTransform->SetPosition(ground->point);
    rootTransform->SetRotation(LookRotation(isFlipped ? along : -along));
    pelvis.SetPositionAndRotation(position, rotation);
}

// An unknown clip leaves the stored pose of the animation as it was.
void RagdollController::StorePoses(const std::string& clip) {
    for (size_t i = 0; i < bones.size(); ++i) _ragdollBoneTransforms[i] = BoneTransform(*rigidbodies[i]);
    Transform& figure = animator->GetTransform();
    const vec3 position = figure.GetPosition();
    const quat rotation = figure.GetRotation();
    if (!animator->ShowFirstPose(clip)) return;
    figure.SetPositionAndRotation(position, rotation);
    for (size_t i = 0; i < bones.size(); ++i)
        _animationBoneTransforms[i] = {bones[i]->GetLocalPosition(), bones[i]->GetLocalRotation()};
}

Task<> RagdollController::BlendToAnimation(bool isFlipped, CancelToken token) {
    constexpr float Duration = 0.5f;  // seconds
    const AnimatorNames& names = isFlipped ? backwardAnimatorNames : forwardAnimatorNames;
    StorePoses(names.clip);
    for (float remaining = Duration; remaining > 0 && !token.IsCancelled();) {
        const float part = SmoothStep(1 - remaining / Duration);
        for (size_t i = 0; i < bones.size(); ++i) {
            const BoneTransform &from = _ragdollBoneTransforms[i], &to = _animationBoneTransforms[i];
            bones[i]->SetLocalPosition(Lerp(from.position, to.position, part));
            bones[i]->SetLocalRotation(Slerp(from.rotation, to.rotation, part));
        }
        remaining -= Clock::Current().GetDelta();
        co_await NextFrame();
    }
    if (!token.IsCancelled()) animator->Play(names.state);
}

// ---- RagdollPoseKeeper

void RagdollPoseKeeper::OnCreate() {
    const Ref<RagdollController> controller = GetComponent<RagdollController>();
    WhileAlive(controller->OnAbleChanged.Subscribe([controller](bool isFalling) {
        if (isFalling) controller->MoveBonesToBodies();
    }));
}

}  // namespace game

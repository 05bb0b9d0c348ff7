/*
 * Drops a figure as a ragdoll, pushes its bodies and blends it back to its feet. The two handlers
 * turn combat events into Hit or Kill on RagdollController; the death handler may then have
 * DismembermentController swap a body part for loose pieces. Hit starts the fall and, on a
 * recoverable figure, a sequence that waits and then runs GetUp. Hit and StandUp stop the sequence
 * in _gettingUp before they go on, so that two of them don't move the bones at once.
 */
#include "game/units/ragdoll_controller.h"

#include <limits>

#include "engine/animation/animator.h"
#include "engine/animation/ragdoll.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(RagdollController)
REGISTER(DismembermentController)
REGISTER(RagdollHitHandler)
REGISTER(RagdollDeathHandler)

void RagdollController::Describe(Fields<RagdollController>& fields) {
    FIELDS(isRecoverable, timeOut, groundLayerMask, _forwardState, _backwardState);
}

void RagdollController::OnCreate() {
    _ragdoll = GetComponent<Ragdoll>();
    _animator = GetComponent<Animator>();
    // The first Rigidbody found counts as the hips, so a figure needs at least one.
    _hips = &GetObject().GetComponentInChildren<Rigidbody>(Inactive::Include)->GetTransform();
}

// A character that comes back from its pool stands, however it left.
void RagdollController::OnEnable() {
    _ragdoll->StandUp();
    _animator->SetEnabled(true);
}

// ---- falling

void RagdollController::Hit(const vec3& position, const vec3& direction, float force, float radius) {
    // Ends a blend that is still under way; it would go on writing poses to bones that are now
    // falling.
    StopSequence(_gettingUp);
    OnAbleChanged.Raise(true);
    _ragdoll->Fall();
    // With y set to 1 the vector can't have zero length. A flat direction of length 1 rises at 45
    // degrees; one of length 3, at about 18.
    AddForce(position, Normalize(vec3(direction.x, 1, direction.z)) * force, radius);  // every push lifts
    OnHitted.Raise();
    if (isRecoverable) _gettingUp = StartSequence(LieAndStandUp());
}

void RagdollController::Kill(const vec3& position, const vec3& direction, float force, float radius) {
    Hit(position, direction, force, radius);
    OnKilled.Raise();
}

void RagdollController::AddForce(const vec3& position, const vec3& impulse, float radius) const {
    Rigidbody* nearest = nullptr;
    float least = std::numeric_limits<float>::infinity();
    std::vector<Rigidbody*> inRange;
    for (Rigidbody* body : _ragdoll->GetObject().GetComponentsInChildren<Rigidbody>()) {
        const auto* collider = body->GetComponent<Collider>();
        const float distance =
            glm::distance(collider ? collider->GetBounds().ClosestPoint(position) : body->GetCenterOfMass(), position);
        if (distance < least) nearest = body, least = distance;
        if (distance <= radius) inRange.push_back(body);
    }
    // The nearest body gets the whole push on top of its share: with an impulse of 12 and three
    // bodies in range, two get 4 and the nearest 16. With none in range it still gets 12.
    for (Rigidbody* body : inRange) body->AddImpulse(impulse / static_cast<float>(inRange.size()));
    if (nearest) nearest->AddImpulse(impulse);
}

// ---- getting up

Task<> RagdollController::LieAndStandUp() {
    co_await Seconds(timeOut);
    co_await GetUp();
}

void RagdollController::StandUp() {
    StopSequence(_gettingUp);
    _gettingUp = StartSequence(GetUp());
}

// GetUp pairs two such poses by index, so the bodies have to come in the same order both times.
std::vector<RagdollController::Bone> RagdollController::ReadPose() const {
    std::vector<Bone> pose;
    for (const Rigidbody* body : _ragdoll->GetObject().GetComponentsInChildren<Rigidbody>()) {
        Transform& transform = body->GetTransform();
        pose.push_back({&transform, transform.GetLocalPosition(), transform.GetLocalRotation()});
    }
    return pose;
}

// Below the hips, along the body. The hips stay where they are.
void RagdollController::PlaceRoot(bool isOnFace) const {
    constexpr float LongestFall = 10;
    // The hips lie below the root and would move along with it, so their world pose is kept and
    // put back at the end.
    const vec3 position = _hips->GetPosition();
    const quat rotation = _hips->GetRotation();
    vec3 along = _hips->GetUp();
    along.y = 0;
    const auto ground = PhysicsWorld::Current().RayCast({position, -WorldUp}, LongestFall, groundLayerMask);
    if (ground) GetTransform().SetPosition(ground->point);
    GetTransform().SetRotation(LookRotation(Normalize(isOnFace ? along : -along)));
    _hips->SetPositionAndRotation(position, rotation);
}

Task<> RagdollController::GetUp() {
    constexpr float BlendSeconds = 0.5f;
    OnAbleChanged.Raise(false);
    const bool isOnFace = _hips->GetForward().y < 0;
    // The root moves before the pose is read, since the hips' local values change with it.
    PlaceRoot(isOnFace);
    const std::vector<Bone> fallen = ReadPose();
    _ragdoll->StandUp();
    _animator->Play(isOnFace ? _backwardState : _forwardState);
    // A step of no time puts the start of the state onto the bones, so that ReadPose gets the pose
    // to blend to. The animator is then off until the end, or it would overwrite the blend.
    _animator->Advance(0);
    const std::vector<Bone> risen = ReadPose();
    _animator->SetEnabled(false);
    // The first pass has part 0 and restores the fallen pose before a frame goes by, so the risen
    // one isn't seen early. After 0.25 seconds the curve is asked for 0.5.
    for (float time = 0; time < BlendSeconds; time += Clock::Current().GetDelta()) {
        const float part = SmoothStep(time / BlendSeconds);
        for (size_t i = 0; i < fallen.size(); ++i) {
            fallen[i].transform->SetLocalPosition(Lerp(fallen[i].position, risen[i].position, part));
            fallen[i].transform->SetLocalRotation(Slerp(fallen[i].rotation, risen[i].rotation, part));
        }
        co_await NextFrame();
    }
    _animator->SetEnabled(true);
}

// ---- DismembermentController

void DismembermentController::Describe(Fields<DismembermentController>& fields) {
    FIELDS(force, torqueForce, variants);
}
void DismembermentController::MemberVariant::Describe(Fields<MemberVariant>& fields) { FIELDS(view, pieces); }

void DismembermentController::Execute() {
    Random& random = Random::Current();
    // The pick may be the first variant too; hiding that one before showing the chosen one keeps
    // it visible then. The list must not be empty.
    const MemberVariant& chosen = random.Pick(variants);
    variants.front().view->SetActive(false);
    chosen.view->SetActive(true);
    for (const Ref<Rigidbody>& piece : chosen.pieces) {
        // An earlier run leaves the piece where it flew, so it goes back to its bone first. It
        // stops being kinematic before the impulses, which don't move a kinematic body.
        piece->GetTransform().SetLocalPosition(vec3(0));
        piece->GetTransform().SetLocalRotation(NoRotation);
        piece->GetObject().SetActive(true);
        piece->SetKinematic(false);
        const glm::vec2 aside = random.InsideUnitCircle();
        // The sideways part is at most as long as the upward one, so pieces leave at 45 degrees or
        // steeper: aside (0.6, 0.8) with force 5 gives (3, 5, 4).
        piece->AddImpulse((vec3(aside.x, 0, aside.y) + WorldUp) * force);
        piece->AddTorqueImpulse(random.InsideUnitSphere() * torqueForce);
    }
}

void DismembermentController::Reset() {
    for (const MemberVariant& variant : variants) {
        variant.view->SetActive(&variant == &variants.front());
        for (const Ref<Rigidbody>& piece : variant.pieces) {
            piece->SetKinematic(true);
            piece->GetObject().SetActive(false);
        }
    }
}

// ---- handlers

// Away from the attacker; backwards when nobody is known.
static vec3 GetDirection(const IAttributable& unit) {
    const auto own = unit.GetValue<ParametersTag, AttackerAttribute>();
    const auto attack = unit.GetValue<VariablesTag, LastAttackAttribute>();
    const auto attacker = attack ? attack->GetValue<DynamicsTag, AttackerAttribute>() : Ref<ICombatTarget>();
    return attacker ? own->CenterPosition() - attacker->CenterPosition() : -own->GetTransform().GetForward();
}

void RagdollHitHandler::Describe(Fields<RagdollHitHandler>& fields) { FIELDS(_ragdollController, _knockbackForce); }

void RagdollHitHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& lastAttack = _attributable->GetOrAddAttribute<VariablesTag, LastAttackAttribute>();
    WhileEnabled(lastAttack.OnValueChanged.Subscribe([this](const std::shared_ptr<AttackData>& attack) {
        if (!attack || attack->GetValue<DynamicsTag, DamageAttribute>() <= 0 ||
            _attributable->ContainAttribute<EffectsTag, DeathAttribute>())
            return;
        // With a radius of 0 just the nearest body is pushed, apart from those whose bounds
        // contain the point.
        _ragdollController->Hit(GetTransform().GetPosition(), GetDirection(*_attributable), _knockbackForce, 0);
    }));
}

void RagdollDeathHandler::Describe(Fields<RagdollDeathHandler>& fields) {
    FIELDS(_ragdollController, _dismembermentController, _knockbackForce);
}

void RagdollDeathHandler::Kill() {
    _ragdollController->Kill(GetTransform().GetPosition(), GetDirection(*_attributable), _knockbackForce, 1);
    if (_dismembermentController) _dismembermentController->Execute();
}

}  // namespace game

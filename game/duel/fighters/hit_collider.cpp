/*
 * A strike is first turned into damage for this body part, then counted for the player if the
 * opponent was struck, and then passed to the enabled receiver on the fighter. When the receiver
 * knocks him out, it calls back into ApplyForce, which uses the parameters that Hitted has stored
 * just before. A knockout of the opponent ends with sounds, plaques and vibration.
 */
#include "game/duel/fighters/hit_collider.h"

#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/duel/turns/cartridges.h"
#include "game/duel/view/camera_shaking.h"
#include "game/duel/view/hit_particle.h"
#include "game/duel/view/time_light_control.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/device/haptic.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game::Legacy {

REGISTER(HitCollider)
void HitCollider::Describe(Fields<HitCollider>& fields) {
    FIELDS(_part, _vfxDamageKey, targetRigidbody, yawRigidbody, yawTorqueMultiplier, maxSideLever, maxYawTorqueImpulse);
}

void HitCollider::Construct(Needs needs, FactoriesManager& factories) {
    needs(_tokensManager, _dataManager);
    _vfxFactory = &factories.GetFactory<VFXFactory>();
}

void HitCollider::OnStart() {
    _fighter = GetObject().GetComponentInParents<Unit>();
    // What is set in the content wins over the search. The body to turn is settled last, because
    // it falls back on the result for the body to push.
    if (!targetRigidbody) targetRigidbody = GetObject().GetComponentInParents<Rigidbody>();
    if (!yawRigidbody) yawRigidbody = targetRigidbody;
}

// ---- a hit

static IBodyHitReceiver* FindReceiver(const SceneObject& fighter) {
    for (const auto& component : fighter.GetComponents())
        if (auto* receiver = Cast<IBodyHitReceiver>(component.get()); receiver && component->IsEnabled())
            return receiver;
    return nullptr;
}

void HitCollider::Hitted(const RayHit& hit, float impactForce, const std::shared_ptr<AttackData>& attackData,
                         bool knockOut, CollectableType collectableType) {
    IBodyHitReceiver* receiver = FindReceiver(_fighter->GetObject());
    // Without an enabled receiver the hit has no effect at all: no damage is written, counted or
    // shown.
    if (!receiver) return;
    // This must precede OnBodyHit, because both the damage in the attack and the impact force for
    // the fall come from here.
    _hitParameters = attackData->HitBodyPart(_part, _fighter->GetValue<CharacteristicsTag, HealthAttribute>());
    // Read before the receiver runs, since that may raise the damage to the full health. The
    // tokens thus count what the hit itself did.
    const int damage = ToInteger(attackData->GetValue<DynamicsTag, DamageAttribute>());
    const bool isOpponent = _fighter->IsEnemy();
    if (isOpponent) {
        _tokensManager->RegisterToken(Constants::DealDamage, damage);
        if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
            statistics->RegisterHitType(collectableType);
    }
    ShowImpact(hit.point, hit.normal).Forget();
    receiver->OnBodyHit(*this, hit, impactForce, attackData, knockOut);
    if (!isOpponent) return;
    if (IsCartridge(collectableType)) _tokensManager->RegisterToken(GetCartridge(collectableType).damageToken, damage);
    if (knockOut) Cheer(hit, GetCartridge(collectableType).ammo);
}

// The vectors are taken by value, because the task can go on after the caller's hit is gone.
Task<> HitCollider::ShowImpact(vec3 point, vec3 normal) {
    const VFXInstance* effect = co_await _vfxFactory->SpawnVFX(_vfxDamageKey, point);
    if (effect) effect->GetTransform().SetRotation(LookRotation(normal));
}

void HitCollider::Cheer(const RayHit& hit, AmmoType ammo) const {
    HitParticle* plaques = HitParticle::Instance();
    // The head returns with a vibration of its own. The other parts go on to the common one at the
    // end, also those without a case here.
    switch (_part) {
        case BodyPart::Head:
            if (plaques) plaques->HeadShot(hit, ammo);
            if (auto* time = TimeLightControl::Instance()) time->HeadShot();
            AudioManager::Play("Coins");
            AudioManager::Play("SlowMo");
            return Haptic::HitHead();
        case BodyPart::Chest:
        case BodyPart::Spine:
        case BodyPart::Root:
            if (plaques) plaques->ChestShot(hit, ammo);
            AudioManager::Play("Coins");
            break;
        case BodyPart::Arm:
        case BodyPart::Elbow:
        case BodyPart::Hip:
        case BodyPart::Knee:
            if (plaques) plaques->LimbShot(_part == BodyPart::Arm || _part == BodyPart::Elbow, ammo);
            break;
    }
    Haptic::Hit();
}

// ---- the fall

void HitCollider::ApplyForce(const RayHit& hit, float impactForce) {
    constexpr float Onward = 1.5f, Inward = 3, Upward = 2;
    const bool isHead = _part == BodyPart::Head;
    AudioManager::Play(isHead ? "Hit_HeadHit" : "Hit_BodyHit");
    if (!_fighter->IsEnemy()) CameraShaking::Shake(isHead ? 0 : 1);
    // Sound and shaking come before this check, so they don't depend on a body. Behind it
    // yawRigidbody is set too, because OnStart falls back on this one.
    if (!targetRigidbody) return;
    const vec3 onward = _fighter->IsEnemy() ? WorldForward : -WorldForward;
    // The normal points out of the surface, so subtracting it pushes inward. An opponent struck
    // with a normal of -WorldForward gets 1.5 + 3 = 4.5 along WorldForward and 2 upward, before
    // the force is multiplied in.
    const vec3 push = onward * Onward - hit.normal * Inward + WorldUp * Upward;
    targetRigidbody->AddImpulseAt(push * (impactForce * _hitParameters.ImpactForce), hit.point);
    Twist(*yawRigidbody, hit.point, impactForce);
}

void HitCollider::Twist(Rigidbody& body, const vec3& point, float impactForce) const {
    constexpr float NearMiddle = 0.001f;
    // The signed distance of the hit from the centre of mass, measured along the body's right. Its
    // sign picks the direction of the turn.
    const float lever = glm::dot(point - body.GetCenterOfMass(), body.GetTransform().GetRight());
    if (std::abs(lever) < NearMiddle) return;
    // With the default 0.8 and 0.25, a force of 10 that strikes 0.1 beside the middle gives 0.8 *
    // 10 * 0.4 = 3.2. From 0.25 outward it stays at 8. The lower bound keeps a maxSideLever of 0
    // from dividing by zero.
    float impulse = yawTorqueMultiplier * impactForce * Clamp01(std::abs(lever) / std::max(maxSideLever, 0.0001f));
    if (maxYawTorqueImpulse > 0) impulse = std::min(impulse, maxYawTorqueImpulse);
    body.AddTorqueImpulse(body.GetTransform().GetUp() * (lever < 0 ? -impulse : impulse));
}

}  // namespace game::Legacy

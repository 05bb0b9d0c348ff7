/*
 * Turns the hits that a detector reports into damage and, if so configured, into the projectile's
 * death. Each enabling starts a new flight with an empty list of receivers.
 */
#include "game/figures/projectiles/projectile_damage_provider.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/effects.h"
#include "game/figures/projectiles/collision_detectors.h"

namespace game {

REGISTER(ProjectileDamageProvider)
void ProjectileDamageProvider::Describe(Fields<ProjectileDamageProvider>& fields) {
    FIELDS(_collisionDetector, _diesOnHit);
}

void ProjectileDamageProvider::OnEnable() {
    _hitReceivers.clear();
    WhileEnabled(
        _collisionDetector->OnCollisionDetected.Subscribe([this](const ColliderHit& hit) { HandleCollision(hit); }));
}

void ProjectileDamageProvider::HandleCollision(const ColliderHit& hit) {
    IAttributable& projectile = *Source();
    // One sweep can report several hits, so those after the deadly one are dropped here.
    if (!hit.Collider || (_diesOnHit && HasAnyEffect<DeathAttribute>(projectile))) return;
    auto* receiver = hit.Collider->GetObject().GetComponentInParents<IDamageReceiver>();
    const ICombatTarget* target = receiver ? receiver->Target() : nullptr;
    // Returning here also skips the death mark, so the projectile flies on through its shooter.
    if (target && projectile.GetValue<VariablesTag, AttackerAttribute>() == target) return;

    // A receiver without a target has no death mark to look for and counts as alive.
    const bool isAlive = receiver && !(target && HasAnyEffect<DeathAttribute>(target->Attributable()));
    // Receivers are compared, not colliders, so a figure with several colliders is hurt once, even
    // if later sweeps report it again.
    if (isAlive && std::ranges::find(_hitReceivers, receiver, &Ref<IDamageReceiver>::Get) == _hitReceivers.end()) {
        _hitReceivers.emplace_back(receiver);
        receiver->ReceiveDamage(_characteristicsManager->GetBasicDamageData(*this, *receiver, 1));
    }
    if (_diesOnHit) projectile.AddAttribute<EffectsTag, DeathAttribute>();
}

}  // namespace game

/*
 * Spawns visual effects for damage to a unit, for a decal at a spawn point and for a projectile's
 * impact. The handlers choose a contract at random from an authored list, wait until the assets
 * manager delivers the instance, and only then put it in its place. Damage effects are also
 * limited by a cooldown, and impact effects depend on the material that was struck.
 */
#include "game/figures/hit_effects/hit_vfx_handlers.h"

#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/projectiles/collision_detectors.h"
#include "game/services/assets/assets_manager.h"

namespace game {
REGISTER(DamageVFXHandler)
REGISTER(DeathDecalVFXHandler)
REGISTER(ProjectileImpactVFXHandler)

static const VFXContracts::value_type& PickAny(const VFXContracts& contracts) {
    // Nothing can be picked from an empty list. DamageVFXHandler tests for one beforehand and
    // spawns nothing; the other callers get the error.
    if (contracts.empty()) throw std::runtime_error("a list of effects is empty");
    return Random::Current().looks.Pick(contracts);
}

Task<VFXInstance*> SpawnAny(AssetsManager& assets, const VFXContracts& contracts) {
    // One pick serves both calls below; a second pick could fetch another effect than the one that
    // was queued.
    const auto& contract = PickAny(contracts);
    assets.EnqueueContract(contract);
    return assets.GetAsset(contract);
}

// ---- DamageVFXHandler

void DamageVFXHandler::Describe(Fields<DamageVFXHandler>& fields) {
    FIELDS(_spawnPoint, _vfxContracts, _spawnCoolDown);
}

void DamageVFXHandler::OnEnable() {
    AttributeHandler::OnEnable();
    // The attribute is added when it is missing, so that the handler can subscribe before the
    // first attack.
    const auto& lastAttack = _attributable->GetOrAddAttribute<VariablesTag, LastAttackAttribute>();
    WhileEnabled(lastAttack.OnValueChanged.Subscribe([this](const auto& attack) { HandleDamageTaking(attack.get()); }));
}

void DamageVFXHandler::OnUpdate() { _coolDown.Tick(Clock::Current().GetDelta()); }

void DamageVFXHandler::HandleDamageTaking(const AttackData* attack) {
    // A null attack or one without damage ends the test before the cooldown is asked.
    if (attack && attack->GetValue<DynamicsTag, DamageAttribute>() > 0 && _coolDown.Check(_spawnCoolDown))
        SpawnDamageEffect().Forget();
}

// The offset is half the unit's radius toward the attacker, or ahead when there is none.
vec3 DamageVFXHandler::GetOffset() const {
    const auto own = _attributable->GetValue<ParametersTag, AttackerAttribute>();
    const vec3 center = own ? own->CenterPosition() : _spawnPoint->GetPosition();
    const vec3 forward = (own ? own->GetTransform() : *_spawnPoint).GetForward();
    const auto attacker = GetLastAttacker(*_attributable);
    const vec3 direction = Normalize(attacker ? attacker->CenterPosition() - center : forward);
    // A radius of 0.6 gives an offset of 0.3; without an AttackerAttribute of its own, the unit
    // counts as having a radius of 1, which gives 0.5.
    return direction * (own ? own->Radius() : 1) * 0.5f;
}

Task<> DamageVFXHandler::SpawnDamageEffect() {
    if (_vfxContracts.empty()) co_return;
    // The direction is fixed before the wait, so it belongs to this hit even if another attacker
    // strikes meanwhile. The spawn point is read afterwards, so the effect appears where the unit
    // is by then.
    const vec3 offset = GetOffset();
    const Ref<VFXInstance> effect = co_await SpawnAny(*_assetsManager, _vfxContracts);
    effect->GetTransform().SetPositionAndRotation(_spawnPoint->GetPosition() + offset, _spawnPoint->GetRotation());
}

// ---- DeathDecalVFXHandler

void DeathDecalVFXHandler::Describe(Fields<DeathDecalVFXHandler>& fields) { FIELDS(_spawnPoint, _decalContracts); }

Task<> DeathDecalVFXHandler::SpawnDamageEffect() {
    const Ref<VFXInstance> decal = co_await _assetsManager->GetAsset(PickAny(_decalContracts));
    // Only the position is set; the decal keeps the rotation it came with.
    decal->GetTransform().SetPosition(_spawnPoint->GetPosition());
}

// ---- ProjectileImpactVFXHandler

void ProjectileImpactVFXHandler::Describe(Fields<ProjectileImpactVFXHandler>& fields) {
    FIELDS(_collisionDetector, _vfxContracts);
}

void ProjectileImpactVFXHandler::MaterialEffects::Describe(Fields<MaterialEffects>& fields) {
    FIELDS(material, effects);
}

void ProjectileImpactVFXHandler::OnEnable() {
    // A detector that was set beforehand wins over the one on the same object.
    if (!_collisionDetector) _collisionDetector = GetComponent<ProjectileCollisionDetector>();
    WhileEnabled(_collisionDetector->OnCollisionDetected.Subscribe(
        [this](const ColliderHit& hit) { HandleCollision(hit).Forget(); }));
}

// The hit is taken by value, because the task can outlive the event's reference to it.
Task<> ProjectileImpactVFXHandler::HandleCollision(ColliderHit hit) {
    const PhysicsMaterial* material = hit.Collider ? hit.Collider->GetMaterial() : nullptr;
    const auto entry = std::ranges::find_if(_vfxContracts, [&](const auto& each) { return each.material == material; });
    // Without the test for null, a hit without a material would match an entry whose material is
    // unset. If two entries name the same material, the first one is used.
    if (!material || entry == _vfxContracts.end()) co_return;
    const Ref<VFXInstance> effect = co_await SpawnAny(*_assetsManager, entry->effects);
    effect->GetTransform().SetPositionAndRotation(hit.HitPoint, LookRotation(hit.HitNormal));
}

}  // namespace game

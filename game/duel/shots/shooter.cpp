/*
 * Gives the shooters the steps of a shot that they share: spawning a round with its trail,
 * remembering its path, tracing what lies on its line and building the attack. A derived class
 * calls Spawn, gets a path id from Bullets and passes it to Keep. The map from ids to shots then
 * links later events of Bullets to the right shooter: an id that it does not hold is ignored, and
 * one that it holds goes on to FliesUp or BreakThrough.
 */
#include "game/duel/shots/shooter.h"

#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/layers.h"
#include "game/duel/game_manager.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/shots/shot.h"
#include "game/figures/devices/device.h"
#include "game/figures/projectiles/projectiles_factory.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/factories/factories_manager.h"
#include "game/walls/object_to_hit.h"

namespace game::Legacy {

REGISTER(Shooter)
void Shooter::Describe(Fields<Shooter>& fields) { FIELDS(_shotParticleKey, _trailKey, _enemyTrailKey); }

void Shooter::Construct(Needs needs, FactoriesManager& factoriesManager) {
    needs(_characteristicsManager, _gameManager);
    _projectilesFactory = &factoriesManager.GetFactory<ProjectilesFactory>();
    _vfxFactory = &factoriesManager.GetFactory<VFXFactory>();
}

void Shooter::OnEnable() {
    _bullets = GetComponent<Bullets>();
    WhileEnabled(_bullets->OnFliesUp.Subscribe([this](int32_t id, const vec3& position) {
        if (Owns(id)) FliesUp(id, position);
    }));
    WhileEnabled(_bullets->OnTargetHitted.Subscribe(
        [this](int32_t id, const Ray& ray, Projectile& projectile) { TargetHitted(id, ray, projectile); }));
}

// ---- shooting

vec3 Shooter::GetSpreadDirectionSimple(const vec3& base, float spread) {
    const vec2 stray = Random::Current().InsideUnitCircle() * spread;
    // The two cross products give unit vectors across the base, so the stray is equally wide in
    // each direction. The base must not run along WorldUp, where the first product has no length.
    const vec3 right = Normalize(glm::cross(base, WorldUp));
    return base + right * stray.x + Normalize(glm::cross(right, base)) * stray.y;
}

// The arguments are copies because they have to last through both waits.
Task<ShellData> Shooter::Spawn(Contract contract, std::shared_ptr<const Shot> shot, Ray ray, vec3 finish) {
    constexpr vec3 BelowTheEye{0, -0.1f, 0};
    // Only the start is lowered, not the finish, so the round closes in on the aimed line as it
    // flies.
    const vec3 start = ray.origin + BelowTheEye;
    // The trail comes a frame before the round flies, so that it begins at the start.
    const Ref<VFXInstance> trail = co_await _vfxFactory->SpawnVFX(shot->IsPlayers ? _trailKey : _enemyTrailKey, start);
    Projectile* projectile = co_await _projectilesFactory->SpawnProjectile(contract, shot->Device.Get(), start, finish,
                                                                           LookRotation(ray.direction));
    co_return ShellData{start, finish, projectile, trail};
}

void Shooter::Keep(int32_t id, std::shared_ptr<Shot> shot, const ShellData& shell) {
    _activeAmmo[id] = std::move(shot);
    _bullets->AttachTrail(id, shell.Trail.Get());
}

void Shooter::ShowMuzzleFlash(const Shot& shot) const {
    constexpr float Size = 4;  // The player has to see it from the other side of the range.
    const auto* muzzle = shot.Device ? shot.Device->GetAttribute<ParametersTag, SpawnPointAttribute>() : nullptr;
    // Without a device, a spawn point attribute or a value in it there is no flash.
    if (muzzle && muzzle->Value()) _vfxFactory->SpawnVFXRotation(_shotParticleKey, *muzzle->Value(), Size).Forget();
}

// ---- hitting

void Shooter::TargetHitted(int32_t id, const Ray& ray, const Projectile& projectile) {
    // The hit may end the turn, and with it all that is remembered of the shot.
    if (const auto* shot = _activeAmmo.Find(id)) BreakThrough(std::shared_ptr(*shot), id, ray, projectile);
}

Shooter::Trace Shooter::TraceLine(std::string_view weapon, int32_t id, const Ray& ray, float length, AtCover atCover) {
    Trace trace;
    const std::vector<RayHit> hits = PhysicsWorld::Current().RayCastAll(ray, length);
    for (const RayHit& hit : hits) {
        // Relies on hits sorted from near to far. A body ends the walk, so cover behind it does
        // not count.
        if (hit.layer == BodyLayer) {
            trace.bodyHit = hit;
            break;
        }
        // With GoOn, the first cover is kept and the walk continues only to find a body behind it.
        if (trace.cover) continue;
        trace.cover = hit.object->GetComponent<IObjectToHit>();
        // An object without IObjectToHit does not stop the round.
        if (!trace.cover) continue;
        trace.coverHit = hit;
        if (atCover == AtCover::Stop) break;
    }
    // A distance of 2.5 metres is logged as 2500, and a missing hit as -1.
    const auto toMillimetres = [](const auto& hit) { return hit ? RoundToInteger(hit->distance * 1000) : -1; };
    Log::Info(
        Format("[SupportDiagnostics][WallHitTrace] weapon={0} projectile={1} allHits={2} wall={3} enemy={4} "
               "wallDistanceMm={5} enemyDistanceMm={6}",
               weapon, id, hits.size(), trace.coverHit.has_value(), trace.bodyHit.has_value(),
               toMillimetres(trace.coverHit), toMillimetres(trace.bodyHit)));
    return trace;
}

std::shared_ptr<AttackData> MakeAttack(CharacteristicsManager& characteristicsManager, const Shot& shot,
                                       const Projectile& projectile, float damageMultiplier) {
    const auto target = projectile.GetValue<VariablesTag, CombatTargetAttribute>();
    // The receiver is found through the target stored on the projectile, not through what the ray
    // has hit.
    const auto receiver = target ? target->Attributable().GetValue<ParametersTag, DamageReceiverAttribute>() : nullptr;
    auto* provider = projectile.GetComponent<AutoDamageProvider>();
    if (!receiver || !provider) throw std::runtime_error("a shot hits, but nobody is there to deal or take its damage");
    auto attack = characteristicsManager.GetBasicDamageData(*provider, *receiver, damageMultiplier);
    // Each attack gets a new attribute of its own from weaponSlot.
    attack->AddAttribute(TypeOf<VariablesTag>(), {static_cast<Attribute*>(shot.Kind.weaponSlot.create()), Retirer{}});
    return attack;
}

}  // namespace game::Legacy

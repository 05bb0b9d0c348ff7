/*
 * Fires the rockets of a shot one after another, and settles what each of them does when its path
 * meets something. Bullets moves the rockets and reports back through FliesUp and BreakThrough. A
 * body on the line is hurt directly, while cover takes the hit and gets an explosion that grows
 * until it hurts somebody or reaches its full size. The volley and its explosions share one Shot,
 * so HitsDone counts them all against one DamagingHitsLimit.
 */
#include "game/duel/shots/missile.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/game_manager.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/shots/shot.h"
#include "game/figures/devices/device.h"
#include "game/figures/projectiles/projectile.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/assets/assets_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/wall_shot.h"

namespace game::Legacy {

REGISTER(Missile)
void Missile::Describe(Fields<Missile>& fields) {
    FIELDS(_missileHitParticleKey, _explosion, _projectileABTest, _shotSoundKey, _flySoundKey, _hitSoundKey);
}

void Missile::OnEnable() {
    // Sets _bullets and subscribes to its events, without which FliesUp and BreakThrough would not
    // be called.
    Shooter::OnEnable();
    _assetsManager->PreloadAsset(_projectileABTest).Forget();
}

vec2 Missile::Recoil() { return {Random::Current().Range(-0.15f, 0.15f), 0.25f}; }

Task<> Missile::Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) {
    constexpr double Pause = 0.05;  // seconds
    const auto shot = std::make_shared<Shot>(CollectableType::Missile, device);
    for (int32_t i = 0; i < shot->BulletsPerShot; ++i) {
        // The stray grows with the distance: at a spread of 0.02 a rocket ends up to 5 metres off
        // the line after 250.
        const vec3 end = ray.origin + GetSpreadDirectionSimple(ray.direction, shot->Spread()) * MaxDistance;
        const ShellData missile = co_await Spawn(_projectileABTest, shot, ray, end);
        // Nothing is awaited between AddNewPath and Keep, because events for an id that is not
        // kept yet are dropped.
        Keep(_bullets->AddNewPath(target, missile.Projectile.Get(), true, shot->Kind.ammo, missile.Point0, end,
                                  deltaTarget, shot->ProjectileSpeed),
             shot, missile);
        AudioManager::Play(_shotSoundKey);
        ShowMuzzleFlash(*shot);
        _gameManager->RegisterWallShot(vec3(0));
        co_await Seconds(Pause);
    }
}

void Missile::FliesUp(int32_t, const vec3&) { _flySoundAudioPlayers.push_back(AudioManager::Play(_flySoundKey)); }

void Missile::BreakThrough(const std::shared_ptr<Shot>& shot, int32_t id, const Ray& ray,
                           const Projectile& projectile) {
    // The trace ends at cover, so it returns cover or a body, never both.
    const Trace trace = TraceLine("Missile", id, ray, MaxDistance, AtCover::Stop);
    if (trace.cover)
        HitCover(shot, trace, ray.direction, projectile);
    else if (trace.bodyHit)
        HitBody(*shot, *trace.bodyHit, ray.direction, projectile);
    AudioManager::Play(_hitSoundKey);
    for (const PlayedSound& sound : std::exchange(_flySoundAudioPlayers, {})) sound.Stop();
}

void Missile::HitCover(const std::shared_ptr<Shot>& shot, const Trace& trace, const vec3& direction,
                       const Projectile& projectile) {
    const RayHit& hit = *trace.coverHit;
    float multiplier = 1;
    if (WallFeature::IsEnabled()) {
        WallShot::Begin(&projectile, shot->Kind.wallWeapon);
        multiplier = WallShot::DamageMultiplierSingle(trace.cover);
    }
    // A multiplier of 0.6 gets the last level, and a multiplier of 1, which is also what remains
    // when the feature is off, gets 0.
    const int32_t wallLevel = multiplier < 1 ? WallDamageReduction::LastLevel() : 0;
    trace.cover->Hit(hit, direction, shot->ImpactRadius, shot->ImpactForce);
    ShowHit(hit.point, direction).Forget();

    SceneObject& area = SceneObject::Instantiate(_explosion->GetObject(), *GetObject().GetScene());
    area.GetTransform().SetPosition(hit.point);
    _activeExplosions.emplace_back(area.GetComponent<ExplosionAreaEffect>());
    _activeExplosions.back()->Activate(projectile, shot->ImpactForce, multiplier, shot, wallLevel);
}

void Missile::HitBody(Shot& shot, const RayHit& hit, const vec3& direction, const Projectile& projectile) {
    auto* part = hit.object->GetComponent<HitCollider>();
    if (!part) return;
    const auto attack = MakeAttack(*_characteristicsManager, shot, projectile, 1);
    WallShot::MarkReduction(0, 0);
    // With a limit of 2, the first and second hits do damage, while a third only shows its effect.
    if (shot.HitsDone < shot.DamagingHitsLimit) part->Hitted(hit, shot.ImpactForce, attack, true, shot.Type);
    // The log call also does the counting, so removing it would lift the limit on hits.
    Log::Info(Format("Missile Hits done: {0}/{1}", ++shot.HitsDone, shot.DamagingHitsLimit));
    ShowHit(hit.point, direction).Forget();
}

Task<> Missile::ShowHit(vec3 point, vec3 direction) {
    const VFXInstance* effect = co_await _vfxFactory->SpawnVFX(_missileHitParticleKey, point);
    if (effect) effect->GetTransform().SetLocalRotation(LookRotation(glm::cross(WorldRight, direction)));
}

bool Missile::HasActiveExplosions() {
    std::erase_if(_activeExplosions, [](const auto& area) { return !area || !area->GetObject().IsActive(); });
    return !_activeExplosions.empty();
}

// ---- the explosion

REGISTER(ExplosionAreaEffect)
void ExplosionAreaEffect::Describe(Fields<ExplosionAreaEffect>& fields) { FIELDS(targetLayer); }

void ExplosionAreaEffect::Activate(const Projectile& projectile, float force, float damageMultiplier,
                                   std::shared_ptr<Shot> shot, int32_t wallLevel) {
    _force = force;
    _damageMultiplier = damageMultiplier;
    _shot = std::move(shot);
    _wallLevel = wallLevel;
    StartSequence(Grow());  // first, so that the area ends even if no attack can be made
    // If this throws, _attack stays null and OnTriggerEnter ignores each contact.
    _attack = MakeAttack(*_characteristicsManager, *_shot, projectile, damageMultiplier);
}

Task<> ExplosionAreaEffect::Grow() {
    constexpr float Growth = 0.5f;  // metres in each step
    // From a scale of 1 and with an AOERadius of 3 it takes four steps. The wait after each one
    // gives physics a step at the new size, the last included, before the area is destroyed.
    while (!_unitTouched && GetTransform().GetLocalScale().x < _shot->AOERadius) {
        GetTransform().SetLocalScale(GetTransform().GetLocalScale() + Growth);
        co_await FixedStep();
    }
    GetObject().Destroy();
}

void ExplosionAreaEffect::OnTriggerEnter(Collider& other) {
    auto* part = other.GetComponent<HitCollider>();
    if (_unitTouched || !part || !_attack) return;
    const vec3 center = GetTransform().GetPosition();
    const Ray ray{center, Normalize(other.GetTransform().GetPosition() - center)};
    // Without a hit there is no distance, so nobody is hurt and the area keeps growing.
    const auto hit = PhysicsWorld::Current().RayCast(ray, PhysicsWorld::Endless, targetLayer);
    if (!hit) return;
    // The force falls with distance, but closer than a metre it stays whole: 10 becomes 5 at 2
    // metres and remains 10 at 0.4.
    _force /= std::max(hit->distance, 1.f);
    if (_shot->HitsDone >= _shot->DamagingHitsLimit) return;

    WallShot::MarkReduction(1 - _damageMultiplier, _wallLevel);
    part->Hitted(*hit, _force, _attack, true, _shot->Type);
    // Raises HitsDone as well, as the log call in HitBody does.
    Log::Info(Format("Explosion hit {0} hits done {1}/{2}", hit->object->GetName(), ++_shot->HitsDone,
                     _shot->DamagingHitsLimit));
    // Ends Grow at its next check, and keeps the area from hurting a second part of the same or
    // another fighter.
    _unitTouched = true;
}

}  // namespace game::Legacy

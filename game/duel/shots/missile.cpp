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
#include "game/items/equipment/equipment_attributes.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/presentation/vfx_factory.h"
#include "game/services/assets/assets_manager.h"
#include "game/units/devices/device.h"
#include "game/units/projectiles/projectile.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/wall_shot.h"

namespace game::Legacy {

REGISTER(Missile)
void Missile::Describe(Fields<Missile>& fields) {
    FIELDS(_missileHitParticleKey, _explosion, _projectileABTest, _shotSoundKey, _flySoundKey, _hitSoundKey);
}

static std::shared_ptr<AttackData> MakeRocketAttack(CharacteristicsManager& characteristicsManager,
                                                    const Projectile& projectile, float damageMultiplier) {
    auto attack = MakeAttack(characteristicsManager, projectile, damageMultiplier);
    attack->AddAttribute<VariablesTag, RocketWeaponAttribute>();
    return attack;
}

void Missile::OnEnable() {
    Shooter::OnEnable();
    _assetsManager->PreloadAsset(_projectileABTest).Forget();
}

vec2 Missile::Recoil() { return {Random::Current().Range(-0.15f, 0.15f), 0.25f}; }

Task<> Missile::Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) {
    constexpr float UsualRadius = 5;  // metres
    constexpr double Pause = 0.05;    // seconds
    SetProjectileCharacteristics(device);
    _aoeRadius = device->GetValue<CharacteristicsTag, AOERadiusAttribute>(UsualRadius);
    _hitsDone = 0;
    for (int32_t i = 0; i < _bulletsPerShot; ++i) {
        const vec3 end = ray.origin + GetSpreadDirectionSimple(ray.direction, GetSpread()) * MaxDistance;
        const ShellData missile = co_await Spawn(_projectileABTest, ray, end);
        Keep(_bullets->AddNewPath(target, missile.Projectile.Get(), true, AmmoType::Missile, missile.Point0, end,
                                  deltaTarget, _projectileSpeed),
             missile);
        AudioManager::Play(_shotSoundKey);
        ShowMuzzleFlash();
        _gameManager->RegisterWallShot(vec3(0));
        co_await Seconds(Pause);
    }
}

void Missile::FliesUp(int32_t, const vec3&) { _flySoundAudioPlayers.push_back(AudioManager::Play(_flySoundKey)); }

void Missile::BreakThrough(int32_t id, const Ray& ray, const Projectile& projectile) {
    const Trace trace = TraceLine("Missile", id, ray, MaxDistance, AtCover::Stop);
    if (trace.cover)
        HitCover(*trace.cover, *trace.coverHit, ray.direction, projectile);
    else if (trace.bodyHit)
        HitBody(*trace.bodyHit, ray.direction, projectile);
    AudioManager::Play(_hitSoundKey);
    for (const PlayedSound& sound : std::exchange(_flySoundAudioPlayers, {})) sound.Stop();
}

void Missile::HitCover(IObjectToHit& cover, const RayHit& hit, const vec3& direction, const Projectile& projectile) {
    float multiplier = 1;
    if (WallFeature::IsEnabled()) {
        WallShot::Begin(&projectile, WallWeapon::Rocket);
        multiplier = WallShot::DamageMultiplierSingle(&cover);
    }
    const int32_t wallLevel = multiplier < 1 ? WallDamageReduction::LastLevel() : 0;
    cover.Hit(hit, direction, _impactRadius, _impactForce);
    ShowHit(hit.point, direction).Forget();

    SceneObject& area = SceneObject::Instantiate(_explosion->GetObject(), *GetObject().GetScene());
    area.GetTransform().SetPosition(hit.point);
    _activeExplosions.emplace_back(area.GetComponent<ExplosionAreaEffect>());
    _activeExplosions.back()->Activate(projectile, _impactForce, multiplier, this, wallLevel);
}

void Missile::HitBody(const RayHit& hit, const vec3& direction, const Projectile& projectile) {
    auto* part = hit.object->GetComponent<HitCollider>();
    if (!part) return;
    const auto attack = MakeRocketAttack(*_characteristicsManager, projectile, 1);
    WallShot::MarkReduction(0, 0);
    if (_hitsDone < _damagingHitsLimit) part->Hitted(hit, _impactForce, attack, true, CollectableType::Missile);
    Log::Info(Format("Missile Hits done: {0}/{1}", ++_hitsDone, _damagingHitsLimit));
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

void ExplosionAreaEffect::Activate(const Projectile& projectile, float force, float damageMultiplier, Missile* missile,
                                   int32_t wallLevel) {
    _force = force;
    _damageMultiplier = damageMultiplier;
    _missile = missile;
    _wallLevel = wallLevel;
    StartSequence(Grow());  // first, so that the area ends even if no attack can be made
    _attack = MakeRocketAttack(*_characteristicsManager, projectile, damageMultiplier);
}

Task<> ExplosionAreaEffect::Grow() {
    constexpr float Growth = 0.5f;  // metres in each step
    if (!_missile) Log::Error("Missile reference is null in ExplosionAreaEffect.");
    while (_missile && !_unitTouched && GetTransform().GetLocalScale().x < _missile->AOERadius()) {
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
    const auto hit = PhysicsWorld::Current().RayCast(ray, PhysicsWorld::Endless, targetLayer);
    if (!hit) return;
    _force /= std::max(hit->distance, 1.f);
    if (!_missile || _missile->HitsDone() >= _missile->DamagingHitsLimit()) return;

    WallShot::MarkReduction(1 - _damageMultiplier, _wallLevel);
    part->Hitted(*hit, _force, _attack, true, CollectableType::Missile);
    _missile->CountHit();
    Log::Info(Format("Explosion hit {0} hits done {1}/{2}", hit->object->GetName(), _missile->HitsDone(),
                     _missile->DamagingHitsLimit()));
    _unitTouched = true;
}

}  // namespace game::Legacy

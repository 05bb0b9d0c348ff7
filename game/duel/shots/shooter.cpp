#include "game/duel/shots/shooter.h"

#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/core/layers.h"
#include "game/core/tags.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/game_manager.h"
#include "game/duel/shots/bullets.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/factories/projectiles_factory.h"
#include "game/services/factories/vfx_factory.h"
#include "game/units/device.h"
#include "game/units/unit_attributes.h"

namespace game::Legacy {

REGISTER(Shooter)
REGISTER(BulletShot)
REGISTER(ShotgunShell)
void Shooter::Describe(Fields<Shooter>& fields) {
    fields("_projectile", &Shooter::_projectile)("_shotSoundKey", &Shooter::_shotSoundKey);
    fields("_flySoundKey", &Shooter::_flySoundKey)("_shotParticleKey", &Shooter::_shotParticleKey);
    fields("_trailKey", &Shooter::_trailKey)("_enemyTrailKey", &Shooter::_enemyTrailKey);
}

Volley::Volley(const Device& weapon)
    : Speed(weapon.GetValue<CharacteristicsTag, MovementSpeedAttribute>()),
      ImpactForce(weapon.GetValue<CharacteristicsTag, ImpactForceAttribute>()),
      ImpactRadius(weapon.GetValue<CharacteristicsTag, ImpactRadiusAttribute>()),
      Spread(weapon.GetValue<CharacteristicsTag, SpreadRadiusAttribute>() / 1000),
      AOERadius(weapon.GetValue<CharacteristicsTag, AOERadiusAttribute>(5)),
      BulletsPerShot(weapon.GetValue<CharacteristicsTag, BulletsPerShotAttribute>()),
      DamagingHitsLimit(weapon.GetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>()) {
    if (Speed <= 0) throw std::runtime_error("the rounds of a weapon without MovementSpeedAttribute never arrive");
}

vec2 Volley::GetStray() const { return Random::Current().InsideUnitCircle() * Spread; }

void Shooter::Construct(GameManager& gameManager, FactoriesManager& factories, CharacteristicsManager& characteristics,
                        AssetsManager& assets) {
    _gameManager = &gameManager;
    _projectilesFactory = &factories.GetFactory<ProjectilesFactory>();
    _vfxFactory = &factories.GetFactory<VFXFactory>();
    _characteristicsManager = &characteristics;
    _assetsManager = &assets;
}

void Shooter::OnEnable() {
    _assetsManager->PreloadAsset(_projectile).Forget();
    for (const std::string& effect : {_shotParticleKey, _trailKey, _enemyTrailKey}) _vfxFactory->PreloadVfx(effect);
}

// ---- shooting

Task<BPath> Shooter::Load(Ray ray, vec2 stray, Device* device, std::shared_ptr<Volley> volley) {
    const vec3 right = Normalize(glm::cross(ray.direction, WorldUp));
    const vec3 up = Normalize(glm::cross(right, ray.direction));
    const vec3 start = ray.origin - vec3(0, 0.1f, 0);
    // It leaves below the eye, and is where the eye looks when it gets to the other fighter.
    constexpr float Range = 195;
    const vec3 aim = ray.origin + Normalize(ray.direction + right * stray.x + up * stray.y) * Range;
    const vec3 finish = start + Normalize(aim - start) * _maxDistance;
    BPath path;
    const bool isEnemy = device->Owner() && device->Owner()->ContainAttribute<ParametersTag, EnemyTypeAttribute>();
    const std::string& trail = isEnemy ? _enemyTrailKey : _trailKey;
    path.Trail = co_await _vfxFactory->SpawnVFX(trail, start);  // a frame before the round flies: it begins here
    path.Projectile =
        co_await _projectilesFactory->SpawnProjectile(_projectile, device, start, finish, LookRotation(ray.direction));
    path.Owner = this;
    path.Shot = std::move(volley);
    path.Path = BPath::BuildStraight(start, finish);
    co_return path;
}

void Shooter::Bang(const Device& device) const {
    AudioManager::Play(_shotSoundKey);
    constexpr float Size = 4;  // the player has to see it from the other side of the range
    const auto* muzzle = device.GetAttribute<ParametersTag, SpawnPointAttribute>();
    if (muzzle && muzzle->Value()) _vfxFactory->SpawnVFXRotation(_shotParticleKey, *muzzle->Value(), Size).Forget();
    _gameManager->RegisterWallShot(vec3(0));  // none yet
}

void Shooter::Launch(BPath path) { GetComponent<Bullets>()->AddNewPath(std::move(path)); }

Task<> BulletShot::Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) {
    BPath path = co_await Load(ray, vec2(0), device, std::make_shared<Volley>(*device));
    path.Target = target;
    path.DeltaTarget = deltaTarget;
    Bang(*device);
    Launch(std::move(path));
}

Task<> ShotgunShell::Shoot(Ray ray, vec2 /*deltaTarget*/, Device* device, Transform* /*target*/) {
    const auto volley = std::make_shared<Volley>(*device);
    Bang(*device);
    std::vector<Task<BPath>> pellets;
    for (int i = 0; i < volley->BulletsPerShot; ++i) pellets.push_back(Load(ray, volley->GetStray(), device, volley));
    const int32_t blast = WallHitContext::BeginBlast();
    for (BPath& path : co_await WhenAll(std::move(pellets))) {
        path.StopAfterHit = true;
        WallShot::TagPellet(path.Projectile.Get(), blast);
        Launch(std::move(path));
    }
}

// ---- hitting

void Shooter::FliesUp(BPath& path) const { path.FlySound = AudioManager::Play(_flySoundKey); }

Shooter::Impact Shooter::Strike(const BPath& path, const Ray& ray) const {
    // A rifle's bullet goes through any cover and ends in whatever else stands there. Other rounds end in nothing but a
    // body, and only the first cover counts.
    const bool isRifle = _weapon == WallWeapon::Rifle;
    Impact impact;
    std::vector<IObjectToHit*> covers;
    std::vector<RayHit> hits;
    const std::vector<RayHit> all = PhysicsWorld::Current().RayCastAll(ray, _maxDistance);
    for (const RayHit& hit : all) {
        if (hit.layer == BodyLayer) {
            impact.body = hit;
            break;
        }
        auto* cover = hit.object->GetComponent<IObjectToHit>();
        if (!cover && isRifle) break;
        if (!cover || (!isRifle && !covers.empty())) continue;
        covers.push_back(cover);
        hits.push_back(hit);
        impact.cover = hit;
    }
    if (!isRifle) {
        const auto toMillimetres = [](const auto& hit) { return hit ? RoundToInteger(hit->distance * 1000) : -1; };
        Log::Info(
            Format("[SupportDiagnostics][WallHitTrace] weapon={0} projectile={1} allHits={2} wall={3} enemy={4} "
                   "wallDistanceMm={5} enemyDistanceMm={6}",
                   _name, path.Index, all.size(), impact.cover.has_value(), impact.body.has_value(),
                   toMillimetres(impact.cover), toMillimetres(impact.body)));
    }

    WallShot::Begin(path.Projectile.Get(), _weapon);
    impact.damageMultiplier = WallShot::DamageMultiplier(covers);
    const vec3 push = isRifle && !WallHitContext::ShooterIsPlayer() ? -ray.direction : ray.direction;
    for (size_t i = 0; i < covers.size(); ++i)
        covers[i]->Hit(hits[i], push, path.Shot->ImpactRadius, path.Shot->ImpactForce);
    if (isRifle && impact.cover) _gameManager->RegisterWallShot(impact.cover->point);
    return impact;
}

void Shooter::BreakThrough(const BPath& path, const Ray& ray) {
    constexpr float Push = 2;
    const Impact impact = Strike(path, ray);
    if (impact.body) Hurt(*path.Shot, *impact.body, Push, MakeAttack(*path.Projectile, impact.damageMultiplier));
}

std::shared_ptr<AttackData> Shooter::MakeAttack(const Projectile& projectile, float damageMultiplier) const {
    const auto target = projectile.GetValue<VariablesTag, CombatTargetAttribute>();
    const auto receiver = target ? target->Attributable().GetValue<ParametersTag, DamageReceiverAttribute>() : nullptr;
    auto* provider = projectile.GetComponent<AutoDamageProvider>();
    if (!receiver || !provider) throw std::runtime_error("a shot hits, but nobody is there to deal or take its damage");
    return _characteristicsManager->GetBasicDamageData(*provider, *receiver, damageMultiplier);
}

void Shooter::Hurt(Volley& volley, const RayHit& body, float impactForce,
                   const std::shared_ptr<AttackData>& attack) const {
    auto* part = body.object->GetComponent<HitCollider>();
    if (!part || volley.HitsDone >= volley.DamagingHitsLimit) return;
    part->Hitted(body, impactForce, attack, true, _round);
    ++volley.HitsDone;
    Log::Info(Format("{0} Hits done: {1}/{2}", _name, volley.HitsDone, volley.DamagingHitsLimit));
}

}  // namespace game::Legacy

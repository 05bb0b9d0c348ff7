/*
 * Launches one bullet and settles what it does when its path meets a collider. Shoot spawns the
 * projectile, gives it a path in Bullets and keeps the shot under the path's id. BreakThrough then
 * follows the ray in stages: it gathers the cover with its colliders off, works out the damage
 * multiplier, hits each cover, and at last hits the body behind.
 */
#include "game/duel/shots/bullet_shot.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/core/layers.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/game_manager.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/shots/shot.h"
#include "game/figures/devices/device.h"
#include "game/figures/projectiles/projectile.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/wall_shot.h"

namespace game::Legacy {

REGISTER(BulletShot)
void BulletShot::Describe(Fields<BulletShot>& fields) { FIELDS(_projectile); }

void BulletShot::OnEnable() {
    Shooter::OnEnable();
    _assetsManager->PreloadAsset(_projectile).Forget();
}

vec2 BulletShot::Recoil() { return {Random::Current().Range(-0.1f, 0.1f), Random::Current().Range(0.2f, 0.25f)}; }

Task<> BulletShot::Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) {
    const auto shot = std::make_shared<Shot>(CollectableType::Bullet, device);
    const ShellData bullet = co_await Spawn(_projectile, shot, ray, ray.origin + ray.direction * MaxDistance);
    // Once the projectile exists, a failure here must hand it back. The error ends here, so the
    // sound, the flash and the wall shot below still follow. A failure in Spawn, however, leaves
    // this method.
    try {
        Keep(_bullets->AddNewPath(target, bullet.Projectile.Get(), false, shot->Kind.ammo, bullet.Point0, bullet.Point1,
                                  deltaTarget, shot->ProjectileSpeed),
             shot, bullet);
    } catch (const std::exception& error) {
        Log::Error(Format("Shoot failed: {0}", std::string(error.what())));
        if (bullet.Projectile) bullet.Projectile->Release();
    }
    AudioManager::Play("Weapon_SniperShot");
    ShowMuzzleFlash(*shot);
    _gameManager->RegisterWallShot(vec3(0));
}

void BulletShot::FliesUp(int32_t, const vec3&) { AudioManager::Play("Weapon_SniperBulletFly"); }

void BulletShot::BreakThrough(const std::shared_ptr<Shot>& shot, int32_t, const Ray& ray,
                              const Projectile& projectile) {
    constexpr float BehindSurface = 0.01f;  // metres
    std::vector<IObjectToHit*> crossed;
    std::vector<RayHit> hits;  // on them
    std::optional<RayHit> body;
    Ray rest = ray;
    // The length is what remains of the range: cover at 300 m leaves 700 m for the next ray. The
    // loop ends at a body, at anything that isn't an IObjectToHit, or when nothing is hit.
    for (float length = MaxDistance; length > 0; length -= hits.back().distance) {
        const auto hit = PhysicsWorld::Current().RayCast(rest, length);
        if (hit && hit->layer == BodyLayer) body = hit;
        auto* cover = hit && !body ? hit->object->GetComponent<IObjectToHit>() : nullptr;
        if (!cover) break;
        // With its collider off, this cover can't stop the next ray again. It stays off until the
        // loop further down turns it on.
        cover->ActivateCollider(false);
        crossed.push_back(cover);
        hits.push_back(*hit);
        _gameManager->RegisterWallShot(hit->point);
        rest.origin = hit->point + ray.direction * BehindSurface;
    }

    float multiplier = 1;
    if (WallFeature::IsEnabled()) {
        WallShot::Begin(&projectile, shot->Kind.wallWeapon);
        // Takes the covers in the order in which the bullet crossed them, before any of them has
        // been hit.
        multiplier = WallShot::DamageMultiplier(crossed);
    }
    // The opponent's bullet pushes the cover against its direction of flight.
    const vec3 push = shot->IsPlayers ? ray.direction : -ray.direction;
    for (size_t i = 0; i < crossed.size(); ++i) {
        // The collider is on again before the cover takes its hit.
        crossed[i]->ActivateCollider(true);
        crossed[i]->Hit(hits[i], push, shot->ImpactRadius, shot->ImpactForce);
    }

    auto* part = body ? body->object->GetComponent<HitCollider>() : nullptr;
    // The bullet ended in cover, in the air or in something without a HitCollider, so nobody is
    // hurt.
    if (!part) return;
    constexpr float Push = 2;
    part->Hitted(*body, Push, MakeAttack(*_characteristicsManager, *shot, projectile, multiplier), true, shot->Type);
    Log::Info(Format("Sniper Hits done: {0}/{1}", ++shot->HitsDone, shot->DamagingHitsLimit));
}

}  // namespace game::Legacy

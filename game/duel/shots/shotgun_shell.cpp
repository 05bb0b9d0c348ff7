/*
 * Spawns the pellets of one blast, sends each along its own path, and settles what a pellet does
 * to a cover and a body. Shoot makes one Shot that all pellets share; the paths go to _bullets,
 * and BreakThrough later works on a single pellet's ray. The count of hits in the shared Shot is
 * what ties the pellets together.
 */
#include "game/duel/shots/shotgun_shell.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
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

REGISTER(ShotgunShell)
void ShotgunShell::Describe(Fields<ShotgunShell>& fields) { FIELDS(_projectile); }

void ShotgunShell::OnEnable() {
    Shooter::OnEnable();
    ProjectilesPreSpawn().Forget();
}

Task<> ShotgunShell::ProjectilesPreSpawn() {
    // All ten are held before the first is released. If each went back at once, the next request
    // could get the same pellet again, and the pool would stay small.
    constexpr int Count = 10;
    _assetsManager->EnqueueContract(_projectile);
    std::vector<Ref<Projectile>> pellets;
    for (int i = 0; i < Count; ++i) pellets.emplace_back(co_await _assetsManager->GetAsset(_projectile));
    for (const Ref<Projectile>& pellet : pellets)
        if (pellet) pellet->Release();
}

vec2 ShotgunShell::Recoil() { return {Random::Current().Range(-0.15f, 0.15f), 0.25f}; }

Task<> ShotgunShell::Shoot(Ray ray, Device* device) {
    const auto shot = std::make_shared<Shot>(CollectableType::Shell, device);
    const bool isWallOn = WallFeature::IsEnabled();
    // One number marks all pellets of this blast for the walls; it stays 0, and no pellet is
    // tagged, while the wall feature is off.
    const int32_t blastId = isWallOn ? WallHitContext::BeginBlast() : 0;
    Log::Info("Shotgun start playing sound");
    AudioManager::Play("Weapon_ShotgunShot");
    ShowMuzzleFlash(*shot);

    std::vector<ShellData> pellets;
    for (int32_t i = 0; i < shot->BulletsPerShot; ++i) {
        const vec3 direction = Normalize(GetSpreadDirectionSimple(ray.direction, shot->Spread()));
        pellets.push_back(co_await Spawn(_projectile, shot, ray, ray.origin + direction * MaxDistance));
        if (isWallOn) WallShot::TagPellet(pellets.back().Projectile.Get(), blastId);
    }
    // The paths start only after the last pellet has been spawned. Spawn may wait, and pellets
    // started one by one would leave the barrel at different times.
    for (const ShellData& pellet : pellets)
        Keep(_bullets->AddNewPath(nullptr, pellet.Projectile.Get(), true, shot->Kind.ammo, pellet.Point0, pellet.Point1,
                                  vec2(0), shot->ProjectileSpeed),
             shot, pellet);
    _gameManager->RegisterWallShot(vec3(0));
}

void ShotgunShell::FliesUp(int32_t, const vec3&) { AudioManager::Play("Weapon_ShotgunBulletFly"); }

void ShotgunShell::BreakThrough(const std::shared_ptr<Shot>& shot, int32_t id, const Ray& ray,
                                const Projectile& projectile) {
    // GoOn carries the trace past a cover, so one pellet can damage the cover and still reach a
    // body behind it.
    const Trace trace = TraceLine("Shotgun", id, ray, MaxDistance, AtCover::GoOn);
    float multiplier = 1;
    if (WallFeature::IsEnabled()) {
        WallShot::Begin(&projectile, shot->Kind.wallWeapon);
        multiplier = WallShot::DamageMultiplierSingle(trace.cover);
    }
    if (trace.cover) trace.cover->Hit(*trace.coverHit, ray.direction, shot->ImpactRadius, shot->ImpactForce);

    auto* part = trace.bodyHit ? trace.bodyHit->object->GetComponent<HitCollider>() : nullptr;
    if (!part) return;
    const auto attack = MakeAttack(*_characteristicsManager, *shot, projectile, multiplier);
    // With a limit of 3, the fourth pellet that reaches a body part ends here, though it has
    // already hit its cover.
    if (shot->HitsDone >= shot->DamagingHitsLimit) return;
    constexpr float Push = 2;
    part->Hitted(*trace.bodyHit, Push, attack, true, shot->Type);
    // The hit is counted inside this log call, so the limit depends on the line staying.
    Log::Info(Format("Shotgun Hits done: {0}/{1}", ++shot->HitsDone, shot->DamagingHitsLimit));
}

}  // namespace game::Legacy

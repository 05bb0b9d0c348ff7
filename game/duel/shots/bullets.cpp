/*
 * Hands each shot to the shooter for its type and moves all rounds in one sequence that runs on
 * the fixed step. The shooters enter their rounds with AddNewPath, which starts the sequence if
 * none runs. Each step moves every path by Move, which raises the events, and a path that is done
 * leaves the list and goes through End. RefreshAll clears the list, the ids and the shooters'
 * rounds between turns, and it may be called from within an event.
 */
#include "game/duel/shots/bullets.h"

#include <ranges>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/physics/physics_world.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/duel/shots/bullet_shot.h"
#include "game/duel/shots/missile.h"
#include "game/duel/shots/shotgun_shell.h"
#include "game/figures/devices/device.h"
#include "game/figures/projectiles/projectile.h"
#include "game/presentation/effects/vfx_instance.h"

namespace game::Legacy {

REGISTER(Bullets)
void Bullets::Describe(Fields<Bullets>& fields) { FIELDS(_enemyPos, _playerPos); }

void Bullets::OnCreate() {
    _bullet = GetComponent<BulletShot>();
    _missile = GetComponent<Missile>();
    _shell = GetComponent<ShotgunShell>();
}

// ---- shooting

Task<> Bullets::Fire(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target) {
    // The caller's sequence may be stopped meanwhile. A shot that has begun is launched all the same.
    const Completion<> launched;
    Launch(ray, bulletType, deltaTarget, device, target, launched).Forget();
    co_await launched;
}

// Runs apart from Fire and reports back through the completion. A type that matches no line fires
// nothing but still sets it, so Fire doesn't wait for ever.
Task<> Bullets::Launch(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target,
                       Completion<> launched) {
    try {
        if (bulletType == CollectableType::Bullet) co_await _bullet->Shoot(ray, deltaTarget, device, target);
        if (bulletType == CollectableType::Missile) co_await FireMissiles(ray, deltaTarget, device, target);
        if (bulletType == CollectableType::Shell) co_await _shell->Shoot(ray, device);
        launched.Set();
    } catch (...) {
        // Without this a failed shot would leave Fire waiting for good.
        launched.Fail(std::current_exception());
    }
}

Task<> Bullets::FireMissiles(Ray ray, vec2 deltaTarget, Device* device, Transform* target) {
    // Covers the time in which a volley is being launched and may have no path yet. Both ways out
    // lower the count again, or HasPendingMissiles would stay true.
    ++_pendingMissileShots;
    try {
        co_await _missile->Shoot(ray, deltaTarget, device, target);
    } catch (...) {
        --_pendingMissileShots;
        throw;
    }
    --_pendingMissileShots;
}

vec2 Bullets::Recoil(CollectableType bulletType) {
    switch (bulletType) {
        case CollectableType::Bullet:
            return BulletShot::Recoil();
        case CollectableType::Missile:
            return Missile::Recoil();
        case CollectableType::Shell:
            return ShotgunShell::Recoil();
        default:
            return vec2(0);
    }
}

// Follows a missile through its stages: being launched, burning after an explosion, and flying on
// a path that the missile shooter owns.
bool Bullets::HasPendingMissiles() const {
    return _pendingMissileShots > 0 || _missile->HasActiveExplosions() ||
           std::ranges::any_of(_currentPaths,
                               [this](const auto& path) { return path->Projectile && _missile->Owns(path->Index); });
}

// ---- flying

int32_t Bullets::AddNewPath(Transform* target, Projectile* projectile, bool stopAfterHit, AmmoType ammoType,
                            const vec3& origin, const vec3& finishPoint, vec2 deltaTarget, float speed) {
    // The first id after RefreshAll is 0, since it sets the counter back to -1.
    const int32_t id = ++_lastIndex;
    _currentPaths.push_back(std::make_shared<BPath>(BPath{
        .Index = id,
        .Projectile = projectile,
        .Speed = speed,
        .RemainingDistanceToEnemy = glm::distance(_enemyPos->GetPosition(), _playerPos->GetPosition()),
        .Origin = origin,
        .FinishPoint = finishPoint,
        .Target = target,
        .DeltaTarget = deltaTarget,
        .StopAfterHit = stopAfterHit,
        .CanAutoAim = ammoType == AmmoType::SniperBullet,
        .Path = ammoType == AmmoType::Missile ? BuildWobbleSpiralPath(origin, finishPoint)
                                              : BuildStraightPath(origin, finishPoint, target, deltaTarget),
    }));
    // One sequence serves all paths; 0 means that none is running.
    if (!_moveCor) _moveCor = StartSequence(MoveAlongPath());
    return id;
}

void Bullets::AttachTrail(int32_t id, VFXInstance* trail) {
    // The effects begin here, because the rounds of a shot are made one after another, and wait at the shooter's eye.
    for (const auto& path : _currentPaths) {
        if (path->Index != id) continue;
        path->Trail = trail;
        if (!path->Projectile) continue;
        auto* tracer = path->Projectile->GetObject().GetComponentInChildren<ParticleEffect>();
        if (tracer) tracer->Play();
    }
    // A trail must carry a ParticleEffect, while a tracer on the projectile is optional.
    if (trail) trail->GetComponent<ParticleEffect>()->Play();
}

void Bullets::RefreshAll() {
    // The rounds are released, or they would hang in the air for the rest of the duel.
    for (const auto& path : std::exchange(_currentPaths, {})) End(*path);
    // Ids start again from 0, so an id from the last turn may soon name another round.
    _lastIndex = -1;
    StopSequence(std::exchange(_moveCor, 0));
    _bullet->ClearActiveAmmo();
    _missile->ClearActiveAmmo();
    _shell->ClearActiveAmmo();
}

Task<> Bullets::MoveAlongPath() {
    do {
        co_await FixedStep();
        // The copy also keeps each path alive while Move uses it, even if a handler calls
        // RefreshAll. The check before Move skips paths that have left the list meanwhile, and the
        // erase after it makes sure that End isn't run a second time.
        const auto flying = _currentPaths;  // A hit can end the turn, and with it all flights.
        for (const auto& path : flying | std::views::reverse)
            if (std::ranges::count(_currentPaths, path) && !Move(*path) && std::erase(_currentPaths, path)) End(*path);
    } while (!_currentPaths.empty());
    // Lets the next AddNewPath start a new sequence.
    _moveCor = 0;
}

void Bullets::End(BPath& path) {
    if (path.Trail) path.Trail->GetComponent<ParticleEffect>()->Stop();
    if (path.Projectile) path.Projectile->Release();
}

bool Bullets::Move(BPath& path) {
    // A projectile that is gone or already back in its pool ends the path, too.
    if (!path.Projectile || path.Projectile->isPooled || path.IsAtEnd()) return false;
    if (path.Target) {
        if (path.CanAutoAim)
            path.Path = BuildStraightPath(path.Origin, path.FinishPoint, path.Target.Get(), path.DeltaTarget);
        // The rebuilt path may have fewer points than before. The index then steps back to the
        // last segment, so that reading the next point stays within the list. A path of one point
        // has no segment and ends.
        if (path.IsAtEnd()) path.CurrentIndex = std::max(path.LastIndex() - 1, 0);
        if (path.IsAtEnd()) return false;
    }
    const vec3 from = path.Path[path.CurrentIndex], to = path.Path[path.CurrentIndex + 1];
    const Ray ray{from, Normalize(to - from)};
    const float step = Clock::Current().GetFixedStep() * path.Speed;
    Transform& projectile = path.Projectile->GetTransform();
    // MoveToward stops at the point, and the rest of the step is lost. At 1000 m/s and a fixed
    // step of 0.02 s, a segment of 50 m takes three steps: 20, 20 and 10 m.
    const vec3 position = MoveToward(projectile.GetPosition(), to, step);
    projectile.SetPositionAndRotation(position, LookRotation(ray.direction));
    if (path.Trail) path.Trail->GetTransform().SetPositionAndRotation(position, projectile.GetRotation());

    path.RemainingDistanceToEnemy -= step;
    // The exchange lets a path raise this only once.
    if (path.RemainingDistanceToEnemy <= 0 && !std::exchange(path.FliedUp, true)) OnFliesUp.Raise(path.Index, position);

    // Hits are looked for only when the round has come within 0.1 m of the segment's end, the root
    // of the 0.01 threshold. Until then it stays on this segment.
    if (glm::dot(to - position, to - position) > _sqrThreshold) return true;
    // The ray covers the whole segment, not just the last step, so a collider that was passed on
    // the way is found as well.
    if (!path.Hitted && PhysicsWorld::Current().RayCast(ray, glm::distance(from, to))) {
        OnTargetHitted.Raise(path.Index, ray, *path.Projectile);
        path.Hitted = true;
        if (path.StopAfterHit) return false;
    }
    // A round that doesn't stop after its hit flies on to the end of its path.
    ++path.CurrentIndex;
    return true;
}

}  // namespace game::Legacy

#include "game/duel/shots/bullets.h"

#include <ranges>
#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/physics/physics_world.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/duel/shots/missile.h"
#include "game/duel/shots/projectile.h"
#include "game/presentation/vfx_instance.h"
#include "game/units/device.h"

namespace game::Legacy {

REGISTER(Bullets)
void Bullets::Describe(Fields<Bullets>& fields) {
    fields("_enemyPos", &Bullets::_enemyPos)("_playerPos", &Bullets::_playerPos);
}

// ---- shooting

Shooter* Bullets::GetShooter(CollectableType bulletType) const {
    for (const auto& component : GetObject().GetComponents())
        if (auto* shooter = Cast<Shooter>(component.get()); shooter && shooter->GetRound() == bulletType)
            return shooter;
    return nullptr;
}

Task<> Bullets::Fire(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target) {
    // Whoever fires may be stopped meanwhile: what has begun is launched all the same.
    const Completion<> launched;
    Launch(ray, bulletType, deltaTarget, device, target, launched).Forget();
    co_await launched;
}

Task<> Bullets::Launch(Ray ray, CollectableType bulletType, vec2 deltaTarget, Device* device, Transform* target,
                       Completion<> launched) {
    const bool isMissile = bulletType == CollectableType::Missile;
    if (isMissile) ++_pendingMissileShots;
    try {
        Shooter* shooter = GetShooter(bulletType);
        if (shooter && !device) throw std::invalid_argument("nobody shoots without a weapon");
        if (shooter) co_await shooter->Shoot(ray, deltaTarget, device, target);
    } catch (...) {
        launched.Fail(std::current_exception());
    }
    if (isMissile) --_pendingMissileShots;
    launched.Set();
}

vec2 Bullets::Recoil(CollectableType bulletType) {
    Random& random = Random::Current();
    switch (bulletType) {
        case CollectableType::Bullet:
            return {random.Range(-0.1f, 0.1f), random.Range(0.2f, 0.25f)};
        case CollectableType::Missile:
        case CollectableType::Shell:
            return {random.Range(-0.15f, 0.15f), 0.25f};
        default:
            return vec2(0);
    }
}

bool Bullets::HasPendingMissiles() const {
    const auto* missile = GetComponent<Missile>();
    return _pendingMissileShots > 0 || (missile && missile->HasActiveExplosions()) ||
           std::ranges::any_of(_currentPaths, [&](const auto& path) { return path->Owner == missile; });
}

// ---- flying

void Bullets::AddNewPath(BPath path) {
    path.Index = ++_lastIndex;
    path.RemainingDistanceToEnemy = glm::distance(_enemyPos->GetPosition(), _playerPos->GetPosition());
    path.FollowTarget();
    _currentPaths.push_back(std::make_shared<BPath>(std::move(path)));
}

void Bullets::RefreshAll() {
    _lastIndex = -1;
    for (const auto& path : std::exchange(_currentPaths, {})) End(*path);
}

void Bullets::OnFixedUpdate() {
    // A hit can end the turn, and with it what flies.
    const auto flying = _currentPaths;
    for (const auto& path : flying)
        if (std::ranges::count(_currentPaths, path) && !Move(*path)) {
            std::erase(_currentPaths, path);
            End(*path);
        }
}

void Bullets::End(BPath& path) {
    path.FlySound.FadeOut();
    if (path.Trail) path.Trail->GetComponent<ParticleEffect>()->Stop();
    if (path.Projectile) path.Projectile->Release();
}

bool Bullets::Move(BPath& path) {
    if (!path.Projectile || path.Projectile->isPooled) return false;
    path.FollowTarget();
    if (path.IsAtEnd()) return false;
    const vec3 from = path.Path[path.CurrentIndex], to = path.Path[path.CurrentIndex + 1];
    const Ray ray{from, Normalize(to - from)};
    const float step = Clock::Current().GetFixedStep() * path.Shot->Speed;
    Transform& projectile = path.Projectile->GetTransform();
    projectile.SetPositionAndRotation(MoveToward(projectile.GetPosition(), to, step), LookRotation(ray.direction));
    if (path.Trail)
        path.Trail->GetTransform().SetPositionAndRotation(projectile.GetPosition(), projectile.GetRotation());

    path.RemainingDistanceToEnemy -= step;
    if (path.RemainingDistanceToEnemy <= 0 && !std::exchange(path.FliedUp, true)) path.Owner->FliesUp(path);

    constexpr float Near = 0.1f;
    if (glm::distance(projectile.GetPosition(), to) > Near) return true;
    if (!path.Hitted && PhysicsWorld::Current().RayCast(ray, glm::distance(from, to))) {
        path.Hitted = true;
        path.Owner->BreakThrough(path, ray);
        if (path.StopAfterHit) return false;
    }
    ++path.CurrentIndex;
    return true;
}

}  // namespace game::Legacy

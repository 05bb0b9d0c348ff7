#include "game/duel/shots/missile.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/tasks/waits.h"
#include "game/combat/attack.h"
#include "game/core/layers.h"
#include "game/core/tags.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/factories/vfx_factory.h"

namespace game::Legacy {

REGISTER(Missile)
REGISTER(ExplosionAreaEffect)
void Missile::Describe(Fields<Missile>& fields) {
    fields("_explosion", &Missile::_explosion)("_missileHitParticleKey", &Missile::_missileHitParticleKey);
    fields("_hitSoundKey", &Missile::_hitSoundKey);
}

Task<> Missile::Shoot(Ray ray, vec2 /*deltaTarget*/, Device* device, Transform* /*target*/) {
    constexpr float Pause = 0.05f;
    const auto volley = std::make_shared<Volley>(*device);
    for (int i = 0; i < volley->BulletsPerShot; ++i) {
        BPath path = co_await Load(ray, volley->GetStray(), device, volley);
        path.Path = BPath::BuildWobbleSpiral(path.Path.front(), path.Path.back());
        path.StopAfterHit = true;
        Bang(*device);
        Launch(std::move(path));
        co_await Seconds(Pause);
    }
}

void Missile::BreakThrough(const BPath& path, const Ray& ray) {
    const Impact impact = Strike(path, ray);
    AudioManager::Play(_hitSoundKey);
    if (!impact.cover && !impact.body) return;
    const vec3 place = (impact.cover ? impact.cover : impact.body)->point;
    _vfxFactory->SpawnVFX(_missileHitParticleKey, place).Forget();

    auto attack = MakeAttack(*path.Projectile, impact.damageMultiplier);
    if (!impact.cover) return Hurt(*path.Shot, *impact.body, path.Shot->ImpactForce, attack);
    SceneObject& explosion = SceneObject::Instantiate(*_explosion, &GetObject());
    explosion.GetTransform().SetPosition(place);
    explosion.GetComponent<ExplosionAreaEffect>()->Activate(*this, path.Shot, std::move(attack));
}

bool Missile::HasActiveExplosions() const { return GetObject().GetComponentInChildren<ExplosionAreaEffect>(); }

// ---- the explosion

void ExplosionAreaEffect::Activate(const Missile& missile, std::shared_ptr<Volley> volley,
                                   std::shared_ptr<AttackData> attack) {
    _missile = &missile;
    _volley = std::move(volley);
    _attack = std::move(attack);
    _wallReduction = WallDamageReduction::LastReduction();
    _wallLevel = WallDamageReduction::LastLevel();
}

void ExplosionAreaEffect::OnFixedUpdate() {
    constexpr float Growth = 0.5f;  // metres
    const float radius = GetTransform().GetLocalScale().x;
    if (_unitTouched || radius >= _volley->AOERadius) return GetObject().Destroy();
    GetTransform().SetLocalScale(vec3(radius + Growth));
}

void ExplosionAreaEffect::OnTriggerEnter(Collider& other) {
    if (_unitTouched || !other.GetComponent<HitCollider>() || !_missile) return;
    const vec3 center = GetTransform().GetPosition();
    const auto body = PhysicsWorld::Current().RayCast({center, Normalize(other.GetBounds().Center() - center)},
                                                      PhysicsWorld::Endless, LayerBit(BodyLayer));
    if (!body) return;
    _unitTouched = true;
    WallShot::MarkReduction(_wallReduction, _wallLevel);
    _missile->Hurt(*_volley, *body, _volley->ImpactForce / std::max(body->distance, 1.f), _attack);
}

}  // namespace game::Legacy

#pragma once
// Rockets that screw their way through the air. One that meets cover leaves an explosion behind, which reaches round it.
#include "game/duel/shots/shooter.h"

namespace game::Legacy {

class ExplosionAreaEffect;

class Missile : public Shooter {
    REFLECTED(Missile, Shooter)
    static void Describe(Fields<Missile>& fields);

public:
    Missile() : Shooter("Missile", CollectableType::Missile, WallWeapon::Rocket, 250) {}
    Task<> Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) override;
    void BreakThrough(const BPath& path, const Ray& ray) override;
    bool HasActiveExplosions() const;

private:
    Ref<SceneObject> _explosion;  // with an ExplosionAreaEffect
    std::string _missileHitParticleKey, _hitSoundKey;
};

// Grows until it touches a fighter, whom it hurts, or until it is as wide as the weapon says.
class ExplosionAreaEffect : public Component {
    REFLECTED(ExplosionAreaEffect, Component)
public:
    // The damage is settled when the missile strikes: it may fly for somebody else by the time that somebody is hurt.
    void Activate(const Missile& missile, std::shared_ptr<Volley> volley, std::shared_ptr<AttackData> attack);

protected:
    void OnFixedUpdate() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<const Missile> _missile;
    std::shared_ptr<Volley> _volley;
    std::shared_ptr<AttackData> _attack;
    float _wallReduction = 0;  // what the cover has taken of the damage
    int32_t _wallLevel = 0;
    bool _unitTouched = false;
};

}  // namespace game::Legacy

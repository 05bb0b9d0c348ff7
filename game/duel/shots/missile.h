#pragma once
// Fires volleys of rockets that screw their way through the air. A rocket that meets cover leaves an explosion behind,
// which reaches round the cover.
#include "game/duel/shots/shooter.h"
#include "game/presentation/audio/legacy_audio_player.h"

namespace game {
class AssetsManager;
}

namespace game::Legacy {

class ExplosionAreaEffect;

class Missile : public Shooter {
    REFLECTED(Missile, Shooter)
    static void Describe(Fields<Missile>& fields);

public:
    static constexpr float MaxDistance = 250;  // metres

    Task<> Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target);
    static vec2 Recoil();
    bool HasActiveExplosions();

protected:
    void OnEnable() override;
    void FliesUp(int32_t id, const vec3& position) override;
    void BreakThrough(const std::shared_ptr<Shot>& shot, int32_t id, const Ray& ray,
                      const Projectile& projectile) override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    void HitCover(const std::shared_ptr<Shot>& shot, const Trace& trace, const vec3& direction,
                  const Projectile& projectile);
    void HitBody(Shot& shot, const RayHit& hit, const vec3& direction, const Projectile& projectile);
    Task<> ShowHit(vec3 point, vec3 direction);

    std::string _missileHitParticleKey;
    Ref<ExplosionAreaEffect> _explosion;  // a template
    Contract _projectileABTest;
    std::string _shotSoundKey, _flySoundKey, _hitSoundKey;

    AssetsManager* _assetsManager = nullptr;
    std::vector<PlayedSound> _flySoundAudioPlayers;
    std::vector<Ref<ExplosionAreaEffect>> _activeExplosions;
};

// Grows until it touches a fighter, whom it hurts, or until it is as wide as the weapon says.
class ExplosionAreaEffect : public Component {
    REFLECTED(ExplosionAreaEffect, Component)
    static void Describe(Fields<ExplosionAreaEffect>& fields);

public:
    // The attack is made here, because the projectile goes back to its pool and may soon fly for somebody else.
    void Activate(const Projectile& projectile, float force, float damageMultiplier, std::shared_ptr<Shot> shot,
                  int32_t wallLevel);

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    void Construct(Needs needs) { needs(_characteristicsManager); }
    Task<> Grow();

    uint32_t targetLayer = 0;  // the layers on which it measures how far away the fighter is

    CharacteristicsManager* _characteristicsManager = nullptr;
    std::shared_ptr<AttackData> _attack;
    float _damageMultiplier = 1;  // what the cover has left of the damage
    int32_t _wallLevel = 0;
    float _force = 5;
    std::shared_ptr<Shot> _shot;
    bool _unitTouched = false;
};

}  // namespace game::Legacy

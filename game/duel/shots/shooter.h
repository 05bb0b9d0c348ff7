#pragma once
// What fires one kind of rounds. One of each kind sits beside Bullets, which moves what they launch and tells them what
// it has reached.
#include <memory>
#include <optional>
#include <string>

#include "engine/physics/physics_world.h"
#include "engine/scene/component.h"
#include "game/duel/collectable_type.h"
#include "game/duel/shots/b_path.h"
#include "game/services/assets/asset_contract.h"
#include "game/walls/wall_shot.h"

namespace game {

class AssetsManager;
class AttackData;
class CharacteristicsManager;
class Device;
class FactoriesManager;
class ProjectilesFactory;
class VFXFactory;

namespace Legacy {

class GameManager;

// One pull of the trigger: how the weapon fires, and how many of its rounds have hurt somebody.
struct Volley {
    explicit Volley(const Device& weapon);
    vec2 GetStray() const;  // of the next round

    float Speed;  // metres a second
    float ImpactForce;
    float ImpactRadius;  // metres
    float Spread;        // by how much rounds stray in each metre
    float AOERadius;     // metres, of explosions
    int32_t BulletsPerShot;
    int32_t DamagingHitsLimit;
    int32_t HitsDone = 0;
};

class Shooter : public Component {
    REFLECTED(Shooter, Component)
    static void Describe(Fields<Shooter>& fields);

public:
    CollectableType GetRound() const { return _round; }
    // Done when everything has been launched.
    virtual Task<> Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) = 0;
    // A round has flown as far as the fighters are from each other.
    void FliesUp(BPath& path) const;
    // A round has reached something on the way that begins where the ray does: hits whatever is there.
    virtual void BreakThrough(const BPath& path, const Ray& ray);
    // A hit on a fighter. No more of them hurt than the weapon allows.
    void Hurt(Volley& volley, const RayHit& body, float impactForce, const std::shared_ptr<AttackData>& attack) const;

protected:
    Shooter(std::string_view name, CollectableType round, WallWeapon weapon, float maxDistance)
        : _name(name), _round(round), _weapon(weapon), _maxDistance(maxDistance) {}
    void Construct(GameManager& gameManager, FactoriesManager& factories, CharacteristicsManager& characteristics,
                   AssetsManager& assets);
    void OnEnable() override;

    // A round at the muzzle, and the straight way that it will take: `stray` metres to the right and up in each metre.
    Task<BPath> Load(Ray ray, vec2 stray, Device* device, std::shared_ptr<Volley> volley);
    // What is seen and heard of the weapon.
    void Bang(const Device& device) const;
    void Launch(BPath path);

    struct Impact {
        std::optional<RayHit> cover;  // the last that was crossed
        std::optional<RayHit> body;
        float damageMultiplier = 1;  // what the cover has left of it
    };
    // Hits all cover on the way to the first body.
    Impact Strike(const BPath& path, const Ray& ray) const;
    std::shared_ptr<AttackData> MakeAttack(const Projectile& projectile, float damageMultiplier) const;

    VFXFactory* _vfxFactory = nullptr;

private:
    const std::string_view _name;  // in the log
    const CollectableType _round;
    const WallWeapon _weapon;
    const float _maxDistance;  // metres

    AddressableInstantiateContract<Projectile> _projectile;
    std::string _shotSoundKey, _flySoundKey;
    std::string _shotParticleKey, _trailKey;  // effects
    std::string _enemyTrailKey;               // by which the player sees from where he is shot at
    GameManager* _gameManager = nullptr;
    ProjectilesFactory* _projectilesFactory = nullptr;
    CharacteristicsManager* _characteristicsManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
};

// Through any cover.
class BulletShot : public Shooter {
    REFLECTED(BulletShot, Shooter)
public:
    BulletShot() : Shooter("Sniper", CollectableType::Bullet, WallWeapon::Rifle, 1000) {}
    Task<> Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) override;
};

// Many pellets at once.
class ShotgunShell : public Shooter {
    REFLECTED(ShotgunShell, Shooter)
public:
    ShotgunShell() : Shooter("Shotgun", CollectableType::Shell, WallWeapon::Shotgun, 700) {}
    Task<> Shoot(Ray ray, vec2 deltaTarget, Device* device, Transform* target) override;
};

}  // namespace Legacy
}  // namespace game

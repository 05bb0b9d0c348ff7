#pragma once
// The base of what fires one kind of rounds. One shooter of each kind sits beside Bullets, which moves what they launch
// and tells them what it has reached.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/physics/physics_world.h"
#include "engine/scene/component.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AttackData;
class CharacteristicsManager;
class Device;
class FactoriesManager;
class IObjectToHit;
class Projectile;
class ProjectilesFactory;
class VFXFactory;
class VFXInstance;

namespace Legacy {

class Bullets;
class GameManager;

// A round that has been spawned.
struct ShellData {
    vec3 Point0, Point1;  // where its flight begins and ends
    Ref<game::Projectile> Projectile;
    Ref<VFXInstance> Trail;
};

// The attack of a projectile on whom it was fired at. The multiplier is what cover has left of the damage.
std::shared_ptr<AttackData> MakeAttack(CharacteristicsManager& characteristicsManager, const Projectile& projectile,
                                       float damageMultiplier);

class Shooter : public Component {
    REFLECTED(Shooter, Component)
    static void Describe(Fields<Shooter>& fields);

public:
    // Whether this shooter has launched the path during this turn.
    bool Owns(int32_t id) const { return std::ranges::count(_activeAmmo, id) > 0; }
    void ClearActiveAmmo() { _activeAmmo.clear(); }

protected:
    using Contract = AddressableInstantiateContract<Projectile>;

    // The first cover and the body on the line of a missile or pellet.
    struct Trace {
        IObjectToHit* cover = nullptr;
        std::optional<RayHit> coverHit, bodyHit;
    };
    enum class AtCover { Stop, GoOn };

    void Construct(Needs needs, FactoriesManager& factoriesManager);
    void OnEnable() override;

    // These two hear of the shooter's own paths only.
    virtual void FliesUp(int32_t id, const vec3& position) = 0;
    virtual void TargetHitted(int32_t id, const Ray& ray, Projectile& projectile) = 0;

    // Fails without a weapon, or with one whose rounds don't move.
    void SetProjectileCharacteristics(Device* device);
    // A direction that strays from the base by at most `spread` metres in each metre. It is not normalised.
    static vec3 GetSpreadDirectionSimple(const vec3& base, float spread);
    float GetSpread() const { return _spreadRadius * 0.001f; }
    // Spawns a round a little below the start of the ray.
    Task<ShellData> Spawn(Contract contract, Ray ray, vec3 finish);
    void Keep(int32_t id, const ShellData& shell);  // of a path that Bullets has taken
    void ShowMuzzleFlash() const;
    // Walks along the ray and logs what it finds.
    static Trace TraceLine(std::string_view weapon, int32_t id, const Ray& ray, float length, AtCover atCover);

    ProjectilesFactory* _projectilesFactory = nullptr;
    VFXFactory* _vfxFactory = nullptr;
    CharacteristicsManager* _characteristicsManager = nullptr;
    GameManager* _gameManager = nullptr;
    Ref<Bullets> _bullets;

    // These belong to the last shot.
    Ref<Device> _device;
    float _projectileSpeed = 0;  // metres a second
    float _impactForce = 0;
    float _impactRadius = 0;  // metres
    float _spreadRadius = 0;  // millimetres in each metre
    int32_t _bulletsPerShot = 0;
    int32_t _damagingHitsLimit = 0;
    int32_t _hitsDone = 0;

private:
    std::string _shotParticleKey, _trailKey;  // effects
    std::string _enemyTrailKey;               // shows the player from where he is shot at
    std::vector<int32_t> _activeAmmo;         // path ids
};

}  // namespace Legacy
}  // namespace game

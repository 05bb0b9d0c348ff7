#pragma once
// The base of what fires one kind of rounds. One shooter of each kind sits beside Bullets, which moves what they launch
// and tells them what it has reached. A Shot is what the rounds of one cartridge have in common.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/map.h"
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
struct Shot;

// A round that has been spawned.
struct ShellData {
    vec3 Point0, Point1;  // where its flight begins and ends
    Ref<game::Projectile> Projectile;
    Ref<VFXInstance> Trail;
};

// The attack of a projectile on whom it was fired at. The multiplier is what cover has left of the damage.
std::shared_ptr<AttackData> MakeAttack(CharacteristicsManager& characteristicsManager, const Shot& shot,
                                       const Projectile& projectile, float damageMultiplier);

class Shooter : public Component {
    REFLECTED(Shooter, Component)
    static void Describe(Fields<Shooter>& fields);

public:
    // Whether this shooter has launched the path during this turn.
    bool Owns(int32_t id) const { return _activeAmmo.Contains(id); }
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

    // A round of this shooter has flown as far as the fighters are from each other.
    virtual void FliesUp(int32_t id, const vec3& position) = 0;
    // The path of one has met something. The ray runs along its last segment.
    virtual void BreakThrough(const std::shared_ptr<Shot>& shot, int32_t id, const Ray& ray,
                              const Projectile& projectile) = 0;

    // A direction that strays from the base by at most `spread` metres in each metre. It is not normalised.
    static vec3 GetSpreadDirectionSimple(const vec3& base, float spread);
    // Spawns a round a little below the start of the ray.
    Task<ShellData> Spawn(Contract contract, std::shared_ptr<const Shot> shot, Ray ray, vec3 finish);
    // Remembers the path that Bullets has made for the round.
    void Keep(int32_t id, std::shared_ptr<Shot> shot, const ShellData& shell);
    void ShowMuzzleFlash(const Shot& shot) const;
    // Walks along the ray and logs what it finds.
    static Trace TraceLine(std::string_view weapon, int32_t id, const Ray& ray, float length, AtCover atCover);

    ProjectilesFactory* _projectilesFactory = nullptr;
    VFXFactory* _vfxFactory = nullptr;
    CharacteristicsManager* _characteristicsManager = nullptr;
    GameManager* _gameManager = nullptr;
    Ref<Bullets> _bullets;

private:
    void TargetHitted(int32_t id, const Ray& ray, const Projectile& projectile);

    std::string _shotParticleKey, _trailKey;          // effects
    std::string _enemyTrailKey;                       // shows the player from where he is shot at
    Map<int32_t, std::shared_ptr<Shot>> _activeAmmo;  // by path ids
};

}  // namespace Legacy
}  // namespace game

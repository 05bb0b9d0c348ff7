#pragma once
// These handlers make hits and deaths visible. Each draws one of its effects by chance, and the effect ends by itself.
#include <vector>

#include "game/core/utilities/stop_watch.h"
#include "game/figures/death_handler.h"
#include "game/presentation/effects/vfx_instance.h"
#include "game/services/assets/asset_contract.h"

namespace engine {
class PhysicsMaterial;
}

namespace game {

class AssetsManager;
class AttackData;
class ProjectileCollisionDetector;
struct ColliderHit;

using VFXContracts = std::vector<AddressableInstantiateContract<VFXInstance>>;

// Spawns one of the effects, and fails when there are none. Its asset is freed at the next change of scenes.
Task<VFXInstance*> SpawnAny(AssetsManager& assets, const VFXContracts& contracts);

// An effect appears on the side of the unit that faces its attacker.
class DamageVFXHandler : public AttributeHandler {
    REFLECTED(DamageVFXHandler, AttributeHandler)
    static void Describe(Fields<DamageVFXHandler>& fields);

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    void HandleDamageTaking(const AttackData* attack);
    vec3 GetOffset() const;
    Task<> SpawnDamageEffect();

    Ref<Transform> _spawnPoint;
    VFXContracts _vfxContracts;  // It may be empty.
    // No effect appears until the handler has been enabled for so many seconds. After that every hit shows one.
    float _spawnCoolDown = 0;
    StopWatch _coolDown;
    AssetsManager* _assetsManager = nullptr;
};

// A mark appears where the unit dies.
class DeathDecalVFXHandler : public DeathHandler {
    REFLECTED(DeathDecalVFXHandler, DeathHandler)
    static void Describe(Fields<DeathDecalVFXHandler>& fields);

public:
    void Kill() override { SpawnDamageEffect().Forget(); }

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> SpawnDamageEffect();

    Ref<Transform> _spawnPoint;
    VFXContracts _decalContracts;
    AssetsManager* _assetsManager = nullptr;
};

// An effect appears where the projectile hits, chosen by the material of the collider. Other materials show none.
class ProjectileImpactVFXHandler : public AbstractHandler {
    REFLECTED(ProjectileImpactVFXHandler, AbstractHandler)
    static void Describe(Fields<ProjectileImpactVFXHandler>& fields);

protected:
    void OnEnable() override;

private:
    struct MaterialEffects {
        Ref<PhysicsMaterial> material;
        VFXContracts effects;

        static void Describe(Fields<MaterialEffects>& fields);
    };

    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> HandleCollision(ColliderHit hit);

    Ref<ProjectileCollisionDetector> _collisionDetector;  // Where content names none, that of its own object counts.
    std::vector<MaterialEffects> _vfxContracts;
    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game

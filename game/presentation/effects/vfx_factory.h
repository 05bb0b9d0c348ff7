#pragma once
// Plays effects by name. They end by themselves. An effect that comes from the pool allocates nothing.
#include <glm/vec3.hpp>

#include "game/presentation/effects/vfx_instance.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

class VFXFactory : public AbstractFactoryConfig {
    REFLECTED(VFXFactory, AbstractFactoryConfig)
    static void Describe(Fields<VFXFactory>& fields);

public:
    using Contract = AddressableInstantiateContract<VFXInstance>;

    // Reads it before it is needed. An unknown id does nothing, and the parent is not used.
    void PreloadVfx(std::string_view id, SceneObject* parent = nullptr);
    // Spawns it at a point of the world, `scale` times as large as usual. Returns none for an unknown id.
    Task<VFXInstance*> SpawnVFX(std::string_view id, glm::vec3 spawnPoint, float scale = 1,
                                SceneObject* parent = nullptr);
    // This one is also turned as the transform.
    Task<VFXInstance*> SpawnVFXRotation(std::string id, Transform& spawnTransform, float scale = 1,
                                        SceneObject* parent = nullptr);
    Task<VFXInstance*> SpawnVFXContract(const Contract& contract, glm::vec3 spawnPoint, float scale = 1,
                                        SceneObject* parent = nullptr);
    void Release(VFXInstance& effect) { effect.Release(); }
    std::vector<std::string> GetKeys() const;

private:
    Task<VFXInstance*> SpawnNew(Contract contract, glm::vec3 spawnPoint, float scale, SceneObject* parent);

    Map<std::string, Contract> _vfxContracts;
};

}  // namespace game

/*
 * Finds or makes the object of a scene below which factories set up their instances.
 */
#include "game/services/factories/abstract_factory_config.h"

#include "engine/base/register.h"
#include "engine/scene/scenes.h"

namespace game {

REGISTER(AbstractFactoryConfig)

SceneObject& AbstractFactoryConfig::GetSpawnContainer() { return GetContainerForScene(Scenes::Current().GetActive()); }

SceneObject& AbstractFactoryConfig::GetContainerForScene(Scene& scene) {
    constexpr const char* Name = "Factory Spawn Container";
    // Found again by its name, so no pointer can outlive the scene.
    for (const auto& root : scene.GetRoots())
        if (root->GetName() == Name) return *root;
    SceneObject& container = SceneObject::Create(Name, scene);
    // Keeps new instances inactive until SpawnAtOnce moves them out.
    container.SetActive(false);
    return container;
}

}  // namespace game

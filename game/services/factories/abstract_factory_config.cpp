#include "game/services/factories/abstract_factory_config.h"

#include "engine/base/register.h"
#include "engine/scene/scenes.h"

namespace game {

REGISTER(AbstractFactoryConfig)

SceneObject& AbstractFactoryConfig::GetSpawnContainer() {
    constexpr const char* Name = "Factory Spawn Container";
    Scene& scene = Scenes::Current().GetActive();
    for (const auto& root : scene.GetRoots())
        if (root->GetName() == Name) return *root;
    SceneObject& container = SceneObject::Create(Name, scene);
    container.SetActive(false);
    return container;
}

}  // namespace game

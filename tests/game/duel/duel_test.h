#pragma once
// The whole game without its scenes: each test makes those parts of a duel that it needs.
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "game/services/installer.h"
#include "game/startup/game_scope.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct DuelTest : GameTest {
    DuelTest() {
        Container& container = *application->container;
        for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers()) {
            if (installer->GetService() == &TypeOf<LoadingManager>()) break;  // scenes are loaded from there on
            installer->Install(container);
        }
        container.Build();
    }

    static SceneObject& Create(std::string_view templateName, vec3 position = vec3(0)) {
        SceneObject& object = SceneObject::Instantiate(Content::Load<SceneObject>(templateName));
        object.GetTransform().SetPosition(position);
        return object;
    }
};

}  // namespace game

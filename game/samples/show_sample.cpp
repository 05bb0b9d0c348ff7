/*
 * Loads a template by name and lets its components decide how it is shown. A Loader leads straight
 * to a scene; otherwise the game scope is built first, and the LoadingManager receives the display
 * step as a callback.
 */
#include "game/samples/show_sample.h"

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "game/startup/game_scope.h"
#include "game/startup/loader.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

void ShowSample(std::string_view name) {
    const SceneObject& sample = Content::Load<SceneObject>(name);
    if (sample.GetComponent<Loader>()) {
        Scenes::Current().Load(sample);
        return;
    }
    Content::Load<GameScope>("game_scope").Build();

    Container& container = *Application::Current().container;
    // The captures refer to the loaded template and the application's container, not to locals, so
    // both must outlive the callback.
    container.Get<LoadingManager>().ReplaceFirstSet([&sample, &container] {
        if (Is<RectTransform>(&sample.GetTransform()) && !sample.GetComponent<Canvas>())
            SceneObject::Instantiate(sample, &container.Get<UiManager>().GetUiContainer(UiLayers::Popups)->GetObject());
        else
            Scenes::Current().SetActive(Scenes::Current().Load(sample));
    });
}

}  // namespace game

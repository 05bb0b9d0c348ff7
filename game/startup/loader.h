#pragma once
// Stands in the first scene, which is shown while the game starts behind it.
#include "engine/content/asset_reference.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class Loader : public Component {
    REFLECTED(Loader, Component)
    static void Describe(Fields<Loader>& fields);

protected:
    void OnStart() override;

private:
    Task<> LoadBootstrap();

    AssetReference<SceneObject> _bootstrapScene;
};

}  // namespace game

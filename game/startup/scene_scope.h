#pragma once
// Starts what a scene is run by, one after another, and releases it when the scene goes. The scene's other components
// get it in their Construct: the scope stands on the root, where it comes first.
#include <vector>

#include "engine/scene/component.h"
#include "game/core/bootable_instance.h"

namespace game {

class SceneScope : public Component {
    REFLECTED(SceneScope, Component)
    static void Describe(Fields<SceneScope>& fields);

public:
    // An aid for authoring: it appends the bootables of all loaded scenes that the list doesn't have yet.
    void CollectSceneInstances();

protected:
    void OnEnable() override { StartAll().Forget(); }
    void OnDisable() override;

private:
    void Construct(Container& container);
    Task<> StartAll();

    std::vector<Ref<IBootable>> _bootableInstances;
};

}  // namespace game

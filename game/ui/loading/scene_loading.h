#pragma once
// The curtain through which a finished duel returns to the menu. There is one for the whole run.
#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "engine/tasks/task.h"
#include "game/services/installer.h"

namespace engine {
class Canvas;
class Image;
}  // namespace engine

namespace game {

class LoadingData;
class LoadingManager;

class SceneLoading : public Component {
    REFLECTED(SceneLoading, Component)
    static void Describe(Fields<SceneLoading>& fields);

public:
    void LoadMetaScene();
    void LoadData(LoadingData* loadingData);
    void TurnOn();  // covers the screen
    void TurnOff();

protected:
    void OnStart() override { TurnOff(); }

private:
    void Construct(Needs needs);
    Task<> LoadCovered(LoadingData* loadingData);
    void Fade(bool isOn);
    Task<> FadeTo(Color from, Color to);

    Color color0{0, 0, 0, 0}, color1{0, 0, 0, 1};  // off and on
    Ref<Image> _screen;
    Ref<Canvas> _canvas;          // hidden while a set is loaded
    Ref<SceneObject> _backIcons;  // shown while the curtain covers the screen
    LoadingManager* _loadingManager = nullptr;
};

class SceneLoadingInstaller : public Installer {
    REFLECTED(SceneLoadingInstaller, Installer)
    static void Describe(Fields<SceneLoadingInstaller>& fields);

public:
    void Install(Container& container) const override;

private:
    AssetReference<SceneObject> _prefab;
};

}  // namespace game

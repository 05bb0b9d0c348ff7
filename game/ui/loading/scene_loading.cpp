/*
 * Hides a change of scenes under a coloured screen of its own. The installer puts the prefab into
 * the kept scene, which a Single load doesn't unload, and registers its SceneLoading with the
 * container. LoadCovered then fades the cover in, waits for LoadingManager::Load and fades it out.
 */
#include "game/ui/loading/scene_loading.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

REGISTER(SceneLoading)
REGISTER(SceneLoadingInstaller)

void SceneLoading::Describe(Fields<SceneLoading>& fields) { FIELDS(color0, color1, _screen, _canvas, _backIcons); }
void SceneLoadingInstaller::Describe(Fields<SceneLoadingInstaller>& fields) { FIELDS(_prefab); }

void SceneLoadingInstaller::Install(Container& container) const {
    SceneObject& object = SceneObject::Instantiate(_prefab.Load(), Scenes::Current().GetKept());
    container.RegisterExternal(*object.GetComponent<SceneLoading>());
}

void SceneLoading::Construct(Needs needs) {
    needs(_loadingManager);
    Log::Info("SceneLoading Constructed");
}

void SceneLoading::LoadMetaScene() { LoadData(_loadingManager->MetaLoadingData()); }
void SceneLoading::LoadData(LoadingData* loadingData) { LoadCovered(loadingData).Forget(); }

Task<> SceneLoading::LoadCovered(LoadingData* loadingData) {
    TurnOn();
    if (_canvas) _canvas->SetEnabled(false);
    // With null, Load returns at once, and the cover still comes and goes.
    co_await _loadingManager->Load(loadingData, 1.5f);
    co_await Seconds(1);
    TurnOff();
    // The fade out runs meanwhile, so the canvas comes back after it and not during it.
    co_await Seconds(1);
    if (_canvas) _canvas->SetEnabled(true);
}

void SceneLoading::TurnOn() { Fade(true); }
void SceneLoading::TurnOff() { Fade(false); }

void SceneLoading::Fade(bool isOn) {
    StartSequence(isOn ? FadeTo(color0, color1) : FadeTo(color1, color0));
    // Pointers are caught or let through as soon as the fade begins, not when it ends.
    _screen->SetCatchesPointers(isOn);
    if (_backIcons) _backIcons->SetActive(isOn);
}

// Half of the way takes a sixth of a second; the rest comes at once.
Task<> SceneLoading::FadeTo(Color from, Color to) {
    for (float way = 0; way < 0.5f;) {
        // With frames of 0.05 s, way goes 0.15, 0.30, 0.45, 0.60; the loop ends there and the next
        // frame gets the full colour. A frame of 0.4 s would give 1.2, hence the min below.
        way += 3 * Clock::Current().GetDelta();
        _screen->SetColor(from + (to - from) * std::min(way, 1.0f));
        co_await NextFrame();
    }
    _screen->SetColor(to);
}

}  // namespace game

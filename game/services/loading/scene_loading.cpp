/*
 * Hides a change of scene behind a screen that fades between two colours. LoadData starts
 * LoadCovered and returns at once; that coroutine then covers the view, switches the canvas off,
 * awaits the loading manager, uncovers the view and switches the canvas on again. Both directions
 * share the one sequence in _fade. The installer makes the screen from its prefab and registers it
 * for the other services.
 */
#include "game/services/loading/scene_loading.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/canvas.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "game/services/loading/loading_manager.h"

namespace game {

REGISTER(SceneLoading)
REGISTER(SceneLoadingInstaller)

void SceneLoading::Describe(Fields<SceneLoading>& fields) {
    fields("color0", &SceneLoading::color0)("color1", &SceneLoading::color1)("_screen", &SceneLoading::_screen);
    fields("_canvas", &SceneLoading::_canvas)("_backIcons", &SceneLoading::_backIcons);
}
void SceneLoadingInstaller::Describe(Fields<SceneLoadingInstaller>& fields) {
    fields("_prefab", &SceneLoadingInstaller::_prefab);
}

void SceneLoadingInstaller::Install(Container& container) const {
    // Placed in the kept scene because LoadCovered must go on running while other scenes are
    // exchanged.
    SceneObject& object = SceneObject::Instantiate(_prefab.Load(), Scenes::Current().GetKept());
    container.RegisterExternal(*object.GetComponent<SceneLoading>());
}

void SceneLoading::LoadMetaScene() { LoadData(_loadingManager->MetaLoadingData()); }
void SceneLoading::LoadData(LoadingData* loadingData) { LoadCovered(loadingData).Forget(); }

Task<> SceneLoading::LoadCovered(LoadingData* loadingData) {
    constexpr double FadeSeconds = 0.17;
    TurnOn();
    if (_canvas) _canvas->SetEnabled(false);
    // Unscaled time passes even while the game's time stands still.
    co_await UnscaledSeconds(FadeSeconds);  // the loading screen looks alike: nothing is seen to change
    co_await _loadingManager->Load(loadingData, 1.5f);
    co_await Seconds(1);
    TurnOff();
    co_await Seconds(1);
    if (_canvas) _canvas->SetEnabled(true);
}

void SceneLoading::TurnOn() { Fade(true); }
void SceneLoading::TurnOff() { Fade(false); }

void SceneLoading::Fade(bool isOn) {
    // Touches are caught from the start of covering, and let through again as soon as uncovering
    // starts, not when the fade ends.
    _screen->SetCatchesPointers(isOn);
    // A fade still running would otherwise set its colours in the same frames as the new one.
    StopSequence(_fade);
    _fade = StartSequence(isOn ? FadeTo(color0, color1) : FadeTo(color1, color0));
}

// Half of the way takes a sixth of a second; the rest comes at once.
Task<> SceneLoading::FadeTo(Color from, Color to) {
    for (float way = 0; way < 0.5f; way += 3 * Clock::Current().GetDelta()) {
        Show(from + (to - from) * way);
        co_await NextFrame();
    }
    // The exact end colour matters, since Show switches the icons off only when alpha has come
    // down to 0.
    Show(to);
}

void SceneLoading::Show(Color color) {
    _screen->SetColor(color);
    if (!_backIcons) return;
    _backIcons->SetAlpha(color.a);
    _backIcons->GetObject().SetActive(color.a > 0);
}

}  // namespace game

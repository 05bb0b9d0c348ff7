/*
 * Changes one set of scenes for another behind a loading screen. Load waits until no change is
 * running, shows the screen and has Replace unload the old set, preload the contracts and load the
 * new scenes in order. _scenes remembers what was loaded, by asset name, so that a scene that
 * stayed is used again. At the start, LoadFirst loads the basics without a screen and then goes
 * through Load, unless a replacement was given.
 */
#include "game/ui/loading/loading_manager.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/memory.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/services/assets/assets_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/equipment_readiness.h"
#include "game/ui/loading/loading_screen.h"

namespace game {

REGISTER(LoadingConfig)
REGISTER(LoadingManager)

void LoadingConfig::Describe(Fields<LoadingConfig>& fields) {
    FIELDS(_basicsLoadingData, _metaLoadingData, _gameplayLoadingData, _guideLoadingData);
}

// The start runs on by itself; IsInitialized and OnInitialized tell when it is done.
void LoadingManager::Initialize() { LoadFirst().Forget(); }

Task<> LoadingManager::LoadFirst() {
    co_await Until([this] { return _attributeFormulaManager->FormulasReady(); });
    // The basics never become _loadingData, so the first Replace has no old set to unload.
    if (_loadingConfig->_basicsLoadingData) co_await LoadScenes(*_loadingConfig->_basicsLoadingData);
    if (_showInsteadOfFirstSet)
        _showInsteadOfFirstSet();
    else if (_tutorialManager->IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId))
        co_await Load(MetaLoadingData(), 1.5f);
    else
        co_await Load(GameplayLoadingData(), 3);
    // Set before the event, so that a handler asking IsInitialized gets true.
    _isInitialized = true;
    OnInitialized.Raise();
}

// ---- changing sets

Task<> LoadingManager::Load(LoadingData* loadingData, float duration) {
    if (!loadingData) co_return;
    if (_isChanging) co_await Until([this] { return !_isChanging; });
    _isChanging = true;
    // Clears the flag on each way out, also by an exception. Otherwise every later Load would wait
    // for good.
    const ScopeGuard changeEnds([this] { _isChanging = false; });

    co_await ShowLoadingScreen();
    LoadingData* const menu = MetaLoadingData();
    // The menu isn't tried a second time when it was the set that failed. If the menu fails as the
    // substitute, that is logged too, and the screen still goes away.
    if (!co_await TryReplace(*loadingData) && menu && menu != loadingData) {
        // From here the menu counts as the requested set, so the wait for the figure applies to it
        // as well.
        loadingData = menu;
        co_await TryReplace(*menu);
    }
    Task<> isHeld = loadingData == menu ? WaitForMenuCharacter() : Task<>();
    co_await UnscaledSeconds(duration);
    co_await std::move(isHeld);
    _uiManager->HideUiElement(_loadingScreen.Get());
}

Task<> LoadingManager::ShowLoadingScreen() {
    try {
        _loadingScreen = co_await _uiManager->ShowUiElement<LoadingScreen>(UiLayers::Loading);
    } catch (const std::exception&) {
        // The exception ends here so that the change goes on without a screen; LoadScenes checks
        // the pointer before it shows progress.
        Log::Exception("[Loading] there is no loading screen");
    }
    if (_loadingScreen) _loadingScreen->SetProgress(0);
}

Task<bool> LoadingManager::TryReplace(LoadingData& loadingData) {
    try {
        co_await Replace(loadingData);
        co_return true;
    } catch (const std::exception&) {
        Log::Exception("[Loading] " + loadingData.GetPath() + " can't be loaded");
        co_return false;
    }
}

Task<> LoadingManager::Replace(LoadingData& loadingData) {
    _assetsManager->RevokeQueuedContracts();
    if (_loadingData) Unload(*_loadingData);
    // Set before anything is loaded: if loading breaks off halfway, the next Replace still unloads
    // the scenes that had come.
    _loadingData = &loadingData;
    // These come before the scenes, which will need them for their instances.
    for (const AddressableInstantiateContract<SceneObject>& contract : loadingData.GetPreloadContracts()) {
        _assetsManager->EnqueueContract(contract);
        co_await _assetsManager->PreloadAsset(contract);
    }
    co_await LoadScenes(loadingData);
    ReturnUnusedMemory();
}

Task<> LoadingManager::LoadScenes(LoadingData& loadingData) {
    Scenes& scenes = Scenes::Current();
    const auto& all = loadingData.GetLoadingParameters();
    for (size_t i = 0; i < all.size(); ++i) {
        const std::string& asset = all[i]._assetReference.GetName();
        // Each scene has an equal share of the bar: the second of 4, half prepared, gives (1 +
        // 0.5) / 4 = 0.375.
        const auto showProgress = [&](float part) {
            if (_loadingScreen)
                _loadingScreen->SetProgress((static_cast<float>(i) + part) / static_cast<float>(all.size()));
        };
        // A scene replaced by a Single load leaves its entry here with an empty Ref. Without this
        // the search could find that entry.
        std::erase_if(_scenes, [](const LoadedScene& loaded) { return !loaded.scene; });
        const auto present = std::ranges::find(_scenes, asset, &LoadedScene::asset);
        Scene* scene = present != _scenes.end() ? present->scene.Get() : nullptr;  // one that stayed
        if (!scene) {
            co_await Content::Prepare(asset, showProgress);
            // Noted before the load, so the new scene isn't among those to go, and unloaded only
            // once it is there. The kept scene is left out.
            std::vector<Ref<Scene>> before;
            if (all[i]._loadSceneMode == LoadSceneMode::Single)
                for (const auto& other : scenes.GetAll())
                    if (other.get() != &scenes.GetKept()) before.emplace_back(other.get());
            scene = &scenes.Load(all[i]._assetReference.Load());
            _scenes.push_back({asset, scene});
            for (const Ref<Scene>& replaced : before)
                if (replaced) scenes.Unload(*replaced);
            OnSceneLoaded.Raise(scene->GetName(), all[i]._loadSceneMode);
        }
        // A scene that stayed is made active as well, though it raises no OnSceneLoaded.
        if (all[i]._isActive) scenes.SetActive(*scene);
        showProgress(1);
        // The last one is first drawn while the loading screen is held. At the start there is no loading screen yet, and a
        // frame between the scenes would be black.
        if (i + 1 < all.size() && _loadingScreen) co_await NextFrame();
    }
}

void LoadingManager::Unload(const LoadingData& loadingData) {
    for (const LoadingParameters& parameters : loadingData.GetLoadingParameters()) {
        // Its entry stays in _scenes too, where LoadScenes finds it if a later set names the same
        // asset.
        if (parameters._isUnloadable) continue;
        const auto loaded = std::ranges::find(_scenes, parameters._assetReference.GetName(), &LoadedScene::asset);
        if (loaded == _scenes.end()) continue;
        // Copied first, because erase makes the iterator invalid.
        const Ref<Scene> scene = loaded->scene;
        _scenes.erase(loaded);
        if (scene) Scenes::Current().Unload(*scene);
    }
}

// The figure is dressed when it has been so for some frames: its parts come one after another.
Task<> LoadingManager::WaitForMenuCharacter() {
    constexpr int StableFrames = 3;
    constexpr double LongestWait = 8;
    const Clock& clock = Clock::Current();
    // Unscaled time keeps the limit at eight seconds even when the game's time is slowed or
    // stopped.
    const double end = clock.GetUnscaledTime() + LongestWait;
    int stable = 0;
    while (stable < StableFrames && clock.GetUnscaledTime() < end) {
        // HasHandlers is needed because AreReady is also true while no part has registered yet.
        const bool isReady = _uiManager->ContainsUiElement<MainMenuScreen>() && EquipmentReadiness::HasHandlers() &&
                             EquipmentReadiness::AreReady();
        // One frame that isn't ready starts the count again: two ready, one not, then three ready
        // takes six frames.
        stable = isReady ? stable + 1 : 0;
        co_await NextFrame();
    }
    if (stable < StableFrames)
        Log::Warning("[Loading] Menu character equipment is not ready after timeout, hiding loading screen anyway");
}

}  // namespace game

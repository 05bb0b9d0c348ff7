#pragma once
// Loads the first scenes, and changes from the menu to the duel and back behind the loading screen:
//
//     co_await _loadingManager->Load(_loadingManager->GameplayLoadingData(), 1.5f);
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/ui/loading/loading_data.h"

namespace engine {
class Scene;
}

namespace game {

class AssetsManager;
class AttributeFormulaManager;
class LoadingScreen;
class TutorialManager;
class UiManager;

class LoadingConfig : public Asset {
    REFLECTED(LoadingConfig, Asset)
    static void Describe(Fields<LoadingConfig>& fields);

public:
    Ref<LoadingData> _basicsLoadingData;  // stays for the whole run
    Ref<LoadingData> _metaLoadingData;    // the menu
    Ref<LoadingData> _gameplayLoadingData;
    Ref<LoadingData> _guideLoadingData;
};

class LoadingManager : public Object, public IInitializable {
    REFLECTED(LoadingManager, Object, IInitializable)
public:
    Event<> OnInitialized;                                                     // once, when the first scenes are there
    Event<const std::string&, LoadSceneMode> OnSceneLoaded{Failures::Logged};  // with the name of the scene
    bool IsInitialized() const { return _isInitialized; }

    LoadingData* MetaLoadingData() const { return _loadingConfig->_metaLoadingData.Get(); }
    LoadingData* GameplayLoadingData() const { return _loadingConfig->_gameplayLoadingData.Get(); }

    // Replaces the present set. The loading screen stays for so many seconds after the last scene has come, whatever the
    // time scale; before the menu it also waits for the player's figure. A change that is asked for during another one
    // comes after it. A set that can't be loaded is logged, and the menu comes instead.
    Task<> Load(LoadingData* loadingData, float duration);

    void Initialize() override;

    // For samples: once the basics are loaded, the manager calls `show` and loads neither the menu nor the duel.
    void ReplaceFirstSet(std::function<void()> show) { _showInsteadOfFirstSet = std::move(show); }

private:
    struct LoadedScene {
        std::string asset;
        Ref<Scene> scene;
    };

    void Construct(Needs needs) {
        needs(_loadingConfig, _uiManager, _assetsManager, _attributeFormulaManager, _tutorialManager);
    }
    Task<> LoadFirst();
    Task<> ShowLoadingScreen();
    Task<bool> TryReplace(LoadingData& loadingData);
    Task<> Replace(LoadingData& loadingData);
    Task<> LoadScenes(LoadingData& loadingData);
    void Unload(const LoadingData& loadingData);
    Task<> WaitForMenuCharacter();

    LoadingConfig* _loadingConfig = nullptr;
    UiManager* _uiManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    AttributeFormulaManager* _attributeFormulaManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;

    std::vector<LoadedScene> _scenes;
    Ref<LoadingData> _loadingData;  // the present set
    Ref<LoadingScreen> _loadingScreen;
    bool _isChanging = false;
    std::function<void()> _showInsteadOfFirstSet;
    bool _isInitialized = false;
};

}  // namespace game

#pragma once
#include <string>
#include <vector>

#include "game/ui/framework/ui_element.h"

namespace engine {
class AlphaGroup;
class Label;
class PushButton;
class Toggle;
}  // namespace engine

namespace game {

class CheatBase;
class CheatsConfig;
class LoadingManager;

// The entries of one group of cheats, under a heading that folds them away.
class CheatsGroupView : public Component {
    REFLECTED(CheatsGroupView, Component)
    static void Describe(Fields<CheatsGroupView>& fields);

public:
    // It ends with one ToggleFoldOut, so each start shows the group the other way round than the last one left it.
    void Initialize(const std::string& groupName, const std::vector<CheatBase*>& cheats);
    void ToggleFoldOut();

protected:
    void OnCreate() override;

private:
    std::string GetFoldKey() const { return "CheatGroup_" + _groupName + "_FoldOutState"; }

    Ref<Label> _groupNameText;
    Ref<PushButton> _foldToggle;
    Ref<SceneObject> _content, _onArrow, _offArrow;
    std::string _groupName;
};

// The cheat menu lies over everything and is invisible until one of its hidden areas is tapped three times.
class CheatsScreen : public AbstractScreen {
    REFLECTED(CheatsScreen, AbstractScreen)
    static void Describe(Fields<CheatsScreen>& fields);

public:
    void HandleCheatsActivationClick() { CountTap("Cheat"); }
    void HandleDebugActivationClick() { CountTap("Debug"); }
    void HandleDeactivationClick() { SetActiveContainer(false, nullptr); }
    // Shows the screen with the page of this tab, or hides it. The tab may be null.
    void SetActiveContainer(bool isActive, Toggle* tab);

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    struct Page {
        Ref<Toggle> tab;  // Its name begins with "Cheat" or "Debug".
        Ref<SceneObject> container;
        static void Describe(Fields<Page>& fields);
    };

    void Construct(LoadingManager& loadingManager, DataManager& dataManager);
    void CreateGroups();
    void ShowPage(const Page& page, bool isOn);
    void CountTap(std::string_view tabPrefix);
    Task<> InitializeOnLoad();

    Ref<Button> _closeButton;
    Ref<AlphaGroup> _canvasGroup;
    Ref<PushButton> _cheatsArea, _debugArea;
    float _tapTreshold = 0.5f;  // The most seconds between two taps that count together.
    int _tapsCount = 3;
    Ref<CheatsConfig> _cheatsConfig;
    Ref<SceneObject> _cheatsGroupPrefab;
    Map<std::string, Ref<SceneObject>> _groupsPrefabs;  // These groups have a template of their own.
    Ref<SceneObject> _groupsTransform;
    std::vector<Page> _debugGroups;

    int _taps = 0;
    double _lastTapTime = 0;
};

}  // namespace game

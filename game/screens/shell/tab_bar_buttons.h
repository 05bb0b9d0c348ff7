#pragma once
// Buttons outside of the tab bar that open one of its tabs.
#include "game/ui/buttons/button_handlers.h"
#include "game/ui/buttons/open_screen_button.h"

namespace game {

// Opens the shop's tab, or says what the player still needs for it.
class OpenShopButtonHandler : public ButtonHandler {
    REFLECTED(OpenShopButtonHandler, ButtonHandler)
    static void Describe(Fields<OpenShopButtonHandler>& fields);
    void Construct(Needs needs) { needs(_uiManager); }
    void OnEnable() override;

    InitShopType _initShopType = InitShopType::Base;
    UiManager* _uiManager = nullptr;
};

// The handler opens the inventory tab when the finger is lifted, even after a drag.
class OpenInventoryButtonHandler : public Component {
    REFLECTED(OpenInventoryButtonHandler, Component)
    static void Describe(Fields<OpenInventoryButtonHandler>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_uiManager); }
    void PointerUpHandle();

    Ref<Interactable> _button;
    UiManager* _uiManager = nullptr;
};

// Shows a button that leads to a tab only while no full screen covers the tab bar, behind which the tab would open
// unseen. The counters need it, because they are drawn over those screens too.
class TabBarShortcut : public Component {
    REFLECTED(TabBarShortcut, Component)
    static void Describe(Fields<TabBarShortcut>& fields);
    void Construct(Needs needs) { needs(_uiManager); }
    void OnUpdate() override;

    Ref<SceneObject> _button;
    UiManager* _uiManager = nullptr;
};

}  // namespace game

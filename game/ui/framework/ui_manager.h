#pragma once
// The manager shows and hides screens and other UI elements by their class:
//
//     auto* popup = co_await _uiManager->ShowUiElement<MessagePopupScreen>(UiLayers::Popups);
//     if (popup) popup->ShowMessage(text);
//     _uiManager->HideUiElement<MessagePopupScreen>();
//
// A template says in its entry which class it shows (ui_config.h). Classes are matched exactly: a derived class is
// another class.
#include <unordered_set>

#include "game/core/attributes/attributable_asset.h"
#include "game/ui/framework/ui_config.h"
#include "game/ui/framework/ui_container.h"

namespace game {

class AssetsManager;

class UiManager : public Object {
    REFLECTED(UiManager, Object)
public:
    // Raised after each show. The argument is null when the element isn't a screen.
    Event<AbstractScreen*> OnScreenShowed;
    // Set by the queue of popups while it blocks the menu.
    bool LockedByPopupQueue = false;

    const UiConfig& GetConfig() const { return *_uiConfig; }

    // ---- Showing. The result is null when there is no layer, or when the class is a singleton that is still loading.

    template <class T = UiElement>
    Task<T*> ShowUiElement(UiLayers layerOrder, const Type& type = TypeOf<T>()) {
        return ShowUiElement<T>(GetUiContainer(layerOrder), type);
    }
    template <class T = UiElement>
    Task<T*> ShowUiElement(UiContainer* container, const Type& type = TypeOf<T>()) {
        co_return Cast<T>(co_await Show(container, type));
    }

    // ---- Hiding. These return at once, while the element runs its hide steps.

    void HideUiElement(UiElement* element);
    template <class T = UiElement>
    void HideUiElement(const Type& type = TypeOf<T>()) {
        HideUiElement(GetUiElement<T>(type));
    }
    void HideAllUiElements();
    void HideAllUiElement(const Type& type);
    template <class T>
    void HideAllUiElements() {
        HideAllUiElement(TypeOf<T>());
    }
    // These do nothing for a container that isn't registered.
    void HideAllUiElements(UiContainer* container);
    void HideAllUiElements(UiContainer* container, const Type& type);
    template <class T>
    void HideAllUiElements(UiContainer* container) {
        HideAllUiElements(container, TypeOf<T>());
    }

    // ---- Finding a shown element. The result is the first match, or null.

    template <class T = UiElement>
    T* GetUiElement(const Type& type = TypeOf<T>()) const {
        return Cast<T>(FindElement(type));
    }
    template <class T = UiElement>
    T* GetUiElement(const UiContainer* container, const Type& type = TypeOf<T>()) const {
        return container ? container->GetElement<T>(type) : nullptr;
    }
    bool ContainsUiElement(const Type& type) const { return FindElement(type); }
    bool ContainsUiElement(const UiContainer* container, const Type& type) const {
        return GetUiElement(container, type);
    }
    template <class T>
    bool ContainsUiElement() const {
        return ContainsUiElement(TypeOf<T>());
    }
    template <class T>
    bool ContainsUiElement(const UiContainer* container) const {
        return ContainsUiElement(container, TypeOf<T>());
    }

    // Whether a screen was asked for and is still loading.
    bool IsScreenOnItsWay() const { return !_showScreenStatuses.empty(); }

    // ---- layers, in the order in which they were enabled

    // Returns the first layer when no layer has this number.
    UiContainer* GetUiContainer(UiLayers layerOrder) const;
    void RegisterUiContainer(UiContainer& container);
    void UnregisterUiContainer(UiContainer& container);

private:
    void Construct(Needs needs) { needs(_uiConfig, _assetsManager); }
    UiElement* FindElement(const Type& type) const;
    bool IsRegistered(const UiContainer* container) const;
    Task<UiElement*> Show(UiContainer* container, const Type& type);
    Task<UiElement*> Place(Ref<UiContainer> container, const Type& type, UiElementParameters parameters);

    const UiConfig* _uiConfig = nullptr;
    AssetsManager* _assetsManager = nullptr;
    std::vector<UiContainer*> _uiContainers;
    std::unordered_set<const Type*> _showScreenStatuses;  // The singleton classes that are being shown right now.
};

}  // namespace game

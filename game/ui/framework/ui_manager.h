#pragma once
// Shows and hides everything on the screen, by class and layer:
//
//     auto* popup = co_await _uiManager->ShowUiElement<MessagePopupScreen>(UiLayers::Popups);
//     if (popup) popup->ShowMessage(text);
//     _uiManager->HideUiElement<MessagePopupScreen>();
//
// Which template belongs to a class, and whether there is only one of it, says content/configs/ui.json. Classes are meant
// exactly: a derived one is another.
#include <unordered_set>

#include "game/core/attributes/attributable_asset.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/ui_container.h"

namespace game {

class AssetsManager;

struct UiElementParameters {
    AddressableInstantiateContract<UiElement> Contract;
    bool IsSingleton = false;

    static void Describe(Fields<UiElementParameters>& fields);
};

class UiConfig : public Asset {
    REFLECTED(UiConfig, Asset)
    static void Describe(Fields<UiConfig>& fields);

public:
    UiElementParameters GetUiElementParameters(const Type& type) const;

private:
    Map<const Type*, UiElementParameters> _elementsContracts;
};

class UiManager : public Object {
    REFLECTED(UiManager, Object)
public:
    // After each show; none for what is no screen.
    Event<AbstractScreen*> OnScreenShowed;
    // Set by the queue of popups while it blocks the menu.
    bool LockedByPopupQueue = false;

    // ---- show: none when there is no layer, or while another show of an element that is there only once is under way

    template <class T = UiElement>
    Task<T*> ShowUiElement(int layerOrder, const Type& type = TypeOf<T>()) {
        return ShowUiElement<T>(GetUiContainer(layerOrder), type);
    }
    template <class T = UiElement>
    Task<T*> ShowUiElement(UiContainer* container, const Type& type = TypeOf<T>()) {
        co_return Cast<T>(co_await Show(container, type));
    }

    // ---- hide: goes on by itself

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

    // ---- what is shown: the first, or none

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

    // ---- layers, in the order in which they were enabled

    // The first layer when none has this number.
    UiContainer* GetUiContainer(int layerOrder) const;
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
    std::unordered_set<const Type*> _showScreenStatuses;  // single-instance classes whose show is under way
};

}  // namespace game

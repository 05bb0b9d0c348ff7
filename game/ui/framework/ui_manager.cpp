/*
 * Shows and hides elements by class across the layers, which register themselves here. Show finds
 * the template and lets one show at a time through for a singleton class; Place then reuses the
 * element on the screen or loads one and adds it to the layer. Hiding is passed on to the elements
 * and not awaited.
 */
#include "game/ui/framework/ui_manager.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/services/assets/assets_manager.h"

namespace game {

REGISTER(UiManager)

// ---- show

Task<UiElement*> UiManager::Show(UiContainer* container, const Type& type) {
    // Only singleton classes get into _showScreenStatuses, so other classes can load several times
    // at once.
    if (!container || container->IsExpired() || _showScreenStatuses.contains(&type)) co_return nullptr;
    const UiElementParameters parameters = _uiConfig->GetUiElementParameters(type);
    UiElement* element = nullptr;
    {
        // Runs when Place throws, too; otherwise the class would count as loading forever and
        // never be shown again. The block ends before the event, so its listeners no longer find
        // this class on its way.
        const ScopeGuard showEnds([&] { _showScreenStatuses.erase(&type); });
        if (parameters.IsSingleton) _showScreenStatuses.insert(&type);
        element = co_await Place(container, type, parameters);
    }
    OnScreenShowed.Raise(Cast<AbstractScreen>(element));
    co_return element;
}

Task<UiElement*> UiManager::Place(Ref<UiContainer> container, const Type& type, UiElementParameters parameters) {
    // Other classes get an element of their own with each show.
    if (UiElement* shown = parameters.IsSingleton ? GetUiElement(type) : nullptr) {
        if (!shown->IsExecutedBehaviours()) {
            // Moves the element to the requested layer, or does nothing if it is there already.
            container->AddElement(*shown);
            co_return shown;
        }
        // An element that is leaving isn't reused: its steps are cut short, and once no layer has
        // the class, an element is requested below.
        shown->InterruptHideBehaviours();
        co_await Until([this, &type] { return !ContainsUiElement(type); });
    }
    UiElement* element = co_await _assetsManager->GetAsset(parameters.Contract);
    if (!element) throw std::runtime_error("the template of " + std::string(type.name) + " has no UiElement");
    // The Ref turns null if the layer was destroyed during the waits. The element then has no
    // place to go and is given back.
    if (!container) {  // gone with its scene
        element->Release();
        throw Cancelled();
    }
    // Not awaited, so the caller gets the element without waiting for its show steps.
    element->ExecuteShowBehaviours().Forget();
    container->AddElement(*element);
    co_return element;
}

// ---- hide

void UiManager::HideUiElement(UiElement* element) {
    if (element) element->Hide().Forget();
}
void UiManager::HideAllUiElements() {
    // Goes over a copy, since a layer that is enabled or disabled meanwhile changes _uiContainers.
    for (UiContainer* container : std::vector(_uiContainers)) container->HideAllElements();
}
void UiManager::HideAllUiElement(const Type& type) {
    for (UiContainer* container : std::vector(_uiContainers)) container->HideAllElements(type);
}
void UiManager::HideAllUiElements(UiContainer* container) {
    if (IsRegistered(container)) container->HideAllElements();
}
void UiManager::HideAllUiElements(UiContainer* container, const Type& type) {
    if (IsRegistered(container)) container->HideAllElements(type);
}

// ---- what there is

UiElement* UiManager::FindElement(const Type& type) const {
    for (const UiContainer* container : _uiContainers)
        if (UiElement* element = container->GetElement(type)) return element;
    return nullptr;
}

UiContainer* UiManager::GetUiContainer(UiLayers layerOrder) const {
    const auto found = std::ranges::find(_uiContainers, layerOrder, &UiContainer::LayerOrder);
    if (found != _uiContainers.end()) return *found;
    // In a scene whose first layer is Popups and that has no Screens, a request for Screens gets
    // Popups.
    return _uiContainers.empty() ? nullptr : _uiContainers.front();
}
bool UiManager::IsRegistered(const UiContainer* container) const {
    // Compares addresses only, so the pointer isn't followed before it is found in the list.
    return std::ranges::find(_uiContainers, container) != _uiContainers.end();
}
void UiManager::RegisterUiContainer(UiContainer& container) {
    if (!IsRegistered(&container)) _uiContainers.push_back(&container);
}
void UiManager::UnregisterUiContainer(UiContainer& container) { std::erase(_uiContainers, &container); }

}  // namespace game

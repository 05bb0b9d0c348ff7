/*
 * Keeps the list of elements shown on one layer and announces the layer to the UI manager while it
 * is enabled. AddElement subscribes to each element it takes in, so one that changes its container
 * drops out of the list by itself. The getters return copies, which the hiding methods rely on.
 */
#include "game/ui/ui_container.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/ui/ui_manager.h"

namespace game {

REGISTER(UiContainer)
void UiContainer::Describe(Fields<UiContainer>& fields) { fields("_layerOrder", &UiContainer::_layerOrder); }

void UiContainer::OnEnable() { _uiManager->RegisterUiContainer(*this); }
void UiContainer::OnDisable() { _uiManager->UnregisterUiContainer(*this); }

std::vector<UiElement*> UiContainer::GetElements() const {
    std::vector<UiElement*> elements;
    // An element may have been destroyed without leaving the list, so empty references are
    // skipped.
    for (const Shown& shown : _elements)
        if (shown.element) elements.push_back(shown.element.Get());
    return elements;
}
std::vector<UiElement*> UiContainer::GetElements(const Type& type) const {
    std::vector<UiElement*> elements = GetElements();
    // Compares the type objects themselves, so an element of a derived class doesn't match its
    // base.
    std::erase_if(elements, [&](const UiElement* element) { return &element->GetType() != &type; });
    return elements;
}
UiElement* UiContainer::GetElement(const Type& type) const {
    const auto elements = GetElements(type);
    return elements.empty() ? nullptr : elements.front();
}

void UiContainer::AddElement(UiElement& element) {
    // Adding an element twice would leave two entries and two subscriptions.
    if (std::ranges::any_of(_elements, [&](const Shown& shown) { return shown.element == &element; })) return;
    // This comes before the subscription, so that the handler below doesn't hear the very change
    // that brings the element in and remove it again.
    element.SetContainer(this);
    _elements.push_back(
        {&element, element.OnContainerChanged.Subscribe([this](UiElement& changed) { RemoveElement(changed); })});
}

void UiContainer::RemoveElement(UiElement& element) {
    // Entries whose element no longer exists are cleared out on the same occasion.
    std::erase_if(_elements, [&](const Shown& shown) { return !shown.element || shown.element == &element; });
}

void UiContainer::HideAllElements() {
    // The loop runs over a copy, because hiding an element may take it out of _elements. Nothing
    // here waits for the hiding to finish.
    const auto elements = GetElements();
    for (auto element = elements.rbegin(); element != elements.rend(); ++element) (*element)->Hide().Forget();
}
void UiContainer::HideAllElements(const Type& type) {
    for (UiElement* element : GetElements(type)) element->Hide().Forget();
}

}  // namespace game

/*
 * Keeps the list of elements in one layer and registers the layer with the UiManager while it is
 * enabled. Hiding doesn't touch the list: the element runs its hide steps and then leaves its
 * container, and the event raised by that takes it off the list here.
 */
#include "game/ui/framework/ui_container.h"

#include "engine/base/register.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(UiContainer)
void UiContainer::Describe(Fields<UiContainer>& fields) { FIELDS(_layerOrder); }

void UiContainer::OnEnable() { _uiManager->RegisterUiContainer(*this); }
void UiContainer::OnDisable() { _uiManager->UnregisterUiContainer(*this); }

UiElement* UiContainer::GetElement(const UiElement& element) const {
    for (const Shown& shown : _elements)
        if (shown.element == &element) return shown.element.Get();
    return nullptr;
}
UiElement* UiContainer::FindElement(const Type& type) const {
    for (const Shown& shown : _elements)
        if (shown.element && &shown.element->GetType() == &type) return shown.element.Get();
    return nullptr;
}

void UiContainer::AddElement(UiElement& element) {
    if (GetElement(element)) return;
    // Comes before the subscription. The change it raises makes the element's former layer drop
    // it; if this layer listened already, it would drop the element too.
    element.SetContainer(this);
    const auto onChanged = [this](UiElement& changed) { OnElementContainerChanged(changed); };
    _elements.push_back({&element, element.OnContainerChanged.Subscribe(onChanged)});
}

void UiContainer::RemoveElement(UiElement& element) {
    // Entries whose element no longer exists are swept out as well.
    std::erase_if(_elements, [&](const Shown& shown) { return !shown.element || shown.element == &element; });
}

void UiContainer::HideUiElement(UiElement* element) {
    if (element) element->Hide().Forget();
}
void UiContainer::HideAllElements() {
    // A list of its own, since an element that leaves at once changes _elements during the loop.
    const auto elements = GetElements();
    for (auto element = elements.rbegin(); element != elements.rend(); ++element) HideUiElement(*element);
}
void UiContainer::HideAllElements(const Type& type) {
    for (UiElement* element : GetElements(type)) HideUiElement(element);
}

}  // namespace game

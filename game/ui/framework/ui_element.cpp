/*
 * Puts an element into a layer or takes it off the screen, and runs its show and hide steps.
 * SetContainer changes the layer, the parent and the active state together and tells the
 * listeners. Hide awaits the hide steps and then calls SetContainer with none; that deactivates
 * the element, and OnDisable releases it if _autoRelease is set.
 */
#include "game/ui/framework/ui_element.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_container.h"

namespace game {

REGISTER(UiElement)
REGISTER(DefaultSteps)
REGISTER(AbstractScreen)

void DefaultSteps::Describe(Fields<DefaultSteps>& fields) { FIELDS(_showBehaviours, _hideBehaviours); }

void UiElement::Describe(Fields<UiElement>& fields) { FIELDS(_autoRelease, _showBehaviours, _hideBehaviours); }

void UiElement::Construct(Needs needs, Container& container) {
    needs(_dataManager, _uiManager);
    if (const auto* defaults = GetComponent<DefaultSteps>()) {
        if (_showBehaviours.empty()) _showBehaviours = defaults->_showBehaviours;
        if (_hideBehaviours.empty()) _hideBehaviours = defaults->_hideBehaviours;
    }
    // Injected after the defaults were copied, so that steps taken from DefaultSteps get their
    // services too.
    Inject(_showBehaviours, container);
    Inject(_hideBehaviours, container);
}

void UiElement::OnDisable() {
    Interactable::OnDisable();
    if (_autoRelease) Release();
}

void UiElement::OnClick(const Ref<Button>& button, std::function<void()> reaction) {
    WhileEnabled(button->OnButtonClick.Subscribe([reaction = std::move(reaction)](Button&) { reaction(); }));
}

void UiElement::SetContainer(UiContainer* container) {
    _container = container;
    ++_containerChanges;
    // A new place ends any leaving, so the next Hide isn't turned away.
    _isExecutedBehaviours = false;
    // Hidden elements wait where nothing is seen.
    Transform* const hidden = _dataManager ? _dataManager->GetData<Transform>("UI Hidden") : nullptr;
    SceneObject* const parent = container ? &container->GetObject() : hidden ? &hidden->GetObject() : nullptr;
    GetObject().SetParent(parent, Keep::Local);
    if (GetObject().IsActive() != (container != nullptr)) SetActive(container != nullptr);
    // Raised last, when the container and the parent are already the new ones.
    OnContainerChanged.Raise(*this);
}

Task<> UiElement::ExecuteShowBehaviours() {
    Initialize(_showBehaviours, nullptr);
    co_await Execute(_showBehaviours);
}

Task<> UiElement::ExecuteHideBehaviours() {
    // Set before the first wait, as Hide uses it to turn away a second call. If a step throws, it
    // stays set until SetContainer clears it.
    _isExecutedBehaviours = true;
    Initialize(_hideBehaviours, nullptr);
    co_await Execute(_hideBehaviours);
    _isExecutedBehaviours = false;
}

Task<> UiElement::Hide() {
    if (!_container || _isExecutedBehaviours) co_return;
    // If the count is 3 here and the element moves to another layer during the steps, it is 4
    // afterwards, and the element stays where it was put.
    const int changes = _containerChanges;
    try {
        co_await ExecuteHideBehaviours();
    } catch (const std::exception&) {
        Log::Exception(GetObject().GetPath());  // An element that stayed would block the screen for good.
    }
    if (changes == _containerChanges) SetContainer(nullptr);
}

}  // namespace game

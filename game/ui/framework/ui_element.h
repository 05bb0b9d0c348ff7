#pragma once
// Whatever the interface is put together from: screens, popups, bars, buttons, counters. UiManager shows and hides them
// by their classes (ui_manager.h). The steps by which one appears and leaves are written in its template.
#include "game/core/scene_object_instance.h"
#include "game/services/touch/interactable.h"
#include "game/ui/behaviours/behaviour.h"

namespace game {

class Button;
class DataManager;
class UiContainer;
class UiManager;

class UiElement : public Interactable, public IAssetInstance {
    REFLECTED(UiElement, Interactable, IAssetInstance)
    static void Describe(Fields<UiElement>& fields);

public:
    Event<UiElement&> OnContainerChanged;

    SceneObject& AssetObject() const override { return GetObject(); }
    void Release() { OnReleased.Raise(*this); }

    // Shows it there; none hides it.
    void SetContainer(UiContainer* container);
    UiContainer* GetContainer() const { return _container.Get(); }

    Task<> ExecuteShowBehaviours();
    // Runs the hide steps and leaves the element in its container.
    Task<> ExecuteHideBehaviours();
    // Runs the hide steps and then takes the element off the screen, also when a step fails. It stays when it was shown
    // anew meanwhile. A call for an element that is already leaving does nothing.
    Task<> Hide();
    void InterruptHideBehaviours() { Interrupt(_hideBehaviours); }
    bool IsExecutedBehaviours() const { return _isExecutedBehaviours; }  // it is leaving

protected:
    void OnDisable() override;

    // Calls the reaction on each click of the button until this element is disabled, so OnEnable is the place for it.
    // The reaction is a function or a method of this element: OnClick(_take, &GiftScreen::Take). A task that the
    // method returns runs on by itself.
    void OnClick(const Ref<Button>& button, std::function<void()> reaction);
    template <class Element, class Result>
    void OnClick(const Ref<Button>& button, Result (Element::*method)()) {
        OnClick(button, [element = static_cast<Element*>(this), method] {
            if constexpr (std::is_void_v<Result>)
                (element->*method)();
            else
                (element->*method)().Forget();
        });
    }

    DataManager* _dataManager = nullptr;
    UiManager* _uiManager = nullptr;

private:
    void Construct(Needs needs, Container& container);

    bool _autoRelease = true;  // whenever it is disabled, the next user may have it
    Behaviours _showBehaviours, _hideBehaviours;

    Ref<UiContainer> _container;
    int _containerChanges = 0;
    bool _isExecutedBehaviours = false;
};

// Show and hide steps that a base template, such as ui/screens/popup, offers to the UiElement on the same object.
// The element takes each list for which it has no steps of its own.
class DefaultSteps : public Component {
    REFLECTED(DefaultSteps, Component)
    static void Describe(Fields<DefaultSteps>& fields);
    friend class UiElement;

    Behaviours _showBehaviours, _hideBehaviours;
};

// A full screen or a popup.
class AbstractScreen : public UiElement {
    REFLECTED(AbstractScreen, UiElement)
};

}  // namespace game

#pragma once
// A layer of the interface, known by its number. Its place among the others is that of its object on the canvas.
#include <vector>

#include "engine/scene/component.h"
#include "game/ui/ui_element.h"

namespace game {

// The layers that the game's scenes have.
namespace UiLayers {
inline constexpr int Top = 6, TopLevel = 7, Screens = 8;          // in the menu
inline constexpr int Popups = 9, Loading = 10, Matchmaking = 11;  // everywhere
}  // namespace UiLayers

class UiContainer : public Component {
    REFLECTED(UiContainer, Component)
    static void Describe(Fields<UiContainer>& fields);

public:
    int LayerOrder() const { return _layerOrder; }

    // In the order in which they came.
    std::vector<UiElement*> GetElements() const;
    // By their exact class.
    std::vector<UiElement*> GetElements(const Type& type) const;
    UiElement* GetElement(const Type& type) const;  // the first, or none
    template <class T>
    T* GetElement() const {
        return static_cast<T*>(GetElement(TypeOf<T>()));
    }
    bool ContainsElement(const Type& type) const { return GetElement(type); }

    void AddElement(UiElement& element);
    void RemoveElement(UiElement& element);

    void HideAllElements();  // the last one first
    void HideAllElements(const Type& type);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(UiManager& uiManager) { _uiManager = &uiManager; }

    struct Shown {
        Ref<UiElement> element;
        Subscription onContainerChanged;
    };

    int _layerOrder = 0;
    UiManager* _uiManager = nullptr;
    std::vector<Shown> _elements;
};

}  // namespace game

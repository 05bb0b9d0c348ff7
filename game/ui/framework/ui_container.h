#pragma once
// A layer of the interface, known by its number. Its place among the others is that of its object on the canvas.
#include <stdexcept>
#include <vector>

#include "engine/scene/component.h"
#include "game/ui/framework/ui_element.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class UiContainer : public Component {
    REFLECTED(UiContainer, Component)
    static void Describe(Fields<UiContainer>& fields);

public:
    UiLayers LayerOrder() const { return _layerOrder; }

    // ---- Lookups go through the elements in the order in which they were added, and match the exact class.

    UiElement* GetElement(const UiElement& element) const;  // none when it isn't in this layer
    template <class T = UiElement>
    T* GetElement(const Type& type = TypeOf<T>()) const {
        return Cast<T>(FindElement(type));
    }
    template <class T>
    bool ContainsElement() const {
        return FindElement(TypeOf<T>());
    }
    bool ContainsElement(const Type& type) const { return FindElement(type); }

    // Unlike the other lookups, this one includes the classes derived from T.
    template <class T = UiElement>
    std::vector<T*> GetElements() const {
        std::vector<T*> elements;
        for (const Shown& shown : _elements)
            if (T* element = Cast<T>(shown.element.Get())) elements.push_back(element);
        return elements;
    }
    // Throws when it finds an element that isn't a T.
    template <class T = UiElement>
    std::vector<T*> GetElements(const Type& type) const {
        std::vector<T*> elements;
        for (UiElement* element : GetElements()) {
            if (&element->GetType() != &type) continue;
            if (!Is<T>(element))
                throw std::invalid_argument(std::string(type.name) + " is no " + std::string(TypeName<T>()));
            elements.push_back(Cast<T>(element));
        }
        return elements;
    }

    void AddElement(UiElement& element);
    void RemoveElement(UiElement& element);

    // ---- Hiding goes on by itself.

    void HideUiElement(UiElement* element);
    void HideAllElements();  // the last one first
    void HideAllElements(const Type& type);
    template <class T>
    void HideAllElements() {
        HideAllElements(TypeOf<T>());
    }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_uiManager); }
    UiElement* FindElement(const Type& type) const;
    void OnElementContainerChanged(UiElement& element) { RemoveElement(element); }

    struct Shown {
        Ref<UiElement> element;
        Subscription onContainerChanged;
    };

    UiLayers _layerOrder{};
    UiManager* _uiManager = nullptr;
    std::vector<Shown> _elements;
};

}  // namespace game

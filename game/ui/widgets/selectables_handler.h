#pragma once
// Things of which one is selected, such as the tabs of a screen.
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class ISelectable {
public:
    virtual ~ISelectable() = default;

    Event<ISelectable&> OnSelected, OnDeselected;

    virtual bool IsSelected() const = 0;  // at the start
    virtual void Select() = 0;
    virtual void Deselect() = 0;
};

// Deselects the one before when another is selected. Selecting the same one again deselects it.
class SelectablesHandler : public Component {
    REFLECTED(SelectablesHandler, Component)
    static void Describe(Fields<SelectablesHandler>& fields);

protected:
    void OnEnable() override;

private:
    void SelectedHandle(ISelectable& selectable);

    std::vector<Ref<ISelectable>> _selectables;
    Ref<ISelectable> _currentSelectable;
};

}  // namespace game

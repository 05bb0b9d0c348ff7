/*
 * Keeps track of the selected member of a group: each OnSelected leads to SelectedHandle, which
 * deselects the former one and remembers the sender.
 */
#include "game/ui/widgets/selectables_handler.h"

#include "engine/base/register.h"

namespace game {

REGISTER(SelectablesHandler)
void SelectablesHandler::Describe(Fields<SelectablesHandler>& fields) { FIELDS(_selectables); }

void SelectablesHandler::OnEnable() {
    // Read once before the loop, so if several report being selected, the last one becomes
    // current.
    const bool hasChosen{_currentSelectable};  // before the group was hidden
    for (const Ref<ISelectable>& selectable : _selectables) {
        if (!hasChosen && selectable->IsSelected()) _currentSelectable = selectable;
        WhileEnabled(selectable->OnSelected.Subscribe([this](ISelectable& sender) { SelectedHandle(sender); }));
    }
}

void SelectablesHandler::SelectedHandle(ISelectable& selectable) {
    if (_currentSelectable) _currentSelectable->Deselect();
    _currentSelectable = &selectable;
}

}  // namespace game

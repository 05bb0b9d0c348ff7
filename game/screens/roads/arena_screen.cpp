/*
 * Refreshes the arena cards on each opening and turns the scroller to the current arena, with the
 * button and page subscriptions held while the screen is enabled.
 */
#include "game/screens/roads/arena_screen.h"

#include "engine/base/register.h"
#include "game/progression/arenas/arena_manager.h"

namespace game {

REGISTER(ArenaScreen)
void ArenaScreen::Describe(Fields<ArenaScreen>& fields) { FIELDS(_arenaControllers, _scroll_Snap, _selectButton); }

void ArenaScreen::OnEnable() {
    AbstractScreen::OnEnable();
    OnClick(_selectButton, &ArenaScreen::HandleSelectButtonClick);
    WhileEnabled(_scroll_Snap->OnTargetChanged.Subscribe([this](int index) { OnTargetChange(index); }));
    UpdateCards();
    // The arena's id serves as the page index, so the cards have to lie in the order of the ids.
    _scroll_Snap->ChangeInDrag(_arenaManager->GetCurrentArenaInfo()->Id().Id());
}

void ArenaScreen::HandleSelectButtonClick() {
    UpdateCards();
    _selectButton->SetState(ButtonState::Passive);
    _selectButton->SetIsInteractable(false);
}

void ArenaScreen::UpdateCards() {
    // The place in the list is what tells a card which arena to show.
    for (int i = 0; i < std::ssize(_arenaControllers); ++i) _arenaControllers[i]->UpdatePanel(i).Forget();
}

}  // namespace game

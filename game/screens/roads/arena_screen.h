#pragma once
#include "game/screens/shell/arena_controllers.h"
#include "game/ui/widgets/scroll_snap.h"

namespace game {

// This screen lists the arenas, one card on each page, and opens at the player's own, which is always the highest one
// that he has reached.
class ArenaScreen : public AbstractScreen {
    REFLECTED(ArenaScreen, AbstractScreen)
    static void Describe(Fields<ArenaScreen>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_arenaManager); }
    void HandleSelectButtonClick();
    void OnTargetChange(int /*index*/) {}  // Turning a page selects nothing.
    void UpdateCards();

    std::vector<Ref<ArenaControllers>> _arenaControllers;
    Ref<scroll_snap> _scroll_Snap;
    Ref<Button> _selectButton;

    const ArenaManager* _arenaManager = nullptr;
};

}  // namespace game

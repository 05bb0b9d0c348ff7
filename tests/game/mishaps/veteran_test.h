#pragma once
// The whole game, standing in the menu, for a player who is well into it. He has a wall with a running job, a place in
// the league, tasks under way, a purchase and a duel behind him, and enough of each currency to buy things.
#include "tests/game/game_test.h"

namespace game {

namespace Legacy {
class GameManager;
}

struct VeteranTest : GameTest {
    VeteranTest();

    // The player finds his way from wherever he is into a new duel, shoots, and comes back to the menu.
    void PlayDuel(bool isVictory = true);
    // He goes home and looks at each tab and at his tasks, as far as they are open to him.
    void VisitScreens();
    // Ends the duel if one is being fought.
    void FinishDuel(bool isVictory);

private:
    void GoHome();
    Legacy::GameManager* FindDuel();
    bool IsFighting();
};

}  // namespace game

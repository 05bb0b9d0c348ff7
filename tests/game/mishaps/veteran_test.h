#pragma once
#include "tests/game/game_test.h"

namespace game {

namespace Legacy {
class GameManager;
}

// Buys the smallest pack of gems from the home screen.
inline constexpr const char* BuyGems = R"(
    tap Gems/More/Button
    wait-for Gems80/Buy
    wait 0.5
    tap Gems80/Buy
    wait-for Answers/Yes
    tap Answers/Yes
    wait-gone PurchasingProcessScreen)";

// The whole game, standing in the menu, for a player who is well into it. He has a wall with a running job, a place in
// the league, tasks under way, a purchase and a duel behind him, and enough of each currency to buy things.
struct VeteranTest : GameTest {
    VeteranTest();

    // The player finds his way from wherever he is into a new duel, shoots, and comes back to the menu.
    void PlayDuel(bool isVictory = true);
    // He goes home and looks at each tab and at his tasks, as far as they are open to him.
    void VisitScreens();
    void EnterDuel();
    // Ends the duel if one is being fought.
    void FinishDuel(bool isVictory);
    // Whatever is due on the way is looked at and taken.
    void GoHome();

private:
    Legacy::GameManager* FindDuel();
    bool IsFighting();
};

}  // namespace game

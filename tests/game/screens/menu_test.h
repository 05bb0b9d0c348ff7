#pragma once
// The whole game, standing in the real menu, for a player who has passed the first tutorial.
//
//     struct ShopScreenTest : MenuTest {};
//     TEST_F(ShopScreenTest, SellsGems) { Play("open ShopScreen\n tap Gems/Buy"); }
#include "game/screens/shell/new_bot_screen.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct MenuTest : GameTest {
    MenuTest() {
        AddAll();
        Start();
        Get<TutorialManager>().CompleteTutorialSequence("Game Tutorial");
        Restart();
        WaitForMenu();
    }

    UiManager& ui() { return Get<UiManager>(); }
    // A test calls this after a restart or a duel.
    void WaitForMenu() { Play("wait-for-menu\n wait 0.2"); }
};

}  // namespace game

#pragma once
// The whole game, standing in the real menu, for a player who has passed the tutorials.
//
//     struct ShopScreenTest : MenuTest {};
//     TEST_F(ShopScreenTest, SellsGems) { Play("open ShopScreen\n tap Gems/Buy"); }
#include "game/screens/shell/new_bot_screen.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "playtest/game/tutorials.h"
#include "tests/game/game_test.h"

namespace game {

struct MenuTest : GameTest {
    // The tutorials that are named here are still to come, and what they unlock is locked.
    explicit MenuTest(const std::vector<std::string>& dueTutorials = {}) {
        AddAll();
        Start();
        Get<TutorialManager>().CompleteTutorialSequence("Game Tutorial");
        playtest::PassMenuTutorials(*application->container, dueTutorials);
        Restart();
        WaitForMenu();
    }

    UiManager& ui() { return Get<UiManager>(); }
    // A test calls this after a restart or a duel.
    void WaitForMenu() { Play("wait-for-menu\n wait 0.2"); }
};

}  // namespace game

/*
 * Plays a script in a started game that takes the gift through its screen and opens that screen
 * again.
 */
#include "tests/game/game_test.h"

namespace game {

struct GiftScreenTest : GameTest {
    GiftScreenTest() {
        AddAll();
        Start();
    }
};

TEST_F(GiftScreenTest, PaysTheGiftAndThenShowsItLocked) {
    // The 100 coins given plus the gift of 250 make 350. The screen hides itself only after a
    // successful take, and the second opening shows that OnEnable reads the state afresh.
    Play(R"(
        given tutorial Game Tutorial
        given item SoftCurrencyId 100
        wait-for-menu
        open GiftScreen
        wait-for GiftScreen/Window/Content/Take
        expect-text GiftScreen/Window/Header/Title A gift for you
        expect-text GiftScreen/Window/Content/Amount 250
        tap GiftScreen/Window/Content/Take
        wait-gone GiftScreen
        expect-item SoftCurrencyId 350
        wait-text Coins 350

        open GiftScreen
        wait-for GiftScreen/Window/Close
        expect-state GiftScreen/Window/Content/Take Lock
        tap GiftScreen/Window/Close
        wait-gone GiftScreen
    )");
}

}  // namespace game

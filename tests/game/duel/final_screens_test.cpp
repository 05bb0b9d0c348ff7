/*
 * Runs the result prefab of a duel inside a started game and checks what the player sees and owns
 * afterwards. The fixture lets four seconds pass to get into the first duel. Open then
 * instantiates the prefab, Show receives the outcome, and a script waits for the buttons, taps
 * them and compares texts. Coins and Duels read the managers directly, so the stored result is
 * checked apart from the displayed one.
 */
#include "game/duel/final_screens.h"

#include <gmock/gmock.h>

#include "engine/scene/scenes.h"
#include "game/core/constants.h"
#include "game/items/inventories_manager.h"
#include "game/progression/arena_manager.h"
#include "game/screens/menu/new_bot_screen.h"
#include "game/shop/advertisement_manager.h"
#include "game/ui/ui_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct FinalScreensTest : GameTest {
    FinalScreensTest() {
        AddAll();
        Start();
        Pass(4);  // into the first duel
    }
    Legacy::FinalScreens& Open() {
        return *SceneObject::Instantiate(Content::Load<SceneObject>("duel/result"))
                    .GetComponent<Legacy::FinalScreens>();
    }
    int32_t Coins() { return Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId); }
    int32_t Duels() { return Get<ArenaManager>().GetTotalGames(GameResult::Total); }
};

TEST_F(FinalScreensTest, ADuelEndsOnce) {
    Legacy::FinalScreens& screens = Open();
    screens.Show(true);
    screens.Show(false);  // the connection was lost, too
    EXPECT_EQ(Duels(), 1);
    // The first call decides: 500 coins plus 60 for the victory make 560. Had the defeat been
    // booked as well, there would be 15 more coins and a second duel.
    EXPECT_EQ(Coins(), 560);
    Play(R"(
        wait-for Result/Screen/Safe/Continue
        expect Victory
        expect-not Defeat
        expect-text Coins/Amount x60
        tap Result/Screen/Safe/Continue
        tap-at 270 870
        wait 8
    )");
    EXPECT_TRUE(Get<UiManager>().ContainsUiElement<NewBotScreen>());
    KillAndRestart();
    EXPECT_EQ(Duels(), 1);
    EXPECT_EQ(Coins(), 560);
}

TEST_F(FinalScreensTest, AVideoDoublesTheCoinsOfAWinner) {
    Get<AdvertisementManager>().SkipRV = true;
    Open().Show(true);
    Play(R"(
        wait-for Coins/Double
        tap Coins/Double
        wait 1
        expect-text Coins/Amount x120
        expect-not Coins/Double
    )");
    // The video adds the 60 coins of the victory once more: 500 + 60 + 60.
    EXPECT_EQ(Coins(), 620);
}

TEST_F(FinalScreensTest, WhoLosesIsOfferedNoVideo) {
    Open().Show(false);
    Play(R"(
        wait-for Result/Screen/Safe/Continue
        expect Defeat
        expect-text Coins/Amount x15
        expect-not Coins/Double
    )");
}

}  // namespace game

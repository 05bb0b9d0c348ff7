/*
 * Checks in a started game that a gift pays 250 coins, that a second try is refused, and that the
 * saved date outlives a restart.
 */
#include "game/progression/gifts/gift_manager.h"

#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct GiftManagerTest : GameTest {
    GiftManagerTest() {
        AddAll();
        Start();
    }
    bool Take() { return Get<GiftManager>().TryTake().GetResult(); }
    int32_t GetCoins() { return Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId); }
};

TEST_F(GiftManagerTest, PaysOnceInEachIntervalEvenAcrossARestart) {
    const int32_t coins = GetCoins();
    EXPECT_TRUE(Take());
    EXPECT_FALSE(Take());

    Restart();
    // Seven hours are too few and the eighth is enough, so the test relies on the content setting
    // an interval shorter than the default 24.
    Play("calendar 7 hours");
    EXPECT_FALSE(Take());
    EXPECT_EQ(GetCoins(), coins + 250);

    Play("calendar 1 hours");
    EXPECT_TRUE(Take());
    EXPECT_EQ(GetCoins(), coins + 500);
}

}  // namespace game

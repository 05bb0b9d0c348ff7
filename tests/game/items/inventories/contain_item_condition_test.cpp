/*
 * Checks that a condition, authored or built directly, compares the owned amount of one item with
 * a threshold.
 */
#include "game/items/inventories/contain_item_condition.h"

#include "tests/game/economy_test.h"

namespace game {

TEST_F(EconomyTest, AConditionCountsWhatIsOwned) {
    Start();
    const auto condition = Authored<ContainItemCondition>(R"({ "_itemId": "HardCurrencyId", "_satisfyingValue": 5 })");
    application->container->Inject(*condition);
    condition->Initialize();
    Inventories().AddItem(Gems, 4, {});
    // Coins must not count towards gems: 4 + 4 would reach the threshold of 5, and 4 alone
    // doesn't.
    Inventories().AddItem(Coins, 4, {});
    EXPECT_FALSE(condition->WasSatisfied());
    EXPECT_EQ(condition->CurrentValue(), 4);
    Inventories().AddItem(Gems, 1, {});
    EXPECT_TRUE(condition->WasSatisfied());

    const ContainItemCondition all(Inventories(), Gems, 6);
    EXPECT_FALSE(all.IsSatisfying());
}

}  // namespace game

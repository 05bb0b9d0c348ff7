// These tests cover the examples for which the pages show no test.
#include <gmock/gmock.h>

#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "game/core/conditions/condition.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "tests/game/game_test.h"

namespace game {

// This test uses the plain fixture and never calls Start, as it only checks the content.
TEST_F(GameTest, TheContentHasNoMistakesWithTheExamplesInIt) {
    EXPECT_THAT(application->content->Check(), testing::IsEmpty());
}

// Each test on this fixture begins with a started game, so the managers can be fetched at once.
struct ExampleTest : GameTest {
    ExampleTest() {
        AddAll();
        Start();
    }
    void OpenCase() { Get<CasesManager>().OpenCaseSpecific(UID::Hash("WoodenCase")); }
    InventoriesManager& inventories() { return Get<InventoriesManager>(); }
};

TEST_F(ExampleTest, TheNewCardDropsFromACaseAndCanBeUpgraded) {
    const int32_t sparrow = UID::Hash("Sparrow");
    // A case need not contain the card, so up to 100 are opened, stopping at the first that does.
    for (int i = 0; i < 100 && inventories().GetItemAmount(sparrow) == 0; ++i) OpenCase();
    EXPECT_GT(inventories().GetItemAmount(sparrow), 0);
    EXPECT_TRUE(Get<UpgradeManager>().TryUpgrade(sparrow, false).GetResult());
    EXPECT_EQ(Get<UpgradeManager>().GetUpgradeLevel(sparrow), 1);
}

TEST_F(ExampleTest, TheNewFormulaNodeReadsTheCups) {
    FormulaValue value;
    value.SetFormula(Content::Load<AttributeFormulaObject>("formulas/by_cups"), {{"base", 20}});
    // The cups are added after the formula is set, so a value fixed at that earlier moment would
    // not count them. 300 cups have to turn the base of 20 into 23.
    inventories().AddItem(Constants::TrophiesCurrencyId, 300, "test");
    EXPECT_EQ(value.Value(), 23);
}

TEST_F(ExampleTest, TheNewConditionCountsOpenedCases) {
    const auto condition =
        FromJson<std::shared_ptr<Condition>>(R"({ "$type": "OpenCasesCondition", "_satisfyingValue": 2 })");
    // Deserializing leaves `_casesManager` null, and Listen subscribes through it, so Inject has
    // to come before Initialize.
    application->container->Inject(*condition);
    condition->Initialize();
    OpenCase();
    // One case out of the required two must not be enough.
    EXPECT_FALSE(condition->IsSatisfying());
    OpenCase();
    EXPECT_TRUE(condition->IsSatisfying());
}

}  // namespace game

/*
 * Covers how upgrade levels rise, what they cost, how level and payment are saved, and how
 * formulas read levels. The fixture writes its own upgrade entries into the economy's config
 * before the game starts, because the managers work from that config. A paid upgrade takes the
 * price of the next level from the inventory, raises the level and tells the listeners, and the
 * tests then look at coins, levels and files, often after a kill.
 */
#include "game/progression/upgrades/upgrade_manager.h"

#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "game/items/prices/price_attribute.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::HasSubstr;

struct UpgradesTest : EconomyTest {
    static constexpr int32_t Endless = UID::Hash("Endless");

    UpgradesTest() {
        // Oak overrides its basic price of 1 coin by level: the first set makes level 1 cost 40
        // coins, the second makes level 2 cost 100 coins and 3 gems. Elm has a maximum but no
        // price, and Endless has neither.
        ReadAuthored(R"({ "entries": { "Oak": { "StaticsTag": { "MaxLevelAttribute": 5,
            "PriceAttribute": { "_value": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 1 } },
            "AttributesSetAttribute": [
                { "Attributes": { "PriceAttribute": { "_value": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 40 } } } },
                { "Attributes": { "PriceAttribute": { "_value": { "type": "ComplexPrice", "_prices": [
                    { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                    { "type": "ItemPrice", "_itemId": "HardCurrencyId", "_amountFormula": 3 } ] } } } } ] } },
            "Elm": { "StaticsTag": { "MaxLevelAttribute": 2 } }, "Endless": {} } })",
                     *upgradeConfig);
        Start();
    }
    UpgradeManager& Upgrades() { return Get<UpgradeManager>(); }
    bool Pay(int32_t upgrade) { return Upgrades().TryUpgrade(upgrade, true).GetResult(); }
};

TEST_F(UpgradesTest, LevelsBeginAndEndWhereTheContentSays) {
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Elm), 1);
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Oak), 0);
    // An unpaid try reports success even at the maximum: three tries take Elm from 1 to 2 and no
    // further. AddUpgradeLevel knows no such limit and goes on to 5.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Upgrades().TryUpgrade(Elm, false).GetResult());
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Elm), 2);
    Upgrades().AddUpgradeLevel(Elm, 3);
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Elm), 5);
    EXPECT_TRUE(Upgrades().TryUpgrade(Endless, false).GetResult());
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Endless), 0) << "an entry without a maximum keeps its level";
    Upgrades().AddUpgradeLevel(Endless, 1);
    EXPECT_TRUE(Upgrades().TryUpgrade(Endless, false).GetResult());
    KillAndRestart();
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Elm), 5);
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Endless), 1);
}

TEST_F(UpgradesTest, CostWhatEachLevelCosts) {
    EXPECT_TRUE(Pay(Oak));
    // The test starts with 500 coins, and the first level costs 40.
    EXPECT_EQ(AmountOf(Coins), 460);
    EXPECT_FALSE(Pay(Oak));  // no gems
    EXPECT_EQ(AmountOf(Coins), 460);
    // 12 gems pay for exactly four levels at 3 gems each, and the coins fall by 4 * 100 from 460
    // to 60.
    Inventories().AddItem(Gems, 12, {});
    for (int level = 2; level <= 5; ++level) EXPECT_TRUE(Pay(Oak));  // from here on the last set counts
    EXPECT_EQ(AmountOf(Coins), 60);
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Oak), 5);
    EXPECT_FALSE(Pay(Oak));  // there is no further level
    EXPECT_EQ(AmountOf(Coins), 60);
}

TEST_F(UpgradesTest, NothingIsSoldWithoutAPriceOrBeyondTheLastLevel) {
    ExpectError("its entry has no price");
    EXPECT_FALSE(Pay(Elm));
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Elm), 1);
    EXPECT_THAT(log, HasSubstr("Elm can't be paid for"));
    // 500 coins and 12 gems would cover the price of the last set, so a refusal at level 7 comes
    // from the maximum of 5 and not from a lack of means.
    Inventories().AddItem(Gems, 12, {});
    Upgrades().AddUpgradeLevel(Oak, 7);
    EXPECT_FALSE(Pay(Oak));
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Oak), 7);
}

TEST_F(UpgradesTest, ALevelAndItsPaymentAreSavedTogether) {
    std::string savedWhenTold;
    const Subscription told = Upgrades().OnUpgraded.Subscribe(
        [&](const auto&) { savedWhenTold = ReadFile(folder.path / "Upgrades.database"); });
    Pay(Oak);
    EXPECT_THAT(savedWhenTold, HasSubstr(std::to_string(Oak)));
    KillAndRestart();
    EXPECT_EQ(AmountOf(Coins), 460);
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Oak), 1);
}

TEST_F(UpgradesTest, OneThatCannotBeSavedStandsAndIsSavedLater) {
    ExpectError("Is a directory");
    // A directory where the temporary file should go makes the write fail. The purchase still
    // counts in memory, and the pause after the directory is gone writes it, so both the coins and
    // the level survive the kill.
    const std::filesystem::path obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    std::filesystem::create_directory(obstacle);
    EXPECT_TRUE(Pay(Oak));
    std::filesystem::remove(obstacle);
    application->OnPause.Raise(true);
    KillAndRestart();
    EXPECT_EQ(AmountOf(Coins), 460);
    EXPECT_EQ(Upgrades().GetUpgradeLevel(Oak), 1);
}

TEST_F(UpgradesTest, FormulasReadTheLevelAndTheRarityOfTheirOwner) {
    ExpectError("Upgrade key not found at");
    const Formula formula("SelfUpgradeLevel + RarityAttributeSwitchNode(0, 10, 20, 30, 40, 50)");
    // The formula is built here directly, so its nodes must be injected by hand before the first
    // Evaluate.
    for (const auto& node : formula.GetNodes()) application->container->Inject(*node);
    const auto card =
        Authored<ItemData>(R"({ "StaticsTag": { "EpicRarityAttribute": {}, "UpgradeKeyAttribute": "Elm" } })");
    const auto plain = Authored<ItemData>("{}");
    // Elm is at level 1 and the epic rarity picks 30, which gives 31. A level set in the context
    // goes before the one of the upgrade key: 4 + 30 = 34. An item with neither key nor rarity
    // logs an error and yields 0.
    EXPECT_EQ(formula.Evaluate({FormulaContext(), {}, card.get()}), 31);
    EXPECT_EQ(formula.Evaluate({FormulaContext().Set<SelfUpgradeLevel>(4), {}, card.get()}), 34);
    EXPECT_EQ(formula.Evaluate({FormulaContext(), {}, plain.get()}), 0);
    EXPECT_THAT(log, HasSubstr("Upgrade key not found at"));
}

TEST_F(UpgradesTest, FormulasReadTheLevelOfAFixedEntry) {
    const Formula formula("10 * GetUpgradeLevel[Elm] + GetUpgradeLevel[Oak]");
    for (const auto& node : formula.GetNodes()) application->container->Inject(*node);
    EXPECT_EQ(formula.Evaluate({FormulaContext(), {}, nullptr}), 10);
    // The node needs its entry in brackets, and the formula is refused when it is built, not when
    // it is evaluated.
    EXPECT_THROW(Formula("GetUpgradeLevel + 1"), FormatError);
}

}  // namespace game

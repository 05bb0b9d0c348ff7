/*
 * Checks how stacks are added, taken, counted, saved and rolled back, and what listeners hear of
 * it. A test first starts the game, because the manager and the player's first items come with
 * that, and then may listen, which turns events into short texts in `told`. Calls without an
 * inventory id concern the base inventory, while others name one such as Temp. The tests of saving
 * change the file or the config, restart and ask the manager again. Rollbacks take a captured text
 * and bring the amounts back to it, telling the differences.
 */
#include "game/items/inventories/inventories_manager.h"

#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "game/core/attributes/tags.h"
#include "game/core/data_ref.h"
#include "game/items/item_attributes.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;

struct InventoriesTest : EconomyTest {
    std::vector<std::string> told;  // "+5 Base item_open_case"
    Subscriptions subscriptions;

    void StartListening() {
        Start();
        Listen();
    }
    void Listen() {
        told.clear();
        // Two coins added to Temp by "chest" read "+2 coins elsewhere by chest". Items other than
        // coins stay unnamed, and so does the base inventory.
        const auto tell = [this](const char* sign) {
            return [this, sign](int32_t inventory, int32_t item, int32_t amount, const PlacementInfo& placement) {
                const std::string where = inventory == Constants::BaseInventoryId ? "" : " elsewhere";
                told.push_back(sign + std::to_string(amount) + (item == Coins ? " coins" : "") + where +
                               (placement.PlacementId.empty() ? "" : " by " + placement.PlacementId));
            };
        };
        subscriptions.Add(Inventories().OnItemAdded.Subscribe(tell("+")));
        subscriptions.Add(Inventories().OnItemRemoved.Subscribe(tell("-")));
    }
    bool IsNew(int32_t item) { return Inventories().GetItem(item)->ContainAttribute<DynamicsTag, NewItemAttribute>(); }
};

TEST_F(InventoriesTest, ANewPlayerOwnsWhatTheContentSays) {
    StartListening();
    EXPECT_EQ(AmountOf(Coins), 500);
    EXPECT_EQ(AmountOf(Oak), 1);
    // What a player starts with isn't marked as new, unlike items added later.
    EXPECT_FALSE(IsNew(Oak));
    // Temp exists from the start and is empty, so this pointer isn't null.
    EXPECT_TRUE(Inventories().GetItems(Temp)->empty());
    EXPECT_EQ(Inventories().GetItem(Oak)->Id(), Oak);
}

TEST_F(InventoriesTest, AddsTakesAndTells) {
    StartListening();
    InventoriesManager& inventories = Inventories();
    inventories.AddItem(Gems, 5, "gift");
    inventories.AddItem(Gems, 3, "gift");
    EXPECT_EQ(AmountOf(Gems), 8);
    EXPECT_TRUE(IsNew(Gems));
    // Taking 9 of 8 gems is refused as a whole: nothing is taken and nothing is told. The -8 in
    // the list comes from RemoveAllItem. Elm, which the player doesn't own, is passed over
    // silently as well.
    inventories.RemoveItem(Gems, 9, "shop");  // more than there are
    inventories.RemoveItem(Elm, 1, "shop");
    inventories.RemoveAllItem(Gems, "shop");
    inventories.RemoveAllItem(Elm, "shop");
    // Without an amount, the question is whether a stack exists. With an amount, the stack must
    // hold at least that much.
    EXPECT_TRUE(inventories.ContainsItem(Gems));  // an empty stack
    EXPECT_FALSE(inventories.ContainsItem(Gems, 1));
    // Setting an amount tells the difference: 500 to 480 is -20, and 480 to 490 is +10.
    inventories.SetItemAmount(Coins, 480, "cheat");
    inventories.SetItemAmount(Coins, 490, "cheat");
    inventories.AddItem(Temp, Coins, 2, "chest");
    EXPECT_EQ(AmountOf(Coins), 490);
    EXPECT_THAT(told, ElementsAre("+5 by gift", "+3 by gift", "-8 by shop", "-20 coins by cheat", "+10 coins by cheat",
                                  "+2 coins elsewhere by chest"));
}

TEST_F(InventoriesTest, OneFailingListenerStopsNobody) {
    ExpectError("no screen");
    Start();
    // This listener subscribes before the recording one, so its exception comes while the other
    // still waits for the event.
    subscriptions.Add(Inventories().OnItemAdded.Subscribe([](auto&&...) { throw std::runtime_error("no screen"); }));
    Listen();
    Inventories().AddItem(Coins, 1, {});
    EXPECT_THAT(told, ElementsAre("+1 coins"));
    EXPECT_THAT(log, HasSubstr("no screen"));
}

TEST_F(InventoriesTest, KeepsEverythingAndBringsWhatIsNewInTheGame) {
    StartListening();
    Inventories().RemoveAllItem(Oak, {});
    Inventories().AddItem(Elm, 7, {});
    Inventories().AddItem(UID::Hash("Wheel"), Ash, 2, {});
    // This plays an update of the content that raises Oak to 3 and brings Vest. The save decides
    // what the player gets of it: Oak is already known there, even with an amount of 0, and Vest
    // isn't.
    ReadAuthored(R"({ "_initialItems": {
        "Base": [ { "ItemIdRef": "Oak", "Amount": 3 }, { "ItemIdRef": "Vest", "Amount": 3 } ] } })",
                 *inventoriesConfig);
    Restart();
    EXPECT_EQ(AmountOf(Coins), 500);
    EXPECT_EQ(AmountOf(Elm), 7);
    EXPECT_TRUE(IsNew(Elm));
    EXPECT_EQ(AmountOf(Oak), 0);   // spent: the player has had it
    EXPECT_EQ(AmountOf(Vest), 1);  // one, whatever new players get
    EXPECT_EQ(Inventories().GetItem(UID::Hash("Wheel"), Ash)->Amount(), 2);
}

TEST_F(InventoriesTest, ADamagedSaveIsSetAsideAndThePlayerBeginsAnew) {
    ExpectError("Inventories.database can't be read");
    // The save is empty, cut off, of the wrong kind, or valid JSON with an entry that isn't a
    // stack. In each case the player gets the 500 coins of a new one.
    for (const char* damage : {"", "{", "[1, 2]", R"({"1": {"2": {"$type": "Tag"}}})"}) {
        ReplaceFile(folder.path / "Inventories.database", damage);
        KillAndRestart();
        EXPECT_EQ(AmountOf(Coins), 500) << damage;
    }
}

TEST_F(InventoriesTest, ASaveThatHoldsNothingIsStillThatOfAReturningPlayer) {
    ReplaceFile(folder.path / "Inventories.database", "null");
    KillAndRestart();
    // The file can be read, so the player counts as a returning one to whom coins are new. Such
    // items come as a single piece, not as the 500 of a new player.
    EXPECT_EQ(AmountOf(Coins), 1);
}

TEST_F(InventoriesTest, GoesBackToWhereAPurchaseBegan) {
    StartListening();
    InventoriesManager& inventories = Inventories();
    inventories.AddItem(Gems, 50, {});
    const std::string before = inventories.CapturePurchaseState();
    inventories.AddItem(Gems, 100, {});
    inventories.AddItem(Elm, 2, {});
    inventories.RemoveItem(Coins, 30, {});
    inventories.AddItem(UID::Hash("Wheel"), Ash, 4, {});
    told.clear();
    inventories.RestorePurchaseState(before);
    // Coins go from 470 back to 500 and gems from 150 to 50. Elm and the other inventory weren't
    // there at the capture, so all they hold is taken.
    EXPECT_THAT(told, ElementsAre("+30 coins by purchase_rollback", "-100 by purchase_rollback",
                                  "-2 by purchase_rollback", "-4 elsewhere by purchase_rollback"));
    // A rollback removes stacks and inventories that came after the capture, where RemoveAllItem
    // would leave an empty stack.
    EXPECT_EQ(inventories.GetItem(Elm), nullptr);
    EXPECT_EQ(inventories.GetItems(UID::Hash("Wheel")), nullptr);
    told.clear();
    // The state already matches, so restoring it again tells nothing.
    inventories.RestorePurchaseState(before);
    EXPECT_THAT(told, ElementsAre());
    for (const char* invalid : {"null", "[1]"})
        EXPECT_THROW(inventories.RestorePurchaseState(invalid), std::exception) << invalid;
    // A text that can't be used throws before any amount changes.
    EXPECT_EQ(AmountOf(Gems), 50);
}

TEST_F(InventoriesTest, AViewKeepsAStackThatARollbackRemoves) {
    Start();
    const std::string before = Inventories().CapturePurchaseState();
    Inventories().AddItem(Elm, 2, {});
    // The reference shares ownership of the stack. After the rollback the inventory has no Elm,
    // but the view can still read its stack, which now says 0.
    const DataRef shown = Inventories().ShareItem(Elm);
    EXPECT_EQ(shown.As<Item>(), Inventories().GetItem(Elm));
    Inventories().RestorePurchaseState(before);
    EXPECT_EQ(Inventories().ShareItem(Elm), nullptr);
    ASSERT_TRUE(shown.Share<Item>());
    EXPECT_EQ(shown.As<Item>()->Amount(), 0);
}

TEST_F(InventoriesTest, AStackStandsForItsIdAndAmount) {
    StartListening();
    // An amount of 0 or less, or the id 0, makes both calls do nothing. Otherwise removing -5
    // coins could add 5.
    for (const Item& ignored : {Item(Coins, 0), Item(Coins, -5), Item(0, 5)}) {
        Inventories().AddItem(ignored, {});
        Inventories().RemoveItem(ignored, {});
    }
    Inventories().AddItem(Item(Coins, 7), {});
    Inventories().RemoveItem(Item(Coins, 2), {});
    EXPECT_THAT(told, ElementsAre("+7 coins", "-2 coins"));
    // 500 + 7 - 2 = 505 is exactly enough, and 506 is one too many.
    EXPECT_TRUE(Inventories().ContainsItem(Item(Coins, 505)));
    EXPECT_FALSE(Inventories().ContainsItem(Item(Coins, 506)));
    EXPECT_FALSE(Inventories().ContainsItem(Temp, Item(Coins)));
}

TEST_F(InventoriesTest, ANamedInventoryHasAmountsOfItsOwn) {
    StartListening();
    Inventories().SetItemAmount(Temp, Coins, 30, {});
    Inventories().SetItemAmount(Temp, Coins, 20, {});
    EXPECT_THAT(told, ElementsAre("+30 coins elsewhere", "-10 coins elsewhere"));
    EXPECT_EQ(Inventories().GetItemAmount(Temp, Coins), 20);
    EXPECT_EQ(Inventories().GetItemAmount(0, Coins), 0);  // Only a source names the default inventory by 0.
    EXPECT_TRUE(Inventories().ContainsItem(UIDRef<InventoriesConfig>(Temp), Coins));
    EXPECT_EQ(AmountOf(Coins), 500);
}

TEST_F(InventoriesTest, AnIdBelongsToOnePairOfInventories) {
    const UID chest = UID::FromString("Chest"), lid = UID::FromString("Lid");
    // The ids have to be added before Start, after which the inventory of the lid exists.
    EXPECT_TRUE(inventoriesConfig->TryAddInventoryId(chest, lid));
    // The lid is already the second id of a pair, so it can't be the first of another.
    EXPECT_FALSE(inventoriesConfig->TryAddInventoryId(lid, UID::FromString("Hinge")));
    EXPECT_EQ(inventoriesConfig->GetIds().back().Category, "Temp");
    Start();
    EXPECT_NE(Inventories().GetItems(lid), nullptr);
}

}  // namespace game

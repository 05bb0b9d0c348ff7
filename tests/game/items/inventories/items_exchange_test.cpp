/*
 * Checks how items pass between containers: a filter selects what may move, a receiver adds that
 * to its container and a provider takes from it. The fixture's chest has all three on one object.
 * Its receiver accepts soft currency up to 10 and its provider passes everything. Plain containers
 * and the Inventory component, which works together with InventoriesManager, have tests of their
 * own. Listen records what really moved, so refused and shortened requests show in `told`.
 */
#include "game/items/inventories/items_exchange.h"

#include "engine/base/serializer.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/inventories/inventory.h"
#include "game/items/inventories/items_filters.h"
#include "game/items/inventories/local_containers.h"
#include "game/items/prices/price.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {
namespace {

constexpr int32_t A = Constants::SoftCurrencyId, B = Constants::HardCurrencyId;
using Amounts = std::vector<std::pair<int32_t, int32_t>>;  // (item, amount)

struct ItemsExchangeTest : SceneTest {
    static Amounts Read(const IItemsFilter::Items& items) {
        Amounts amounts;
        for (const auto& item : items) amounts.emplace_back(item->Id(), item->Amount());
        return amounts;
    }
    // Notes additions, and removals as negative amounts.
    void Listen(const IItemsContainer& container) {
        subscriptions.Add(container.OnItemAdded.Subscribe(
            [this](int32_t, int32_t item, int32_t amount, const PlacementInfo&) { told.emplace_back(item, amount); }));
        subscriptions.Add(container.OnItemRemoved.Subscribe(
            [this](int32_t, int32_t item, int32_t amount, const PlacementInfo&) { told.emplace_back(item, -amount); }));
    }
    // The capacity of 10 is for all items together, not for each. Temp is the buffer that
    // AddTempItem fills.
    Inventory& PlaceBackpack() {
        return *Place(R"({ "components": [ { "type": "Inventory", "_inventoryId": "Backpack",
            "_buferInventoryId": "Temp", "DynamicsTag": { "CapacityAttribute": 10 } } ] })")
                    .GetComponent<Inventory>();
    }

    // The filter of the receiver looks at the chest's own container, so the room shrinks as the
    // chest fills: with 7 of 10 inside, 3 more fit.
    SceneObject& chest = Place(R"({ "components": [
        { "type": "MonoItemsContainer", "_items": { "SoftCurrencyId": {
            "StaticsTag": { "UIDAttribute": "SoftCurrencyId" }, "DynamicsTag": { "AmountAttribute": 7 } } } },
        { "type": "ItemsProvider", "_itemsContainer": "#", "_itemsFilter": { "type": "EmptyItemsFilter" } },
        { "type": "ItemsReceiver", "_itemsContainer": "#", "_itemsFilter":
            { "type": "ByAmountItemsFilter", "_itemsContainer": "#", "_itemId": "SoftCurrencyId", "_itemMaxAmount": 10 } } ] })");
    // This is found through `chest`, so it has to be declared after it.
    IItemsContainer& container = *chest.GetComponent<IItemsContainer>();
    Amounts told;
    Subscriptions subscriptions;
};

TEST_F(ItemsExchangeTest, FiltersSelectOnlyTheirItemsAndNoMoreThanIsLacking) {
    const auto upToTen = Make<ByAmountItemsFilter>(&container, A, 10);
    const auto upToFive = Make<ByAmountItemsFilter>(&container, 0, 0);
    // Reset takes both the item and the limit from the price. The chest holds no B, so all 5 are
    // lacking.
    upToFive->Reset(ItemPrice(B, 5));
    const auto both = Make<ComplexItemsFilter>(
        std::vector<std::shared_ptr<IItemsFilter>>{upToTen, upToFive, Make<ByIdItemsFilter>(A)});
    // The chest holds 7 A, so `upToTen` lets 3 through. That limit spans the whole offer: of three
    // stacks of 2 it takes 2, then 1, then none. In `both`, an item goes by the first filter that
    // selects it, so the last filter doesn't add the other 6 A. A complex filter without parts
    // selects nothing, while EmptyItemsFilter passes everything.
    const struct {
        std::shared_ptr<IItemsFilter> filter;
        Amounts offered, selected;
    } cases[] = {
        {Make<EmptyItemsFilter>(), {{A, 1}, {B, 2}}, {{A, 1}, {B, 2}}},
        {Make<ByIdItemsFilter>(B), {{A, 1}, {B, 2}}, {{B, 2}}},
        {upToTen, {{A, 5}}, {{A, 3}}},
        {upToTen, {{B, 4}, {A, 2}}, {{A, 2}}},
        {upToTen, {{A, 2}, {A, 2}, {A, 2}}, {{A, 2}, {A, 1}}},
        {Make<ByAmountItemsFilter>(&container, A, 7), {{A, 1}}, {}},
        {both, {{B, 9}, {A, 9}}, {{A, 3}, {B, 5}}},
        {Make<ComplexItemsFilter>(), {{A, 1}}, {}},
    };
    for (const auto& [filter, offered, selected] : cases) {
        IItemsFilter::Numbers ids, amounts;
        for (const auto& [id, amount] : offered) ids.push_back(id), amounts.push_back(amount);
        EXPECT_EQ(Read(filter->Select(ids, amounts)), selected);
        // The same offer as stacks instead of numbers must give the same result.
        EXPECT_EQ(Read(filter->Select(EmptyItemsFilter().Select(ids, amounts))), selected);
    }
    // Lists of unequal length are paired up to the end of the shorter one.
    EXPECT_EQ(EmptyItemsFilter().Select({1, 2, 3}, {5, 6}).size(), 2u);
}

TEST_F(ItemsExchangeTest, AChestTakesWhatFitsAndGivesWhatItHas) {
    Listen(container);
    auto& receiver = *chest.GetComponent<IItemsReceiver>();
    // B is refused by the filter. Of the 5 A only 3 fit, which fills the chest to 10, so the
    // single A after them finds no room.
    receiver.Receive(B, 3, {});
    receiver.Receive(A, 5, {});
    receiver.Receive({Make<Item>(A, 1)}, {});
    auto& provider = *chest.GetComponent<IItemsProvider>();
    // A request for more than the 10 inside fails without giving a part of it.
    EXPECT_FALSE(provider.TryProvide(A, 11, {}));
    EXPECT_TRUE(provider.TryProvide(Item(A, 4), {}));
    EXPECT_EQ(Read(provider.GetProvidedItems()), (Amounts{{A, 6}}));
    container.RemoveAllItem(A, {});
    EXPECT_EQ(told, (Amounts{{A, 3}, {A, -4}, {A, -6}}));
}

TEST_F(ItemsExchangeTest, APlainContainerCountsNoEmptyStackButFillsItAgain) {
    ItemsContainer bag(1);
    application->container->Inject(bag);
    bag.AddItem(A, 2);
    // Taking 3 of 2 does nothing. The next line empties the stack, which then no longer counts as
    // contained, unlike an empty stack in InventoriesManager.
    bag.RemoveItem(A, 3);
    bag.RemoveItem(A, 2);
    EXPECT_FALSE(bag.ContainsItem(A));
    bag.AddItem(A, 4);
    EXPECT_EQ(bag.GetItem(A)->Amount(), 4);

    const Json saved = ParseJson(ToJson(bag, {TypeTags::None}));
    // Items are saved as a list of entries with a Key, and the copy below has to read that form
    // back.
    EXPECT_EQ(saved["_items"].GetList().at(0)["Key"].GetInteger(), A);
    ItemsContainer copy;
    ReadJson(ToJson(bag), copy);
    EXPECT_EQ(copy.GetItem(A)->Amount(), 4);
}

TEST_F(ItemsExchangeTest, AnInventoryKeepsItsCapacityAndAnnouncesEachChangeOnce) {
    Inventory& backpack = PlaceBackpack();
    Listen(backpack);
    auto& inventories = Get<InventoriesManager>();
    backpack.AddItem(A, 4, {});
    inventories.AddItem(backpack.Id(), B, 3, {});
    inventories.AddItem(B, 99, {});  // the player's own
    backpack.AddItem(A, 4, {});      // It doesn't fit.
    // While disabled, the backpack tells of its own addition of 1 A but not of the 2 B that come
    // through the manager. Both still count: 4 + 1 A and 3 + 2 B make 10.
    backpack.SetEnabled(false);
    backpack.AddItem(A, 1, {});
    inventories.AddItem(backpack.Id(), B, 2, {});
    backpack.SetEnabled(true);
    EXPECT_EQ(backpack.GetItemsAmount(), 10);
    backpack.RemoveAllItems();
    EXPECT_EQ(told, (Amounts{{A, 4}, {B, 3}, {A, 1}, {A, -5}, {B, -5}}));
}

TEST_F(ItemsExchangeTest, ARemovalLeavesTheBufferOnlyWhenItHoldsThatMuch) {
    Inventory& backpack = PlaceBackpack();
    backpack.AddItem(A, 10, {});
    backpack.AddTempItem(A, 7, {});
    backpack.AddTempItem(A, 4, {});  // It doesn't fit.
    // The first removal finds 7 in the buffer and takes 5 from there too, leaving 2. The second
    // finds only 2, fewer than 5, and leaves them alone, though the backpack itself still goes
    // from 5 to 0.
    for (const int32_t left : {5, 0}) {
        backpack.RemoveItem(A, 5, {});
        EXPECT_EQ(backpack.GetItemAmount(A), left);
        EXPECT_EQ(backpack.GetTempItemAmount(A), 2);
    }
}

}  // namespace
}  // namespace game

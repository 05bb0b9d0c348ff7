/*
 * Checks that one manager turns items, rewards and prices into the type a caller asks for. The
 * fixture registers the converters before Start, and both tests go through the manager found
 * afterwards. A conversion can hand back the source itself, a stack that a later conversion
 * overwrites, or null.
 */
#include "game/items/converters_manager.h"

#include <gmock/gmock.h>

#include "tests/game/economy_test.h"

namespace game {

struct ConvertersTest : EconomyTest {
    ConvertersTest() {
        AddAll<ItemConverter, StaticDataConverter, ConvertersManager>();
        Start();
    }
    ConvertersManager& Converters() { return Get<ConvertersManager>(); }
};

TEST_F(ConvertersTest, MakeStacksOfWhateverStandsForAnItem) {
    Item item(UID::FromId(Elm), 2);
    EXPECT_EQ(Converters().Convert<Item>(item), &item);

    ItemReward reward(Oak, 3);
    const Item* stack = Converters().Convert<Item>(reward);
    EXPECT_EQ(stack->Id(), Oak);
    EXPECT_EQ(stack->Amount(), 3);
    // A source without an id or amount gives an empty stack, not null.
    AttributableContainer nothing;
    EXPECT_EQ(Converters().Convert<Item>(nothing), stack);  // the same one, changed
    EXPECT_EQ(stack->Id(), 0);
    EXPECT_EQ(stack->Amount(), 0);
    ComplexReward several;
    EXPECT_EQ(Converters().Convert<Item>(several), nullptr);
}

TEST_F(ConvertersTest, FindDefinitions) {
    ItemData* elm = itemsConfig->GetData(Elm);
    Item item(UID::FromId(Elm), 2);
    ItemPrice price(Elm, 3);
    // The casts hide the static types, so the manager has to choose by the runtime type.
    for (Object* data : {static_cast<Object*>(elm), static_cast<Object*>(&item), static_cast<Object*>(&price)})
        EXPECT_EQ(Converters().Convert<ItemData>(*data), elm);
    EXPECT_EQ(Converters().Convert<CaseData>(price), nullptr);
    EXPECT_THAT(log, testing::HasSubstr("Covertor of source ItemPrice to target CaseData does not exist!"));
}

}  // namespace game

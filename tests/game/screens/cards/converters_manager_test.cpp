/*
 * Checks that data of one kind is turned into another: a reward, a price or an empty container
 * goes in, and an item stack or an item's definition comes out, or null where the pair has no
 * answer. The fixture adds the two converters and their manager before it calls Start, and both
 * tests reach them through Converters().
 */
#include "game/screens/cards/views/converters_manager.h"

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
    const auto item = Make<Item>(Elm, 2);
    EXPECT_EQ(Converters().Convert<Item>(item), item.get());

    // The pointer is kept so that the lines below can watch this one stack being reused: the empty
    // container turns its Oak and 3 into 0 and 0.
    const std::shared_ptr<Item> stack = Converters().Convert(Make<ItemReward>(Oak, 3), Item::type).Share<Item>();
    ASSERT_NE(stack, nullptr);
    EXPECT_EQ(stack->Id(), Oak);
    EXPECT_EQ(stack->Amount(), 3);
    EXPECT_EQ(Converters().Convert<Item>(Make<AttributableContainer>()), stack.get());  // the same one, changed
    EXPECT_EQ(stack->Id(), 0);
    EXPECT_EQ(stack->Amount(), 0);
    EXPECT_EQ(Converters().Convert<Item>(Make<ComplexReward>()), nullptr);
    EXPECT_EQ(Converters().Convert<Item>(nullptr), nullptr);
}

TEST_F(ConvertersTest, FindDefinitions) {
    ExpectError("Covertor of source ItemPrice to target CaseData");
    ItemData* elm = itemsConfig->GetData(Elm);
    const auto price = Make<ItemPrice>(Elm, 3);
    for (const DataRef& data : {DataRef(elm), DataRef(Make<Item>(Elm, 2)), DataRef(price)})
        EXPECT_EQ(Converters().Convert<ItemData>(data), elm);
    EXPECT_EQ(Converters().Convert<CaseData>(price), nullptr);
    EXPECT_THAT(log, testing::HasSubstr("Covertor of source ItemPrice to target CaseData does not exist!"));
}

}  // namespace game

/*
 * Checks the real item config against its JSON forms: an override by item and attribute, the text
 * of all that can be overridden, and an item stack as a save holds it. The fixture runs the items
 * manager beside the loaded config, so a change made through one can be seen through the other.
 */
#include <gmock/gmock.h>

#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/item.h"
#include "game/items/items_manager.h"
#include "tests/game/game_test.h"

namespace game {

using testing::HasSubstr;

// The real items, from content to a save.
struct ItemsConfigTest : GameWith<ItemsManager> {
    static constexpr int32_t Woodpecker = UID::Hash("Woodpecker");
    ItemsConfig& config = Content::Load<ItemsConfig>("configs/items");
};

TEST_F(ItemsConfigTest, AnOverrideReachesEverybodyWhoHasTheItem) {
    const ItemData& rifle = *Get<ItemsManager>().GetItemData(Woodpecker);
    // The reference is taken before the override and read after it, so the new value has to arrive
    // in the attribute that its users already hold.
    const auto& aim = *rifle.GetAttribute<CharacteristicsTag, AimStabilityAttribute>();
    AttributableJSONOverridableConverter::Deserialize(config, R"([ { "DataId": "Woodpecker", "DataOverrides": [
        { "TagType": "CharacteristicsTag", "AttributeType": "AimStabilityAttribute", "Value": 75 } ] } ])");
    EXPECT_EQ(aim.Value(), 75);
}

TEST_F(ItemsConfigTest, AllThatMayBeChangedCanBeWrittenAndRead) {
    const std::string all = AttributableJSONOverridableConverter::Serialize(config);
    AttributableJSONOverridableConverter::Deserialize(config, all);
    EXPECT_EQ(AttributableJSONOverridableConverter::Serialize(config), all);
    // Equal texts are not enough: a value that was refused on reading also stays the same, and
    // only the log tells of it.
    EXPECT_THAT(log, Not(HasSubstr("stays as it was")));
}

TEST_F(ItemsConfigTest, AStackComesBackEqual) {
    Item stack(config.GetData(Woodpecker)->Id(), 3);
    stack.AddAttribute<DynamicsTag, NewItemAttribute>();
    const std::string saved = ToJson(stack);
    const auto read = FromJson<std::shared_ptr<Item>>(saved);
    EXPECT_EQ(ToJson(*read), saved);
    // A field left out of both texts would go unnoticed in the comparison above, so the object
    // itself is asked as well.
    EXPECT_EQ(read->Id(), Woodpecker);
    EXPECT_EQ(read->Amount(), 3);
    EXPECT_TRUE((read->ContainAttribute<DynamicsTag, NewItemAttribute>()));
}

}  // namespace game

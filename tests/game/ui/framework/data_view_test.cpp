/*
 * Checks how views hold the data they are given. A BaseDataContainer passes its data on to a view
 * that accepts only attribute stores, and weak pointers show who still keeps an item alive.
 * DataRef is the common wrapper: the tests fill it with a shared item, a boxed plain struct, a raw
 * definition and a scene object.
 */
#include "game/ui/framework/data_view.h"

#include "engine/base/register.h"
#include "game/items/item.h"
#include "game/items/items_config.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {
namespace {

// Accepts attribute stores, as the views of items do.
class StoreView : public AbstractDataView {
    REFLECTED(StoreView, AbstractDataView)
public:
    DataRef LastData() const override { return _lastData; }
    void Initialize(DataRef data) override {
        // Other data is ignored and the earlier data stays, so this view can hold something older
        // than its container does.
        if (data.As<IAttributable>()) _lastData = std::move(data);
    }

private:
    DataRef _lastData;
};
REGISTER(StoreView)

struct Status {
    int left = 0;
};

// An item has to come as a shared pointer; a bare one is refused at compile time. Definitions may
// be passed bare, as the test below does.
static_assert(std::convertible_to<ItemData*, DataRef> && !std::convertible_to<Item*, DataRef>);

struct DataViewTest : ScreenTest {
    const std::shared_ptr<UiConfig> config = Make<UiConfig>();
    DataViewTest() {
        Write("game_scope", R"({ "components": [ { "type": "GameScope" } ] })");
        Add<DataManager>();
        Add<AssetsManager>();
        Add<UiManager>(*config);
        Show(R"({ "name": "Card", "components": [ { "type": "BaseDataContainer", "_views": ["#Card/Name"] } ],
                  "children": [ { "name": "Name", "components": [ { "type": "StoreView" } ] } ] })");
    }
};

TEST_F(DataViewTest, KeepsItsDataUntilItAcceptsOtherData) {
    auto& card = Find<BaseDataContainer>("Card");
    auto& view = Find<StoreView>("Name");
    card.Initialize(Make<Item>(UID::FromString("Key"), 3));
    // Handing a container its own data back must not lose it.
    card.Initialize(card.LastData());
    ASSERT_TRUE(card.LastData().As<Item>());
    EXPECT_EQ(card.LastData().As<Item>()->Amount(), 3);
    EXPECT_EQ(view.LastData(), card.LastData());
    // Watches the item without keeping it alive.
    const std::weak_ptr<Item> item = card.LastData().Share<Item>();

    card.Initialize(DataRef::Box(Status{.left = 2}));
    EXPECT_EQ(card.LastData().As<Status>()->left, 2);
    EXPECT_FALSE(card.LastData().As<Item>());
    EXPECT_FALSE(item.expired());  // The view didn't accept the status.

    const auto definition = Make<ItemData>();
    card.Initialize(definition.get());
    EXPECT_EQ(view.LastData().As<ItemData>(), definition.get());
    EXPECT_FALSE(view.LastData().As<Status>());
    // The view was the last to hold the item and let it go when it accepted the definition.
    EXPECT_TRUE(item.expired());
}

TEST_F(DataViewTest, ForgetsASceneObjectThatIsDestroyed) {
    SceneObject& object = SceneObject::Create("Case");
    auto& card = Find<BaseDataContainer>("Card");
    card.Initialize(&object);
    EXPECT_EQ(card.LastData().As<SceneObject>(), &object);
    object.DestroyNow();
    // The reference turns empty by itself, with no call to the card, and doesn't keep pointing at
    // the destroyed object.
    EXPECT_FALSE(card.LastData());
}

}  // namespace
}  // namespace game

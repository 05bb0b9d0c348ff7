// A currency that the player gains flies into its counter.
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

// Puts the animations controller and the coin counter under one canvas, so that a test can compare
// the inventory, the flying icons and the label.
struct CounterTest : GameWith<GameManager, DatabaseManager, DataManager, InputManager, AssetsManager, UiManager,
                              ItemsManager, InventoriesManager> {
    CounterTest() {
        canvas.AddComponent<Canvas>();
        controller = Show("currency_animations").GetComponent<CurrencyAnimationsController>();
        coins = &Show("amount_coins");
        // The shown objects get one frame before a test changes an amount.
        application->Frame();
    }
    SceneObject& Show(const std::string& name) {
        return SceneObject::Instantiate(Content::Load<SceneObject>("ui/" + name), &canvas);
    }
    // This is what the player sees, which can lag behind the amount in the inventory.
    std::string GetText() { return coins->Find("Amount")->GetComponent<Label>()->GetText(); }
    size_t CountIcons() { return controller->GetObject().GetComponentsInChildren<CurrencyImage>().size(); }

    SceneObject& canvas = SceneObject::Create("Canvas");
    CurrencyAnimationsController* controller;
    SceneObject* coins;
    InventoriesManager& inventories = Get<InventoriesManager>();
};

// The grant and the call to Animate concern the same 3 coins, so there must be 3 icons and not 6.
TEST_F(CounterTest, SpraysOnceForAScreenThatGrantsAndAnimates) {
    inventories.AddItem(Constants::SoftCurrencyId, 3, "offer");
    controller->Animate(Constants::SoftCurrencyId, 3, canvas.GetTransform());
    Pass(0.3);
    EXPECT_EQ(CountIcons(), 3u);
}

TEST_F(CounterTest, ShowsLossesAtOnceAndGainsAMomentLater) {
    // With this filter emptied, the additions below bring icons without a call to Animate.
    ASSERT_TRUE(ReadAuthored(R"({ "_excludeItemsFilter": [] })", *controller).empty());
    EXPECT_EQ(GetText(), "500");
    inventories.RemoveItem(Constants::SoftCurrencyId, 20, "shop");
    EXPECT_EQ(GetText(), "480");
    inventories.AddItem(Constants::SoftCurrencyId, 3, "duel");
    Pass(0.3);
    EXPECT_EQ(CountIcons(), 3u);
    inventories.AddItem(Constants::SoftCurrencyId, 2000, "duel");
    // The inventory already holds 500 - 20 + 3 + 2000 = 2483 coins, while the label still shows
    // the amount from before both gains.
    EXPECT_EQ(GetText(), "480");
    Pass(0.3);
    EXPECT_EQ(GetText(), "2.4k");
    // A large gain gets fewer icons than coins: 2000 coins add 15, where 3 coins added 3. All 18
    // still exist although the label has moved on.
    EXPECT_EQ(CountIcons(), 3u + 15);
    Pass(3);
    EXPECT_EQ(CountIcons(), 0u);
}

TEST_F(CounterTest, CountsUpWhenTheIconsHaveLanded) {
    std::optional<ProggresInfo> told;
    const auto onLanded = controller->CompleteAction.Subscribe([&](const auto& progress) { told = progress; });
    // The two amounts differ on purpose. The label must end at 500 + 400 = 900, which is what the
    // inventory holds, and not at the 540 that the animated amount would give.
    controller->Animate(Constants::SoftCurrencyId, 40, canvas.GetTransform(), ProggresInfo{.CurrentLevel = 7});
    inventories.AddItem(Constants::SoftCurrencyId, 400, "offer");
    Pass(1.5);
    EXPECT_TRUE(controller->IsAnimate());
    EXPECT_EQ(GetText(), "500");
    const auto icon = controller->GetObject().GetComponentInChildren<CurrencyImage>();
    const glm::vec3 target = coins->GetTransform().GetPosition();
    // The icon is still short of the counter, so the unchanged 500 above belongs to a flight under
    // way.
    const float distance = glm::distance(icon->GetRect().GetPosition(), target);
    EXPECT_GT(distance, 0);
    while (controller->IsAnimate()) application->Frame();
    EXPECT_EQ(told->CurrentLevel, 7);
    Pass(0.2);
    // Shortly after the landing the label is between its old and new values, because it counts up
    // instead of jumping.
    EXPECT_NE(GetText(), "500");
    EXPECT_NE(GetText(), "900");
    Pass(1);
    EXPECT_EQ(GetText(), "900");

    coins->SetActive(false);  // no counter, no flight
    controller->Animate(Constants::SoftCurrencyId, 40, canvas.GetTransform());
    EXPECT_FALSE(controller->IsAnimate());
}

TEST_F(CounterTest, IsNotToldOfAFlyInThatWasDisabled) {
    int landed = 0;
    const auto onLanded = controller->CompleteAction.Subscribe([&](const auto&) { ++landed; });
    controller->Animate(Constants::SoftCurrencyId, 5, canvas.GetTransform());
    Pass(1);
    // The flight is cut off before it lands, so it must not report its completion.
    controller->GetObject().GetComponentInChildren<CurrencyAnimation>()->GetObject().SetActive(false);
    controller->Animate(Constants::SoftCurrencyId, 0, canvas.GetTransform());  // It takes the same instance.
    Pass(0.6);
    EXPECT_EQ(CountIcons(), 0u);
    // The one report is that of the second call, which completes even with an amount of 0 and no
    // icons.
    EXPECT_EQ(landed, 1);
    // This leaves time for a late report of the disabled flight, which would raise the count to 2.
    Pass(3);
    EXPECT_EQ(landed, 1);
}

}  // namespace
}  // namespace game

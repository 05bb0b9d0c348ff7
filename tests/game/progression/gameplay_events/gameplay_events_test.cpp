/*
 * Records what GameplayEventsManager announces and compares it with the state of the unlock
 * conditions behind the looks. Tokens drive the conditions: registering one moves a look forward,
 * raises an event and may unlock it. The fixture subscribes after the start, so the record holds
 * what a test itself sets off.
 */
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchase_protection.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/shop/offers/unlock_item_condition.h"
#include "game/tasks/tasks_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct GameplayEventsTest : GameTest {
    using Heard = std::vector<std::pair<GameplayEventType, std::string>>;
    Heard heard;  // with the name of the item, or "task"
    Subscription listening;

    GameplayEventsTest() {
        AddAll();
        Start();
        listening =
            Get<GameplayEventsManager>().GameplayEvent.Subscribe([this](GameplayEventType type, const DataRef& data) {
                // The data of an event may be an item, a task or something else. As() gives null
                // for a type that doesn't match, so the types are tried in turn, and other data is
                // recorded with an empty name.
                const auto* item = data.As<ItemData>();
                heard.emplace_back(type, item ? item->Id().Name() : data.As<Tasks::Task>() ? "task" : "");
            });
    }
    // The name must belong to an item with an UnlockItemCondition in its StaticsTag. The tests ask
    // again after a restart instead of keeping the reference.
    UnlockItemCondition& ConditionOf(std::string_view name) {
        const ItemData& item = *Get<ItemsManager>().GetItemData(UID::FromName(name));
        return *Cast<UnlockItemCondition>(item.GetValue<StaticsTag, ConditionAttribute>().get());
    }
};

TEST_F(GameplayEventsTest, EachStepTowardsALookIsAnnouncedUntilItIsUnlocked) {
    EXPECT_TRUE(ConditionOf("CalmFace").WasSatisfied());
    const int needed = ConditionOf("FierceFace").SatisfyingValue();
    // The loop runs two hits past the goal. If 3 were needed, hits 1 to 3 would be announced once
    // each, the unlocking one included, and hits 4 and 5 not at all.
    for (int hit = 1; hit <= needed + 2; ++hit) {
        heard.clear();
        Get<TokensManager>().RegisterToken(Constants::HeadShot);
        const Heard::value_type fierce(GameplayEventType::CostomizationUnlock, "FierceFace");
        // Other looks, such as the beard, count the same token, so just the events for this face
        // are counted.
        EXPECT_EQ(std::ranges::count(heard, fierce), hit <= needed ? 1 : 0) << hit;
        EXPECT_EQ(ConditionOf("FierceFace").WasSatisfied(), hit >= needed) << hit;
    }
    Restart();
    EXPECT_TRUE(ConditionOf("FierceFace").WasSatisfied());
    EXPECT_FALSE(ConditionOf("Beard").WasSatisfied());
}

TEST_F(GameplayEventsTest, WhatWasEarnedBeforeARestartIsNotShownAgain) {
    // The saved previous value must catch up with the 25 hits, since a lower one would leave
    // progress still to be shown.
    Get<TokensManager>().RegisterToken(Constants::HeadShot, 25);
    Restart();
    EXPECT_EQ(ConditionOf("Beard").PreviousValue(), 25);
}

TEST_F(GameplayEventsTest, ABoughtLookStaysUnlocked) {
    Get<InventoriesManager>().AddItem(Constants::HardCurrencyId, 100, {});
    const Task<bool> bought = Get<OffersManager>().TryExecute(ConditionOf("Beanie").OfferData());
    // The offer runs as a task, so time has to pass before its result is read.
    Pass(1);
    EXPECT_TRUE(bought.GetResult());
    EXPECT_EQ(heard, (Heard{{GameplayEventType::CostomizationUnlock, "Beanie"}}));
    KillAndRestart();
    EXPECT_TRUE(ConditionOf("Beanie").WasSatisfied());
    EXPECT_FALSE(ConditionOf("Shades").WasSatisfied());
}

TEST_F(GameplayEventsTest, APurchaseThatIsTakenBackLocksItsLookAndNoOther) {
    UnlockItemCondition &bought = ConditionOf("Beanie"), &earned = ConditionOf("FierceFace");
    Get<TokensManager>().RegisterToken(Constants::HeadShot);
    // Marks the first hit as shown. Taking back the purchase below must not reset this value along
    // with the bought look.
    earned.SavePrevious();
    Get<PurchaseProtection>().TryTogether([&] {
        Get<TokensManager>().RegisterToken(bought.TokenId());
        EXPECT_TRUE(bought.WasSatisfied());
        // Returning false takes back the token that was registered inside the call, although the
        // condition already counted as satisfied there.
        return false;
    });
    EXPECT_FALSE(bought.WasSatisfied());
    EXPECT_EQ(earned.PreviousValue(), 1);  // The banner goes on from there.
    // After the rollback the look can be unlocked again by the same token.
    Get<TokensManager>().RegisterToken(bought.TokenId());
    EXPECT_TRUE(bought.WasSatisfied());
}

TEST_F(GameplayEventsTest, EmojisAndTasksAreAnnouncedWithTheirData) {
    Get<GameplayEventsManager>().PlayEmoji(GameplayEventType::EnemyTextEmoji, UID::Hash("Laugh"));
    const auto task = Make<Tasks::Task>();
    Get<DailyTasksManager>().OnTaskChanged.Raise(task);
    Get<MainTasksManager>().OnTaskChanged.Raise(task);
    EXPECT_EQ(heard, (Heard{{GameplayEventType::EnemyTextEmoji, "Laugh"},
                            {GameplayEventType::TaskComplete, "task"},
                            {GameplayEventType::TaskComplete, "task"}}));
}

}  // namespace game

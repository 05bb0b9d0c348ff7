/*
 * Drives conditions with a purse of coins and counts what they tell. Purse raises an event after
 * each change, and CoinsCondition answers it with Check, which relies on ReadValue for the amount.
 * Start gives a condition its purse, subscribes the counters and initializes it, in that order.
 * The tests then move coins and compare the counts for single, repeatable, copied and grouped
 * conditions.
 */
#include "game/core/conditions/condition.h"

#include <gtest/gtest.h>

#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

// What the conditions below follow.
class Purse : public Object {
    REFLECTED(Purse, Object)
public:
    Event<> OnChanged;
    int coins = 0;
    void Add(int amount) {
        // The sum changes before the event is raised, because listeners read coins from inside it.
        coins += amount;
        OnChanged.Raise();
    }
};
REGISTER(Purse)

class CoinsCondition : public ValueCondition {
    REFLECTED(CoinsCondition, ValueCondition)
public:
    // The purse arrives through Inject. ReadValue and Listen use the pointer directly, so this has
    // to happen before Initialize.
    void Construct(Purse& purse) { _purse = &purse; }

protected:
    int ReadValue() const override { return _purse->coins; }
    void Listen() override {
        Keep(_purse->OnChanged.Subscribe([this] { Check(); }));
    }
    Purse* _purse = nullptr;
};
REGISTER(CoinsCondition)

struct ConditionTest : testing::Test {
    Container container;
    // Registering and getting in one expression lets the reference be bound right here; container
    // must stay declared above it.
    Purse& purse = (container.Register<Purse>(), container.Get<Purse>());
    int satisfied = 0, changed = 0;
    Subscriptions subscriptions;

    // The counters subscribe before Initialize, so a condition that already holds is counted too.
    // The second Initialize must have no effect, or the counts would double.
    void Start(Condition& condition) {
        container.Inject(condition);
        subscriptions.Add(condition.OnSatisfied.Subscribe([this](Condition&) { ++satisfied; }));
        subscriptions.Add(condition.OnChanged.Subscribe([this] { ++changed; }));
        condition.Initialize();
        condition.Initialize();
    }
    // The amount and the repeat flag are written through their reflected fields, found by name,
    // before the condition is started.
    static std::shared_ptr<CoinsCondition> Coins(int amount, bool isRepeatable = false) {
        auto condition = Make<CoinsCondition>();
        const Type& type = CoinsCondition::type;
        *static_cast<int*>(type.FindField("_satisfyingValue")->In(condition.get())) = amount;
        *static_cast<bool*>(type.FindField("_isRepeatable")->In(condition.get())) = isRepeatable;
        return condition;
    }
};

TEST_F(ConditionTest, TellsOnceWhenItComesTrue) {
    const auto condition = Coins(10);
    Start(*condition);
    // The purse holds 4, 10, 11, 6 and 11 in turn. It climbs to the required 10 twice, yet
    // OnSatisfied comes once because the condition is not repeatable.
    purse.Add(4);
    EXPECT_FALSE(condition->WasSatisfied());
    EXPECT_EQ(condition->Progress() / condition->Required(), 0.4f);
    purse.Add(6);
    purse.Add(1);
    purse.Add(-5);
    purse.Add(5);
    EXPECT_EQ(satisfied, 1);
    EXPECT_EQ(changed, 4);
    EXPECT_TRUE(condition->WasSatisfied());

    condition->Reset();
    EXPECT_FALSE(condition->WasSatisfied());
    condition->Initialize();  // it still holds
    EXPECT_EQ(satisfied, 2);
}

TEST_F(ConditionTest, ARepeatableOneTellsEachTime) {
    const auto condition = Coins(10, true);
    Start(*condition);
    // The purse holds 10, 15, 5 and 10. 15 tells nothing new; only the fall to 5 makes the second
    // 10 count.
    for (const int amount : {10, 5, -10, 5}) purse.Add(amount);
    EXPECT_EQ(satisfied, 2);
}

TEST_F(ConditionTest, ACopyKeepsItsStateAndTellsNothingAgain) {
    VoidCondition original;
    Start(original);
    EXPECT_EQ(satisfied, 1);
    const auto copy = original.CopyInstance();
    Start(*copy);
    EXPECT_TRUE(copy->WasSatisfied());
    EXPECT_EQ(satisfied, 1);
    // The source was never initialized, so its copy is not yet satisfied and tells at its own
    // start.
    const auto fresh = VoidCondition().CopyInstance();
    Start(*fresh);
    EXPECT_EQ(satisfied, 2);
}

TEST_F(ConditionTest, GroupsFollowTheirConditions) {
    // Only the groups are passed to Start, so the purse has to reach these conditions through the
    // group that holds them.
    const auto rich = Coins(10), poor = Coins(1);
    const auto neither = Make<NotCondition>(std::vector<std::shared_ptr<Condition>>{Coins(20)});
    AndCondition all({rich, neither});
    OrCondition any({rich, poor});
    Start(all);
    purse.Add(9);
    EXPECT_EQ(satisfied, 0);
    purse.Add(1);
    EXPECT_EQ(satisfied, 1);
    Start(any);
    EXPECT_EQ(satisfied, 2);
    // With 20 coins the condition inside neither holds, so neither fails and takes the whole group
    // with it, although the group was satisfied before.
    purse.Add(10);
    EXPECT_FALSE(all.IsSatisfying());
}

// A quest drops its conditions when they are met.
TEST_F(ConditionTest, MayBeDestroyedByWhatItTells) {
    auto condition = Coins(10);
    // Drops the sole owner while the condition is still raising its event, so whatever runs after
    // the callback must do without the condition's members. The subscriptions here and in the
    // fixture then outlive the event they belong to.
    const Subscription subscription = condition->OnSatisfied.Subscribe([&](Condition&) { condition.reset(); });
    Start(*condition);
    purse.Add(10);
    EXPECT_EQ(condition, nullptr);
}

}  // namespace game

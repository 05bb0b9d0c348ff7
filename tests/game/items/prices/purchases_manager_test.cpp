/*
 * Buys with single, nested and slow prices and checks both the answer and the coins that are left.
 * The economy fixture supplies a player with 500 coins, and a price handler defined here holds its
 * answer back until a test gives it. This lets a test look at the inventory while a payment is
 * still under way.
 */
#include "game/items/prices/purchases_manager.h"

#include "engine/tasks/completion.h"
#include "tests/game/economy_test.h"

namespace game {

// One that answers when it is told to, like a video or the store.
class SlowPrice : public IPrice {
    REFLECTED(SlowPrice, IPrice)
};
REGISTER(SlowPrice)
class SlowPriceHandler : public PriceHandler {
    REFLECTED(SlowPriceHandler, PriceHandler)
public:
    SlowPriceHandler() : PriceHandler(TypeOf<SlowPrice>()) {}
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

    // TryPurchase awaits this, so a payment stays open until a test sets it. Each new payment
    // needs a fresh one, because the old one already holds its answer.
    Completion<bool> paid;
};
REGISTER(SlowPriceHandler)

Task<bool> SlowPriceHandler::CanPurchase(std::shared_ptr<IPrice>, InventoryPurchaseSource) { co_return true; }
Task<bool> SlowPriceHandler::TryPurchase(std::shared_ptr<IPrice>, InventoryPurchaseSource) { co_return co_await paid; }

struct PurchasesTest : EconomyTest {
    PurchasesTest() { Start<SlowPriceHandler>(); }

    static std::shared_ptr<IPrice> Of(int32_t item, int32_t amount) { return Make<ItemPrice>(item, amount, "shop"); }
    static std::shared_ptr<IPrice> All(std::vector<std::shared_ptr<IPrice>> prices) {
        return Make<ComplexPrice>(std::move(prices));
    }
    PurchasesManager& Purchases() { return Get<PurchasesManager>(); }
};

TEST_F(PurchasesTest, TakeItemsWhenThereAreEnough) {
    struct Case {
        const char* what;
        std::shared_ptr<IPrice> price;
        bool isPaid;
        int coinsLeft;
    };
    // The cases share one inventory and build on each other, so their order matters. The one with
    // two parts takes 100 of the 500 coins and the Oak, which is why the next case lacks an Oak
    // and must leave the 400 coins alone. Two parts of 300 are each within 400, but their sum of
    // 600 is not. The last case spends the 400.
    const Case cases[] = {
        {"nothing to pay", nullptr, true, 500},
        {"free", Make<VoidPrice>(), true, 500},
        {"nobody takes it", Make<InAppPrice>(), false, 500},
        {"too little", Of(Coins, 501), false, 500},
        {"something never owned", Of(Gems, 0), false, 500},
        {"two parts", All({Of(Coins, 100), All({Of(Oak, 1), nullptr})}), true, 400},
        {"one part is missing", All({Of(Coins, 100), Of(Oak, 1)}), false, 400},
        {"only each part alone", All({Of(Coins, 300), Of(Coins, 300)}), false, 400},
        {"all there is", Of(Coins, 400), true, 0},
    };
    for (const auto& [what, price, isPaid, coinsLeft] : cases) {
        EXPECT_EQ(Purchases().CanPurchase(price).GetResult(), isPaid) << what;
        EXPECT_EQ(Purchases().TryPurchase(price).GetResult(), isPaid) << what;
        EXPECT_EQ(AmountOf(Coins), coinsLeft) << what;
    }
}

TEST_F(PurchasesTest, TakeNoItemsBeforeThePartThatWaitsIsPaid) {
    // The refusal comes first because it leaves all 500 coins for the second round, which then
    // pays 1 and 10 and ends at 489.
    for (const auto& [isPaid, coinsLeft] : {std::pair(false, 500), {true, 489}}) {
        Get<SlowPriceHandler>().paid = {};
        // The slow part stands between two item prices, so the check below shows that even the
        // coin listed before it is not taken while the payment waits.
        const Task<bool> payment = Purchases().TryPurchase(All({Of(Coins, 1), Make<SlowPrice>(), Of(Coins, 10)}));
        EXPECT_EQ(AmountOf(Coins), 500);
        Get<SlowPriceHandler>().paid.Set(isPaid);
        EXPECT_EQ(payment.GetResult(), isPaid);
        EXPECT_EQ(AmountOf(Coins), coinsLeft);
    }
}

TEST_F(PurchasesTest, CanComeOutOfAnotherInventory) {
    Inventories().AddItem(Temp, Coins, 5, {});
    // The main inventory could pay these 6 coins from its 500. The refusal shows that only the
    // inventory named in the source counts.
    EXPECT_FALSE(Purchases().TryPurchase(Of(Coins, 6), {Temp}).GetResult());
    EXPECT_TRUE(Purchases().TryPurchase(Of(Coins, 5), {Temp}).GetResult());
    EXPECT_EQ(AmountOf(Coins), 500);
}

}  // namespace game

/*
 * Grants rewards of several kinds and checks what reaches the inventories and the tokens, and
 * which rewards are refused. Most tests go through Receive from the economy fixture, while the one
 * for several rewards also asks the manager beforehand whether they can be received. The last two
 * look at the reward attributes alone: what a copy keeps and how an amount is bounded.
 */
#include "game/items/rewards/rewards_manager.h"

#include "game/items/rewards/reward_attributes.h"
#include "tests/game/economy_test.h"

namespace game {

// No handler is started for this type in particular, so a grant of it shows that a reward derived
// from ItemReward is handled like its base.
class BigReward : public ItemReward {
    REFLECTED(BigReward, ItemReward)
public:
    using ItemReward::ItemReward;
};
REGISTER(BigReward)

struct RewardsTest : EconomyTest {
    RewardsTest() { Start(); }
    int32_t TokensOf(std::string_view token) { return Get<TokensManager>().GetTokenAmount(UID::Hash(token)); }
    static std::shared_ptr<IReward> Token(std::string_view id) {
        return Authored<TokenReward>(R"({ "_tokenId": ")" + std::string(id) + R"(" })");
    }
};

TEST_F(RewardsTest, ItemsGoWhereTheSourceSays) {
    // The first two sources each put 5 gems into the main inventory, which makes the 10 below, and
    // the third puts its 5 into Temp. A plain source names no place, so its reward is refused.
    const std::pair<RewardSource, bool> sources[] = {{InventoryRewardSource(), true},
                                                     {ProgressRewardSource{3}, true},
                                                     {InventoryRewardSource{Temp}, true},
                                                     {RewardSource(), false}};
    for (const auto& [source, isGranted] : sources)
        EXPECT_EQ(Receive(Make<ItemReward>(Gems, 5, "gift"), source), isGranted) << GetName(source);
    EXPECT_EQ(AmountOf(Gems), 10);
    EXPECT_EQ(Inventories().GetItem(Temp, Gems)->Amount(), 5);
    EXPECT_TRUE(Receive(Make<BigReward>(Gems, 1)));
    EXPECT_FALSE(Receive(Make<RarityAmountReward>()));
    EXPECT_FALSE(Receive(nullptr));
}

TEST_F(RewardsTest, AnEndlessAmountGrantsNothing) {
    // The number 1e39 is above the largest float, about 3.4e38, and far beyond an int32_t. The
    // amount has to read as 0 and the reward be refused. As a price, the same amount must not turn
    // into something free, so it can't be paid.
    const auto reward = Authored<ItemReward>(R"({ "_itemId": "SoftCurrencyId", "_amountFormula": 1e39 })");
    EXPECT_FALSE(Receive(reward));
    EXPECT_EQ(reward->Amount(), 0);
    EXPECT_EQ(AmountOf(Coins), 500);
    const auto price = Authored<ItemPrice>(R"({ "_itemId": "SoftCurrencyId", "_amountFormula": 1e39 })");
    EXPECT_FALSE(Get<PurchasesManager>().CanPurchase(price).GetResult());
}

TEST_F(RewardsTest, TheFirstOfAnItemBringsItsToken) {
    Receive(Make<ItemReward>(Elm, 1));
    // A second Elm must not bring the token again. A token that is granted directly is still added
    // to the one that came with the item, which makes 2.
    Receive(Make<ItemReward>(Elm, 1));
    EXPECT_EQ(TokensOf("HasElm"), 1);
    Receive(Token("HasElm"));
    EXPECT_EQ(TokensOf("HasElm"), 2);
}

TEST_F(RewardsTest, SeveralAreGrantedUpToTheFirstThatIsRefused) {
    RewardsManager& rewards = Get<RewardsManager>();
    const auto gem = Make<ItemReward>(Gems, 1);
    const auto nobodys = Make<RarityAmountReward>();
    const auto whole = Make<ComplexReward>(std::vector<std::shared_ptr<IReward>>{gem, Token("HasElm"), gem});
    // The refused part stands in the middle. CanReceive turns the whole down beforehand, but
    // Receive grants the gem in front and never comes to the last one. With the 2 gems of the
    // other reward this makes 3.
    const auto broken = Make<ComplexReward>(std::vector<std::shared_ptr<IReward>>{gem, nobodys, gem});
    EXPECT_TRUE(rewards.CanReceive(whole, InventoryRewardSource()).GetResult());
    EXPECT_FALSE(rewards.CanReceive(broken, InventoryRewardSource()).GetResult());
    EXPECT_TRUE(Receive(whole));
    EXPECT_FALSE(Receive(broken));
    EXPECT_EQ(AmountOf(Gems), 3);
    EXPECT_EQ(TokensOf("HasElm"), 1);
}

TEST_F(RewardsTest, TheCopyOfABonusIsAPlainReward) {
    BonusRewardAttribute bonus;
    bonus.SetValue(Make<ItemReward>(Gems, 5));
    const auto copy = bonus.CopyInstance();
    // The exact type is compared, because a cast to RewardAttribute alone would also accept a copy
    // that was still a bonus.
    EXPECT_EQ(&copy->GetType(), &RewardAttribute::type);
    EXPECT_EQ(Cast<RewardAttribute>(copy)->Value(), bonus.Value());
    EXPECT_FALSE(copy->Equals(bonus)) << "a plain reward equals only itself";
    // Two bonuses count as equal although one holds a reward and the other was never given any.
    EXPECT_TRUE(bonus.Equals(BonusRewardAttribute()));
}

TEST_F(RewardsTest, AnAmountStaysWithinTheBoundsThatItWasSetIn) {
    const auto amount = Authored<FormulaRewardAttribute>(R"({ "_maxValue": 10 })");
    amount->SetValue(-3);
    EXPECT_EQ(amount->Value(), 0);
    amount->SetValue(15);
    EXPECT_EQ(amount->Value(), 10);
    // The bounds work at the moment a value is set: -3 becomes 0 and 15 becomes 10. A maximum
    // lowered to 5 later does not cut the 10, and copying does not apply it either.
    amount->SetMaxValue(5);
    EXPECT_EQ(Cast<FormulaRewardAttribute>(amount->CopyInstance())->Value(), 10);
}

}  // namespace game

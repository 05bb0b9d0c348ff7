/*
 * Opens four small authored cases through CasesManager and checks what comes out: the rewards, the
 * queue of cases still to obtain, the opening counts and the log. The fixture writes the case
 * config before it starts the game, so the managers come up with these cases. A test then opens a
 * case, reads the amounts from the returned rewards and compares them with the inventory or with
 * what is left after a restart. Pools are kept so small, or ranges so narrow, that most outcomes
 * are certain in spite of the random draws.
 */
#include "game/progression/cases/cases_manager.h"

#include <gmock/gmock.h>

#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;

struct CasesTest : EconomyTest {
    // The ids are hashes of the entry names in the config below, so a renamed entry must be
    // renamed here too.
    static constexpr int32_t Crate = UID::Hash("Crate"), Chest = UID::Hash("Chest"), Trunk = UID::Hash("Trunk"),
                             Basket = UID::Hash("Basket");

    // Crate lacks IgnoreTutorial, so Ash stays out of it until the shotgun token is registered,
    // while the other three give Ash at once. Trunk lists its epic pool before the rare one on
    // purpose, so that a search in authored order would give a different card than a search by
    // rarity. In Basket the rare cards stand in the guaranteed pool, which leaves no rarer
    // ordinary pool to fall back on.
    CasesTest() {
        ReadAuthored(R"({ "CurrencyDeviationMultiplier": 0.5, "entries": {
            "Crate": {
                "StaticsTag": { "RequiredCardsAmountAttribute": 3 },
                "GuaranteedDropDatas": [ { "_rarity": "RareRarityAttribute", "_minQuantity": 4, "_maxQuantity": 6,
                                           "_itemsToDrop": [ { "_id": "Elm" } ] } ],
                "DropDatas": [ { "_rarity": "CommonRarityAttribute", "_weight": 100, "_minQuantity": 2, "_maxQuantity": 2,
                                 "_itemsToDrop": [ { "_id": "Oak" }, { "_id": "Ash" }, { "_id": "Gone" }, { "_id": "Vest" } ] } ],
                "SoftCurrencyReward": { "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                "HardCurrencyReward": { "_itemId": "HardCurrencyId", "_amountFormula": 10 } },
            "Chest": {
                "StaticsTag": { "RequiredCardsAmountAttribute": 2, "NewCardDropChanceAttribute": 100, "MaxCardsAmountAttribute": 9 },
                "IgnoreTutorial": true,
                "DropDatas": [ { "_rarity": "CommonRarityAttribute", "_minQuantity": 1, "_maxQuantity": 1,
                                 "_itemsToDrop": [ { "_id": "Oak" }, { "_id": "Ash" } ] } ] },
            "Trunk": {
                "StaticsTag": { "RequiredCardsAmountAttribute": 1 }, "IgnoreTutorial": true,
                "GuaranteedDropDatas": [ { "_rarity": "CommonRarityAttribute", "_minQuantity": 9, "_maxQuantity": 9,
                                           "_itemsToDrop": [ { "_id": "Oak" } ] } ],
                "DropDatas": [ { "_rarity": "EpicRarityAttribute", "_minQuantity": 2, "_maxQuantity": 2,
                                 "_itemsToDrop": [ { "_id": "Elm" } ] },
                               { "_rarity": "RareRarityAttribute", "_minQuantity": 4, "_maxQuantity": 4,
                                 "_itemsToDrop": [ { "_id": "Ash" } ] } ] },
            "Basket": {
                "StaticsTag": { "RequiredCardsAmountAttribute": 2 }, "IgnoreTutorial": true,
                "GuaranteedDropDatas": [ { "_rarity": "RareRarityAttribute", "_minQuantity": 4, "_maxQuantity": 4,
                                           "_itemsToDrop": [ { "_id": "Elm" }, { "_id": "Ash" } ] } ],
                "DropDatas": [ { "_rarity": "CommonRarityAttribute", "_minQuantity": 9, "_maxQuantity": 9,
                                 "_itemsToDrop": [ { "_id": "Oak" } ] } ] } } })",
                     *casesConfig);
        Start();
    }
    CasesManager& Cases() { return Get<CasesManager>(); }
    // Returns the amount of the first reward for the item, not a sum over several, and 0 when
    // there is none. The cast is used without a check, so the rewards passed in must be
    // ItemRewards.
    static int32_t CardsIn(const CasesManager::Rewards& rewards, int32_t item) {
        for (const auto& reward : rewards)
            if (const auto* items = Cast<ItemReward>(reward.get()); items->ItemId().Id() == item)
                return items->Amount();
        return 0;
    }
};

TEST_F(CasesTest, WaitInAQueue) {
    ExpectError("Removed invalid cases from persisted queue");
    // An amount of 2 queues the crate twice. After the chest is added and one crate removed, one
    // crate and the chest remain, which is what the first restart has to bring back.
    EXPECT_TRUE(Receive(Make<CaseReward>(Crate, 2), RewardSource()));
    EXPECT_FALSE(Receive(Make<CaseReward>(Crate, 0)));
    // 1e39 fits neither an int32_t nor a float. The amount comes out as the lowest int32_t, and
    // such a reward is refused just like one with an amount of 0.
    const auto endless = Make<CaseReward>();
    ReadAuthored(R"({ "_caseId": "Crate", "_amountFormula": 1e39 })", *endless);
    ASSERT_EQ(endless->Amount(), std::numeric_limits<int32_t>::min());
    EXPECT_FALSE(Receive(endless));
    EXPECT_FALSE(Receive(Make<CaseReward>(UID::Hash("Gone"), 1)));
    Cases().AddCaseToQueue(Chest);
    Cases().RemoveCaseFromQueue(Crate);
    Restart();
    EXPECT_THAT(Cases().CaseIdToObtainQueue(), ElementsAre(CaseRef(Crate), CaseRef(Chest)));

    // The chest is now missing from the config while it still waits in the saved queue. The
    // restart drops it, keeps the crate although its entry is empty, and logs the removal.
    ReadAuthored(R"({ "entries": { "Crate": {} } })", *casesConfig);
    Restart();
    EXPECT_THAT(Cases().CaseIdToObtainQueue(), ElementsAre(CaseRef(Crate)));
    EXPECT_THAT(log, HasSubstr("Removed invalid cases from persisted queue"));
}

TEST_F(CasesTest, GrantWhatTheyHold) {
    ExpectError("No more candidates to drop");
    // The crate asks for three cards. The guaranteed pool gives Elm and the common pool gives Oak,
    // and together with coins and gems that makes four rewards.
    const CasesManager::Rewards rewards = Cases().OpenCaseSpecific(Crate);
    EXPECT_EQ(rewards.size(), 4u);  // no shotgun before the player knows it: the third draw finds nothing
    EXPECT_THAT(log, HasSubstr("No more candidates to drop from CommonRarityAttribute pool."));
    EXPECT_THAT(log, HasSubstr("generate Guaranteed: RareRarityAttribute"));
    EXPECT_THAT(log, HasSubstr("Generated Reward Oak amount: 2 [2-2]"));
    const int32_t elms = CardsIn(rewards, Elm), coins = CardsIn(rewards, Coins);
    EXPECT_TRUE(elms >= 4 && elms <= 6) << elms;
    // The authored 100 coins vary by the deviation multiplier of 0.5, hence 50 to 150.
    EXPECT_TRUE(coins >= 50 && coins <= 150) << coins;
    EXPECT_EQ(CardsIn(rewards, Oak), 2);
    // Both currencies share one random factor: if 100 coins become 123, the 10 gems become 12. Two
    // separate draws would break this line.
    EXPECT_EQ(CardsIn(rewards, Gems), RoundToInteger(coins / 10.f));
    EXPECT_EQ(AmountOf(Elm), elms);
    EXPECT_EQ(AmountOf(Coins), 500 + coins);
    EXPECT_EQ(*Cases().CasesOpeningsCounts().Find(Crate), 1);
    EXPECT_TRUE(Cases().OpenCaseSpecific(UID::Hash("Gone")).empty());
    Restart();
    EXPECT_EQ(*Cases().CasesOpeningsCounts().Find(Crate), 1);

    // One of the three cards is guaranteed, so two draws are left for the common pool. With Oak
    // and Ash as its two candidates both must come, which makes the check certain.
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    EXPECT_EQ(CardsIn(Cases().OpenCaseSpecific(Crate), Ash), 2);
    Get<UpgradeManager>().AddUpgradeLevel(Ash, 5);
    EXPECT_EQ(CardsIn(Cases().OpenCaseSpecific(Crate), Ash), 0);  // it is at its last level
}

TEST_F(CasesTest, HoldRarerCardsInPlaceOfThoseAtTheirLastLevel) {
    ExpectError("No more candidates to drop");
    const std::vector<int32_t> cards{Oak, Ash, Elm};
    // Opens the case once and lists the amounts in the order of cards: Oak, Ash, Elm.
    const auto open = [&](int32_t caseId) {
        const CasesManager::Rewards rewards = Cases().OpenCaseSpecific(caseId);
        std::vector<int32_t> amounts;
        for (const int32_t card : cards) amounts.push_back(CardsIn(rewards, card));
        return amounts;
    };
    EXPECT_THAT(open(Trunk), ElementsAre(9, 0, 0));
    // Oak is now at its last level, so its pool is empty. Trunk passes on to the rare pool with 4
    // Ash, and not to the epic one that is authored first.
    Get<UpgradeManager>().AddUpgradeLevel(Oak, 5);
    EXPECT_THAT(open(Trunk), ElementsAre(0, 4, 0)) << "the next rarer pool comes first, wherever it stands";
    EXPECT_THAT(open(Basket), ElementsAre(0, 4, 4)) << "a guaranteed pool may be drawn from again";
    Get<UpgradeManager>().AddUpgradeLevel(Ash, 5);
    EXPECT_THAT(open(Trunk), ElementsAre(0, 0, 2));
    EXPECT_THAT(open(Basket), ElementsAre(0, 0, 4)) << "no card comes twice";
    // A single level is enough to bring Elm to its end. With no card left to upgrade, the case
    // gives none instead of failing.
    Get<UpgradeManager>().AddUpgradeLevel(Elm, 1);
    EXPECT_THAT(open(Trunk), ElementsAre(0, 0, 0));
}

TEST_F(CasesTest, PreferCardsThatThePlayerLacks) {
    ExpectError("No more candidates to drop");
    // The chance for a new card is 100, so a draw considers just the cards that the player lacks.
    // Ash is the one such card, and its amount of 1 is scaled up to the chest's maximum of 9. By
    // the second opening nothing is new, and both cards can come.
    const CasesManager::Rewards rewards = Cases().OpenCaseSpecific(Chest);
    EXPECT_EQ(rewards.size(), 1u);  // then the only new one is drawn already
    EXPECT_EQ(CardsIn(rewards, Ash), 9);
    EXPECT_EQ(Cases().OpenCaseSpecific(Chest).size(), 2u);
}

TEST_F(CasesTest, NameThePoolOfACardUnlessItIsOnlyGuaranteed) {
    const CaseData& crate = *Cases().GetCaseData(Crate);
    EXPECT_EQ(crate.GetDropDataByItemId(Ash), crate.DropDatas[0].get());
    EXPECT_EQ(crate.GetDropDataByItemId(Elm), nullptr);
}

TEST_F(CasesTest, CanBeOpenedForSingleCards) {
    // The chest draws two cards of amount 1. Here they stay at that amount, where OpenCaseSpecific
    // scales them to 9.
    const CasesManager::Rewards rewards = Cases().OpenPurchasedCase(Chest);
    EXPECT_EQ(CardsIn(rewards, Oak) + CardsIn(rewards, Ash), 2);
}

TEST(Cases, ScaleTheirCardsToATotal) {
    struct Case {
        std::vector<int> drawn;
        int total;
        std::vector<int> scaled;
    };
    // Halving 3, 5 and 2 gives 1.5, 2.5 and 1, and the rounded amounts still have to add up to
    // exactly 5. A total may also raise the amounts, as 1 and 1 become 5 and 5. A total of 0
    // leaves them as they are, and amounts that add up to 0 must not lead to a division by it.
    const Case cases[] = {{{3, 5, 2}, 5, {2, 2, 1}}, {{1, 1}, 10, {5, 5}}, {{1, 1, 1}, 2, {1, 1, 0}},
                          {{4, 2}, 0, {4, 2}},       {{0, 0}, 5, {0, 0}},  {{}, 5, {}}};
    for (const auto& [drawn, total, scaled] : cases) {
        std::vector<std::shared_ptr<ItemReward>> rewards;
        for (const int amount : drawn) rewards.push_back(Make<ItemReward>(1, amount));
        // The amounts are changed in the rewards themselves, so they are read back from the same
        // objects.
        CasesManager::ScaleToLimit(rewards, total);
        std::vector<int> amounts;
        for (const auto& reward : rewards) amounts.push_back(reward->Amount());
        EXPECT_EQ(amounts, scaled);
    }
}

}  // namespace game

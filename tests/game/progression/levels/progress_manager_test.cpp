/*
 * Feeds experience to ProgressManager through the inventory and checks the levels, the coins paid
 * for them and what survives a restart. Experience turns into levels as it arrives, while rewards
 * wait until TryReceiveProgressRewards is called. Several tests disturb this with throwing
 * subscribers, nested calls or a changed config, to show that a level is neither lost nor paid
 * twice.
 */
#include "game/progression/levels/progress_manager.h"

#include <gmock/gmock.h>

#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;

struct ProgressTest : EconomyTest {
    ProgressTest() {
        // The levels cost 100, 150 and 200 experience, and the first two pay 1 and 11 coins. The
        // amounts differ, so a sum shows which levels were paid.
        ReadAuthored(R"({ "_progressData": { "StaticsTag": {
            "ExperienceRequired": { "formula": "formulas/level_experience", "first": 100, "step": 50 }, "MaxLevelAttribute": 3,
            "RewardAttribute": { "type": "ItemReward", "_itemId": "SoftCurrencyId",
                                 "_amountFormula": { "formula": "formulas/by_rewarded_level", "first": 1, "step": 10 } }
        } } })",
                     *progressConfig);
        Start();
    }
    ProgressManager& Progress() { return Get<ProgressManager>(); }
    void Learn(int32_t experience) { Inventories().AddItem(Constants::ExpItemId, experience, {}); }
};

TEST_F(ProgressTest, ExperienceBecomesLevels) {
    std::vector<int32_t> levels;
    const Subscription onLevelUp = Progress().OnLevelUp.Subscribe([&](int32_t level) { levels.push_back(level); });
    Learn(99);
    EXPECT_EQ(Progress().CurrentLevel(), 0);
    Learn(161);  // 100, 150, and 10 are left
    EXPECT_THAT(levels, ElementsAre(1, 2));
    EXPECT_EQ(Progress().CurrentExp(), 10);
    EXPECT_EQ(Progress().MaxExp(), 200);
    // The 10 left over and the 1000 make 1010. The third level takes 200 of them, and 810 remain.
    Learn(1000);
    EXPECT_EQ(Progress().CurrentLevel(), 3);
    EXPECT_EQ(Progress().CurrentExp(), 810);  // behind the last level it stays
}

TEST_F(ProgressTest, ARequirementThatIsNoExperienceCountsAsOne) {
    // Infinity is written as a string because JSON has no number for it. The config is changed
    // without a restart, so MaxExp() has to read the current one.
    for (const char* experience : {"0", "-5", "\"Infinity\""}) {
        ReadAuthored(
            std::string(R"({ "_progressData": { "StaticsTag": { "ExperienceRequired": )") + experience + " } } }",
            *progressConfig);
        EXPECT_EQ(Progress().MaxExp(), 1) << experience;
    }
}

TEST_F(ProgressTest, EachLevelIsRewardedOnce) {
    Learn(250);
    Progress().TryReceiveProgressRewards();
    EXPECT_EQ(AmountOf(Coins), 500 + 1 + 11);
    Progress().TryReceiveProgressRewards();
    // Gives the save time to be written before the game is killed.
    Pass(3);
    KillAndRestart();
    Progress().TryReceiveProgressRewards();
    EXPECT_EQ(AmountOf(Coins), 512);
}

TEST_F(ProgressTest, AnUpdateWithFewerLevelsTakesNoneAndPaysThoseThatWait) {
    ReadAuthored(R"({ "_progressData": { "StaticsTag": { "ExperienceRequired": 100, "MaxLevelAttribute": 3,
        "RewardAttribute": { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 10 } } } })",
                 *progressConfig);
    Learn(300);
    // The limit falls below the level already reached, while three rewards of 10 are still unpaid.
    // They are paid in full, and new experience adds no level.
    progressConfig->ProgressData->SetValue<StaticsTag, MaxLevelAttribute>(1);
    Restart();
    EXPECT_EQ(Progress().CurrentLevel(), 3);
    Progress().TryReceiveProgressRewards();
    EXPECT_EQ(AmountOf(Coins), 530);
    Learn(1000);
    EXPECT_EQ(Progress().CurrentLevel(), 3);
}

TEST_F(ProgressTest, RequestsThatOverlapPayOnce) {
    Learn(100);
    // Paying the coins adds an item, so this handler asks for the rewards again in the middle of
    // the grant. The level must already count as taken by then, or it would be paid a second time.
    const Subscription again = Inventories().OnItemAdded.Subscribe(
        [&](int32_t, int32_t, int32_t, const PlacementInfo&) { Progress().TryReceiveProgressRewards(); });
    Progress().TryReceiveProgressRewards();
    EXPECT_EQ(AmountOf(Coins), 501);
    EXPECT_EQ(Progress().LastRewardedLevel(), 1);
}

TEST_F(ProgressTest, ALevelWhoseGrantThrowsHalfwayIsNotPaidAgain) {
    ExpectError("the token is stuck");
    ReadAuthored(R"({ "_progressData": { "StaticsTag": { "ExperienceRequired": 100, "MaxLevelAttribute": 3,
        "RewardAttribute": { "type": "ComplexReward", "_rewards": [
            { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 10 },
            { "type": "TokenReward", "_tokenId": "HasElm" } ] } } } })",
                 *progressConfig);
    Learn(200);
    // The reward gives its coins first and then the token, whose registration throws here. The
    // first level has thus paid 10 coins and counts as rewarded, and the second is not tried in
    // the same call. After the restart that one pays, which makes 520 and not 530.
    Subscription failing = Get<TokensManager>().OnTokenRegistered.Subscribe(
        [](const TokenRef&, int) { throw std::runtime_error("the token is stuck"); });
    Progress().TryReceiveProgressRewards();
    failing.Unsubscribe();
    EXPECT_EQ(AmountOf(Coins), 510);
    Pass(3);
    EXPECT_THAT(log, testing::HasSubstr("the token is stuck"));

    KillAndRestart();
    Progress().TryReceiveProgressRewards();
    EXPECT_EQ(AmountOf(Coins), 520);
}

TEST_F(ProgressTest, AFailingSubscriberCostsNoLevel) {
    ExpectError("the bar is gone");
    Subscription failing = Progress().OnLevelUp.Subscribe([](int32_t) { throw std::runtime_error("the bar is gone"); });
    // The handler throws at a level-up, yet both levels from 100 and 150 experience must be
    // reached and saved.
    Learn(250);
    failing.Unsubscribe();
    Pass(3);
    KillAndRestart();
    EXPECT_EQ(Progress().CurrentLevel(), 2);
}

TEST_F(ProgressTest, KeepsWhoThePlayerIs) {
    EXPECT_EQ(Progress().PlayerName(), "Player#5294");
    Progress().SetPlayerName("Nika");
    Progress().SetAvatar(4);
    Pass(3);
    KillAndRestart();
    EXPECT_EQ(Progress().PlayerName(), "Nika");
    EXPECT_EQ(Progress().AvatarId(), 4);
}

}  // namespace game

/*
 * Runs two chained quests against real token, inventory, reward and save managers. Tokens
 * registered by a test activate and complete "Both", whose completion activates "Next", and the
 * rewards of both end up as soft currency in the inventory. The tests restart or kill the game
 * between these steps and compare the coins gained, so a reward that is lost or paid twice shows
 * up as a wrong sum.
 */
#include "game/progression/quests/quests_manager.h"

#include <gmock/gmock.h>

#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/reward_handlers.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

struct QuestsTest : GameTest {
    static constexpr int32_t Both = UID::Hash("Both"), Next = UID::Hash("Next");

    QuestsTest() {
        Add<GameManager>();
        Add<DatabaseManager>();
        Add<TokensManager>();
        Add<ItemsManager>();
        Add<InventoriesManager>();
        Add<RewardsManager>();
        Add<ItemRewardHandler>();
        Add<QuestsManager>(*config);
        Start();
        initialCoins = GetCoins();
    }
    // Counts from the amount the player starts with. In the constructor initialCoins is still 0,
    // so the first call gives the full amount, which is then subtracted from later results.
    int32_t GetCoins() { return Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId) - initialCoins; }
    Quest& GetQuest(int32_t id) { return *Get<QuestsManager>().GetQuest(id); }
    void Register(const char* token, int amount = 1) {
        Get<TokensManager>().RegisterToken(UID::FromName(token), amount);
    }

    int32_t initialCoins = 0;
    // "Next" stands before "Both" although it depends on it, so the order of the entries must not
    // matter. "Both" lists its attributes as an array because one JSON object could not hold the
    // same condition key twice. Its two activation conditions must both hold, and its completion
    // needs 2 head shots and 3 leg shots.
    std::shared_ptr<QuestsConfig> config = Authored<QuestsConfig>(R"({ "QuestsDatabaseKey": "Quests", "entries": {
        "Next": { "StaticsTag": {
            "ActivateConditionAttribute": { "type": "QuestCompletedCondition", "_questId": "Both" },
            "CompleteConditionAttribute": { "type": "VoidCondition" },
            "RewardAttribute": { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 1 } } },
        "Both": { "StaticsTag": [
            { "ActivateConditionAttribute": { "type": "ContainTokenCondition", "_tokenId": "PlayGame" } },
            { "ActivateConditionAttribute": { "type": "ContainTokenCondition", "_tokenId": "WinGame" } },
            { "CompleteConditionAttribute":
                { "type": "RegisterTokenCondition", "_tokenId": "HeadShot", "_satisfyingValue": 2 } },
            { "CompleteConditionAttribute":
                { "type": "RegisterTokenCondition", "_tokenId": "LegShot", "_satisfyingValue": 3 } },
            { "RewardAttribute": { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 100 } } ] } } })");
};

TEST_F(QuestsTest, CountFromTheirActivationAndKeepWhatWasDoneOverARestart) {
    // These head shots come before the activation and must not count, so the progress is still 0
    // of 2 + 3 = 5 once both game tokens are there.
    Register("HeadShot", 2);
    Register("WinGame");
    EXPECT_FALSE(GetQuest(Both).IsActivated());
    EXPECT_EQ(Get<QuestsManager>().GetCurrentQuest(), nullptr);
    Register("PlayGame");
    EXPECT_TRUE(GetQuest(Both).IsActivated());
    EXPECT_EQ(GetQuest(Both).Progress(), 0);
    EXPECT_EQ(GetQuest(Both).Required(), 5);

    Register("HeadShot", 2);
    Register("LegShot", 2);
    Restart();
    // The fulfilled head shot condition is no longer part of the sum after the restart. What is
    // left is the leg shots, 2 of 3.
    EXPECT_EQ(GetQuest(Both).Progress(), 2);
    EXPECT_EQ(GetQuest(Both).Required(), 3);
    EXPECT_EQ(GetCoins(), 0);

    Register("LegShot");
    // The third leg shot pays 100 for "Both". That activates "Next", whose void condition is
    // fulfilled at once and pays 1 more, hence 101.
    EXPECT_TRUE(GetQuest(Next).IsCompleted());
    EXPECT_EQ(GetCoins(), 101);
    Restart();
    Register("LegShot", 3);
    EXPECT_EQ(GetCoins(), 101);
    EXPECT_EQ(Get<QuestsManager>().GetCurrentQuest(), nullptr);
}

TEST_F(QuestsTest, AKillAfterARewardThatIsWrittenAtOnceDoesNotPayItTwice) {
    Register("WinGame");
    Register("PlayGame");
    InventoriesManager& inventories = Get<InventoriesManager>();
    // Saves the inventory in the middle of paying, so the coins are on disk before the quest code
    // that pays them has finished. After the kill, the quest must still count as paid.
    auto onPaid = inventories.OnItemAdded.Subscribe([&](const auto&...) { inventories.SaveImmediately(); });
    Register("HeadShot", 2);
    Register("LegShot", 3);
    // Ends the subscription before the kill, as its callback holds a reference to the manager of
    // the run that ends.
    onPaid = {};
    KillAndRestart();
    Register("LegShot", 3);
    EXPECT_EQ(GetCoins(), 101);
}

TEST_F(QuestsTest, CanBeCompletedByForceOnce) {
    Register("WinGame");
    Register("PlayGame");
    std::vector<std::string> told;
    QuestsManager& quests = Get<QuestsManager>();
    const auto onCompleted = quests.OnQuestCompleted.Subscribe([&](int32_t id) {
        if (id == Next) told.push_back("completed");
    });
    const auto onActivated = quests.OnQuestActivated.Subscribe([&](int32_t) { told.push_back("activated"); });
    GetQuest(Both).Complete();
    GetQuest(Both).Complete();
    EXPECT_EQ(GetCoins(), 101);
    // "Next" completes while it is being activated, so its completion is told before its
    // activation. "Both" was active before the listeners came, which leaves one activation to hear
    // of.
    EXPECT_THAT(told, testing::ElementsAre("completed", "activated"));
}

}  // namespace
}  // namespace game

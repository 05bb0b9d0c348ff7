/*
 * Plays wins, videos and changes of the clock against the daily chests and checks what is paid,
 * reset and remembered. A win is an event that the chests' conditions count, and a chest whose
 * condition is met pays without a call from the test. The clock is set by hand, and time must then
 * pass for the manager to act on the new date. Bricks, claimed counts and tokens tell the outcome,
 * often after a restart or a kill, which differ in what gets saved.
 */
#include "game/tasks/daily_offers_manager.h"

#include "engine/base/files.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_events.h"
#include "game/services/events/events_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

constexpr int32_t Bricks = Constants::BricksCurrencyId;
constexpr int32_t GroupToken = UID::Hash("SecondChestGroup"), BonusToken = UID::Hash("ThirdChestGroup");

struct DailyOffersTest : GameTest {
    // The first chest pays 1 brick on the first day and 10 later; the second pays 100 and also needs a token.
    std::shared_ptr<DailyOffersConfig> config = Authored<DailyOffersConfig>(R"({
        "ResetHour": 4, "ResetMinute": 30, "RewardsPerGroup": 1,
        "DailyTokens": ["SecondChestGroup"], "BonusRewardsUnlockToken": "ThirdChestGroup",
        "entries": {
            "First": { "_task": { "_isDependentOnPrevious": true, "_completeCondition": { "type": "WinGamesCondition" },
                "_reward": { "type": "DailyReward",
                    "_defaultReward": { "type": "ItemReward", "_itemId": "BricksCurrencyId", "_amountFormula": 10 },
                    "_stagedRewards": [ { "type": "ItemReward", "_itemId": "BricksCurrencyId", "_amountFormula": 1 } ] } } },
            "Second": { "_task": {
                "_completeCondition": { "type": "AndCondition", "_conditions": [
                    { "type": "WinGamesCondition", "_satisfyingValue": 2 },
                    { "type": "ContainTokenCondition", "_tokenId": "SecondChestGroup" } ] },
                "_reward": { "type": "ItemReward", "_itemId": "BricksCurrencyId", "_amountFormula": 100 } } } } })");
    const std::shared_ptr<RewardedAdsPrice> video =
        Authored<RewardedAdsPrice>(R"({ "_placement": "gems", "_useLimit": 3 })");
    // Has the same placement and limit as the video above, so claims made through one price are
    // seen by the other.
    const std::shared_ptr<OfferData> offer =
        Authored<OfferData>(R"({ "_price": { "type": "RewardedAdsPrice", "_placement": "gems", "_useLimit": 3 } })");
    int32_t bricksAtFirst = 0;

    DailyOffersTest() {
        // The config is handed a bare pointer, so the fixture has to keep the offer alive.
        config->HardCurrencyAdsOffer = offer.get();
        // Half an hour before the reset at 4:30, so the day in progress began on 28 February.
        application->clock->SetUtcNow(DateTime(2026, 3, 1, 4, 0, 0, DateTime::Kind::Utc));
        // The test's config has to be in place before AddAll and Start bring up the manager.
        Replace<DailyOffersManager>(*config);
        AddAll();
        Start();
        // Bricks owned at the start are left out, so that Paid counts just what the chests gave.
        bricksAtFirst = Get<InventoriesManager>().GetItemAmount(Bricks);
    }

    DailyOffersManager& Offers() { return Get<DailyOffersManager>(); }
    TokensManager& Tokens() { return Get<TokensManager>(); }
    int32_t Paid() { return Get<InventoriesManager>().GetItemAmount(Bricks) - bricksAtFirst; }
    // A duel is booked in one batch.
    void Win() {
        Get<DatabaseManager>().ProvideTogether([this] { Get<EventsManager>().Fire(GameWonEvent{}); });
    }
    // Changing the clock is not enough: a little over a second of game time has to run for the
    // manager to notice the new date.
    void Skip(TimeSpan span) {
        application->clock->SetUtcNow(application->clock->GetUtcNow() + span);
        Pass(1.1);
    }
};

TEST_F(DailyOffersTest, PaysEachChestOnceADayWhateverEndsTheGame) {
    Win();
    EXPECT_TRUE(Offers().AnimationsBlockedByClaiming);
    KillAndRestart();
    Win();  // Only a member of the second chest's group of conditions counts this win.
    Restart();
    // The first chest's brick of the first day. It is not paid again for the second win, nor for
    // the kill or the restart.
    EXPECT_EQ(Paid(), 1);
    Tokens().RegisterToken(GroupToken);
    KillAndRestart();
    Win();
    // 1 + 100: the second chest now has its two wins and its token, and the wins counted before
    // the kills weren't lost.
    EXPECT_EQ(Paid(), 101);
    EXPECT_EQ(Offers().RewardsClaimedToday(), 2);

    // 4:00 and 29 minutes is still before the reset; the next minute reaches 4:30. That reset also
    // takes the daily token away.
    Skip(TimeSpan::FromMinutes(29));
    EXPECT_EQ(Offers().RewardsClaimedToday(), 2);
    Skip(TimeSpan::FromMinutes(1));
    EXPECT_EQ(Tokens().GetTokenAmount(GroupToken), 0);
    Win();
    Win();
    // 101 + 10, since the first chest pays its default reward from the second day on. The second
    // chest has its two wins but no token, so one chest counts for today and three in total.
    EXPECT_EQ(Paid(), 111);
    EXPECT_EQ(Offers().RewardsClaimedToday(), 1);
    EXPECT_EQ(Offers().RewardsClaimedTotal(), 3);
}

TEST_F(DailyOffersTest, PaysAChestThatWasSavedAsDoneButNotAsClaimed) {
    // The handler runs after the task is done and before its reward is claimed. The copy of the
    // save made here therefore holds just that state in between.
    const Subscription kill = Offers().OnTaskSatisfied.Subscribe([this](const TaskPtr&) {
        Get<DatabaseManager>().FlushPendingWrites();
        std::filesystem::copy(folder.path / "DailyOffers.database", folder.path / "before");
    });
    Get<EventsManager>().Fire(GameWonEvent{});
    Restart();
    // Putting the copy back makes it look as if the game had died between the two steps. The next
    // start has to make up for the claim.
    std::filesystem::rename(folder.path / "before", folder.path / "DailyOffers.database");
    KillAndRestart();
    EXPECT_EQ(Offers().RewardsClaimedToday(), 1);
}

TEST_F(DailyOffersTest, AClockThatJumpsDealsNoDayTwice) {
    Win();
    // One day back and one forward lead to the same date. The day must not be dealt again, so the
    // win below pays nothing more.
    Skip(TimeSpan::FromDays(-1));
    Restart();
    Skip(TimeSpan::FromDays(1));
    Win();
    EXPECT_EQ(Paid(), 1);

    application->clock->SetUtcNow(DateTime(2027, 4, 5, 12, 0, 0, DateTime::Kind::Utc));
    log.clear();
    Restart();
    Pass(2);
    // After a jump of more than a year there is one reset, dated at 4:30 of the current day, and
    // not one for each day missed. The same position from both ends shows that the entry is logged
    // once.
    EXPECT_NE(log.find("ResetDailyOffers 2027-04-05T04:30"), log.npos);
    EXPECT_EQ(log.find("ResetDailyOffers"), log.rfind("ResetDailyOffers"));
}

TEST_F(DailyOffersTest, BeginsTheDayAndTheRestAnewAfterAWrongDate) {
    for (const bool isRestarted : {false, true}) {
        // The day and the videos are booked under a date 400 days ahead, which the clock then
        // leaves. This is corrected once while the game runs and once across a restart.
        Skip(TimeSpan::FromDays(400));
        Win();
        for (int use = 0; use < 3; ++use) Offers().ClaimAds(video.get());
        EXPECT_EQ(Offers().RewardsClaimedToday(), 1);
        application->clock->SetUtcNow(application->clock->GetUtcNow() - TimeSpan::FromDays(400));
        if (isRestarted) Restart();
        Pass(1.1);
        EXPECT_EQ(Offers().RewardsClaimedToday(), 0) << isRestarted;
        // The rest is counted from the corrected time. If it were kept from the wrong date, the
        // videos would stay away for 400 days.
        Skip(TimeSpan::FromHours(7.9));
        EXPECT_FALSE(Offers().IsAdsOfferAvailable(video.get()));
        Skip(TimeSpan::FromHours(0.1));
        EXPECT_TRUE(Offers().IsAdsOfferAvailable(video.get()));
    }
}

TEST_F(DailyOffersTest, BeginsTheDayAnewWhenTheChestsOfTheConfigHaveChanged) {
    Win();
    // The chests keep their names, but the second gets a condition of another type. The progress
    // saved for the old chests is dropped, even the claim of the first.
    ASSERT_TRUE(ReadAuthored(R"({ "entries": {
        "First": { "_task": { "_completeCondition": { "type": "WinGamesCondition" } } },
        "Second": { "_task": { "_completeCondition": { "type": "PlayTimeCondition" } } } } })",
                             *config)
                    .empty());
    Restart();
    EXPECT_EQ(Offers().RewardsClaimedToday(), 0);
    EXPECT_EQ(Offers().Tasks().at(1)->Id().Name(), "Second");
}

TEST_F(DailyOffersTest, RestsAPlacementForEightHoursAfterItsLastVideo) {
    // One use of three. Passing 4:30 sets the counter back to 0, as no rest has begun.
    Offers().GemAdsClaim();
    Skip(TimeSpan::FromHours(1));  // A reset clears a counter that has not reached its limit.
    EXPECT_EQ(Offers().AdsGemClaimed(), 0);

    Skip(TimeSpan::FromHours(20));
    std::string told;
    const Subscription started = Offers().OnHardCurrencyAdsOfferTimeStarted.Subscribe([&] { told += "started "; });
    // The third use reaches the limit and starts the rest.
    for (int use = 0; use < 3; ++use) {
        EXPECT_TRUE(Offers().IsAdsOfferAvailable(video.get()));
        Offers().ClaimAds(video.get());
    }
    // The claim of the day before and the three of today: 1 + 3. The reset cleared the counter but
    // not these tokens.
    EXPECT_EQ(Tokens().GetTokenAmount(Constants::ShopFreeGemsTokenId), 4);
    // The rest has to survive both this restart and the reset at 4:30, which falls between 1:00
    // and 8:54.
    Restart();
    const Subscription ended = Offers().OnAdsOfferTimeReset.Subscribe([&](const std::string& name) { told += name; });
    Skip(TimeSpan::FromHours(7.9));  // The next reset falls into this time.
    EXPECT_FALSE(Offers().IsAdsOfferAvailable(video.get()) || Offers().IsHardCurrencyAdsOfferAvailable());
    Skip(TimeSpan::FromHours(0.1));
    EXPECT_TRUE(Offers().IsHardCurrencyAdsOfferAvailable());
    // The rest is announced once, at the third video, and its end once, with the name of the
    // placement.
    EXPECT_EQ(told, "started gems");
}

TEST_F(DailyOffersTest, ReadsTheOlderGemCounter) {
    Restart();
    // The last reset is the one due before 4:00 on 1 March, so this start doesn't reset anything.
    // The counter is at its limit and its rest ends at 5:00, an hour from now.
    ReplaceFile(folder.path / "DailyOffers.database", R"({ "LastResetUtc": "2026-02-28T04:30:00Z", "Tasks": null,
        "AdsGemClaimed": 3, "AdsGetTimerfinish": "2026-03-01T05:00:00Z", "AdsOffers": null })");
    // A kill, because an orderly end could write the state in memory over this text.
    KillAndRestart();
    EXPECT_EQ(Offers().AdsGemClaimed(), 3);
    Skip(TimeSpan::FromHours(1));
    Restart();
    EXPECT_EQ(Offers().AdsGemClaimed(), 0);
}

TEST_F(DailyOffersTest, AsksForABonusTokenAtTheEndOfEachGroup) {
    EXPECT_FALSE(Offers().UnlockNextBonusRewardGroup());
    Win();
    // With one reward per group the first chest already completes a group. The request succeeds
    // once, and the next has to wait for another group.
    EXPECT_TRUE(Offers().UnlockNextBonusRewardGroup());
    EXPECT_FALSE(Offers().UnlockNextBonusRewardGroup());
    // More tokens than there are groups: two chests make two groups, so the third stays locked.
    Tokens().RegisterToken(BonusToken, 9);
    EXPECT_TRUE(Offers().IsRewardGroupUnlocked(2));
    EXPECT_FALSE(Offers().IsRewardGroupUnlocked(3));
    // Group 1 was open before; after this its unlock is gone too.
    Offers().ResetAllTimers();
    EXPECT_FALSE(Offers().IsRewardGroupUnlocked(1));
}

}  // namespace
}  // namespace game

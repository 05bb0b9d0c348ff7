/*
 * Plays rewarded videos and interstitials against scripted advert replies and checks what the
 * player is paid, also across kills and restarts. A test queues a reply, starts an advert, lets
 * game time pass, then compares the answers collected by the callbacks and the balance of Gems.
 * The reply has to be queued before the advert that uses it. Some tests also block a file or
 * rewrite the saved claim, so that the next start has to settle it.
 */
#include "game/shop/adverts/advertisement_manager.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/files.h"
#include "game/publisher_sdk/test_adverts.h"
#include "game/services/timers/timer_manager.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct AdvertsTest : EconomyTest {
    std::shared_ptr<TimerConfig> timerConfig = Make<TimerConfig>();
    // Videos and interstitials both add their result here, so a test compares the whole sequence.
    // A loop has to clear it at the end of each round.
    std::vector<bool> answers;

    AdvertsTest() {
        ReadAuthored(R"({ "entries": { "HasElm": {}, "GetShotgunTokenId": {}, "NoAdsTokenId": {} } })", *tokensConfig);
        Add<TimerManager>(*timerConfig);
        Add<AdvertisementManager>();
        Start();
    }

    AdvertisementManager& Adverts() { return Get<AdvertisementManager>(); }
    void Expect(TestAdverts::Reply reply) {
        application->container->GetOrRegister<TestAdverts>().replies.push_back(reply);
    }
    void WatchForGems(int32_t amount) {
        Adverts().ShowRewardedVideoForItemReward(
            Gems, amount, {"Result"}, [this](bool hasItems) { answers.push_back(hasItems); }, "double");
    }
    void ShowInterstitial() {
        // Set before each call, so that a refusal comes from the rules and not from an advert that
        // isn't loaded.
        application->container->GetOrRegister<TestAdverts>().isInterstitialLoaded = true;
        Adverts().ShowInterstitial([this](bool isShown) { answers.push_back(isShown); }, true,
                                   "interstitial_end_level");
        Pass(0.1);
    }
};

TEST_F(AdvertsTest, WhatIsEarnedIsGrantedOnceWhenTheVideoCloses) {
    for (const bool isRewardedBefore : {true, false}) {
        Expect({.seconds = 1, .isRewardedBefore = isRewardedBefore});
        WatchForGems(5);
        EXPECT_TRUE(Adverts().IsItemRewardedAdInProgress());
        // Refused at once, while the first video still runs: its false comes before the true of
        // the first, and its 100 gems are not paid.
        WatchForGems(100);
        EXPECT_THAT(answers, ElementsAre(false));  // one at a time
        Pass(2);
        EXPECT_FALSE(Adverts().IsItemRewardedAdInProgress());
        EXPECT_THAT(answers, ElementsAre(false, true));
        answers.clear();
    }
    // Two rounds of 5. The restart shows that the claims left on disk don't pay a second time.
    EXPECT_EQ(AmountOf(Gems), 10);
    KillAndRestart();
    Pass(0.1);
    EXPECT_EQ(AmountOf(Gems), 10);
}

TEST_F(AdvertsTest, AVideoClosedEarlyEarnsNothing) {
    Expect({.isWatched = false});
    WatchForGems(5);
    Pass(0.1);
    KillAndRestart();
    Pass(0.1);
    EXPECT_EQ(AmountOf(Gems), 0);

    Expect({});
    WatchForGems(7);
    Pass(0.1);
    // 7 and not 12: the 5 gems of the video that was closed early are not made up for by the next
    // one.
    EXPECT_EQ(AmountOf(Gems), 7);
    EXPECT_THAT(answers, ElementsAre(false, true));
}

TEST_F(AdvertsTest, AVideoWithoutAnAnswerIsGivenUpAndPaysForNothingElse) {
    for (const bool isEarned : {false, true}) {
        Expect({.isRewardedBefore = isEarned, .silence = 60});
        WatchForGems(5);
        // After 29 seconds of waiting the video is still in progress, and 2 more end it, long
        // before the 60 seconds of silence are over.
        Play("wait 20\n pause\n resume\n wait 9");
        EXPECT_TRUE(Adverts().IsItemRewardedAdInProgress());
        Pass(2);
        EXPECT_FALSE(Adverts().IsItemRewardedAdInProgress());

        Expect({.isWatched = false, .seconds = 60});  // The late answer comes meanwhile.
        WatchForGems(100);
        Pass(70, 0.25);
        EXPECT_THAT(answers, ElementsAre(isEarned, false));
        answers.clear();
    }
    // One round of the two was earned and paid 5. The late answers paid neither of the videos
    // worth 100.
    EXPECT_EQ(AmountOf(Gems), 5);
}

TEST_F(AdvertsTest, ADiskThatFillsDuringTheVideoTakesNoRewardAndStopsNoLaterOne) {
    ExpectError("Is a directory");
    const std::filesystem::path obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    Expect({.seconds = 1});
    WatchForGems(5);
    // A directory at the path of the temporary file makes the write fail. It is made after the
    // video has started, so it is the saving of the reward that fails.
    std::filesystem::create_directory(obstacle);
    Pass(2);
    EXPECT_EQ(AmountOf(Gems), 5);

    std::filesystem::remove(obstacle);
    Expect({});
    WatchForGems(7);
    Pass(0.1);
    EXPECT_THAT(answers, ElementsAre(true, true));
    KillAndRestart();
    Pass(0.1);
    // 5 + 7: the reward that couldn't be saved at first is on disk too by now.
    EXPECT_EQ(AmountOf(Gems), 12);
}

TEST_F(AdvertsTest, AnOwedClaimIsPaidUpToItsTargetAndNoMoreThanPromised) {
    const std::filesystem::path file = folder.path / "AdvertisementManagerKey.database";
    Inventories().AddItem(Gems, 10, {});
    Expect({.isWatched = false});
    WatchForGems(5);
    Pass(0.1);
    std::string saved = ReadFile(file);
    EXPECT_THAT(saved, testing::ContainsRegex(R"("ClaimId":"[0-9a-f]{32}")"));
    ASSERT_THAT(saved, HasSubstr(R"("Amount":5,"BalanceBefore":10,"TargetBalance":15,"PlacementId":"Result")"));
    const std::string started = R"("State":0)";
    // The video wasn't watched, so the saved claim has State 0. The edit turns it into one that is
    // still owed: 5 gems on top of 10, up to 15.
    saved.replace(saved.find(started), started.size(), R"("State":1)");

    // The claim lifts the balance to 15 but adds 5 at most: 13 gets 2, 15 and 20 get nothing, and
    // 2 gets 5 and ends at 7.
    for (const auto& [balance, settled] : {std::pair(10, 15), {13, 15}, {15, 15}, {20, 20}, {2, 7}}) {
        Inventories().RemoveItem(Gems, AmountOf(Gems), {});
        Inventories().AddItem(Gems, balance, {});
        Inventories().SaveImmediately();
        // Written anew in each round, because settling the claim leaves null in its place.
        std::ofstream(file) << saved;
        KillAndRestart();
        Pass(0.1);
        EXPECT_EQ(AmountOf(Gems), settled) << balance;
        EXPECT_THAT(ReadFile(file), HasSubstr(R"("PendingRewardedAdClaim":null)"));
    }
}

TEST_F(AdvertsTest, NothingComesBetweenDuelsTooEarlyOrForThoseWhoPaid) {
    Get<TimerManager>().StartTimer(std::string(Constants::FirstInterstitialTimer), 900);
    // 800 of the 900 seconds are over, so the advert is refused, and a refusal doesn't call the
    // callback at all.
    Pass(800, 1);
    ShowInterstitial();
    EXPECT_THAT(answers, IsEmpty());

    Pass(1000, 1);
    Expect({});
    ShowInterstitial();
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_TRUE(Adverts().NoAdsPopupShow);
    Restart();
    EXPECT_TRUE(Adverts().IsNoAdButtonAvailable());
    EXPECT_FALSE(Adverts().NoAdsPopupShow);

    Pass(1000, 1);
    Expect({});
    ShowInterstitial();
    EXPECT_THAT(answers, ElementsAre(true, true));
    Get<TokensManager>().RegisterToken(Constants::NoAdsTokenId);
    // The same wait as before the adverts that were shown, so that it is the token that stops this
    // one.
    Pass(1000, 1);
    ShowInterstitial();
    EXPECT_THAT(answers, ElementsAre(true, true));
}

}  // namespace game

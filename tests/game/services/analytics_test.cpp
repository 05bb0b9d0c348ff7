/*
 * Starts the analytics manager and the A/B test manager inside a test game and judges them by what
 * comes out: the events file in the test's folder, the log and the values in the publisher kit's
 * configuration. AnalyticsTest adds the database manager beside the analytics manager because
 * milestone counts have to survive Restart(). The A/B tests switch the kit between Delay() and
 * Initialize() to see when the game's values reach it.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/services/ab_tests/interstitial_timer_data.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/ab_test_overrides.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::HasSubstr;

struct AnalyticsTest : GameTest {
    // Entries without _eventType count duel wins here. Two of them share the count 5, so the test
    // can tell that the first, bb, is sent and cc is not.
    std::shared_ptr<AnalyticsConfig> config = Authored<AnalyticsConfig>(R"({ "_databaseKey": "Milestones",
        "_analyticsData": [ { "_count": 1, "_androidEventToken": "aa" }, { "_count": 5, "_androidEventToken": "bb" },
                            { "_count": 5, "_androidEventToken": "cc" },
                            { "_eventType": "Purchase", "_count": 1, "_androidEventToken": "dd" } ] })");

    AnalyticsTest() {
        Add<GameManager>();
        Add<DatabaseManager>();
        Add<AnalyticsManager>(*config);
        Start();
    }
    std::string Sent() { return ReadFile(folder.path / "KelvaraAnalyticsSDK/events.txt"); }
};

TEST_F(AnalyticsTest, ReportsMilestonesOnceAlsoAcrossRuns) {
    // Four wins before the restart and one after it make 5, so bb goes out only if the count was
    // stored.
    for (int i = 0; i < 4; ++i) Get<AnalyticsManager>().CreateAnalyticsEvent(AnalyticsEventType::DuelWon);
    Get<AnalyticsManager>().CreateAnalyticsEvent(AnalyticsEventType::Purchase);
    EXPECT_THAT(Sent(), Not(HasSubstr("bb")));
    Restart();
    Get<AnalyticsManager>().CreateAnalyticsEvent(AnalyticsEventType::DuelWon);
    EXPECT_THAT(Sent(), HasSubstr(R"("properties":{"event name":"duels_won_5","token":"bb"})"));
    EXPECT_THAT(Sent(), HasSubstr(R"("event name":"1_purchase","token":"dd")"));
    EXPECT_THAT(Sent(), Not(HasSubstr("cc")));
    EXPECT_THAT(log, HasSubstr("[Debug Analytics] Send event bb | event name=duels_won_5, token=bb"));

    Get<AnalyticsManager>().SendCustomEvent("League Ended", {{"place", 3}, {"promoted", true}});
    EXPECT_THAT(log, HasSubstr("Send event League Ended | place=3, promoted=True"));
}

struct ABTestTest : GameTest {};

TEST_F(ABTestTest, TheKitSpacesAdvertsByTheGamesValues) {
    const auto kit = KelvaraTessik::GetItem<AdFrequencyConfiguration>();
    // Both start at 7 so that the change to 150 and 3 shows. After Delay(), starting the manager
    // leaves them alone until Initialize() is called.
    kit->delayInSecondsBetweenInterstitialAds = kit->maxGamesBetweenInterstitialAds = 7;
    PublisherKit::Current().Delay();
    Start<ABTestManager>();
    EXPECT_NE(Get<ABTestManager>().GetABTest<InterstitialTimerData>(), nullptr);
    EXPECT_EQ(Get<ABTestManager>().GetABTest(IABTestData::type), nullptr);
    EXPECT_EQ(kit->maxGamesBetweenInterstitialAds, 7);
    PublisherKit::Current().Initialize();
    EXPECT_EQ(kit->delayInSecondsBetweenInterstitialAds, 150);
    EXPECT_EQ(kit->maxGamesBetweenInterstitialAds, 3);
}

TEST_F(ABTestTest, ANoteNamesWhatATestChanges) {
    const auto note = Authored<ItemOverrideInfo>(
        R"({ "ItemId": "SoftCurrencyId", "ItemOverrides": [ {}, { "_selectedAttributeType": "Nothing" } ] })");
    // An empty entry falls back to StaticsTag and HealthAttribute, while a name that matches no
    // attribute gives null.
    EXPECT_EQ(note->ItemOverrides[0].SelectedTagType(), &StaticsTag::type);
    EXPECT_EQ(note->ItemOverrides[0].SelectedAttributeType(), &HealthAttribute::type);
    EXPECT_EQ(note->ItemOverrides[1].SelectedAttributeType(), nullptr);
}

}  // namespace game

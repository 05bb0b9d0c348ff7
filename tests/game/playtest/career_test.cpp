// The short form of ./bench career.
#include "playtest/game/career/career.h"

#include <gmock/gmock.h>

#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/test_adverts.h"
#include "tests/temporary_folder.h"

namespace playtest {
namespace {

using testing::Each, testing::Gt, testing::IsEmpty, testing::Le, testing::Optional;

TEST(Career, TwoDaysOpenTheWholeGame) {
    const TemporaryFolder saves;
    Career career(saves.path, 1);
    // Unlike the game that players have, this one gets adverts between its duels.
    auto& adverts = static_cast<game::TestAdverts&>(game::PublisherKit::GetAdverts());
    adverts.isInterstitialLoaded = true;
    int interstitials = 0;
    const Subscription onShown = adverts.OnInterstitialShown.Subscribe([&] { ++interstitials; });
    const CareerRecord::Day first = career.PlayDay(), second = career.PlayDay();
    const CareerRecord& record = career.GetRecord();
    SCOPED_TRACE(first.ToLine() + "\n" + second.ToLine());

    EXPECT_THAT(career.GetPhone().GetLoggedErrors(), IsEmpty());
    EXPECT_GT(interstitials, 0);
    EXPECT_THAT(record.firstShotSeconds, Optional(Le(15)));
    EXPECT_THAT(record.firstCase, Optional(Le(3)));
    EXPECT_THAT(record.firstUpgrade, Optional(Le(4)));
    EXPECT_TRUE(record.allWeaponsOwned);
    EXPECT_THAT(first.got, Each(Gt(0)));
    // No tutorial leads him on the second day, so he has done this by himself.
    EXPECT_GT(second.cardLevels, first.cardLevels);
    EXPECT_GT(second.power, first.power);
    EXPECT_GT(second.blockLevels, first.blockLevels);
}

}  // namespace
}  // namespace playtest

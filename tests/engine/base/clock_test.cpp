#include "engine/base/clock.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Clock, AVirtualOneAdvancesByFramesAlone) {
    Clock clock(DateTime(2026, 1, 1), TimeZone::Fixed(TimeSpan::FromHours(2)));
    clock.SetTimeScale(0.5f);
    clock.Advance(10);
    EXPECT_EQ(clock.GetTime(), 5);
    EXPECT_EQ(clock.GetDelta(), 5);
    EXPECT_EQ(clock.GetUnscaledTime(), 10);
    EXPECT_EQ(clock.GetRealTime(), 10);
    EXPECT_EQ(clock.GetLocalNow(), DateTime(2026, 1, 1, 2, 0, 10));

    clock.SetUtcNow(DateTime(2030, 1, 1));
    clock.Advance(1);
    EXPECT_EQ(clock.GetUtcNow(), DateTime(2030, 1, 1, 0, 0, 1));
    EXPECT_EQ(clock.GetFrame(), 2);
}

TEST(Clock, FixedStepsKeepUpWithScaledTime) {
    Clock clock{DateTime()};
    int steps = 0;
    const auto Run = [&](int frames) {
        while (frames--) {
            clock.Advance(1.0 / 60);
            while (clock.BeginFixedStep()) {
                ++steps;
                EXPECT_EQ(clock.GetDelta(), 0.02f);
                EXPECT_NEAR(clock.GetTime(), steps * 0.02, 1e-5);
            }
        }
    };
    Run(60);
    EXPECT_EQ(steps, 50);
    EXPECT_NEAR(clock.GetDelta(), 1.0 / 60, 1e-6);
    clock.SetTimeScale(0);
    Run(60);
    EXPECT_EQ(steps, 50);
    clock.SetTimeScale(2);
    Run(30);
    EXPECT_EQ(steps, 100);
}

TEST(Clock, ADevicesClockSurvivesAHitch) {
    Clock clock;
    clock.Advance(99);
    EXPECT_LT(clock.GetTime(), 1);
    EXPECT_GT(clock.GetUtcNow(), DateTime(2026, 1, 1));
}

}  // namespace engine

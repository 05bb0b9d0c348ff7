/*
 * Covers two kinds of timers of one manager: those with a name, which count up the seconds of the
 * game, and those with a TimerRef, which end at a moment of real time. The tests move the clock,
 * kill the run and start it again to see what each kind makes of that. The type of the id chooses
 * the overload and with it the kind. The last test stands apart and looks at the attribute that
 * holds an id and a duration.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/scene/scene_object.h"
#include "game/core/ids/constants.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/timers/timer_controller.h"
#include "game/services/timers/timer_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct TimersTest : GameTest {
    const TimerRef offer = UID::FromString("offer"), other = UID::FromString("other");
    const std::string interstitial{Constants::FirstInterstitialTimer};

    TimersTest() { Start<GameManager, DatabaseManager, TimerManager>(); }
    // Fetched anew each time, as a restart replaces the manager; a reference kept across
    // KillAndRestart would point to the old one.
    TimerManager& Timers() { return Get<TimerManager>(); }
};

TEST_F(TimersTest, NamedOnesCountGameTimeOverAllRuns) {
    SceneObject::Create("timers").AddComponent<TimerController>();
    Pass(895, 0.25);
    EXPECT_NEAR(Timers().GetTimerSeconds(interstitial), 895, 0.5);
    // The second that passes after the focus is lost must not show up in the restored value, which
    // has to be within half a second of 895.
    application->OnFocus.Raise(false);
    Pass(1);
    KillAndRestart();
    EXPECT_NEAR(Timers().GetTimerSeconds(interstitial), 895, 0.5);
    EXPECT_TRUE(Timers().IsTimerActive(interstitial));

    int finished = 0;
    const Subscription onFinished = Timers().OnTimerFinished.Subscribe([&](const std::string&) { ++finished; });
    // Starting it again gives it an end but keeps its 895 seconds. Hence 5 more are enough, and
    // the 10 below would not be if it began at 0.
    Timers().StartTimer(interstitial, 900);
    application->clock->SetTimeScale(0);
    Pass(10, 0.25);
    // Ten seconds went by with the time scale at 0, which don't count for a named timer.
    EXPECT_EQ(finished, 0);
    application->clock->SetTimeScale(1);
    Pass(10, 0.25);
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(Timers().IsTimerActive(interstitial));
    EXPECT_FALSE(Timers().IsTimerActive("unknown"));
}

TEST_F(TimersTest, RealTimeOnesRunWhileTheGameIsClosed) {
    std::vector<int> started;
    const Subscription onStarted =
        Timers().OnTimerStarted.Subscribe([&](const TimerRef& id) { started.push_back(id.Id()); });
    Timers().StartTimer(offer, TimeSpan::FromMinutes(30));
    Timers().SetTimer(other, TimeSpan::FromMinutes(50));
    // StartTimer tells the subscribers, SetTimer does not.
    EXPECT_THAT(started, testing::ElementsAre(offer.Id()));

    KillAndRestart();
    EXPECT_TRUE(Timers().IsTimerActive(offer));
    application->clock->SetUtcNow(application->clock->GetUtcNow() + TimeSpan::FromMinutes(40));
    EXPECT_FALSE(Timers().IsTimerActive(offer));
    // A timer that has run out stays known, and its time left goes below zero: 30 - 40 = -10
    // minutes.
    EXPECT_TRUE(Timers().ContainsTimer(offer));
    EXPECT_EQ(Timers().TimeLeft(offer), TimeSpan::FromMinutes(-10));
    EXPECT_EQ(Timers().TimeLeft(other), TimeSpan::FromMinutes(10));
    const TimerRef never = UID::FromString("never");
    EXPECT_FALSE(Timers().IsTimerActive(never) || Timers().ContainsTimer(never));
    // An unknown timer has zero left, so TimeLeft alone doesn't tell it from one that ends right
    // now.
    EXPECT_EQ(Timers().TimeLeft(never), TimeSpan());
}

TEST_F(TimersTest, RealTimeOnesThatWereSetOnAWrongDateEndNow) {
    // The frames after the jump give the manager a chance to notice the new date.
    const auto skip = [this](int days) {
        application->clock->SetUtcNow(application->clock->GetUtcNow() + TimeSpan::FromDays(days));
        Pass(1.5, 0.25);
    };
    skip(400);
    Timers().StartTimer(offer, TimeSpan::FromMinutes(30));
    // A step back of a week is put up with, and the timer goes on.
    skip(-7);
    EXPECT_TRUE(Timers().IsTimerActive(offer));
    // 400 - 7 - 393 = 0: the date is the true one again, and the timer's end lies 400 days ahead.
    skip(-393);
    KillAndRestart();
    EXPECT_FALSE(Timers().IsTimerActive(offer));
    // It ended just now and was not moved to some date long past, which would leave far less than
    // -5 seconds.
    EXPECT_GT(Timers().TimeLeft(offer), TimeSpan::FromSeconds(-5));
}

TEST_F(TimersTest, TickThoughATableIsDamagedAndASubscriberFails) {
    ExpectError("Timers.database can't be read");
    ExpectError("it is broken");
    Timers().StartTimer(offer, TimeSpan::FromMinutes(30));
    // A table that breaks off in the middle of its first key; the running timer must not be lost
    // with it.
    ReplaceFile(folder.path / "Timers.database", R"({"First)");
    KillAndRestart();
    EXPECT_TRUE(Timers().IsTimerActive(offer));
    int ticks = 0;
    // Subscribed before the counting one, so the failure comes first on each tick.
    const Subscription failing = Timers().OnSecondTick.Subscribe([] { throw std::runtime_error("it is broken"); });
    const Subscription onTick = Timers().OnSecondTick.Subscribe([&] { ++ticks; });
    Pass(3, 0.25);
    EXPECT_EQ(ticks, 3);
}

TEST_F(TimersTest, AttributesTellWhenTheyChangeAndCopyNoSubscribers) {
    const auto attribute = Make<TimerAttribute>();
    int told = 0;
    const Subscription changed = attribute->OnChanged.Subscribe([&](const Attribute&) { ++told; });
    attribute->SetId(offer);
    attribute->SetId(offer);
    attribute->SetDuration(TimeSpan::FromHours(1));
    // The first SetId and SetDuration count; setting the same id again does not.
    EXPECT_EQ(told, 2);

    const auto copy = Cast<TimerAttribute>(attribute->CopyInstance());
    EXPECT_EQ(copy->Id(), offer);
    EXPECT_EQ(copy->Duration(), TimeSpan::FromHours(1));
    copy->SetId(other);
    // Takes neither the other's id nor tells anyone. The copy's own change of id hasn't reached
    // this attribute's subscriber either.
    attribute->SetInstance(*copy);
    EXPECT_EQ(attribute->Id(), offer);
    EXPECT_EQ(told, 2);
}

}  // namespace game

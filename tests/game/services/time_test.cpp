/*
 * Asks a small local web server for the date and checks the clock that results, then the countdown
 * to a daily reset which runs on that clock. Both the phone's time and the server's answers are
 * set by the tests. The service keeps its state between calls of Sync, so the order of the calls
 * within a test matters.
 */
#include <gmock/gmock.h>

#include "game/services/addresses.h"
#include "game/services/time/daily_reset_countdown.h"
#include "game/services/time/safe_time_service.h"
#include "tests/game/game_test.h"
#include "tests/web_server.h"

namespace game {

struct TimeTest : GameTest {
    const std::shared_ptr<SafeTimeService> time = Make<SafeTimeService>();

    bool Sync(const std::string& address) {
        Addresses::Get().timeServer = address;
        const Task<bool> sync = time->TrySyncWithServer({}, TimeSpan::FromSeconds(0.2));
        while (!sync.IsDone()) {
            // Frames of no length let the task go on without moving the game's clock; the sleep
            // gives the server real time to answer.
            application->Frame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return sync.GetResult();
    }
    static DateTime At(int day, int hour, int minute, int second = 0) {
        return DateTime(2026, 1, day, hour, minute, second, DateTime::Kind::Utc);
    }
};

TEST_F(TimeTest, FollowsAServerThatHasToldTheDate) {
    application->clock->SetUtcNow(At(5, 12, 0));
    // The leading line break ends the status line and the empty line ends the headers.
    const std::string date = "\r\nDate: Mon, 05 Jan 2026 12:10:00 GMT\r\n\r\n";
    // One answer for each request, in this order: an error with a date, a success without one, and
    // a success with one. Only the last may be believed.
    WebServer server({"HTTP/1.1 500 Sorry" + date, "HTTP/1.1 200 OK\r\n\r\n", "HTTP/1.1 200 OK" + date});
    EXPECT_FALSE(Sync(server.address));
    EXPECT_FALSE(Sync(server.address));
    EXPECT_EQ(time->UtcNow(), At(5, 12, 0));

    EXPECT_TRUE(Sync(server.address));
    EXPECT_EQ(time->UtcNow(), At(5, 12, 10));
    EXPECT_FALSE(Sync(server.address));  // silent from now on
    EXPECT_TRUE(time->HasServerTime());
    application->clock->SetUtcNow(At(5, 13, 0));
    // What is kept is the difference to the phone, 10 minutes, and not the time itself: 13:00
    // becomes 13:10 even though the last request failed.
    EXPECT_EQ(time->UtcNow(), At(5, 13, 10));
}

TEST_F(TimeTest, TakesThePhonesClockForTheServersWhereNoneIsSet) {
    application->clock->SetUtcNow(At(5, 12, 0));
    // Without an address there is nobody to ask, and that counts as success.
    EXPECT_TRUE(Sync(""));
    EXPECT_EQ(time->UtcNow(), At(5, 12, 0));
}

TEST_F(TimeTest, CountsDownToEachDaysReset) {
    EXPECT_EQ(DailyResetCountdown::GetLastResetUtc(At(5, 3, 0), 5, 30), At(4, 5, 30));
    // The very moment of the reset belongs to the new day: it is the last reset already, and the
    // next one is a day away.
    EXPECT_EQ(DailyResetCountdown::GetLastResetUtc(At(5, 5, 30), 5, 30), At(5, 5, 30));
    EXPECT_EQ(DailyResetCountdown::GetNextResetUtc(At(5, 5, 30), 5, 30), At(6, 5, 30));

    application->clock->SetUtcNow(At(5, 23, 59, 58));
    const auto countdown = Make<DailyResetCountdown>([&](CancelToken token) { return time->GetUtcNow(token); }, 0, 0);
    // Both subscriptions write here, which shows their order too.
    std::vector<int> told;  // seconds left; -1 for a reset
    const Subscription tick =
        countdown->Tick.Subscribe([&](TimeSpan left) { told.push_back(static_cast<int>(left.GetTotalSeconds())); });
    const Subscription reset = countdown->ResetReached.Subscribe([&] { told.push_back(-1); });
    countdown->Start();
    Pass(2, 0.5);
    constexpr int Day = 24 * 60 * 60;
    // One tick a second although frames last half a second, and the reset comes before the first
    // tick of the new day.
    EXPECT_THAT(told, testing::ElementsAre(2, 1, -1, Day));

    told.clear();
    application->clock->SetUtcNow(At(9, 6, 0));  // the phone was in a drawer
    Pass(1, 0.5);
    // Several resets were missed but one is told. From 06:00 it is 18 hours to midnight, three
    // quarters of a day, less the second that has passed.
    EXPECT_THAT(told, testing::ElementsAre(-1, Day * 3 / 4 - 1));
    countdown->Stop();
    Pass(2, 0.5);
    EXPECT_EQ(told.size(), 2u);
}

}  // namespace game

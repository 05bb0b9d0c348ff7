#include "engine/base/date_time.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"

namespace engine {

using Kind = DateTime::Kind;

TEST(DateTime, TextsKeepMomentAndKind) {
    Application application({});
    application.clock->SetTimeZone(TimeZone::Fixed(-TimeSpan::FromMinutes(210)));
    struct {
        const char* text;
        DateTime moment;
        const char* written;
    } const cases[] = {
        {"2026-02-28T23:59:59.1234567Z", DateTime(2026, 2, 28, 23, 59, 59, Kind::Utc) + TimeSpan(1234567), nullptr},
        {"2026-02-28T01:02:03.0000000-03:30", DateTime(2026, 2, 28, 1, 2, 3, Kind::Local), nullptr},
        {"0001-01-01T00:00:00.0000000", DateTime(), nullptr},
        {"2026-02-28T01:02:03.5+02:00", DateTime(2026, 2, 27, 19, 32, 3, Kind::Local) + TimeSpan::FromSeconds(0.5),
         "2026-02-27T19:32:03.5000000-03:30"},
        {"2024-02-29", DateTime(2024, 2, 29), "2024-02-29T00:00:00.0000000"},
    };
    for (const auto& [text, moment, written] : cases) {
        const auto read = DateTime::Parse(text);
        ASSERT_TRUE(read) << text;
        EXPECT_EQ(*read, moment) << text;
        EXPECT_EQ(read->GetKind(), moment.GetKind()) << text;
        EXPECT_EQ(moment.ToText(), written ? written : text);
    }
    for (const char* text : {"", "2026", "2026-02-29", "2026-13-01", "2026-02-28T24:00:00", "2026-02-28T01:02:03.",
                             "2026-02-28T01:02:03Zulu", "2026-02-28 01:02:03+2", "99999-01-01", "-001-01-01"})
        EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(DateTime, KnowsTheCalendar) {
    const DateTime leapDay(2024, 2, 29, 6, 7, 8);
    EXPECT_EQ(leapDay.GetTicks(), 638447836280000000);
    EXPECT_EQ(leapDay.GetDayOfWeek(), DateTime::Day::Thursday);
    const DateTime next = leapDay.GetDate() + TimeSpan::FromDays(1);
    EXPECT_EQ(next, DateTime(2024, 3, 1));
    EXPECT_EQ(next.GetMonth(), 3);
    EXPECT_EQ((next - leapDay).ToText(), "17:52:52");
    EXPECT_EQ(DateTime::FromUnixSeconds(784111777), DateTime(1994, 11, 6, 8, 49, 37));
    EXPECT_THROW(DateTime(2026, 2, 29), std::out_of_range);
    EXPECT_THROW(DateTime(2026, 257, 1), std::out_of_range);
    EXPECT_THROW(DateTime() - TimeSpan(1), std::out_of_range);
    EXPECT_THROW(DateTime(9999, 12, 31) + TimeSpan::FromDays(1), std::out_of_range);
}

TEST(TimeSpan, TextsKeepTheSpan) {
    for (const char* text : {"00:00:00", "1.02:03:04.5000000", "-00:00:00.0000001", "-12.00:30:00"}) {
        ASSERT_TRUE(TimeSpan::Parse(text)) << text;
        EXPECT_EQ(TimeSpan::Parse(text)->ToText(), text);
    }
    EXPECT_EQ(TimeSpan::Parse("-12.00:30:00")->GetMinutes(), -30);
    EXPECT_FALSE(TimeSpan::Parse("1.5"));
    EXPECT_EQ(TimeSpan::FromSeconds(-0.0166), TimeSpan(-17 * TimeSpan::TicksPerMillisecond));
    EXPECT_THROW(TimeSpan::FromDays(1e12), std::out_of_range);
}

}  // namespace engine

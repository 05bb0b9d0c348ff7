#pragma once
// Moments of the calendar and spans between them, in ticks of 100 ns. Saves hold both.
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class Json;

// A length of time, also a negative one.
class TimeSpan {
public:
    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 1000 * TicksPerMillisecond;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : _ticks(ticks) {}
    // Rounded to whole milliseconds.
    static TimeSpan FromDays(double days);
    static TimeSpan FromHours(double hours);
    static TimeSpan FromMinutes(double minutes);
    static TimeSpan FromSeconds(double seconds);

    constexpr int64_t GetTicks() const { return _ticks; }

    // What a clock face shows: 26 h 3 min are 1 day, 2 hours, 3 minutes. All are negative or 0 in a negative span.
    constexpr int GetDays() const { return static_cast<int>(_ticks / TicksPerDay); }
    constexpr int GetHours() const { return static_cast<int>(_ticks / TicksPerHour % 24); }
    constexpr int GetMinutes() const { return static_cast<int>(_ticks / TicksPerMinute % 60); }
    constexpr int GetSeconds() const { return static_cast<int>(_ticks / TicksPerSecond % 60); }
    constexpr int GetMilliseconds() const { return static_cast<int>(_ticks / TicksPerMillisecond % 1000); }

    // The whole span in one unit.
    constexpr double GetTotalDays() const { return static_cast<double>(_ticks) / TicksPerDay; }
    constexpr double GetTotalHours() const { return static_cast<double>(_ticks) / TicksPerHour; }
    constexpr double GetTotalMinutes() const { return static_cast<double>(_ticks) / TicksPerMinute; }
    constexpr double GetTotalSeconds() const { return static_cast<double>(_ticks) / TicksPerSecond; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator-() const { return TimeSpan(-_ticks); }
    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return TimeSpan(a._ticks + b._ticks); }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return TimeSpan(a._ticks - b._ticks); }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

    // "1.02:03:04.5000000": days and the fraction only where there are any.
    std::string ToText() const;
    static std::optional<TimeSpan> Parse(std::string_view text);
    Json ToJson() const;
    void FromJson(const Json& json);

private:
    int64_t _ticks = 0;
};

// How far local time is from UTC.
class TimeZone {
public:
    static TimeZone Device() { return {}; }  // daylight saving included
    static TimeZone Fixed(TimeSpan offset);
    // The zone of the current application's clock.
    static TimeZone Current();

    // Local time minus UTC at that moment, in whole minutes.
    TimeSpan GetOffset(const class DateTime& moment) const;

private:
    bool _isFixed = false;
    TimeSpan _offset;  // of a fixed one
};

// A date with its time, from year 1 to 9999. The default one, 0001-01-01 00:00, stands for "never". Moments compare by
// what they show: compare UTC with UTC, local with local.
class DateTime {
public:
    enum class Kind : uint8_t { Unspecified, Utc, Local };
    enum class Day : uint8_t { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

    constexpr DateTime() = default;
    constexpr explicit DateTime(int64_t ticks, Kind kind = Kind::Unspecified) : _ticks(ticks), _kind(kind) {}
    // Throws when there is no such date.
    DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind = Kind::Unspecified);
    DateTime(int year, int month, int day, Kind kind = Kind::Unspecified) : DateTime(year, month, day, 0, 0, 0, kind) {}
    static DateTime FromUnixSeconds(int64_t seconds);  // UTC
    int64_t ToUnixSeconds() const;

    constexpr int64_t GetTicks() const { return _ticks; }  // since year 1
    constexpr Kind GetKind() const { return _kind; }
    int GetYear() const;
    int GetMonth() const;  // 1 to 12
    int GetDay() const;    // 1 to 31
    Day GetDayOfWeek() const { return static_cast<Day>((_ticks / TimeSpan::TicksPerDay + 1) % 7); }
    int GetHour() const { return GetTimeOfDay().GetHours(); }
    int GetMinute() const { return GetTimeOfDay().GetMinutes(); }
    int GetSecond() const { return GetTimeOfDay().GetSeconds(); }
    int GetMillisecond() const { return GetTimeOfDay().GetMilliseconds(); }
    constexpr DateTime GetDate() const { return DateTime(_ticks - _ticks % TimeSpan::TicksPerDay, _kind); }
    constexpr TimeSpan GetTimeOfDay() const { return TimeSpan(_ticks % TimeSpan::TicksPerDay); }

    // By the current time zone. An unspecified moment counts as one of the other kind.
    DateTime ToLocal() const;
    DateTime ToUtc() const;

    constexpr bool operator==(const DateTime& other) const { return _ticks == other._ticks; }
    constexpr auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }
    // Throws when the result is beyond the years 1 to 9999.
    friend DateTime operator+(DateTime moment, TimeSpan span);
    friend DateTime operator-(DateTime moment, TimeSpan span) { return moment + -span; }
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan(a._ticks - b._ticks); }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }

    // "2026-05-04T03:02:01.0000000" with "Z" for UTC and the offset, "+02:00", for local time.
    std::string ToText() const;
    // The same form, with any number of digits or none after the second; also a date alone.
    static std::optional<DateTime> Parse(std::string_view text);
    Json ToJson() const;
    void FromJson(const Json& json);

private:
    int64_t _ticks = 0;
    Kind _kind = Kind::Unspecified;
};

}  // namespace engine

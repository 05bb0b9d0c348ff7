/*
 * Converts tick counts to and from calendar fields, Unix seconds and text. Both Parse functions
 * read through one Reader, which remembers any failure, so they can read several parts before they
 * check it. Conversions between UTC and local time, and the text of local dates, ask the current
 * TimeZone, so their results depend on the application's clock or, without an application, on the
 * device. JSON uses the same text, but a text that can't be parsed throws there.
 */
#include "engine/base/date_time.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"

namespace engine {

namespace {

constexpr int64_t UnixEpoch = 719'162 * TimeSpan::TicksPerDay;
constexpr int64_t EndOfTime = 3'652'059 * TimeSpan::TicksPerDay;  // the first tick of the year 10000

// Rounds to milliseconds before it converts to ticks: 1.5 seconds become 1500 ms and 15,000,000
// ticks.
TimeSpan FromUnits(double units, int64_t millisecondsPerUnit) {
    const double milliseconds = std::round(units * static_cast<double>(millisecondsPerUnit));
    constexpr double most = static_cast<double>(INT64_MAX / TimeSpan::TicksPerMillisecond);
    // The limit keeps the multiplication below within 64 bits, and the negated test catches NaN
    // too.
    if (!(std::abs(milliseconds) < most)) throw std::out_of_range("a time span is too long");
    return TimeSpan(static_cast<int64_t>(milliseconds) * TimeSpan::TicksPerMillisecond);
}

std::chrono::year_month_day ToCalendar(int64_t ticks) {
    // Division rounds towards zero, so a moment before 1970 that isn't midnight needs one day
    // less. One tick before 1970 gives day -1, which is 1969-12-31.
    return std::chrono::sys_days(std::chrono::days((ticks - UnixEpoch) / TimeSpan::TicksPerDay -
                                                   ((ticks - UnixEpoch) % TimeSpan::TicksPerDay < 0)));
}

std::optional<int64_t> TicksOf(int year, int month, int day) {
    using namespace std::chrono;
    // These ranges are checked before the calendar types are made, which hold only small numbers.
    // What depends on the month or a leap year, such as February 29 in 2023, is left to ok().
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31) return std::nullopt;
    const year_month_day date(std::chrono::year{year}, std::chrono::month(month), std::chrono::day(day));
    if (!date.ok()) return std::nullopt;
    return UnixEpoch + sys_days(date).time_since_epoch().count() * TimeSpan::TicksPerDay;
}

// Conversions between zones use this, so a moment at either end of the calendar stays there
// instead of throwing.
int64_t WithinTime(int64_t ticks) { return std::clamp<int64_t>(ticks, 0, EndOfTime - 1); }

// Reads the parts of a text from left to right; the first one that doesn't fit spoils it.
class Reader {
public:
    explicit Reader(std::string_view text) : _rest(text) {}
    // A missing character is no failure here, which suits optional parts; Expect is for required
    // ones.
    bool Skip(char c) {
        if (!_rest.starts_with(c)) return false;
        _rest.remove_prefix(1);
        return true;
    }
    void Expect(char c) { _good &= Skip(c); }
    // Stops after `most` digits and leaves the rest unread. Callers ask for seven at most, so the
    // value can't overflow.
    int64_t Number(size_t fewest, size_t most) {
        int64_t value = 0;
        size_t digits = 0;
        for (; digits < most && !_rest.empty() && _rest[0] >= '0' && _rest[0] <= '9'; ++digits) {
            value = value * 10 + (_rest[0] - '0');
            _rest.remove_prefix(1);
        }
        _good &= digits >= fewest;
        return value;
    }
    // Of a second, in ticks; digits beyond the seventh don't count.
    int64_t Fraction() {
        int64_t ticks = 0;
        int64_t unit = TimeSpan::TicksPerSecond;
        // At least one digit must follow the point. "25" gives 2,000,000 + 500,000 ticks, a
        // quarter of a second. After seven digits the unit is 0, so further ones are read but add
        // nothing.
        do {
            unit /= 10;
            ticks += Number(1, 1) * unit;
        } while (_good && !_rest.empty() && _rest[0] >= '0' && _rest[0] <= '9');
        return ticks;
    }
    // Reads hours and minutes, then seconds and a fraction if they are there. DateTime::Parse also
    // reads the offset from UTC with it.
    int64_t TimeOfDay() {
        const int64_t hours = Number(2, 2);
        Expect(':');
        const int64_t minutes = Number(2, 2);
        int64_t ticks = hours * TimeSpan::TicksPerHour + minutes * TimeSpan::TicksPerMinute;
        Check(hours < 24 && minutes < 60);
        if (!Skip(':')) return ticks;
        const int64_t seconds = Number(2, 2);
        Check(seconds < 60);
        ticks += seconds * TimeSpan::TicksPerSecond;
        return Skip('.') ? ticks + Fraction() : ticks;
    }
    void Check(bool good) { _good &= good; }
    bool IsGood() const { return _good; }
    bool IsDone() const { return _good && _rest.empty(); }
    bool HasMore() const { return _good && !_rest.empty(); }
    std::string_view GetRest() const { return _rest; }

private:
    std::string_view _rest;
    bool _good = true;
};

template <class T>
T ParseOrFail(const Json& json, const char* what) {
    if (const auto value = T::Parse(json.GetText())) return *value;
    throw FormatError("\"" + json.GetText() + "\" is no " + what);
}

}  // namespace

TimeSpan TimeSpan::FromDays(double days) { return FromUnits(days, 86'400'000); }
TimeSpan TimeSpan::FromHours(double hours) { return FromUnits(hours, 3'600'000); }
TimeSpan TimeSpan::FromMinutes(double minutes) { return FromUnits(minutes, 60'000); }
TimeSpan TimeSpan::FromSeconds(double seconds) { return FromUnits(seconds, 1000); }

std::string TimeSpan::ToText() const {
    // The parts of a negative span are negative too, so the sign is written once in front: minus
    // 90 minutes are "-01:30:00".
    const auto Part = [](int64_t part) { return static_cast<int>(std::abs(part)); };
    char text[40];
    int length = std::snprintf(text, sizeof text, "%s", _ticks < 0 ? "-" : "");
    if (GetDays() != 0) length += std::snprintf(text + length, sizeof text - length, "%d.", Part(GetDays()));
    length += std::snprintf(text + length, sizeof text - length, "%02d:%02d:%02d", Part(GetHours()), Part(GetMinutes()),
                            Part(GetSeconds()));
    if (const int fraction = Part(_ticks % TicksPerSecond))
        std::snprintf(text + length, sizeof text - length, ".%07d", fraction);
    return text;
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    Reader reader(text);
    const bool negative = reader.Skip('-');
    int64_t ticks = 0;
    // A point before the first colon ends a number of days; a later one begins the fraction.
    // "1.02:03:04" has days, "02:03:04.5" has none.
    if (const size_t dot = reader.GetRest().find('.'); dot < reader.GetRest().find(':')) {
        // Seven digits of days still fit into 64 bits of ticks.
        ticks = reader.Number(1, 7) * TicksPerDay;
        reader.Expect('.');
    }
    ticks += reader.TimeOfDay();
    if (!reader.IsDone()) return std::nullopt;
    return TimeSpan(negative ? -ticks : ticks);
}

Json TimeSpan::ToJson() const { return ToText(); }
void TimeSpan::FromJson(const Json& json) { *this = ParseOrFail<TimeSpan>(json, "time span"); }

TimeZone TimeZone::Fixed(TimeSpan offset) {
    TimeZone zone;
    zone._isFixed = true;
    zone._offset = offset;
    return zone;
}

TimeZone TimeZone::Current() { return Application::Exists() ? Clock::Current().GetTimeZone() : Device(); }

TimeSpan TimeZone::GetOffset(const DateTime& moment) const {
    if (_isFixed) return _offset;
    std::tm parts{};
    std::time_t seconds = moment.ToUnixSeconds();
    // A moment that isn't UTC is taken as local time of the device. gmtime_r only splits it into
    // fields, which mktime reads as local time to find the true UTC seconds; -1 lets it decide
    // about daylight saving.
    if (moment.GetKind() != DateTime::Kind::Utc) {
        gmtime_r(&seconds, &parts);
        parts.tm_isdst = -1;
        seconds = std::mktime(&parts);
    }
    localtime_r(&seconds, &parts);
    return TimeSpan(parts.tm_gmtoff / 60 * TimeSpan::TicksPerMinute);
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : _kind(kind) {
    const auto date = TicksOf(year, month, day);
    // A leap second, 60, is rejected too.
    if (!date || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw std::out_of_range("there is no such date or time");
    _ticks =
        *date + hour * TimeSpan::TicksPerHour + minute * TimeSpan::TicksPerMinute + second * TimeSpan::TicksPerSecond;
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
    return DateTime(UnixEpoch, Kind::Utc) + TimeSpan(seconds * TimeSpan::TicksPerSecond);
}
int64_t DateTime::ToUnixSeconds() const {
    // Both quotients are whole and ticks count from year 1, so this rounds down before 1970 as
    // well: half a second before it gives -1.
    return _ticks / TimeSpan::TicksPerSecond - UnixEpoch / TimeSpan::TicksPerSecond;
}

int DateTime::GetYear() const { return static_cast<int>(ToCalendar(_ticks).year()); }
int DateTime::GetMonth() const { return static_cast<int>(static_cast<unsigned>(ToCalendar(_ticks).month())); }
int DateTime::GetDay() const { return static_cast<int>(static_cast<unsigned>(ToCalendar(_ticks).day())); }

DateTime DateTime::ToLocal() const {
    if (_kind == Kind::Local) return *this;
    const DateTime utc(_ticks, Kind::Utc);
    // West of UTC the default date would fall below tick 0; it stays at 0.
    return DateTime(WithinTime(_ticks + TimeZone::Current().GetOffset(utc).GetTicks()), Kind::Local);
}
DateTime DateTime::ToUtc() const {
    if (_kind == Kind::Utc) return *this;
    return DateTime(WithinTime(_ticks - TimeZone::Current().GetOffset(*this).GetTicks()), Kind::Utc);
}

DateTime operator+(DateTime moment, TimeSpan span) {
    int64_t ticks;
    // The sum is checked for overflow first, because a very long span could wrap around into the
    // valid range.
    if (__builtin_add_overflow(moment._ticks, span.GetTicks(), &ticks) || ticks < 0 || ticks >= EndOfTime)
        throw std::out_of_range("a date is beyond the years 1 to 9999");
    return DateTime(ticks, moment._kind);
}

std::string DateTime::ToText() const {
    const auto date = ToCalendar(_ticks);
    char text[48];
    const int length =
        std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02d.%07d", static_cast<int>(date.year()),
                      static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), GetHour(), GetMinute(),
                      GetSecond(), static_cast<int>(_ticks % TimeSpan::TicksPerSecond));
    if (_kind == Kind::Utc) std::snprintf(text + length, sizeof text - length, "Z");
    if (_kind == Kind::Local) {
        // The sign is written apart from the hours, since -30 minutes have 0 hours and would lose
        // it; they become "-00:30".
        const int minutes = static_cast<int>(TimeZone::Current().GetOffset(*this).GetTotalMinutes());
        std::snprintf(text + length, sizeof text - length, "%c%02d:%02d", minutes < 0 ? '-' : '+',
                      std::abs(minutes) / 60, std::abs(minutes) % 60);
    }
    return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Reader reader(text);
    const auto year = static_cast<int>(reader.Number(4, 4));
    reader.Expect('-');
    const auto month = static_cast<int>(reader.Number(2, 2));
    reader.Expect('-');
    const auto day = static_cast<int>(reader.Number(2, 2));
    const auto date = TicksOf(year, month, day);
    // Ends here on a bad date, before its ticks are used.
    if (!date || !reader.IsGood()) return std::nullopt;

    int64_t ticks = *date;
    if (reader.HasMore()) {
        if (!reader.Skip(' ')) reader.Expect('T');
        ticks += reader.TimeOfDay();
    }
    // Without "Z" or an offset the kind stays unspecified.
    if (reader.IsDone()) return DateTime(ticks);
    if (reader.Skip('Z')) return reader.IsDone() ? std::optional(DateTime(ticks, Kind::Utc)) : std::nullopt;

    const bool west = reader.Skip('-');
    if (!west) reader.Expect('+');
    const int64_t offset = reader.TimeOfDay();
    if (!reader.IsDone()) return std::nullopt;
    // Local time east of UTC is ahead, so its offset is subtracted: 03:00+02:00 is 01:00 UTC. The
    // result is then shown in the current zone, which may differ from the one in the text.
    return DateTime(WithinTime(west ? ticks + offset : ticks - offset), Kind::Utc).ToLocal();
}

Json DateTime::ToJson() const { return ToText(); }
void DateTime::FromJson(const Json& json) { *this = ParseOrFail<DateTime>(json, "date"); }

}  // namespace engine

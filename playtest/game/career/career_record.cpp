/*
 * Turns the records of careers into judged goals, and days and goals into lines of text. Judge
 * takes one figure from each career and holds the lowest and the highest against the limits, while
 * wins and lengths are judged over the duels of all careers together. A figure that a career never
 * reached counts as infinite and so misses any upper limit. JudgeCareers needs at least one
 * career, and each with at least one day, since it reads the first and last of them.
 */
#include "playtest/game/career/career_record.h"

#include <algorithm>
#include <functional>
#include <iomanip>
#include <limits>
#include <map>
#include <sstream>

#include "engine/base/format.h"

namespace playtest {

namespace {

using engine::Format;

using Careers = std::span<const CareerRecord>;
using Day = CareerRecord::Day;
using Goals = std::vector<CareerGoal>;

// Serves as a missing figure, which is above every finite limit, and as an upper limit that can't
// be missed.
constexpr double Never = std::numeric_limits<double>::infinity();

std::string ToText(double value) { return value == Never ? "never" : Format("{0:0.##}", value); }

// The figure of each career has to lie between the two limits, both included.
CareerGoal Judge(Careers careers, std::string name, double least, double most,
                 const std::function<std::optional<double>(const CareerRecord&)>& measure) {
    // The two start at the wrong ends, so that the first career's value replaces both.
    double low = Never, high = -Never;
    for (const CareerRecord& career : careers) {
        const double value = measure(career).value_or(Never);
        low = std::min(low, value);
        high = std::max(high, value);
    }
    // All careers have to meet the limits, not their average. Days 12 and 8 against 10 to 25 give
    // "8 to 12" and a miss, and a career without the figure gives "12 to never". A lower limit of
    // 0 isn't mentioned in the target.
    return {.name = std::move(name),
            .target = least <= 0      ? "at most " + ToText(most)
                      : most == Never ? "at least " + ToText(least)
                                      : ToText(least) + " to " + ToText(most),
            .measured = low == high ? ToText(low) : ToText(low) + " to " + ToText(high),
            .isMet = low >= least && high <= most};
}

void JudgeWins(Careers careers, Goals& goals) {
    constexpr double LeastPercent = 55, MostPercent = 70;
    struct Tally {
        int duels = 0, wins = 0;
    };
    // The map keeps the arenas in order, and an arena gets its entry only with a duel, so the
    // division below never meets a zero.
    std::map<int, Tally> arenas;
    for (const CareerRecord& career : careers)
        for (const CareerRecord::Duel& duel : career.duels) {
            ++arenas[duel.arena].duels;
            arenas[duel.arena].wins += duel.isWon;
        }
    for (const auto& [arena, tally] : arenas) {
        const double percent = 100.0 * tally.wins / tally.duels;
        // The unrounded share is judged, though none of its decimals are shown: 19 wins of 27 are
        // 70.37 %, which reads as 70 but misses the goal. The first arena is listed without a
        // target and is always met.
        goals.push_back({Format("duels won in arena {0}, %", arena),
                         arena == 1 ? "any" : Format("{0} to {1}", LeastPercent, MostPercent),
                         Format("{0:F0} ({1} of {2})", percent, tally.wins, tally.duels),
                         arena == 1 || (percent >= LeastPercent && percent <= MostPercent)});
    }
}

void JudgeLengths(Careers careers, Goals& goals) {
    std::vector<double> lengths;
    for (const CareerRecord& career : careers)
        for (const CareerRecord::Duel& duel : career.duels) lengths.push_back(duel.seconds);
    // Without duels there are no lengths to index below, and both goals are left out.
    if (lengths.empty()) return;
    std::ranges::sort(lengths);
    const auto judge = [&](const char* name, double seconds, double limit) {
        goals.push_back({name, "under " + ToText(limit), ToText(seconds), seconds < limit});
    };
    // With an even number of duels this is the upper of the two middle ones: of four lengths the
    // third.
    judge("median length of a duel, s", lengths[lengths.size() / 2], 90);
    // Whole-number division picks the place: for 20 duels 19 * 19 / 20 is 18, the second longest,
    // so one duel in twenty may be longer.
    judge("length of 19 duels in 20, s", lengths[(lengths.size() - 1) * 19 / 20], 180);
}

int GetLongestDrought(const CareerRecord& career) {
    int longest = 0, current = 0;
    for (const CareerRecord::Duel& duel : career.duels) {
        // Rewards at the third of four duels alone make the count run 1, 2, 0, 1, so the longest
        // is 2. A row that is still open at the end counts too.
        current = duel.isRewarded ? 0 : current + 1;
        longest = std::max(longest, current);
    }
    return longest;
}

std::optional<double> FindDayOfSixthArena(const CareerRecord& career) {
    // The arena may be passed between two evenings, so a higher one counts as well. Without such a
    // day Judge sees the figure as never reached.
    const auto day = std::ranges::find_if(career.days, [](const Day& one) { return one.arena >= 6; });
    return day == career.days.end() ? std::nullopt : std::optional<double>(day->number);
}

// Counts the whole weeks in which he didn't get this currency or didn't spend it.
int CountIdleWeeks(const CareerRecord& career, size_t currency) {
    constexpr size_t Week = 7;
    int idle = 0;
    // Days after the last whole week are left out: 30 days give four weeks, and the last two days
    // aren't looked at.
    for (size_t first = 0; first + Week <= career.days.size(); first += Week) {
        const auto week = std::span(career.days).subspan(first, Week);
        // A week in which he neither got nor spent the currency still counts once.
        idle += std::ranges::none_of(week, [&](const Day& day) { return day.got[currency] > 0; }) ||
                std::ranges::none_of(week, [&](const Day& day) { return day.spent[currency] > 0; });
    }
    return idle;
}

// Heading and text stand together, so that a new column can't appear in one row and be missing in
// the other.
struct Cell {
    std::string heading, text;
};

std::vector<Cell> GetCells(const Day& day) {
    const auto pair = [](int first, int second) { return Format("{0}/{1}", first, second); };
    return {{"day", std::to_string(day.number)},
            {"wins", pair(day.wins, day.duels)},
            {"arena", std::to_string(day.arena)},
            {"cups", std::to_string(day.cups)},
            {"level", std::to_string(day.level)},
            {"power/theirs", pair(day.power, day.opponentsPower)},
            {"coins", std::to_string(day.owned[0])},
            {"gems", std::to_string(day.owned[1])},
            {"bricks", std::to_string(day.owned[2])},
            {"cards/levels", pair(day.cards, day.cardLevels)},
            {"blocks/levels", pair(day.blocks, day.blockLevels)},
            {"league/place", pair(day.league, day.place)},
            {"memory", Format("{0:F0} MB", day.megabytes)}};
}

// Each column is as wide as its heading.
std::string ToRow(const Day& day, std::string Cell::* part) {
    // The pointer to member chooses which half of the cells is printed. The width is only a
    // minimum: a text longer than its heading plus two isn't cut, but pushes the rest of its line
    // to the right.
    std::ostringstream row;
    for (const Cell& cell : GetCells(day)) row << std::setw(static_cast<int>(cell.heading.size()) + 2) << cell.*part;
    return row.str();
}

}  // namespace

// An empty day is enough here, as only the headings are read.
std::string Day::GetHeading() { return ToRow({}, &Cell::heading); }

std::string Day::ToLine() const { return ToRow(*this, &Cell::text); }

Goals JudgeCareers(Careers careers) {
    // A pointer to a member can stand for the measure, because std::function calls it with a
    // record and gets the member's value. The moments in duels are numbers of booked duels, so 3
    // still allows the first case right after the third duel.
    Goals goals{
        Judge(careers, "first shot, s", 0, 15, &CareerRecord::firstShotSeconds),
        Judge(careers, "first case, duel", 0, 3, &CareerRecord::firstCase),
        Judge(careers, "first upgrade, duel", 0, 4, &CareerRecord::firstUpgrade),
        Judge(careers, "all tabs open, duel", 0, 20, &CareerRecord::allTabsOpen),
        Judge(careers, "both other weapons owned, duel", 0, 20, &CareerRecord::allWeaponsOwned),
    };
    JudgeWins(careers, goals);
    JudgeLengths(careers, goals);
    goals.push_back(Judge(careers, "start_to_menu, s", 0, 0.3, &CareerRecord::startToMenuSeconds));
    goals.push_back(Judge(careers, "duels in a row without a reward", 0, 3, GetLongestDrought));
    goals.push_back(Judge(careers, "sixth arena, day", 10, 25, FindDayOfSixthArena));
    // With a lower limit of 1, each career has to end with something left to upgrade.
    goals.push_back(Judge(careers, "cards below their maximum at the end", 1, Never,
                          [](const CareerRecord& career) { return career.days.back().cardsBelowMaximum; }));
    // With both limits at 0, a single such day in any career misses the goal.
    goals.push_back(Judge(careers, "days in arenas without own opponents", 0, 0, [](const CareerRecord& career) {
        return std::ranges::count(career.days, false, &Day::hasOwnOpponents);
    }));
    for (size_t currency = 0; currency < CareerRecord::CurrencyNames.size(); ++currency)
        goals.push_back(Judge(careers, Format("weeks without {0} got and spent", CareerRecord::CurrencyNames[currency]),
                              0, 0,
                              [currency](const CareerRecord& career) { return CountIdleWeeks(career, currency); }));

    // Later careers of one process begin with the memory of the earlier ones.
    const double first = careers.front().days.front().megabytes, last = careers.front().days.back().megabytes;
    // Both conditions have to hold. From 120 MB the memory may grow to 132, but from 140 it must
    // stay under 150 although a tenth more would be 154.
    goals.push_back({"memory on the first and last day, MB", "+10 %, under 150",
                     Format("{0:F0} and {1:F0}", first, last), last <= first * 1.1 && last < 150});
    return goals;
}

std::string ToTable(std::span<const CareerGoal> goals) {
    std::ostringstream table;
    // The alignment stays set, but a width holds only for the next output, so each column sets its
    // own again.
    for (const CareerGoal& goal : goals)
        table << std::left << std::setw(40) << goal.name << std::setw(18) << goal.target << std::setw(20)
              << goal.measured << (goal.isMet ? "ok" : "MISSED") << '\n';
    return table.str();
}

}  // namespace playtest

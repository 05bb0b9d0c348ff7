#pragma once
// What has happened in a career, and how that compares with what the game's content aims at (docs/career.md).
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace playtest {

struct CareerRecord {
    static constexpr std::array CurrencyNames{"coins", "gems", "bricks"};
    using Amounts = std::array<int64_t, CurrencyNames.size()>;

    struct Duel {
        int arena = 0;  // from 1
        bool isWon = false;
        double seconds = 0;
        int opponentsPower = 0;
        bool isRewarded = false;  // A case, an upgrade, a block or a claim came before the next duel.
    };

    // The state in the evening.
    struct Day {
        int number = 0;  // from 1
        int duels = 0, wins = 0;
        int arena = 0, cups = 0, level = 0;
        int power = 0, opponentsPower = 0;  // The latter is the mean of the day.
        Amounts owned{}, got{}, spent{};
        int cards = 0, cardLevels = 0, cardsBelowMaximum = 0;
        int blocks = 0, blockLevels = 0;
        int league = 0, place = 0;     // from 1; 0 before the first league
        bool hasOwnOpponents = false;  // His arena has an EnemyEquipmentData of its own.
        double megabytes = 0;          // that the process holds when the phone has been put away

        static std::string GetHeading();
        std::string ToLine() const;
    };

    std::vector<Duel> duels;
    std::vector<Day> days;
    std::optional<double> firstShotSeconds;
    std::optional<double> startToMenuSeconds;  // of the processor, with the saves of the last evening
    // Each of these is the number of duels that he had fought when it happened.
    std::optional<int> firstCase, firstUpgrade, allTabsOpen, allWeaponsOwned;
};

struct CareerGoal {
    std::string name, target, measured;
    bool isMet = false;
};

// Duels are counted over all careers together. For every other goal the worst career counts.
std::vector<CareerGoal> JudgeCareers(std::span<const CareerRecord> careers);
std::string ToTable(std::span<const CareerGoal> goals);

}  // namespace playtest

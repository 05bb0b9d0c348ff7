#pragma once
#include <array>
#include <string>

namespace game {

struct NumbersFormat {
    static constexpr std::array Thresholds{1e15, 1e12, 1e9, 1e6, 1e3};
    static constexpr std::array Suffixes{"Q", "T", "B", "M", "K"};

    // 999, 1.0K, 1.9K for 1999, 2.5M, 1.0Q: from a thousand on with one decimal, the rest cut off.
    static std::string Format(double value);
    // Cuts towards zero, as if the value were written in decimal digits: 0.29 stays 0.29 with two decimals.
    static double TruncateToDecimals(double value, int decimals);
    static double Pow10(int power);  // 1 for a power below 1
};

}  // namespace game

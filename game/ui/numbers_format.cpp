/*
 * Picks the unit by the size of the number without its sign, which goes back in front at the end.
 */
#include "game/ui/numbers_format.h"

#include <cmath>

#include "engine/base/numbers.h"

namespace game {

std::string NumbersFormat::Format(double value) {
    // Largest first, because the loop takes the first unit that fits.
    constexpr struct {
        double threshold;
        const char* suffix;
    } Units[] = {{1e15, "Q"}, {1e12, "T"}, {1e9, "B"}, {1e6, "M"}, {1e3, "K"}};
    const std::string sign = value < 0 ? "-" : "";
    const double amount = std::abs(value);
    // For example, 999999 becomes trunc(9999.99) / 10 = 999.9 and K, not 1000.0K.
    for (const auto& unit : Units)
        if (amount >= unit.threshold)  // tenths first: whole numbers stay exact
            return sign + engine::ToDecimals(std::trunc(amount * 10 / unit.threshold) / 10, 1, 1) + unit.suffix;
    return sign + engine::ToDecimals(amount, 0, 0);
}

}  // namespace game

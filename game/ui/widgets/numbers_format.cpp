#include "game/ui/widgets/numbers_format.h"

#include <cmath>

#include "engine/base/numbers.h"

namespace game {

std::string NumbersFormat::Format(double value) {
    const std::string sign = value < 0 ? "-" : "";
    const double amount = std::abs(value);
    for (size_t i = 0; i < Thresholds.size(); ++i)
        if (amount >= Thresholds[i])
            return sign + engine::ToDecimals(TruncateToDecimals(amount / Thresholds[i], 1), 1, 1) + Suffixes[i];
    return sign + engine::ToDecimals(amount, 0, 0);
}

double NumbersFormat::TruncateToDecimals(double value, int decimals) {
    const double scale = Pow10(decimals);
    // The product can fall just short of a whole number although the value has no further decimals.
    if (std::round(value * scale) / scale == value) return value;
    return std::trunc(value * scale) / scale;
}

double NumbersFormat::Pow10(int power) {
    double result = 1;
    for (int i = 0; i < power; ++i) result *= 10;
    return result;
}

}  // namespace game

#pragma once
#include "engine/base/date_time.h"
#include "game/names.h"

namespace game {

// Whether a moment was set while the phone's clock was far ahead, so that whatever waits for it would stand still
// for months. `latest` is the latest moment that could be set now. A week more is left alone: small corrections are
// frequent, and whoever turns the clock back and forth must not get anything twice.
inline bool IsFromWrongClock(DateTime moment, DateTime latest) {
    // A phone that has lost its date begins with an old one, and then it is the present that is wrong.
    constexpr int FirstYear = 2026;
    return latest.GetYear() >= FirstYear && moment - latest > TimeSpan::FromDays(7);
}

}  // namespace game

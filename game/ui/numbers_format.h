#pragma once
#include <string>

namespace game {

struct NumbersFormat {
    // 999, 1.0K, 1.9K for 1999, 2.5M, 1.0Q: from a thousand on with one decimal, the rest cut off.
    static std::string Format(double value);
};

}  // namespace game

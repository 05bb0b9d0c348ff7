#pragma once
// Puts values into a text:
//
//     Format("{0} of {1}", 3, 10)                  "3 of 10"
//     Format("{0:0.00}%", 12.5f)                   "12.50%"
//     Format("{0:D2}:{1:D2}", minutes, seconds)    "04:09"
//
// Behind the colon: D2 at least so many digits; F1 exactly so many decimals; or a pattern of 0 (always shown) and #
// (shown if needed) such as 00, 0.#, 0.00. Without it numbers have their general form (numbers.h) and bools are True or
// False. A place without a value stays as it is: texts come from translators too.
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

class FormatArgument {
public:
    template <std::same_as<bool> B>
    FormatArgument(B value) : _value(std::string_view(value ? "True" : "False")) {}
    template <std::integral I>
        requires(!std::same_as<I, bool>)
    FormatArgument(I value) : _value(static_cast<int64_t>(value)) {}
    FormatArgument(float value) : _value(value) {}
    FormatArgument(double value) : _value(value) {}
    FormatArgument(std::string_view value) : _value(value) {}
    FormatArgument(const std::string& value) : _value(std::string_view(value)) {}
    FormatArgument(const char* value) : _value(std::string_view(value)) {}

    std::string ToText(std::string_view pattern) const;

private:
    std::variant<int64_t, float, double, std::string_view> _value;
};

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments);

template <class... Arguments>
std::string Format(std::string_view pattern, const Arguments&... arguments) {
    return FormatList(pattern, {FormatArgument(arguments)...});
}

}  // namespace engine

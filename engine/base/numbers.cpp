/*
 * Converts between numbers and text with std::to_chars and std::from_chars, which ignore the
 * locale. Decimals are rounded on the written digits rather than on the binary value. Parsing is
 * built on one step that takes a number off the front of a text, and the whole-text functions then
 * require that nothing is left. FormatList fills the places of a pattern and leaves the look of
 * each value to FormatArgument::ToText.
 */
#include "engine/base/numbers.h"

#include <algorithm>
#include <charconv>

#include "engine/base/format.h"
#include "engine/base/strings.h"

namespace engine {

namespace {

std::string GeneralText(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char text[40];
    char* const end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits).ptr;
    std::replace(text, end, 'e', 'E');
    return {text, end};
}

// Rounds what the value shows in its `digits` significant digits: 1.005 is a half, although its nearest double isn't.
std::string DecimalText(double value, int digits, int least, int most) {
    if (!std::isfinite(value)) return GeneralText(value, digits);
    char text[40];
    const char* const end =
        std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific, digits - 1).ptr;
    const char* const exponentStart = std::find(text, static_cast<char*>(text) + sizeof text, 'e') + 1;
    int exponent = 0;
    // from_chars refuses a plus sign, which to_chars writes in exponents such as e+02.
    std::from_chars(exponentStart + (*exponentStart == '+'), end, exponent);

    std::string number(1, text[0]);  // the digits, then with the point behind `whole` of them
    number.append(text + 2, digits - 1);
    int whole = exponent + 1;
    // Below 1, zeros go in front: 0.05 has the exponent -2, so two zeros give 005... and the point
    // follows the first. The cap keeps tiny values short and still leaves a zero at the rounding
    // digit.
    if (whole < 1) {
        number.insert(0, std::min(1 - whole, digits + most + 1), '0');
        whole = 1;
    }
    // The digits to keep. 1.005 with two decimals keeps 100, and the 5 behind them rounds it up to
    // 1.01. A large number with fewer digits than this is filled up with zeros.
    const size_t length = whole + most;
    const bool up = length < number.size() && number[length] >= '5';
    number.resize(length, '0');
    // The carry turns nines into zeros. When it runs off the front, the whole part grows by a
    // digit: 9.99 with one decimal goes from 99 to 00 to 100, read as 10.0.
    if (up) {
        size_t i = length;
        while (i > 0 && number[i - 1] == '9') number[--i] = '0';
        if (i > 0) {
            ++number[i - 1];
        } else {
            number.insert(0, 1, '1');
            ++whole;
        }
    }
    while (std::ssize(number) > whole + least && number.back() == '0') number.pop_back();
    // Checked after rounding, so that -0.001 with two decimals doesn't become -0.
    const bool zero = number.find_first_not_of('0') == number.npos;
    if (number.size() > static_cast<size_t>(whole)) number.insert(whole, 1, '.');
    return value < 0 && !zero ? "-" + number : number;
}

// On failure, which includes a number out of range, the text stays as it was.
template <class T>
std::optional<T> Take(std::string_view& text) {
    T value;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc()) return std::nullopt;
    text.remove_prefix(end - text.data());
    return value;
}

template <class T>
std::optional<T> Parse(std::string_view text) {
    text = Trim(text);
    // from_chars knows only the minus sign. The plus of "+-5" is left in place, so that it fails
    // instead of reading as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    const auto value = Take<T>(text);
    return text.empty() ? value : std::nullopt;
}

}  // namespace

// Seven digits hide the error of a float widened to double: 0.1f is about 0.10000000149 and shows
// as 0.1.
std::string ToText(float value) { return GeneralText(value, 7); }
std::string ToText(double value) { return GeneralText(value, 15); }
std::string ToDecimals(float value, int least, int most) { return DecimalText(value, 7, least, most); }
std::string ToDecimals(double value, int least, int most) { return DecimalText(value, 15, least, most); }

std::optional<int64_t> ParseInteger(std::string_view text) { return Parse<int64_t>(text); }
std::optional<double> ParseNumber(std::string_view text) { return Parse<double>(text); }
std::optional<double> TakeNumber(std::string_view& text) { return Take<double>(text); }

// A text ignores the pattern. D3 makes 7 into 007, F2 makes 1.5 into 1.50, and 00.0# asks for two
// digits before the point and one or two decimals.
std::string FormatArgument::ToText(std::string_view pattern) const {
    if (const auto* text = std::get_if<std::string_view>(&_value)) return std::string(*text);

    // What the pattern asks for: digits before the point, and decimals.
    const int count = static_cast<int>(ParseInteger(pattern.substr(std::min<size_t>(pattern.size(), 1))).value_or(0));
    size_t digits = 1;
    int least = 0, most = 0;
    if (pattern.starts_with('D')) {
        digits = count;
    } else if (pattern.starts_with('F')) {
        least = most = count;
    } else if (!pattern.empty()) {
        const std::string_view whole = pattern.substr(0, pattern.find('.'));
        digits = std::count(whole.begin(), whole.end(), '0');
        for (const char place : pattern.substr(std::min(pattern.size(), whole.size() + 1))) {
            ++most;
            // The last 0 sets the least number of decimals, so a # before it counts as well.
            if (place == '0') least = most;
        }
    }

    std::string text = std::visit(
        [&](auto value) -> std::string {
            using T = decltype(value);
            // Texts have returned above; this branch is here because visit must compile for every
            // alternative.
            if constexpr (std::same_as<T, std::string_view>)
                return {};
            else if constexpr (std::same_as<T, int64_t>)
                return least == 0 ? std::to_string(value) : std::to_string(value) + "." + std::string(least, '0');
            else
                return pattern.empty() ? engine::ToText(value) : ToDecimals(value, least, most);
        },
        _value);
    // Zeros go behind the minus sign: -5 with D3 becomes -005.
    const size_t sign = text.starts_with('-');
    const size_t whole = std::min(text.find('.'), text.size()) - sign;
    if (!pattern.empty() && whole < digits) text.insert(sign, digits - whole, '0');
    return text;
}

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
    std::string text;
    for (;;) {
        const size_t open = pattern.find('{');
        const size_t close = pattern.find('}', open);
        text += pattern.substr(0, open);
        // Also ends a pattern without an opening brace, as a search from npos finds nothing. An
        // unclosed place is copied as it stands.
        if (close == pattern.npos) return text += open == pattern.npos ? "" : pattern.substr(open);

        const std::string_view place = pattern.substr(open + 1, close - open - 1);
        const size_t colon = std::min(place.find(':'), place.size());
        const auto index = ParseInteger(place.substr(0, colon));
        // A place whose index is no number or out of range stays in the text, braces included.
        if (index && *index >= 0 && *index < static_cast<int64_t>(arguments.size()))
            text += arguments.begin()[*index].ToText(place.substr(std::min(place.size(), colon + 1)));
        else
            text += pattern.substr(open, close - open + 1);
        pattern.remove_prefix(close + 1);
    }
}

}  // namespace engine

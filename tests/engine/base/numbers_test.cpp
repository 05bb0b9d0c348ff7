/*
 * Checks how numbers become integers, become text and are read back from it. Conversion to an
 * integer clamps to the range of the type and turns NaN into 0, while parsing gives nothing at all
 * for text that isn't wholly one number in range.
 */
#include "engine/base/numbers.h"

#include <gtest/gtest.h>

#include "engine/base/format.h"

namespace engine {

TEST(Numbers, BecomeIntegersWhateverTheyAre) {
    EXPECT_EQ(ToInteger(-2.9), -2);
    EXPECT_EQ(ToInteger(3e9), INT32_MAX);
    EXPECT_EQ(ToInteger(-HUGE_VAL), INT32_MIN);
    EXPECT_EQ(ToInteger(std::nan("")), 0);
    // 2^63 is one more than INT64_MAX, which no double holds exactly, so the clamp has to catch
    // the bound itself.
    EXPECT_EQ(ToInteger<int64_t>(0x1p63), INT64_MAX);
    EXPECT_EQ(ToInteger<uint8_t>(-0.5), 0);
    // Halves go to the even neighbour.
    EXPECT_EQ(RoundToInteger(2.5), 2);
    EXPECT_EQ(RoundToInteger(3.5), 4);
}

TEST(Numbers, BecomeTextAsPlayersSeeThem) {
    // Halves round away from zero by their decimal digits: 1.005 gives 1.01 although the double
    // lies just below it. A negative value that rounds to zero loses its sign.
    const struct {
        std::string text, expected;
    } cases[] = {
        {ToText(0.1f), "0.1"},
        {ToText(70.0f), "70"},
        {ToText(1234567.0f), "1234567"},
        {ToText(12345678.0f), "1.234568E+07"},
        {ToText(0.1 + 0.2), "0.3"},
        {ToDecimals(0.125f, 2, 2), "0.13"},
        {ToDecimals(1.005, 2, 2), "1.01"},
        {ToDecimals(-0.004, 2, 2), "0.00"},
        {ToDecimals(-9.996, 2, 2), "-10.00"},
        {ToDecimals(12.0, 0, 1), "12"},
        {ToDecimals(0.05, 0, 1), "0.1"},
        {ToDecimals(0.04, 0, 1), "0"},
        {ToDecimals(1e-9, 0, 2), "0"},
        {ToDecimals(5e9, 1, 1), "5000000000.0"},
        {Format("{1:D2}:{0:00} {0}", 5, 4), "04:05 5"},
        {Format("{0:F1} {0:0.#} {0:0} {0}", 12.04), "12.0 12 12 12.04"},
        {Format("{0:D3} {0:F2}", -7), "-007 -7.00"},
        {Format("{0} {1} {2} {x} {", true, "b"), "True b {2} {x} {"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(Numbers, AreReadWhole) {
    EXPECT_EQ(ParseInteger(" -7 "), -7);
    EXPECT_EQ(ParseInteger("+5"), 5);
    EXPECT_EQ(ParseNumber("1.5e3"), 1500);
    for (const char* text : {"", " ", "abc", "5x", "+-5", "5 5", "9223372036854775808"})
        EXPECT_EQ(ParseInteger(text), std::nullopt) << text;
}

}  // namespace engine

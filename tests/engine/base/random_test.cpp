/*
 * Checks that a seed fixes the sequence of numbers, that ranges keep to their bounds and that
 * shuffles favour no element. Random has streams of its own for shuffles and ids beside the main
 * one.
 */
#include "engine/base/random.h"

#include <gtest/gtest.h>

#include <climits>
#include <numeric>
#include <set>
#include <vector>

namespace engine {

TEST(Random, OneSeedGivesTheSameEverywhere) {
    RandomStream stream(42, 54);
    EXPECT_EQ(stream.Bits(), 0xa15c02b77b47f409u);  // published with the algorithm
    EXPECT_EQ(stream.Bits(), 0xba1d333083d2f293u);

    Random one(7);
    Random other(7);
    // Draws from these streams must not move the main one, or one more shuffle would change every
    // later number.
    other.shuffles.Bits();
    other.ids.Bits();
    EXPECT_EQ(one.Bits(), other.Bits());
}

TEST(Random, RangesIncludeWhatTheySay) {
    Random random(1);
    std::set<int> seen;
    for (int i = 0; i < 1000; ++i) {
        seen.insert(random.Range(-2, 3));
        const float value = random.Range(0.1f, 0.3f);
        EXPECT_TRUE(value >= 0.1f && value <= 0.3f);
    }
    EXPECT_EQ(seen, (std::set{-2, -1, 0, 1, 2}));
    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_EQ(random.Range(0.1f, 0.1f), 0.1f);
    seen.clear();
    // With reversed bounds the first is still included and the second still isn't: 5, 4 and 3.
    for (int i = 0; i < 100; ++i) seen.insert(random.Range(5, 2));
    EXPECT_EQ(seen, (std::set{3, 4, 5}));
    int64_t sum = 0;
    // The width of this range doesn't fit an int.
    for (int i = 0; i < 10000; ++i) sum += random.Range(INT_MIN, INT_MAX);
    EXPECT_LT(std::abs(sum / 10000), 50'000'000);
}

TEST(Random, ShufflesAreFair) {
    Random random(3);
    std::vector<int> firsts(4);
    for (int i = 0; i < 8000; ++i) {
        std::vector<int> list{0, 1, 2, 3};
        random.shuffles.Shuffle(list);
        ++firsts[list[0]];
        EXPECT_EQ(std::accumulate(list.begin(), list.end(), 0), 6);
    }
    // 8000 shuffles over 4 elements give 2000 each, with a standard deviation of about 39.
    for (const int count : firsts) EXPECT_NEAR(count, 2000, 200);
}

}  // namespace engine

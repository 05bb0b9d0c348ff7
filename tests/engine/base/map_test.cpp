#include "engine/base/map.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/base/fields.h"

namespace engine {

// Against the simplest possible map, over sizes where keys are walked and where they are hashed.
TEST(Map, KeepsInsertionOrderThroughAnyChanges) {
    std::mt19937 random(1);
    for (const unsigned range : {6u, 40u, 900u}) {
        Map<std::string, int> map;
        std::vector<std::pair<std::string, int>> expected;
        for (int step = 0; step < 4000; ++step) {
            const std::string key = "key" + std::to_string(random() % range);
            const auto found = std::find_if(expected.begin(), expected.end(), [&](auto& e) { return e.first == key; });
            ASSERT_EQ(map.Contains(key), found != expected.end());
            if (random() % 3 == 0) {
                EXPECT_EQ(map.Remove(key), found != expected.end());
                if (found != expected.end()) expected.erase(found);
            } else {
                map[key] = step;
                if (found == expected.end())
                    expected.emplace_back(key, step);
                else
                    found->second = step;
            }
        }
        ASSERT_EQ(map.size(), expected.size());
        size_t index = 0;
        for (const auto& [key, value] : map) {
            EXPECT_EQ(key, expected[index].first);
            EXPECT_EQ(value, expected[index].second);
            EXPECT_EQ(map.Find(std::string_view(key)), &value);
            ++index;
        }
    }
}

TEST(Map, IsReachedThroughItsValueType) {
    Map<int, std::string> map{{7, "seven"}, {-3, "minus three"}};
    const ValueType& type = *ValueTypeOf<Map<int, std::string>>();
    EXPECT_EQ(type.count(&map), 2u);
    EXPECT_EQ(*static_cast<const int*>(type.keyAt(&map, 1)), -3);
    int key = 7;
    EXPECT_EQ(type.insert(&map, &key), map.Find(7));
    key = 8;
    *static_cast<std::string*>(type.insert(&map, &key)) = "eight";
    EXPECT_EQ(map[8], "eight");
}

TEST(Map, FindsNewKeysAfterItHasShrunk) {
    Map<int, int> map;
    for (int key = 0; key < 20; ++key) map[key] = key;
    for (int key = 0; key < 18; ++key) map.Remove(key);
    map[100] = 1;
    EXPECT_TRUE(map.Contains(100));
}

}  // namespace engine

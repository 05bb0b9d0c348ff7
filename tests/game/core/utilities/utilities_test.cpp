/*
 * Checks the small helpers that game code shares: weighted draws, list tools, number labels,
 * movement math, ballistic solvers and the order of paths. Most are plain functions compared with
 * values worked out by hand. Random draws are tested through what holds for any roll, such as
 * distinct picks or the set of ids, and throws are tested by flying them and looking where they
 * land.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/application.h"
#include "engine/scene/scene_object.h"
#include "game/core/ids/path_sorter.h"
#include "game/core/utilities/animator_tools.h"
#include "game/core/utilities/ballistic_trajectory.h"
#include "game/core/utilities/collections.h"
#include "game/core/utilities/labels.h"
#include "game/core/utilities/movement_math.h"
#include "game/core/utilities/weighted_random.h"

namespace game {

TEST(WeightedRandomSelector, PicksByRunningSum) {
    const auto item = [](float weight, float perMiss = 0, int misses = 0) {
        return WeightedItem{weight, perMiss, misses};
    };
    // The third item has no base weight but one miss at 3 per miss, so it still takes part. A roll
    // of 1 belongs to the first item, whose running sum is 1; 1.5 lies past it, skips the
    // weightless second and lands on the third.
    std::vector<WeightedItem> items = {item(1), item(0), item(0, 3, 1)};
    EXPECT_EQ(WeightedRandomSelector::ItemAt(items, 0), &items[0]);
    EXPECT_EQ(WeightedRandomSelector::ItemAt(items, 1), &items[0]);
    EXPECT_EQ(WeightedRandomSelector::ItemAt(items, 1.5f), &items[2]);
    // A roll slightly above the total, as rounding can produce, goes to the last item that has
    // weight, not to the weightless one behind it.
    std::vector<WeightedItem> rounded = {item(1), item(0)};
    EXPECT_EQ(WeightedRandomSelector::ItemAt(rounded, 1.001f), &rounded[0]);
    std::vector<WeightedItem> weightless = {item(0), item(0)};
    EXPECT_EQ(WeightedRandomSelector::ItemAt(weightless, 0), &weightless[0]);
}

TEST(WeightedRandomSelector, PicksDifferentOnesAndResetsTheirCount) {
    Application application({});
    std::vector<std::shared_ptr<WeightedItem>> items;
    for (int i = 0; i < 4; ++i) items.push_back(std::make_shared<WeightedItem>(WeightedItem{1, 2, 5}));
    auto picked = WeightedRandomSelector::SelectRandomItemsNoRepeating(items, 4);
    // Only neighbours are compared by unique(), so the pointers are sorted first; an empty tail
    // means that no item was picked twice.
    std::ranges::sort(picked);
    EXPECT_EQ(std::ranges::unique(picked).size(), 0u);
    for (const auto& item : items) EXPECT_EQ(item->DropsAmount, 0);
    EXPECT_THROW(WeightedRandomSelector::SelectRandomItemsNoRepeating(items, 5), std::invalid_argument);

    std::vector<WeightedItem> none;
    // An empty list is no error here: every requested pick is a null pointer, which callers have
    // to expect.
    EXPECT_EQ(WeightedRandomSelector::SelectRandomItemsRepeating(none, 2),
              (std::vector<WeightedItem*>{nullptr, nullptr}));
}

TEST(Collections, TakeAndDraw) {
    Application application({});
    EXPECT_EQ(Every(GenerateNumsArray(10), 3), (std::vector<int>{0, 3, 6, 9}));
    std::vector<int> shuffled = GenerateShuffledNumsArray(5), empty;
    std::ranges::sort(shuffled);
    // After sorting, the shuffled numbers are 0 to 4, so the first is 0 and four remain.
    EXPECT_EQ(SnatchFirst(shuffled), 0);
    EXPECT_EQ(shuffled.size(), 4u);
    EXPECT_THROW(SnatchFirst(empty), std::out_of_range);
    // Unlike SnatchFirst(), this answers 0 for an empty list, which looks the same as a real
    // element 0.
    EXPECT_EQ(SnatchRandom(empty), 0);
    // The values are weights: 5 can never be drawn beside 7, and without any weight the answer is
    // -1.
    EXPECT_EQ(GetRandomDictionaryKey({{5, 0}, {7, 3}}), 7);
    EXPECT_EQ(GetRandomDictionaryKey({{5, 0}}), -1);
}

TEST(Labels, ShortenNumbers) {
    // Digits are cut, not rounded: 99950 becomes 99.9k. One decimal is kept below 100 units and
    // dropped when it is 0, so 1050 is "1k". The float nearest to 2e12 lies just below it, hence
    // "1.9T".
    const std::pair<float, std::string> cases[] = {{0, "0"},         {999.9f, "999"},
                                                   {-2500, "-2500"}, {1000, "1k"},
                                                   {1050, "1k"},     {1234, "1.2k"},
                                                   {99950, "99.9k"}, {100000, "100k"},
                                                   {999999, "999k"}, {1e6f, "1M"},
                                                   {1.5e6f, "1.5M"}, {123456789, "123M"},
                                                   {2e12f, "1.9T"},  {std::exp2(50.f), "1125T"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(ShortenToK(value), text);
    // 0.125 and 0.375 are exact in binary and lie halfway between two cents; they go to the even
    // one, 0.12 and 0.38.
    const std::pair<float, std::string> prices[] = {{1.99f, "1.99"},  {12, "12.00"},    {19.999f, "20.00"},
                                                    {0.125f, "0.12"}, {0.375f, "0.38"}, {2.345f, "2.34"}};
    for (const auto& [value, text] : prices) EXPECT_EQ(FormatToPriceString(value), text);
    // A whole run of spaces and tabs becomes a single replacement.
    EXPECT_EQ(ReplaceSpace(" a \t b ", "_"), "_a_b_");
}

TEST(AnimatorTools, MovesAParameterAtAConstantSpeed) {
    Application application{{}};
    Animator& animator = SceneObject::Create("Figure").AddComponent<Animator>();
    // The 2 is the time for a change of 1, so half of that takes one second: four frames of 0.125
    // give 0.25, eight reach 0.5, and the ninth must not overshoot.
    const Task<> slow = SettingFloat(&animator, "Aim", 0.5f, 2);
    for (int i = 0; i < 4; ++i) application.Frame(0.125);
    EXPECT_EQ(animator.GetFloat("Aim"), 0.25f);
    for (int i = 0; i < 5; ++i) application.Frame(0.125);
    EXPECT_EQ(animator.GetFloat("Aim"), 0.5f);
    EXPECT_TRUE(slow.IsDone());
    // With no duration the value is there at once, before any frame.
    SettingFloat(&animator, "Aim", 1, 0).Forget();
    EXPECT_EQ(animator.GetFloat("Aim"), 1);
}

TEST(MovementMath, SeesDirectionsAsTheCharacterDoes) {
    // The first argument is where the character looks, the second where it moves. Height is
    // dropped and the rest normalized, so (3, 5, 4) becomes (0.6, 0, 0.8); looking right while
    // moving forward is a step to the left.
    EXPECT_EQ(GetAnimatorMovementDirection(WorldForward, {3, 5, 4}), vec3(0.6f, 0, 0.8f));
    EXPECT_EQ(GetAnimatorMovementDirection(WorldRight, WorldForward), vec3(-1, 0, 0));
    EXPECT_EQ(GetAnimatorMovementDirection(-WorldRight, WorldForward), vec3(1, 0, 0));
    EXPECT_EQ(GetAnimatorMovementDirection(WorldRight, vec3(0)), vec3(0));
    const std::pair<float, float> speeds[] = {{0, 0}, {2, 0.5f}, {3, 0.75f}, {7, 1}};
    for (const auto& [speed, param] : speeds) EXPECT_EQ(GetAnimatorMovementParam(2, 6, speed), param);
    EXPECT_EQ(Remap(62, 0, 124, 0, 100), 50);
    // Input beyond the source range is held at the end of the target range.
    EXPECT_EQ(Remap(200, 0, 124, 0, 100), 100);
    EXPECT_EQ(Remap(62, 0, 124, 100, 0), 100);
}

// Sorts the roots first, so the solvers may return them in any order, but the expected ones must
// be ascending. The size is asserted because the loop indexes both lists.
void ExpectRoots(std::vector<double> roots, std::vector<double> expected) {
    std::ranges::sort(roots);
    ASSERT_EQ(roots.size(), expected.size());
    for (size_t i = 0; i < roots.size(); ++i) EXPECT_NEAR(roots[i], expected[i], 1e-6);
}

TEST(BallisticTrajectory, FindsRealRoots) {
    // (x - 1)² has a double root, which must be reported once.
    ExpectRoots(BallisticTrajectory::SolveQuadric(1, -2, 1), {1});
    ExpectRoots(BallisticTrajectory::SolveQuadric(1, 0, 1), {});
    ExpectRoots(BallisticTrajectory::SolveCubic(1, -6, 11, -6), {1, 2, 3});
    ExpectRoots(BallisticTrajectory::SolveCubic(1, 0, 0, -8), {2});
    // This is (x² - 1)(x² - 4), so all four roots are real.
    ExpectRoots(BallisticTrajectory::SolveQuartic(1, 0, -5, 0, 4), {-2, -1, 1, 2});
}

// Where it is after the flight: what a throw is for.
vec3 Land(const vec3& start, const vec3& velocity, float gravity, float time) {
    return start + velocity * time - vec3(0, gravity * time * time / 2, 0);
}

TEST(BallisticTrajectory, HitsWhatStandsAndWhatMoves) {
    const vec3 start(1, 2, 3), target(6, 3, 6);
    const auto arcs = BallisticTrajectory::SolveBallisticArc(start, 10, target, 10);
    ASSERT_EQ(arcs.size(), 2u);
    EXPECT_LT(arcs[0].y, arcs[1].y);
    for (const vec3& velocity : arcs) {
        EXPECT_NEAR(glm::length(velocity), 10, 1e-4);
        // Gravity does not touch x, so the flight time is the distance in x divided by the speed
        // in x. This needs a start and a target that differ in x.
        EXPECT_LT(glm::distance(Land(start, velocity, 10, (target.x - start.x) / velocity.x), target), 1e-3f);
    }
    // On level ground the reach is speed² / gravity = 100 / 10 = 10, where the low and the high
    // arc become one; a target at 20 is out of reach.
    EXPECT_EQ(BallisticTrajectory::SolveBallisticArc({}, 10, {10, 0, 0}, 10).size(), 1u);
    EXPECT_TRUE(BallisticTrajectory::SolveBallisticArc({}, 10, {20, 0, 0}, 10).empty());

    const vec3 moving(1, 0, -2);
    const auto intercepts = BallisticTrajectory::SolveBallisticArc(start, 15, target, moving, 10);
    ASSERT_EQ(intercepts.size(), 2u);
    for (const vec3& velocity : intercepts) {
        // Thrower and target meet in x when the difference in their speeds has covered the gap,
        // which gives this time.
        const float time = (target.x - start.x) / (velocity.x - moving.x);
        EXPECT_LT(glm::distance(Land(start, velocity, 10, time), target + moving * time), 1e-3f);
    }

    // At a horizontal speed of 5 the 10 units take 2 seconds. Rising 5 high and coming down again
    // in that time needs a gravity of 10 and an upward speed of 10.
    const auto lateral = BallisticTrajectory::SolveBallisticArcLateral({}, 5, {10, 0, 0}, 5);
    EXPECT_EQ(lateral->velocity, vec3(5, 10, 0));
    EXPECT_EQ(lateral->gravity, 10);
    // A target straight above leaves no horizontal way to travel, so there is no answer.
    EXPECT_FALSE(BallisticTrajectory::SolveBallisticArcLateral({}, 5, {0, 10, 0}, 5));
    const auto chase = BallisticTrajectory::SolveBallisticArcLateral(start, 5, target, moving, 2);
    const float time = (target.x - start.x) / (chase->velocity.x - moving.x);
    EXPECT_LT(glm::distance(Land(start, chase->velocity, chase->gravity, time), chase->impactPoint), 1e-3f);
    // The target flees at 6 and the throw covers only 5, so they never meet.
    EXPECT_FALSE(BallisticTrajectory::SolveBallisticArcLateral({}, 5, {10, 0, 0}, {6, 0, 0}, 2));
    EXPECT_NEAR(BallisticTrajectory::BallisticRange(10, 10, 0), 10, 1e-4);
}

TEST(WeightedRandomSelector, AnswersIds) {
    Application application({});
    struct Prize : WeightedItem {
        int Id;
    };
    std::vector<Prize> prizes = {{{}, 7}, {{}, 9}}, none;
    // Both prizes are drawn, so the set of ids is certain and only the order is random.
    std::vector<int> ids = WeightedRandomSelector::SelectRandomNoRepeating(prizes, 2);
    std::ranges::sort(ids);
    EXPECT_EQ(ids, (std::vector{7, 9}));
    // With nothing to draw from the id is 0, so a prize with the id 0 could not be told from none.
    EXPECT_EQ(WeightedRandomSelector::SelectRandomRepeating(none, 2), (std::vector{0, 0}));
    EXPECT_EQ(WeightedRandomSelector::SelectRandom(none), 0);
}

TEST(PathSorter, OrdersFolderByFolder) {
    using Paths = std::vector<std::string>;
    // By plain character codes "a-b" would come before "a/c", as '-' is smaller than '/'. Here the
    // contents of folder a stay right behind it; capitals still sort before small letters.
    EXPECT_EQ(PathSorter::OrderedByPath(Paths{"b", "a-b", "a/c", "a", "B"}, std::identity()),
              (Paths{"B", "a", "a/c", "a-b", "b"}));
}

}  // namespace game

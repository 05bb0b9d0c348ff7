/*
 * Pins down the conventions and edge cases of the math types: rotations, angles, smoothing, noise,
 * bounds, planes, curves, paths and colors. Expected values are mostly small cases worked out by
 * hand, while loops sweep over inputs where a formula could break down, such as straight up or a
 * zero vector. The tests share no state, just a helper that compares vectors within a tolerance.
 */
#include <gtest/gtest.h>

#include "engine/space/color.h"
#include "engine/space/curve.h"
#include "engine/space/math.h"
#include "engine/space/path.h"
#include "engine/space/rotation.h"
#include "engine/space/shapes.h"

namespace engine {
namespace {

// Compares by distance rather than per component; the tolerance itself already counts as too far.
void ExpectNear(const vec3& actual, const vec3& expected, float tolerance = 1e-4f) {
    EXPECT_LT(glm::distance(actual, expected), tolerance)
        << actual.x << " " << actual.y << " " << actual.z << " instead of " << expected.x << " " << expected.y << " "
        << expected.z;
}

TEST(Rotation, TurnsAboutZThenXThenY) {
    ExpectNear(Euler(0, 90, 0) * WorldForward, WorldRight);
    // A positive x angle looks down.
    ExpectNear(Euler(90, 0, 0) * WorldForward, -WorldUp);
    ExpectNear(Euler(0, 0, 90) * WorldRight, WorldUp);
    // The rightmost factor acts first, which gives the order z, x, y.
    const quat combined = Euler(0, 50, 0) * Euler(-30, 0, 0) * Euler(0, 0, 20);
    ExpectNear(Euler(-30, 50, 20) * vec3(1, 2, 3), combined * vec3(1, 2, 3));
}

TEST(Rotation, GivesBackItsAngles) {
    // At x = 90 and 270 the y and z turns share one axis and cannot be told apart. These cases use
    // z = 0, so the expected split is that the whole turn goes to y.
    for (const vec3 angles : {vec3(10, 20, 30), vec3(330, 200, 359), vec3(90, 40, 0), vec3(270, 300, 0), vec3(0)}) {
        const vec3 back = EulerAngles(Euler(angles));
        // Compared as angles because 359 and -1 are the same direction.
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(ShortestAngle(back[i], angles[i]), 0, 0.05f) << angles[i];
    }
}

TEST(Rotation, LooksWhereItIsTold) {
    // Straight up and down leave no sideways direction to derive from the world's up, and the
    // lengths differ from 1 on purpose.
    for (const vec3 forward : {vec3(0, 0, 2), vec3(1, 1, -3), vec3(0, 0, -1), vec3(0, 5, 0), vec3(0, -1, 0)}) {
        ExpectNear(LookRotation(forward) * WorldForward, Normalize(forward));
        // The result may tilt but is not upside down.
        EXPECT_GE((LookRotation(forward) * WorldUp).y, -1e-4f);
        ExpectNear(FromToRotation(WorldRight, forward) * WorldRight, Normalize(forward));
        // Opposite directions do not determine an axis, so one has to be chosen; the vector's
        // length is kept.
        ExpectNear(FromToRotation(-forward, forward) * -forward, forward);
    }
    EXPECT_EQ(LookRotation(vec3(0)), NoRotation);
}

TEST(Rotation, TurnsTheShorterWay) {
    const quat from = Euler(0, 350, 0), to = Euler(0, 20, 0);
    EXPECT_NEAR(AngleBetween(from, to), 30, 1e-2f);
    // From 350, a step of 12 passes through 0 and ends at 2.
    EXPECT_NEAR(AngleBetween(RotateToward(from, to, 12), Euler(0, 2, 0)), 0, 0.1f);
    // The step exceeds the 30 degrees left, so the target is returned exactly.
    EXPECT_EQ(RotateToward(from, to, 31), to);
    // A negated quaternion is the same rotation; without a change of sign the interpolation would
    // take the long way instead of meeting at 5.
    EXPECT_NEAR(AngleBetween(Slerp(from, -to, 0.5f), Euler(0, 5, 0)), 0, 0.1f);
    EXPECT_NEAR(AngleBetween(Nlerp(from, -to, 0.5f), Euler(0, 5, 0)), 0, 0.1f);
}

TEST(Math, FindsTheShortestAngle) {
    EXPECT_FLOAT_EQ(ShortestAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(ShortestAngle(10, 350), -20);
    EXPECT_FLOAT_EQ(ShortestAngle(0, 180), 180);
    // A half turn is reported as +180 from either side.
    EXPECT_FLOAT_EQ(ShortestAngle(0, -180), 180);
    // The difference of 1450 less four full turns of 360 leaves 10.
    EXPECT_FLOAT_EQ(ShortestAngle(-725, 725), 10);
}

TEST(Math, ComparesWithRoundingErrors) {
    // The tolerance grows with the values: half a unit passes at a million, a hundred-thousandth
    // fails at one, and near zero even 1e-20 counts as different.
    EXPECT_TRUE(NearlyEqual(1000000, 1000000.5f));
    EXPECT_FALSE(NearlyEqual(1, 1.00001f));
    EXPECT_FALSE(NearlyEqual(0, 1e-20f));
    EXPECT_TRUE(NearlyEqual(0, 0));
}

TEST(Math, SmoothDampArrivesWithoutOvershooting) {
    // The longest step is five times the smoothing time, where a plain integration would
    // overshoot.
    for (const float step : {0.001f, 0.02f, 0.5f}) {
        // The velocity is carried from call to call and has to be kept along with the position.
        vec2 position(0), velocity(0);
        float last = 0;
        for (float time = 0; time < 1; time += step) {
            position = SmoothDamp(position, vec2(3, -4), velocity, 0.1f, step);
            EXPECT_GE(position.x, last);
            EXPECT_LE(position.x, 3);
            last = position.x;
        }
        EXPECT_NEAR(glm::distance(position, vec2(3, -4)), 0, 0.01f);
    }
}

TEST(Math, NoiseIsSmoothAndFillsItsRange) {
    float lowest = 1, highest = 0, sum = 0;
    for (int i = 0; i < 20000; ++i) {
        // Runs x from -100 to about 246, so negative coordinates are covered too.
        const float x = i * 0.0173f - 100, y = i * 0.0071f;
        const float value = GradientNoise(x, y);
        EXPECT_NEAR(GradientNoise(x + 0.001f, y), value, 0.01f);
        lowest = std::min(lowest, value), highest = std::max(highest, value), sum += value / 20000;
    }
    EXPECT_LT(lowest, 0.15f);
    EXPECT_GT(highest, 0.85f);
    EXPECT_NEAR(sum, 0.5f, 0.02f);
    // At whole coordinates gradient noise has its middle value.
    EXPECT_FLOAT_EQ(GradientNoise(7, -3), 0.5f);
}

TEST(Bounds, GrowAndFindTheClosestPoint) {
    Bounds bounds;
    EXPECT_TRUE(bounds.IsEmpty());
    // Including an empty box must add nothing, or the size checked below would be wrong.
    bounds.Include(Bounds{});
    bounds.Include(vec3(1, 2, 3));
    bounds.Include(Bounds::Around(vec3(0), vec3(2)));
    // Around takes full sizes, so that box spans -1 to 1. With the point (1, 2, 3) the corners are
    // (-1, -1, -1) and (1, 2, 3).
    EXPECT_EQ(bounds.Size(), vec3(2, 3, 4));
    EXPECT_EQ(bounds.ClosestPoint(vec3(0, 9, -9)), vec3(0, 2, -1));
    EXPECT_TRUE(bounds.Contains(vec3(0, 0, 2)));
    EXPECT_FALSE(bounds.Intersects(Bounds::Around(vec3(0, 9, 0), vec3(1))));
    // A quarter turn about y swaps the x and z sizes.
    ExpectNear(bounds.Transformed(glm::mat4_cast(Euler(0, 90, 0))).Size(), vec3(4, 3, 2));
}

TEST(Plane, IsHitByRays) {
    const Plane ground = Plane::Through(vec3(5, 1, 5), WorldUp);
    EXPECT_FLOAT_EQ(*ground.Hit({vec3(0, 3, 0), -WorldUp}), 2);
    // The plane lies at y = 1 and is hit from below as well; rays that lead away or run parallel
    // give nothing.
    EXPECT_FLOAT_EQ(*ground.Hit({vec3(0, 0, 0), WorldUp}), 1);
    EXPECT_FALSE(ground.Hit({vec3(0, 3, 0), WorldUp}));
    EXPECT_FALSE(ground.Hit({vec3(0, 3, 0), WorldForward}));
}

TEST(Curve, IsCubicBetweenItsKeysAndLevelOutside) {
    const Curve ease = Curve::Ease(1, 10, 3, 20);
    for (const float time : {0.f, 1.f, 1.3f, 2.f, 2.9f, 3.f, 8.f})
        EXPECT_NEAR(ease.At(time), 10 + 10 * SmoothStep((time - 1) / 2), 1e-4f);
    EXPECT_FLOAT_EQ(Curve::Line(0, 5, 2, 1).At(0.5f), 4);
    const float forever = std::numeric_limits<float>::infinity();
    // An infinite tangent turns the piece into a step that holds the first value until the next
    // key.
    EXPECT_FLOAT_EQ((Curve{{{0, 1, 0, forever}, {1, 5, 0, 0}}}.At(0.999f)), 1);
    EXPECT_FLOAT_EQ(Curve{}.At(1), 0);
}

TEST(Path, GoesThroughItsPointsAtAnEvenSpeed) {
    const Path path({vec3(0), vec3(1, 2, 0), vec3(5, 2, 1), vec3(5, 0, 9)});
    ExpectNear(path.At(0), vec3(0));
    ExpectNear(path.At(1), vec3(5, 0, 9));
    float nearest = 9;
    // Stops short of 1 so that t + 0.005 stays within the path. Equal steps of t must cover equal
    // lengths, although the points are unevenly spaced.
    for (float t = 0; t < 0.995f; t += 0.005f) {
        EXPECT_NEAR(glm::distance(path.At(t), path.At(t + 0.005f)), path.GetLength() * 0.005f, 0.01f) << t;
        nearest = std::min(nearest, glm::distance(path.At(t), vec3(5, 2, 1)));
    }
    EXPECT_LT(nearest, 0.05f);
    // A path without length must not divide by it.
    ExpectNear(Path({vec3(3), vec3(3)}).At(0.5f), vec3(3));
    ExpectNear(Path({vec3(3)}).At(0.5f), vec3(3));
}

TEST(Color, IsReadFromTextAndHue) {
    EXPECT_EQ(ColorBytes(*Color::FromHex("#FF8000")), ColorBytes(255, 128, 0));
    EXPECT_EQ(ColorBytes(*Color::FromHex("10203040")), ColorBytes(16, 32, 48, 64));
    // The last two have the right number of characters, but a sign or a blank is no digit, though
    // number parsers often accept them.
    for (const char* wrong : {"", "#FFF", "#GG0000", "-12345", "#12345 "}) EXPECT_FALSE(Color::FromHex(wrong)) << wrong;
    EXPECT_EQ(ColorBytes(Color::FromHsv(1 / 3.f, 1, 1)), ColorBytes(0, 255, 0));
    // Hue wraps, so 1.5 is 0.5, cyan; half saturation lifts red to 128.
    EXPECT_EQ(ColorBytes(Color::FromHsv(1.5f, 0.5f, 1)), ColorBytes(128, 255, 255));
}

}  // namespace
}  // namespace engine

/*
 * Checks the shape queries without a world: rays, moving spheres and resting spheres against
 * boxes, spheres, capsules and meshes that are placed, turned and scaled. Shapes() supplies solids
 * that share one outline when looked at along x, so a single table of distances holds for all of
 * them. Surfaces get tests of their own, as they have a front and a back and no inside. Positions
 * in the tables are relative to Place, which is added just before each query.
 */
#include "engine/physics/placed_shape.h"

#include <gtest/gtest.h>

#include <string>

namespace engine {
namespace {

// Every shape is 2 wide, high and deep and stands somewhere in the world, turned and scaled.
const vec3 Place{30, 5, -40};
// A quarter turn about y, which takes local z to world x. A cube looks the same afterwards, so the
// numbers hold, while the front of a sheet then looks along -x.
const quat Turned = Euler(0, 90, 0);

std::vector<vec3> CubeCorners() {
    std::vector<vec3> corners;
    // Bits 0, 1 and 2 of i choose the sign of x, y and z: i = 5 gives (1, -1, 1).
    for (int i = 0; i < 8; ++i) corners.push_back({i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1});
    return corners;
}

// A sheet that looks back along z, as an outside of a cube would.
std::shared_ptr<const CollisionMesh> Sheet() {
    const vec3 corners[] = {{-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}};
    // Both triangles share the edge from corner 0 to corner 2, the diagonal on which
    // NoRaySlipsBetweenTheTrianglesOfASurface aims its rays.
    const uint32_t indices[] = {0, 1, 2, 0, 2, 3};
    return CollisionMesh::Triangles(corners, indices);
}

struct NamedShape {
    const char* name;
    PlacedShape shape;
};
std::vector<NamedShape> Shapes() {
    // Either scale brings the corners at 2 back to 1. The negative x also turns the faces inside
    // out, and the shape must still be hit from outside.
    const vec3 half(0.5f), mirrored(-0.5f, 0.5f, 0.5f);
    std::vector<vec3> big = CubeCorners();
    for (vec3& corner : big) corner *= 2;
    // A capsule's length includes its round ends: 4 with radius 1 leaves a straight part of 2, and
    // the lying one with length 2 has none. Turning about y leaves the first one upright, so along
    // x it is still 2 wide.
    return {{"box", PlacedShape::Box(Place, Turned, vec3(2))},
            {"sphere", PlacedShape::Sphere(Place, 1)},
            {"capsule", PlacedShape::Capsule(Place, Turned, 1, 4)},
            {"lying capsule", PlacedShape::Capsule(Place, Euler(90, 0, 0), 1, 2)},
            {"convex", PlacedShape::Mesh(CollisionMesh::Convex(CubeCorners()), Place, Turned, vec3(1))},
            {"scaled convex", PlacedShape::Mesh(CollisionMesh::Convex(big), Place, Turned, half)},
            {"mirrored convex", PlacedShape::Mesh(CollisionMesh::Convex(big), Place, Turned, mirrored)}};
}

TEST(PlacedShape, IsHitFromOutsideOnly) {
    struct Case {
        const char* name;
        vec3 from, direction;
        float length, distance;  // distance: -1 for no hit
    };
    const vec3 right{1, 0, 0}, left{-1, 0, 0};
    // Fronts are 1 from the centre, so a start at -5 gives 4 and a start at -900 gives 899. All
    // rays that hit go through the centre, which is why the normal is opposite to the direction
    // even on round shapes.
    const Case cases[] = {
        {"in front", {-5, 0, 0}, right, 100, 4},
        {"from the other side", {5, 0, 0}, left, 100, 4},
        {"from far away", {-900, 0, 0}, right, 1000, 899},
        {"behind the start", {5, 0, 0}, right, 100, -1},
        {"starts inside", {0, 0, 0}, right, 100, -1},
        {"starts just inside", {-0.99f, 0, 0}, right, 100, -1},
        {"starts just outside", {-1.01f, 0, 0}, right, 100, 0.01f},
        {"too short", {-5, 0, 0}, right, 3.9f, -1},
        {"long enough", {-5, 0, 0}, right, 4.1f, 4},
        {"passes beside", {-5, 0, 1.01f}, right, 100, -1},
    };
    for (const auto& [shapeName, shape] : Shapes()) {
        for (const Case& c : cases) {
            SCOPED_TRACE(std::string(shapeName) + ", " + c.name);
            const auto hit = shape.RayCast({Place + c.from, c.direction}, c.length);
            ASSERT_EQ(hit.has_value(), c.distance >= 0);
            if (!hit) continue;
            EXPECT_NEAR(hit->distance, c.distance, 2e-4);
            EXPECT_NEAR(glm::distance(hit->normal, -c.direction), 0, 1e-3);
            // The sphere stops its radius earlier than the ray. It has to be smaller than the 0.01
            // gap of "starts just outside", because a sphere that touches at its start finds no
            // hit.
            const auto sphere = shape.SphereCast({Place + c.from, c.direction}, 0.005f, c.length);
            ASSERT_TRUE(sphere);
            EXPECT_NEAR(sphere->distance, c.distance - 0.005f, 1e-3);
        }
    }
}

// The outline is at z = 1, so 0.999 must hit and 1.001 must miss even from 200 away.
TEST(PlacedShape, GrazesAtItsExactOutline) {
    for (const auto& [name, shape] : Shapes()) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(shape.RayCast({Place + vec3(-200, 0, 0.999f), {1, 0, 0}}, 1000));
        EXPECT_FALSE(shape.RayCast({Place + vec3(-200, 0, 1.001f), {1, 0, 0}}, 1000));
    }
    // Over the round end of a capsule, past its corner, and down along it.
    const auto capsule = PlacedShape::Capsule(Place, NoRotation, 1, 4);
    EXPECT_TRUE(capsule.RayCast({Place + vec3(-5, 1.99f, 0), {1, 0, 0}}, 100));
    // The upper round end has its centre at y = 1. This ray passes 0.8 above and 0.8 beside it,
    // 1.13 away and so outside the radius of 1, though a box around the capsule would be hit.
    EXPECT_FALSE(capsule.RayCast({Place + vec3(-5, 1.8f, 0.8f), {1, 0, 0}}, 100));
    // The top is at y = 2, so the way down from 9 is 7.
    EXPECT_NEAR(capsule.RayCast({Place + vec3(0, 9, 0), {0, -1, 0}}, 100)->distance, 7, 1e-4);
}

TEST(PlacedShape, ASurfaceIsHitOnItsFrontOnly) {
    const struct {
        const char* name;
        PlacedShape shape;
        // Mirroring along z moves the sheet from local z = -1 to 1 and turns its front round as
        // well, so the front looks along +x, as it does after the opposite turn.
        float front;  // where its front looks, along x
    } cases[] = {
        {"turned", PlacedShape::Mesh(Sheet(), Place, Turned, vec3(1)), -1},
        {"turned the other way", PlacedShape::Mesh(Sheet(), Place, Euler(0, -90, 0), vec3(1)), 1},
        {"stretched", PlacedShape::Mesh(Sheet(), Place, Turned, vec3(3, 2, 1)), -1},
        {"mirrored", PlacedShape::Mesh(Sheet(), Place, Turned, vec3(1, 1, -1)), 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Points into the front. Each sheet is 1 before Place as seen from there, so a start 100
        // away hits at 99.
        const vec3 in(-c.front, 0, 0);
        const auto hit = c.shape.RayCast({Place - in * 100.f, in}, 1000);
        ASSERT_TRUE(hit);
        EXPECT_NEAR(hit->distance, 99, 1e-4);
        EXPECT_NEAR(glm::distance(hit->normal, -in), 0, 1e-4);
        EXPECT_FALSE(c.shape.RayCast({Place + in * 100.f, -in}, 1000));
        EXPECT_FALSE(c.shape.RayCast({Place, in}, 1000)) << "behind the start";
        EXPECT_TRUE(c.shape.SphereCast({Place - in * 100.f, in}, 0.5f, 1000));
        EXPECT_FALSE(c.shape.SphereCast({Place + in * 100.f, -in}, 0.5f, 1000));
    }
}

// Aims at 199 points on the edge that both triangles share, where rounding could make each of them
// leave the hit to the other.
TEST(PlacedShape, NoRaySlipsBetweenTheTrianglesOfASurface) {
    const auto sheet = PlacedShape::Mesh(Sheet(), Place, Euler(20, 70, 10), vec3(4, 3, 1));
    const quat turn = Euler(20, 70, 10);
    for (int i = -99; i < 100; ++i) {
        // Scaled by 4 and 3, the diagonal runs through (4t, 3t, -1). With i up to 99 the points
        // end at 3.96 and 2.97, just short of the corners.
        const vec3 onDiagonal = Place + turn * vec3(i * 0.04f, i * 0.03f, -1);
        // Local -z is the front, so the rays start there, at a slant and about 154 away.
        const vec3 from = onDiagonal + turn * vec3(20, 30, -150);
        EXPECT_TRUE(sheet.RayCast({from, Normalize(onDiagonal - from)}, 1000)) << i;
    }
}

TEST(PlacedShape, MeetsSpheres) {
    for (const auto& [name, shape] : Shapes()) {
        SCOPED_TRACE(name);
        // The small sphere is 0.9 away from the sides, so solids must count as filled.
        EXPECT_TRUE(shape.TouchesSphere(Place, 0.1f)) << "inside";
        // The side is at 1: a centre at 1.4 leaves 0.4, less than the radius, and one at 1.6
        // leaves 0.6.
        EXPECT_TRUE(shape.TouchesSphere(Place + vec3(1.4f, 0, 0), 0.5f));
        EXPECT_FALSE(shape.TouchesSphere(Place + vec3(1.6f, 0, 0), 0.5f));
        EXPECT_FALSE(shape.SphereCast({Place + vec3(-1.4f, 0, 0), {1, 0, 0}}, 0.5f, 100)) << "touches at the start";
        // 9 to the centre, less 1 for the shape and 0.5 for the sphere, makes 7.5. That is also
        // why a length of 7 is too short below.
        EXPECT_NEAR(shape.SphereCast({Place + vec3(-9, 0, 0), {1, 0, 0}}, 0.5f, 100)->distance, 7.5f, 1e-3);
        EXPECT_FALSE(shape.SphereCast({Place + vec3(-9, 0, 1.6f), {1, 0, 0}}, 0.5f, 100)) << "passes beside";
        EXPECT_FALSE(shape.SphereCast({Place + vec3(-9, 0, 0), {1, 0, 0}}, 0.5f, 7)) << "too short";
    }
    const auto sheet = PlacedShape::Mesh(Sheet(), Place, Turned, vec3(2, 2, 1));
    EXPECT_TRUE(sheet.TouchesSphere(Place + vec3(-1.4f, 1, 1), 0.5f));
    // The sheet ends 2 above Place. The sphere's centre is 0.6 above that edge and 0.4 before the
    // sheet, 0.72 away in all.
    EXPECT_FALSE(sheet.TouchesSphere(Place + vec3(-1.4f, 2.6f, 1), 0.5f));
}

}  // namespace
}  // namespace engine

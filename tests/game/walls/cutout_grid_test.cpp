/*
 * Checks a wall made of square cells from which circles are cut, and the shapes derived from those
 * cells. The cells are read directly after a cut, while the mesh has to be closed and to keep a
 * plausible volume, both sharp and after smoothing. The collision shape is compared with a
 * triangle mesh built from the same grid, ray by ray. Cuts change the grid itself, so surfaces
 * show whatever was cut before they were made. The random streams have fixed seeds, so a failure
 * can be repeated.
 */
#include "game/walls/cutout_grid.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/base/random.h"
#include "engine/physics/collision_mesh.h"

namespace game {
namespace {

using Point = std::array<float, 3>;

// Arrays have an order and can be keys of a map, which a vec3 can't without further help.
Point ToPoint(const vec3& position) { return {position.x, position.y, position.z}; }

// Whoever walks along an edge of one triangle meets another one that is on its other side; none has no area.
void ExpectClosed(const MeshData& mesh) {
    // Each triangle adds 1 for its edge from A to B and takes 1 from B to A. A neighbour walking
    // from B to A cancels both, so a closed surface leaves 0 everywhere. The corners are compared
    // exactly, so two that differ by a rounding error count as a crack.
    std::map<std::pair<Point, Point>, int> edges;
    const std::vector<uint32_t>& triangles = mesh.submeshes[0];
    float smallest = 1;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const vec3 corners[] = {mesh.positions[triangles[i]], mesh.positions[triangles[i + 1]],
                                mesh.positions[triangles[i + 2]]};
        // The length of the cross product is twice the area of the triangle.
        smallest = std::min(smallest, glm::length(glm::cross(corners[1] - corners[0], corners[2] - corners[0])));
        for (int corner = 0; corner < 3; ++corner) {
            const Point from = ToPoint(corners[corner]), to = ToPoint(corners[(corner + 1) % 3]);
            ++edges[{from, to}];
            --edges[{to, from}];
        }
    }
    EXPECT_GT(smallest, 1e-4f);
    int open = 0;
    for (const auto& [edge, balance] : edges) open += balance != 0;
    EXPECT_EQ(open, 0);
}

// Cubic metres; less than 0 for a surface that looks inwards.
float GetVolume(const MeshData& mesh) {
    // Each triangle spans a tetrahedron with the origin, and the product is six times its signed
    // volume. What lies outside the wall cancels out, wherever the origin is, provided that the
    // surface is closed.
    double volume = 0;
    const std::vector<uint32_t>& triangles = mesh.submeshes[0];
    for (size_t i = 0; i < triangles.size(); i += 3)
        volume += glm::dot(mesh.positions[triangles[i]],
                           glm::cross(mesh.positions[triangles[i + 1]], mesh.positions[triangles[i + 2]]));
    return static_cast<float>(volume / 6);
}

TEST(CutoutGrid, HasAsManyCellsAsFit) {
    // Sizes are rounded, halves to the even number: 2.5 gives 2 cells and 3.5 gives 4. There is at
    // least one cell each way, also for 0.1 m or an infinite density.
    const struct {
        vec2 size;
        float density;
        glm::ivec2 cells;
    } cases[] = {
        {{2.5f, 3.5f}, 1, {2, 4}}, {{1.4f, 0.1f}, 1, {1, 1}}, {{10, 4}, 4, {40, 16}}, {{1, 1}, INFINITY, {1, 1}}};
    for (const auto& [size, density, cells] : cases) {
        const CutoutGrid grid(size, density);
        EXPECT_EQ(glm::ivec2(grid.GetColumns(), grid.GetRows()), cells);
    }
}

TEST(CutoutGrid, CutsWhatLiesInTheCircle) {
    CutoutGrid grid({4, 2}, 1);
    grid.CutCircle({0.5f, 0.5f}, 1);  // the cells beside that one lie exactly on it
    std::string standing;
    // The upper row comes first, so the text reads like a picture of the wall: "##.#" above
    // "#...".
    for (int row = 1; row >= 0; --row)
        for (int column = 0; column < 4; ++column) standing += grid.IsSolid(column, row) ? '#' : '.';
    EXPECT_EQ(standing, "##.##...");
    // The first circle misses the grid altogether and must do no harm. The second has its centre
    // outside but reaches the middle of the first cell of the upper row, 7.52 m away.
    grid.CutCircle({100, 100}, 5);
    grid.CutCircle({-9, 1}, 7.6f);
    EXPECT_FALSE(grid.IsSolid(0, 1));
    EXPECT_TRUE(grid.IsSolid(3, 1));
}

TEST(CutoutGrid, SurvivesTwoHundredShots) {
    RandomStream random(7);
    CutoutGrid grid({16, 2.2f}, 18);
    size_t most = 0;
    for (int shot = 1; shot <= 200; ++shot) {
        // Every twentieth shot may be larger, up to 0.7 m instead of 0.25 m.
        grid.CutCircle({random.Range(-8.f, 8.f), random.Range(0.f, 2.2f)},
                       random.Range(0.05f, shot % 20 ? 0.25f : 0.7f));
        if (shot % 50) continue;
        SCOPED_TRACE(shot);
        // Smoothing is done on a copy, so the shots that follow cut the plain grid.
        CutoutGrid smooth = grid;
        smooth.Smooth(4, 1);
        MeshData mesh, sharp, again;
        smooth.AddSurface(0.2f, mesh);
        grid.AddSurface(0.2f, sharp);
        // Smoothing again must not add to the first time, or the edges would creep further with
        // each rebuild.
        smooth.Smooth(4, 1);
        smooth.AddSurface(0.2f, again);
        EXPECT_EQ(again.positions, mesh.positions);
        ExpectClosed(mesh);
        ExpectClosed(sharp);
        EXPECT_NEAR(GetVolume(mesh), GetVolume(sharp), 0.1f);
        EXPECT_LT(sharp.positions.size(), mesh.positions.size());
        most = std::max(most, mesh.submeshes[0].size() / 3);
    }
    EXPECT_LT(most, 25000u);
    MeshData whole;
    CutoutGrid({16, 2.2f}, 18).AddSurface(0.2f, whole);
    EXPECT_EQ(whole.submeshes[0].size(), 12u * 3) << "a wall without a hole is a box";
    EXPECT_NEAR(GetVolume(whole), 16 * 2.2f * 0.2f, 1e-3f);
}

// Rays follow the cells, bodies the triangles: both have to meet the same wall.
TEST(CutoutGrid, RaysMeetWhatStands) {
    RandomStream random(3);
    CutoutGrid grid({6, 2}, 8);
    for (int i = 0; i < 12; ++i) grid.CutCircle({random.Range(-3.f, 3.f), random.Range(0.f, 2.f)}, 0.3f);
    const auto surface = grid.MakeCollision(0.4f);
    MeshData mesh;
    grid.AddSurface(0.4f, mesh);
    const auto triangles = CollisionMesh::Triangles(mesh.positions, mesh.submeshes[0]);
    EXPECT_EQ(surface->GetCorners().size(), triangles->GetCorners().size());

    int hits = 0;
    for (int i = 0; i < 3000; ++i) {
        // Every third ray starts in or near the wall, the others well in front of it.
        const bool startsClose = i % 3 == 0;  // also inside
        const vec3 from(random.Range(-4.f, 4.f), random.Range(-1.f, 3.f), startsClose ? random.Range(-0.3f, 0.3f) : -3);
        vec3 direction = Normalize(vec3(random.Range(-3.f, 3.f), random.Range(0.f, 2.f), 0) - from);
        // A ray straight ahead never changes its column or row, a special case for a walk through
        // cells.
        if (i % 5 == 0) direction = {0, 0, 1};
        const auto hit = surface->RayCast({from, direction}, 20), expected = triangles->RayCast({from, direction}, 20);
        ASSERT_EQ(hit.has_value(), expected.has_value()) << i;
        if (!hit) continue;
        ++hits;
        ASSERT_NEAR(hit->distance, expected->distance, 1e-3f) << i;
        ASSERT_GT(glm::dot(hit->normal, Normalize(expected->normal)), 0.99f) << i;
    }
    // Without enough hits, the comparison above would prove little.
    EXPECT_GT(hits, 1000);
}

TEST(CutoutGrid, KnowsWhereItEndsToTheSide) {
    CutoutGrid grid({3, 3}, 1);
    // Only the middle cell is missing, so there are two outer ends 3 m high and two at the hole 1
    // m high. The side points to the open air: at x = -0.5 the wall ends to the right, hence 1.
    grid.SetSolid(1, 1, false);
    std::string uprights;
    for (const CutoutGrid::Upright& upright : grid.FindUprights())
        uprights += std::to_string(int(upright.side)) + "@" + std::to_string(upright.bottom.x).substr(0, 4) + ":" +
                    std::to_string(int(upright.top.y - upright.bottom.y)) + " ";
    EXPECT_EQ(uprights, "-1@-1.5:3 1@1.50:3 1@-0.5:1 -1@0.50:1 ");
}

}  // namespace
}  // namespace game

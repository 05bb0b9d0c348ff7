// The mesh of a cut-out wall and what decorates its edges.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/random.h"
#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/walls/procedural_cutout_wall.h"
#include "tests/game/authored.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// Writes the few content files that the tests load. The wall's first edge slot is empty and the
// second has a mesh, so decorators come from slot 1.
struct WallContent : TemporaryFolder {
    WallContent() {
        for (const char* material : {"own", "stone", "dark"})
            Write(material, R"({ "type": "Material", "shader": "lit" })");
        Write("splinter", R"({ "type": "ShapeMesh", "shapes": [ { "size": [0.1, 0.1, 0.1] } ] })");
        Write("wall", R"({ "components": [
            { "type": "MeshRenderer", "materials": ["own"] }, { "type": "MeshCollider" },
            {
                "type": "ProceduralCutoutWall", "density": 1, "trimMode": "None", "trimMaterial": "stone",
                "enableFakeShadow": false, "shadowMaterial": "dark",
                "edgeMeshSlots": [ {}, { "decorMesh": "splinter", "useRandom": false } ]
            } ] })");
    }
    void Write(const std::string& name, const std::string& text) { ReplaceFile(path / (name + ".json"), text); }
};

struct CutoutWallMesh : testing::Test {
    // One with a cell a metre, and without beams and shadow, unless the members say otherwise.
    static ProceduralCutoutWall& AddWall(const std::string& members) {
        // The members are read while the object is inactive, so that the wall is first generated
        // with them and not with the values of the file.
        SceneObject& object = SceneObject::InstantiateInactive(Content::Load<SceneObject>("wall"));
        auto& wall = *object.GetComponent<ProceduralCutoutWall>();
        EXPECT_THAT(ReadAuthored("{" + members + "}", wall), testing::IsEmpty());
        object.SetActive(true);
        return wall;
    }
    static const MeshData& GetMesh(const ProceduralCutoutWall& wall) {
        return wall.GetComponent<MeshRenderer>()->GetMesh()->GetData();
    }
    // The cuts reach the mesh in the frames that follow, so a mesh should be looked at after this.
    // With no points it just lets two frames pass, for tests that add their cuts themselves.
    void Cut(ProceduralCutoutWall& wall, std::initializer_list<vec2> points, float radius = 0.1f) {
        for (const vec2& point : points) wall.AddCutoutLocal(point, radius);
        application.Frame();
        application.Frame();
    }

    // The content has to be declared before the application: its files are there when the
    // application starts, and are removed after it has gone.
    WallContent content;
    Application application{{.data = {}, .content = content.path}};
};

// A quad is two triangles, which take six indices.
size_t CountQuads(const MeshData& mesh, size_t submesh) { return mesh.submeshes[submesh].size() / 6; }

// The vertices are shared by all submeshes, so the indices pick out those that belong to this one.
Bounds GetBounds(const MeshData& mesh, size_t submesh) {
    Bounds bounds;
    for (const uint32_t vertex : mesh.submeshes[submesh]) bounds.Include(mesh.positions[vertex]);
    return bounds;
}

// Cubic metres; less than 0 for a surface that looks inwards. Fails unless the surface is closed.
float GetVolume(const MeshData& mesh) {
    using Point = std::array<float, 3>;
    std::map<std::pair<Point, Point>, int> edges;
    double volume = 0;
    const std::vector<uint32_t>& triangles = mesh.submeshes[0];
    for (size_t i = 0; i < triangles.size(); i += 3) {
        // The remainder leads from the last corner back to the first, so corner 3 is corner 0.
        const auto getCorner = [&](size_t corner) { return mesh.positions[triangles[i + corner % 3]]; };
        volume += glm::dot(getCorner(0), glm::cross(getCorner(1), getCorner(2)));
        for (size_t corner = 0; corner < 3; ++corner) {
            const vec3 a = getCorner(corner), b = getCorner(corner + 1);
            const Point from{a.x, a.y, a.z}, to{b.x, b.y, b.z};
            // An edge and its reverse cancel out where two triangles meet, so what is left over
            // belongs to an opening or to a triangle that is turned the wrong way.
            ++edges[{from, to}];
            --edges[{to, from}];
        }
    }
    for (const auto& [edge, balance] : edges)
        if (balance != 0) ADD_FAILURE() << "open at " << edge.first[0] << " " << edge.first[1];
    return static_cast<float>(volume / 6);
}

TEST_F(CutoutWallMesh, HasAsManyCellsAsFit) {
    const struct {
        const char* members;
        int columns, rows;
    } cases[] = {{R"("width": 2.5, "height": 3.5)", 2, 4},
                 {R"("width": 1.4, "height": 0.1)", 1, 1},
                 {R"("width": 10, "height": 4, "density": 4)", 40, 16}};
    // There are two quads for each cell, front and back, and one for each cell's length around the
    // rim. Two columns and four rows give 16 + 4 + 8 = 28.
    for (const auto& [members, columns, rows] : cases)
        EXPECT_EQ(CountQuads(GetMesh(AddWall(members)), 0), size_t(2 * columns * rows + 2 * columns + 2 * rows));
}

TEST_F(CutoutWallMesh, IsSeenFromOutsideAfterAnyShots) {
    // This is one metre divided by the density of 8.
    constexpr float Cell = 0.125f;
    auto& wall = AddWall(R"("width": 8, "height": 2, "thickness": 0.5, "density": 8, "smoothingIterations": 4)");
    // The whole wall measures 8 x 2 x 0.5 = 8 cubic metres.
    EXPECT_NEAR(GetVolume(GetMesh(wall)), 8, 1e-3f);
    RandomStream random(7);
    for (int shot = 0; shot < 40; ++shot)
        wall.AddCutoutLocal({random.Range(-4.f, 4.f), random.Range(0.f, 2.f)}, random.Range(0.05f, 0.4f));
    // All 40 holes are already recorded; this only lets the frames pass that rebuild the mesh.
    Cut(wall, {});
    const MeshData& mesh = GetMesh(wall);
    // The loose limits show that something was cut and something still stands, and that the
    // surface looks outwards.
    EXPECT_GT(GetVolume(mesh), 1);
    EXPECT_LT(GetVolume(mesh), 7);

    int moved = 0;
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        // The stray is the distance to the nearest corner of the grid, in cells. At x = 0.15 the
        // position is 1.2 cells, so it strays by 0.2.
        const vec2 position = mesh.positions[i], stray = position / Cell - glm::round(position / Cell);
        // The outer rim must stay straight, so its vertices keep to the grid, while those at holes
        // may move by 0.22 of a cell, which is 2.75 cm here.
        const bool isAtEdge = std::abs(position.x) > 3.999f || position.y < 0.001f || position.y > 1.999f;
        ASSERT_LE(glm::length(stray), isAtEdge ? 1e-4f : 0.2201f);
        moved += glm::length(stray) > 0.05f;
        ASSERT_NEAR(glm::length(mesh.normals[i]), 1, 1e-4f);
    }
    // Without this, a wall that was not smoothed at all would pass.
    EXPECT_GT(moved, 100);
}

TEST_F(CutoutWallMesh, HolesThatTouchByACornerKeepIt) {
    auto& wall = AddWall(R"("width": 4, "smoothingStrength": 1)");
    // Each small circle removes just the cell around its centre. The cells meet diagonally at (0,
    // 2), and moving that corner would either open a passage or tear the surface.
    Cut(wall, {{-0.5f, 1.5f}, {0.5f, 2.5f}});
    const auto has = [&](const vec2& point) {
        // The comparison is exact, since a corner that is kept must not move at all.
        return std::ranges::any_of(GetMesh(wall).positions,
                                   [&](const vec3& position) { return vec2(position) == point; });
    };
    EXPECT_TRUE(has({0, 2}));
    EXPECT_FALSE(has({-1, 1})) << "a corner of one hole is rounded";
}

TEST_F(CutoutWallMesh, BeamsAndShadowLieWhereTheWallStands) {
    constexpr size_t Box = 6;  // quads
    auto& wall =
        AddWall(R"("width": 5, "height": 2, "trimMode": "Both", "trimWidthPadding": 0.1, "enableFakeShadow": true)");
    // One cell is cut from the foot and another from the top, so four of the five are left in
    // either row.
    Cut(wall, {{0, 0.5f}, {2, 1.5f}});
    const MeshData& mesh = GetMesh(wall);
    ASSERT_EQ(mesh.submeshes.size(), 3u);
    EXPECT_EQ(CountQuads(mesh, 1), (4 + 4) * Box) << "one for each cell at the foot, and one at the top";
    const Bounds beams = GetBounds(mesh, 1), shadow = GetBounds(mesh, 2);
    // Half the width of 5 m and the padding of 0.1 m make 2.6 m.
    EXPECT_NEAR(beams.max.x, 2.6f, 1e-4f);
    EXPECT_NEAR(beams.max.z, 0.25f, 1e-4f);
    EXPECT_NEAR(beams.min.y, -0.02f, 1e-4f) << "below the shadow";
    EXPECT_NEAR(beams.max.y, 2.002f, 1e-4f);

    // There is one quad for each cell that stands at the foot; the hole in the upper row makes no
    // difference.
    EXPECT_EQ(CountQuads(mesh, 2), 4u);
    EXPECT_NEAR(shadow.max.x, 3, 1e-4f);
    EXPECT_NEAR(shadow.max.z, 0.7f, 1e-4f);
    // A shadow reaches half a metre further where its cell has no neighbour. The first cell starts
    // at -2.5 and its shadow at -3; the one right of the hole starts at 0.5 and its shadow at 0.
    // The other two have a neighbour on the left and start where their cells do.
    std::vector<float> ends;  // of each cell's shadow
    for (size_t i = 0; i < mesh.submeshes[2].size(); i += 6) {
        ends.push_back(mesh.positions[mesh.submeshes[2][i]].x);
        EXPECT_EQ(mesh.normals[mesh.submeshes[2][i]], WorldUp);
    }
    EXPECT_THAT(ends, testing::ElementsAre(-3, -1.5f, 0, 1.5f));

    // Materials are compared by address, which works because loading the same content again gives
    // the same object.
    const auto getMaterials = [](const ProceduralCutoutWall& of) {
        std::vector<const Material*> materials;
        for (const auto& material : of.GetComponent<MeshRenderer>()->GetSharedMaterials())
            materials.push_back(material.Get());
        return materials;
    };
    const auto *own = &Content::Load<Material>("own"), *stone = &Content::Load<Material>("stone"),
               *dark = &Content::Load<Material>("dark");
    // The order has to match the submeshes: the wall, the beams, the shadow. A wall without beams
    // and shadow has its own material only.
    EXPECT_THAT(getMaterials(wall), testing::ElementsAre(own, stone, dark));
    EXPECT_THAT(getMaterials(AddWall("")), testing::ElementsAre(own));
}

TEST(CutoutWallEdges, JoinWhenTheyGoOnUpwards) {
    constexpr float Density = 2;  // half a metre each; xTolerance 0.175, yTolerance 0.1
    // The direction of an edge tells which way it looks: upwards for the right, downwards for the
    // left.
    const auto right = [](float x, float y) { return Edge{{x, y, 0}, {x, y + 0.5f, 0}}; };
    const auto left = [](float x, float y) { return Edge{{x, y + 0.5f, 0}, {x, y, 0}}; };
    // The pairs lie on either side of the tolerances. A second edge at 0.5999 leaves a gap of
    // 0.0999 and joins, and one at 0.61 leaves 0.11 and doesn't; 0.17 aside joins and 0.18
    // doesn't.
    const struct {
        const char* name;
        std::vector<Edge> edges;
        std::vector<vec2> runs;  // from and to this height
    } cases[] = {
        {"in any order", {right(0, 0.5f), right(0, 1), right(0, 0)}, {{0, 1.5f}}},
        {"with a small gap", {right(0, 0), right(0, 0.5999f)}, {{0, 1.0999f}}},
        {"with a gap", {right(0, 0), right(0, 0.61f)}, {{0, 0.5f}, {0.61f, 1.11f}}},
        {"a little aside", {left(0, 0), left(0.17f, 0.5f)}, {{0, 1}}},
        {"aside", {left(0, 0), left(0.18f, 0.5f)}, {{0, 0.5f}, {0.5f, 1}}},
        {"looking the other way", {right(0, 0), left(0, 0.5f)}, {{0, 0.5f}, {0.5f, 1}}},
    };
    for (const auto& [name, edges, runs] : cases) {
        SCOPED_TRACE(name);
        const std::vector<EdgeRun> found = BuildVerticalEdgeRuns(edges, Density);
        ASSERT_EQ(found.size(), runs.size());
        for (size_t i = 0; i < runs.size(); ++i) {
            // Runs come from the bottom up and start at their lower end, also when their edges
            // point downwards.
            EXPECT_FLOAT_EQ(found[i].start.y, runs[i].x);
            EXPECT_FLOAT_EQ(found[i].end.y, runs[i].y);
        }
    }
}

TEST_F(CutoutWallMesh, DecoratorsLookAwayFromTheWall) {
    auto& wall = AddWall(R"("width": 3, "height": 3, "smoothEdges": false)");
    // Puts each holder and its decorators into one line of text, with the side they look to and
    // their place cut to four characters.
    const auto describe = [&] {
        std::string all;
        for (const auto& holder : wall.GetObject().GetChildren()) {
            all += holder->GetName() + ":";
            for (const auto& decorator : holder->GetChildren()) {
                const Transform& place = decorator->GetTransform();
                const vec3 position = place.GetLocalPosition(), forward = place.GetForward();
                EXPECT_NEAR(std::abs(forward.x), 1, 1e-4f);
                all += " " + decorator->GetName() + (forward.x > 0 ? " right of " : " left of ") +
                       std::to_string(position.x).substr(0, 4) + " at " + std::to_string(position.y).substr(0, 4);
            }
        }
        return all;
    };
    // The ends are 3 m high and take two decorators each, in the middle of each half: at 0.75 and
    // 2.25. They look outwards, so the one at -1.5 looks left.
    EXPECT_EQ(describe(),
              "_EdgeDecoratorsHolder: EdgeDecor_1_1_0 left of -1.5 at 0.75 EdgeDecor_1_1_1 left of -1.5 at 2.25"
              " EdgeDecor_1_2_0 right of 1.50 at 0.75 EdgeDecor_1_2_1 right of 1.50 at 2.25");
    wall.AddCutoutLocal({0, 1.5f}, 0.1f);
    Cut(wall, {});
    // Generating twice in a row must neither lose the hole nor pile up holders. The frame after it
    // gives the former ones time to go.
    wall.GenerateWall();
    wall.GenerateWall();
    application.Frame();
    EXPECT_EQ(wall.GetObject().GetChildren().size(), 1u) << "the former ones are gone";
    // The hole is 1 m high, so each of its sides gets one decorator at mid-height, looking into
    // the hole. Those of the outer ends come before them in the text.
    EXPECT_THAT(describe(),
                testing::EndsWith("EdgeDecor_1_3_0 right of -0.5 at 1.50 EdgeDecor_1_4_0 left of 0.50 at 1.50"));
}

}  // namespace
}  // namespace game

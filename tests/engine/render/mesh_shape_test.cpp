/*
 * Builds shapes, single and in copies, and checks the facing, size and colours of the resulting
 * meshes. The list of shapes feeds two parameterised tests, so a new entry there is covered by
 * both. The tests after them deal with rocks, repeated meshes and the joining of mesh data.
 */
#include "engine/render/mesh_shape.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

const MeshShape shapes[] = {
    {.kind = "box", .size = {2, 1, 0.5f}},
    {.kind = "box", .size = {2, 1, 0.5f}, .round = 0.1f},
    {.kind = "box", .size = {1, 2, 1}, .top = {0.5f, 0}, .lean = {0.2f, 0}},
    {.kind = "sphere", .size = {1, 2, 3}},
    {.kind = "capsule", .size = {0.5f, 2, 0.5f}},
    {.kind = "cylinder", .size = {1, 2, 1}},
    {.kind = "cylinder", .size = {1, 2, 1}, .top = {0, 0}},
    {.kind = "plane", .size = {4, 0, 2}, .detail = 3},
    {.kind = "ramp", .size = {1, 1, 2}},
    {.kind = "box", .size = {1, 1, 1}, .position = {0, 3, 0}, .rotation = {30, 40, 50}},
    {.kind = "cylinder", .size = {1, 2, 1}, .detail = 8, .top = {0, 0}, .faceted = true},
};

class EveryShape : public testing::TestWithParam<MeshShape> {};
INSTANTIATE_TEST_SUITE_P(MeshShape, EveryShape, testing::ValuesIn(shapes),
                         [](const auto& info) { return info.param.kind + std::to_string(info.index); });

TEST_P(EveryShape, TurnsItsFrontOutwards) {
    const MeshData mesh = GetParam().Build();
    const auto& triangles = mesh.submeshes[0];
    ASSERT_GE(triangles.size(), 6u);
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const vec3 &a = mesh.positions[triangles[i]], &b = mesh.positions[triangles[i + 1]],
                   &c = mesh.positions[triangles[i + 2]];
        // Corners run so that this cross product points out of the shape; each corner's normal
        // must lie on the same side.
        const vec3 front = glm::cross(b - a, c - a);
        if (glm::length(front) < 1e-5f) continue;  // the point of a cone
        for (int corner = 0; corner < 3; ++corner)
            EXPECT_GT(glm::dot(glm::normalize(front), mesh.normals[triangles[i + corner]]), 0) << "triangle " << i / 3;
    }
}

TEST_P(EveryShape, HasItsSize) {
    // Turning or leaning changes the bounds, so they no longer equal size and those shapes pass
    // unmeasured.
    if (GetParam().rotation != vec3(0) || GetParam().lean != vec2(0)) return;
    const Mesh mesh(GetParam().Build());
    EXPECT_LT(glm::distance(mesh.GetBounds().Size(), GetParam().size), 0.01f);
}

TEST(MeshShape, TurnsTheFacesOfARockOutwardsAndCapsTheUpperOnes) {
    const MeshData rock = MeshShape{.kind = "rock", .color = Color::Black, .cap = {1, 1, 1, 0.5f}}.Build();
    ASSERT_EQ(rock.submeshes[0].size(), 32u * 3);
    for (size_t i = 0; i < rock.positions.size(); ++i) {
        // The rock lies around the origin, so a position is also a direction outwards.
        EXPECT_GT(glm::dot(rock.positions[i], rock.normals[i]), 0);
        if (rock.normals[i].y > 0.5f) EXPECT_EQ(rock.colors[i], ColorBytes(Color::White));
        if (rock.normals[i].y < 0.4f) EXPECT_EQ(rock.colors[i], ColorBytes(Color::Black));
    }
}

TEST(MeshShape, PlacesCopiesOfAnotherMeshInRowsRingsAndPatches) {
    Mesh cube(MeshShape{}.Build());
    const auto sizeOf = [](const MeshShape& shape) { return Mesh(shape.Build()).GetBounds().Size(); };
    // Three copies, each 1 wide and 4 apart: 2 * 4 + 1 = 9.
    const MeshShape row{.mesh = &cube, .size = {1, 2, 1}, .times = 3, .every = {4, 0, 0}};
    EXPECT_LT(glm::distance(sizeOf(row), vec3(9, 2, 1)), 0.01f);
    // Four quarter turns about z put the copies' centres 3 from the origin on each side: 2 * 3 + 1
    // = 7.
    const MeshShape ring{.mesh = &cube, .position = {0, 3, 0}, .times = 4, .turn = {0, 0, 90}};
    EXPECT_LT(glm::distance(sizeOf(ring), vec3(7, 7, 1)), 0.01f);

    const MeshShape patch{.mesh = &cube, .times = 50, .scatter = {20, 0, 0}};
    EXPECT_NEAR(sizeOf(patch).x, 20, 2);
    // Scattering must repeat exactly, or the same shape would differ from one build to the next.
    EXPECT_EQ(patch.Build().positions, patch.Build().positions);
}

TEST(MeshData, AppendsPiecesMirroredAndWithOtherLists) {
    MeshData piece = MeshShape{.size = {1, 1, 1}}.Build(), bare;
    bare.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    bare.submeshes = {{0, 1, 2}};
    MeshData mesh;
    mesh.Append(piece, mat4(1));
    mesh.Append(bare, mat4(1), 1);
    // bare brings no colours, so Append has to fill them in, or the list would no longer match the
    // vertices.
    EXPECT_EQ(mesh.colors.size(), mesh.positions.size());
    // Indices shift by the vertices already there: bare's first index 0 becomes the piece's vertex
    // count.
    EXPECT_EQ(mesh.submeshes[1][0], piece.positions.size());

    // Mirroring x moves the third corner to (-1, 0, 0), which alone would turn the normal from (0,
    // 0, -1) to (0, 0, 1). Append must reverse the order of the corners to keep it.
    mat4 mirror(1);
    mirror[0][0] = -1;
    MeshData mirrored;
    mirrored.Append(bare, mirror);
    mirrored.RecalculateNormals();
    EXPECT_EQ(mirrored.normals[0], vec3(0, 0, -1));  // still towards the viewer
}

}  // namespace
}  // namespace engine

/*
 * Builds a skin around a rod of two shapes, one per bone, and checks that it is closed, faces
 * outwards and is tied to the right bones. In the model the upper shape runs from y 1 to 0.5 and
 * the lower one from 0.5 to 0. A vertex's height therefore tells which bone should hold it.
 */
#include "engine/render/soft_mesh.h"

#include <gtest/gtest.h>

#include <map>

namespace engine {
namespace {

// The lower one lies on its side: its y is the model's x.
const RestingBone bones[] = {{"Upper", -1, mat4({1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 1, 0, 1})},
                             {"Lower", 0, mat4({0, 1, 0, 0}, {-1, 0, 0, 0}, {0, 0, 1, 0}, {0, 0.5f, 0, 1})}};
const SoftShape upper{.bone = "Upper", .reach = {0, -0.5f, 0}, .radius = 0.1f};
const SoftShape lower{.bone = "Lower", .reach = {-0.5f, 0, 0}, .radius = 0.1f};

TEST(SoftShape, BecomesAClosedSkinThatFacesOutwards) {
    const SoftLayer layer{
        .step = 0.03f, .shapes = {upper, lower, {.bone = "Lower", .at = {0, -0.1f, 0}, .radius = 0.05f, .cuts = true}}};
    const MeshData mesh = BuildSoftMesh({&layer, 1}, bones);
    ASSERT_GT(mesh.positions.size(), 100u);

    std::map<std::pair<uint32_t, uint32_t>, int> edges;
    const auto& triangles = mesh.submeshes[0];
    size_t turnedAway = 0;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        const vec3 front = glm::cross(mesh.positions[b] - mesh.positions[a], mesh.positions[c] - mesh.positions[a]);
        turnedAway += glm::dot(front, mesh.normals[a] + mesh.normals[b] + mesh.normals[c]) < 0;
        for (const auto& [from, to] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) {
            // In a closed skin the neighbour runs along a shared edge the other way, so both
            // entries cancel to 0; a hole leaves 1 or -1.
            ++edges[{from, to}];
            --edges[{to, from}];
        }
    }
    // The list counts corners, three per triangle, so this allows fewer than 1 triangle in 100.
    EXPECT_LT(turnedAway, triangles.size() / 300);  // slivers in the seam of a cut
    for (const auto& [edge, balance] : edges) EXPECT_EQ(balance, 0);
}

TEST(SoftShape, FollowsTheBonesThatAreNear) {
    const SoftLayer layer{.step = 0.03f, .shapes = {upper, lower}};
    const MeshData mesh = BuildSoftMesh({&layer, 1}, bones);
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        const auto& [bone, weight] = mesh.weights[i];
        EXPECT_EQ(weight.x + weight.y + weight.z + weight.w, 255);
        // Far from the joint at 0.5 one bone holds nearly all of the 255; between 0.2 and 0.8 the
        // shares are left open.
        if (mesh.positions[i].y > 0.8f) EXPECT_TRUE(bone.x == 0 && weight.x > 250);
        if (mesh.positions[i].y < 0.2f) EXPECT_TRUE(bone.x == 1 && weight.x > 250);
    }
}

}  // namespace
}  // namespace engine

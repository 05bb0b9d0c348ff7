/*
 * Reads a land of three overlapping areas from JSON and checks it against heights worked out by
 * hand. Areas apply in their listed order, each to the height left by those before it. The mesh
 * must agree with GetHeight at each vertex.
 */
#include "engine/render/land_mesh.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/serializer.h"

namespace engine {
namespace {

struct LandMeshTest : testing::Test {
    void Read(const std::string& members) {
        ReadJson(R"({ "from": [-60, -60], "to": [60, 60], "step": 2, )" + members + "}", land);
    }
    Application application{{}};
    LandMesh land;
};

TEST_F(LandMeshTest, LaysAreasOverEachOther) {
    Read(R"("areas": [ { "size": [900, 900], "soft": 0, "raise": 5, "color": [0, 1, 0, 1] },
                       { "at": [20, 0], "size": [40, 40], "soft": 0.5, "level": 1, "color": [1, 0, 0, 1] },
                       { "at": [20, 0], "size": [10, 10], "soft": 0, "raise": 2 } ])");
    EXPECT_EQ(land.GetHeight({-30, 0}), 5);
    EXPECT_EQ(land.GetHeight({27, 0}), 1);
    EXPECT_EQ(land.GetHeight({20, 3}), 3);
    // The area reaches 20 from its middle and fades over the outer half: 15 is halfway from 10 to
    // 20, so the height is halfway between 1 and 5.
    EXPECT_FLOAT_EQ(land.GetHeight({35, 0}), 3);  // half way down

    const MeshData& mesh = land.GetData();
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        EXPECT_GT(mesh.normals[i].y, 0);
        const vec3& place = mesh.positions[i];
        EXPECT_EQ(place.y, land.GetHeight({place.x, place.z}));
        if (place.x < -5) EXPECT_EQ(mesh.colors[i], ColorBytes(0, 255, 0));
    }
}

}  // namespace
}  // namespace engine

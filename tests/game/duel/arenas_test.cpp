#include <gtest/gtest.h>

#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/content/template.h"
#include "engine/render/land_mesh.h"
#include "engine/render/renderer.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using Arenas = GameTest;

// Shots and the scope pass between these heights, in metres.
constexpr float Grass = 0.7f, Crowns = 7;

// Names a point of the mesh that lies between the fighters, if it has one.
std::string FindObstacle(const MeshData& mesh, const mat4& toWorld) {
    for (const vec3& local : mesh.positions) {
        const vec3 point = toWorld * vec4(local, 1);
        if (std::abs(point.x) < 11 && point.z > 0 && point.z < 200 && point.y > Grass && point.y < Crowns)
            return Format("{0} {1} {2}", point.x, point.y, point.z);
    }
    return "";
}

// Fighters stand on level ground and see each other from wherever they are.
TEST_F(Arenas, LeaveTheRangeFree) {
    int count = 0;
    for (Template* asset : Content::LoadAll<Template>("arenas")) {
        const SceneObject* land = asset->GetRoot().Find("Land");
        if (!land) continue;  // a part of an arena
        SCOPED_TRACE(asset->GetPath());
        ++count;
        const auto* ground = Cast<LandMesh>(land->GetComponent<MeshRenderer>()->GetMesh());
        for (float x = -11; x <= 11; ++x)
            for (const float z : {0, 2, 5, 195, 198, 200}) EXPECT_NEAR(ground->GetHeight({x, z}), 0, 0.02f);

        for (MeshRenderer* renderer : asset->GetRoot().GetComponentsInChildren<MeshRenderer>(Inactive::Include))
            EXPECT_EQ(FindObstacle(renderer->GetMesh()->GetData(), renderer->GetTransform().GetMatrix()), "")
                << renderer->GetObject().GetName();
    }
    EXPECT_GE(count, 6);
}

}  // namespace
}  // namespace game

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/content/template.h"
#include "engine/render/land_mesh.h"
#include "engine/render/renderer.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

using Arenas = GameTest;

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

        int inTheWay = 0;
        for (MeshRenderer* renderer : asset->GetRoot().GetComponentsInChildren<MeshRenderer>(Inactive::Include))
            for (const vec3& local : renderer->GetMesh()->GetData().positions) {
                const vec3 point = renderer->GetTransform().ToWorld(local);
                inTheWay += std::abs(point.x) < 11 && point.z > 0 && point.z < 200 && point.y > 0.7f;  // not grass
            }
        EXPECT_EQ(inTheWay, 0);
    }
    EXPECT_GE(count, 3);
}

}  // namespace
}  // namespace game

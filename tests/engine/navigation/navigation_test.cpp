/*
 * Builds a small level of boxes, has a navigation mesh made from it, and checks paths, nearest
 * places and agents that walk on it. The mesh answers direct questions through CalculatePath and
 * SamplePosition; agents use it as application frames pass, or at once through Move and Warp. The
 * fixture sets up the application first, then the level with its mesh, and switches the level on
 * last.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// A floor of 20 by 20 metres has a house in its middle, and an island lies to its right.
struct NavigationTest : testing::Test {
    NavigationTest() {
        // The level stays off until the three boxes are there, so that whatever starts with it
        // finds the whole level.
        level.SetActive(false);
        level.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {20, 1, 20});
        // Its walls stand at x = -4 and 4 and at z = -2 and 2. The floor's top is at y = 0 and its
        // edge at x = 10; the island begins at x = 13, which leaves a gap of 3 metres.
        level.AddComponent<BoxCollider>().SetBox({0, 1.5f, 0}, {8, 3, 4});
        level.AddComponent<BoxCollider>().SetBox({16, -0.5f, 0}, {6, 1, 6});
        level.SetActive(true);
    }
    static NavMeshAgent& AddAgent(const vec3& position) {
        SceneObject& object = SceneObject::Create("Agent");
        object.GetTransform().SetPosition(position);
        return object.AddComponent<NavMeshAgent>();
    }
    static float Distance(const NavMeshAgent& agent, const vec3& point) {
        return glm::distance(agent.GetTransform().GetPosition(), point);
    }
    void Pass(int frames) {
        while (frames-- > 0) application.Frame();
    }

    Application application{{}};
    SceneObject& level = SceneObject::Create("Level");
    // The comma switches the level off before the mesh is added. Members are set up in the order
    // of their declaration, so application and level must stay above this one.
    NavMesh& mesh = (level.SetActive(false), level.AddComponent<NavMesh>());
};

TEST_F(NavigationTest, PathsLeadAroundObstaclesAndSayWhenTheyFallShort) {
    const NavPath around = mesh.CalculatePath({1, 0, -6}, {1, 0, 6});
    EXPECT_TRUE(around.isComplete);
    ASSERT_GE(around.corners.size(), 4u);
    // The start at x = 1 makes the right side the shorter way. The corner lies at the wall's 4
    // metres plus about 0.4 of clearance.
    EXPECT_NEAR(around.corners[1].x, 4.4f, 0.35f);
    EXPECT_NEAR(around.corners[1].y, 0, 0.05f);

    const NavPath toIsland = mesh.CalculatePath({6, 0, 0}, {16, 0, 0});
    EXPECT_FALSE(toIsland.isComplete);
    EXPECT_LT(toIsland.corners.back().x, 10);
    // A goal that is merely cut off yields a path to the edge of the floor, but one with no ground
    // near it yields no corners at all.
    EXPECT_TRUE(mesh.CalculatePath({6, 0, 0}, {50, 0, 0}).corners.empty());
}

TEST_F(NavigationTest, TheGroundInsideABoxIsNoPlaceToStand) {
    EXPECT_FALSE(mesh.SamplePosition({0, 0, 0.5f}, 1.5f));
    // Free ground begins near z = 2.4, about 1.9 from the point asked for: out of reach with 1.5,
    // within reach with 2.8.
    EXPECT_NEAR(mesh.SamplePosition({0, 0, 0.5f}, 2.8f).value().z, 2.4f, 0.35f);
}

TEST_F(NavigationTest, AnAgentFollowsAMovingDestinationAroundTheHouseAndStopsThere) {
    NavMeshAgent& agent = AddAgent({1, 0, -6});
    vec3 destination(3, 0, 6);
    for (int frame = 0; frame < 600; ++frame) {
        // The goal slides 200 times by 0.02, from x = 3 to x = -1, and each call has to find a
        // path while the agent is under way.
        if (frame < 200) ASSERT_TRUE(agent.SetDestination(destination += vec3(-0.02f, 0, 0)));
        application.Frame();
        const vec3 position = agent.GetTransform().GetPosition();
        ASSERT_FALSE(std::abs(position.x) < 4 && std::abs(position.z) < 2);
        ASSERT_LE(glm::length(agent.GetVelocity()), agent.speed + 0.01f);
    }
    EXPECT_LT(Distance(agent, destination), 0.06f);
    EXPECT_FALSE(agent.HasPath());
    EXPECT_EQ(agent.GetVelocity(), vec3(0));
}

TEST_F(NavigationTest, AgentsSlideAlongWallsAndPushEachOtherApart) {
    NavMeshAgent &first = AddAgent({0, 0, -4}), &second = AddAgent({7, 0, 7}), &third = AddAgent({7, 0, 7});
    for (int step = 0; step < 30; ++step) first.Move({0.05f, 0, 0.1f});
    // Without the house, 30 steps would lead to (1.5, 0, -1). The wall takes the movement in z
    // near -2.5, but the 1.5 along it must remain.
    EXPECT_LT(Distance(first, {1.5f, 0, -2.5f}), 0.35f);
    Pass(60);
    // Both were put on the very same spot, so there is no direction between them to push along,
    // and still they have to part.
    EXPECT_GT(Distance(second, third.GetTransform().GetPosition()), 0.75f);
}

TEST_F(NavigationTest, AnAgentWithoutGroundStandsStillUntilItHasSome) {
    NavMeshAgent& agent = AddAgent({50, 0, 0});
    EXPECT_FALSE(agent.SetDestination({6, 0, 0}));
    agent.Move(WorldRight);
    EXPECT_EQ(Distance(agent, {50, 0, 0}), 0);

    agent.Warp({-6, 0, 0});
    EXPECT_TRUE(agent.SetDestination({6, 0, 0}));
    Pass(10);
    // The mesh goes while the agent is walking on it, so the agent must notice this by itself and
    // give up its path. The fixture's level and mesh must not be used after this line.
    level.DestroyNow();
    Pass(10);
    EXPECT_FALSE(agent.IsOnNavMesh());
    EXPECT_FALSE(agent.HasPath());
}

}  // namespace
}  // namespace engine

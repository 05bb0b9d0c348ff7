// The authored fighter: what he does, where he is hit, how he falls.
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/animation/figure_animation.h"
#include "engine/animation/ragdoll.h"
#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

struct Fighter : testing::Test {
    SceneObject& Make() { return SceneObject::Instantiate(Content::Load<SceneObject>("figures/physical")); }
    void Run(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.02) application.Frame(0.02);
    }

    Application application{{.data = {}, .content = "content"}};
};

TEST_F(Fighter, MovesWithoutLeapsAndStaysOnTheGround) {
    const PerBone<vec3> joints = GetFigureJoints(Content::Load<SceneObject>("figures/skeleton"));
    for (const FigureAnimation* move : Content::LoadAll<FigureAnimation>("figures/moves")) {
        PerBone<mat4> before;
        const float step = 1 / 60.f, end = std::min(move->length, 4.f);
        // One that goes round ends where it begins.
        for (float time = 0; time < end + step; time += step) {
            std::vector<vec4> values(move->GetTargets().size());
            move->Sample(move->GetPlace(time), AnimatorParameters(), values);
            FigurePose pose{vec3(values[0]), {}};
            for (int i = 0; i < FigureBones; ++i)
                pose.rotations[i] = quat(values[i + 1].w, values[i + 1].x, values[i + 1].y, values[i + 1].z);
            const PerBone<mat4> places = PlaceBones(joints, pose);
            for (int i = 0; i < FigureBones; ++i) {
                const std::string where =
                    move->GetPath() + " " + std::string(GetName(FigureBone(i))) + " at " + std::to_string(time);
                EXPECT_GT(places[i][3].y, 0.03f) << where;
                if (time > 0) EXPECT_LT(glm::distance(places[i][3], before[i][3]), 0.2f) << where;
            }
            before = places;
        }
    }
}

TEST_F(Fighter, IsHitWhereHeIs) {
    SceneObject& fighter = Make();
    Animator& animator = *fighter.GetComponent<Animator>();
    const auto shoot = [&](float x, float y) -> std::string {
        const auto hit = PhysicsWorld::Current().RayCast({vec3(x, y, 50), -WorldForward}, 100, LayerBit(7));
        return hit ? hit->object->GetName() : "";
    };
    Run(0.1);
    EXPECT_EQ(shoot(0, 1.6f), "Head");
    EXPECT_EQ(shoot(0, 1.3f), "Chest");
    EXPECT_EQ(shoot(0.12f, 0.3f), "RightLowerLeg");
    animator.SetFloat("Crouch", 1);
    Run(0.1);
    EXPECT_EQ(shoot(0, 1.6f), "");
    EXPECT_EQ(shoot(0, 1), "Head");
    int boxes = 0;
    for (const BoxCollider* box : fighter.GetComponentsInChildren<BoxCollider>()) boxes += box->IsGhost();
    EXPECT_EQ(boxes, 16);
}

TEST_F(Fighter, FallsAndLiesStill) {
    SceneObject::Create("Ground").AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {40, 1, 40});
    for (int seed = 0; seed < 24; ++seed) {
        SCOPED_TRACE(seed);
        RandomStream random(seed);
        SceneObject& fighter = Make();
        Animator& animator = *fighter.GetComponent<Animator>();
        for (const char* parameter : {"Crouch", "Aim", "Speed"}) animator.SetFloat(parameter, random.Value());
        Run(0.5 + random.Value());
        const vec3 head = fighter.FindBelow("Head")->GetTransform().GetPosition();

        Ragdoll& ragdoll = *fighter.GetComponent<Ragdoll>();
        ragdoll.Fall(random.InsideUnitSphere() * 2.f);
        ragdoll.Push(vec3(random.Range(-30.f, 30.f), 40, random.Range(50.f, 250.f)),
                     head - vec3(0, random.Range(0.f, 1.2f), 0));
        double seconds = 0;
        for (; seconds < 8 && !ragdoll.IsAtRest(); seconds += 0.1) {
            Run(0.1);
            for (const Rigidbody* body : fighter.GetComponentsInChildren<Rigidbody>()) {
                EXPECT_LT(glm::length(body->GetVelocity()), 25) << body->GetObject().GetName();
                EXPECT_GT(body->GetCenterOfMass().y, -0.15f) << body->GetObject().GetName();
            }
        }
        EXPECT_LT(seconds, 7);
        EXPECT_LT(fighter.FindBelow("Head")->GetTransform().GetPosition().y, 0.8f);

        ragdoll.StandUp();
        Run(0.1);
        EXPECT_LT(glm::distance(fighter.FindBelow("Head")->GetTransform().GetPosition(), head), 0.4f);
        fighter.DestroyNow();
    }
}

}  // namespace
}  // namespace engine

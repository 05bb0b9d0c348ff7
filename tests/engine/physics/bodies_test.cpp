/*
 * Drives the physics world directly in steps of 0.02 seconds and checks falling, kinematic bodies,
 * impulses, contacts, joints and repeatability. Tests build scene objects with colliders and
 * bodies, change them through their transforms or body calls, and then step; results are read from
 * transforms, velocities, ray casts and a component that writes down the contacts it hears.
 * Expected numbers are mostly worked out by hand from the sizes and forces given.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"

namespace game {

using namespace engine;

// Writes each contact as a verb and the other object's name, so that tests can compare whole lists
// of texts and with them the order of events.
class ContactRecorder : public Component {
    REFLECTED(ContactRecorder, Component)
public:
    std::vector<std::string> heard;
    std::function<void(Collider&)> onEnter;

protected:
    void OnTriggerEnter(Collider& other) override {
        heard.push_back("enter " + other.GetObject().GetName());
        // Comes after the entry is written, so the callback finds its own contact counted in
        // heard. It may also destroy this component, so nothing of the component may be used after
        // the call.
        if (onEnter) onEnter(other);
    }
    void OnTriggerExit(Collider& other) override { heard.push_back("exit " + other.GetObject().GetName()); }
    void OnCollisionEnter(const Collision& collision) override {
        // The normal points from the other collider towards this one. A y above 0.9 is less than
        // about 26 degrees off straight up, which means the other lies underneath.
        heard.push_back("hit " + collision.other.GetObject().GetName() + (collision.normal.y > 0.9f ? " below" : ""));
    }
};
REGISTER(ContactRecorder)

class BodiesTest : public testing::Test {
protected:
    using Heard = std::vector<std::string>;

    // The position is in the world even when there is a parent, and the box is centred on its
    // object.
    BoxCollider& AddBox(const char* name, const vec3& position, const vec3& size, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(name, parent);
        object.GetTransform().SetPosition(position);
        auto& box = object.AddComponent<BoxCollider>();
        box.SetBox(vec3(0), size);
        return box;
    }
    Rigidbody& AddBody(const char* name, const vec3& position, const vec3& size, SceneObject* parent = nullptr) {
        return AddBox(name, position, size, parent).GetObject().AddComponent<Rigidbody>();
    }
    void Run(float seconds) {
        // Rounded, because the quotient of two floats may fall just short of a whole number of
        // steps.
        for (int i = 0; i < std::lround(seconds / 0.02f); ++i) world.Step(0.02f);
    }

    Application application{{}};
    PhysicsWorld& world = PhysicsWorld::Current();
};

TEST_F(BodiesTest, FallsOntoWhateverIsBelow) {
    AddBox("Floor", {0, -0.5f, 0}, {20, 1, 20});
    MeshData hill;  // a slope that rises to 1 at x = 5
    hill.positions = {{-5, 0, 95}, {-5, 0, 105}, {5, 1, 105}, {5, 1, 95}};
    hill.submeshes = {{0, 1, 2, 0, 2, 3}};
    // The collider gets a plain pointer, so this local keeps the mesh alive for the length of the
    // test.
    const auto mesh = Make<Mesh>(std::move(hill));
    SceneObject::Create("Hill").AddComponent<MeshCollider>().SetMesh(mesh.get());

    Rigidbody& box = AddBody("Box", {0, 3, 0}, vec3(1));
    Rigidbody& onHill = AddBody("OnHill", {0, 3, 100}, vec3(1));
    Run(0.2f);
    // Free fall for 0.2 seconds: half of 9.81 * 0.04 is about 0.2, so the box should be near 2.8.
    EXPECT_NEAR(box.GetTransform().GetPosition().y, 3 - 0.5f * 9.81f * 0.04f, 0.03f);
    EXPECT_NEAR(box.GetVelocity().y, -9.81f * 0.2f, 0.05f);
    Run(5);
    EXPECT_NEAR(box.GetTransform().GetPosition().y, 0.5f, 0.02f);
    EXPECT_TRUE(box.IsAsleep());
    // At x = 0 the slope is 0.5 high, and a box resting there has its centre above that. One that
    // fell through would be far below 0 by now.
    EXPECT_GT(onHill.GetTransform().GetPosition().y, 0.5f);
    // Queries meet it where it lies now.
    EXPECT_NEAR(world.RayCast({{0, 9, 0}, {0, -1, 0}})->distance, 8, 0.02f);

    // What holds it up goes away.
    world.RayCast({{0, 0.2f, 5}, {0, -1, 0}})->collider->SetEnabled(false);
    // The box was asleep, and taking its floor away has to wake it. In one second it falls almost
    // 5 metres, well past -1.
    Run(1);
    EXPECT_LT(box.GetTransform().GetPosition().y, -1);
}

TEST_F(BodiesTest, AKinematicBodyGoesWhereItIsPutUntilItIsReleased) {
    Rigidbody& barrel = AddBody("Barrel", {0, 5, 0}, vec3(1));
    barrel.SetKinematic(true);
    // A kinematic body takes no impulse, neither now nor saved up for its release; it stays at
    // exactly 5.
    barrel.AddImpulse({0, 100, 0});
    Run(1);
    EXPECT_EQ(barrel.GetTransform().GetPosition(), vec3(0, 5, 0));
    barrel.GetTransform().SetPosition({9, 5, 0});
    Run(0.1f);
    EXPECT_EQ(barrel.GetTransform().GetPosition(), vec3(9, 5, 0));

    // Moved, released and pushed in one call: it leaves from its new place.
    barrel.GetTransform().SetPosition({0, 20, 0});
    // No step lies between the move and the release, so the body must take over its transform
    // here. Otherwise the push would start from the old place at x = 9.
    barrel.SetKinematic(false);
    barrel.AddImpulseAt({3, 0, 0}, barrel.GetCenterOfMass());
    // An impulse of 3 gives a speed of 3, so the body has a mass of 1. In half a second that makes
    // 1.5 to the side and a fall of about 1.2 from 20.
    EXPECT_NEAR(barrel.GetVelocity().x, 3, 1e-4);
    Run(0.5f);
    EXPECT_NEAR(barrel.GetTransform().GetPosition().x, 1.5f, 0.01f);
    EXPECT_LT(barrel.GetTransform().GetPosition().y, 19);
    barrel.SetKinematic(true);
    EXPECT_EQ(barrel.GetVelocity(), vec3(0));
}

TEST_F(BodiesTest, ImpulsesBesideTheCentreOfMassTurnIt) {
    // A body of two parts: a big one and a small one beside it.
    Rigidbody& body = AddBody("Body", {0, 0, 0}, vec3(2));
    // Being below the body's object makes this box part of the body. The volumes are 8 at x = 0
    // and 4 at x = 3, so the centre of mass is at 4 * 3 / 12 = 1.
    AddBox("Part", {3, 0, 0}, {1, 2, 2}, &body.GetObject());
    const vec3 center = body.GetCenterOfMass();
    EXPECT_NEAR(center.x, 1, 0.01f);
    EXPECT_NEAR(center.y, 0, 1e-4);

    // The arm (1, 0, 0) crossed with the push (0, 0, 1) gives (0, -1, 0): a turn about the up axis
    // alone, which takes forward towards negative x.
    body.AddImpulseAt({0, 0, 1}, center + vec3(1, 0, 0));  // forward on the right: turns left
    EXPECT_LT(body.GetAngularVelocity().y, -1);
    EXPECT_NEAR(body.GetAngularVelocity().x, 0, 1e-3);
    Run(0.1f);
    EXPECT_LT(body.GetTransform().GetForward().x, 0);
    // The left turn is stopped first, so what follows comes from the torque alone. It has to undo
    // the small angle already turned before forward points right.
    body.SetAngularVelocity(vec3(0));
    body.AddTorqueImpulse({0, 5, 0});
    Run(0.4f);
    EXPECT_GT(body.GetTransform().GetForward().x, 0) << "about the up axis it turns right";
}

TEST_F(BodiesTest, TriggersTellWhoComesAndGoes) {
    BoxCollider& area = AddBox("Area", {0, 0, 0}, vec3(2));
    area.SetTrigger(true);
    auto& atArea = area.GetObject().AddComponent<ContactRecorder>();
    BoxCollider& visitor = AddBox("Visitor", {5, 0, 0}, vec3(1));
    auto& atVisitor = visitor.GetObject().AddComponent<ContactRecorder>();

    // The steps build on each other, and neither object has a body. The area reaches from -1 to 1
    // and the visitor 0.5 to each side: at x = 1 they overlap, at 1.6 the visitor begins at 1.1
    // and is out, and with the area doubled to 2 it is in again. Destroying the visitor sends no
    // exit.
    const struct {
        const char* what;
        std::function<void()> change;
        Heard heard;
    } steps[] = {
        {"apart", [] {}, {}},
        {"moved in by its transform", [&] { visitor.GetTransform().SetPosition({1, 0, 0}); }, {"enter Visitor"}},
        {"stays", [] {}, {}},
        {"moves inside", [&] { visitor.GetTransform().SetPosition({0.5f, 0, 0}); }, {}},
        {"near a corner", [&] { visitor.GetTransform().SetPosition({1.6f, 0, 0}); }, {"exit Visitor"}},
        {"the area grows", [&] { area.GetTransform().SetLocalScale(vec3(2)); }, {"enter Visitor"}},
        {"the area goes", [&] { area.GetTransform().SetPosition({0, 9, 0}); }, {"exit Visitor"}},
        {"and comes", [&] { area.GetTransform().SetPosition({0, 0, 0}); }, {"enter Visitor"}},
        {"switched off", [&] { visitor.SetEnabled(false); }, {"exit Visitor"}},
        {"switched on", [&] { visitor.SetEnabled(true); }, {"enter Visitor"}},
        {"gone for good", [&] { visitor.GetObject().DestroyNow(); }, {}},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.what);
        step.change();
        world.Step(0.02f);
        // The exchange empties the list as it reads it, so each step is compared with its own
        // events only.
        EXPECT_EQ(std::exchange(atArea.heard, {}), step.heard);
        Heard other;
        // Both sides hear the same verbs, each with the other's name: "enter Visitor" at the area
        // is "enter Area" at the visitor.
        for (const std::string& text : step.heard) other.push_back(text.substr(0, text.find(' ')) + " Area");
        if (visitor.GetObject().IsActive()) EXPECT_EQ(std::exchange(atVisitor.heard, {}), other);
    }
}

TEST_F(BodiesTest, GhostsAreMetByRaysAndTriggersOnly) {
    BoxCollider& ghost = AddBox("Ghost", {0, 2, 0}, vec3(1));
    ghost.SetGhost(true);
    // The area covers x from 0 to 1 and overlaps the ghost, but not the stone, which falls between
    // -0.4 and -0.2. So the ghost is the one thing it may hear of.
    BoxCollider& area = AddBox("Area", {0.5f, 2, 0}, vec3(1));
    area.SetTrigger(true);
    auto& recorder = area.GetObject().AddComponent<ContactRecorder>();
    Rigidbody& stone = AddBody("Stone", {-0.3f, 4, 0}, vec3(0.2f));
    EXPECT_EQ(world.RayCast({{-9, 2, 0}, WorldRight})->collider, &ghost);
    Run(1);
    // A solid box would have stopped the stone at 2.6. Falling freely for a second from 4 brings
    // it below 0.
    EXPECT_LT(stone.GetTransform().GetPosition().y, 0);
    EXPECT_EQ(recorder.heard, Heard{"enter Ghost"});
}

TEST_F(BodiesTest, TheBodyHearsForItsColliders) {
    Rigidbody& unit = AddBody("Unit", {0, 5, 0}, vec3(1));
    auto& recorder = unit.GetObject().AddComponent<ContactRecorder>();
    AddBox("Hand", {1, 5, 0}, vec3(0.5f), &unit.GetObject());
    // The reach surrounds the body's own box and overlaps the hand from the start, which would be
    // heard if a body's parts met each other.
    AddBox("Reach", {0, 5, 0}, vec3(3), &unit.GetObject()).SetTrigger(true);
    AddBox("Pickup", {0, 2, 0}, vec3(1)).SetTrigger(true);
    AddBox("Floor", {0, -0.5f, 0}, {20, 1, 20});
    Run(3);
    // Body and hand enter and leave, the reach as well; nothing is heard of the body's own parts.
    for (const char* text : {"enter Pickup", "hit Floor below"})
        EXPECT_NE(std::ranges::find(recorder.heard, text), recorder.heard.end()) << text;
    // A hit on the floor may end in " below", hence the search within the text, while pickup
    // entries end with the name.
    for (const std::string& text : recorder.heard)
        EXPECT_TRUE(text.ends_with("Pickup") || text.find(" Floor") != text.npos) << text;
}

TEST_F(BodiesTest, ListenersMayDestroyWhatTheyMeet) {
    BoxCollider& area = AddBox("Area", {0, 0, 0}, vec3(5));
    area.SetTrigger(true);
    auto& recorder = area.GetObject().AddComponent<ContactRecorder>();
    // The five stand at x from 0 to 1.2, within the area's 2.5, so they come in during the same
    // step. Being kinematic, they do not push each other apart although they overlap.
    for (int i = 0; i < 5; ++i) AddBody("Visitor", {i * 0.3f, 0, 0}, vec3(1)).SetKinematic(true);
    recorder.onEnter = [&](Collider& other) {
        other.GetObject().DestroyNow();
        // With the third visitor the area goes too, recorder included, while two more visitors are
        // still waiting to be told. The world must drop what concerns destroyed objects and carry
        // on.
        if (recorder.heard.size() == 3) area.GetObject().DestroyNow();
    };
    const Ref<Collider> alive = &area;
    world.Step(0.02f);
    EXPECT_FALSE(alive);
    Run(0.1f);
}

TEST_F(BodiesTest, JointsHoldLimbsWithinTheirLimits) {
    // A forearm that hangs from a fixed upper arm and is twisted about x by its own weight.
    for (const auto& [low, high, expected] : {std::tuple{-20.f, 60.f, 60.f}, {-30.f, 5.f, 5.f}}) {
        SceneObject& upper = SceneObject::Create("Upper");
        upper.GetTransform().SetPosition({0, 10, 0});
        auto& holder = upper.AddComponent<Rigidbody>();
        holder.SetKinematic(true);
        SceneObject& lower = SceneObject::Create("Lower", &upper);
        // Off until body and joint are complete, so that the limb does not enter the world half
        // built.
        lower.SetActive(false);
        lower.GetTransform().SetPosition({0, 10, 1});
        lower.AddComponent<BoxCollider>().SetBox(vec3(0), {0.2f, 0.2f, 1});
        auto& body = lower.AddComponent<Rigidbody>();
        // Drag takes the swing out of the arm, so that it rests against its limit within the 6
        // seconds.
        body.SetDrag(1, 1);
        // The anchor is in the lower arm's own space: from z = 1 back by 1 is the upper arm's
        // place. Its weight would pull it to hang straight down at 90 degrees, so the upper limit,
        // 60 or 5, is where it has to stop.
        lower.AddComponent<Joint>().Connect(holder, {0, 0, -1}, {.lowTwist = low, .highTwist = high});
        lower.SetActive(true);
        Run(6);
        const vec3 position = lower.GetTransform().GetPosition();
        EXPECT_NEAR(glm::distance(position, {0, 10, 0}), 1, 0.02f);
        // A pitch above 0 looks down.
        EXPECT_NEAR(AngleBetween(lower.GetTransform().GetForward(), WorldForward), expected, 3);
        // The angle above has no sign; this tells an arm that hangs down from one that points up.
        EXPECT_LT(lower.GetTransform().GetForward().y, 0);
        // The lower arm goes with its parent, so the next limits are tried without the old pair in
        // the way.
        upper.DestroyNow();
    }
}

TEST_F(BodiesTest, ARagdollFallsAndComesToRest) {
    AddBox("Floor", {0, -0.5f, 0}, {20, 1, 20});
    struct Limb {
        const char* name;
        // An index into the same table, -1 for the root. A parent must stand before its children,
        // since its body is looked up while theirs are made.
        int parent;
        vec3 position;
        float radius, height, mass;
        vec3 joint;  // in the world
    };
    const Limb limbs[] = {
        {"Hips", -1, {0, 1, 0}, 0.15f, 0.4f, 12, {}},
        {"Chest", 0, {0, 1.35f, 0}, 0.17f, 0.5f, 15, {0, 1.15f, 0}},
        {"Head", 1, {0, 1.75f, 0}, 0.12f, 0.3f, 5, {0, 1.6f, 0}},
        {"LeftArm", 1, {-0.4f, 1.5f, 0}, 0.06f, 0.35f, 3, {-0.22f, 1.5f, 0}},
        {"RightArm", 1, {0.4f, 1.5f, 0}, 0.06f, 0.35f, 3, {0.22f, 1.5f, 0}},
        {"LeftHip", 0, {-0.1f, 0.68f, 0}, 0.08f, 0.45f, 7, {-0.1f, 0.9f, 0}},
        {"RightHip", 0, {0.1f, 0.68f, 0}, 0.08f, 0.45f, 7, {0.1f, 0.9f, 0}},
        {"LeftKnee", 5, {-0.1f, 0.25f, 0}, 0.06f, 0.45f, 4, {-0.1f, 0.47f, 0}},
        {"RightKnee", 6, {0.1f, 0.25f, 0}, 0.06f, 0.45f, 4, {0.1f, 0.47f, 0}},
    };
    SceneObject& figure = SceneObject::Create("Figure");
    figure.SetActive(false);
    std::vector<Rigidbody*> bodies;
    for (const Limb& limb : limbs) {
        SceneObject& bone =
            SceneObject::Create(limb.name, limb.parent < 0 ? &figure : &bodies[limb.parent]->GetObject());
        bone.GetTransform().SetPosition(limb.position);
        // An arm's joint lies beside its centre at the same height, so its capsule lies along x;
        // the others stand upright. The comparison may be exact because both heights are written
        // as the same number.
        const bool isArm = limb.joint.y == limb.position.y;
        bone.AddComponent<CapsuleCollider>().SetCapsule(vec3(0), limb.radius, limb.height,
                                                        isArm ? CapsuleCollider::Axis::X : CapsuleCollider::Axis::Y);
        bodies.push_back(&bone.AddComponent<Rigidbody>());
        bodies.back()->SetMass(limb.mass);
        bodies.back()->SetKinematic(true);
        // The bones are neither turned nor scaled, so subtracting the position puts the joint in
        // the bone's own space: for the chest 1.15 - 1.35 = -0.2, just below its centre.
        if (limb.parent >= 0) bone.AddComponent<Joint>().Connect(*bodies[limb.parent], limb.joint - limb.position, {});
    }
    figure.SetActive(true);
    // Moving the whole figure once it is active checks that kinematic limbs follow their
    // transforms and that the joints are not tied to the place where they were made.
    figure.GetTransform().SetPosition({2, 0, 0});
    Run(0.2f);

    for (Rigidbody* body : bodies) body->SetKinematic(false);
    // Pushed beside and above its centre of mass, the chest starts to spin as well, which strains
    // the joints more than a plain fall.
    bodies[1]->AddImpulseAt({0, 40, 90}, bodies[1]->GetCenterOfMass() + vec3(0.1f, 0.1f, 0));
    Run(0.1f);
    EXPECT_GT(bodies[1]->GetVelocity().z, 0.5f);
    for (int i = 0; i < 60; ++i) {
        Run(0.1f);
        // Starts at 1, since the hips have no parent to hold on to.
        for (size_t k = 1; k < bodies.size(); ++k) {
            // The same joint seen from the parent: for the chest 1.15 - 1 = 0.15 above the hips.
            // Both views, taken to the world, may drift apart by at most 0.05, checked ten times a
            // second and not just at the end.
            const vec3 inParent = limbs[k].joint - limbs[limbs[k].parent].position;
            EXPECT_NEAR(glm::distance(bodies[k]->GetTransform().ToWorld(limbs[k].joint - limbs[k].position),
                                      bodies[limbs[k].parent]->GetTransform().ToWorld(inParent)),
                        0, 0.05f)
                << limbs[k].name << " holds on";
        }
    }
    for (Rigidbody* body : bodies) {
        const vec3 position = body->GetTransform().GetPosition();
        EXPECT_GT(position.y, 0) << body->GetObject().GetName();
        // Standing, the head was at 1.75, so a centre below 0.5 for each limb means the figure
        // lies down, and the speed check says it has settled.
        EXPECT_LT(position.y, 0.5f) << body->GetObject().GetName();
        EXPECT_LT(glm::length(body->GetVelocity()), 0.1f) << body->GetObject().GetName();
    }
}

TEST_F(BodiesTest, TheSameCallsHaveTheSameResults) {
    const auto run = [this] {
        std::vector<SceneObject*> barrels;
        AddBox("Floor", {0, -0.5f, 0}, {40, 1, 40});
        // i / 4 is a whole number, which makes three layers of four, 1 apart in height. Barrel 5
        // stands at (0.9, 1.5, 0.3). Its push sends the pile into many contacts, where a different
        // order of solving would show.
        for (int i = 0; i < 12; ++i)
            barrels.push_back(&AddBody("Barrel", {i % 4 * 0.9f, 0.5f + i / 4, i % 2 * 0.3f}, vec3(0.9f)).GetObject());
        barrels[5]->GetComponent<Rigidbody>()->AddImpulse({3, 2, 1});
        Run(2);
        std::vector<vec3> places;
        for (const SceneObject* barrel : barrels) places.push_back(barrel->GetTransform().GetPosition());
        return places;
    };
    const auto first = run();
    // Clears floor and barrels from the same world, so whatever the first run left inside it must
    // not affect the second. Each object here has one collider and is therefore destroyed once.
    for (Collider* collider : world.OverlapSphere(vec3(0), 1000)) collider->GetObject().DestroyNow();
    const auto later = run();
    // Compared exactly, without a tolerance: the tiniest difference in rounding counts as a
    // failure.
    for (size_t i = 0; i < first.size(); ++i) EXPECT_EQ(first[i], later[i]) << i;
}

}  // namespace game

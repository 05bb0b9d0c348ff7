/*
 * Places colliders of five shapes in a live world and compares what rays, sphere casts, overlap
 * queries and ray grids report with distances worked out by hand. The fixture builds the
 * application, takes its current physics world and keeps two meshes that the mesh colliders point
 * to. Its helpers return the collider, so a test can go on to change it or compare its address
 * with the one in a hit. Queries follow changes directly, with no frame run in between, so a
 * collider must count as soon as it is added, moved or switched.
 */
#include "engine/physics/physics_world.h"

#include <gtest/gtest.h>

#include <functional>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// The indices become the one submesh. An empty list still gives a submesh, just without triangles,
// which is enough for the cube, as only its corners are used for a convex shape.
std::shared_ptr<Mesh> MakeMesh(std::vector<vec3> positions, std::vector<uint32_t> indices) {
    MeshData data;
    data.positions = std::move(positions);
    data.submeshes = {std::move(indices)};
    return Make<Mesh>(std::move(data));
}

class PhysicsWorldTest : public testing::Test {
protected:
    // Each looks alike from the front: 2 wide and high about the object, with the front at z = -1.
    enum Kind { Box, Sphere, Capsule, Convex, Surface, KindCount };
    // Indexed by Kind, so the order must follow the enum. KindCount has no name and must not be
    // passed to Add.
    static constexpr const char* KindNames[] = {"box", "sphere", "capsule", "convex", "surface"};

    // The position is local: with a parent it is relative to that parent. Layers follow the kind,
    // from 8 for a box to 12 for a surface, so that a hit's layer also tells the shapes apart.
    Collider& Add(Kind kind, const vec3& position, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(KindNames[kind], parent);
        object.GetTransform().SetLocalPosition(position);
        object.SetLayer(8 + kind);
        switch (kind) {
            case Box: {
                auto& box = object.AddComponent<BoxCollider>();
                box.SetBox(vec3(0), vec3(2));
                return box;
            }
            case Sphere: {
                auto& sphere = object.AddComponent<SphereCollider>();
                sphere.SetSphere(vec3(0), 1);
                return sphere;
            }
            case Capsule: {
                auto& capsule = object.AddComponent<CapsuleCollider>();
                capsule.SetCapsule(vec3(0), 1, 2.5f);
                return capsule;
            }
            // Serves both Convex and Surface. The collider gets a bare pointer, so the fixture's
            // shared pointers keep the mesh alive for as long as the test runs.
            default: {
                auto& mesh = object.AddComponent<MeshCollider>();
                mesh.SetMesh(kind == Convex ? cube.get() : sheet.get(), kind == Convex);
                return mesh;
            }
        }
    }

    // Takes full edge lengths, not half ones: size 1 at z = 5 spans 4.5 to 5.5. These boxes have
    // no parent, so the position is that in the world.
    BoxCollider& AddBox(const vec3& position, const vec3& size, int layer = 0) {
        SceneObject& object = SceneObject::Create("Box");
        object.GetTransform().SetPosition(position);
        object.SetLayer(layer);
        auto& box = object.AddComponent<BoxCollider>();
        box.SetBox(vec3(0), size);
        return box;
    }

    Application application{{}};
    // Members are initialised in the order they are declared, so this must stay below the
    // application.
    PhysicsWorld& world = PhysicsWorld::Current();
    std::shared_ptr<Mesh> cube = MakeMesh(
        {{-1, -1, -1}, {-1, -1, 1}, {-1, 1, -1}, {-1, 1, 1}, {1, -1, -1}, {1, -1, 1}, {1, 1, -1}, {1, 1, 1}}, {});
    // The corners run clockwise for someone who looks forward along z, which makes that side the
    // front. With the opposite order, rays from z = -10 would pass through.
    std::shared_ptr<Mesh> sheet = MakeMesh({{-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}}, {0, 1, 2, 0, 2, 3});
};

// The steps build on each other: each one starts from the state that the one before has left, so
// they can't be reordered or dropped singly. The ray starts at z = -10 and the front is 1 before
// the object, so an object at z = 5 is hit at 10 + 5 - 1 = 14. Scaled by 2 at z = 1, the front is
// at -1 and the distance 9.
TEST_F(PhysicsWorldTest, EveryChangeCountsForTheNextRay) {
    struct Step {
        const char* what;
        std::function<void(Collider&)> change;
        float distance;  // of a ray from (0, 0, -10) forward; -1: none
    };
    // Shared by all kinds. Its move by -3 makes up for the collider's x = 3 and brings it back
    // into the ray without touching the collider itself.
    SceneObject& parent = SceneObject::Create("Parent");
    const Step steps[] = {
        {"new", [](Collider&) {}, 9},
        {"moved", [](Collider& c) { c.GetTransform().SetPosition({0, 0, 5}); }, 14},
        {"moved away", [](Collider& c) { c.GetTransform().SetPosition({3, 0, 5}); }, -1},
        {"the parent moved", [&](Collider&) { parent.GetTransform().SetPosition({-3, 0, 0}); }, 14},
        {"switched off", [](Collider& c) { c.SetEnabled(false); }, -1},
        {"moved while off", [](Collider& c) { c.GetTransform().SetPosition({0, 0, 1}); }, -1},
        {"switched on", [](Collider& c) { c.SetEnabled(true); }, 10},
        {"the object inactive", [](Collider& c) { c.GetObject().SetActive(false); }, -1},
        {"the object active", [](Collider& c) { c.GetObject().SetActive(true); }, 10},
        {"the parent inactive", [&](Collider&) { parent.SetActive(false); }, -1},
        {"the parent active", [&](Collider&) { parent.SetActive(true); }, 10},
        {"a trigger", [](Collider& c) { c.SetTrigger(true); }, -1},
        {"solid", [](Collider& c) { c.SetTrigger(false); }, 10},
        {"on the layer that rays pass", [](Collider& c) { c.GetObject().SetLayer(2); }, -1},
        {"on another layer", [](Collider& c) { c.GetObject().SetLayer(31); }, 10},
        {"scaled", [](Collider& c) { c.GetTransform().SetLocalScale(vec3(2)); }, 9},
        {"below a turned parent",
         [&](Collider& c) {
             c.GetTransform().SetPosition({0, 0, 0});
             parent.GetTransform().SetPositionAndRotation(vec3(0), Euler(0, 90, 0));
             // Sets the place in the world below a parent that is turned by 90 degrees, so the
             // local rotation has to undo the parent's. At scale 2 the front is at 4 - 2 = 2,
             // which is 12 from the start.
             c.GetTransform().SetPositionAndRotation({0, 0, 4}, NoRotation);
         },
         12},
        {"destroyed", [](Collider& c) { c.GetObject().DestroyNow(); }, -1},
    };
    for (int kind = 0; kind < KindCount; ++kind) {
        // The last steps leave the parent turned, so it goes back before the next collider is
        // added at its local zero.
        parent.GetTransform().SetPositionAndRotation(vec3(0), NoRotation);
        Collider& collider = Add(Kind(kind), vec3(0), &parent);
        for (const Step& step : steps) {
            SCOPED_TRACE(std::string(KindNames[kind]) + " " + step.what);
            step.change(collider);
            const auto hit = world.RayCast({{0, 0, -10}, {0, 0, 1}});
            // Ends the whole test on a mismatch, since the later steps would start from a wrong
            // state.
            ASSERT_EQ(hit.has_value(), step.distance >= 0);
            // After the last step the collider is destroyed. The expected miss leaves the loop
            // body here, before the lines below could use the reference.
            if (!hit) continue;
            EXPECT_NEAR(hit->distance, step.distance, 1e-4);
            EXPECT_NEAR(glm::distance(hit->point, {0, 0, step.distance - 10}), 0, 1e-4);
            EXPECT_NEAR(glm::distance(hit->normal, {0, 0, -1}), 0, 1e-4);
            EXPECT_EQ(hit->collider, &collider);
            EXPECT_EQ(hit->object, &collider.GetObject());
            EXPECT_EQ(hit->layer, collider.GetObject().GetLayer());
        }
    }
}

// Neighbours are 2 apart and up to 2 deep, so a box from 99 to 101 ends where the next piece may
// begin. The 0.01 step sets the next ray inside the solid just hit, and a solid isn't hit from
// inside; without the step the same front could be found again.
TEST_F(PhysicsWorldTest, AShotCrossesThirtyPiecesOfCover) {
    // Of all shapes, some touching the next one; the shot goes on 0.01 behind each hit.
    std::vector<Collider*> expected;
    // Shapes repeat after 5 pieces and sideways shifts after 3, so 15 combinations come up twice
    // each. The shifts of 0, 0.3 and 0.6 stay below the half width of 1, so the ray at x = 0 meets
    // each piece.
    for (int i = 0; i < 30; ++i) expected.push_back(&Add(Kind(i % KindCount), {0.3f * (i % 3), 0, 100 + i * 2.f}));
    Collider& body = AddBox({0, 0, 200}, vec3(1), 7);
    expected.push_back(&body);

    std::vector<Collider*> crossed;
    Ray ray{{0, 0, -700}, {0, 0, 1}};
    float rest = 1000;
    while (auto hit = world.RayCast(ray, rest)) {
        crossed.push_back(hit->collider);
        // What is left of the 1000 shrinks with each hit. The body's front at z = 199.5 is 899.5
        // from the start and so still within reach.
        rest -= hit->distance;
        ray.origin = hit->point + ray.direction * 0.01f;
    }
    EXPECT_EQ(crossed, expected);

    // The same with every piece switched off on the way, and all at once.
    crossed.clear();
    // The ray stays the same here. Only switching off the nearest piece lets the next one show,
    // and the loop ends when none is left.
    while (auto hit = world.RayCast({{0, 0, -700}, {0, 0, 1}}, 1000)) {
        crossed.push_back(hit->collider);
        hit->collider->SetEnabled(false);
    }
    EXPECT_EQ(crossed, expected);
    // The pieces must be on again before the last query, which has to find them in one go and list
    // them from near to far.
    for (Collider* piece : crossed) piece->SetEnabled(true);
    crossed.clear();
    for (const RayHit& hit : world.RayCastAll({{0, 0, -700}, {0, 0, 1}}, 1000)) crossed.push_back(hit.collider);
    EXPECT_EQ(crossed, expected);
}

TEST_F(PhysicsWorldTest, QueriesSeeTheLayersThatTheyAskFor) {
    Collider& wall = AddBox({0, 0, 5}, vec3(1), 6);
    Collider& body = AddBox({0, 0, 8}, vec3(1), 7);
    Collider& area = AddBox({0, 0, 2}, vec3(1), 7);
    area.SetTrigger(true);
    // The direction is 3 long on purpose: queries must take one that isn't normalised, while a
    // zero direction below finds nothing.
    const Ray ray{{0, 0, 0}, {0, 0, 3}};

    // The area at z = 2 is nearer but a trigger, and those are passed unless Triggers::Include is
    // given.
    EXPECT_EQ(world.RayCast(ray)->collider, &wall);
    EXPECT_EQ(world.RayCast(ray, 1000, LayerBit(7))->collider, &body);
    EXPECT_EQ(world.RayCast(ray, 1000, LayerBit(7), Triggers::Include)->collider, &area);
    EXPECT_FALSE(world.RayCast(ray, 1000, LayerBit(5)));
    EXPECT_FALSE(world.RayCast({{0, 0, 0}, vec3(0)}));

    // The sphere reaches from z = 2 to 8, so it meets wall, body and area, but the area is a
    // trigger. The order of the result counts too, and here it is that of adding.
    EXPECT_EQ(world.OverlapSphere({0, 0, 5}, 3), (std::vector<Collider*>{&wall, &body}));
    EXPECT_EQ(world.OverlapSphere({0, 0, 5}, 3, LayerBit(7), Triggers::Include),
              (std::vector<Collider*>{&body, &area}));
    // The boxes end at x = 0.5. A sphere of radius 0.5 around x = 0.9 reaches down to 0.4 and
    // meets wall and body, while the thin ray on the next line passes beside them.
    EXPECT_EQ(world.SphereCastAll({{0.9f, 0, 0}, {0, 0, 1}}, 0.5f).size(), 2);
    EXPECT_FALSE(world.RayCast({{0.9f, 0, 0}, {0, 0, 1}}));
}

// At equal distance the collider that was added first must win, however many others join before or
// after. The first 40 boxes end near y = 39 and stay out of the ray at y = 50.
TEST_F(PhysicsWorldTest, OfTwoInOnePlaceTheOlderIsHit) {
    for (int i = 0; i < 40; ++i) AddBox({i % 7 * 3.f, i, 5}, vec3(1));
    Collider& older = AddBox({0, 50, 5}, vec3(1));
    AddBox({0, 50, 5}, vec3(1));
    EXPECT_EQ(world.RayCast({{0, 50, 0}, {0, 0, 1}})->collider, &older);
    // The first of these, at i = 0, stands in exactly the same place too, so now three share one
    // distance. The others follow 0.1 behind each other.
    for (int i = 0; i < 40; ++i) AddBox({0, 50, 5 + i * 0.1f}, vec3(1));
    EXPECT_EQ(world.RayCast({{0, 50, 0}, {0, 0, 1}})->collider, &older);
    EXPECT_EQ(world.RayCastAll({{0, 50, 0}, {0, 0, 1}})[0].collider, &older);
}

TEST_F(PhysicsWorldTest, AGridOfRaysSeesWhatSingleRaysSee) {
    for (int i = 0; i < KindCount; ++i)
        Add(Kind(i), {i * 2.3f - 5, 1 + i * 0.2f, 4}).GetTransform().SetRotation(Euler(i * 9, i * 13, 0));
    AddBox({0, 1, 8}, {9, 1.5f, 1}, 7);
    AddBox({3, 2, 2}, {1, 1, 1}, 6).SetTrigger(true);

    // Dividing by one less than the count puts the last column at x = 12 and the last row at y =
    // 3. The rays end at z = 7.6, just behind the front of the layer 7 box at 7.5.
    const RayGrid grid{192, 24, {-12, 0, -3}, {24 / 191.f, 0, 0}, {0, 3 / 23.f, 0}, {0, 0, 1}, 10.6f};
    const GridBits covered = world.CastGrid(grid, AllLayers & ~LayerBit(7));
    // A bit is set where the first thing hit among all layers is on layer 7, so the shapes at z =
    // 4 hide the box behind them. The grid above only asks whether anything is hit.
    const GridBits seen = world.CastGrid(grid, AllLayers, LayerBit(7));
    int coveredCount = 0, seenCount = 0;
    for (int row = 0; row < grid.rows; ++row)
        for (int column = 0; column < grid.columns; ++column) {
            // Must place rays just as the grid does, or the comparison bit by bit means nothing.
            const vec3 start = grid.origin + grid.columnStep * float(column) + grid.rowStep * float(row);
            const bool isCovered = world.RayCast({start, {0, 0, 1}}, 10.6f, AllLayers & ~LayerBit(7)).has_value();
            const auto hit = world.RayCast({start, {0, 0, 1}}, 10.6f, AllLayers);
            const bool isSeen = hit && hit->layer == 7;
            ASSERT_EQ(covered.Get(column, row), isCovered) << column << " " << row;
            ASSERT_EQ(seen.Get(column, row), isSeen) << column << " " << row;
            coveredCount += isCovered;
            seenCount += isSeen;
        }
    EXPECT_EQ(covered.Count(), coveredCount);
    EXPECT_EQ(seen.Count(), seenCount);
    // Guards against a scene where hardly any of the 4608 rays hits, in which case the two ways
    // would agree without proving much.
    EXPECT_GT(coveredCount, 500);
    EXPECT_GT(seenCount, 100);
}

}  // namespace
}  // namespace engine

/*
 * The old wall is built from content, shot at and probed with rays, to check that what stops a ray
 * matches the shape it should have. Build places the wall at a depth, Look casts a ray through it
 * from one side, and Shoot passes what Look found to the object that was hit. Cuts are collected
 * and carried out in batches, so a test has to let time pass between shooting and looking for the
 * hole. The last test skips the wall and gives random density maps straight to the mesh generator.
 */
#include "engine/base/random.h"
#include "engine/content/content.h"
#include "engine/physics/physics_world.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/samples/old_cover/mesh_generator.h"
#include "game/samples/old_cover/wall.h"
#include "game/samples/old_cover/wall_damage_allocator.h"
#include "game/walls/object_to_hit.h"
#include "tests/game/game_test.h"
#include "tests/game/walls/mesh/mesh_checks.h"

namespace game::Legacy {
namespace {

struct OldWallTest : GameTest {
    OldWallTest() { Start(); }

    // The wall is 4.94 m wide and 2.94 m high, in blocks of one metre.
    void Build(float z) {
        // Look measures from this depth, so it must match the position given to the root below.
        wallZ = z;
        root = &SceneObject::Instantiate(Content::Load<SceneObject>("samples/old_cover/wall"));
        root->GetTransform().SetPosition({0, 0, z});
        Pass(0.1);
    }

    std::optional<RayHit> Look(vec2 at, float direction = 1) const {
        // The ray starts 3 m in front of the wall and ends 3 m behind it. A direction of -1 does
        // the same from the back.
        return application->physics->RayCast({{at, wallZ - 3 * direction}, {0, 0, direction}}, 6);
    }
    void Shoot(vec2 at, float radius) const {
        // Throws when the ray meets nothing, so a shot needs a spot where the wall still stands.
        const RayHit hit = Look(at).value();
        hit.object->GetComponent<IObjectToHit>()->Hit(hit, WorldForward, radius, 1);
    }

    static const Mesh& MeshOf(SceneObject& block, std::string_view part) {
        return *block.FindBelow(part)->GetComponent<MeshRenderer>()->GetMesh();
    }

    float wallZ = 0;
    SceneObject* root = nullptr;
};

struct OldWallOnEitherSide : OldWallTest, testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(OldWallSides, OldWallOnEitherSide, testing::Values(2.f, 198.f));

TEST_P(OldWallOnEitherSide, FillsItsAreaButForTheStamps) {
    Build(GetParam());
    // 4.94 m and 2.94 m need five columns and three rows, the last of each being slightly short.
    EXPECT_EQ(root->GetComponentInChildren<Wall>()->GetRegions().size(), 5u * 3u);
    // Half the width is 2.47, so the scan stays just inside. Steps of 2 cm across the block
    // borders would show a gap between blocks, from either side.
    for (float x = -2.45f; x < 2.46f; x += 0.02f) ASSERT_TRUE(Look({x, 0.5f}) && Look({x, 0.5f}, -1)) << x;

    // The first four cases enclose the outer edges at x 2.47 and y 2.94; the others lie just
    // inside or outside the stamped holes.
    const struct {
        vec2 at;
        bool isOpen;
    } cases[] = {{{2.52f, 0.5f}, true}, {{-2.52f, 0.5f}, true},   {{-0.7f, 2.9f}, false},
                 {{-0.7f, 3}, true},    {{0.2f, 2.6f}, true},     {{0.45f, 2.6f}, false},  // an upright rectangle
                 {{-1.4f, 1.6f}, true}, {{-1.17f, 1.58f}, false},                          // a turned one
                 {{1.38f, 2.9f}, true}, {{1.27f, 2.9f}, false}};  // A circle ends at 0.9 of its radius.
    for (const auto& [at, isOpen] : cases) EXPECT_EQ(!Look(at), isOpen) << at.x << ", " << at.y;
}

TEST_P(OldWallOnEitherSide, AShotCutsAHoleUnderItselfAcrossBlocks) {
    Build(GetParam());
    const vec2 at(0.65f, 0.9f);  // near the corner of four blocks
    Shoot(at, 0.3f);
    EXPECT_TRUE(Look(at)) << "The cut waits for its batch.";
    Pass(0.05);
    // In twelve directions the edge of the hole must lie between 0.24 and 0.38 from its centre,
    // for a radius of 0.3, with no piece left standing by a neighbouring block.
    for (int degrees = 0; degrees < 360; degrees += 30) {
        const vec2 way(std::cos(glm::radians(float(degrees))), std::sin(glm::radians(float(degrees))));
        EXPECT_FALSE(Look(at + way * 0.24f) || Look(at + way * 0.24f, -1)) << degrees;
        EXPECT_TRUE(Look(at + way * 0.38f)) << degrees;
    }
}

TEST_F(OldWallTest, HitsOfOneBatchRebuildABlockOnce) {
    Build(2);
    const auto& regions = root->GetComponentInChildren<Wall>()->GetRegions();
    // The references stay valid over the rebuilds because a block changes its mesh in place, which
    // is what lets the versions be compared.
    const Mesh &near = MeshOf(regions.front()->GetObject(), "Front"),
               &far = MeshOf(regions.back()->GetObject(), "Front");
    const uint32_t nearVersion = near.GetVersion(), farVersion = far.GetVersion();
    Shoot({-2.2f, 0.3f}, 0.1f);
    // Both shots fall in the first block, which ends near x -1.47 and y 1, and in the same batch.
    // The version therefore rises by one and not by two.
    Shoot({-1.8f, 0.6f}, 0.1f);
    Pass(0.05);
    EXPECT_EQ(near.GetVersion(), nearVersion + 1);
    EXPECT_EQ(far.GetVersion(), farVersion);
    EXPECT_FALSE(Look({-2.2f, 0.3f}) || Look({-1.8f, 0.6f}));

    Shoot({-2, 0.1f}, 0.1f);
    Pass(0.05);
    EXPECT_EQ(near.GetVersion(), nearVersion + 2);
}

TEST_F(OldWallTest, ABlockThatIsShotAwayStopsNothing) {
    Build(2);
    // The corners of the first block are at most about 0.73 m from this point, so a radius of 1
    // covers all of it.
    Shoot({-2, 0.5f}, 1);
    Pass(0.05);
    SceneObject& block = root->GetComponentInChildren<Wall>()->GetRegions().front()->GetObject();
    for (const char* part : {"Front", "Back", "Side"}) EXPECT_TRUE(MeshOf(block, part).GetData().positions.empty());
    // The collision shape has to go along with the drawn meshes.
    EXPECT_FALSE(Look({-2, 0.5f}));
}

// Noise has holes, islands in holes, and squares of all sixteen kinds. The large map has outlines of thousands of vertices.
TEST_F(OldWallTest, AnyMapGivesAClosedBodyThatFacesOutwards) {
    SceneObject& holder = SceneObject::Create("Holder");
    SceneObject& block = SceneObject::Instantiate(Content::Load<SceneObject>("samples/old_cover/block"), &holder);
    // A fixed seed gives the same maps in each run. The stream runs on between the sizes, so the
    // three maps of 13 differ from each other.
    RandomStream random(5);
    for (const int size : {13, 13, 13, 30, 150}) {
        DensityMap map(size, size);
        // The outermost cells are left as the map creates them, so the noise does not run into the
        // border.
        for (int x = 1; x + 1 < size; ++x)
            for (int y = 1; y + 1 < size; ++y) map.At(x, y) = random.Range(0.35f, 1.f);
        block.GetComponent<MeshGenerator>()->GenerateMesh(map, 0.1f, 0.5f);

        MeshData body;
        // The three parts are joined first, since the body is closed only when they are taken
        // together.
        for (const char* part : {"Front", "Back", "Side"}) body.Append(MeshOf(block, part).GetData(), mat4(1));
        std::vector<vec3> targets(1000);
        // The targets lie at half the depth of 0.5, in a disc that grows with the map: its radius
        // is 0.91 for size 13 and 10.5 for size 150.
        for (vec3& target : targets) target = vec3(random.InsideUnitCircle() * (0.07f * size), -0.25f);
        EXPECT_TRUE(ShowsOnlyFronts(body, {0.7f, 0.4f, 1}, targets, false)) << size;
        // The second direction has the opposite sign in z, so front and back are both looked at.
        EXPECT_TRUE(ShowsOnlyFronts(body, {-0.5f, 0.9f, -1}, targets, false)) << size;
    }
}

}  // namespace
}  // namespace game::Legacy

/*
 * Light shafts through holes in a wall are checked in two ways: by the aperture mesh that the
 * source builds from the wall's cutouts, and by how much brighter the drawn picture gets. The
 * first test cuts cells one after another in the same wall, so each count depends on the cuts
 * before it. The second compares pictures with the source enabled and disabled while depth
 * textures and the sun are changed.
 */
#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "game/samples/light_through_wall/wall_god_rays_feature.h"
#include "game/samples/light_through_wall/wall_god_rays_source.h"
#include "game/services/scene_data/data_manager.h"
#include "game/walls/procedural_cutout_wall.h"
#include "tests/game/presentation/drawn_test.h"

namespace game {
namespace {

using WallGodRays = Drawn<GameWith<DataManager>>;

TEST_F(WallGodRays, AperturesAreTheEnclosedHolesWithARim) {
    SceneObject& object = CreateInactive("Wall");
    object.AddComponent<MeshRenderer>();
    auto& wall = AddAuthored<ProceduralCutoutWall>(object, R"({ "width": 6, "height": 4.5, "density": 1 })");
    auto& source = object.AddComponent<WallGodRaysSource>();
    object.SetActive(true);
    // The 4.5 rows are rounded to 4, each 1.125 m high.
    const auto cut = [&](int column, int row) {
        // Hits the middle of a cell: columns are 1 m wide and start at x -3, so column 1 is at
        // -1.5, and row 1 is at 1.5 * 1.125 = 1.6875.
        wall.AddCutoutLocal({column - 2.5f, (row + 0.5f) * 1.125f}, 0.3f);
        Pass(0.1);
        return source.ApertureMesh()->GetData().CountTriangles() / 2;
    };
    EXPECT_EQ(cut(5, 2), 0u) << "at the edge";
    // The hole and its four direct neighbours, two triangles each. Corners are left out of the
    // mesh, yet the bounds span three columns and three rows.
    EXPECT_EQ(cut(1, 1), 5u);
    EXPECT_EQ(source.ApertureMesh()->GetBounds().min, vec3(-3, 0, 0));
    EXPECT_EQ(source.ApertureMesh()->GetBounds().max, vec3(0, 3.375f, 0));
    const uint32_t version = source.ApertureMesh()->GetVersion();
    Pass(0.1);
    // Without a new cut the mesh must not be rebuilt.
    EXPECT_EQ(source.ApertureMesh()->GetVersion(), version);
    // Two joined holes and their six neighbours.
    EXPECT_EQ(cut(2, 1), 8u);
    EXPECT_EQ(cut(3, 0), 8u) << "it touches the hole only by a corner";
    // This cell joins the two holes to the open one in the bottom row, so the whole group reaches
    // the edge and is no longer enclosed.
    EXPECT_EQ(cut(2, 0), 0u);
}

TEST_F(WallGodRays, ShaftsNeedASourceLightThatIsNotGrazingAndDepth) {
    SceneObject& scene = SceneObject::Instantiate(Content::Load<SceneObject>("samples/light_through_wall"));
    // The interface would otherwise count towards the measured brightness.
    scene.FindBelow("Canvas")->SetActive(false);
    auto& source = *scene.GetComponentInChildren<WallGodRaysSource>();
    OpenGraphics();
    // Leaves the source enabled, and measures the picture without it anew each time, so a changed
    // sun does not count as gain.
    const auto gain = [&] {
        source.SetEnabled(false);
        const float without = DrawBrightness();
        source.SetEnabled(true);
        return DrawBrightness() - without;
    };
    constexpr float Noise = 0.0003f;
    EXPECT_GT(gain(), 10 * Noise);
    Graphics::Current().hasDepthTextures = false;
    EXPECT_NEAR(gain(), 0, Noise);
    // Restored first, so that the next zero can come only from the sun, which is turned to shine
    // almost along the wall.
    Graphics::Current().hasDepthTextures = true;
    Graphics::Current().GetSun()->GetTransform().SetEulerAngles({30, 90.3f, 0});
    EXPECT_NEAR(gain(), 0, Noise);
}

}  // namespace
}  // namespace game

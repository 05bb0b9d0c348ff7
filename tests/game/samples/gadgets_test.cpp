/*
 * Small tools and gadgets are tested here, the polygon and grid helpers as plain data, the others
 * in the running gadgets sample. GadgetsTest shows the sample, steps frames until its root object
 * exists and then reaches parts by name. Each of its scene tests changes an attribute, a key or
 * the pointer and reads the outcome from a mesh, a scale, a material or a rotation.
 */
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scenes.h"
#include "game/core/attributes/tags.h"
#include "game/items/characters/character_attribute.h"
#include "game/samples/gadgets/level_tools.h"
#include "game/samples/gadgets/scene_gadgets.h"
#include "game/samples/show_sample.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

TEST(LevelTools, APolygonHoldsThePointsInsideIt) {
    // An L shape whose notch is at the upper right: (1.5, 1.5) lies within its outer bounds but
    // outside the polygon.
    const std::vector<vec2> hook{{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}};
    for (const vec2 inside : {vec2(0.5f, 0.5f), vec2(1.5f, 0.5f), vec2(0.5f, 1)})
        EXPECT_TRUE(GeometryUtils::IsPointInPolygon(inside, hook));
    for (const vec2 outside : {vec2(1.5f, 1.5f), vec2(-1, 1), vec2(3, 0.5f)})
        EXPECT_FALSE(GeometryUtils::IsPointInPolygon(outside, hook));
    // Two points enclose nothing, so even a point on the line between them is outside.
    EXPECT_FALSE(GeometryUtils::IsPointInPolygon({1, 0}, std::span(hook).first(2)));
}

TEST(LevelTools, GridsKeepTheirCellsWhenResizedAndIgnoreInvalidOnes) {
    LevelMatricesSO level;
    level.width = level.height = 2;
    // The second grid holds one value where 2 x 2 need four. Until it is resized, reading it gives
    // 0 and not the stored 7.
    level.matrices = {{1, {1, 2, 3, 4}}, {1, {7}}};
    EXPECT_EQ(level.Get(1, 0, 0), 0);
    // Column 2 does not exist at width 2, so the 9 is dropped and appears nowhere below.
    level.Set(0, 2, 0, 9);
    level.ResizeAll(3, 3);
    // Cells keep their column and row, not their index: the 3 moves from index 2 to index 3 as the
    // rows grow to three cells.
    EXPECT_EQ(level.matrices[0].values, (std::vector<float>{1, 2, 0, 3, 4, 0, 0, 0, 0}));
    EXPECT_EQ(level.Get(1, 0, 0), 7);
    level.ResizeAll(0, 0);
    // A size of 0 is raised to 1, which leaves the first cell.
    EXPECT_EQ(level.matrices[0].values, std::vector<float>{1});

    level.width = 2;
    // The width is 2 while the old grids still hold one cell each. Adding a grid leaves those with
    // two zeros as well, so their values are lost, unlike in ResizeAll.
    level.AddMatrix(0.5f);
    for (const MatrixData& matrix : level.matrices) EXPECT_EQ(matrix.values, (std::vector<float>{0, 0}));
}

class GadgetsTest : public GameTest {
protected:
    GadgetsTest() {
        ShowSample("samples/gadgets");
        // Loading takes several frames. The limit of 600 keeps a sample that does not appear from
        // hanging the run.
        for (int frame = 0; frame < 600 && !application->scenes->FindObject("Gadgets"); ++frame) application->Frame();
        Pass(0.2);
    }

    SceneObject& Find(std::string_view path) { return *Ref<SceneObject>(application->scenes->FindObject(path)); }
};

TEST_F(GadgetsTest, ACharacterFollowsItsDefinitionWhileItsHandlerIsEnabled) {
    auto& character = *Find("Model").GetComponent<IAttributable>()->GetAttribute<CharactersTag, CharacterAttribute>();
    auto& handler = *Find("Model").GetComponent<CharacterAttributeHandler>();
    auto& jacket = *Find("Jacket").GetComponent<SkinnedMeshRenderer>();
    const Mesh* rangers = jacket.GetMesh();
    ASSERT_TRUE(rangers);

    // An id without a definition leaves the present look in place.
    character.SetValue(UID::Hash("Nobody"));
    EXPECT_EQ(jacket.GetMesh(), rangers);
    character.SetValue(UID::Hash("King"));
    const Mesh* kings = jacket.GetMesh();
    EXPECT_NE(kings, rangers);

    handler.SetEnabled(false);
    character.SetValue(UID::Hash("Ranger"));
    EXPECT_EQ(jacket.GetMesh(), kings);
    // The change to the ranger was missed while the handler was off, so enabling has to read the
    // current value and not wait for the next event.
    handler.SetEnabled(true);
    EXPECT_EQ(jacket.GetMesh(), rangers);
}

TEST_F(GadgetsTest, ACharacterAttributeRepeatsItsEventsExceptForTheEmptyId) {
    CharacterAttribute character;
    std::vector<int32_t> ids;
    const Subscription onChanged = character.OnValueChanged.Subscribe([&](int32_t id) { ids.push_back(id); });
    for (const int32_t id : {0, 5, 5, 0, 0}) character.SetValue(id);
    EXPECT_EQ(ids, (std::vector{5, 5, 0}));
}

TEST_F(GadgetsTest, TheLaserEndsAtTheTargetUntilTheKeysMoveThatAway) {
    const Transform& beam = Find("Beam").GetTransform();
    EXPECT_LT(beam.GetLocalScale().z, 7);
    application->input->Feed(KeySample{Key::Up, true});
    Pass(1);
    // The z scale is the length of the beam. With the target moved away by the held key it reaches
    // its full 30.
    EXPECT_EQ(beam.GetLocalScale(), vec3(1, 1, 30));
    Find("Beam").GetComponent<Laser3D>()->ActivateLaser(false);
    Pass(0.1);
    EXPECT_EQ(beam.GetLocalScale(), vec3(0));
}

TEST_F(GadgetsTest, ThePointerTurnsTheTurretAndTheWheelZoomsNoFurtherOutThanOne) {
    const Material& lens = *Find("Lens").GetComponent<MeshRenderer>()->GetSharedMaterial();
    Play("wheel 270 480 -30\nwait 0.1");
    EXPECT_EQ(lens.GetFloat(Zoom::Factor), 1);
    Play("wheel 270 480 5\nwait 0.1");
    // The zoom stands 1.5 above its lower limit, so nothing of the 30 steps outwards was stored up
    // beyond that limit.
    EXPECT_FLOAT_EQ(lens.GetFloat(Zoom::Factor), 2.5f);

    Play("drag 200 480 300 480 0.2\nwait 0.1");
    EXPECT_GT(Find("Turret").GetTransform().GetEulerAngles().y, 9);
    // The upper bound rules out a turn the other way, which would read as an angle just below 360.
    EXPECT_LT(Find("Turret").GetTransform().GetEulerAngles().y, 90);
}

}  // namespace
}  // namespace game

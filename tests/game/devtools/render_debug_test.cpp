/*
 * Drives two rendering debug tools, a material debugger and a water overlay, by direct calls and
 * simulated taps, then compares the texts they show with the real state of materials, objects and
 * graphics settings. The fixtures hang each tool on an inactive object, so that a test can fill in
 * its fields first; activating the object sets the tool to work. Much of what is checked is the
 * way back: a tool has to remember what it found before its first change, and put that back when
 * it is disabled, destroyed or asked to.
 */
#include <gmock/gmock.h>

#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scenes.h"
#include "engine/ui/ui.h"
#include "game/devtools/render_debug/runtime_material_debugger.h"
#include "game/devtools/render_debug/water_debug_overlay.h"
#include "game/presentation/render/scene_shadow_quality.h"
#include "game/presentation/render/water_depth_fallback.h"
#include "tests/game/presentation/drawn_test.h"

namespace game {
namespace {

using testing::HasSubstr;
using Materials = std::vector<Ref<Material>>;

struct PanelTest : GameTest {
    template <class Kind = MeshRenderer>
    static Kind& AddRenderer(std::string name, SceneObject* parent, Materials materials) {
        Kind& renderer = SceneObject::Create(std::move(name), parent).AddComponent<Kind>();
        renderer.SetSharedMaterials(std::move(materials));
        return renderer;
    }
    // Runs a frame first, so the text reflects the calls made just before. An element that isn't
    // shown ends the test with an exception from value().
    std::string Read(std::string_view name) {
        application->Frame();
        return application->ui->FindShown(name).value().text;
    }
};

// Members are built in the order they are declared: the materials before the renderer that points
// to them, the town before the house in it, the host before its component. Keep that order when
// adding fields.
struct MaterialDebugger : PanelTest {
    Material stone, wood, cheap, flat;
    SceneObject& town = SceneObject::Create("Town");
    MeshRenderer& house = AddRenderer("House", &town, {&stone, &wood});
    SceneObject& host = CreateInactive("Debugger");
    RuntimeMaterialDebugger& debugger = host.AddComponent<RuntimeMaterialDebugger>();
    Graphics& graphics = Graphics::Current();
};

TEST_F(MaterialDebugger, PresetsStartFromTheRememberedMaterialsOfTheFirstGroup) {
    auto& guard = AddRenderer<SkinnedMeshRenderer>("Guard", &town, {&flat});
    guard.GetObject().SetActive(false);
    debugger.groups.resize(2);
    // A null root and a root named twice must add nothing: House and Guard make 2 renderers, Guard
    // counting although its object is inactive. The repeated root is no overlap either, so the log
    // may not mention Guard.
    debugger.groups[0].roots = {&town, nullptr, &town};
    debugger.groups[0].presets = {{"Flat", &flat, {{&stone, &cheap}}},
                                  {"Cheap", nullptr, {{&stone, nullptr}, {&stone, &cheap}, {&stone, &wood}}}};
    // House already belongs to the first group through the town, so this group ends up without
    // targets.
    debugger.groups[1].extraRenderers = {&house};
    host.SetActive(true);
    EXPECT_EQ(Read("Status"), "Cached 2 renderers");
    EXPECT_THAT(log, HasSubstr("overlapping groups; first group owns House"));
    EXPECT_THAT(log, testing::Not(HasSubstr("owns Guard")));
    EXPECT_TRUE(debugger.groups[1].targets.empty());

    // The preset's own material wins over its replacement pair, so both slots of House become
    // flat, stone included. Guard wore flat already, which leaves 2 changed slots.
    debugger.ApplyPreset(0, 0);
    EXPECT_EQ(house.GetSharedMaterials(), (Materials{&flat, &flat}));
    EXPECT_EQ(Read("Status"), "Environment: Flat / changed slots: 2");
    guard.GetObject().DestroyNow();
    // House now wears flat twice, yet stone is still found, because pairs are matched against the
    // remembered materials. The pair without a replacement is passed over, and of the two left for
    // stone the first wins: stone becomes cheap, wood stays, 1 slot changes. Guard, destroyed just
    // before, must do no harm.
    debugger.ApplyPreset(0, 1);
    EXPECT_EQ(house.GetSharedMaterials(), (Materials{&cheap, &wood}));
    EXPECT_EQ(Read("Status"), "Environment: Cheap / changed slots: 1");

    // The original materials have to be back before the renderers are cached anew, or cheap would
    // be remembered as the original of House.
    debugger.RebuildTargets();
    EXPECT_EQ(house.GetSharedMaterials(), (Materials{&stone, &wood}));
    EXPECT_EQ(Read("Status"), "Cached 1 renderers");
}

// Wrong in turn are a group without presets, a negative group, a group past the end, a sky preset
// without a material, and numbers out of range. None may alter the status, which still tells of
// the start.
TEST_F(MaterialDebugger, IgnoresWrongIndicesAndValuesAndNeverSwitchesItselfOff) {
    // As a child of the town, the debugger would go inactive along with it, so the toggle for the
    // town has to be refused.
    host.SetParent(&town);
    debugger.groups.resize(1);
    debugger.skyboxPresets.resize(1);
    debugger.objectToggles = {{"Town", &town}};
    host.SetActive(true);
    debugger.ApplyPreset(0, 0);
    debugger.ApplyPreset(-1, 0);
    debugger.RestoreGroup(1);
    debugger.ApplySkyboxPreset(0);
    debugger.SetObjectEnabled(0, false);
    debugger.SetShadowResolution(1000);
    for (const int count : {0, 5}) debugger.SetShadowCascadeCount(count);
    // NAN needs a check of its own, since each ordered comparison with it is false and a plain
    // test for negative values would let it pass.
    for (const float metres : {-1.f, NAN, INFINITY}) debugger.SetShadowDistance(metres);
    EXPECT_EQ(Read("Status"), "Cached 0 renderers");
    EXPECT_EQ(Read("Objects/Town"), "Town: debugger object/ancestor cannot be disabled");
}

TEST_F(MaterialDebugger, RestoresEverythingWhenDisabledAndOnlyShadowsWhenDestroyed) {
    graphics.environment.sky = &stone;
    debugger.skyboxPresets = {{"Night", &cheap}};
    debugger.objectToggles = {{"Town", &town}};
    host.SetActive(true);
    // Sets the resolution twice, so a restore that merely undid the last step would give 256 and
    // not the 1024 from before.
    const auto change = [&] {
        debugger.ApplySkyboxPreset(0);
        debugger.SetObjectEnabled(0, false);
        debugger.SetShadowResolution(256);
        debugger.SetShadowResolution(512);
    };
    change();
    debugger.SetEnabled(false);
    EXPECT_EQ(graphics.environment.sky, &stone);
    EXPECT_TRUE(town.IsActive());
    EXPECT_EQ(graphics.quality.shadowResolution, 1024);

    debugger.SetEnabled(true);
    // With this off, the sky and the town stay as the debugger left them, but the shadow settings
    // still go back.
    debugger.restoreOnDisable = false;
    change();
    host.DestroyNow();
    EXPECT_EQ(graphics.environment.sky, &cheap);
    EXPECT_FALSE(town.IsActive());
    EXPECT_EQ(graphics.quality.shadowResolution, 1024);
}

TEST_F(MaterialDebugger, RemembersTheShadowsOfEachQualityApart) {
    host.SetActive(true);
    debugger.SetShadowCascadeCount(1);
    // While this component is enabled, GetQuality() gives its shadow maps, 4, and graphics.quality
    // keeps its own 3. A single remembered count for both would put a wrong number into one of
    // them.
    auto& scenesOwn = town.AddComponent<SceneShadowQuality>();
    debugger.SetShadowCascadeCount(2);
    debugger.RestoreShadowSettings();
    EXPECT_EQ(graphics.GetQuality().shadowMaps, 4);
    EXPECT_EQ(graphics.quality.shadowMaps, 3);

    scenesOwn.SetEnabled(false);
    debugger.RestoreShadowSettings();
    EXPECT_EQ(graphics.GetQuality().shadowMaps, 3);
}

TEST_F(MaterialDebugger, TheLightFollowsAnotherSkyOnlyOnRequest) {
    graphics.environment.sky = &stone;
    debugger.skyboxPresets = {{"Night", &cheap}, {"Dawn", &flat}};
    host.SetActive(true);
    // Without the flag the visible sky changes and the light still comes from stone; with it, the
    // next preset takes the light along.
    debugger.ApplySkyboxPreset(0);
    EXPECT_EQ(graphics.environment.GetLightingSky(), &stone);
    debugger.updateSkyboxEnvironment = true;
    debugger.ApplySkyboxPreset(1);
    EXPECT_EQ(graphics.environment.GetLightingSky(), &flat);
}

TEST_F(MaterialDebugger, MeasuresUnscaledFramesAndBeginsAgainAfterAnAction) {
    // Game time stands still, so a counter fed with scaled time would have nothing to measure.
    // Frames of 1/40 s last 25 ms, which makes 40 FPS.
    Clock::Current().SetTimeScale(0);
    host.SetActive(true);
    Pass(1.1, 1.0 / 40);
    EXPECT_EQ(Read("Counter"), "40.0 FPS | 25.00 ms/frame (CPU frame interval)");
    // An action drops the frames measured so far, and the one frame that Read runs is too few for
    // a new figure.
    debugger.RestoreObjects();
    EXPECT_EQ(Read("Counter"), "Collecting frame times...");
}

TEST_F(MaterialDebugger, TellsWhenThePointerIsOverIt) {
    host.SetActive(true);
    // The same point is tapped before and after the Toggle: at first it lies on the panel,
    // afterwards it no longer does, while the Toggle itself counts as UI.
    Play("tap-at 300 60");
    EXPECT_TRUE(debugger.PointerOverUI());
    Play("tap Materials/Toggle");
    EXPECT_TRUE(debugger.PointerOverUI());
    Play("tap-at 300 60");
    EXPECT_FALSE(debugger.PointerOverUI());
}

struct WaterOverlay : PanelTest {
    // The view from before is 2, unlike the 0 set on activation and the 3 and 4 picked by taps, so
    // a restored value can't be mistaken for a leftover.
    WaterOverlay() { water.SetFloat("_DebugView", 2); }
    // Asks the renderer and not the water field, because the fallback may have put copies of the
    // material into the slots.
    float GetView() const { return surface.GetSharedMaterial()->GetFloat("_DebugView"); }

    Material water{"water"}, stone;
    SceneObject& lake = CreateInactive("Lake");
    MeshRenderer& surface = AddRenderer("Surface", &lake, {&water, &stone, &water});
    WaterDebugOverlay& overlay = lake.AddComponent<WaterDebugOverlay>();
};

TEST_F(WaterOverlay, BeginsWithNormalWaterAndPutsTheFormerViewBack) {
    // The second round shows that the former view is remembered afresh and correctly, as 2 and not
    // as the 0 or 4 of the round before.
    for (int round = 0; round < 2; ++round) {
        lake.SetActive(true);
        EXPECT_EQ(GetView(), 0);
        Play("tap \"Foam Mask\"");
        EXPECT_EQ(GetView(), 4);
        lake.SetActive(false);
        EXPECT_EQ(GetView(), 2);
    }
    // Stone shares the renderer but lacks the property, and must not be given it.
    EXPECT_FALSE(stone.Has("_DebugView"));
}

TEST_F(WaterOverlay, TakesTheCopiesOfTheFallbackWhenItRefreshes) {
    lake.SetActive(true);
    auto& fallback = lake.AddComponent<WaterDepthFallback>();
    fallback.mode = WaterDepthFallback::Selection::ForceNoDepth;
    fallback.noDepthShader = "water_no_depth";
    fallback.Apply();
    Play("tap \"Shoreline Mask\"");
    // The tap reaches the copy that the renderer now wears, while the water material keeps the 0
    // it got when the overlay was activated.
    EXPECT_EQ(GetView(), 3);
    EXPECT_EQ(water.GetFloat("_DebugView"), 0);

    surface.SetSharedMaterials({&stone});
    Play("tap Refresh");
    EXPECT_EQ(Read("Materials"), "No compatible materials. Check targets and use the depth shader.");
}

TEST_F(WaterOverlay, HidesOnceSkipsTemplatesAndRestoresEachFlag) {
    // Made directly and not by SceneObject::Create, so it belongs to no scene and is the one
    // object counted as skipped.
    SceneObject templateObject;
    SceneObject &boat = SceneObject::Create("Boat"), &wreck = CreateInactive("Wreck"),
                &gull = SceneObject::Create("Gull");
    overlay.sceneObjects = {&boat, &boat, &wreck, &gull, &templateObject, nullptr};
    lake.SetActive(true);
    overlay.DisableSceneObjects();
    // A second call must not remember boat as inactive, or it would stay hidden after the restore.
    // The count stays 3, for boat, wreck and gull; the repeated boat and the null entry count
    // nowhere.
    overlay.DisableSceneObjects();
    EXPECT_EQ(Read("Status"), "Disabled: 3 | Skipped: 1 (overlay hierarchy / non-scene object)");
    EXPECT_FALSE(boat.IsActive());
    EXPECT_TRUE(templateObject.IsActiveSelf());

    // One hidden object is gone by the time of the restore, which still has to reach boat. Wreck
    // was inactive beforehand and stays so.
    gull.DestroyNow();
    overlay.SetEnabled(false);
    EXPECT_TRUE(boat.IsActive());
    EXPECT_FALSE(wreck.IsActive());
}

TEST_F(WaterOverlay, MovesOutOfAnObjectThatItHides) {
    // With a renderer on the lake, the overlay's own object is among those it hides, which would
    // switch off the overlay too.
    lake.AddComponent<MeshRenderer>();
    overlay.uiScale = 0.8f;
    lake.SetActive(true);
    Play(R"(
        tap "Foam Mask"
        tap Objects
        wait-text Status Disabled: 2
        expect-text Mode Mode: Foam Mask
    )");
    EXPECT_FALSE(overlay.IsEnabled());
    EXPECT_FALSE(lake.IsActive());
    // The overlay goes on as a new component on an object without a parent, and takes its scale
    // and the chosen view along.
    SceneObject* host = Scenes::Current().FindObject("Water Debug Overlay (Runtime)");
    ASSERT_TRUE(host && !host->GetParent());
    EXPECT_EQ(host->GetComponent<WaterDebugOverlay>()->uiScale, 0.8f);
    EXPECT_EQ(GetView(), 4);

    // What was remembered moved too: destroying the new host shows the lake again and brings back
    // view 2, not the 4 in force during the move.
    host->DestroyNow();
    EXPECT_TRUE(lake.IsActive());
    EXPECT_EQ(GetView(), 2);
}

}  // namespace
}  // namespace game

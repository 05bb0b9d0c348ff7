/*
 * Checks components that change how a scene is drawn while they are active, and that they put
 * things back afterwards. The water tests swap materials on a renderer, the shadow tests override
 * the quality in Graphics, and the light shaft tests draw a real picture and measure its
 * brightness. Most objects start inactive, so that a test can set their fields before activation
 * makes the component act. Graphics is shared state, so the tests also check what is left behind
 * in it.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "game/presentation/render/god_rays.h"
#include "game/presentation/render/scene_shadow_quality.h"
#include "game/presentation/render/water_depth_fallback.h"
#include "game/presentation/render/water_volume.h"
#include "tests/game/presentation/drawn_test.h"

namespace game {
namespace {

using testing::HasSubstr;

struct WaterFallback : GameTest {
    WaterFallback() {
        water.name = "Lake";
        water.Switch("_SHORELINE_OFF", true);
        water.SetFloat("_DeepAt", 7);
        // Water fills slots 0 and 2 with stone between them, which shows whether a swap keeps to
        // the right slots.
        surface.SetSharedMaterials({&water, &stone, &water});
        fallback.noDepthShader = "water_no_depth";
    }

    Material water{"water"}, stone;
    // Stays inactive until a test has set the mode, the shader and the device, because the
    // fallback chooses on activation.
    SceneObject& lake = CreateInactive("Lake");
    MeshRenderer& surface = SceneObject::Create("Surface", &lake).AddComponent<MeshRenderer>();
    WaterDepthFallback& fallback = lake.AddComponent<WaterDepthFallback>();
};

TEST_F(WaterFallback, IsTakenByModeDepthTexturesAndModel) {
    using enum WaterDepthFallback::Selection;
    // A blank entry must not match every model: the first case below would swap if it did.
    fallback.noDepthDeviceModels.push_back("  ");
    // In Auto, a lack of depth textures or a listed model is enough to swap. The third model
    // matches in spite of its case, its hyphen and the words around it. The forced modes overrule
    // both signs, as the last case shows by keeping the water without depth textures.
    const struct {
        WaterDepthFallback::Selection mode;
        bool hasDepth;
        const char* model;
        bool swaps;
    } cases[] = {{Auto, true, "Test phone", false},
                 {Auto, false, "Test phone", true},
                 {Auto, true, "The honor-400 LITE 5G", true},
                 {ForceNoDepth, true, "Test phone", true},
                 {ForceDepth, false, "HONOR400Lite", false}};
    for (const auto& one : cases) {
        fallback.mode = one.mode;
        Graphics::Current().hasDepthTextures = one.hasDepth;
        application->device.model = one.model;
        lake.SetActive(true);
        EXPECT_EQ(surface.GetSharedMaterial() != &water, one.swaps) << one.model << one.hasDepth;
        // Deactivation puts the water back, so the next case starts from the authored material.
        lake.SetActive(false);
    }
    EXPECT_THAT(log, HasSubstr("Water device: HONOR400Lite; API: OpenGL ES 3.0; depth format: False"));
}

TEST_F(WaterFallback, SharesOneCopyAndPutsBackOnlyItsOwnSlots) {
    fallback.mode = WaterDepthFallback::Selection::ForceNoDepth;
    // An inactive renderer below the lake has to be swapped too, or it would show the wrong water
    // once it is turned on.
    surface.GetObject().SetActive(false);
    lake.SetActive(true);
    const Ref<Material> copy = surface.GetSharedMaterial();
    EXPECT_EQ(surface.GetSharedMaterials(), (std::vector<Ref<Material>>{copy, &stone, copy}));
    EXPECT_EQ(copy->name, "Lake (No Depth Runtime)");
    EXPECT_EQ(copy->GetShader(), "water_no_depth");
    EXPECT_EQ(copy->GetFloat("_FallbackOpacity"), 0.95f);
    EXPECT_EQ(copy->GetFloat("_DeepAt"), 7);
    EXPECT_FALSE(copy->IsOn("_SHORELINE_OFF"));

    // Slot 2 is changed by someone else while the copy is in use. Deactivation restores slot 0,
    // which still holds the copy, and leaves this one alone.
    surface.SetSharedMaterial(&stone, 2);
    lake.SetActive(false);
    EXPECT_EQ(surface.GetSharedMaterials(), (std::vector<Ref<Material>>{&water, &stone, &stone}));
    // The reference turns false because the runtime copy is destroyed with the deactivation.
    EXPECT_FALSE(copy);

    ExpectError("Assign a supported No Depth water shader to WaterDepthFallback.");
    fallback.noDepthShader = "missing";
    lake.SetActive(true);
    EXPECT_EQ(surface.GetSharedMaterial(), &water);
}

TEST_F(WaterFallback, TheVolumeHangsBelowTheSurfaceAndItsWaves) {
    water.SetFloat("_Displacement_Amount", 0.6f);
    surface.GetObject().AddComponent<Water_Settings>();
    lake.GetTransform().SetPosition({5, 10, 5});
    lake.SetActive(true);
    Pass(0.1);
    const Material& volume = Content::Load<Material>("materials/Water_Volume");
    // `pos` is the middle of the volume, so its top lies at 10.2: the lake's height of 10 plus 0.2
    // for waves of 0.6. The lake's x and z of 5 are not carried over.
    EXPECT_EQ(volume.GetVector("pos"), vec4(0, 10 - volume.GetVector("bounds").y / 2 + 0.2f, 0, 0));
}

using ShadowQuality = GameTest;

TEST_F(ShadowQuality, OneComponentOverridesACopyAndPutsTheEarlierQualityBack) {
    Graphics& graphics = Graphics::Current();
    SceneObject &first = CreateInactive("First"), &second = CreateInactive("Second");
    AddAuthored<SceneShadowQuality>(first, R"({ "resolution": 512, "shadowDistance": -3, "cascadeCount": 7 })");
    AddAuthored<SceneShadowQuality>(second, R"({ "cascadeCount": 0 })");
    const auto shadows = [&] {
        const DrawingQuality& quality = graphics.GetQuality();
        return std::tuple(quality.shadowResolution, quality.shadowDistance, quality.shadowMaps);
    };
    const auto standard = shadows();
    first.SetActive(true);
    second.SetActive(true);
    // Values out of range are pulled in: a distance of -3 becomes 0 and 7 cascades become 4. The
    // second component is refused while the first is active.
    EXPECT_EQ(shadows(), std::tuple(512, 0, 4));
    EXPECT_EQ(graphics.GetQuality().name, "Standard quality (Scene Shadow Override)");
    EXPECT_THAT(log, HasSubstr("Only one SceneShadowQuality may be active at a time."));

    first.SetActive(false);
    // The refused component doesn't step in by itself. It has to be activated again, and then its
    // 0 cascades become 1.
    EXPECT_EQ(shadows(), standard);
    second.SetActive(false);
    second.SetActive(true);
    EXPECT_EQ(shadows(), std::tuple(2048, 100, 1));

    DrawingQuality other;
    graphics.qualityOverride = &other;
    // The override now belongs to someone else, so destroying the component must leave it in
    // place.
    second.DestroyNow();
    EXPECT_EQ(&graphics.GetQuality(), &other);
}

using GodRays = Drawn<GameTest>;

TEST_F(GodRays, BrightenThePictureOnlyWithActiveSettingsASunAndDepth) {
    OpenGraphics();
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.background = Camera::Background::Color;
    camera.backgroundColor = Color::Black;
    Volume& volume =
        *SceneObject::Instantiate(Content::Load<SceneObject>("effects/light_shafts")).GetComponent<Volume>();
    // The picture is black and there is no sun yet, so any brightness measured later comes from
    // the effect.
    EXPECT_EQ(DrawBrightness(), 0);

    SceneObject::Create("Sun").AddComponent<DirectionalLight>().GetTransform().SetEulerAngles({20, 180, 0});
    const float lit = DrawBrightness();
    EXPECT_GT(lit, 0.03f);

    Volume& upper = SceneObject::Create("Upper").AddComponent<Volume>();
    upper.settings = {Authored<GodRaysVolumeComponent>(R"({ "enableEffect": true, "intensity": 0 })")};
    // Half the weight of a volume with intensity 0 takes the effect halfway down, hence lit / 2.
    upper.weight = 0.5f;
    EXPECT_NEAR(DrawBrightness(), lit / 2, lit / 10);
    upper.weight = 1;
    EXPECT_EQ(DrawBrightness(), 0);
    upper.settings = {Authored<GodRaysVolumeComponent>(R"({ "enableEffect": false })")};
    EXPECT_EQ(DrawBrightness(), 0);
    // The first volume now ranks above the one that disables the effect, so its settings win
    // again.
    volume.priority = 1;
    EXPECT_NEAR(DrawBrightness(), lit, lit / 10);

    Graphics::Current().hasDepthTextures = false;
    EXPECT_EQ(DrawBrightness(), 0);
}

TEST_F(GodRays, AVolumeOverridesOnlyTheSettingsThatItNames) {
    SceneObject::Create("Lower").AddComponent<Volume>().settings = {
        Authored<GodRaysVolumeComponent>(R"({ "enableEffect": true, "intensity": 3, "samples": 500 })")};
    Volume& upper = SceneObject::Create("Upper").AddComponent<Volume>();
    upper.settings = {Authored<GodRaysVolumeComponent>(R"({ "intensity": 1, "density": 1.5 })")};
    upper.weight = 0.5f;

    const auto blended = Volume::GetBlended<GodRaysVolumeComponent>().value();
    EXPECT_TRUE(blended.IsActive());
    // The 500 samples are cut to 64. Intensity is 3 + (1 - 3) * 0.5 = 2. Density goes halfway from
    // its default of 0.5 to 1.5, which is 1. Decay is named by neither volume and keeps its
    // default.
    EXPECT_EQ(blended.samples.value, 64);
    EXPECT_FLOAT_EQ(blended.intensity, 2);
    EXPECT_FLOAT_EQ(blended.density, 1);
    EXPECT_FLOAT_EQ(blended.decay, 0.95f);
}

}  // namespace
}  // namespace game

/*
 * Checks lightning from the choice of a pattern to the light it leaves behind. Begin() writes a
 * preset and a small scene to disk and loads them. Strikes then publish their flashes in two slots
 * of global shader numbers and also brighten the sun and a screen overlay, which the helpers read
 * back after some frames. The last test works on presets alone, without a scene.
 */
#include <map>
#include <set>

#include "engine/base/files.h"
#include "engine/render/graphics.h"
#include "engine/scene/scenes.h"
#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "engine/ui/groups.h"
#include "game/presentation/storm/lightning_controller.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

// A camera 10 m above flat ground looks down at 45 degrees. Frames last a tenth of a second.
struct LightningTest : GameTest {
    // Takes the preset's fields as JSON without the outer braces, so that a test states just what
    // differs from the defaults.
    void Begin(const std::string& preset) {
        settings.content = folder.path / "content";
        Write("game_scope", R"({ "components": [ { "type": "GameScope", "_servicesInstallers": [
            { "service": "AssetsManager" }, { "service": "DataManager" } ] } ] })");
        Write("preset", R"({ "type": "LightningPreset", )" + preset + " }");
        Write("bolt", R"({ "name": "Bolt", "components": [ { "type": "VFXInstance" } ] })");
        // The names after "#" tie the controller to objects of this scene: the light beside it and
        // the child "Flash". The box has its top at y = 0 and serves as the ground.
        Write("scene", R"({ "components": [
            { "type": "LightningController", "preset": "preset", "directionalLight": "#", "flashCanvasGroup": "#Flash" },
            { "type": "DirectionalLight", "intensity": 2 },
            { "type": "BoxCollider", "center": [0, -1, 0], "size": [200, 2, 200] } ], "children": [
            { "name": "Flash", "transform": "RectTransform", "components": [ { "type": "AlphaGroup" } ] },
            { "name": "Camera", "position": [0, 10, 0], "rotation": [45, 0, 0], "components": [ { "type": "Camera" } ] }
        ] })");
        Restart();
        Start<AssetsManager, DataManager>();
        scene = &SceneObject::Instantiate(Content::Load<SceneObject>("scene"));
        lightning = scene->GetComponent<LightningController>();
    }
    void Write(const std::string& name, const std::string& text) {
        std::filesystem::create_directories(settings.content);
        ReplaceFile(settings.content / (name + ".json"), text);
    }
    void Frames(int count) { Pass(count * 0.1, 0.1); }

    static vec4 Global(const char* name, int slot) {
        // A slot takes four numbers in a row, so slot 1 begins at the fifth.
        const auto numbers = Graphics::Current().values.FindNumbers(name).subspan(slot * 4);
        return {numbers[0], numbers[1], numbers[2], numbers[3]};
    }
    static vec3 Place(int slot) { return Global("_LightningFlashPositions", slot); }
    static float Strength(int slot) { return Global("_LightningFlashColors", slot).w; }
    float Sun() const { return scene->GetComponent<DirectionalLight>()->intensity; }
    float Overlay() const { return scene->GetComponentInChildren<AlphaGroup>()->GetAlpha(); }

    SceneObject* scene = nullptr;
    LightningController* lightning = nullptr;
};

// Both flashes fade evenly within a second, and the light stands at the point of the strike.
const std::string Even = R"("environmentFlashDuration": 1, "environmentFlashCurve": { "keys": [] },
    "globalFlashDuration": 1, "globalFlashCurve": { "keys": [] }, "environmentFlashOffset": [0, 0, 0])";

TEST_F(LightningTest, FlashesFadeAndWeakenWithDistance) {
    Begin(R"("patterns": [ { )" + Even + R"(, "flashFullPowerDistance": 10, "flashZeroPowerDistance": 30 } ])");
    lightning->StrikeAt({0, 10, 20}, WorldUp);
    Frames(2);
    // After 0.2 s of 1 s the flash stands at 0.8. The strike is 20 m from the camera, so the power
    // is (30 - 20) / (30 - 10) = 0.5 and the sun and the overlay get 0.8 * 0.5 = 0.4. The flash at
    // the place itself is not weakened by distance.
    EXPECT_NEAR(Strength(0), 0.8f, 1e-4f);
    EXPECT_NEAR(Sun(), 2 + 0.4f * (5 - 2), 1e-4f);
    EXPECT_NEAR(Overlay(), 0.4f * 0.5f, 1e-4f);
    Frames(9);
    EXPECT_EQ(Strength(0), 0);
    EXPECT_EQ(Sun(), 2);

    // At 31 m the strike is beyond the zero power distance: the overlay stays dark while the flash
    // at the place still shows.
    lightning->StrikeAt({0, 10, 31}, WorldUp);
    Frames(1);
    EXPECT_GT(Strength(0), 0);
    EXPECT_EQ(Overlay(), 0);
}

TEST_F(LightningTest, AThirdStrikeTakesTheSlotThatEndsSoonerAndDisablingEndsAll) {
    Begin(R"("patterns": [ { )" + Even + " } ]");
    for (const float x : {1.f, 2.f, 3.f, 4.f, 5.f}) {
        lightning->StrikeAt({x, 0, 0}, WorldUp);
        Frames(1);
    }
    // Strikes 1 and 2 fill slots 0 and 1. Strike 3 takes slot 0, whose flash ends sooner, 4 takes
    // slot 1 and 5 takes slot 0 again.
    EXPECT_EQ(Place(0).x, 5);
    EXPECT_EQ(Place(1).x, 4);

    lightning->SetEnabled(false);
    EXPECT_EQ(Strength(0) + Strength(1) + Overlay(), 0);
    EXPECT_EQ(Sun(), 2);
}

TEST_F(LightningTest, AStormStrikesInBurstsUntilItEnds) {
    // A flash of 0.15 s is seen in one frame, so a strike is counted once.
    Begin(R"("patterns": [ { "environmentFlashDuration": 0.15 } ], "firstStrikeDelay": 0.95,
        "strikesPerBurst": [2, 2], "burstStrikeDelay": [0.25, 0.25], "strikeInterval": [60, 60])");
    const auto framesWithStrikes = [&](int count) {
        std::vector<int> frames;
        for (int frame = 1; frame <= count; ++frame) {
            Frames(1);
            if (Strength(0) > 0) frames.push_back(frame);
        }
        return frames;
    };
    EXPECT_EQ(framesWithStrikes(20), std::vector<int>{});
    lightning->SetStormActive(true, vec2(1.95f));
    // The delay of 0.25 s takes three frames, from 11 to 14. The pause of 1.95 s handed to
    // SetStormActive() replaces the preset's 60 s, so the next burst begins at 35.
    EXPECT_EQ(framesWithStrikes(36), (std::vector{11, 14, 35}));
    // The second strike of that burst is still due, at about frame 38, and must be dropped with
    // the storm.
    lightning->SetStormActive(false);
    EXPECT_EQ(framesWithStrikes(40), std::vector<int>{});
}

TEST_F(LightningTest, StrikesTheGroundThatIsSeenOrElseAheadOfTheCamera) {
    Begin(R"("patterns": [ { )" + Even + R"( } ], "viewportRangeX": [0.5, 0.5], "viewportRangeY": [0.5, 0.5],
        "minDistanceFromCamera": 12)");
    // An unknown name still strikes. The middle of the view meets the ground at z = 10, about 14.1
    // m away and thus beyond the least distance of 12.
    lightning->StrikeWithPattern("No such pattern");
    EXPECT_LT(glm::distance(Place(0), vec3(0, 0, 10)), 0.01f);

    scene->FindBelow("Camera")->GetTransform().SetRotation(Euler(90, 70, 0));  // The ground is too near now.
    lightning->Strike();
    // Looking straight down, the ground is 10 m away, less than 12, so the strike goes 30 m ahead
    // instead. The point lies along the world's z although the camera is also turned by 70
    // degrees.
    EXPECT_LT(glm::distance(Place(1), vec3(0, 0, 30)), 0.01f);
}

TEST_F(LightningTest, PlacesItsEffectAfterTheDelay) {
    Begin(R"("patterns": [ { "vfxContract": { "_assetReference": "bolt" }, "vfxDelay": 0.25, "vfxScaleRange": [3, 3],
        "vfxPositionOffset": [0, 1, 0], "alignVfxToSurfaceNormal": true } ])");
    lightning->StrikeAt({5, 0, 0}, WorldRight);
    // 0.2 s is short of the delay of 0.25 s, and 0.4 s is past it.
    Frames(2);
    EXPECT_FALSE(Scenes::Current().FindObject("Bolt"));
    Frames(2);
    const SceneObject* bolt = Scenes::Current().FindObject("Bolt");
    ASSERT_TRUE(bolt);
    // The offset is added along the world's axes, even though the effect itself is turned to the
    // surface normal.
    EXPECT_EQ(bolt->GetTransform().GetPosition(), vec3(5, 1, 0));
    EXPECT_EQ(bolt->GetTransform().GetLocalScale(), vec3(3));
    EXPECT_LT(glm::distance(bolt->GetTransform().GetRotation() * WorldUp, WorldRight), 1e-4f);
}

TEST_F(LightningTest, DrawsPatternsByWeightAndKeepsItsFieldsSane) {
    const auto preset = Authored<LightningPreset>(R"({ "strikesPerBurst": [3, 0], "viewportRangeX": [2, 0.5],
        "patterns": [ { "weight": -1 }, { "name": "Rare", "weight": 1 }, { "name": "Usual", "weight": 7 } ] })");
    std::map<std::string_view, int> drawn;
    std::set<int> bursts;
    for (int i = 0; i < 800; ++i) {
        ++drawn[preset->GetRandomPattern()->Name()];
        bursts.insert(preset->GetRandomStrikesPerBurst());
    }
    EXPECT_EQ(drawn["Lightning"], 0);
    // The negative weight counts as 0, so "Rare" has 1 of 8 parts, 12.5 % or 100 of 800 draws. The
    // tolerance of 35 is more than three times the usual spread of about 9.
    EXPECT_NEAR(drawn["Rare"], 100, 35);
    // The reversed range [3, 0] is put in order and starts at 1, since a burst needs a strike. In
    // the same way [2, 0.5] becomes 0.5 to 1.
    EXPECT_EQ(bursts, (std::set{1, 2, 3}));
    EXPECT_EQ(preset->viewportRangeX, vec2(0.5f, 1));
    EXPECT_EQ(preset->GetPattern("Rare")->ChanceLabel(), "12.5 %");

    const auto off = Authored<LightningPreset>(R"({ "patterns": [ { "name": "A", "weight": 0 }, { "weight": 0 } ] })");
    // With no weight to draw by, the first pattern is taken.
    EXPECT_EQ(off->GetRandomPattern()->Name(), "A");
}

}  // namespace
}  // namespace game

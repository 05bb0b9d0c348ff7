/*
 * Checks the fog of war, the wind and the materials of plants by the values they hand to the
 * shaders, and the fog also by its save file. The fog tests place a scout in a sample scene with
 * Begin, let time pass so that his surroundings are painted, and compare the file that SaveAndEnd
 * returns. SaveAndEnd needs a Begin before it each time, since it destroys the scene.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/render/camera.h"
#include "engine/space/rotation.h"
#include "game/presentation/atmosphere/lighting_controller.h"
#include "game/presentation/atmosphere/shader_interactions.h"
#include "game/presentation/atmosphere/weather_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "tests/game/presentation/drawn_test.h"

namespace game {
namespace {

// The sample's fog has 128 by 128 pixels, and covers 60 m around the origin.
struct FogOfWar : Drawn<GameWith<DataManager>> {
    // Four bytes for each pixel make 65536 bytes.
    static constexpr size_t Pixels = 128, FileSize = Pixels * Pixels * 4;

    void Begin(const vec3& scout) {
        scene = &SceneObject::Instantiate(Content::Load<SceneObject>("samples/fog_of_war"));
        scene->FindBelow("Scout")->GetTransform().SetPosition(scout);
        lighting = scene->GetComponentInChildren<LightingController>();
    }
    // The scene ends, which waits for the file.
    std::string SaveAndEnd() {
        lighting->Save();
        scene->DestroyNow();
        return ReadFile(LightingController::SaveFilePath());
    }
    // Takes x and z in metres and looks at the first byte of the pixel there. For (-20, 10), x
    // gives (-20 / 60 + 0.5) * 128 = 21.3 and z gives 85.3, so pixel (21, 85) begins at byte (85 *
    // 128 + 21) * 4 = 43604. The cast matters because a signed char would never be above 128.
    static bool IsRevealed(const std::string& file, const vec2& place) {
        const glm::ivec2 pixel = (place / 60.f + 0.5f) * float(Pixels);
        return uint8_t(file.at((pixel.y * Pixels + pixel.x) * 4)) > 128;
    }

    // Both are valid from Begin until the scene is destroyed.
    SceneObject* scene = nullptr;
    LightingController* lighting = nullptr;
};

TEST_F(FogOfWar, GathersWhatWasSeenAndKeepsItExactlyAcrossARestart) {
    OpenGraphics();
    Begin({-20, 0, 10});
    Pass(0.02);
    // The scout moves on, and the place he has left must stay revealed.
    scene->FindBelow("Scout")->GetTransform().SetPosition({15, 0, -20});
    Pass(0.02);
    const std::string saved = SaveAndEnd();
    ASSERT_EQ(saved.size(), FileSize);
    EXPECT_TRUE(IsRevealed(saved, {-20, 10}) && IsRevealed(saved, {15, -20}));
    // These mirror the first place in z and in x, so a flipped picture would be noticed.
    EXPECT_FALSE(IsRevealed(saved, {-20, -10}) || IsRevealed(saved, {20, 10}));

    Restart();
    // The fog ends 30 m from the origin, so from here the scout reveals nothing and the old
    // picture must come back byte for byte.
    const vec3 outside(100, 0, 0);
    Begin(outside);
    EXPECT_TRUE(SaveAndEnd() == saved) << "without a screen";
    OpenGraphics();
    Begin(outside);
    EXPECT_TRUE(SaveAndEnd() == saved) << "before the first picture";
    Begin(outside);
    Pass(0.05);
    EXPECT_TRUE(SaveAndEnd() == saved);

    Begin(outside);
    lighting->Save();
    // Clearing follows right after a save, and still no file may be left once the scene has ended.
    lighting->ClearSaveData();
    scene->DestroyNow();
    EXPECT_FALSE(std::filesystem::exists(LightingController::SaveFilePath()));
}

TEST_F(FogOfWar, AFileOfTheWrongSizeIsNotLoaded) {
    // One byte too few and one pixel too many. The files are full of 0xff, so loading one would
    // reveal everything, and without graphics the scout paints nothing himself.
    for (const size_t size : {FileSize - 1, FileSize + 4}) {
        ReplaceFile(LightingController::SaveFilePath(), std::string(size, '\xff'));
        Begin(vec3(0));
        EXPECT_TRUE(SaveAndEnd() == std::string(FileSize, 0)) << size;
    }
}

TEST_F(FogOfWar, TellsTheShadersAndPaintsEachMainCamera) {
    Begin(vec3(0));
    const ShaderValues& globals = Graphics::Current().values;
    EXPECT_EQ(globals.GetFloat("_FogOfWarEnable"), 1);
    // The corner of the covered square, 30 m from the origin on both axes, and its side of 60 m.
    EXPECT_EQ(globals.GetVector("_FogOfWarParams"), vec4(-30, -30, 0, 60));
    EXPECT_EQ(globals.GetVector("_ColorCorrectionParams"), vec4(0.8f, 1.15f, 1, 1.15f));
    EXPECT_EQ(Camera::GetMain()->backgroundColor, lighting->FogColor());
    Camera& later = SceneObject::Create("Later").AddComponent<Camera>();
    // The camera is registered after the fog has begun and must get its colour at once, without a
    // frame in between.
    Get<DataManager>().SetData("Main Camera", &later);
    EXPECT_EQ(later.backgroundColor, lighting->FogColor());
    lighting->SetEnabled(false);
    EXPECT_EQ(globals.GetFloat("_FogOfWarEnable"), 0);
}

using Plants = GameTest;

TEST_F(Plants, TheWindIsPushedWhenItIsCreatedAndWhenItTurns) {
    auto& weather = SceneObject::Create("Wind").AddComponent<WeatherController>();
    const ShaderValues& globals = Graphics::Current().values;
    EXPECT_EQ(globals.GetVector("_wind_swing"), vec4(0.2f, 0.5f, 1, 0.75f));
    EXPECT_EQ(globals.GetVector("_wind_wiggle"), vec4(0.025f, 0.1f, 1.75f, 0));
    // Neither a new speed nor a turn as small as 0.0004 is pushed: _wind_dir keeps its 5. The turn
    // to 0.001 is enough, and brings the 9 along.
    weather.speed = 9;
    weather.GetTransform().SetRotation(Euler(0, 0.0004f, 0));
    Pass(0.1);
    EXPECT_EQ(globals.GetVector("_wind_dir"), vec4(0, 0, 1, 5));
    weather.GetTransform().SetRotation(Euler(0, 0.001f, 0));
    Pass(0.1);
    EXPECT_EQ(globals.GetVector("_wind_dir").w, 9);
}

TEST_F(Plants, ASubjectSetsUpMaterialsOfItsOwn) {
    const struct {
        const char* fields;
        bool interacts, squashes, hasWind;
        // The crown's centre is 2.5 above the plant and half a cube adds 0.5, which makes 3. The
        // multiplier of 2 brings the squashed plant to 1.5.
        float height;
    } cases[] = {{R"({ "interactType": "Squash", "multiplier": 2 })", true, true, true, 1.5f},
                 {R"({ "interactType": "Push" })", true, false, true, 3},
                 {R"({ "windInfluence": false })", false, false, false, 3}};
    Material shared;
    for (const auto& one : cases) {
        // Inactive until the crown and the authored fields are in place, because the subject sets
        // up the materials when it becomes active.
        SceneObject& plant = CreateInactive("Plant");
        plant.GetTransform().SetPosition({4, 1, 2});
        auto& crown = SceneObject::Create("Crown", &plant).AddComponent<MeshRenderer>();
        crown.GetTransform().SetLocalPosition({0, 2.5f, 0});
        crown.SetMesh(&Graphics::Current().GetCube());
        crown.SetSharedMaterial(&shared);
        AddAuthored<ShaderInteractionSubject>(plant, one.fields);
        plant.SetActive(true);
        const Material& own = *crown.GetSharedMaterial();
        EXPECT_EQ(std::tuple(own.IsOn("_INTERACTABLE"), own.IsOn("_SQUASHING"), own.IsOn("_WIND_INFLUENCE")),
                  std::tuple(one.interacts, one.squashes, one.hasWind))
            << one.fields;
        EXPECT_EQ(own.GetVector("_Pivot"), vec4(4, 1, 2, one.height)) << one.fields;
    }
    // The shared material must stay as it was, or plants would overwrite each other's pivot.
    EXPECT_FALSE(shared.Has("_Pivot"));
}

}  // namespace
}  // namespace game

/*
 * Renders small scenes all the way from scene object to window and compares single pixels with the
 * colours they must have. A test adds boxes, cameras, lights or handlers to the fixture, calls
 * Frame and reads the result through At, TakePicture or ReadBack. Samples sit well inside or
 * outside the projected shapes, so exact colours can be compared wherever nothing is blended or
 * lit.
 */
#include "tests/engine/render/drawing_test.h"

#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/decal.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/render/ui_batch.h"
#include "engine/scene/scenes.h"
#include "engine/space/rotation.h"
#include "engine/ui/sprite.h"
#include "tests/engine/render/phone_gpu.h"

namespace engine {
namespace {

TEST_F(Drawing, ShowsWhatIsNearerWhereItIs) {
    // Created from near to far at the same x and y: without a depth test the green box, drawn
    // later, could cover the red one.
    AddBox({0.5f, 0.5f, 3}, Color{1, 0, 0, 1});
    AddBox({0.5f, 0.5f, 5}, Color{0, 1, 0, 1});
    AddBox({-1, -1, 4}, Color{0, 0, 1, 1}).GetObject().SetLayer(3);
    application.Frame();
    EXPECT_EQ(At(40, 40), Red);
    EXPECT_EQ(At(17, 17), Blue);
    EXPECT_EQ(At(17, 47), Black);

    camera.layers = 1u << 3;
    application.Frame();
    EXPECT_EQ(At(40, 40), Black);
    EXPECT_EQ(At(17, 17), Blue);
}

TEST_F(Drawing, LeavesTheSidesOfAWideWindowDark) {
    // Red over the whole window first: a side strip that the frame left untouched would still be
    // red.
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    AddBox({0, 0, 1}, Color::White);
    application.Frame();
    EXPECT_EQ(At(0, 32), ColorBytes());
    // The square of 64 sits in the middle of 100 columns, from 18 to 81, so 17 and 82 are the dark
    // columns right beside it. These are window coordinates, unlike those of At.
    for (const int x : {0, 17, 82, 99}) {
        ColorBytes pixel;
        glReadPixels(x, 32, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
        EXPECT_EQ(pixel, Black) << x;
    }
}

TEST_F(Drawing, ClosingLeavesNothingInTheContextAndOpeningDrawsAgain) {
    constexpr GLuint MostNames = 1000;
    AddBox({0, 0, 3}, Color{1, 0, 0, 1});
    application.Frame();
    graphics.Close();
    for (GLuint name = 1; name < MostNames; ++name)
        ASSERT_FALSE(glIsTexture(name) || glIsBuffer(name) || glIsRenderbuffer(name) || glIsFramebuffer(name)) << name;

    graphics.Open();
    application.Frame();
    EXPECT_EQ(At(32, 32), Red);
}

TEST_F(Drawing, FollowsChangesOfMeshAndTexture) {
    Texture texture(2, 1);
    texture.filter = Texture::Filter::Nearest;
    texture.SetPixel(0, 0, Red);
    texture.SetPixel(1, 0, Green);
    unlit.SetTexture("_MainTex", &texture);
    AddBox({0, 0, 2}, Color::White);
    application.Frame();
    EXPECT_EQ(At(24, 32), Red);
    EXPECT_EQ(At(40, 32), Green);

    texture.SetPixel(0, 0, Blue);
    // Half a unit to the left puts the cube's right side on the middle of the picture: pixel 40
    // falls outside, and pixel 24 now shows the second texel.
    for (vec3& position : cube.Edit().positions) position.x -= 0.5f;
    application.Frame();
    EXPECT_EQ(At(5, 32), Blue);
    EXPECT_EQ(At(24, 32), Green);
    EXPECT_EQ(At(40, 32), Black);
}

TEST_F(Drawing, MixesTransparentThingsFromFarToNear) {
    unlit.blend = Blend::Alpha;
    // The near box comes first, so drawing in order of creation could let the opaque green cover
    // the red. Red at half strength over green gives about 255 * 0.5 in both channels.
    AddBox({0, 0, 3}, Color{1, 0, 0, 0.5f});
    AddBox({0, 0, 6}, Color{0, 1, 0, 1});
    application.Frame();
    const ColorBytes mixed = At(32, 32);
    EXPECT_NEAR(mixed.r, 128, 2);
    EXPECT_NEAR(mixed.g, 127, 2);
}

TEST_F(Drawing, CastsShadows) {
    Material lit("lit");
    Mesh ground(MeshShape{.kind = "plane", .size = {20, 0, 20}}.Build());
    MeshRenderer& floor = SceneObject::Create("floor").AddComponent<MeshRenderer>();
    floor.SetMesh(&ground);
    floor.SetSharedMaterial(&lit);
    floor.castsShadow = false;
    DirectionalLight& sun = SceneObject::Create("sun").AddComponent<DirectionalLight>();
    sun.GetTransform().SetRotation(Euler(45, 90, 0));
    camera.GetTransform().SetPositionAndRotation({0, 10, 0}, Euler(90, 0, 0));
    // The box floats 2 above the ground and the light falls at 45 degrees, so the middle of the
    // shadow lies 2 to the right of the box, where pixel 43 looks.
    AddBox({0, 2, 0}, Color{0, 0, 1, 1});
    application.Frame();
    const ColorBytes shadow = At(43, 32), light = At(20, 32);  // the sun shines to the right
    EXPECT_LT(shadow.g + 60, light.g);
    EXPECT_EQ(At(32, 32), Blue);
}

// Near and far things have a shadow map each, and both maps hold this ground.
TEST_F(Drawing, ShadowsOfNearAndFarThingsFallSideBySide) {
    graphics.quality.shadowResolution = 256;
    Material lit("lit");
    Mesh ground(MeshShape{.kind = "plane", .size = {60, 0, 60}}.Build());
    MeshRenderer& floor = SceneObject::Create("floor").AddComponent<MeshRenderer>();
    floor.SetMesh(&ground);
    floor.SetSharedMaterial(&lit);
    floor.castsShadow = false;
    SceneObject::Create("sun").AddComponent<DirectionalLight>().GetTransform().SetRotation(Euler(30, 180, 0));
    camera.GetTransform().SetPositionAndRotation({0, 5, -2}, Euler(51.3f, 0, 0));
    for (const float x : {-2.0f, 2.0f}) AddBox({x, 2, 3}, Color::White).GetTransform().SetLocalScale({1, 4, 1});
    for (const float x : {0.0f, 6.0f}) AddBox({x, 4, 14}, Color::White).GetTransform().SetLocalScale({1.5f, 8, 1});
    // The middle row meets the ground at z = -2 + 5 / tan(51.3) = 2. The light comes from behind
    // the pillars at 30 degrees and stretches their shadows to 1.73 times their height, so near
    // and far ones both reach this row: a far one at x 0, a near one at x 2, with lit ground
    // between them at pixel 42.
    application.Frame();
    const int far = At(32, 32).g, light = At(42, 32).g, near = At(49, 32).g;
    EXPECT_LT(far + 40, light);
    EXPECT_LT(near + 40, light);
}

TEST_F(Drawing, LooksAlikeWithHalvesOnAPhone) {
    Material lit("lit");
    // A half near 1000 has steps of 0.5, so land that reaches 1000 units away under fog would show
    // lost precision.
    Mesh land(MeshShape{.kind = "plane", .size = {2000, 0, 2000}, .color = {0.4f, 0.6f, 0.3f, 1}}.Build());
    MeshRenderer& floor = SceneObject::Create("floor").AddComponent<MeshRenderer>();
    floor.SetMesh(&land);
    floor.SetSharedMaterial(&lit);
    AddBox({0, 1, 6}, Color::White).SetSharedMaterial(&lit);
    SceneObject::Create("sun").AddComponent<DirectionalLight>().GetTransform().SetRotation(Euler(40, 60, 0));
    camera.GetTransform().SetPositionAndRotation({0, 3, 0}, Euler(10, 0, 0));
    graphics.environment.hasFog = true;
    graphics.environment.fogDensity = 0.002f;
    application.Frame();
    const std::unique_ptr<Texture> whole = graphics.TakePicture();

    const PhoneGpu phone;
    // What was set up under the old driver name must go, or the second picture would be drawn with
    // the same shaders as the first.
    graphics.Close();
    graphics.Open();
    application.Frame();
    const std::unique_ptr<Texture> half = graphics.TakePicture();
    int most = 0;
    for (size_t i = 0; i < whole->GetPixels().size(); ++i)
        most = std::max(most, std::abs(whole->GetPixels()[i] - half->GetPixels()[i]));
    // Two equal pictures would mean that halves were never used, and the limit below would prove
    // nothing.
    EXPECT_GT(most, 0);
    EXPECT_LE(most, 4);
}

TEST_F(Drawing, MovesSkinWithItsBones) {
    Mesh skin(MeshShape{}.Build());
    MeshData& data = skin.Edit();
    // With an identity bind pose the vertices move exactly as the bone does; body itself stays at
    // the origin, so bounds around (1, 0, 4) can come only from the bone.
    data.bindPoses.assign(1, mat4(1));
    data.weights.resize(data.positions.size());
    data.blendShapes.push_back({"wide", {}, {}});
    // Adding 4x to x makes the cube five times as wide at full weight: around the bone at x 1 it
    // then reaches from -1.5 to 3.5 and covers the middle of the picture.
    for (const vec3& position : data.positions) data.blendShapes[0].positions.push_back({position.x * 4, 0, 0});

    SceneObject& bone = SceneObject::Create("bone");
    bone.GetTransform().SetPosition({1, 0, 4});
    SkinnedMeshRenderer& body = SceneObject::Create("body").AddComponent<SkinnedMeshRenderer>();
    body.SetMesh(&skin);
    body.SetBones({&bone.GetTransform()});
    body.SetSharedMaterial(&unlit);
    EXPECT_EQ(body.GetBounds().Center(), vec3(1, 0, 4));
    application.Frame();
    EXPECT_EQ(At(46, 32), ColorBytes());
    EXPECT_EQ(At(32, 32), Black);

    body.SetBlendShape("wide", 100);
    application.Frame();
    EXPECT_EQ(At(32, 32), ColorBytes());
}

TEST_F(Drawing, DrawsIntoTexturesThatCanBeReadAndShown) {
    RenderTexture picture(16, 16, {.samples = 4});
    Camera& second = SceneObject::Create("second").AddComponent<Camera>();
    second.SetEnabled(false);  // drawn on demand
    second.target = &picture;
    second.background = Camera::Background::Color;
    second.backgroundColor = Color{0, 1, 0, 1};
    second.Draw();
    graphics.ReadBack(picture);
    EXPECT_EQ(picture.GetPixel(8, 8), Green);

    UiBatch batch;
    // The clip ends at x 20 while the rectangle reaches 30, so column 12 shows the picture and
    // column 25 does not.
    batch.AddRectangle({&picture, nullptr, {{0, 0}, {20, 64}}}, {10, 10}, {30, 30}, {0, 0}, {1, 1}, {});
    // The handler holds batch by reference, so batch is declared first and outlives the
    // subscription.
    const Subscription overlay = graphics.OnOverlay.Subscribe([&] { graphics.Draw(batch); });
    application.Frame();
    EXPECT_EQ(At(12, 12), Green);
    EXPECT_EQ(At(25, 12), Black);  // cut off
    EXPECT_EQ(At(12, 8), Black);
}

// A figure before nothing, shown on a screen: its soft border must not bring the background along.
TEST_F(Drawing, ShowsCutOutThingsOverOthers) {
    unlit.blend = Blend::Alpha;
    AddBox({0, 0, 3}, Color{1, 0, 0, 0.5f});
    RenderTexture picture(16, 16);
    camera.target = &picture;
    // Alpha 0 makes the background invisible, yet its blue would leak into the result if
    // half-covered pixels were mixed with it.
    camera.backgroundColor = Color{0, 0, 1, 0};

    UiBatch batch;
    batch.AddRectangle({}, {0, 0}, {64, 64}, {0, 0}, {1, 1}, Color{0, 1, 0, 1});
    batch.AddRectangle({&picture, nullptr, {}}, {0, 0}, {64, 64}, {0, 0}, {1, 1}, {});
    const Subscription overlay = graphics.OnOverlay.Subscribe([&] { graphics.Draw(batch); });
    application.Frame();
    EXPECT_EQ(At(4, 4), Green);
    EXPECT_NEAR(At(32, 32).r, 128, 2);
    EXPECT_NEAR(At(32, 32).g, 128, 2);
    EXPECT_EQ(At(32, 32).b, 0);
}

// Both have a transparent edge, and on their page lie beside a picture that has none.
TEST_F(Drawing, ShowsNothingOfTheNeighboursOfASmallSprite) {
    camera.backgroundColor = Color::White;
    for (const char* name : {"cases/common_closed", "cases/rare_closed"}) {
        const Sprite& sprite = *Sprites::Find(name);
        // At a sixth of its size, one pixel spans about six sprite units each way, so filtering at
        // the border could reach the neighbour on the page.
        const vec2 from(10), to = from + sprite.GetSize() / 6.0f;
        UiBatch batch;
        batch.AddRectangle({sprite.GetTexture(), nullptr, {}}, from, to, sprite.GetUv().min, sprite.GetUv().max, {});
        const Subscription overlay = graphics.OnOverlay.Subscribe([&] { graphics.Draw(batch); });
        application.Frame();
        const std::unique_ptr<Texture> picture = graphics.TakePicture();
        EXPECT_NE(picture->GetPixel(30, 30), ColorBytes()) << name;
        for (int i = 10; i < 48; ++i) {
            EXPECT_EQ(picture->GetPixel(i, 10), ColorBytes()) << name << ", below, " << i;
            EXPECT_EQ(picture->GetPixel(10, i), ColorBytes()) << name << ", on the left, " << i;
        }
    }
}

TEST_F(Drawing, LetsLaterPassesUseThePicture) {
    AddBox({0, 0, 3}, Color{1, 0, 0, 1});
    camera.needsDepth = true;
    RenderTexture copy(64, 64, {.hasDepth = false}), second(8, 8, {.hasDepth = false});
    const Subscription later = graphics.OnBeforeEffects.Subscribe([&](Camera&) {
        // The copies come before the extra draw: pixel 7 of the small one covers columns 56 to 63,
        // where the white cube will be, and must not show it.
        graphics.CopyPicture(copy);
        graphics.Copy(copy, second);
        graphics.Draw(cube, glm::translate(mat4(1), vec3(1, 0, 3)), unlit);  // white, beside it
    });
    application.Frame();
    graphics.ReadBack(second);
    EXPECT_EQ(second.GetPixel(4, 4), Red);
    EXPECT_EQ(second.GetPixel(7, 4).r, 0);
    EXPECT_EQ(At(32, 32), Red);
    EXPECT_EQ(At(52, 32), ColorBytes());
}

// The light that shows a hidden opponent is drawn on the screen itself.
TEST_F(Drawing, LightsAFigureWhereItIs) {
    Texture silhouette(2, 1);
    silhouette.filter = Texture::Filter::Nearest;
    silhouette.SetPixel(0, 0, {255, 255, 255});
    silhouette.SetPixel(1, 0, Black);
    Material light("aura");
    light.blend = Blend::Weighted;
    light.testsDepth = false;
    light.SetTexture("_MainTex", &silhouette);
    light.SetFloat("_AuraIntensity", 1);
    // The cube, ten units wide around z 6, has its front at z 1 and fills the view, so the border
    // between the two texels falls on the middle, between the samples at 20 and 60.
    const mat4 everywhere = glm::translate(mat4(1), vec3(0, 0, 6)) * glm::scale(mat4(1), vec3(10));
    const Subscription later =
        graphics.OnAfterCamera.Subscribe([&](Camera&) { graphics.Draw(cube, everywhere, light); });
    application.Frame();
    EXPECT_GT(At(20, 32).g, 200);
    EXPECT_LT(At(60, 32).g, 50);
}

TEST_F(Drawing, ThrowsDecalsOntoWhatIsThere) {
    AddBox({0, 0, 4}, Color::White);
    Material paint("decal");
    paint.SetColor("_Color", Color{1, 0, 0, 1});
    Decal& decal = SceneObject::Create("decal").AddComponent<Decal>();
    decal.SetSharedMaterial(&paint);
    decal.GetTransform().SetPosition({0.25f, 0, 3.5f});  // reaches over the box's right half and beyond
    decal.GetTransform().SetLocalScale({0.5f, 2, 0.5f});
    application.Frame();
    EXPECT_EQ(At(36, 32), Red);
    EXPECT_EQ(At(28, 32), ColorBytes());
    EXPECT_EQ(At(36, 50), Black);
}

TEST_F(Drawing, LogsABrokenShaderOnceAndDrawsTheRest) {
    std::vector<LogMessage> messages;
    // Replaces the fixture's listener, which would fail the test on the very error that is
    // expected here.
    listener = application.log->Listen([&](const LogMessage& message) { messages.push_back(message); });
    Material broken("unlit");
    broken.Switch("vec4", true);  // Defined as nothing, the word is missing wherever the shader needs it.
    AddBox({0, 0, 2}, Color::White).SetSharedMaterial(&broken);
    AddBox({0, 0, 4}, Color{1, 0, 0, 1});
    application.Frame();
    application.Frame();
    EXPECT_EQ(At(32, 32), Red);
    std::erase_if(messages, [](const LogMessage& one) { return !one.text.starts_with("[Drawing] shader \"unlit\""); });
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0].level, LogLevel::Error);
    // The listener writes to the local messages, which end with this body, while the fixture
    // closes the graphics only afterwards.
    listener.reset();
}

TEST_F(Drawing, HasShadersThatWork) {
    // Nothing is compared here: a shader that does not compile logs a message, and the fixture's
    // listener turns that into a failure.
    for (const char* shader : {"lit", "unlit", "particle", "water"}) {
        for (const char* name : {"", "CUTOUT", "FLAT", "NO_FOG", "ROUND", "SMOKE", "GROUND"}) {
            Material material(shader);
            if (*name) material.Switch(name, true);
            MeshRenderer& box = AddBox({0, 0, 3}, Color::White);
            box.SetSharedMaterial(&material);
            application.Frame();
            // The material ends with this round, so the box that points to it must be gone at
            // once.
            box.GetObject().DestroyNow();
        }
    }
    camera.background = Camera::Background::Sky;
    graphics.quality.glow = 1;
    application.Frame();
}

}  // namespace
}  // namespace engine

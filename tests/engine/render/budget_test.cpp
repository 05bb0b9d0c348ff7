// What keeps a picture cheap, and what is left out where it can't be drawn.
#include "engine/base/serializer.h"
#include "engine/render/decal.h"
#include "engine/render/scenery.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/render/soft_mesh.h"
#include "engine/render/ui_batch.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "tests/engine/render/drawing_test.h"

namespace engine {
namespace {

// Puts red balls below one Scenery object and counts the draw calls and triangles of a frame. A
// test usually checks both the count and a few pixels, since saving calls is worth nothing if the
// picture changes.
struct Budget : Drawing {
    Budget() {
        ReadJson(R"({ "shapes": [ { "kind": "sphere", "color": [1, 0, 0, 1] } ] })", ball);
        scenery.AddComponent<Scenery>();
    }

    // Balls share one mesh and one material, which lets scenery merge them. A test that needs a
    // ball to differ changes the returned renderer.
    MeshRenderer& AddBall(const vec3& position) {
        MeshRenderer& renderer = SceneObject::Create("ball", &scenery).AddComponent<MeshRenderer>();
        renderer.GetTransform().SetPosition(position);
        renderer.SetMesh(&ball);
        renderer.SetSharedMaterial(&unlit);
        return renderer;
    }
    // The triangles of each call that draws a renderer in the next frame.
    std::vector<int> DrawWorld(bool inShadows = false) {
        // Runs a whole frame, so changes made before the call are in the picture that At() reads
        // afterwards. The size of the result is the number of calls. Calls without a renderer are
        // left out, and shadow calls are given only when asked for.
        application.Frame();
        std::vector<int> triangles;
        for (const DrawCall& call : graphics.GetCounts().calls)
            if (call.renderer && call.isShadow == inShadows) triangles.push_back(call.triangles);
        return triangles;
    }

    ShapeMesh ball;
    SceneObject& scenery = SceneObject::Create("scenery");
};

TEST_F(Budget, SceneryIsOneCallOfWhatIsSeenAndCoarserWhenFar) {
    MeshRenderer& left = AddBall({-0.6f, 0, 2});
    AddBall({0.6f, 0, 2});
    AddBall({0, 0, -5});
    // So high that no coarser level is chosen, which makes the count exact: two balls in view, and
    // none for the one at z = -5.
    graphics.quality.detail = 1e6f;
    const int whole = int(ball.GetData().CountTriangles());
    EXPECT_EQ(DrawWorld(), std::vector{2 * whole});
    EXPECT_EQ(At(15, 32), Red);

    left.SetEnabled(false);
    // Switching one ball off must take its triangles out of the shared call and not just hide the
    // whole call.
    EXPECT_EQ(DrawWorld(), std::vector{whole});
    EXPECT_EQ(At(15, 32), Black);

    graphics.quality.detail = 1000;
    camera.GetTransform().SetPosition({0, 0, -4});
    // From z = -4 only the ball at z = 2 is in front of the camera. From -80 both remaining balls
    // are, and even so together they must need less than a quarter of its triangles.
    const int near = DrawWorld().at(0);
    camera.GetTransform().SetPosition({0, 0, -80});
    EXPECT_LT(DrawWorld().at(0), near / 4);
    camera.fieldOfView = 2;  // A scope brings the detail back.
    EXPECT_GT(DrawWorld().at(0), near);
}

// Near things come first, so that the depth they leave spares the pixels behind them: the box at
// 2, the ball at 4, the land at 6.
TEST_F(Budget, WhatHidesOthersIsDrawnBeforeThem) {
    Material land = unlit;
    land.order = 1;
    AddBall({0, 0, 6}).SetSharedMaterial(&land);
    AddBall({0, 0, 4});
    AddBox({0, 0, 2}, Color::White);
    application.Frame();
    std::vector<std::string> drawn;
    // Both balls' objects are named ball, so the land is told by its material.
    for (const DrawCall& call : graphics.GetCounts().calls)
        if (call.renderer)
            drawn.push_back(call.material.Get() == &land ? "land" : call.renderer->GetObject().GetName());
    EXPECT_EQ(drawn, (std::vector<std::string>{"box", "ball", "land"}));
}

TEST_F(Budget, MergedRenderersStillMoveAndTakeOtherMaterialsAndValues) {
    MeshRenderer &moved = AddBall({-1, 0, 3}), &changed = AddBall({0, 0, 3}), &tinted = AddBall({1, 0, 3});
    // Makes sure that the three are merged first. Otherwise the changes below would prove nothing
    // about leaving a merged call.
    ASSERT_EQ(DrawWorld().size(), 1u);
    Material dark = unlit;
    dark.SetColor("_Color", {0.4f, 0, 0, 1});
    moved.GetTransform().SetPosition({-1, 1, 3});
    changed.SetSharedMaterial(&dark);
    tinted.GetValues().SetColor("_Color", {0.2f, 0, 0, 1});
    // A move, another material and a value of its own must each take a ball out of the shared
    // call, which leaves three.
    EXPECT_EQ(DrawWorld().size(), 3u);
    // The old place must be empty: a merged copy left behind would still be red here. One up, at
    // pixel row 50, the ball shows again.
    EXPECT_EQ(At(13, 32), Black);
    EXPECT_EQ(At(13, 50), Red);
    // 0.4 of 255 is 102, and the 0.2 of the tinted ball is 51.
    EXPECT_EQ(At(32, 32), ColorBytes(102, 0, 0));
    EXPECT_EQ(At(50, 32), ColorBytes(51, 0, 0));
}

TEST_F(Budget, PartsOnTheSameBonesAreOneCallWhileTheyLookAlike) {
    MeshData data = cube.GetData();
    data.weights.resize(data.positions.size());
    data.bindPoses = {mat4(1)};
    Mesh skin(data);
    Transform& bone = SceneObject::Create("bone").GetTransform();
    bone.SetPosition({0, 0, 3});
    std::vector<SkinnedMeshRenderer*> parts;
    for (int i = 0; i < 3; ++i) {
        parts.push_back(&SceneObject::Create("part").AddComponent<SkinnedMeshRenderer>());
        parts[i]->SetMesh(&skin);
        parts[i]->SetBones({&bone});
        parts[i]->SetSharedMaterial(&unlit);
        parts[i]->GetValues().SetColor("_Color", {0, 1, 0, 1});
    }
    SceneObject::Create("sun").AddComponent<DirectionalLight>().GetTransform().SetEulerAngles({60, 0, 0});
    // Three cubes of 12 triangles each in a single call, as mesh, bones, material and values are
    // equal.
    EXPECT_EQ(DrawWorld(), std::vector{36});
    EXPECT_EQ(At(32, 32), Green);
    parts[1]->GetValues().SetColor("_Color", {0, 0, 1, 1});
    // The blue part needs a call of its own, while the other two still share one.
    EXPECT_EQ(DrawWorld().size(), 2u);
    // Colour makes no difference in a shadow map, so there all three stay together.
    EXPECT_EQ(DrawWorld(true), std::vector{36});
}

// Transparent things must be drawn from far to near, so only those that follow each other in that
// order can join. The one in the middle with another material separates the two around it, which
// gives three calls.
TEST_F(Budget, TransparentMeshesShareACallUnlessSomethingLiesBetweenThem) {
    unlit.blend = Blend::Alpha;
    // A copy that looks the same but is another material, so the calls change and the pixel must
    // not.
    Material other = unlit;
    // The renderers keep pointers to these meshes. A deque leaves its elements in place when it
    // grows, while a vector would move them.
    std::deque<Mesh> meshes;
    std::vector<MeshRenderer*> puffs;
    for (const float distance : {3.f, 5.f, 7.f}) {
        const Color color = distance == 3 ? Color{0, 0, 1, 0.5f} : Color{1, 0, 0, 1};
        puffs.push_back(&AddBox(vec3(0), Color::White));
        // The distance is built into the mesh and every object stays at the origin, so sorting has
        // to go by where the meshes lie and not by the objects' positions.
        puffs.back()->SetMesh(&meshes.emplace_back(MeshShape{.position = {0, 0, distance}, .color = color}.Build()));
    }
    EXPECT_EQ(DrawWorld(), std::vector{36});
    const ColorBytes joined = At(32, 32);
    puffs[1]->SetSharedMaterial(&other);
    EXPECT_EQ(DrawWorld().size(), 3u);
    EXPECT_EQ(At(32, 32), joined);
}

TEST_F(Budget, SmallLooseThingsShareACallAndKeepTheirPlaces) {
    ReadJson(R"({ "shapes": [ { "color": [1, 0, 0, 1] } ] })", ball);
    // Without the parent they no longer belong to the scenery, so the sharing has to come from
    // elsewhere.
    for (const float x : {-1.5f, 1.5f}) AddBall({x, 0, 5}).GetObject().SetParent(nullptr);
    // Two boxes of 12 triangles each. The black middle pixel below shows that each one kept its
    // own place.
    EXPECT_EQ(DrawWorld(), std::vector{24});
    EXPECT_EQ(At(15, 32), Red);
    EXPECT_EQ(At(32, 32), Black);
    EXPECT_EQ(At(49, 32), Red);
}

TEST_F(Budget, EachCasterIsDrawnIntoOneShadowMap) {
    SceneObject::Create("sun").AddComponent<DirectionalLight>().GetTransform().SetEulerAngles({20, 0, 0});
    // From very near to far away, and wider with distance. A caster drawn into more than one map
    // would raise the count above 5.
    for (const float distance : {2.f, 6.f, 15.f, 40.f, 120.f})
        AddBox({0, 0, distance}, Color::White).GetTransform().SetLocalScale({distance, 3, 1});
    EXPECT_EQ(DrawWorld(true).size(), 5u);
}

TEST_F(Budget, NoWorldIsDrawnBehindAnOpaqueScreenOrUnderAnotherCamerasPicture) {
    AddBall({0, 0, 3});
    SceneObject& screen = SceneObject::Create("screen");
    screen.AddComponent<Canvas>();
    Image& cover = SceneObject::Create("cover", &screen).AddComponent<Image>();
    const struct {
        float alpha, size, turn;
        size_t calls;
    } cases[] = {{1, 1920, 0, 0}, {0.99f, 1920, 0, 1}, {1, 1800, 0, 1}, {1, 2000, 45, 1}, {1, 3000, 45, 0}};
    for (const auto& one : cases) {
        cover.SetAlpha(one.alpha);
        cover.GetRect().SetSizeDelta(vec2(one.size)).SetLocalEulerAngles({0, 0, one.turn});
        EXPECT_EQ(DrawWorld().size(), one.calls) << one.alpha << " " << one.size << " " << one.turn;
    }
    cover.SetAlpha(0);
    application.Frame();
    // Counts all calls here, not just those with a renderer, to compare an invisible cover with no
    // screen at all.
    const size_t calls = graphics.GetCounts().calls.size();
    screen.SetActive(false);
    application.Frame();
    EXPECT_EQ(graphics.GetCounts().calls.size(), calls);  // Without any alpha, it cost nothing.

    Camera& second = SceneObject::Create("second").AddComponent<Camera>();
    // The second camera paints over the whole picture of the first, so the world is drawn for the
    // second only. With a Depth background the first picture stays visible and both are needed.
    EXPECT_EQ(DrawWorld().size(), 1u);
    second.background = Camera::Background::Depth;
    EXPECT_EQ(DrawWorld().size(), 2u);
}

TEST_F(Budget, PiecesOfAScreenShareACallAndKeepTheirTextures) {
    const ColorBytes colors[] = {Red, Green, Blue, {255, 255, 0}, {0, 255, 255}, {255, 0, 255}};
    std::vector<std::unique_ptr<Texture>> textures;
    UiBatch batch;
    for (int i = 0; i < 6; ++i) {
        textures.emplace_back(std::make_unique<Texture>(1, 1))->SetPixel(0, 0, colors[i]);
        // Textured and plain rectangles alternate, so joining them means reaching past the one in
        // between. The plain row has the colours in reverse, which would show any mix-up of
        // textures and colours.
        batch.AddRectangle({textures[i].get(), {}, {}}, {i * 10, 0}, {i * 10 + 10, 10}, {0, 0}, {1, 1}, {});
        batch.AddRectangle({}, {i * 10, 10}, {i * 10 + 10, 20}, {0, 0}, {1, 1}, colors[5 - i]);
    }
    application.Frame();
    const size_t without = graphics.GetCounts().calls.size();
    // Draws the batch in each frame as long as the subscription lives. The frame before it gives
    // the count to compare with.
    const Subscription overlay = graphics.OnOverlay.Subscribe([&] { graphics.Draw(batch); });
    application.Frame();
    // Twelve rectangles with six textures may cost only two calls more.
    EXPECT_EQ(graphics.GetCounts().calls.size(), without + 2);
    for (int i = 0; i < 6; ++i) {
        EXPECT_EQ(At(i * 10 + 5, 5), colors[i]) << i;
        EXPECT_EQ(At(i * 10 + 5, 15), colors[5 - i]) << i;
    }
}

// First checks that decal and water do show, or their absence afterwards would prove nothing.
TEST_F(Budget, WhatReadsDepthIsLeftOutWithoutDepthTextures) {
    AddBox({0, 0, 3}, {1, 0, 0, 1});
    Material paint("decal"), water("water");
    paint.SetColor("_Color", {0, 1, 0, 1});
    Decal& decal = SceneObject::Create("decal").AddComponent<Decal>();
    decal.SetSharedMaterial(&paint);
    decal.GetTransform().SetPosition({0, 0, 2.5f});
    water.blend = Blend::Alpha;
    water.SetFloat("_DebugView", 5);
    AddBox({-1.2f, 0, 3}, Color::White).SetSharedMaterial(&water);
    application.Frame();
    EXPECT_EQ(At(32, 32), Green);
    EXPECT_EQ(At(8, 32), ColorBytes(255, 0, 255));

    graphics.hasDepthTextures = false;
    application.Frame();
    // Without the decal the red box underneath appears, and where the water was there is only the
    // black background.
    EXPECT_EQ(At(32, 32), Red);
    EXPECT_EQ(At(8, 32), Black);
}

TEST(MeshLevels, OfASmoothMeshStayWithinTheirErrorAndKeepItsColourBorder) {
    SoftLayer layer{.step = 0.02f, .shapes = {{.bone = "Root", .radius = 0.3f}}};
    MeshData data = BuildSoftMesh(std::span(&layer, 1), std::vector<RestingBone>{{"Root"}});
    // Splits the ball at y = 0 into two colours with a sharp border, which the coarser levels must
    // not smear.
    for (size_t i = 0; i < data.positions.size(); ++i) data.colors[i] = data.positions[i].y > 0 ? Red : Blue;
    Mesh mesh(data);
    mesh.AllowLevels();
    // An allowed error of 0.03, a tenth of the radius, must save at least seven eighths of the
    // triangles.
    EXPECT_LT(mesh.GetLevel(0.03f).GetData().CountTriangles(), data.CountTriangles() / 8);
    for (const MeshLevel& level : mesh.GetLevels()) {
        const MeshData& coarse = level.mesh->GetData();
        const std::vector<uint32_t>& corners = coarse.submeshes[0];
        for (size_t i = 0; i < corners.size(); i += 3) {
            const auto at = [&](size_t corner) { return coarse.positions[corners[i + corner]]; };
            const vec3 middle = (at(0) + at(1) + at(2)) / 3.f;
            // The middle of a flat triangle strays furthest from the round surface. With an error
            // of 0.02 it has to lie between 0.27 and 0.33 from the centre.
            ASSERT_NEAR(glm::length(middle), 0.3f, 1.5f * level.error);
            // An edge across the border blends red into blue over its height, so that height is
            // limited: with an error of 0.02 to 0.15.
            if ((at(0).y > 0) != (at(1).y > 0)) ASSERT_LT(std::abs(at(0).y - at(1).y), 0.05f + 5 * level.error);
        }
    }
}

}  // namespace
}  // namespace engine

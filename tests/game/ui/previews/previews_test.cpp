/*
 * Checks that preview containers are reused with a fresh texture and a reset camera, and that
 * receivers follow the camera and the point published under their key. The first test takes
 * containers from the assets manager and gives them back in two ways. The second publishes through
 * the data manager, lets a moment pass and reads the result from a canvas and a rig.
 */
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/previews/follow_camera.h"
#include "game/ui/previews/object_preview_container.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {

struct PreviewsTest : ScreenTest {
    // The assets manager answers with a task, so frames have to pass until it is done.
    ObjectPreviewContainer& TakeContainer() {
        const AddressableInstantiateContract<ObjectPreviewContainer> contract("ui/preview_container");
        Task<ObjectPreviewContainer*> taken = Get<AssetsManager>().GetAsset(contract);
        while (!taken.IsDone()) Pass(0.02);
        return *taken.GetResult();
    }
};

TEST_F(PreviewsTest, AContainerGoesBackOnceAndComesAgainWithANewTextureAndItsCameraInPlace) {
    Start<AssetsManager>();
    ObjectPreviewContainer& container = TakeContainer();
    const Ref<RenderTexture> first = container.PreviewTexture();
    ASSERT_TRUE(first);
    EXPECT_EQ(container.Camera().GetSize(), glm::vec2(512));
    Transform& camera = container.Camera().GetTransform();
    const glm::vec3 place = camera.GetPosition();
    camera.SetPosition({1, 2, 3});

    container.Release();
    // The old texture is destroyed with the release, which empties every Ref to it.
    EXPECT_FALSE(first);
    // The first call gets the released container again. The second must get another one, or the
    // container would have gone back to the pool twice.
    EXPECT_EQ(&TakeContainer(), &container);
    EXPECT_NE(&TakeContainer(), &container);
    ASSERT_TRUE(container.PreviewTexture());
    EXPECT_EQ(container.Camera().target.Get(), container.PreviewTexture());
    // The camera had been moved to 1, 2, 3, and the next user must not inherit that.
    EXPECT_EQ(camera.GetPosition(), place);

    // Hiding a container gives it back as well, without a call of Release.
    container.GetObject().SetActive(false);
    EXPECT_EQ(&TakeContainer(), &container);
}

TEST_F(PreviewsTest, ReceiversFollowWhatIsPublishedWhileTheyAreEnabled) {
    Write("receivers", R"({ "name": "Receivers", "children": [
        { "name": "Canvas", "components": [
            { "type": "Canvas" }, { "type": "CameraReceiver", "_key": "Eye", "_canvas": "#Canvas" } ] },
        { "name": "Rig", "components": [
            { "type": "FollowCamera" }, { "type": "LookPointReceiver", "_key": "Eye", "_camera": "#Rig" } ] } ] })");
    Restart();
    application->container->Register<DataManager>();
    Start();
    auto& data = Get<DataManager>();
    // Publishes a camera and its transform under the same key, which the data manager keeps apart
    // by type. The x position tells the cameras apart.
    const auto publish = [&](float x) {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetTransform().SetPosition({x, 0, 0});
        data.SetData("Eye", &camera);
        data.SetData("Eye", &camera.GetTransform());
        return &camera;
    };
    const Camera* first = publish(1);
    SceneObject& receivers = SceneObject::Instantiate(Content::Load<SceneObject>("receivers"));
    const auto expect = [&](const Camera* camera) {
        Pass(0.1);
        EXPECT_EQ(receivers.Find("Canvas")->GetComponent<Canvas>()->GetCamera(), camera);
        EXPECT_EQ(receivers.Find("Rig")->GetTransform().GetPosition().x, camera->GetTransform().GetPosition().x);
    };
    expect(first);
    const Camera* second = publish(2);
    // Clears only the camera. The canvas keeps the last one it got and doesn't fall back to none.
    data.SetData<Camera>("Eye", nullptr);
    expect(second);

    receivers.SetActive(false);
    // Nobody listens now, so the third camera is missed. Enabling the receivers doesn't catch up
    // on it; they move on with the fourth.
    publish(3);
    receivers.SetActive(true);
    expect(second);
    expect(publish(4));
}

}  // namespace game

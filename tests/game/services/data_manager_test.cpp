/*
 * Follows one camera from a scene into the data manager and out again. A provider in the loaded
 * scene publishes its object under an id, subscribers are told, and unloading the scene withdraws
 * the object. GetData answers at once with what is there and, when given a callback and a
 * Subscription, also reports later changes.
 */
#include "game/services/scene_data/data_manager.h"

#include <gmock/gmock.h>

#include "engine/scene/scenes.h"
#include "game/services/scene_data/data_providers.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::ElementsAre;

TEST_F(GameTest, ScenesPublishWhatOthersWaitForAndTakeItWithThem) {
    Start<DataManager>();
    DataManager& data = Get<DataManager>();
    std::vector<Camera*> told;
    const auto tell = [&](Camera* camera) { told.push_back(camera); };
    Subscription waits;
    EXPECT_EQ(data.GetData<Camera>("Main Camera", tell, waits), nullptr);

    SceneObject authored;
    authored.AddComponent<Camera>();
    ReadAuthored(R"({ "_id": "Main Camera" })", authored.AddComponent<CameraProvider>());
    CameraProvider& provider = *authored.GetComponent<CameraProvider>();
    // The provider's reference is set through reflection. After loading, it has to lead to the
    // camera of the scene's own root.
    const Field& field = *provider.GetType().FindField("_object");
    field.type->setReference(field.In(&provider), authored.GetComponent<Camera>());

    Scene& scene = application->scenes->Load(authored);
    Camera* camera = scene.GetRoots().front()->GetComponent<Camera>();
    EXPECT_THAT(told, ElementsAre(camera, camera));  // with the injection, and when it is enabled
    EXPECT_EQ(data.GetData<Camera>("Main Camera", tell, waits), camera);
    EXPECT_EQ(told.size(), 2u) << "the present object is answered, not told";
    // The type is part of the lookup: this id holds a Camera, so asking for a SceneObject gives
    // null.
    EXPECT_EQ(data.GetData<SceneObject>("Main Camera"), nullptr);
    EXPECT_EQ(data.GetData<Camera>("UI Camera"), nullptr);
    application->scenes->Unload(scene);
    EXPECT_EQ(data.GetData<Camera>("Main Camera"), nullptr);

    // One that leaves while all are told.
    Subscription leaves;
    // The callback ends its own subscription while the round is under way. The subscriptions waits
    // and last must still be told, which gives the two nulls below.
    leaves = data.SubscribeToDataUpdates<Camera>("Main Camera", [&](Camera*) { leaves.Unsubscribe(); });
    const Subscription last = data.SubscribeToDataUpdates<Camera>("Main Camera", [&](Camera* c) { told.push_back(c); });
    told.clear();
    data.SetData<Camera>("Main Camera", nullptr);
    EXPECT_THAT(told, ElementsAre(nullptr, nullptr));
}

}  // namespace game

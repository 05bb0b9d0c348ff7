/*
 * Elements with a preview component are shown in a small scene and checked while their carousels
 * load, run, and go back to the pool. ShowElement writes the carousel prefab, the UI config and
 * the game scope, shows the element and then enables it, which starts the component. Since a load
 * takes several frames, a test can call the spawner before its container exists and then let Pass
 * bring it. GetContainers and FindModel see active objects, so a pooled carousel counts as gone.
 */
#include "engine/scene/scenes.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "game/screens/cards/previews/carousel_spawners.h"
#include "game/screens/cards/previews/preview_spawner.h"
#include "game/services/scene_data/data_manager.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {

struct ItemPreviewsTest : ScreenTest {
    // Oak and Elm are the hashes of the keys in "_previewObjects" below, while Unknown is an id
    // for which the carousel has no model.
    static constexpr int32_t Oak = UID::Hash("Oak"), Elm = UID::Hash("Elm"), Unknown = 7;

    // Shows one element with this component. Its containers take three frames to load.
    template <class T>
    T& ShowElement(const std::string& members) {
        Write("carousel", R"({ "name": "Carousel", "position": [0, -400, 0],
            "components": [ { "type": "PreviewPlace" }, { "type": "PreviewCarouselContainer", "_camera": "#Camera",
                "_spawnPoint": "#", "_startPositions": "#", "_previewObjects": { "Oak": "#Oak", "Elm": "#Elm" } } ],
            "children": [ { "name": "Camera", "components": [ { "type": "Camera" } ] },
                          { "name": "Oak" }, { "name": "Elm" } ] })");
        Write("configs/ui", R"({ "type": "UiConfig" })");
        Write("game_scope", R"({ "components": [ { "type": "GameScope", "_servicesInstallers": [
            { "service": "DataManager" }, { "service": "AssetsManager" }, { "service": "InputManager" },
            { "service": "UiManager", "with": ["configs/ui"] } ] } ] })");
        AddAll();
        // The element starts inactive, so its component is not enabled before the load delay below
        // is set. The members are spliced into an open JSON object and therefore come without
        // braces.
        Show(R"({ "name": "Preview", "active": false, "size": [1000, 1000],
                  "components": [ { "type": "RawImage" }, { "type": "AlphaGroup" }, { )" +
             members + " } ] }");
        application->content->framesForEachLoad = 3;
        preview = canvas->GetChildren().front().get();
        preview->SetActive(true);
        // T may also be a base of the component, as UiElement is for the rotator; the result is
        // dereferenced, so one of the two must be there.
        return *preview->GetComponent<T>();
    }
    template <class T>
    T& ShowSpawner() {
        return ShowElement<T>(
            R"("type": ")" + std::string(TypeOf<T>().name) +
            R"(", "_renderImage": "#Preview", "_previewContainerContract": { "_assetReference": "carousel" })");
    }
    std::vector<ObjectPreviewContainer*> GetContainers() {
        return application->scenes->FindComponents<ObjectPreviewContainer>();
    }
    // Gives null if the model is hidden or pooled, so PlaceOf may be used for a visible model
    // only.
    SceneObject* FindModel(std::string_view name) { return application->scenes->FindObject(name); }  // an active one
    vec3 PlaceOf(std::string_view name) { return FindModel(name)->GetTransform().GetLocalPosition(); }

    SceneObject* preview = nullptr;
};

TEST_F(ItemPreviewsTest, TheCameraTakesAnEarlyPoseWhenItArrivesAndGlidesToLaterOnes) {
    auto& spawner = ShowSpawner<PreviewSpawner>();
    RawImage& image = *preview->GetComponent<RawImage>();
    spawner.ResetPosition();
    // No container is there yet, so the spawner has to keep this pose and apply it on arrival,
    // without a glide from the camera's own place.
    spawner.SetSetup(image, {1, 2, 3}, Euler(0, 90, 0), false);
    ASSERT_FALSE(spawner.ObjectPreviewContainer());
    Pass(0.1);
    const Transform& camera = spawner.ObjectPreviewContainer()->Camera().GetTransform();
    EXPECT_EQ(camera.GetPosition(), vec3(1, 2, 3));
    EXPECT_EQ(image.GetTexture(), spawner.ObjectPreviewContainer()->PreviewTexture());

    spawner.SetSetup(image, {5, 2, 3}, NoRotation, false);
    Pass(0.25);
    // From 1 to 5 the middle is 3, reached after a quarter of a second. The next pose comes while
    // this glide still runs and has to replace it, so x ends at 9 and not at 5.
    EXPECT_NEAR(camera.GetPosition().x, 3, 0.25);
    spawner.SetSetup(image, {9, 2, 3}, NoRotation, true);
    Pass(0.5);
    EXPECT_EQ(camera.GetPosition().x, 9);

    preview->SetActive(false);
    EXPECT_TRUE(GetContainers().empty());
}

TEST_F(ItemPreviewsTest, AContainerThatArrivesAfterADisableIsHandedBack) {
    ShowSpawner<PreviewSpawner>();
    // The first load is still under way here and enabling starts another. Both are over after 0.2
    // seconds, yet one container may stay active.
    preview->SetActive(false);
    preview->SetActive(true);
    Pass(0.2);
    EXPECT_EQ(GetContainers().size(), 1u);
}

TEST_F(ItemPreviewsTest, NothingIsDrawnWhereAContainerIsStillToCome) {
    ShowSpawner<PreviewSpawner>();
    const auto isDrawn = [&] { return !preview->GetComponent<RawImage>()->GetPicture().GetDraws().empty(); };
    EXPECT_FALSE(isDrawn());
    Pass(0.2);
    EXPECT_TRUE(isDrawn());
    preview->SetActive(false);
    EXPECT_FALSE(isDrawn());
}

TEST_F(ItemPreviewsTest, ASpawnerHoldsOnlyItsLatestCarousel) {
    auto& spawner = ShowSpawner<WeaponPreviewSpawner>();
    spawner.Setup({Oak}, false).Forget();
    spawner.Setup({Elm}, false).Forget();
    // The carousel has not arrived and index 1 lies beyond the single item, so this call must
    // neither fail nor hide Elm later.
    spawner.UpdateVisible(1);
    EXPECT_EQ(spawner.CanvasGroup()->GetAlpha(), 0);
    Pass(0.2);
    EXPECT_EQ(spawner.CanvasGroup()->GetAlpha(), 1);
    EXPECT_EQ(GetContainers().size(), 1u);
    EXPECT_TRUE(FindModel("Elm") && !FindModel("Oak"));

    // Both carousels exist, one of them in the pool, and they stand apart.
    const auto both = application->scenes->FindComponents<ObjectPreviewContainer>(Inactive::Include);
    ASSERT_EQ(both.size(), 2u);
    // Both are copies of one prefab with one position, so the distance has to be added when they
    // are placed.
    EXPECT_GE(glm::distance(both[0]->GetTransform().GetPosition(), both[1]->GetTransform().GetPosition()), 50);

    spawner.Setup({}, true).Forget();
    EXPECT_EQ(GetContainers().size(), 1u);
    EXPECT_FALSE(FindModel("Elm") || FindModel("Oak"));

    preview->SetActive(false);
    // A disabled spawner must not take a carousel, although free ones lie in the pool.
    spawner.Setup({Oak}, false).Forget();
    EXPECT_TRUE(GetContainers().empty());
}

TEST_F(ItemPreviewsTest, TheEntranceCompletesBeforeItsBounceAndNeverAfterADisable) {
    auto& spawner = ShowSpawner<WeaponPreviewSpawner>();
    int completions = 0;
    spawner.Setup({Oak}, false, [&] { ++completions; }).Forget();
    Pass(1.3);
    EXPECT_NEAR(PlaceOf("Oak").y, 0.15, 0.01);

    spawner.Setup({Oak}, true, [&] { ++completions; }).Forget();
    const Transform& oak = FindModel("Oak")->GetTransform();
    // The carousel is already loaded, so the model stands at the start of its entrance before a
    // frame has passed.
    EXPECT_EQ(PlaceOf("Oak").y, -1);
    Pass(1.45);
    // The count is still 0, so the callback of the first Setup has not run either. The one for
    // this entrance comes between 1.45 and 1.65 seconds, when the scale is still near 1.1.
    EXPECT_EQ(completions, 0);
    Pass(0.2);
    EXPECT_EQ(completions, 1);
    EXPECT_NEAR(oak.GetLocalScale().x, 1.1, 0.02);

    spawner.Setup({Oak}, true, [&] { ++completions; }).Forget();
    Pass(0.5);
    preview->SetActive(false);
    Pass(2);
    EXPECT_EQ(completions, 1);
    // A model that is closed halfway through must get its full scale back, or it would come out of
    // the pool deformed.
    EXPECT_EQ(oak.GetLocalScale(), vec3(1));
}

TEST_F(ItemPreviewsTest, AModelThatIsClosedWhileItsParentIsTurnedComesBackStraight) {
    auto& spawner = ShowSpawner<WeaponPreviewSpawner>();
    spawner.Setup({Oak}, false).Forget();
    Pass(0.2);
    const Transform& oak = FindModel("Oak")->GetTransform();
    oak.GetParent()->SetEulerAngles({0, 90, 0});
    preview->SetActive(false);
    // The model's world angle is read. Had closing set that to 0 under a parent at 90, the local
    // angle would be -90 and would show now.
    oak.GetParent()->SetEulerAngles({0, 0, 0});
    EXPECT_NEAR(oak.GetEulerAngles().y, 0, 0.01);
}

TEST_F(ItemPreviewsTest, AModelThatIsTurnedDuringItsEntranceComesBackStraight) {
    auto& spawner = ShowSpawner<WeaponPreviewSpawner>();
    spawner.Setup({Oak}, true).Forget();
    Pass(0.2);
    const Transform& oak = FindModel("Oak")->GetTransform();
    oak.GetParent()->SetEulerAngles({0, 90, 0});
    Pass(2);
    EXPECT_NEAR(oak.GetEulerAngles().y, 90, 0.01);
    oak.GetParent()->SetEulerAngles({0, 0, 0});
    EXPECT_NEAR(oak.GetEulerAngles().y, 0, 0.01);
}

TEST_F(ItemPreviewsTest, ItemsSlidePastWhileTimeStandsStillAndAnUnknownOneLeavesAGap) {
    auto& spawner = ShowSpawner<WeaponPreviewSpawner>();
    spawner.Setup({Oak, Unknown, Elm}, false).Forget();
    Pass(0.2);
    // The slide has to run on unscaled time, since scaled time no longer advances.
    Clock::Current().SetTimeScale(0);
    spawner.UpdateVisible(2);
    Pass(0.4);
    EXPECT_NEAR(PlaceOf("Oak").x, 1.5, 0.15);
    EXPECT_NEAR(PlaceOf("Elm").x, -1.5, 0.15);
    Pass(0.5);
    EXPECT_FALSE(FindModel("Oak"));
    EXPECT_EQ(PlaceOf("Elm").x, 0);

    auto& carousel = *Cast<PreviewCarouselContainer>(GetContainers().front());
    // The list has the indices 0 to 2, so 3 and -1 are out of range and 2 is the current one. None
    // of them may move Elm away.
    for (const int index : {3, -1, 2}) {
        carousel.SwitchTo(index);
        Pass(1);
        EXPECT_TRUE(FindModel("Elm")) << index;
    }
    spawner.UpdateVisible(1);
    Pass(1);
    EXPECT_FALSE(FindModel("Elm") || FindModel("Oak"));
}

TEST_F(ItemPreviewsTest, AFingerTurnsTheModelWhichSwingsOnAndReturns) {
    ShowElement<UiElement>(
        R"("type": "InteractableRotator", "_previewTransformKey": "Figure", "_initialRotation": [0, 180, 0])");
    Pass(0.1);
    Transform& model = SceneObject::Create("Figure").GetTransform();
    Get<DataManager>().SetData("Figure", &model);
    const auto turned = [&] { return 180 - model.GetEulerAngles().y; };
    // No frame passes after SetData, so the initial rotation of 180 is applied as soon as the
    // model is published.
    EXPECT_NEAR(turned(), 0, 0.01);

    // The first touch only sets the start. The ten that follow move 30 pixels each and reach the
    // cap, which gives 10 * 3 = 30 degrees.
    for (int frame = 0; frame <= 10; ++frame) Touch({100 + 30 * frame, 480});
    EXPECT_NEAR(turned(), 30, 0.1);  // at most three degrees a frame
    Touch({400, 480}, false);
    Pass(2.5);
    // The speed starts at 3 degrees a frame and loses a twentieth each frame until it is about
    // 0.06. That series adds up to (3 - 0.06) / 0.05 = 58.8 degrees, so the model stands near 88.8
    // before it turns back.
    EXPECT_NEAR(turned(), 30 + (3 - 0.06) / 0.05, 1);
    Pass(4);
    EXPECT_NEAR(turned(), 0, 1);

    for (int frame = 0; frame <= 10; ++frame) Touch({100 + 30 * frame, 480});
    preview->SetActive(false);
    EXPECT_NEAR(turned(), 0, 0.01);
    preview->SetActive(true);
    Pass(0.5);
    EXPECT_NEAR(turned(), 0, 0.01);  // The swing has ended too.
}

}  // namespace game

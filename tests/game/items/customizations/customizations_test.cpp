#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "game/items/customizations/customizations_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct CustomizationsTest : GameWith<GameManager, DatabaseManager, AssetsManager, CustomizationsManager> {
    static constexpr int32_t Shelter = UID::Hash("Shelter"), Plant = UID::Hash("Plant");

    void Select(int32_t slot, std::string_view option) {
        Get<CustomizationsManager>().SetCustomizationOption(slot, UID::Hash(option));
    }
    std::string GetSelected(int32_t slot) {
        const auto* option = Get<CustomizationsManager>().GetCustomizationOptionData(slot);
        return option ? option->Id().Name() : "none";
    }
    SceneObject& ShowSample() { return SceneObject::Instantiate(Content::Load<SceneObject>("samples/customizations")); }
    static std::string GetViews(const SceneObject& sample, std::string_view slot) {
        std::string names;
        for (const auto& view : sample.Find(slot)->GetChildren()) names += view->GetName();
        return names;
    }
};

TEST_F(CustomizationsTest, TheSelectionStartsFromTheConfigAndIsSavedWithEachChange) {
    EXPECT_EQ(GetSelected(Shelter), "Tent");
    EXPECT_EQ(GetSelected(7), "none");
    Select(Shelter, "Cabin");
    Select(Plant, "Cabin");
    Restart();
    EXPECT_EQ(GetSelected(Shelter), "Cabin");
    EXPECT_EQ(GetSelected(Plant), "none");  // That option belongs to another slot.
}

TEST_F(CustomizationsTest, ASaveThatLacksASlotGetsNoInitialOptionForIt) {
    Map<int32_t, int32_t> saved;
    saved[Plant] = UID::Hash("Cactus");
    Get<DatabaseManager>().ProvideImmediatly("Customizations", saved);
    KillAndRestart();
    EXPECT_EQ(GetSelected(Plant), "Cactus");
    EXPECT_EQ(GetSelected(Shelter), "none");
}

TEST_F(CustomizationsTest, ASlotShowsOnlyItsLatestOptionEvenWhenAnEarlierOneArrivesLater) {
    const SceneObject& sample = ShowSample();
    Pass(0.1);
    EXPECT_EQ(GetViews(sample, "Shelter"), "Tent");

    application->content->framesForEachLoad = 10;
    Select(Shelter, "Cabin");
    application->content->framesForEachLoad = 0;
    Select(Shelter, "Tent");
    Select(Plant, "Cactus");
    Pass(1);
    EXPECT_EQ(GetViews(sample, "Shelter"), "Tent");
    EXPECT_EQ(GetViews(sample, "Plant"), "Cactus");

    Select(Shelter, "Palace");
    sample.Find("Plant")->SetActive(false);
    Select(Plant, "Pine");
    Pass(0.1);
    EXPECT_EQ(GetViews(sample, "Shelter"), "Tent");
    EXPECT_EQ(GetViews(sample, "Plant"), "Cactus");
}

}  // namespace game

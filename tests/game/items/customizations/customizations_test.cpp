/*
 * Checks which option each customization slot has selected, how the choice survives a restart and
 * which view the scene shows for it. The fixture instantiates a sample and takes the manager from
 * the container of that sample's scene, so a test that restarts the game has to call Open again
 * before it asks. Selections go to the manager at once, while views appear as children of the
 * slot's object once they are loaded. The last test uses the game's own manager with a config of
 * its own.
 */
#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "game/items/customizations/customizations_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

// These tests play the sample's slots, because the game has none yet.
struct CustomizationsTest : GameWith<GameManager, DatabaseManager, AssetsManager> {
    static constexpr int32_t Shelter = UID::Hash("Shelter"), Plant = UID::Hash("Plant");

    CustomizationsTest() { Open(); }
    void Open() { sample = &SceneObject::Instantiate(Content::Load<SceneObject>("samples/customizations")); }
    CustomizationsManager& GetManager() const {
        return sample->GetScene()->GetContainer().Get<CustomizationsManager>();
    }
    void Select(int32_t slot, std::string_view option) const {
        GetManager().SetCustomizationOption(slot, UID::Hash(option));
    }
    std::string GetSelected(int32_t slot) const {
        const auto* option = GetManager().GetCustomizationOptionData(slot);
        return option ? option->Id().Name() : "none";
    }
    // The names are joined without a separator, so two views left side by side would read
    // "TentCabin" and fail the comparison.
    std::string GetViews(std::string_view slot) const {
        std::string names;
        for (const auto& view : sample->Find(slot)->GetChildren()) names += view->GetName();
        return names;
    }

    Ref<SceneObject> sample;
};

TEST_F(CustomizationsTest, TheSelectionStartsFromTheConfigAndIsSavedWithEachChange) {
    EXPECT_EQ(GetSelected(Shelter), "Tent");
    // No slot has the id 7, and asking for it gives null instead of an error.
    EXPECT_EQ(GetSelected(7), "none");
    Select(Shelter, "Cabin");
    Select(Plant, "Cabin");
    Restart();
    Open();
    EXPECT_EQ(GetSelected(Shelter), "Cabin");
    EXPECT_EQ(GetSelected(Plant), "none");  // That option belongs to another slot.
}

TEST_F(CustomizationsTest, ASaveThatLacksASlotGetsNoInitialOptionForIt) {
    Map<int32_t, int32_t> saved;
    // Only Plant is in the save. Shelter stays empty, although its initial option in the config is
    // Tent, because a save already exists.
    saved[Plant] = UID::Hash("Cactus");
    Get<DatabaseManager>().ProvideImmediatly("CustomizationsSample", saved);
    KillAndRestart();
    Open();
    EXPECT_EQ(GetSelected(Plant), "Cactus");
    EXPECT_EQ(GetSelected(Shelter), "none");
}

TEST_F(CustomizationsTest, ASlotShowsOnlyItsLatestOptionEvenWhenAnEarlierOneArrivesLater) {
    Pass(0.1);
    EXPECT_EQ(GetViews("Shelter"), "Tent");

    // Cabin takes 10 frames to load and Tent takes none, so Cabin arrives when it is no longer
    // selected. It must then neither replace Tent nor stand beside it.
    application->content->framesForEachLoad = 10;
    Select(Shelter, "Cabin");
    application->content->framesForEachLoad = 0;
    Select(Shelter, "Tent");
    Select(Plant, "Cactus");
    Pass(1);
    EXPECT_EQ(GetViews("Shelter"), "Tent");
    EXPECT_EQ(GetViews("Plant"), "Cactus");

    // Neither choice changes a view: Palace leaves Tent in place, and Pine isn't shown by a slot
    // whose object is inactive.
    Select(Shelter, "Palace");
    sample->Find("Plant")->SetActive(false);
    Select(Plant, "Pine");
    Pass(0.1);
    EXPECT_EQ(GetViews("Shelter"), "Tent");
    EXPECT_EQ(GetViews("Plant"), "Cactus");
}

TEST_F(GameTest, PlayersFromBeforeTheFirstSlotsGetTheirInitialOptions) {
    // So did all players before the slots of the sample moved out of the game.
    ReplaceFile(folder.path / "Customizations.database",
                R"({ "$type": "Map", ")" + std::to_string(UID::Hash("Shelter")) + R"(": 5 })");
    AddAll();
    Start();
    Pass(3);
    const auto& ownConfig = Content::Load<CustomizationsConfig>("configs/customizations");
    // The config has to share the database key of the game's own one, or the second run wouldn't
    // read the save that the first run left. Its only slot, Hat, isn't in that save.
    const auto config = Authored<CustomizationsConfig>(R"({ "_customizationDatabaseKey": ")" +
                                                       ownConfig.CustomizationDatabaseKey() + R"(",
        "_customizationsInitOptions": { "Hat": "Fez" },
        "entries": { "Hat": { "StaticsTag": { "CustomizationOptionData": { "StaticsTag": { "UIDAttribute": "Fez" } } } } } })");
    Replace<CustomizationsManager>(*config);
    KillAndRestart();
    const auto* hat = Get<CustomizationsManager>().GetCustomizationOptionData(UID::Hash("Hat"));
    ASSERT_TRUE(hat);
    EXPECT_EQ(hat->Id().Name(), "Fez");
}

}  // namespace game

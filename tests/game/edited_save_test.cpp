// Saves that somebody has edited, or that were made when the game had other content.
#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct EditedSaveTest : GameTest {
    static constexpr int32_t Woodpecker = UID::Hash("Woodpecker");

    EditedSaveTest() { AddAll(); }
    // Writes each record to a file named after its key, then restarts, so the managers load the
    // edited text. The files have to be in place before the restart. It can be called again within
    // one test, as the loop over rifles does.
    void StartWith(std::initializer_list<std::pair<std::string, std::string>> records) {
        for (const auto& [key, text] : records) ReplaceFile(folder.path / (key + ".database"), text);
        KillAndRestart();
    }
};

TEST_F(EditedSaveTest, HugeNumbersKeepNobodyWaiting) {
    // The records hold the ends of the int32_t range, where adding one to the largest value or
    // negating the smallest overflows, and where counting level by level would take billions of
    // steps.
    StartWith({{"LastLeagueId", "2147483647"},
               {"LastTrophy", "2147483647"},
               {"Upgrades", R"({"-1172152410": -2147483648})"},
               {"ProgressDatabaseKey", R"({"CurrentLevel": 2147483647, "LastRewardedLevel": -2147483648})"}});
    Get<InventoriesManager>().SetItemAmount(Constants::TrophiesCurrencyId, 2147483647, {});
    ArenaManager& arenas = Get<ArenaManager>();
    arenas.TryGetArenaReward(arenas.CurrentTrophies());
    EXPECT_FALSE(arenas.CanGetArenaReward());
    Get<ProgressManager>().TryReceiveProgressRewards();
    // The rewarded level stops at 1000, although the saved current level is far beyond it.
    EXPECT_EQ(Get<ProgressManager>().LastRewardedLevel(), 1000);
    EXPECT_EQ(Get<UpgradeManager>().GetUpgradeLevel(Woodpecker), 0);
}

TEST_F(EditedSaveTest, AStackIsOfTheItemUnderWhichItIsKept) {
    // The stored stack carries a type but no id, so its id has to come from the key above it.
    StartWith({{"Inventories", R"({"-1531171848": {"-1172152410": {"$type": "Item"}}})"}});
    EXPECT_EQ(Get<InventoriesManager>().GetItem(Woodpecker)->Id(), Woodpecker);
}

TEST_F(EditedSaveTest, ThePlayerHoldsARifle) {
    const auto wears = [](int32_t item) {
        return R"({"$values": [{"$type": "MainWeaponAttribute", "_value": {"_id": )" + std::to_string(item) + "}}]}";
    };
    // None, one that is no more, one that isn't his, and one that is no rifle.
    for (const int32_t item : {0, 7, UID::Hash("Longwatch"), UID::Hash("FieldJacket")}) {
        StartWith({{"Equipments", wears(item)}});
        EXPECT_EQ(Get<EquipmentsManager>().GetEquippedItemId(TypeOf<MainWeaponAttribute>()), Woodpecker) << item;
    }
}

}  // namespace game

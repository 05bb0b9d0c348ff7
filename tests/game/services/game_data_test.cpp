/*
 * Saves values and lists under typed keys, restarts the game and loads them again. Where a test
 * needs to see or spoil the stored form, it goes past GameData to the application's settings
 * store, which lies beneath it.
 */
#include "game/services/game_data.h"

#include <gmock/gmock.h>

#include "engine/base/settings_store.h"
#include "tests/game/game_test.h"

namespace game {

using GameDataTest = GameTest;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(GameDataTest, KeepsValuesAndStartsWithDefaults) {
    EXPECT_EQ(GameData::Load(GameDataKeys::PlayerLevel), 1);
    EXPECT_TRUE(GameData::Load(GameDataKeys::FirstLaunch));
    // Loading a default must not store it, or the key would exist by now.
    EXPECT_FALSE(GameData::HasKey(GameDataKeys::FirstLaunch));
    GameData::Save(GameDataKeys::FirstLaunch, false);
    GameData::Save(GameDataKeys::Nickname, "Ada");
    GameData::Save(FloatKey{"Speed"}, 0.5f);
    // Nothing is stored yet, so it counts from the default: 1 + 2 = 3.
    GameData::Increment(GameDataKeys::PlayerLevel, 2);

    KillAndRestart();
    EXPECT_FALSE(GameData::Load(GameDataKeys::FirstLaunch));
    EXPECT_EQ(GameData::Load(GameDataKeys::Nickname), "Ada");
    EXPECT_EQ(GameData::Load(FloatKey{"Speed"}), 0.5f);
    EXPECT_EQ(GameData::Load(GameDataKeys::PlayerLevel), 3);
    GameData::Delete(GameDataKeys::PlayerLevel);
    EXPECT_EQ(GameData::Load(GameDataKeys::PlayerLevel), 1);
    // A flag is stored as a number, and 2 does not count as true.
    application->settingsStore->SetInt("GuideFinished", 2);
    EXPECT_FALSE(GameData::Load(GameDataKeys::GuideFinished));
}

TEST_F(GameDataTest, KeepsListsAsText) {
    ExpectError("Ошибка при загрузке списка 'ArenaProgress'");
    GameData::Save(GameDataKeys::ArenaProgress, {3, 5, 8});
    GameData::Save(GameDataKeys::SkinCards, {"hat", "\"boots\""});
    // The list is wrapped in an object under "items", not stored as a bare array.
    EXPECT_EQ(application->settingsStore->GetText("ArenaProgress"), R"({"items":[3,5,8]})");
    EXPECT_THAT(GameData::Load(GameDataKeys::ArenaProgress), ElementsAre(3, 5, 8));
    EXPECT_THAT(GameData::Load(GameDataKeys::SkinCards), ElementsAre("hat", "\"boots\""));

    // Text that isn't JSON, a bare array, items of the wrong type, null and an object without
    // items: each replaces the good list and must load as an empty one, without an exception.
    for (const char* text : {"items", "[3]", R"({"items":["three"]})", "null", "{}"}) {
        application->settingsStore->SetText("ArenaProgress", text);
        EXPECT_THAT(GameData::Load(GameDataKeys::ArenaProgress), IsEmpty()) << text;
    }
    EXPECT_THAT(log, testing::HasSubstr("Ошибка при загрузке списка 'ArenaProgress': "));
}

}  // namespace game

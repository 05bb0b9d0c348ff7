#include "engine/base/files.h"

#include <gtest/gtest.h>

#include "engine/base/settings_store.h"
#include "tests/temporary_folder.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Files : testing::Test {
    TemporaryFolder temporary;
    const fs::path folder = temporary.path;
};

TEST_F(Files, AreReplacedWhole) {
    const std::string large(300000, 'x');
    ReplaceFile(folder / "saves/b.txt", large);
    EXPECT_EQ(ReadFile(folder / "saves/b.txt"), large);
    ReplaceFile(folder / "saves/b.txt", "new");
    ReplaceFile(folder / "a.txt", "");
    EXPECT_EQ(ReadFile(folder / "saves/b.txt"), "new");
    EXPECT_EQ(ListFiles(folder), (std::vector<fs::path>{"a.txt", "saves/b.txt"}));

    fs::create_directory(folder / "saves/b.txt.tmp");  // so that it can't be written
    EXPECT_THROW(ReplaceFile(folder / "saves/b.txt", "lost"), fs::filesystem_error);
    EXPECT_EQ(ReadFile(folder / "saves/b.txt"), "new");
    EXPECT_THROW(ReadFile(folder / "none"), fs::filesystem_error);
}

TEST_F(Files, HoldTheSettings) {
    SettingsStore before(folder);
    EXPECT_EQ(before.GetInt("PlayerLevel", 1), 1);
    fs::create_directory(folder / "Settings.json.tmp");  // so that they can't be written
    before.SetInt("PlayerLevel", 7);
    fs::remove(folder / "Settings.json.tmp");
    before.SetFloat("Volume", 1.0f);
    before.SetText("Language", "de");
    before.SetBool("Music", true);
    before.SetInt("Skins", 1);
    before.Remove("Skins");

    // The run before may end at any moment.
    SettingsStore store(folder);
    EXPECT_EQ(store.GetInt("PlayerLevel", 1), 7);
    EXPECT_EQ(store.GetFloat("Volume"), 1.0f);
    EXPECT_EQ(store.GetText("Language"), "de");
    EXPECT_TRUE(store.GetBool("Music"));
    EXPECT_EQ(store.GetInt("Language", 3), 3);
    EXPECT_FALSE(store.Contains("Skins"));

    ReplaceFile(folder / "Settings.json", "{ broken");
    EXPECT_EQ(SettingsStore(folder).GetInt("PlayerLevel", 1), 1);
    EXPECT_EQ(ReadFile(folder / "Settings.json.unreadable"), "{ broken");
}

}  // namespace
}  // namespace engine

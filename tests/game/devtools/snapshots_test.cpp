/*
 * Exercises the cheats that pack the saves into one text file, a snapshot, and load it again.
 * Tests change a score, take a snapshot through a cheat, change the score again and load; a
 * successful load makes the application quit, so its effect is read after a restart on the same
 * folder. The rest is about failures: a snapshot that is damaged, or a file that can't be written,
 * must leave the current saves as they were.
 */
#include "engine/base/files.h"
#include "engine/content/content.h"
#include "game/devtools/cheats/cheats_manager.h"
#include "game/devtools/cheats/save_cheats.h"
#include "game/services/cheats/cheats_config.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

namespace fs = std::filesystem;

// Throws when it is reset. It stands first in the config below, so the cheats behind it get their
// reset only if one failure doesn't end the whole round.
class BrokenCheat : public CheatBase {
    REFLECTED(BrokenCheat, CheatBase)
    void Reset() override { throw std::runtime_error("out of order"); }
};
REGISTER(BrokenCheat)

struct SnapshotsTest : GameTest {
    const std::shared_ptr<CheatsConfig> config = Authored<CheatsConfig>(R"({ "_cheats": [
        { "type": "BrokenCheat" }, { "type": "CheatCreatePersonalSave" }, { "type": "CheatLoadPersonalSave" },
        { "type": "CheatCreateProjectSave" }, { "type": "CheatLoadProjectSave" }, { "type": "CheatClearCurrentSave" } ] })");

    SnapshotsTest() {
        Add<GameManager>();
        Add<CheatsManager>(*config);
        Start<DatabaseManager>();
    }

    template <class Cheat>
    Cheat& GetCheat() {
        for (const auto& cheat : config->Cheats())
            if (auto* found = Cast<Cheat>(cheat.get())) return *found;
        // A kind absent from the config ends the test with a clear message, where a null result
        // would crash it.
        throw std::logic_error("no such cheat");
    }
    DatabaseManager& Saves() { return Get<DatabaseManager>(); }
    void SetScore(int score) { Saves().ProvideQuickSave("score", score); }
    int GetScore() { return Saves().ReceiveQuickSave<int>("score"); }
    void TakeSnapshot(std::string name) {
        GetCheat<CheatCreatePersonalSave>().SaveName = std::move(name);
        GetCheat<CheatCreatePersonalSave>().Use();
    }
    // Has the folder read again first, so files that a test has just written are found. The
    // reference is to the cheat's own list, which the next call may change.
    const std::vector<LoadContainer>& List() {
        Get<CheatsManager>().UpdatePersonalSaves();
        return GetCheat<CheatLoadPersonalSave>().Saves();
    }
};

TEST_F(SnapshotsTest, ALoadReplacesAllSavesAndNothingIsWrittenAfterIt) {
    // The test doesn't write this queued save out itself, yet the snapshot has to contain it.
    Saves().ProvideByQueue("queued", 1);
    SetScore(5);
    // The empty name, the blank one and the one that leads out of the folder are refused, which
    // leaves one file.
    for (const char* name : {"", " ", "../out", "my game"}) TakeSnapshot(name);
    ASSERT_EQ(List().size(), 1u);
    EXPECT_EQ(List()[0].FileName, "my game.txt");

    SetScore(6);
    Saves().ProvideImmediatly("later", 1);
    // A batch is open during the load. Neither its commit nor the 8 set afterwards may reach the
    // disk, so the restart finds the 5 of the snapshot.
    auto batch = Saves().BeginWriteBatch();
    SetScore(7);
    List()[0].Load();
    batch.Commit();
    batch.Dispose();
    SetScore(8);
    EXPECT_TRUE(application->IsQuitting());
    Restart();
    EXPECT_EQ(GetScore(), 5);
    EXPECT_TRUE(Saves().Contain("queued"));
    EXPECT_FALSE(Saves().Contain("later"));
}

TEST_F(SnapshotsTest, WhatIsNoWholeSnapshotChangesNothing) {
    ExpectError("is no snapshot of the saves");
    SetScore(5);
    const std::string good = Saves().PackSaves();
    const fs::path file = folder.path / "bad.txt";
    // Compares all the saves and not just the score, so a snapshot applied in part would show.
    const auto expectRefused = [&] {
        List()[0].Load();
        EXPECT_FALSE(application->IsQuitting());
        EXPECT_EQ(Saves().PackSaves(), good);
    };
    // The cases are an empty text, a lone end mark, a good snapshot cut short by 9 characters,
    // then good ones followed by an entry with a path out of the folder, a foreign extension, a
    // field too many or malformed content, and last a text of another kind. A sound beginning must
    // not be applied before the end is checked.
    for (const std::string& text :
         {std::string(), std::string("**"), good.substr(0, good.size() - 9), good + "../x.database||Zg==**",
          good + "x.json||Zg==**", good + "x.database||a||b**", good + "x.database||!!**",
          std::string("A log line **")}) {
        SCOPED_TRACE(text);
        ReplaceFile(file, text);
        expectRefused();
    }
    // One byte over the limit: 64 << 20 is 67,108,864.
    fs::resize_file(file, (64 << 20) + 1);
    expectRefused();
    EXPECT_NE(log.find("larger than 64 MB"), std::string::npos);
}

TEST_F(SnapshotsTest, AFailedSnapshotKeepsTheOlderOne) {
    SetScore(5);
    TakeSnapshot("game");
    const std::string older = ReadFile(folder.path / "game.txt");
    SetScore(6);
    // A directory in place of the temporary file makes the write fail before the older snapshot is
    // touched.
    fs::create_directory(folder.path / "game.txt.tmp");
    ExpectError("game.txt");
    TakeSnapshot("game");
    EXPECT_EQ(ReadFile(folder.path / "game.txt"), older);
}

TEST_F(SnapshotsTest, ALoadThatCannotWriteSaysSoAndKeepsTheSaves) {
    SetScore(5);
    TakeSnapshot("game");
    // Saved after the snapshot, so a successful load would remove it. The failed one must not have
    // done so already.
    Saves().ProvideImmediatly("later", 1);
    const std::string before = Saves().PackSaves();
    fs::create_directory(folder.path / "QuickSaves.database.tmp");
    ExpectError("Failed to write file QuickSaves.database");
    List()[0].Load();
    EXPECT_FALSE(application->IsQuitting());
    EXPECT_EQ(Saves().PackSaves(), before);
}

TEST_F(SnapshotsTest, TheChosenSnapshotIsLoadedAtEveryStartUntilTheCheatsAreReset) {
    SetScore(5);
    TakeSnapshot("game");
    List()[0].SetAutoload(true);
    // Two starts show that the choice outlasts its first use. Loading at the start replaces the 6
    // by 5 and doesn't quit.
    for (int start = 0; start < 2; ++start) {
        SetScore(6);
        Restart();
        EXPECT_EQ(GetScore(), 5);
        EXPECT_FALSE(application->IsQuitting());
    }

    ExpectError("out of order");
    // The reset drops the choice even though BrokenCheat throws, so the 6 survives this start.
    CheatsConfig::SetAutoReset(true);
    SetScore(6);
    Restart();
    EXPECT_EQ(GetScore(), 6);
}

TEST_F(SnapshotsTest, ASnapshotOfTheProjectLiesInItsContent) {
    const TemporaryFolder content;
    // The snapshot is written into the content, so the test works on a copy and restarts to have
    // it used.
    fs::copy(settings.content, content.path, fs::copy_options::recursive);
    settings.content = content.path;
    Restart();
    SetScore(5);
    GetCheat<CheatCreateProjectSave>().SaveName = "veteran";
    GetCheat<CheatCreateProjectSave>().Use();
    EXPECT_TRUE(fs::exists(content.path / "Saves/veteran.txt"));

    Get<CheatsManager>().UpdateProjectSaves();
    GetCheat<CheatLoadProjectSave>().Saves().at(0).SetAutoload(true);
    SetScore(6);
    Restart();
    EXPECT_NE(log.find("Autoloading project save: veteran\n"), std::string::npos);
    EXPECT_EQ(GetScore(), 5);
}

TEST_F(SnapshotsTest, AWipeLeavesTheSnapshotsAndNoSave) {
    SetScore(5);
    TakeSnapshot("game");
    Saves().ProvideByQueue("queued", 1);
    // The wipe has to get by without reading the files it removes, as this one can be opened but
    // not read.
    fs::create_symlink("/proc/self/mem", folder.path / "A save that can't be read.database");
    GetCheat<CheatClearCurrentSave>().Use();
    Restart();
    EXPECT_FALSE(Saves().ContainQuickSave("score"));
    EXPECT_FALSE(Saves().Contain("queued"));
    EXPECT_EQ(List().size(), 1u);
}

}  // namespace game

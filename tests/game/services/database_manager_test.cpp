/*
 * Drives the database manager through the ways a record can reach the disk and compares its
 * answers with the files. A record is queued, written at once or collected in a batch. A batch
 * goes to a pending file first and is then moved to the records' own files, so it can be finished
 * after a failure or a restart. CoinsOnDisk() reads past the manager, whereas Find() can also
 * return what could not be written yet. Failures are provoked with directories in the place of
 * temporary files and with a shortage of file handles.
 */
#include "game/services/saves/database_manager.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include "engine/base/base64.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "game/services/game_manager.h"
#include "tests/game/game_test.h"

namespace game {

class WalletRecord : public Object {
    REFLECTED(WalletRecord, Object)
    static void Describe(Fields<WalletRecord>& fields) { fields("coins", &WalletRecord::coins); }

public:
    explicit WalletRecord(int coins = 0) : coins(coins) {}
    int coins;
};
REGISTER(WalletRecord)

class CardsRecord : public Object {
    // It has no fields because only its class matters: its text is valid but doesn't describe a
    // WalletRecord.
    REFLECTED(CardsRecord, Object)
};
REGISTER(CardsRecord)

struct BrokenRecord {
    // Throws when the record is turned into text, which is a failure that comes before a file is
    // touched.
    Json ToJson() const { throw std::runtime_error("it is broken"); }
    void FromJson(const Json&) {}
};

namespace fs = std::filesystem;
using testing::HasSubstr;

struct DatabaseManagerTest : GameTest {
    DatabaseManagerTest() { Start<GameManager, DatabaseManager>(); }

    fs::path FileOf(std::string_view key) const { return folder.path / std::string(key).append(".database"); }
    DatabaseManager& Saves() { return Get<DatabaseManager>(); }
    // What the next start would find; -1 when there is no record.
    int CoinsOnDisk(std::string_view key) {
        // Reads the file directly, so a record that is merely queued or held in memory counts as
        // absent.
        if (!fs::exists(FileOf(key))) return -1;
        return FromJson<std::shared_ptr<WalletRecord>>(ReadFile(FileOf(key)))->coins;
    }
    // Nothing can be written under this key.
    void Block(std::string_view key) { fs::create_directory(FileOf(key).native() + ".tmp"); }
    // Writes go to the .tmp name first, and a directory in that place makes them fail with "Is a
    // directory" until it is removed here.
    void Unblock(std::string_view key) { fs::remove(FileOf(key).native() + ".tmp"); }
    // A directory created at this path stops a batch one step earlier than Block() does: its
    // pending file can't be written, so nothing of it is durable.
    const fs::path pendingObstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
};

TEST_F(DatabaseManagerTest, WritesManyQueuedChangesOnceWithTheStateAtThatTime) {
    const auto wallet = Make<WalletRecord>(1);
    Saves().ProvideByQueue("wallet", Make<WalletRecord>(7));
    // The delay of the queue must run on real time, so it goes on although game time stands still.
    application->clock->SetTimeScale(0);
    Pass(0.75);
    // Replaces the queued 7 without starting the delay again: the file is missing after 0.75
    // seconds and there after 1.25. It holds 2, not 1, because the text is made when the record is
    // written.
    Saves().ProvideByQueue("wallet", wallet);
    wallet->coins = 2;
    EXPECT_EQ(CoinsOnDisk("wallet"), -1);
    Pass(0.5);
    EXPECT_EQ(CoinsOnDisk("wallet"), 2);

    // The record has left the queue, so a change that isn't provided again stays in memory.
    wallet->coins = 3;
    Pass(2);
    EXPECT_EQ(CoinsOnDisk("wallet"), 2);
}

TEST_F(DatabaseManagerTest, AnImmediateWriteReplacesAQueuedOne) {
    Saves().ProvideByQueue("wallet", Make<WalletRecord>(1));
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(2));
    EXPECT_EQ(CoinsOnDisk("wallet"), 2);
    // Long enough for the queue to run, which would bring back the 1 if the older entry were still
    // in it.
    Pass(2);
    EXPECT_EQ(CoinsOnDisk("wallet"), 2);
}

TEST_F(DatabaseManagerTest, WritesTheQueueWhenThePlayerLeaves) {
    // The key of each way is also the name of its record, so no way can pass on a file from
    // another. The one that destroys the application has to be last, since Saves() can't be used
    // after it.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"focus", [&] { application->OnFocus.Raise(false); }},
        {"pause", [&] { application->OnPause.Raise(true); }},
        {"quit", [&] { application->OnQuit.Raise(); }},
        {"end", [&] { application.reset(); }},
    };
    for (const auto& [key, leave] : ways) {
        Saves().ProvideByQueue(key, Make<WalletRecord>(5));
        leave();
        EXPECT_EQ(CoinsOnDisk(key), 5) << key;
    }
}

TEST_F(DatabaseManagerTest, ReadsBackRecordsAndValues) {
    ExpectError("Received key none is null or empty");
    using Counts = Map<std::string, int>;
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(12));
    Saves().ProvideImmediatly("counts", Counts{{"plank", 3}});
    // A restarted manager has to read the files, so the values below don't come from memory.
    Restart();
    EXPECT_EQ(Saves().Receive<WalletRecord>("wallet")->coins, 12);
    EXPECT_EQ(*Saves().Receive<Counts>("counts"), (Counts{{"plank", 3}}));
    EXPECT_FALSE(Saves().Contain("none"));
    EXPECT_EQ(Saves().Receive<WalletRecord>("none"), nullptr);
    EXPECT_THAT(log, HasSubstr("Received key none is null or empty"));
}

TEST_F(DatabaseManagerTest, TakesNoKeyThatIsNoFileName) {
    ExpectError("Received key");
    // Refused are empty and blank keys, keys that would lead to another folder, and the name that
    // the manager uses for its own pending batch.
    for (const char* key : {"", " \t", "../wallet", "/tmp/wallet", "a/b", "PurchaseProtection.PendingWriteBatch"}) {
        Saves().ProvideImmediatly(key, 1);
        Saves().ProvideByQueue(key, 1);
        Saves().ProvideTogether([&] { Saves().ProvideImmediatly(key, 1); });
        Saves().FlushPendingWrites();
        EXPECT_FALSE(Saves().Contain(key)) << key;
        EXPECT_EQ(Saves().Receive<int>(key), nullptr) << key;
    }
    // This file comes from the start of the manager. A rejected key must leave nothing beside it.
    EXPECT_EQ(ListFiles(folder.path), (std::vector<fs::path>{"ApplicationVersion.database"}));
}

TEST_F(DatabaseManagerTest, ProvidesAllTogether) {
    const auto wallet = Make<WalletRecord>(100), cards = Make<WalletRecord>(0);
    const auto buy = [&] {
        // Both records are provided before they are changed, and the files must hold the later
        // state: 100 - 60 = 40 coins for the wallet and 0 + 1 for the cards.
        Saves().ProvideByQueue("wallet", wallet);
        wallet->coins -= 60;
        Saves().ProvideImmediatly("cards", cards);
        cards->coins += 1;
        EXPECT_TRUE(Saves().IsWriteBatchOpen());
        EXPECT_EQ(CoinsOnDisk("cards"), -1);
    };
    // Queued before the group begins, but written along with it.
    Saves().ProvideByQueue("earlier", Make<WalletRecord>(3));
    Saves().ProvideTogether([&] {
        // The end of an inner group writes nothing; the files appear when the outermost one ends.
        Saves().ProvideTogether(buy);
        EXPECT_EQ(CoinsOnDisk("cards"), -1);
    });
    EXPECT_EQ(CoinsOnDisk("wallet"), 40);
    EXPECT_EQ(CoinsOnDisk("cards"), 1);
    EXPECT_EQ(CoinsOnDisk("earlier"), 3);

    // What has happened before the exception can't be undone here, so it is still written.
    EXPECT_THROW(Saves().ProvideTogether([&] {
        Saves().ProvideByQueue("wallet", Make<WalletRecord>(7));
        throw std::runtime_error("the card is gone");
    }),
                 std::runtime_error);
    EXPECT_FALSE(Saves().IsWriteBatchOpen());
    Pass(2);
    EXPECT_EQ(CoinsOnDisk("wallet"), 7);
}

TEST_F(DatabaseManagerTest, ADroppedBatchLeavesNoTrace) {
    const auto wallet = Make<WalletRecord>(100);
    Saves().ProvideByQueue("wallet", wallet);
    {
        std::optional<DatabaseManager::WriteBatch> batch;
        // The wallet is still queued with 100, and the next line changes that same object. Opening
        // the batch therefore has to fix the queued state first, or dropping the batch would still
        // save 40.
        batch = Saves().BeginWriteBatch();
        wallet->coins = 40;
        Saves().ProvideByQueue("wallet", wallet);
        Saves().ProvideImmediatly("cards", Make<WalletRecord>(1));
        // Leaving normally writes what waits. What belongs to an open batch must be left out,
        // however long it stays open.
        application->OnPause.Raise(true);
        Pass(2);
        // What the batch holds isn't visible to readers before it is committed.
        EXPECT_EQ(Saves().Receive<WalletRecord>("wallet")->coins, 100);
    }
    // The batch was destroyed without a commit. Neither the delay nor the restart may bring its
    // records back.
    Pass(2);
    Restart();
    EXPECT_EQ(CoinsOnDisk("wallet"), 100);
    EXPECT_EQ(CoinsOnDisk("cards"), -1);
}

TEST_F(DatabaseManagerTest, ABatchTellsHowFarAFailedCommitGot) {
    auto batch = Saves().BeginWriteBatch();
    Saves().ProvideByQueue("wallet", Make<WalletRecord>(1));
    // The commit fails before the pending file exists, so nothing is kept and IsDurable() stays
    // false.
    fs::create_directory(pendingObstacle);
    EXPECT_THROW(batch.Commit(), fs::filesystem_error);
    EXPECT_FALSE(batch.IsDurable());
    // The failed batch is still open, and a second one can't be begun beside it until Dispose() is
    // called.
    EXPECT_THROW((void)Saves().BeginWriteBatch(), std::logic_error);
    batch.Dispose();
    fs::remove(pendingObstacle);

    batch = Saves().BeginWriteBatch();
    Saves().ProvideByQueue("wallet", Make<WalletRecord>(2));
    // This time the pending file is written and the move to the wallet's own file fails. Commit()
    // throws here too, so the caller needs IsDurable() to learn that the batch will be kept.
    Block("wallet");
    EXPECT_THROW(batch.Commit(), fs::filesystem_error);
    EXPECT_TRUE(batch.IsDurable());
    // Beginning a batch first finishes the moves left over from the last one. That fails here with
    // a file error, not a logic error, since a durable batch no longer counts as open.
    EXPECT_THROW((void)Saves().BeginWriteBatch(), fs::filesystem_error);
    Unblock("wallet");

    auto next = Saves().BeginWriteBatch();
    EXPECT_EQ(CoinsOnDisk("wallet"), 2);
    // Disposing of the old batch late must not close the new one. The commit that follows has no
    // records and still succeeds.
    batch.Dispose();
    next.Commit();
    EXPECT_THAT(log, HasSubstr("[PurchaseProtection] Save batch committed; files=0"));
}

TEST_F(DatabaseManagerTest, SetsUnreadableRecordsAsideAndKeepsTheOthers) {
    ExpectError("can't be read; it is kept as");
    const std::string whole = ToJson(WalletRecord(8));
    const std::pair<std::string, std::string> damaged[] = {
        {"cut", whole.substr(0, whole.size() / 2)},
        {"other_class", ToJson(CardsRecord())},
        {"unknown_class", R"({"$type":"Nonsense"})"},
        {"random", std::string("\x93\x00\xff{\x1f", 5)},
        {"empty", ""},
        {"zeros", std::string(100, '\0')},
    };
    ReplaceFile(FileOf("good"), whole);
    for (const auto& [key, text] : damaged) ReplaceFile(FileOf(key), text);
    // A directory that has the name of a record's file can't be read either.
    fs::create_directory(FileOf("folder"));
    Restart();

    for (const auto& [key, text] : damaged) {
        EXPECT_THROW(Saves().Receive<WalletRecord>(key), FormatError) << key;
        // Receive() throws but leaves the file as it was. It is Find() below that treats the
        // record as absent, with a copy of its bytes kept under .unreadable.
        EXPECT_EQ(ReadFile(FileOf(key)), text) << key;
        EXPECT_EQ(Saves().Find<WalletRecord>(key), nullptr) << key;
        EXPECT_FALSE(Saves().Contain(key)) << key;
        EXPECT_THAT(log, HasSubstr(key + ".database can't be read")) << key;
        EXPECT_EQ(ReadFile(FileOf(key).native() + ".unreadable"), text) << key;
    }
    EXPECT_EQ(Saves().Find<WalletRecord>("folder"), nullptr);
    // Once Find() has dealt with the directory, its name is free for a real record.
    Saves().ProvideImmediatly("folder", Make<WalletRecord>(9));
    EXPECT_EQ(CoinsOnDisk("folder"), 9);
    EXPECT_EQ(Saves().Receive<WalletRecord>("good")->coins, 8);
}

// The process can open no file until End() is called.
class ShortageOfHandles {
public:
    ShortageOfHandles() {
        getrlimit(RLIMIT_NOFILE, &_usual);
        // Only the soft limit drops to 0. The hard limit stays, because a process without special
        // rights can raise its soft limit up to the hard one but can't raise the hard one again.
        const rlimit none{0, _usual.rlim_max};
        setrlimit(RLIMIT_NOFILE, &none);
    }
    ~ShortageOfHandles() { End(); }
    // Sets the saved limit again, so calling it early and once more from the destructor does no
    // harm.
    void End() const { setrlimit(RLIMIT_NOFILE, &_usual); }

private:
    rlimit _usual;
};

TEST_F(DatabaseManagerTest, AReadThatTheSystemRefusesOnceCostsNothing) {
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(500));
    const ShortageOfHandles shortage;
    // The first log message ends the shortage. The manager reports the refused read and then tries
    // again, so that second try succeeds.
    const auto listener = application->log->Listen([&](const LogMessage&) { shortage.End(); });
    EXPECT_EQ(Saves().Find<WalletRecord>("wallet")->coins, 500);
    EXPECT_THAT(log, HasSubstr("A read was refused"));

    // After a read that succeeded in the end, the record must be open to writing again.
    Saves().ProvideTogether([&] { Saves().ProvideByQueue("wallet", Make<WalletRecord>(400)); });
    EXPECT_EQ(CoinsOnDisk("wallet"), 400);
}

TEST_F(DatabaseManagerTest, AReadThatTheSystemKeepsRefusingCostsNoRecord) {
    ExpectError("Too many open files");
    ExpectError("so it is not overwritten");
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(500));
    application->settingsStore->SetText("PlayerName", "Ada");
    const ShortageOfHandles shortage;
    // The shortage lasts through the retries, so the record's content stays unknown. Throwing
    // keeps this apart from a missing record, which gives null.
    EXPECT_THROW(Saves().Find<WalletRecord>("wallet"), fs::filesystem_error);
    // This store is opened while its file can't be read. Its later SetText() must not replace the
    // name that is already on disk.
    SettingsStore unread(folder.path);
    shortage.End();
    unread.SetText("PlayerName", "Player1000");

    // The manager goes on as if the player were new.
    {
        DatabaseManager::WriteBatch batch = Saves().BeginWriteBatch();
        Saves().ProvideByQueue("wallet", Make<WalletRecord>(0));
        // A batch that would overwrite the unread wallet is refused as a whole, and the caller
        // hears of it.
        EXPECT_THROW(batch.Commit(), std::runtime_error);
    }
    Saves().ProvideByQueue("wallet", Make<WalletRecord>(0));
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(0));
    // The wallet writes above are held back, but they must not stop other records from being
    // saved.
    Saves().ProvideTogether([&] { Saves().ProvideByQueue("cards", Make<WalletRecord>(1)); });
    Pass(2);
    Restart();
    EXPECT_EQ(application->settingsStore->GetText("PlayerName"), "Ada");
    EXPECT_EQ(Saves().Find<WalletRecord>("wallet")->coins, 500);
    EXPECT_EQ(CoinsOnDisk("cards"), 1);
}

TEST_F(DatabaseManagerTest, KeepsWhatCouldNotBeWritten) {
    ExpectError("Is a directory");
    const std::pair<const char*, std::function<void(int)>> ways[] = {
        {"at once", [&](int coins) { Saves().ProvideImmediatly("wallet", Make<WalletRecord>(coins)); }},
        {"queued",
         [&](int coins) {
             Saves().ProvideByQueue("wallet", Make<WalletRecord>(coins));
             Pass(2);
         }},
        {"together",
         [&](int coins) {
             // An older queued state of 0, which the group has to replace: the check below expects
             // the new count even though the group can't be written.
             Saves().ProvideByQueue("cards", Make<WalletRecord>(0));
             Saves().ProvideTogether([&] {
                 Saves().ProvideImmediatly("wallet", Make<WalletRecord>(coins));
                 Saves().ProvideImmediatly("cards", Make<WalletRecord>(coins));
             });
             EXPECT_EQ(Saves().Find<WalletRecord>("cards")->coins, coins);
         }},
    };
    int coins = 0;
    for (const auto& [way, write] : ways) {
        SCOPED_TRACE(way);
        Block("wallet");
        fs::create_directory(pendingObstacle);
        write(++coins);
        // The file still holds the previous way's count, or doesn't exist in the first round. In
        // the second round it holds 1 while Find() already answers 2.
        EXPECT_EQ(CoinsOnDisk("wallet"), coins > 1 ? coins - 1 : -1);
        EXPECT_EQ(CoinsOnDisk("cards"), -1);
        EXPECT_TRUE(Saves().Contain("wallet"));
        EXPECT_EQ(Saves().Find<WalletRecord>("wallet")->coins, coins);
        // Writes that fail in the background are logged and retried. Asking for a flush or a new
        // batch reports the same failure to the caller.
        EXPECT_THROW(Saves().FlushPendingWrites(), fs::filesystem_error);
        EXPECT_THROW((void)Saves().BeginWriteBatch(), fs::filesystem_error);

        Unblock("wallet");
        fs::remove(pendingObstacle);
        // Nothing is provided again here: the manager itself has kept the record and writes it
        // once the obstacle is gone.
        Saves().FlushPendingWrites();
        EXPECT_EQ(CoinsOnDisk("wallet"), coins);
    }
    EXPECT_EQ(CoinsOnDisk("cards"), coins);
}

TEST_F(DatabaseManagerTest, ARecordThatHasNoTextHoldsUpNoOther) {
    ExpectError("it is broken");
    Saves().ProvideByQueue("broken", BrokenRecord());
    // An immediate write has to succeed although a record that throws is still in the queue.
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(1));
    EXPECT_EQ(CoinsOnDisk("wallet"), 1);
}

// The batch is safe in the pending file, but one of its records can't be moved to its own file yet.
TEST_F(DatabaseManagerTest, ABatchThatCannotBeMovedYetCountsAsWritten) {
    ExpectError("Is a directory");
    Saves().ProvideImmediatly("cards", Make<WalletRecord>(0));
    Block("wallet");
    // No exception leaves this call: the batch is already durable, and the wallet's blocked move
    // is merely postponed.
    Saves().ProvideTogether([&] {
        Saves().ProvideImmediatly("cards", Make<WalletRecord>(1));
        Saves().ProvideImmediatly("wallet", Make<WalletRecord>(1));
    });
    // The first round runs in the same session, the second after a restart, when the pending file
    // is all that is left of the wallet's 1.
    for (int run = 0; run < 2; ++run) {
        EXPECT_EQ(Saves().Receive<WalletRecord>("cards")->coins, 1);
        EXPECT_EQ(Saves().Receive<WalletRecord>("wallet")->coins, 1);
        EXPECT_THROW((void)Saves().BeginWriteBatch(), fs::filesystem_error);
        Restart();
    }
    Unblock("wallet");
    // The postponed batch has to be finished before this write. In the other order, its older 1
    // would replace the 2 in the cards file.
    Saves().ProvideImmediatly("cards", Make<WalletRecord>(2));
    EXPECT_EQ(CoinsOnDisk("wallet"), 1);
    EXPECT_EQ(CoinsOnDisk("cards"), 2);
}

TEST_F(DatabaseManagerTest, APendingFileThatMakesNoSenseIsReportedOnce) {
    ExpectError("PendingWriteBatch.pending can't be read");
    const fs::path pending = folder.path / "PurchaseProtection.PendingWriteBatch.pending";
    // Each text of the pending file is paired with the message it must cause. The fourth also has
    // the valid key wallet, yet one bad key rejects the whole batch.
    const std::pair<const char*, const char*> cases[] = {
        {"", "Purchase write batch is empty."},
        {"null", "Purchase write batch is empty."},
        {R"({"wallet": "1)", "column"},
        {R"({"wallet":"1","../wallet":"1"})", "Invalid purchase write batch key."},
        {R"({"PurchaseProtection.PendingWriteBatch":"1"})", "Invalid purchase write batch key."},
    };
    for (const auto& [text, message] : cases) {
        ReplaceFile(pending, text);
        // Cleared so that the message found below comes from this round's restart.
        log.clear();
        Restart();
        EXPECT_THAT(log, HasSubstr(message)) << text;
        // The file is removed after the report, so the next start neither meets it again nor is
        // held up by it.
        EXPECT_FALSE(fs::exists(pending));
        EXPECT_FALSE(Saves().Contain("wallet"));
    }
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(4));
    EXPECT_EQ(CoinsOnDisk("wallet"), 4);
}

TEST_F(DatabaseManagerTest, CarriesAllSavesInOneText) {
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(5));
    Saves().ProvideByQueue("cards", Make<WalletRecord>(1));
    // The cards are still queued, and packing has to include them. With the version file that
    // makes three files.
    const std::string bundle = Saves().PackSaves();
    EXPECT_THAT(bundle, HasSubstr("wallet.database||" + ToBase64(ToJson(WalletRecord(5))) + "**"));

    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(6));
    // This record isn't in the bundle. Replacing the saves has to drop it from the queue too, or
    // it would turn up after the restart.
    Saves().ProvideByQueue("later", Make<WalletRecord>(6));
    const PackedFiles files = FromBundle(bundle);
    EXPECT_EQ(files.size(), 3u);
    // With Then::Close the manager takes no more writes, so the 7 below can't spoil the replaced
    // wallet.
    Saves().ReplaceSaves(files, DatabaseManager::Then::Close);
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(7));  // by those who don't know it yet
    Restart();
    EXPECT_EQ(Saves().Receive<WalletRecord>("wallet")->coins, 5);
    EXPECT_EQ(Saves().Receive<WalletRecord>("cards")->coins, 1);
    EXPECT_FALSE(Saves().Contain("later"));
}

TEST_F(DatabaseManagerTest, MergesSomeFilesAndSplitsThemAgain) {
    ExpectError("The saves can't be merged");
    const fs::path merged = folder.path / "merged.json";
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(5));
    EXPECT_FALSE(Saves().TrySplitSaveFile(merged).GetResult());
    // One missing file makes the merge fail, so an incomplete result isn't passed off as a
    // success.
    EXPECT_FALSE(Saves().TryMergeSaveFiles({"wallet.database", "none.database"}, merged).GetResult());
    ReplaceFile(folder.path / "picked/avatar.png", "picture");
    // The folder part isn't kept: picked/avatar.png is merged, and avatar.png comes out beside the
    // saves.
    EXPECT_TRUE(Saves().TryMergeSaveFiles({"wallet.database", "picked/avatar.png"}, merged).GetResult());
    Saves().ProvideImmediatly("wallet", Make<WalletRecord>(6));
    EXPECT_TRUE(Saves().TrySplitSaveFile(merged).GetResult());
    EXPECT_EQ(ReadFile(folder.path / "avatar.png"), "picture");
    EXPECT_EQ(Saves().Receive<WalletRecord>("wallet")->coins, 5);

    // The bad name stands second, after a valid entry for the wallet. The wallet stays at 5, so
    // names are checked before the first file is replaced.
    for (const std::string name : {"../x", "..", " "}) {
        ReplaceFile(merged, R"([{"Filename":"wallet.database","Content":"Zg=="},{"Filename":")" + name +
                                R"(","Content":"Zg=="}])");
        EXPECT_THROW(Saves().TrySplitSaveFile(merged).GetResult(), FormatError) << name;
        EXPECT_EQ(Saves().Receive<WalletRecord>("wallet")->coins, 5) << name;
    }
}

TEST_F(DatabaseManagerTest, KeepsQuickSaves) {
    ExpectError("Received quicksave key is null or empty");
    ExpectError("in the quick save name");
    Saves().ProvideQuickSave("name", std::string("Ada"));
    Saves().ProvideQuickSave("level", 12);
    Saves().ProvideQuickSave("wallet", Make<WalletRecord>(3));
    Saves().ProvideQuickSave("", 12);
    EXPECT_THAT(log, HasSubstr("Received quicksave key is null or empty"));
    KillAndRestart();
    EXPECT_EQ(Saves().ReceiveQuickSave<std::string>("name"), "Ada");
    // A stored number can also be read as text, and as another numeric type below.
    EXPECT_EQ(Saves().ReceiveQuickSave<std::string>("level"), "12");
    EXPECT_EQ(Saves().ReceiveQuickSave<float>("level"), 12);
    // Text that is no number gives 0 and an error in the log, not an exception.
    EXPECT_EQ(Saves().ReceiveQuickSave<int>("name"), 0);
    EXPECT_EQ(Saves().ReceiveQuickSave<std::shared_ptr<WalletRecord>>("wallet")->coins, 3);
    EXPECT_THAT(ReadFile(FileOf("QuickSaves")), testing::StartsWith(R"({"$type":"Map",)"));
    // The file begins with $type as its own marker, which must not pass for a quick save.
    EXPECT_FALSE(Saves().ContainQuickSave("$type"));
    Saves().ClearQuickSaves();
    // Clearing removes the file at once, so a kill right afterwards can't bring the values back.
    EXPECT_FALSE(fs::exists(FileOf("QuickSaves")));
    KillAndRestart();
    EXPECT_FALSE(Saves().ContainQuickSave("name"));
}

TEST_F(DatabaseManagerTest, KnowsTheVersionsThatThePlayerHasRun) {
    // Plays a start of the given version in the same folder, so the history carries over from one
    // call to the next.
    const auto update = [&](const char* version) {
        settings.version = version;
        Restart();
    };
    EXPECT_EQ(Saves().GetLatestApplicationVersionTransition(), "First install -> 1.0.0");
    EXPECT_FALSE(Saves().CurrentSessionHadApplicationVersionTransition());

    update("1.1.0");
    EXPECT_TRUE(Saves().CurrentSessionHadApplicationVersionTransition());
    // The same version again adds no entry to the history. The change seen in the last session now
    // counts as that of the previous one.
    update("1.1.0");
    EXPECT_FALSE(Saves().CurrentSessionHadApplicationVersionTransition());
    EXPECT_TRUE(Saves().PreviousSessionHadApplicationVersionTransition());
    EXPECT_EQ(Saves().GetApplicationVersionHistory(), "1.0.0 -> 1.1.0");

    ReplaceFile(FileOf("ApplicationVersion"), R"("1.2.0")");  // an older form
    update("1.3.0");
    EXPECT_EQ(Saves().GetLatestApplicationVersionTransition(), "1.2.0 -> 1.3.0");
    EXPECT_EQ(ReadFile(FileOf("ApplicationVersion")),
              R"({"VersionHistory":["1.2.0","1.3.0"],"LastSessionHadVersionTransition":true})");

    // Blank and null entries are dropped and repeats next to each other become one, but a return
    // to an earlier version stays: 1.0, 1.1, 1.0. Starting 1.0 then adds nothing, as it is already
    // the last.
    ReplaceFile(FileOf("ApplicationVersion"), R"({"VersionHistory":["1.0"," ",null,"1.0","1.1","1.0"]})");
    update("1.0");
    EXPECT_EQ(Saves().GetApplicationVersionHistory(), "1.0 -> 1.1 -> 1.0");

    // A history that is cut off can't be recovered. The start goes on with a new one that holds
    // just the running version.
    ReplaceFile(FileOf("ApplicationVersion"), R"({"VersionHis)");
    update("1.4");
    EXPECT_THAT(log, HasSubstr("Could not read the application version history: "));
    EXPECT_THAT(Saves().ApplicationVersionHistory(), testing::ElementsAre("1.4"));
}

}  // namespace game

/*
 * Sends problem reports to small local web servers with prepared answers and checks the raw
 * requests, the outcome and the log files. A report goes out as a text message, then as a group of
 * files, and, if an ingest address is set, as JSON to that too. Sending spans many frames, so
 * tests submit, run frames until the result is there, and then look at what the servers received.
 * The second concern is the run log behind the reports: what reaches the disk and when, what
 * survives a kill, and which personal or secret texts must be masked in it.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/scope_guard.h"
#include "engine/content/content.h"
#include "engine/device/local_settings.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/devtools/report/support_report_config.h"
#include "game/devtools/report/support_report_manager.h"
#include "game/services/addresses.h"
#include "game/services/cheats/cheats_config.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"
#include "tests/game/mishaps/file_moves.h"
#include "tests/web_server.h"

namespace game {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

struct SupportReportTest : GameWith<GameManager, DatabaseManager, SupportReportManager> {
    // The colon matters: in an encoded address it turns into %3A, so the token can show up in two
    // spellings and both have to be masked.
    static constexpr const char* Token = "4711:s3cr3t-t0ken";

    // The length is counted in bytes, as HTTP wants it. With a wrong number the client would cut
    // the body or wait for more.
    static std::string Answer(int status, const std::string& body) {
        return "HTTP/1.1 " + std::to_string(status) + " So\r\nContent-Length: " + std::to_string(body.size()) +
               "\r\n\r\n" + body;
    }
    static void SendTo(const std::string& address) {
        LocalSettings::Set("chatServiceAddress", address);
        LocalSettings::Set("reportBotToken", Token);
        LocalSettings::Set("reportChatId", "-100");
    }
    SupportReportManager& Reports() { return Get<SupportReportManager>(); }
    std::string Read(std::string_view name) { return ReadFile(folder.path / name); }
    // Entries may still be held in memory, so they are written out before the file is read.
    std::string ReadRunLog() {
        Reports().Config().LogCollector->PersistCurrentSessionLog();
        return Read("SessionLog_Current.txt");
    }
    // Frames pass, but no time of the game, until the server has had its say.
    void WaitUntil(const std::function<bool()>& isDone) {
        // Gives up after 20,000 tries of at least 1 ms, some 20 seconds, and returns without a
        // failure. The checks after the call have to notice that the condition wasn't met.
        for (int tries = 0; tries < 20'000 && !isDone(); ++tries) {
            application->Frame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    ReportOutcome Submit(std::string picture = {}) {
        const auto report = Reports().SubmitReport({"Ada Byron", "ada@example.org", "It & fell", std::move(picture)});
        WaitUntil([&] { return report.IsDone(); });
        return report.GetResult();
    }
};

TEST_F(SupportReportTest, AReportArrivesWithItsTextPictureLogsAndSaves) {
    // Answers are given in order: the first goes to the text message, the second to the files. The
    // id 77 from the first must turn up in the JSON for ingest.
    WebServer chat({Answer(200, R"({"ok":true,"result":{"message_id":77}})"), Answer(200, "{}")}),
        ingest({Answer(200, "")});
    SendTo(chat.address);
    LocalSettings::Set("ingestAddress", ingest.address + "/in");
    LocalSettings::Set("ingestSecret", "hush");
    // The quotes in the name would end the filename field of the multipart header early, hence the
    // %22 expected below.
    ReplaceFile(folder.path / "my \"shot\".png", "pixels");
    Get<DatabaseManager>().ProvideByQueue("wallet", 5);
    Log::Info("The wall fell.");

    const auto report =
        Reports().SubmitReport({"Ada Byron", "ada@example.org", "It & fell", folder.path / "my \"shot\".png"});
    // The first report is still under way, so a second one is turned away at once and sends
    // nothing.
    EXPECT_EQ(Submit(), ReportOutcome::Busy);
    // The ingest request isn't covered by the report's result, so it is waited for separately.
    WaitUntil([&] { return report.IsDone() && !ingest.GetRequests().empty(); });
    EXPECT_EQ(report.GetResult(), ReportOutcome::Sent);

    const std::string requests = chat.GetRequests();
    size_t place = 0;
    for (const std::string& piece : std::vector<std::string>{
             "POST /bot" + std::string(Token) + "/sendMessage ", "x-www-form-urlencoded",
             "\r\n\r\nchat_id=-100&text=%D0%98%D0%BC%D1%8F%20-%20Ada%20Byron%0A", "It%20%26%20fell", "/sendMediaGroup ",
             "multipart/form-data; boundary=", "name=\"chat_id\"\r\n\r\n-100\r\n",
             "name=\"file0\"; filename=\"my %22shot%22.png\"\r\nContent-Type: "
             "application/octet-stream\r\n\r\npixels\r\n",
             "name=\"file1\"; filename=\"SupportReportLogs.txt\"", "Application version history: 1.0.0\n",
             "===== PREVIOUS SESSION =====\nNo session log is available.\n\n===== CURRENT SESSION =====\n",
             "[2026-01-05 00:00:00.000 +00:00] [Log] The wall fell.\n", "name=\"file2\"; filename=\"ReportSave.txt\"",
             "wallet.database||NQ==**", "name=\"media\"\r\n\r\n[{\"type\":\"document\",\"media\":\"attach://file0\"},{",
             "attach://file2\"}]\r\n--"}) {
        // Each search starts where the last piece was found, so the pieces must occur in this
        // order. ASSERT stops at the first one missing, since a search from npos would fail for
        // the rest as well.
        place = requests.find(piece, place);
        ASSERT_NE(place, std::string::npos) << piece << "\nin\n" << requests;
    }
    EXPECT_THAT(ingest.GetRequests(), AllOf(HasSubstr("POST /in "), HasSubstr("X-Ingest-Secret: hush"),
                                            HasSubstr("{\"text\":\"Имя - Ada Byron\\n"),
                                            HasSubstr("Язык - English\\nПокупки - none\\nМатчей: 0"),
                                            HasSubstr("A/B tests:\\n-\\n\\nSegments:\\n\\n\\n\\nОписание проблемы "
                                                      "-\\nIt & fell\",\"report_message_id\":77}")));
    // The log may record that a report was made, but not who made it.
    EXPECT_THAT(ReadRunLog(),
                AllOf(HasSubstr("Report submitted with description: "), Not(HasSubstr("Ada")), Not(HasSubstr("ada@"))));
}

TEST_F(SupportReportTest, TheOutcomeTellsWhatTheServerDidAndTheTokenIsNeverLogged) {
    EXPECT_EQ(Submit(), ReportOutcome::NoAddress);

    const std::string echo = "No such page: /bot" + std::string(Token) + "/sendMediaGroup (4711%3As3cr3t-t0ken)";
    // Three submissions use up two answers each. The first is Sent, though the reply to its text
    // can't be parsed. The second fails by the 403 for its text, and its files are still sent,
    // which takes the fourth answer. The third fails by the 404 for its files.
    WebServer chat({Answer(200, "nonsense"), Answer(200, ""), Answer(403, ""), Answer(200, ""), Answer(200, "{}"),
                    Answer(404, echo)});
    SendTo(chat.address);
    // A picture that doesn't exist is left out, and the log moves up to file0.
    EXPECT_EQ(Submit(folder.path / "gone.png"), ReportOutcome::Sent);
    EXPECT_THAT(log, HasSubstr("Failed to parse Telegram sendMessage response for message_id"));
    EXPECT_THAT(chat.GetRequests(), HasSubstr("name=\"file0\"; filename=\"SupportReportLogs.txt\""));
    EXPECT_EQ(Submit(), ReportOutcome::Failed);
    // The server repeats the token plainly and encoded, and neither secret part may get through to
    // the log.
    ExpectError("No such page: /bot***/sendMediaGroup (4711%3A***)");
    EXPECT_EQ(Submit(), ReportOutcome::Failed);

    // The server has no more answers, and leaves each request waiting.
    ReadAuthored(R"({ "_textTimeoutSeconds": 0.2, "_filesTimeoutSeconds": 0.2 })",
                 *Reports().Config().TelegramReporter);
    ExpectError("The chat service didn't take the files");
    // With both limits cut to 0.2 seconds, the report fails long before WaitUntil gives up.
    EXPECT_EQ(Submit(), ReportOutcome::Failed);

    // Looks through the log, the run log and both attached files, since a leak in any of them
    // would leave the player's machine or stay on its disk.
    for (const std::string& text : {log, ReadRunLog(), Read("SupportReportLogs.txt"), Read("ReportSave.txt")})
        EXPECT_THAT(text, AllOf(Not(HasSubstr(Token)), Not(HasSubstr("127.0.0.1"))));
}

TEST_F(SupportReportTest, APackagesRelayGetsReportsWithoutTokenAndChat) {
    WebServer relay({Answer(200, "{}"), Answer(200, "{}")});
    // No local settings are made here. The relay's address alone is enough, and token and chat
    // stay empty in the requests.
    Addresses::Get().supportRelay = relay.address;
    EXPECT_EQ(Submit(), ReportOutcome::Sent);
    EXPECT_THAT(relay.GetRequests(), AllOf(HasSubstr("POST /bot/sendMessage "), HasSubstr("\r\n\r\nchat_id=&text="),
                                           HasSubstr("POST /bot/sendMediaGroup ")));
}

TEST_F(SupportReportTest, ASaveThatTheSystemRefusesToReadCostsTheReportNoOther) {
    ExpectError("while packing the saves");
    WebServer chat({Answer(200, "{}"), Answer(200, "{}")});
    SendTo(chat.address);
    Get<DatabaseManager>().ProvideByQueue("wallet", 5);
    std::filesystem::create_symlink("/proc/self/mem", folder.path / "cards.database");  // It can be opened, not read.
    EXPECT_EQ(Submit(), ReportOutcome::Sent);
    // The report packs what can be read and names the failed save in its log. PackSaves, called
    // directly, throws instead of returning a part.
    EXPECT_THAT(Read("ReportSave.txt"), HasSubstr("wallet.database||NQ==**"));
    EXPECT_THAT(Read("SupportReportLogs.txt"), HasSubstr("cards.database]"));
    EXPECT_ANY_THROW(Get<DatabaseManager>().PackSaves());
}

TEST_F(SupportReportTest, AnErrorInEachFrameDoesNotWaitForTheDisk) {
    ExpectError("ouch");
    // The counter is shared and keeps running, so its value before the loop is what counts. The
    // last error must be in the file although no flush was made for it.
    const int flushes = FileMoves::flushes;
    for (int frame = 0; frame < 10; ++frame) {
        Log::Error(Format("Ouch {0}: ouch", frame));
        application->Frame();
    }
    EXPECT_THAT(Read("SessionLog_Current.txt"), HasSubstr("Ouch 9"));
    EXPECT_EQ(FileMoves::flushes, flushes);
}

using RunLogTest = GameTest;

// Uses the plain fixture, because the damaged file has to be in place before the managers are
// added and started.
TEST_F(RunLogTest, TellsWhichSavesWereLostAtTheStart) {
    ExpectError("QuickSaves.database can't be read");
    ReplaceFile(folder.path / "QuickSaves.database", "{");
    AddAll();
    Start();
    EXPECT_THAT(ReadFile(folder.path / "SessionLog_Current.txt"), HasSubstr("QuickSaves.database can't be read"));
}

TEST_F(SupportReportTest, NeitherARefusalNorADescriptionNorAPathTellsTheLogWhoThePlayerIs) {
    WebServer chat({Answer(200, "{}"), Answer(200, "{}")}),
        ingest({Answer(422, R"({"refused": "\u0410\u0434\u0430 \"B\"\nada@example.org", "header": "hush"})")});
    SendTo(chat.address);
    LocalSettings::Set("ingestAddress", ingest.address);
    LocalSettings::Set("ingestSecret", "hush");
    const std::string name = "Ада \"B\"";
    const auto report = Reports().SubmitReport({name, "ada@example.org", "Answer " + name + " at ada@example.org", ""});
    // The report may be done before the refusal is logged, so both are awaited.
    WaitUntil([&] { return report.IsDone() && log.find("AI worker") != log.npos; });

    const char* const home = std::getenv("HOME");
    // Copies the old value before setenv runs, since the pointer from getenv may not hold
    // afterwards, and puts it back even if the test ends early.
    const ScopeGuard restoresHome([before = std::string(home ? home : "")] { setenv("HOME", before.c_str(), true); });
    // Makes the test's folder the home directory, so its path has to appear as ~ in the log; a
    // full path often contains the user's name.
    setenv("HOME", folder.path.c_str(), true);
    EXPECT_THAT(ReadRunLog(), AllOf(HasSubstr(R"(request failed: {"refused":"***\n***","header":"***"})"),
                                    HasSubstr("Answer *** at ***\nLog file path: ~/SupportReportLogs.txt\n")));
}

TEST_F(SupportReportTest, WithoutThePlayersPictureTheScreenIsTaken) {
    ReadAuthored(R"({ "_useUserScreenshotInstead": false })", *Reports().Config().ScreenshotFileTaker);
    WebServer chat({Answer(200, "{}"), Answer(200, "{}")});
    SendTo(chat.address);
    EXPECT_EQ(Submit(), ReportOutcome::Sent);
    // The file is checked by the first bytes of the PNG signature, which shows that a real image
    // was attached.
    EXPECT_THAT(chat.GetRequests(),
                HasSubstr("\"Screenshot.png\"\r\nContent-Type: application/octet-stream\r\n\r\n\x89PNG"));
}

TEST_F(SupportReportTest, ATesterSharesLogAndSavesThroughABotOfHisOwn) {
    // One answer is enough, because sharing sends the files without a text message.
    WebServer chat({Answer(200, "{}")});
    SendTo(chat.address);
    LocalSettings::Set("shareBotToken", "other");
    for (const auto& cheat : Content::Load<CheatsConfig>("configs/cheats").Cheats()) {
        if (cheat->GetType().name != "CheatShareSaveLogTelegram") continue;
        // This cheat comes from the content and not from the container, so it needs its services
        // injected before it is used.
        application->container->Inject(*cheat);
        Cast<OneShotCheat>(cheat.get())->Use();
    }
    // Use() hands back no result to wait for, so the arrival of the request serves as the sign.
    WaitUntil([&] { return !chat.GetRequests().empty(); });
    EXPECT_THAT(chat.GetRequests(), AllOf(HasSubstr("POST /botother/sendMediaGroup "),
                                          HasSubstr("\"file1\"; filename=\"ReportSave.txt\"")));
}

TEST_F(SupportReportTest, TheLogOfARunThatWasKilledIsThePreviousOneAtTheNextStart) {
    ExpectError("ouch");
    Log::Error("The first ouch");
    Log::Error("The second ouch");
    // The first error is written at once, the second right after it is held back until a frame has
    // passed.
    EXPECT_THAT(Read("SessionLog_Current.txt"), AllOf(HasSubstr("[Error] The first ouch\n"), Not(HasSubstr("second"))));
    Pass(1.0 / 60);
    // An ordinary message waits in memory and is lost with the kill, while the second error was
    // written during the frame before.
    Log::Info("Never written");
    KillAndRestart();
    EXPECT_THAT(Read("SessionLog_Previous.txt"), AllOf(HasSubstr("The second ouch"), Not(HasSubstr("Never written"))));

    // Within 61 seconds a heartbeat is logged and reaches the disk without an error to push it.
    Pass(61, 0.25);
    KillAndRestart();
    EXPECT_THAT(Read("SessionLog_Previous.txt"),
                HasSubstr("[Diagnostic] [SupportReport] Heartbeat; buffered entries: "));
    KillAndRestart();  // A run that wrote nothing leaves the previous log alone.
    EXPECT_THAT(ReadFile(Reports().SaveLogsToTemporaryFile()), HasSubstr("Heartbeat"));
}

TEST_F(SupportReportTest, TheRunLogDropsChatterAndItsOldestLines) {
    // Midnight in UTC becomes 20:30 of the day before. The half hour and the minus sign put the
    // printed offset to the test.
    application->clock->SetTimeZone(TimeZone::Fixed(TimeSpan::FromHours(-3.5)));
    // Of the seven messages, two are filtered, one by its text and one by its stack trace. Five
    // are captured, and with room for 3 the two oldest go. The purchase line and the assert stay
    // in spite of their prefix.
    const auto collector = Authored<SessionLogCollector>(R"({ "_maxLogEntries": 3 })");
    collector->Initialize();
    for (const LogMessage& message : std::vector<LogMessage>{{LogLevel::Info, "too old", ""},
                                                             {LogLevel::Warning, "a warning", ""},
                                                             {LogLevel::Info, "KelvaraTessik/Init", ""},
                                                             {LogLevel::Info, "chatter", "at assets/kelvaratessik/ads"},
                                                             {LogLevel::Info, "KelvaraTessik/IAP/paid", ""},
                                                             {LogLevel::Info, "ours", "Game\nKelvara.Ads"},
                                                             {LogLevel::Assert, "KelvaraTessik/broken", "somewhere"}})
        collector->HandleLog(message);
    // Nothing asks for the file to be written, so the assert at the end has to bring it to disk.
    EXPECT_EQ(Read("SessionLog_Current.txt"),
              "Captured entries: 5\nFiltered KelvaraTessik non-error entries: 2\n"
              "[2026-01-04 20:30:00.000 -03:30] [Log] KelvaraTessik/IAP/paid\n"
              "[2026-01-04 20:30:00.000 -03:30] [Log] ours\n"
              "[2026-01-04 20:30:00.000 -03:30] [Assert] KelvaraTessik/broken\n");
}

TEST_F(SupportReportTest, PurchasesAreKeptInALedgerAndADamagedOneIsSetAside) {
    // Ids are trimmed and the blank one is dropped, so the ledger holds gems, no_ads, gems and the
    // summary counts gems twice. The changes in the log are after minus before: 4 - 10 = -6 and
    // 520 - 20 = +500.
    for (const char* id : {"  gems  ", " ", "no_ads", "gems"})
        Reports().RecordRealMoneyPurchase(id, 10, 4, 20, 520, true, false);
    // A kill skips the orderly end, so the ledger must have been written with the purchases.
    KillAndRestart();
    EXPECT_EQ(Reports().GetRealMoneyPurchaseIdsSummary(), "gems x2, no_ads");
    EXPECT_THAT(Read("SessionLog_Previous.txt"),
                HasSubstr("[IAP] Completed; productId=gems; source=store; rewardGranted=True; softCurrency=10->4 "
                          "(delta=-6); hardCurrency=20->520 (delta=+500)\n"));

    const std::string file = "SupportReport.RealMoneyPurchaseIds.database";
    EXPECT_EQ(Read(file), R"(["gems","no_ads","gems"])");
    // A ledger cut off in the middle. It is set aside under another name, so the next purchase
    // doesn't overwrite what is left of it.
    ReplaceFile(folder.path / file, R"(["gems","no_)");
    ExpectError("it is kept as");
    KillAndRestart();
    Reports().RecordRealMoneyPurchase("pack", 0, 0, 0, 0, true, true);
    EXPECT_EQ(Read(file + ".unreadable"), R"(["gems","no_)");
}

TEST_F(SupportReportTest, APurchaseThatCannotBeWrittenYetIsInTheLogAndLaterInTheLedger) {
    const auto obstacle = folder.path / "SupportReport.RealMoneyPurchaseIds.database.tmp";
    // Blocks the temporary file of the ledger, so the write fails and the purchase is kept in
    // memory.
    std::filesystem::create_directory(obstacle);
    Reports().RecordRealMoneyPurchase("gems", 0, 0, 0, 500, true, false);
    EXPECT_THAT(ReadRunLog(), HasSubstr("[IAP] Could not persist real-money purchase IDs: "));
    std::filesystem::remove(obstacle);
    // An orderly restart with the obstacle gone: the purchase must get to disk on the way, or the
    // new run wouldn't know it.
    Restart();
    EXPECT_EQ(Reports().GetRealMoneyPurchaseIdsSummary(), "gems");
}

TEST_F(SupportReportTest, TestsAndSegmentsAreNamedAsFarAsTheyAreKnown) {
    const auto block = Authored<ProjectSpecificReportData>(R"({ "_segmentNamesById": { "a": " Payers " },
        "_abTests": [ { "_id": "t1", "_name": "Walls", "_groupsById": { "c1": "On" } } ] })");
    EXPECT_EQ(
        block->GetAbTestsDisplayText({" t1", "", "t2", "t1"}, {"c1 ", "x", "c2"}),
        "• Walls\n  Group: On\n• Unknown A/B test (t2)\n  Group: Unknown group (c2)\n• Walls\n  Group: Unknown group");
    EXPECT_EQ(block->GetDisplayNames(" a,,b , "), "• Payers\n• Unknown segment (b)");
}

}  // namespace game

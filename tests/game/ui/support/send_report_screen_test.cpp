/*
 * Plays the support form as a player would, by scripts of taps and typed text, and checks what
 * arrives at a local web server. The fixture writes a small picture and opens the form from the
 * menu's settings; helpers fill it in, drop a file or wait for the outcome. Game time and real
 * time run apart here: the scripts pass the first, while the server needs the second. Where the
 * report goes is read from local settings, so a test sets those before it sends.
 */
#include "game/ui/support/send_report_screen.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/device/gallery.h"
#include "engine/device/local_settings.h"
#include "engine/render/texture.h"
#include "game/devtools/report/support_report_config.h"
#include "game/devtools/report/support_report_manager.h"
#include "tests/game/authored.h"
#include "tests/game/screens/menu_test.h"
#include "tests/web_server.h"

namespace game {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// Lengths count in characters, not bytes: "рф" is a valid ending, while "я" is too short although
// it takes two bytes. Letters of any script pass, but symbols, emoji and broken UTF-8 don't.
TEST(EmailAddress, HasAMailboxADomainAndAnEndingOfTwoToFourCharacters) {
    for (const char* address :
         {"a@b.co", "A.b-c_1@X-y.Example.INFO", ".@-.--", "иван@почта.рф", "山田@例.日本", "a‿b@c.d1"})
        EXPECT_TRUE(SendReportScreen::IsValid(address)) << address;
    for (const char* address : {"", " ", "a@b.c", "a@b.museum", "a@b.я", "@b.co", "a@co", "a@.co", "a@b..co", "a@b.co.",
                                "a@b@c.de", "a+b@c.de", "a b@c.de", "a@b.co ", "€@b.co", "🙂@b.co", "\xFF@b.co"})
        EXPECT_FALSE(SendReportScreen::IsValid(address)) << address;
    // A match that recursed for each character could run out of stack on a mailbox of a million
    // letters.
    EXPECT_TRUE(SendReportScreen::IsValid(std::string(1'000'000, 'a') + "@b.co"));
}

struct SendReportScreenTest : MenuTest {
    SendReportScreenTest() {
        Texture(30, 20).WritePng(picture);
        Play("tap Safe/Settings\n wait 0.4\n tap \"Settings panel/Support\"\n wait 0.5");
    }

    // The body is added after formatting, because braces mark placeholders in the format. Its two
    // characters are the Content-Length.
    static std::string Answer(int status) {
        return Format("HTTP/1.1 {0} So\r\nContent-Length: 2\r\n\r\n", status) + "{}";
    }
    static void SendTo(const WebServer& chat) {
        LocalSettings::Set("chatServiceAddress", chat.address);
        LocalSettings::Set("reportBotToken", "token");
    }
    // Fills the three fields and ticks the box, which is all that the form demands. A tap toggles
    // the box, so it has to be unticked before.
    void FillIn() {
        Play(R"(
            type Name/Field Ada Byron
            type Email/Field ada@example.org
            type Description/Field It fell
            tap Checkbox
        )");
    }
    // The button opens the drop zone, and the file is dropped only once that is there.
    void Drop(const std::string& button, const std::filesystem::path& file) {
        Play("wait-for " + button + "\n tap " + button + "\n expect \"Drop zone\"\n drop-file " + file.string());
    }
    // The server answers in real time, so no time of the game passes here.
    void WaitForOutcome(const std::string& notice) {
        const SceneObject& sending = *ui().GetUiElement<SendReportScreen>()->GetObject().FindBelow("Sending");
        // Frames of length 0 let the game notice the answer without moving its clock. With a
        // millisecond of sleep each, 20,000 tries give the server at least 20 seconds before the
        // test goes on and fails.
        for (int tries = 0; tries < 20'000 && sending.IsActive(); ++tries) {
            application->Frame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Play("wait-for Outcome/" + notice + "/Button 1\n wait 0.5\n expect-count Outcome/Sending 0");
    }

    const std::filesystem::path picture = folder.path / "shot.png";
};

TEST_F(SendReportScreenTest, OnlyACompleteFormIsSentAndItArrivesWithItsPicture) {
    WebServer chat({Answer(200), Answer(200)});
    SendTo(chat);
    // A name of nothing but a no-break space and a wide space counts as empty. With the email, the
    // description and the box that makes four alarms.
    Play("type Name/Field \u00A0\u3000\n tap Send\n expect-count Alarm 4\n expect-not Outcome\n erase Name/Field");
    FillIn();
    // A passive button still takes the tap: it raises the alarm at the one missing thing, the box,
    // and sends nothing.
    Play(R"(
        expect-state Send Active
        tap Checkbox
        expect-state Send Passive
        tap Send
        expect-count Alarm 1
        expect-not Outcome
        tap Checkbox
    )");
    Drop("Attach", picture);
    Play("expect Attached\n expect-not Attach\n tap Send");
    WaitForOutcome("Sent");
    // The text travels percent-encoded, while the picture must arrive byte for byte.
    EXPECT_THAT(chat.GetRequests(), AllOf(HasSubstr("Ada%20Byron"), HasSubstr("ada%40example.org"),
                                          HasSubstr("It%20fell"), HasSubstr(ReadFile(picture))));
    // The log must not hold the player's name or address.
    EXPECT_THAT(log, AllOf(Not(HasSubstr("Byron")), Not(HasSubstr("ada@"))));

    // Of the last report only the address comes back. The description, the picture and the tick
    // have to be given anew, so Send is passive again.
    Play(R"(
        tap Sent/Button
        wait-gone SendReportScreen
        tap Safe/Settings
        wait 0.4
        tap "Settings panel/Support"
        wait-for Attach
        expect-not Outcome
        expect-not Attached
        expect-text Email/Field/View/Text ada@example.org
        expect Description/Field/View/Hint
        expect-not Checkbox/Mark
        expect-state Send Passive
    )");
}

TEST_F(SendReportScreenTest, AReportThatIsNotSentSaysWhyAndStaysInTheForm) {
    FillIn();
    // No address of a chat service has been set yet, so the report can't go anywhere.
    Play("tap Send");
    WaitForOutcome("NoAddress");

    WebServer refusing({Answer(403), Answer(403)});
    SendTo(refusing);
    ExpectError("{}");
    ExpectError("Is a directory");
    // A directory that has the name of the temporary log file makes the writing fail. It is
    // removed afterwards, so that the next try gets as far as the server and its 403.
    const std::filesystem::path obstacle = folder.path / "SupportReportLogs.txt.tmp";
    std::filesystem::create_directory(obstacle);
    Play("tap NoAddress/Button\n tap Send");
    WaitForOutcome("NotWritten");
    std::filesystem::remove(obstacle);
    Play("tap NotWritten/Button\n tap Send");
    WaitForOutcome("Failed");

    // This server has no answers, so only a timeout ends the report. The wait is real time, hence
    // the half seconds set below.
    WebServer hanging({});
    SendTo(hanging);
    ReadAuthored(R"({ "_textTimeoutSeconds": 0.5, "_filesTimeoutSeconds": 0.5 })",
                 *Get<SupportReportManager>().Config().TelegramReporter);
    ExpectError("The chat service didn't take the files");
    // While the report is on its way, the notice covers the form and Send can't be reached.
    Play("tap Failed/Button\n tap Send\n expect Outcome/Sending\n expect-blocked Send");
    WaitForOutcome("Failed");
    Play("tap Failed/Button\n expect-text Description/Field/View/Text It fell\n expect-state Send Active");
}

TEST_F(SendReportScreenTest, ThePlayerCanLeaveAHangingReportButNotSendASecondOne) {
    WebServer hanging({});
    SendTo(hanging);
    FillIn();
    // Closing the form leaves the report pending. The form can be opened and filled in again, but
    // a second report is turned away as long as the first one hangs.
    Play(R"(
        tap Send
        wait 0.5
        tap Sending/Button
        wait-gone SendReportScreen
        tap Safe/Settings
        wait 0.4
        tap "Settings panel/Support"
        wait 0.5
        type Description/Field Again
        tap Checkbox
        tap Send
        expect Outcome/Busy
    )");
}

TEST_F(SendReportScreenTest, OnlyAPictureThatTheFormShowsIsAttached) {
    ExpectError("Something wrong with image!");
    ExpectError("Image file not found at: ");
    WebServer chat({Answer(200), Answer(200)});
    SendTo(chat);
    // Without permission the gallery doesn't open; the player is pointed to the settings of the
    // app.
    Get<Gallery>().permission = Gallery::Permission::Denied;
    Play("tap Attach\n expect-not \"Drop zone\"");
    EXPECT_THAT(log, HasSubstr("open the app's settings"));
    Get<Gallery>().permission = Gallery::Permission::Granted;

    // He picks this one after the form has closed.
    Play("tap Attach");
    ui().HideUiElement<SendReportScreen>();
    // The file was asked for by the form that has closed, so the new form must not show or send
    // it.
    Play("open SendReportScreen\n wait 0.5\n drop-file " + picture.string() + "\n expect-not Attached");

    Drop("Attach", picture);
    // A picture that can't be read is refused, and the one chosen before stays.
    Drop("Change", folder.path / "gone.png");
    Play("expect Refused\n expect Attached\n tap Remove");
    // The name ends in png but the content is no picture, so the form refuses it and has nothing
    // attached.
    ReplaceFile(folder.path / "diary.png", "no picture");
    Drop("Attach", folder.path / "diary.png");
    FillIn();
    Play("expect Refused\n expect-not Attached\n tap Send");
    WaitForOutcome("Sent");
    // The log comes first among the files, which shows that no refused picture was sent ahead of
    // it.
    EXPECT_THAT(chat.GetRequests(), HasSubstr("name=\"file0\"; filename=\"SupportReportLogs.txt\""));
}

TEST_F(SendReportScreenTest, TheLoadingScreenOpensTheFormWhichOutlastsIt) {
    Restart();
    // The form is opened from the loading screen but doesn't belong to it: once that screen is
    // gone, the form still takes text.
    Play(R"(
        wait-for LoadingScreen/Room/Support
        tap LoadingScreen/Room/Support
        wait-for Name/Field
        wait-gone LoadingScreen
        type Name/Field Ada
        expect-text Name/Field/View/Text Ada
    )");
}

}  // namespace game

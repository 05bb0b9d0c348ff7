/*
 * Sends requests to a small local server with prepared answers and checks both what the caller
 * gets back and what went over the wire. Ask starts a request and runs application frames until
 * its task is done, which lets tests read as if the call were blocking. A failed request still
 * yields an answer, with status 0 and a text in error.
 */
#include "engine/net/http.h"

#include <gmock/gmock.h>

#include "engine/application.h"
#include "tests/web_server.h"

namespace engine {

using testing::HasSubstr;

struct HttpTest : testing::Test {
    Application application{{}};

    HttpAnswer Ask(HttpRequest request) {
        const Task<HttpAnswer> task = Http::Send(std::move(request));
        while (!task.IsDone()) {
            // Frames have to go on while the task is open; the short sleep keeps the wait from
            // using a whole processor core.
            application.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return task.GetResult();
    }
};

TEST_F(HttpTest, AsksAndIsAnswered) {
    // The first request uses up two answers: the redirect and the 404 it leads to. The unreadable
    // Date of the redirect must not show in the result, and the real one is found despite its
    // capitals and the extra space.
    WebServer server({"HTTP/1.1 302 Found\r\nLocation: /there\r\nDate: never\r\nContent-Length: 0\r\n\r\n",
                      "HTTP/1.1 404 Not Found\r\nDATE:  Sun, 06 Nov 1994 08:49:37 GMT\r\nContent-Length: 4\r\n\r\nnone",
                      "HTTP/1.1 200 OK\r\nContent-Length: 999\r\n\r\n"});
    const HttpAnswer missing = Ask({.address = server.address + "/here"});
    EXPECT_EQ(missing.status, 404);
    EXPECT_FALSE(missing.IsOk());
    EXPECT_EQ(missing.body, "none");
    EXPECT_EQ(missing.GetDate()->ToText(), "1994-11-06T08:49:37.0000000Z");
    EXPECT_THAT(server.GetRequests(), HasSubstr("GET /there HTTP/1.1"));

    const HttpAnswer cut = Ask(
        {.address = server.address, .method = "POST", .headers = {{"Content-Type", "application/json"}}, .body = "{}"});
    // The third answer promises 999 bytes and brings none. Its 200 must not reach the caller, who
    // would take a cut body for a whole one.
    EXPECT_EQ(cut.status, 0);
    EXPECT_NE(cut.error, "");
    EXPECT_THAT(server.GetRequests(), HasSubstr("POST / HTTP/1.1"));
    EXPECT_THAT(server.GetRequests(), HasSubstr("Content-Type: application/json"));
    EXPECT_THAT(server.GetRequests(), testing::EndsWith("\r\n\r\n{}"));
}

TEST_F(HttpTest, APostThatIsSentElsewhereKeepsItsBody) {
    // Many clients turn a POST into a GET on 301 and 302; here method and body must both survive.
    // The loop variable is a std::string so that the + below can join it to a literal.
    for (const std::string status : {"301 Moved Permanently", "302 Found"}) {
        WebServer server({"HTTP/1.1 " + status + "\r\nLocation: /there\r\nContent-Length: 0\r\n\r\n",
                          "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"});
        EXPECT_TRUE(Ask({.address = server.address + "/here", .method = "POST", .body = "a report"}).IsOk());
        EXPECT_THAT(server.GetRequests(), HasSubstr("POST /there"));
        EXPECT_THAT(server.GetRequests(), testing::EndsWith("\r\n\r\na report"));
    }
}

TEST_F(HttpTest, AnAnswerThatIsTooLongIsBrokenOff) {
    for (const size_t size : {Http::LongestBody, Http::LongestBody + 1}) {
        // Without a Content-Length the size shows only while reading. A body of exactly
        // LongestBody passes, and one byte more costs the whole answer, not just the surplus.
        WebServer server({"HTTP/1.1 200 OK\r\n\r\n" + std::string(size, 'x')});
        const HttpAnswer answer = Ask({.address = server.address});
        const bool isWhole = size == Http::LongestBody;
        EXPECT_EQ(answer.status, isWhole ? 200 : 0);
        EXPECT_EQ(answer.error, isWhole ? "" : "The answer is too long.");
        EXPECT_EQ(answer.body.size(), isWhole ? size : 0);
    }
}

TEST_F(HttpTest, NoAnswerSaysWhy) {
    WebServer silent({});
    EXPECT_THAT(Ask({.address = silent.address, .timeout = 0.05}).error, HasSubstr("timed out"));
    // This counts on nothing listening at port 1 of the machine.
    EXPECT_THAT(Ask({.address = "http://127.0.0.1:1"}).error, HasSubstr("connect"));
    // On Unix the file in the second address exists, so a missing file cannot be what makes that
    // request fail.
    for (const char* address : {"", "file:///etc/passwd", "nonsense://x"})
        EXPECT_NE(Ask({.address = address}).error, "") << address;
}

}  // namespace engine

/*
 * Posts to a local server that answers 503 and checks which values of the extra header reach the
 * request and how the failure is logged.
 */
#include "game/services/device/web_request.h"

#include <gmock/gmock.h>

#include "tests/game/game_test.h"
#include "tests/web_server.h"

namespace game {

using testing::HasSubstr;

using WebRequestTest = GameTest;

TEST_F(WebRequestTest, SendsOnlyAPlainExtraHeaderAndLogsFailures) {
    ExpectError("Web request http://127.0.0.1");
    for (const auto& [value, isSent] : {std::pair{"Key 12", true}, {"Key-12", false}, {"a\r\nHost: b", false}}) {
        WebServer server({"HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n"});
        WebRequest::requestHeader() = {"Token", value};
        int status = 0;
        // The callback sets this last and frames run until it does, so status is already filled in
        // when it is compared below.
        bool isDone = false;
        WebRequest::Post(server.address, "{}", {}, [&](const HttpAnswer& answer) {
            status = answer.status;
            isDone = true;
        });
        while (!isDone) application->Frame(0);
        EXPECT_EQ(status, 503);
        EXPECT_EQ(server.GetRequests().find("Token: ") != std::string::npos, isSent) << value;
        EXPECT_THAT(log, HasSubstr(server.address + " 503\nFailed with message : \n"));
    }
}

}  // namespace game

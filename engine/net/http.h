#pragma once
// Requests to web servers:
//
//     const HttpAnswer answer = co_await Http::Send({.address = _config->GetAddress(), .timeout = 2});
//     if (answer.IsOk()) Show(answer.body);
//
// The frames go on meanwhile. No answer is an answer, too: it has status 0 and says why.
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/tasks/task.h"

namespace engine {

struct HttpRequest {
    using Header = std::pair<std::string, std::string>;

    std::string address;  // http or https
    std::string method = "GET";
    std::vector<Header> headers = {};
    std::string body = {};
    double timeout = 0;            // seconds until there must be a whole answer; 0: any time
    bool followsRedirects = true;  // Switch it off when a header holds a secret, which would go along.
};

struct HttpAnswer {
    int status = 0;  // 0 when none came
    std::string error;
    std::vector<HttpRequest::Header> headers;  // names in lower case
    std::string body;

    bool IsOk() const { return status >= 200 && status < 300; }
    const std::string* FindHeader(std::string_view name) const;  // in lower case
    // When the server sent it, by its own clock; UTC.
    std::optional<DateTime> GetDate() const;
};

struct Http {
    // Cancelling it ends the request.
    static Task<HttpAnswer> Send(HttpRequest request, CancelToken token = {});
};

}  // namespace engine

#pragma once
// Requests to web servers:
//
//     const HttpAnswer answer = co_await Http::Send({.address = _config->GetAddress(), .timeout = 2});
//     if (answer.IsOk()) Show(answer.body);
//
// Frames go on while a request is under way. A request that fails returns an answer with status 0 and the error.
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
    double timeout = 0;            // in seconds, for the whole answer; 0 means none
    bool followsRedirects = true;  // Switch it off when a header holds a secret, which would go along.
};

struct HttpAnswer {
    int status = 0;  // 0 when the request has failed
    std::string error;
    std::vector<HttpRequest::Header> headers;  // names in lower case
    std::string body;

    bool IsOk() const { return status >= 200 && status < 300; }
    const std::string* FindHeader(std::string_view name) const;  // `name` is in lower case.
    // Returns the time by the server's clock, in UTC.
    std::optional<DateTime> GetDate() const;
};

struct Http {
    static constexpr size_t LongestBody = 16 << 20;  // in bytes; a longer answer counts as failed

    // The token cancels the request.
    static Task<HttpAnswer> Send(HttpRequest request, CancelToken token = {});
};

}  // namespace engine

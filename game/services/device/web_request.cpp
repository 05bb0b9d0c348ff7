/*
 * Sends HTTP requests with callbacks or as awaitable tasks, both over one path. The callback forms
 * build a request and start Tell, which awaits the same SendAndCacheAsync that the awaitable forms
 * return directly. There the shared header, kept in the one registered WebRequest, is added just
 * before the request goes to Http::Send. Failed answers are logged here on the callback path only,
 * so whoever awaits has to check the answer himself.
 */
#include "game/services/device/web_request.h"

#include <algorithm>
#include <cctype>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(WebRequest)

namespace {

HttpRequest WithJson(std::string method, std::string url, std::string content) {
    return {.address = std::move(url),
            .method = std::move(method),
            .headers = {{"Content-Type", "application/json"}},
            .body = std::move(content)};
}

// Takes its arguments by value because SendAndCache forgets the task and returns while the request
// is still under way: references to the caller's objects could dangle by then.
Task<> Tell(HttpRequest request, WebRequest::Callback onSuccess, WebRequest::Callback onError) {
    // Copied first, since the request is moved away before the log line needs its address.
    const std::string address = request.address;
    const HttpAnswer answer = co_await WebRequest::SendAndCacheAsync(std::move(request));
    if (WebRequest::HadErrors(answer))
        Log::Error(Format("Web request {0} {1}\nFailed with message : \n{2}", address, answer.status, answer.error));
    // An empty callback is skipped, so a caller may leave out either one.
    if (const auto& callback = WebRequest::HadErrors(answer) ? onError : onSuccess) callback(answer);
}

}  // namespace

// Returns the shared header itself, so a change counts for the requests sent after it.
HttpRequest::Header& WebRequest::requestHeader() {
    return Application::Current().container->GetOrRegister<WebRequest>()._requestHeader;
}

void WebRequest::Get(std::string url, Callback onSuccess, Callback onError) {
    SendAndCache({.address = std::move(url)}, std::move(onSuccess), std::move(onError));
}
void WebRequest::Put(std::string url, std::string content, Callback onSuccess, Callback onError) {
    SendAndCache(WithJson("PUT", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError));
}
void WebRequest::Post(std::string url, std::string content, Callback onSuccess, Callback onError) {
    SendAndCache(WithJson("POST", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError));
}
void WebRequest::SendAndCache(HttpRequest request, Callback onSuccess, Callback onError) {
    Tell(std::move(request), std::move(onSuccess), std::move(onError)).Forget();
}

Task<HttpAnswer> WebRequest::GetAsync(std::string url) { return SendAndCacheAsync({.address = std::move(url)}); }
Task<HttpAnswer> WebRequest::PutAsync(std::string url, std::string content) {
    return SendAndCacheAsync(WithJson("PUT", std::move(url), std::move(content)));
}
Task<HttpAnswer> WebRequest::PostAsync(std::string url, std::string content) {
    return SendAndCacheAsync(WithJson("POST", std::move(url), std::move(content)));
}
Task<HttpAnswer> WebRequest::SendAndCacheAsync(HttpRequest request) {
    const HttpRequest::Header& header = requestHeader();
    // The parameter is unsigned because std::isalnum is undefined for negative values, which a
    // plain char may have for bytes above 127.
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == ' '; };
    // An empty value means no header. One other character is enough to leave it out: "abc 123" is
    // sent, "abc-123" isn't, and the request goes out without it.
    if (!header.second.empty() && std::ranges::all_of(header.second, isPlain)) request.headers.push_back(header);
    return Http::Send(std::move(request));
}

}  // namespace game

#include "game/services/device/web_request.h"

#include "engine/base/format.h"
#include "engine/base/log.h"

namespace game {

namespace {

HttpRequest WithJson(std::string method, std::string url, std::string content) {
    return {.address = std::move(url),
            .method = std::move(method),
            .headers = {{"Content-Type", "application/json"}},
            .body = std::move(content)};
}

Task<> Tell(HttpRequest request, WebRequest::Callback onSuccess, WebRequest::Callback onError) {
    const std::string address = request.address;
    const HttpAnswer answer = co_await Http::Send(std::move(request));
    if (WebRequest::HadErrors(answer))
        Log::Error(Format("Web request {0} {1}\nFailed with message : \n{2}", address, answer.status, answer.error));
    if (const auto& callback = WebRequest::HadErrors(answer) ? onError : onSuccess) callback(answer);
}

}  // namespace

void WebRequest::Get(std::string url, Callback onSuccess, Callback onError) {
    Tell({.address = std::move(url)}, std::move(onSuccess), std::move(onError)).Forget();
}
void WebRequest::Put(std::string url, std::string content, Callback onSuccess, Callback onError) {
    Tell(WithJson("PUT", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError)).Forget();
}
void WebRequest::Post(std::string url, std::string content, Callback onSuccess, Callback onError) {
    Tell(WithJson("POST", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError)).Forget();
}

Task<HttpAnswer> WebRequest::GetAsync(std::string url) { return Http::Send({.address = std::move(url)}); }
Task<HttpAnswer> WebRequest::PutAsync(std::string url, std::string content) {
    return Http::Send(WithJson("PUT", std::move(url), std::move(content)));
}
Task<HttpAnswer> WebRequest::PostAsync(std::string url, std::string content) {
    return Http::Send(WithJson("POST", std::move(url), std::move(content)));
}

}  // namespace game

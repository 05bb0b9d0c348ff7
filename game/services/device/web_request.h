#pragma once
// Requests with JSON, told by callbacks or awaited:
//
//     WebRequest::Get(address, [this](const HttpAnswer& answer) { Show(answer.body); });
//     const HttpAnswer answer = co_await WebRequest::PostAsync(address, ToText(json));
#include <functional>

#include "engine/net/http.h"
#include "game/names.h"

namespace game {

struct WebRequest {
    using Callback = std::function<void(const HttpAnswer&)>;  // may be none

    static void Get(std::string url, Callback onSuccess = {}, Callback onError = {});
    static void Put(std::string url, std::string content, Callback onSuccess = {}, Callback onError = {});
    static void Post(std::string url, std::string content, Callback onSuccess = {}, Callback onError = {});

    static Task<HttpAnswer> GetAsync(std::string url);
    static Task<HttpAnswer> PutAsync(std::string url, std::string content);
    static Task<HttpAnswer> PostAsync(std::string url, std::string content);

    static bool HadErrors(const HttpAnswer& answer) { return !answer.IsOk(); }
};

}  // namespace game

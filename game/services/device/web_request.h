#pragma once
// Requests with JSON, told by callbacks or awaited:
//
//     WebRequest::Get(address, [this](const HttpAnswer& answer) { Show(answer.body); });
//     const HttpAnswer answer = co_await WebRequest::PostAsync(address, ToText(json));
#include <functional>

#include "engine/base/object.h"
#include "engine/net/http.h"
#include "game/names.h"

namespace game {

class WebRequest : public Object {
    REFLECTED(WebRequest, Object)
public:
    using Callback = std::function<void(const HttpAnswer&)>;  // may be none

    static void Get(std::string url, Callback onSuccess = {}, Callback onError = {});
    static void Put(std::string url, std::string content, Callback onSuccess = {}, Callback onError = {});
    static void Post(std::string url, std::string content, Callback onSuccess = {}, Callback onError = {});
    static void SendAndCache(HttpRequest request, Callback onSuccess, Callback onError);

    static Task<HttpAnswer> GetAsync(std::string url);
    static Task<HttpAnswer> PutAsync(std::string url, std::string content);
    static Task<HttpAnswer> PostAsync(std::string url, std::string content);
    static Task<HttpAnswer> SendAndCacheAsync(HttpRequest request);

    static bool HadErrors(const HttpAnswer& answer) { return !answer.IsOk(); }
    static bool HadErrors(Task<HttpAnswer>& finished) { return HadErrors(finished.GetResult()); }

    // Every request carries this header, provided that its value consists of letters, digits and blanks.
    static HttpRequest::Header& requestHeader();

private:
    HttpRequest::Header _requestHeader;
};

}  // namespace game

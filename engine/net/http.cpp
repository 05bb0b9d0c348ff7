/*
 * Sends web requests through libcurl without holding up the frames. Send keeps a Transfer in its
 * coroutine and calls GoOn before each wait for a frame; GoOn lets curl do what it can at once,
 * and curl passes arriving data to ReadHeader and ReadBody, which fill the answer. When curl
 * reports the end, GoOn adds the status or replaces the answer with an error, and Send moves it
 * out.
 */
#include "engine/net/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

#include "engine/tasks/waits.h"

namespace engine {

namespace {

// One request on its way. Its memory stays where it is: the library writes into it.
class Transfer {
public:
    explicit Transfer(HttpRequest request) : _request(std::move(request)) {
        for (const auto& [name, value] : _request.headers)
            _headers.reset(curl_slist_append(_headers.release(), (name + ": " + value).c_str()));
        Set(CURLOPT_URL, _request.address.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, long{_request.followsRedirects});
        Set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_301 | CURL_REDIR_POST_302});  // The body goes along.
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(_request.timeout * 1000));
        Set(CURLOPT_CUSTOMREQUEST, _request.method.c_str());
        if (_request.method == "HEAD") Set(CURLOPT_NOBODY, 1L);
        if (!_request.body.empty()) {
            // The size is given because the body may hold zero bytes, where curl would otherwise
            // stop. Curl doesn't copy the body, so it must stay in _request until the transfer is
            // gone.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.body.size()));
            Set(CURLOPT_POSTFIELDS, _request.body.data());
        }
        Set(CURLOPT_HTTPHEADER, _headers.get());
        Set(CURLOPT_HEADERFUNCTION, &ReadHeader);
        Set(CURLOPT_HEADERDATA, &_answer);
        Set(CURLOPT_WRITEFUNCTION, &ReadBody);
        Set(CURLOPT_WRITEDATA, &_answer.body);
        Set(CURLOPT_ERRORBUFFER, _error);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);  // a request that ends early doesn't wait for the name of its server
        curl_multi_add_handle(_all.get(), _one.get());
    }
    ~Transfer() { curl_multi_remove_handle(_all.get(), _one.get()); }
    Transfer(const Transfer&) = delete;

    // False when it is over.
    bool GoOn() {
        // Curl reports the end just once. GoOn must not be called again after it has returned
        // false: it would find no message and return true.
        int running = 0, left = 0;
        curl_multi_perform(_all.get(), &running);
        const CURLMsg* const end = curl_multi_info_read(_all.get(), &left);
        if (!end) return true;
        if (end->data.result == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(_one.get(), CURLINFO_RESPONSE_CODE, &status);
            _answer.status = static_cast<int>(status);
        } else {
            // The length is read before the answer is cleared. A body of exactly LongestBody bytes
            // passes; one byte more makes ReadBody stop curl, and this text replaces curl's own
            // about a failed write.
            const bool isTooLong = _answer.body.size() > Http::LongestBody;
            _answer = {};
            _answer.error = isTooLong ? "The answer is too long."
                            : *_error ? _error
                                      : curl_easy_strerror(end->data.result);
        }
        return false;
    }

    HttpAnswer& GetAnswer() { return _answer; }

private:
    template <class T>
    void Set(CURLoption option, T value) {
        curl_easy_setopt(_one.get(), option, value);
    }

    static size_t ReadHeader(char* data, size_t, size_t size, HttpAnswer* answer) {
        const std::string_view line(data, size);
        const size_t colon = line.find(':');
        if (line.starts_with("HTTP/")) answer->headers.clear();  // those before it led elsewhere
        if (colon == line.npos) return size;
        std::string name(line.substr(0, colon));
        std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
        const size_t first = std::min(line.find_first_not_of(" \t", colon + 1), size);
        const size_t last = line.find_last_not_of(" \t\r\n");
        answer->headers.emplace_back(std::move(name), first < last ? line.substr(first, last + 1 - first) : "");
        return size;
    }
    static size_t ReadBody(char* data, size_t, size_t size, std::string* body) {
        body->append(data, size);
        return body->size() > Http::LongestBody ? 0 : size;  // 0 ends the transfer.
    }

    const HttpRequest _request;
    HttpAnswer _answer;
    char _error[CURL_ERROR_SIZE] = {};
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> _headers{nullptr, &curl_slist_free_all};
    // Members are destroyed from last to first: once the destructor has detached the handle, _one
    // goes, then _all, and then the headers and the request that curl was pointing to.
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> _all{curl_multi_init(), &curl_multi_cleanup};
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> _one{curl_easy_init(), &curl_easy_cleanup};
};

}  // namespace

const std::string* HttpAnswer::FindHeader(std::string_view name) const {
    for (const auto& header : headers)
        if (header.first == name) return &header.second;
    return nullptr;
}

std::optional<DateTime> HttpAnswer::GetDate() const {
    const std::string* const text = FindHeader("date");
    // A missing header counts as -1, which curl_getdate also returns for a text it can't read, so
    // both give no date.
    const time_t seconds = text ? curl_getdate(text->c_str(), nullptr) : -1;
    if (seconds == -1) return std::nullopt;
    return DateTime::FromUnixSeconds(seconds);
}

Task<HttpAnswer> Http::Send(HttpRequest request, CancelToken token) {
    // The transfer lives in the coroutine's frame, so the addresses given to curl hold across the
    // waits, and its destructor detaches it when that frame goes.
    Transfer transfer(std::move(request));
    while (transfer.GoOn()) co_await StartOfFrame(token);
    co_return std::move(transfer.GetAnswer());
}

}  // namespace engine

/*
 * Turns the fields of a form into the headers and body of a POST. ToRequest picks the format: with
 * a file, values are copied raw between boundary lines; without one, names and values are encoded
 * and joined as pairs. Both formats encode names through PercentEncode, each with its own rule for
 * the bytes that stay.
 */
#include "engine/net/http_form.h"

#include <algorithm>

#include "engine/base/format.h"

namespace engine {

namespace {

template <class Keeps>
std::string PercentEncode(std::string_view text, const Keeps& keeps) {
    constexpr std::string_view Digits = "0123456789ABCDEF";
    std::string encoded;
    // The bytes are unsigned so that those above 127 give a valid index: the UTF-8 bytes C3 A9
    // become %C3%A9.
    for (const unsigned char byte : text) {
        if (keeps(byte))
            encoded += static_cast<char>(byte);
        else
            encoded += {'%', Digits[byte >> 4], Digits[byte & 15]};
    }
    return encoded;
}

std::string EncodeForUrl(std::string_view text) {
    return PercentEncode(text, [](unsigned char byte) {
        const bool isLetter = (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z');
        return isLetter || (byte >= '0' && byte <= '9') || byte == '-' || byte == '_' || byte == '.';
    });
}

// A file's name comes from outside, and must not end its header.
std::string EncodeForHeader(std::string_view text) {
    return PercentEncode(text, [](unsigned char byte) { return byte >= ' ' && byte != '"' && byte != '\\'; });
}

}  // namespace

HttpRequest HttpForm::ToRequest(std::string address, double timeout) const {
    HttpRequest request{.address = std::move(address), .method = "POST", .timeout = timeout};
    if (std::ranges::any_of(_fields, [](const Field& field) { return field.fileName.has_value(); })) {
        const std::string boundary = FindBoundary();
        request.headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}};
        request.body = ToMultipart(boundary);
    } else {
        request.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
        request.body = ToUrlEncoded();
    }
    return request;
}

// Returns a text that no field contains.
std::string HttpForm::FindBoundary() const {
    for (int number = 0;; ++number) {
        std::string boundary = Format("parapet-form-{0}-boundary", number);
        // Searching the values is enough. Line breaks in names and file names are encoded, so
        // these can't begin a line with the boundary.
        const auto holdsIt = [&](const Field& field) { return field.value.find(boundary) != std::string::npos; };
        if (std::ranges::none_of(_fields, holdsIt)) return boundary;
    }
}

std::string HttpForm::ToMultipart(const std::string& boundary) const {
    std::string body;
    for (const auto& [name, value, fileName] : _fields) {
        body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + EncodeForHeader(name) + '"';
        if (fileName)
            body += "; filename=\"" + EncodeForHeader(*fileName) + "\"\r\nContent-Type: application/octet-stream";
        // The first line break ends the last header, and the second makes the empty line before
        // the value. The one after the value belongs to the next boundary.
        body.append("\r\n\r\n").append(value).append("\r\n");
    }
    return body + "--" + boundary + "--\r\n";
}

std::string HttpForm::ToUrlEncoded() const {
    std::string body;
    // Each field adds at least a =, so an empty body marks the first one. The fields a: 1 and b: x
    // y give a=1&b=x%20y.
    for (const Field& field : _fields)
        body += (body.empty() ? "" : "&") + EncodeForUrl(field.name) + '=' + EncodeForUrl(field.value);
    return body;
}

}  // namespace engine

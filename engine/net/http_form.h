#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/net/http.h"

namespace engine {

// The fields of a web form, in the order in which they are sent.
class HttpForm {
public:
    void AddField(std::string name, std::string value) { _fields.push_back({std::move(name), std::move(value), {}}); }
    void AddFile(std::string name, std::string content, std::string fileName) {
        _fields.push_back({std::move(name), std::move(content), std::move(fileName)});
    }

    // Returns a POST of the form. It is multipart when the form has a file, and URL-encoded otherwise.
    HttpRequest ToRequest(std::string address, double timeout) const;

private:
    struct Field {
        std::string name, value;
        std::optional<std::string> fileName;
    };

    std::string FindBoundary() const;
    std::string ToMultipart(const std::string& boundary) const;
    std::string ToUrlEncoded() const;

    std::vector<Field> _fields;
};

}  // namespace engine

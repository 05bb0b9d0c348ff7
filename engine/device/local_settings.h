#pragma once
// Secrets and addresses that belong to one computer: access codes, tokens, the addresses of services. They stand in a
// JSON object of texts in ~/.config/parapet/local_settings.json, which is neither in the repository nor among the saves.
// Never log a value.
//
// A headless run reads no file, so that no test can reach a real service. Tests set their own values.
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/map.h"
#include "engine/base/object.h"

namespace engine {

class LocalSettings : public Object {
    REFLECTED(LocalSettings, Object)
public:
    LocalSettings();

    static std::string Get(std::string_view key);              // Returns an empty text when it isn't set.
    static void Set(std::string_view key, std::string value);  // The value holds for this run only.

private:
    static LocalSettings& Current();
    // Adds the values of a file. A missing file adds none, and a broken one is logged without its text.
    void Add(const std::filesystem::path& file);

    Map<std::string, std::string> _values;
};

}  // namespace engine

/*
 * Reads the machine's model from a Linux system file, and the language and the data folder from
 * environment variables.
 */
#include "engine/device/device.h"

#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <string_view>

namespace engine {
namespace {

std::string_view GetVariable(const char* name) {
    const char* value = std::getenv(name);
    // A string_view can't be made from null, so an unset variable counts as an empty one.
    return value ? value : "";
}

}  // namespace

Device Device::FindOut() {
    Device device;
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    if (!std::getline(file, device.model)) device.model = "Unknown";

    // "de_AT.UTF-8"; "C" and "POSIX" are no languages.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const std::string_view locale = GetVariable(name);
        // The first variable that isn't empty decides, even when it names no language: LC_ALL=C
        // with LANG=de_AT leaves the default "en".
        if (locale.empty()) continue;
        // "de_AT" has its separator at 2, and a bare "de" passes by its size.
        if (const auto length = locale.find_first_of("_.@"); length == 2 || locale.size() == 2)
            device.language = locale.substr(0, 2);
        for (const char* traditional : {"zh_TW", "zh_HK", "zh_MO"})
            if (locale.starts_with(traditional)) device.language = "zh-Hant";
        break;
    }
    return device;
}

std::filesystem::path GetDataFolder(const std::string& program) {
    // A relative XDG_DATA_HOME counts as none.
    const std::filesystem::path data = GetVariable("XDG_DATA_HOME");
    if (data.is_absolute()) return data / program;
    const std::filesystem::path home = GetVariable("HOME");
    if (home.empty()) throw std::runtime_error("no place for the saves: HOME is not set");
    return home / ".local/share" / program;
}

}  // namespace engine

/*
 * Supplies two texts about the system: what uname reports of the kernel and machine, and the
 * English name of a language code, looked up in a fixed table.
 */
#include "engine/device/system.h"

#include <sys/utsname.h>

#include <utility>

#include "engine/base/format.h"

namespace engine {

std::string DescribeOperatingSystem() {
    utsname system{};
    return uname(&system) == 0 ? Format("{0} {1} {2}", system.sysname, system.release, system.machine) : "Unknown";
}

std::string_view GetLanguageName(std::string_view language) {
    static constexpr std::pair<std::string_view, std::string_view> Names[] = {
        {"ar", "Arabic"},
        {"cs", "Czech"},
        {"da", "Danish"},
        {"de", "German"},
        {"el", "Greek"},
        {"en", "English"},
        {"es", "Spanish"},
        {"fi", "Finnish"},
        {"fr", "French"},
        {"he", "Hebrew"},
        {"hi", "Hindi"},
        {"hu", "Hungarian"},
        {"id", "Indonesian"},
        {"it", "Italian"},
        {"ja", "Japanese"},
        {"ko", "Korean"},
        {"nb", "Norwegian"},
        {"nl", "Dutch"},
        {"pl", "Polish"},
        {"pt", "Portuguese"},
        {"ro", "Romanian"},
        {"ru", "Russian"},
        {"sv", "Swedish"},
        {"th", "Thai"},
        {"tr", "Turkish"},
        {"uk", "Ukrainian"},
        {"vi", "Vietnamese"},
        {"zh", "ChineseSimplified"},
        {"zh-Hant", "ChineseTraditional"},
    };
    // The whole code must match, case included: "zh-Hant" gives "ChineseTraditional", but "en-US"
    // isn't cut down to "en" and gives "Unknown". The views returned point to literals, so they
    // stay valid for the whole run.
    for (const auto& [code, name] : Names)
        if (code == language) return name;
    return "Unknown";
}

}  // namespace engine

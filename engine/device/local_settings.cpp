/*
 * Keeps pairs of texts in one map, which the static calls reach through the instance in the
 * application's container. Unless the run is headless, the constructor fills the map from a JSON
 * file in the user's configuration folder. Set changes the map alone; nothing is written back to
 * the file.
 */
#include "engine/device/local_settings.h"

#include <cstdlib>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/scene/container.h"

namespace engine {

REGISTER(LocalSettings)

static std::filesystem::path GetConfigFolder() {
    // An empty XDG_CONFIG_HOME counts as unset. With HOME missing too, the path stays empty and
    // the constructor reads no file.
    if (const char* folder = std::getenv("XDG_CONFIG_HOME"); folder && *folder) return folder;
    const char* home = std::getenv("HOME");
    return home ? std::filesystem::path(home) / ".config" : "";
}

LocalSettings::LocalSettings() {
    const std::filesystem::path folder = GetConfigFolder();
    if (!Application::Current().settings.headless && !folder.empty()) Add(folder / "parapet/local_settings.json");
}

LocalSettings& LocalSettings::Current() { return Application::Current().container->GetOrRegister<LocalSettings>(); }

std::string LocalSettings::Get(std::string_view key) {
    const std::string* value = Current()._values.Find(key);
    return value ? *value : "";
}

void LocalSettings::Set(std::string_view key, std::string value) { Current()._values[key] = std::move(value); }

void LocalSettings::Add(const std::filesystem::path& file) {
    try {
        if (!std::filesystem::exists(file)) return;
        // The whole text is parsed before the first value is stored, so a file that fails to parse
        // adds nothing.
        for (const auto& [key, value] : FromJson<Map<std::string, std::string>>(ReadFile(file))) _values[key] = value;
    } catch (const std::exception&) {
        // The parser's message may quote the text, and with it a secret.
        Log::Error(file.string() + " can't be read as a JSON object of texts.");
    }
}

}  // namespace engine

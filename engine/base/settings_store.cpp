/*
 * Keeps the settings in a map that is read once, at construction; the getters look only at this
 * map and never at the disk. Set, Remove and Clear change the map and then write all of it through
 * Save. An empty _path switches writing off, while the map works as before.
 */
#include "engine/base/settings_store.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/retry.h"

namespace engine {

SettingsStore::SettingsStore(const std::filesystem::path& folder)
    : _path(folder.empty() ? folder : folder / "Settings.json") {
    if (_path.empty() || !std::filesystem::exists(_path)) return;
    // The order of the handlers matters: std::system_error is a std::exception too, and without
    // its own handler in front a file that merely can't be read now would be set aside like a
    // broken one.
    try {
        if (std::filesystem::is_directory(_path)) throw FormatError("It is a folder.");
        _values = ParseJson(RetryRefusedRead([this] { return ReadFile(_path); })).GetMap();
    } catch (const std::system_error&) {
        Log::Exception("the settings can't be read, so this run doesn't overwrite them");
        // Save returns at once on an empty path, so the unread file stays as it is.
        _path.clear();
    } catch (const std::exception& error) {
        SetAside(_path, error.what());  // the game starts with its defaults
    }
}

int SettingsStore::GetInt(std::string_view key, int fallback) const {
    const Json* value = _values.Find(key);
    return value && value->GetKind() == Json::Kind::Integer ? static_cast<int>(value->GetInteger()) : fallback;
}
float SettingsStore::GetFloat(std::string_view key, float fallback) const {
    const Json* value = _values.Find(key);
    return value && value->GetKind() == Json::Kind::Float ? static_cast<float>(value->GetNumber()) : fallback;
}
bool SettingsStore::GetBool(std::string_view key, bool fallback) const {
    const Json* value = _values.Find(key);
    return value && value->GetKind() == Json::Kind::Bool ? value->GetBool() : fallback;
}
std::string SettingsStore::GetText(std::string_view key, std::string_view fallback) const {
    const Json* value = _values.Find(key);
    return value && value->IsText() ? value->GetText() : std::string(fallback);
}

void SettingsStore::Set(std::string_view key, Json value) {
    Json& stored = _values[key];
    if (_isSaved && stored == value) return;
    stored = std::move(value);
    Save();
}
void SettingsStore::Remove(std::string_view key) {
    if (_values.Remove(key)) Save();
}
void SettingsStore::Clear() {
    _values.clear();
    Save();
}

void SettingsStore::Save() {
    if (_path.empty()) return;
    // Cleared before the write, so that after an exception the next Set writes even if its value
    // is unchanged.
    _isSaved = false;
    try {
        ReplaceFile(_path, ToText(_values, JsonLayout::Indented));
        _isSaved = true;
    } catch (const std::exception&) {
        Log::Exception("while writing the settings");
    }
}

}  // namespace engine

#pragma once
// Small values that outlive the run, by key: one file in the data folder. Belongs to the application. What is set is on
// the device when the call returns; when that fails, the log says so, and the next change tries it again.
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace engine {

class SettingsStore {
public:
    // Without a folder nothing outlives the run.
    explicit SettingsStore(const std::filesystem::path& folder);

    // The fallback when there is no value under the key, or one of another kind.
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    bool GetBool(std::string_view key, bool fallback = false) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;

    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetBool(std::string_view key, bool value) { Set(key, value); }
    void SetText(std::string_view key, std::string_view value) { Set(key, value); }

    bool Contains(std::string_view key) const { return _values.Contains(key); }
    void Remove(std::string_view key);
    void Clear();

private:
    void Set(std::string_view key, Json value);
    void Save();

    std::filesystem::path _path;  // It is empty when nothing is to be written.
    Json::Map _values;
    bool _isSaved = true;
};

}  // namespace engine

#pragma once
// Small values that outlive the run, by key: one file in the data folder. Belongs to the application.
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace engine {

class SettingsStore {
public:
    // Without a folder nothing outlives the run.
    explicit SettingsStore(const std::filesystem::path& folder);
    ~SettingsStore();  // saves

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

    // Writes what has changed at once; otherwise that happens when the run ends.
    void Save();

private:
    void Set(std::string_view key, Json value);

    const std::filesystem::path _path;
    Json::Map _values;
    bool _changed = false;
};

}  // namespace engine

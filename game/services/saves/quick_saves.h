#pragma once
// The table behind the quick saves of the DatabaseManager: values of any class by key.
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/serializer.h"
#include "game/names.h"

namespace game {

class QuickSaves {
public:
    bool Contains(std::string_view key) const { return _values.Contains(key); }
    void Set(std::string_view key, Json value) { _values[key] = std::move(value); }
    // Converts between numbers and texts. Returns T() for a missing value, and logs one that is something else.
    template <class T>
    T Get(std::string_view key) const {
        const Json* const value = _values.Find(key);
        if (!value) return {};
        try {
            return engine::FromJson<T>(ToText(Convert(*value, std::is_arithmetic_v<T>, std::same_as<T, std::string>)));
        } catch (const FormatError&) {
            Log::Exception("in the quick save " + std::string(key));
            return {};
        }
    }

    Json ToJson() const;
    void FromJson(const Json& json);

private:
    static Json Convert(const Json& value, bool toNumber, bool toText);

    Json::Map _values;
};

}  // namespace game

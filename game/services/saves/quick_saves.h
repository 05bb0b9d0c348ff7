#pragma once
// Single values of any class under keys of their own, all in one record. Newer parts of the game keep their own records.
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "game/services/saves/database_manager.h"

namespace game {

class QuickSaves : public Object {
    REFLECTED(QuickSaves, Object)
public:
    bool ContainQuickSave(std::string_view key) const { return _values->values.Contains(key); }

    template <class T>
    void ProvideQuickSave(std::string_view key, const T& value) {
        Provide(key, ParseJson(ToJson(value)));
    }
    // Also a number that was saved as a text, and the other way round. T() when there is none or it is something else.
    template <class T>
    T ReceiveQuickSave(std::string_view key) const {
        const Json* const value = _values->values.Find(key);
        if (!value) return {};
        try {
            return FromJson<T>(ToText(Convert(*value, std::is_arithmetic_v<T>, std::same_as<T, std::string>)));
        } catch (const FormatError&) {
            Log::Exception("in the quick save " + std::string(key));
            return {};
        }
    }
    void ClearQuickSaves();

private:
    struct Values {
        Json::Map values;
        Json ToJson() const { return values; }
        void FromJson(const Json& json) { values = json.GetMap(); }
    };

    void Construct(DatabaseManager& databaseManager);
    void Provide(std::string_view key, Json value);
    static Json Convert(const Json& value, bool toNumber, bool toText);

    DatabaseManager* _databaseManager = nullptr;
    std::shared_ptr<Values> _values = std::make_shared<Values>();
};

}  // namespace game

#include "game/services/saves/quick_saves.h"

#include "engine/base/register.h"

namespace game {

REGISTER(QuickSaves)

static constexpr std::string_view Key = "QuickSaves";

void QuickSaves::Construct(DatabaseManager& databaseManager) {
    _databaseManager = &databaseManager;
    if (auto saved = databaseManager.Find<Values>(Key)) _values = std::move(saved);
}

void QuickSaves::Provide(std::string_view key, Json value) {
    if (key.empty()) return Log::Error("Received quicksave key is null or empty");
    _values->values[key] = std::move(value);
    _databaseManager->ProvideImmediatly(Key, _values);
}

void QuickSaves::ClearQuickSaves() {
    _values->values.clear();
    _databaseManager->ProvideImmediatly(Key, _values);
}

Json QuickSaves::Convert(const Json& value, bool toNumber, bool toText) {
    if (toNumber && value.IsText())
        if (const auto number = ParseNumber(value.GetText())) return *number;
    if (toText && value.IsNumber()) return ToText(value);
    return value;
}

}  // namespace game

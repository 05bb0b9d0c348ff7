/*
 * Turns the table of quick saves into one Json map and back, and converts stored values between
 * text and number for Get.
 */
#include "game/services/saves/quick_saves.h"

#include "engine/base/numbers.h"

namespace game {

static constexpr const char* TypeMember = "$type";

Json QuickSaves::ToJson() const {
    Json::Map json{{TypeMember, "Map"}};
    for (const auto& [key, value] : _values) json[key] = value;
    return json;
}

void QuickSaves::FromJson(const Json& json) {
    _values = json.GetMap();
    // The tag that ToJson adds is no quick save, so Contains must not find it.
    _values.Remove(TypeMember);
}

Json QuickSaves::Convert(const Json& value, bool toNumber, bool toText) {
    // The text "12" becomes the number 12, while a text that ParseNumber rejects goes on
    // unchanged.
    if (toNumber && value.IsText())
        if (const auto number = ParseNumber(value.GetText())) return *number;
    if (toText && value.IsNumber()) return ToText(value);
    return value;
}

}  // namespace game

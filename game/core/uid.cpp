/*
 * Draws ids at random, and writes and reads them as text or JSON.
 */
#include "game/core/uid.h"

#include "engine/base/json.h"
#include "engine/base/random.h"

namespace game {

const UID UID::Empty = UID::FromId(0, "Empty");

UID UID::NewRandom(std::string_view name) {
    // 0 is the number of Empty, so a draw of 0 is repeated.
    int32_t id = 0;
    while (id == 0) id = static_cast<int32_t>(Random::Current().ids.Bits());
    return UID(id, name);
}

std::string UID::ToText() const { return _name + " (" + std::to_string(_id) + ")"; }

// An empty name is written as null, which FromJson reads back as empty.
Json UID::ToJson() const { return Json::Map{{"_id", _id}, {"_name", _name.empty() ? Json() : Json(_name)}}; }

void UID::FromJson(const Json& json) {
    if (json.IsText()) {
        *this = FromString(json.GetText());
        return;
    }
    _id = static_cast<int32_t>(json["_id"].GetInteger());
    _name = json["_name"].IsNull() ? "" : json["_name"].GetText();
}

}  // namespace game

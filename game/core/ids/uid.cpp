/*
 * Makes ids from names, saved JSON, map keys and random bits, and writes them back. Content gives
 * a name, which goes through FromName; saves give the number and the name. CheckIn then compares
 * an id with those that the loaded configs list.
 */
#include "game/core/ids/uid.h"

#include <utility>

#include "engine/application.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/similar.h"
#include "engine/content/content.h"

namespace game {

const UID UID::Empty = UID::FromId(0, "Empty");

// The included lists expand to one comparison for each fixed name. They come before the hash
// because a fixed id needn't be the hash of its name.
UID UID::FromName(std::string_view name) {
#define FIXED_ID(fixedName, id) \
    if (name == #fixedName) return FromId(static_cast<int32_t>(id), name);
#include "game/core/ids/fixed_ids.inc"
#include "game/core/ids/notification_ids.inc"
#undef FIXED_ID
    return FromString(name);
}

UID UID::NewRandom(std::string_view name) {
    // 0 means "no id", so it is drawn again.
    int32_t id = 0;
    while (id == 0) id = static_cast<int32_t>(Random::Current().ids.Bits());
    return UID(id, name);
}

std::string UID::ToString() const { return _name + " (" + std::to_string(_id) + ")"; }

Json UID::ToJson() const { return Json::Map{{"_id", _id}, {"_name", _name.empty() ? Json() : Json(_name)}}; }

// Takes three forms: null gives id 0, a text is a name from content, and anything else is read as
// the object that ToJson writes.
void UID::FromJson(const Json& json) {
    if (json.IsNull()) {
        *this = UID();
        return;
    }
    if (json.IsText()) {
        *this = FromName(json.GetText());
        return;
    }
    const int64_t id = json["_id"].GetInteger();
    // Without this check, the cast would turn 2147483648 into -2147483648, another valid id.
    if (!std::in_range<int32_t>(id)) throw FormatError("an id has 32 bits: " + std::to_string(id));
    _id = static_cast<int32_t>(id);
    _name = json["_name"].IsNull() ? "" : json["_name"].GetText();
}

// Does nothing for an unknown config class, an empty id or a missing application. Configs of
// derived classes count too, and it is enough that one of them lists the id.
void UID::CheckIn(std::string_view configClass) const {
    const Type* const config = Type::Find(configClass);
    if (!config || IsEmpty() || !Application::Exists()) return;
    std::vector<std::string> names;
    std::string files;
    for (const auto& [path, object] : Content::GetKnown()) {
        const auto* container = object->GetType().IsA(*config) ? Cast<IUIDContainer>(object.get()) : nullptr;
        if (!container) continue;
        for (const UIDInfo& info : container->GetIds()) {
            if (info.Id == *this) return;
            names.push_back(info.Id.Name());
        }
        files += (files.empty() ? "" : " or ") + path + ".json";
    }
    // When no ids were found at all, there is nothing to compare with, and the id passes.
    if (!names.empty())
        throw FormatError(std::string(configClass) + " has no \"" + _name + "\" in " + files +
                          DidYouMean(_name, {names.begin(), names.end()}));
}

UID UID::FromKey(std::string_view key) {
    const auto id = ParseInteger(key);
    // A key holds only the number, so the name stays empty.
    if (id && std::in_range<int32_t>(*id)) return FromId(static_cast<int32_t>(*id), "");
    throw FormatError("Invalid UIDRef key: '" + std::string(key) + "'.");
}

}  // namespace game

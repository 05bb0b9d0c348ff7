#pragma once
// Data objects as content makes them from a text.
#include "engine/base/serializer.h"
#include "game/names.h"

namespace game {

// All mistakes of the text.
inline std::vector<std::string> ReadAuthored(std::string_view text, Object& object) {
    std::vector<std::string> mistakes;
    ObjectReader reader(text, JsonSource::Authored);
    reader.errors = &mistakes;
    reader.ReadInto(object);
    reader.json.ExpectEnd();
    return mistakes;
}

template <class T>
std::shared_ptr<T> Authored(std::string_view text) {
    auto object = Make<T>();
    for (const std::string& mistake : ReadAuthored(text, *object)) throw FormatError(mistake);
    return object;
}

}  // namespace game

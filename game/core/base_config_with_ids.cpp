/*
 * Reads a content map of named entries into a list and gives each one an id made from its name. An
 * entry can build on one above it: the reader jumps back to the recorded place of that template,
 * reads it into the new object, returns and reads the entry's own members over it.
 */
#include "game/core/base_config_with_ids.h"

#include "engine/base/serializer.h"

namespace game {

namespace {

using Places = Map<std::string, JsonReader::Place>;

// False for one that only serves others.
bool ReadEntry(ObjectReader& reader, Object& entry, const Places& above) {
    JsonReader& json = reader.json;
    json.BeginMap();
    const bool isTemplate = json.TakeMember("isTemplate") && json.ReadBool();
    if (json.TakeMember("template")) {
        const JsonReader::Place* const begin = above.Find(json.ReadText());
        if (!begin) json.Fail("there is no such entry above this one");
        const JsonReader::Place place = json.GetPlace();
        json.Return(*begin);
        // A template can have a template itself, so the furthest one is read first. The result is
        // ignored, because being a template isn't inherited.
        ReadEntry(reader, entry, above);
        json.Return(place);
    }
    reader.ReadMembers(entry);
    return !isTemplate;
}

// A list of entries as a map from their names.
struct EntriesConverter : JsonConverter {
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}  // only saves are written
    void Read(ObjectReader& reader, void* list, const ValueType& type) const override {
        type.resize(list, 0);
        JsonReader& json = reader.json;
        Map<int32_t, std::string> names;
        Places places;
        json.BeginMap();
        for (std::string_view name; json.NextMember(name);) {
            const UID id = UID::FromName(name);
            // Ids are numbers, so two different names can share one.
            if (!names.Add(id, id.Name()))
                json.Fail("\"" + *names.Find(id) + "\" has the same id: one of them needs another name");
            places.Add(id.Name(), json.GetPlace());
            const std::shared_ptr<Object> entry(type.element->declared->create(), Retirer{});
            // Stays false when the read doesn't finish, which keeps a half-read entry out of the
            // list.
            bool isEntry = false;
            reader.Guard([&] { isEntry = ReadEntry(reader, *entry, places); });
            if (!isEntry) continue;
            static_cast<AttributableScriptableData&>(*entry).SetId(id);
            const size_t count = type.count(list);
            type.resize(list, count + 1);
            // The data pointer is taken after resize, which may move the elements. With 2 entries
            // the list grows to 3 and the new one goes to offset 2 * size.
            type.element->setOwned(static_cast<char*>(type.data(list)) + count * type.element->size, entry);
        }
    }
};
constinit const EntriesConverter entriesConverter;

}  // namespace

constinit const JsonConverter& AuthoredEntries = entriesConverter;

}  // namespace game

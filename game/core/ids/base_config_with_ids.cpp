#include "game/core/ids/base_config_with_ids.h"

#include <utility>

#include "engine/base/serializer.h"

namespace game {

namespace {

// Where each template and each entry so far begins.
using Places = Map<std::string, JsonReader::Place>;

void ReadEntry(ObjectReader& reader, Object& entry, const Places& places) {
    JsonReader& json = reader.json;
    json.BeginMap();
    if (json.TakeMember("template")) {
        const JsonReader::Place* const begin = places.Find(json.ReadText());
        if (!begin) json.Fail("there is no template and no entry of this name above");
        const JsonReader::Place place = json.GetPlace();
        std::vector<std::string> known;  // mistakes are noted where the template itself is read
        std::vector<std::string>* const errors = std::exchange(reader.errors, reader.errors ? &known : nullptr);
        json.Return(*begin);
        ReadEntry(reader, entry, places);
        json.Return(place);
        reader.errors = errors;
    }
    reader.ReadMembers(entry);
}

// A list of entries as a map from their names.
struct EntriesConverter : JsonConverter {
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}  // only saves are written
    void Read(ObjectReader& reader, void* list, const ValueType& type) const override {
        type.resize(list, 0);
        JsonReader& json = reader.json;
        Map<int32_t, std::string> names;
        Places places;
        const auto read = [&](std::string_view name) {
            places.Add(std::string(name), json.GetPlace());
            std::shared_ptr<Object> entry(type.element->declared->create(), Retirer{});
            bool isWhole = false;
            reader.Guard([&] {
                ReadEntry(reader, *entry, places);
                isWhole = true;
            });
            return isWhole ? entry : nullptr;
        };
        json.BeginMap();
        for (std::string_view name; json.NextMember(name);) {
            if (name == "templates") {
                for (json.BeginMap(); json.NextMember(name);) read(name);
                continue;
            }
            const UID id = UID::FromName(name);
            if (!names.Add(id, id.Name()))
                json.Fail("\"" + *names.Find(id) + "\" has the same id: one of them needs another name");
            const std::shared_ptr<Object> entry = read(id.Name());
            if (!entry) continue;
            static_cast<AttributableScriptableData&>(*entry).SetId(id);
            const size_t count = type.count(list);
            type.resize(list, count + 1);
            type.element->setOwned(static_cast<char*>(type.data(list)) + count * type.element->size, entry);
        }
    }
};
constinit const EntriesConverter entriesConverter;

}  // namespace

constinit const JsonConverter& AuthoredEntries = entriesConverter;

}  // namespace game

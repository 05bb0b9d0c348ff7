#include "game/core/base_config_with_ids.h"

#include "engine/base/serializer.h"

namespace game {

namespace {

// A list of entries as a map from their names.
struct EntriesConverter : JsonConverter {
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}  // only saves are written
    void Read(ObjectReader& reader, void* list, const ValueType& type) const override {
        JsonReader& json = reader.json;
        Map<int32_t, std::string> names;
        json.BeginMap();
        for (std::string_view name; json.NextMember(name);) {
            const UID id = UID::FromName(name);
            if (!names.Add(id, id.Name()))
                json.Fail("\"" + *names.Find(id) + "\" has the same id: one of them needs another name");
            const size_t count = type.count(list);
            type.resize(list, count + 1);
            void* const entry = static_cast<char*>(type.data(list)) + count * type.element->size;
            reader.Read(entry, *type.element);
            if (auto* data = Cast<AttributableScriptableData>(type.element->get(entry)))
                data->SetId(id);
            else
                type.resize(list, count);  // the mistake is noted
        }
    }
};
constinit const EntriesConverter entriesConverter;

}  // namespace

constinit const JsonConverter& AuthoredEntries = entriesConverter;

}  // namespace game

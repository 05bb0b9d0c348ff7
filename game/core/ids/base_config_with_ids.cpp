/*
 * Reads the "entries" map of a config into its type-erased list of shared objects. One
 * EntriesReader serves all files of a config, so ids are checked, and templates found, across file
 * borders. Reading goes strictly downwards: each finished template or entry leaves its place in
 * the JSON behind, and whatever names it later replays the JSON from there.
 */
#include "game/core/ids/base_config_with_ids.h"

#include <utility>

#include "engine/base/scope_guard.h"
#include "engine/base/serializer.h"
#include "engine/content/entries.h"

namespace game {

namespace {

// Reads the entries of one config, which may stand in several files.
class EntriesReader {
public:
    EntriesReader(void* list, const ValueType& type) : _list(list), _type(type) {}

    void ReadMap(ObjectReader& reader) {
        JsonReader& json = reader.json;
        json.BeginMap();
        for (std::string_view name; json.NextMember(name);) {
            // Templates are read where they stand, so an entry above this member can't begin as
            // one of them.
            if (name == "templates")
                for (json.BeginMap(); json.NextMember(name);) reader.Guard([&] { ReadTemplate(reader, name); });
            else
                reader.Guard([&] { ReadEntry(reader, UID::FromName(name)); });
        }
    }

private:
    // Where a template or an entry begins.
    struct Source {
        // The reader is kept with the place because the template may stand in an earlier file. It
        // must live until the last entry is read.
        ObjectReader* reader;
        JsonReader::Place place;
    };

    void ReadTemplate(ObjectReader& reader, std::string_view name) {
        if (_sources.Contains(name)) reader.json.Fail("there is a template or an entry of this name above");
        // The object is dropped at once: a template never joins the list. Reading it checks its
        // members and records its source.
        Create(reader, std::string(name));
    }

    void ReadEntry(ObjectReader& reader, const UID& id) {
        // Ids are mostly hashes, so two different names can meet in one id. The list keeps the
        // first entry.
        if (!_names.Add(id, id.Name()))
            reader.json.Fail("\"" + *_names.Find(id) + "\" has the same id: one of them needs another name");
        const std::shared_ptr<Object> entry = Create(reader, id.Name());
        // Set after reading, so that the entry's own name decides its id, whatever its members or
        // its template brought along.
        static_cast<AttributableScriptableData&>(*entry).SetId(id);
        const size_t count = _type.count(_list);
        // The list grows only once the entry is read, so a failed entry leaves no empty slot. With
        // 2 entries and elements of 16 bytes, the new one goes to byte 32.
        _type.resize(_list, count + 1);
        _type.element->setOwned(static_cast<char*>(_type.data(_list)) + count * _type.element->size, entry);
    }

    std::shared_ptr<Object> Create(ObjectReader& reader, const std::string& name) {
        // Taken before reading, which moves the reader on.
        const Source source{&reader, reader.json.GetPlace()};
        std::shared_ptr<Object> entry(_type.element->declared->create(), Retirer{});
        ReadInto(reader, *entry);
        _sources.Add(name, source);  // It is added last, so that it can't be its own template.
        return entry;
    }

    void ReadInto(ObjectReader& reader, Object& entry) const {
        reader.json.BeginMap();
        if (reader.json.TakeMember("template")) {
            const Source* const source = _sources.Find(reader.json.ReadText());
            if (!source) reader.json.Fail("there is no template and no entry of this name above");
            ReadAgain(*source, entry);
        }
        // The entry's own members come after those of the template and so have the last word.
        reader.ReadMembers(entry);
    }

    // Fills the entry from the template's JSON instead of copying an object. When C names B and B
    // names A, the members of A, B and C are read in this order. The recursion ends because a
    // source can only name what stands above it.
    void ReadAgain(const Source& source, Object& entry) const {
        ObjectReader& reader = *source.reader;
        // The source's reader may be the very one that is in the middle of the current entry, so
        // it has to come back here afterwards.
        const JsonReader::Place place = reader.json.GetPlace();
        std::vector<std::string> known;  // Mistakes were noted when the template itself was read.
        std::vector<std::string>* const errors = std::exchange(reader.errors, reader.errors ? &known : nullptr);
        // Also runs when reading throws. Otherwise the reader would keep a pointer to the local
        // list.
        const ScopeGuard restore([&] { reader.errors = errors; });
        reader.json.Return(source.place);
        ReadInto(reader, entry);
        reader.json.Return(place);
    }

    void* const _list;
    const ValueType& _type;
    Map<int32_t, std::string> _names;
    Map<std::string, Source> _sources;
};

// A list of entries as a map from their names.
struct EntriesConverter : JsonConverter {
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}  // only saves are written
    void Read(ObjectReader& reader, void* list, const ValueType& type) const override {
        // Reading again replaces the entries instead of adding to them.
        type.resize(list, 0);
        EntriesReader entries(list, type);
        ReadGathered(reader, [&](ObjectReader& file) { entries.ReadMap(file); });
    }
};
constinit const EntriesConverter entriesConverter;

}  // namespace

// Being constinit, it is ready before any static initializer of another file can use it.
constinit const JsonConverter& AuthoredEntries = entriesConverter;

}  // namespace game

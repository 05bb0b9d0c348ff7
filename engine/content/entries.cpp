/*
 * Lets a list or map be written in place or be gathered from a section of many files. The
 * converter empties the value once, then each file's reader adds its elements through the
 * type-erased ValueType. Gather marks the sections it takes, which is how unused ones are known.
 */
#include "engine/content/entries.h"

#include "engine/base/register.h"
#include "engine/content/content_reader.h"

namespace engine {

REGISTER(Entries)

std::vector<std::string> Entries::GetUnusedSections() const {
    std::vector<std::string> unused;
    for (const auto& [section, isGathered] : _isGathered)
        if (!isGathered) unused.push_back(section);
    return unused;
}

// Calls `read` once for a value written in place, otherwise once for each file with the section,
// which may be never.
void ReadGathered(ObjectReader& reader, const std::function<void(ObjectReader&)>& read) {
    if (reader.json.Peek() != Json::Kind::Text) return read(reader);
    ContentReader::Gather(reader, [&](ContentReader& file) { read(file.GetReader()); });
}

namespace {

void AppendElements(ObjectReader& reader, void* list, const ValueType& type) {
    for (reader.json.BeginList(); reader.json.NextElement();) {
        // The old count is the index of the new element: with 2 elements the list grows to 3 and
        // offset 2 * size is filled. data is asked for after resize, which may move the elements.
        const size_t count = type.count(list);
        type.resize(list, count + 1);
        reader.Read(static_cast<char*>(type.data(list)) + count * type.element->size, *type.element);
    }
}

void AddMember(ObjectReader& reader, const std::string& name, void* map, const ValueType& type) {
    const size_t count = type.count(map);
    void* value = nullptr;
    type.withNewKey([&](void* key) {
        if (type.key->shape == Shape::Text)
            *static_cast<std::string*>(key) = name;
        else
            reader.Located(reader.json.GetPlace(), [&] { type.key->fromJson(key, Json(name)); });
        value = type.insert(map, key);
    });
    // An unchanged count means that the key was there already. Failing before the Read keeps the
    // first value.
    if (type.count(map) == count) reader.json.Fail("another file has an entry of this name, too");
    reader.Read(value, *type.element);
}

void AddMembers(ObjectReader& reader, void* map, const ValueType& type) {
    reader.json.BeginMap();
    for (std::string_view name; reader.json.NextMember(name);)
        reader.Guard([&] { AddMember(reader, std::string(name), map, type); });
}

struct GatheringConverter : JsonConverter {
    void Write(ObjectWriter& writer, const void* value, const ValueType& type) const override {
        writer.Write(value, type);
    }
    void Read(ObjectReader& reader, void* value, const ValueType& type) const override {
        if (reader.json.Peek() != Json::Kind::Text) return reader.Read(value, type);
        type.resize(value, 0);
        const auto add = type.shape == Shape::List ? AppendElements : AddMembers;
        ReadGathered(reader, [&](ObjectReader& file) { add(file, value, type); });
    }
};
constinit const GatheringConverter gatheringConverter;

}  // namespace

// Constant initialization makes this usable even while other files' static objects are being
// initialized.
constinit const JsonConverter& Gathered = gatheringConverter;

}  // namespace engine

#pragma once
// Objects and values as JSON, by the fields that their classes describe (fields.h).
//
//     std::string text = ToJson(record);                              // as saves hold it
//     auto record = FromJson<std::shared_ptr<Record>>(text);
//     ReadJson(text, *record);                                        // members that the text lacks keep their values
//
// Every form that is written can be read. Only registered classes are created, and only where the declared type takes
// them. Saves may have members that the class no longer has; in authored text an unknown one is an error. A FormatError
// says where in the text, in which class, and what would have been right.
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/fields.h"
#include "engine/base/json_reader.h"
#include "engine/base/json_writer.h"

namespace engine {

enum class TypeTags : uint8_t {
    Everywhere,   // objects and maps begin with "$type", lists are {"$type": "List", "$values": [...]}
    WhereNeeded,  // only objects of another class than the declared one
    None,
};

struct JsonForm {
    TypeTags tags = TypeTags::Everywhere;
    JsonLayout layout = JsonLayout::Compact;
};

class ObjectWriter {
public:
    explicit ObjectWriter(JsonForm form) : json(form.layout), _tags(form.tags) {}

    void Write(const void* value, const ValueType& type);
    // `declared` is null when the reader can't know the class.
    void WriteObject(const Object& object, const Type* declared);
    void WritePairs(const void* map, const ValueType& type);

    JsonWriter json;

private:
    void WriteFields(const void* owner, const std::vector<Field>& fields);
    void BeginTagged(std::string_view typeName);
    template <class Element>
    void WriteList(size_t count, const Element& writeElement);

    const TypeTags _tags;
};

// Finds what authored text refers to by name.
class ReferenceReader {
public:
    virtual ~ReferenceReader() = default;
    // For a value of Shape::Reference or Shape::Call. Throws when there is no such thing or it doesn't fit.
    virtual void SetReference(std::string_view name, void* value, const ValueType& type) = 0;
};

class ObjectReader {
public:
    explicit ObjectReader(std::string_view text, JsonSource source = JsonSource::Data,
                          ReferenceReader* references = nullptr)
        : json(text, source), _source(source), _references(references) {}

    void Read(void* value, const ValueType& type);
    void ReadPairs(void* map, const ValueType& type);
    void ReadInto(Object& object);
    // Returns the class that the first member of the open map names, or null when the map doesn't begin with a class.
    const Type* ReadTag();
    // Reads the remaining members of the open map.
    void ReadMembers(Object& object);
    // Reads the next value into the member of this name. Returns false when authored text can't set such a member.
    bool ReadMember(Object& object, std::string_view name);

    JsonReader json;

    // When this is set, mistakes are collected here and reading continues. Otherwise they are thrown, as syntax errors
    // always are.
    std::vector<std::string>* errors = nullptr;
    // Calls `read` to read one value, and collects a FormatError as a mistake.
    template <class Action>
    void Guard(const Action& read);
    // Calls `action`, and adds the place in the text to its FormatError.
    template <class Action>
    void Located(const JsonReader::Place& place, const Action& action);

private:
    void ReadValue(void* value, const ValueType& type);
    void ReadField(void* owner, const Field& field);
    void ReadFields(void* owner, const std::vector<Field>& fields, std::string_view className);
    void ReadInteger(void* value, const ValueType& type);
    void ReadReference(void* value, const ValueType& type);
    double ReadNumber();
    void ReadList(void* list, const ValueType& type);
    void ReadMap(void* map, const ValueType& type);
    void ReadKey(void* key, const ValueType& type, std::string_view text);
    void ReadOwned(void* pointer, const ValueType& type);
    // Returns the class that the open map names, or else the declared one, or else that of the present object.
    const Type& ReadClass(const ValueType& type, const Type* present);
    template <class Element>
    void ReadElements(const Element& readElement);

    const JsonSource _source;
    ReferenceReader* const _references;
};

template <class Action>
void ObjectReader::Guard(const Action& read) {
    const JsonReader::Place place = json.GetPlace();
    const std::string_view className = json.className;
    try {
        read();
    } catch (const SyntaxError&) {
        throw;
    } catch (const FormatError& error) {
        if (!errors) throw;
        errors->push_back(error.what());
        json.className = className;
        json.Return(place);
        json.Skip();
    }
}

template <class Action>
void ObjectReader::Located(const JsonReader::Place& place, const Action& action) {
    try {
        action();
    } catch (const FormatError& error) {
        json.Return(place);
        json.Fail(error.what());
    }
}

// Writes and reads a member in a form of its own. The description of the field names the converter.
class JsonConverter {
public:
    virtual ~JsonConverter() = default;
    virtual void Write(ObjectWriter& writer, const void* value, const ValueType& type) const = 0;
    virtual void Read(ObjectReader& reader, void* value, const ValueType& type) const = 0;
};
// Writes a map as a list of {"Key": ..., "Value": ...}. Maps whose keys can't name members always have this form.
extern const JsonConverter& MapAsPairs;

template <class T>
std::string ToJson(const T& value, JsonForm form = {}) {
    ObjectWriter writer(form);
    if constexpr (std::derived_from<T, Object>)
        writer.WriteObject(value, &TypeOf<T>());
    else
        writer.Write(&value, *ValueTypeOf<T>());
    return std::move(writer.json.GetText());
}

template <class T>
void ReadJson(std::string_view text, T& value) {
    ObjectReader reader(text);
    if constexpr (std::derived_from<T, Object>)
        reader.ReadInto(value);
    else
        reader.Read(&value, *ValueTypeOf<T>());
    reader.json.ExpectEnd();
}

template <class T>
T FromJson(std::string_view text) {
    T value{};
    ReadJson(text, value);
    return value;
}

}  // namespace engine

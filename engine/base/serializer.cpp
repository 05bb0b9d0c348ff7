/*
 * Converts values to JSON and back, guided by the ValueType that describes each of them. Write and
 * ReadValue choose by shape and call themselves again, through fields, elements and keys, for what
 * lies inside. Reading fills values in place and follows the order of the JSON, with the place of
 * a value remembered so that an error can be reported there. What one side writes, tags and pairs
 * included, the other must accept, so a change to one format needs both halves.
 */
#include "engine/base/serializer.h"

#include <algorithm>
#include <cstring>

#include "engine/base/numbers.h"
#include "engine/base/similar.h"

namespace engine {

namespace {

constexpr std::string_view SavedTag = "$type", AuthoredTag = "type", Values = "$values";

// A ReadOnly field is taken from a save but not written to one, and a WriteOnly field is the
// reverse. An Authored field is neither written nor read from a save.
bool IsWritten(Use use) { return use == Use::Everywhere || use == Use::Saved || use == Use::WriteOnly; }
bool IsRead(Use use, JsonSource source) {
    if (use == Use::Everywhere) return true;
    return source == JsonSource::Authored ? use == Use::Authored : use == Use::Saved || use == Use::ReadOnly;
}

// Decides the form of a map: keys that have a text form become member names, others need a list of
// pairs. Writing and reading both ask this, so they agree.
bool CanNameMembers(const ValueType& key) {
    return key.toKey || key.shape == Shape::Text || key.shape == Shape::Integer || key.shape == Shape::Class;
}

int64_t GetSigned(const void* value, size_t size) {
    switch (size) {
        case 1:
            return *static_cast<const int8_t*>(value);
        case 2:
            return *static_cast<const int16_t*>(value);
        case 4:
            return *static_cast<const int32_t*>(value);
        default:
            return *static_cast<const int64_t*>(value);
    }
}
uint64_t GetUnsigned(const void* value, size_t size) {
    switch (size) {
        case 1:
            return *static_cast<const uint8_t*>(value);
        case 2:
            return *static_cast<const uint16_t*>(value);
        case 4:
            return *static_cast<const uint32_t*>(value);
        default:
            return *static_cast<const uint64_t*>(value);
    }
}

int64_t CheckRange(int64_t integer, const ValueType& type) {
    // One signed byte gives (1 << 7) - 1 = 127 and lowest -128, one unsigned byte (1 << 8) - 1 =
    // 255 and 0. Eight bytes are a separate case because the shift would not fit; unsigned ones
    // above INT64_MAX are handled in ReadInteger before this is called.
    const int64_t highest = type.size == 8 ? INT64_MAX : (int64_t{1} << (8 * type.size - type.isSigned)) - 1;
    const int64_t lowest = type.isSigned ? -highest - 1 : 0;
    if (integer >= lowest && integer <= highest) return integer;
    throw FormatError("expected an integer from " + std::to_string(lowest) + " to " + std::to_string(highest));
}

// ReadKey is the inverse and tests in the same order, with a type's own conversion first. A class
// used as a key must not be null, as its name is read without a test.
std::string KeyText(const void* key, const ValueType& type) {
    if (type.toKey) return type.toKey(key);
    if (type.shape == Shape::Text) return *static_cast<const std::string*>(key);
    if (type.shape == Shape::Class) return std::string((*static_cast<const Type* const*>(key))->name);
    return type.isSigned ? std::to_string(GetSigned(key, type.size)) : std::to_string(GetUnsigned(key, type.size));
}

bool HasField(const std::vector<Field>& fields, std::string_view name) {
    return std::any_of(fields.begin(), fields.end(), [&](const Field& field) { return field.name == name; });
}

std::string Join(const std::vector<std::string_view>& names) {
    // Keeps error messages short: of 31 names, 30 are listed, followed by ", ...".
    constexpr size_t Most = 30;
    std::string text;
    for (size_t i = 0; i < std::min(names.size(), Most); ++i) (text += i ? ", " : "") += names[i];
    return names.size() > Most ? text + ", ..." : text;
}

}  // namespace

// ---- writing

void ObjectWriter::BeginTagged(std::string_view typeName) {
    // The map stays open: the caller adds the members and then calls EndMap.
    json.BeginMap();
    if (_tags != TypeTags::Everywhere) return;
    json.Name(SavedTag);
    json.Text(typeName);
}

// With tags everywhere, a list of 1 and 2 becomes {"$type": "List", "$values": [1, 2]}, otherwise
// just [1, 2]. ReadElements accepts both forms.
template <class Element>
void ObjectWriter::WriteList(size_t count, const Element& writeElement) {
    const bool isTagged = _tags == TypeTags::Everywhere;
    if (isTagged) {
        BeginTagged("List");
        json.Name(Values);
    }
    json.BeginList();
    for (size_t i = 0; i < count; ++i) writeElement(i);
    json.EndList();
    if (isTagged) json.EndMap();
}

void ObjectWriter::WriteFields(const void* owner, const std::vector<Field>& fields) {
    for (const Field& field : fields) {
        if (!IsWritten(field.use)) continue;
        json.Name(field.name);
        if (field.converter)
            field.converter->Write(*this, field.In(owner), *field.type);
        else
            Write(field.In(owner), *field.type);
    }
}

void ObjectWriter::WriteObject(const Object& object, const Type* declared) {
    const Type& type = object.GetType();
    json.BeginMap();
    // WhereNeeded leaves out the tag only if the object has exactly the declared class, which
    // ReadClass then assumes. A Circle in a field declared as Shape needs its tag, or it would
    // come back as something else.
    if (_tags == TypeTags::Everywhere || (_tags == TypeTags::WhereNeeded && declared != &type)) {
        json.Name(SavedTag);
        json.Text(type.name);
    }
    WriteFields(&object, type.GetFields());
    json.EndMap();
}

// "Key" has to come before "Value", since ReadPairs inserts the key to get the place for the
// value. The const_cast is there because valueAt takes a mutable map; the value is only read.
void ObjectWriter::WritePairs(const void* map, const ValueType& type) {
    WriteList(type.count(map), [&](size_t i) {
        json.BeginMap();
        json.Name("Key");
        Write(type.keyAt(map, i), *type.key);
        json.Name("Value");
        Write(type.valueAt(const_cast<void*>(map), i), *type.element);
        json.EndMap();
    });
}

void ObjectWriter::Write(const void* value, const ValueType& type) {
    switch (type.shape) {
        case Shape::Bool:
            return json.Bool(*static_cast<const bool*>(value));
        case Shape::Integer:
            return type.isSigned ? json.Integer(GetSigned(value, type.size))
                                 : json.Unsigned(GetUnsigned(value, type.size));
        case Shape::Float:
            return type.size == sizeof(float) ? json.Number(*static_cast<const float*>(value))
                                              : json.Number(*static_cast<const double*>(value));
        case Shape::Text:
            return json.Text(*static_cast<const std::string*>(value));
        case Shape::Floats:
            json.BeginList();
            // The size gives the number of floats: 12 bytes are 3 numbers. No tag is written here,
            // even with tags everywhere.
            for (size_t i = 0; i < type.size / sizeof(float); ++i) json.Number(static_cast<const float*>(value)[i]);
            return json.EndList();
        case Shape::Class: {
            const Type* named = *static_cast<const Type* const*>(value);
            return named ? json.Text(named->name) : json.Null();
        }
        case Shape::Struct:
            BeginTagged(type.name);
            WriteFields(value, type.fields().fields);
            return json.EndMap();
        case Shape::List: {
            // Elements are found by stepping through memory from the first one, so a type of this
            // shape must store them side by side.
            const char* const data = static_cast<const char*>(type.data(const_cast<void*>(value)));
            return WriteList(type.count(value), [&](size_t i) { Write(data + i * type.element->size, *type.element); });
        }
        case Shape::Optional:
            return type.count(value) ? Write(type.data(const_cast<void*>(value)), *type.element) : json.Null();
        case Shape::Map:
            if (!CanNameMembers(*type.key)) return WritePairs(value, type);
            BeginTagged("Map");
            for (size_t i = 0; i < type.count(value); ++i) {
                json.Name(KeyText(type.keyAt(value, i), *type.key));
                Write(type.valueAt(const_cast<void*>(value), i), *type.element);
            }
            return json.EndMap();
        case Shape::Owned: {
            const Object* object = type.get(value);
            return object ? WriteObject(*object, type.declared) : json.Null();
        }
        case Shape::Reference:
        case Shape::Call:
            return json.Null();  // saves hold ids and names, not objects
        case Shape::Custom: {
            Json custom;
            type.toJson(value, custom);
            return json.Value(custom);
        }
    }
}

// ---- reading

void ObjectReader::ReadFields(void* owner, const std::vector<Field>& fields, std::string_view className) {
    // Objects inside this one set their own class name while they are read, so the outer name is
    // put back at the end.
    const std::string_view outer = std::exchange(json.className, className);
    std::string_view name;
    for (size_t next = 0; json.NextMember(name);) {
        // Nearly always the members come in the order in which they are described.
        size_t searched = 0;
        // The search goes on from the field after the last match and wraps round. With fields a,
        // b, c and members a, c, b, it finds a at once, passes b to reach c, then starts over and
        // passes a to reach b. It stops after one full round, so an unknown member ends it too.
        for (; searched < fields.size(); ++searched, ++next) {
            if (next >= fields.size()) next = 0;
            if (fields[next].name == name && IsRead(fields[next].use, _source)) break;
        }
        // An authored file may name only fields that are read from it. A checked one fails only on
        // names that no field has, so a field that is merely not read is skipped. Other sources
        // skip whatever is unknown.
        if (searched < fields.size()) {
            ReadField(owner, fields[next++]);
        } else if (_source == JsonSource::Authored || (_source == JsonSource::Checked && !HasField(fields, name))) {
            std::vector<std::string_view> known;
            for (const Field& field : fields)
                if (IsRead(field.use, _source)) known.push_back(field.name);
            Guard([&] { json.Fail("there is no such member; there are: " + Join(known)); });
        } else {
            json.Skip();
        }
    }
    json.className = outer;
}

void ObjectReader::ReadField(void* owner, const Field& field) {
    if (field.converter)
        Guard([&] { field.converter->Read(*this, field.In(owner), *field.type); });
    else
        Read(field.In(owner), *field.type);
}

// On false the value has not been read, so the caller still has to read or skip it.
bool ObjectReader::ReadMember(Object& object, std::string_view name) {
    const Field* field = object.GetType().FindField(name);
    if (!field || !IsRead(field->use, _source)) return false;
    const std::string_view outer = std::exchange(json.className, object.GetType().name);
    ReadField(&object, *field);
    json.className = outer;
    return true;
}

void ObjectReader::ReadMembers(Object& object) {
    const Type& type = object.GetType();
    ReadFields(&object, type.GetFields(), type.name);
    // These run once the fields are filled, from the root class down, so a class can rely on what
    // its bases have set up. Registration stores the function only for the class that declares it,
    // so an inherited one is not run again for each derived class.
    for (int level = 0; level <= type.depth; ++level)
        if (const auto afterRead = type.ancestors[level]->afterRead)
            Located(json.GetPlace(), [&] { afterRead(object); });
}

void ObjectReader::ReadInto(Object& object) {
    // The tag may be missing, but if it is there it must name the exact class; a derived class is
    // refused too, since the object already exists.
    json.BeginMap();
    if (const Type* type = ReadTag(); type && type != &object.GetType())
        json.Fail("expected the class " + std::string(object.GetType().name));
    ReadMembers(object);
}

// Returns null if there is no tag, and fails if the tag names an unknown class.
const Type* ObjectReader::ReadTag() {
    if (!json.TakeMember(_source == JsonSource::Authored ? AuthoredTag : SavedTag)) return nullptr;
    const JsonReader::Place place = json.GetPlace();
    if (const Type* type = Type::Find(json.ReadText())) return type;
    // The lookup has already consumed the name, so the reader goes back to read it again for the
    // message, and back once more so that the failure is reported at the name.
    json.Return(place);
    const std::string name(json.ReadText());
    std::vector<std::string_view> names;
    for (const Type* known : Type::FindAll(Object::type)) names.push_back(known->name);
    json.Return(place);
    json.Fail("there is no class " + name + DidYouMean(name, names));
}

const Type& ObjectReader::ReadClass(const ValueType& type, const Type* present) {
    const JsonReader::Place place = json.GetPlace();
    const Type* found = ReadTag();
    // Without a tag the declared class comes first, even if the present object has a derived one,
    // because the writer leaves out the tag just for the declared class. The present object's
    // class helps only where the declared one is missing or cannot be created, for example because
    // it is abstract.
    if (!found) found = type.declared && type.declared->create ? type.declared : present;
    if (found && found->create && type.accepts(*found)) return *found;
    std::vector<std::string_view> fitting;
    for (const Type* possible : Type::FindAll(Object::type))
        if (possible->create && type.accepts(*possible)) fitting.push_back(possible->name);
    json.Return(place);
    json.Fail("expected one of the classes " + Join(fitting));
}

void ObjectReader::ReadOwned(void* pointer, const ValueType& type) {
    if (json.TakeNull()) return type.setOwned(pointer, nullptr);
    json.BeginMap();
    Object* const present = type.get(pointer);
    const Type& found = ReadClass(type, present ? &present->GetType() : nullptr);
    // An object of the right class is kept and read into, so pointers to it stay valid and members
    // missing from the JSON keep their values.
    if (present && &present->GetType() == &found) return ReadMembers(*present);
    // The new object is owned before its members are read, so an exception there does not leak it.
    // The pointer is replaced only after reading has succeeded.
    std::shared_ptr<Object> object(found.create(), Retirer{});
    ReadMembers(*object);
    type.setOwned(pointer, std::move(object));
}

// Nested values come back through here and not straight to ReadValue, so that each has a guard of
// its own while errors are collected.
void ObjectReader::Read(void* value, const ValueType& type) {
    if (errors)
        Guard([&] { ReadValue(value, type); });
    else
        ReadValue(value, type);
}

void ObjectReader::ReadValue(void* value, const ValueType& type) {
    switch (type.shape) {
        case Shape::Bool:
            *static_cast<bool*>(value) = json.ReadBool();
            return;
        case Shape::Integer:
            return ReadInteger(value, type);
        case Shape::Float: {
            const double number = ReadNumber();
            if (type.size == sizeof(float))
                *static_cast<float*>(value) = static_cast<float>(number);
            else
                *static_cast<double*>(value) = number;
            return;
        }
        case Shape::Text: {
            std::string& text = *static_cast<std::string*>(value);
            if (json.TakeNull())
                text.clear();
            else
                text = json.ReadText();
            return;
        }
        case Shape::Floats: {
            if (_references && json.Peek() == Json::Kind::Text) return ReadReference(value, type);  // a colour
            const size_t count = type.size / sizeof(float);
            size_t read = 0;
            for (json.BeginList(); json.NextElement(); ++read) {
                // Too many numbers are noticed at the first extra one, before it is written past
                // the end; too few only after the list has ended. The numbers read until then are
                // already stored.
                if (read == count) json.Fail("expected " + std::to_string(count) + " numbers");
                static_cast<float*>(value)[read] = static_cast<float>(ReadNumber());
            }
            if (read < count) json.Fail("expected " + std::to_string(count) + " numbers");
            return;
        }
        case Shape::Class: {
            const Type*& named = *static_cast<const Type**>(value);
            // Cleared first, so that it is null after a JSON null and also after an unknown name.
            named = nullptr;
            if (!json.TakeNull()) ReadKey(value, type, json.ReadText());
            return;
        }
        case Shape::Struct:
            json.BeginMap();
            // The type of a struct is fixed by its field, so a tag is accepted but its content
            // ignored.
            json.TakeMember(SavedTag) ? json.Skip() : void();
            ReadFields(value, type.fields().fields, type.name);
            if (type.afterRead) Located(json.GetPlace(), [&] { type.afterRead(value); });
            return;
        case Shape::List:
            return ReadList(value, type);
        case Shape::Optional:
            type.resize(value, json.TakeNull() ? 0 : 1);
            if (type.count(value)) Read(type.data(value), *type.element);
            return;
        case Shape::Map:
            return ReadMap(value, type);
        case Shape::Owned:
            return ReadOwned(value, type);
        case Shape::Reference:
        case Shape::Call:
            return ReadReference(value, type);
        case Shape::Custom: {
            const JsonReader::Place place = json.GetPlace();
            const Json custom = json.ReadValue();
            const JsonReader::Place end = json.GetPlace();
            Located(place, [&] { type.fromJson(value, custom); });
            // Continues behind the value, whatever place was used for reporting.
            return json.Return(end);
        }
    }
}

void ObjectReader::ReadInteger(void* value, const ValueType& type) {
    const JsonReader::Place place = json.GetPlace();
    int64_t integer = 0;
    if (!type.names.empty() && json.Peek() == Json::Kind::Text) {
        // The position of a name is its number: with the names None, Low and High, "High" gives 2.
        // Empty names stand for numbers without one and are left out of the message below.
        const auto found = std::find(type.names.begin(), type.names.end(), json.ReadText());
        if (found == type.names.end()) {
            std::vector<std::string_view> known;
            for (const std::string_view name : type.names)
                if (!name.empty()) known.push_back(name);
            json.Return(place);
            json.Fail("expected one of " + Join(known));
        }
        integer = found - type.names.begin();
    } else {
        const Json number = json.ReadNumber();
        const JsonReader::Place end = json.GetPlace();
        Located(place, [&] {
            // Unsigned numbers above INT64_MAX keep their bits in the signed variable:
            // 18446744073709551615 is held as -1, and copying its eight bytes gives the same
            // unsigned number again.
            if (number.GetKind() == Json::Kind::BigInteger && !type.isSigned && type.size == 8)
                integer = static_cast<int64_t>(number.GetUnsigned());
            else
                integer = CheckRange(number.GetInteger(), type);
        });
        json.Return(end);
    }
    // Copies the lowest bytes, which come first on a little-endian machine. For a number that was
    // range-checked, the bytes left out carry nothing more.
    std::memcpy(value, &integer, type.size);
}

void ObjectReader::ReadReference(void* value, const ValueType& type) {
    // The old reference is dropped first, so a JSON null, or a reader without a resolver, leaves
    // none behind.
    if (type.setReference) type.setReference(value, nullptr);
    if (!_references) return json.Skip();
    if (json.TakeNull()) return;
    const JsonReader::Place place = json.GetPlace();
    const std::string name(json.ReadText());
    const JsonReader::Place end = json.GetPlace();
    Located(place, [&] { _references->SetReference(name, value, type); });
    json.Return(end);
}

double ObjectReader::ReadNumber() {
    // JSON has no literal for NaN, so it arrives as a text and is converted from there.
    if (json.Peek() != Json::Kind::Text) return json.ReadNumber().GetNumber();
    double number = 0;
    const JsonReader::Place place = json.GetPlace();
    const Json text = json.ReadText();  // "NaN"
    Located(place, [&] { number = text.GetNumber(); });
    return number;
}

template <class Element>
void ObjectReader::ReadElements(const Element& readElement) {
    const JsonReader::Place place = json.GetPlace();
    const bool isTagged = json.Peek() == Json::Kind::Map;
    if (isTagged) {
        json.BeginMap();
        if (json.TakeMember(SavedTag)) json.Skip();
        std::string_view name;
        // In the tagged form "$values" must be the first member after the tag; otherwise the error
        // is reported at the start of the value.
        if (!json.NextMember(name) || name != Values) {
            json.Return(place);
            json.FailKind("a list");
        }
    }
    // The callback must consume exactly one element, or the reader loses its position in the list.
    for (json.BeginList(); json.NextElement();) readElement();
    if (isTagged) json.EndMap();
}

void ObjectReader::ReadList(void* list, const ValueType& type) {
    type.resize(list, 0);
    if (json.TakeNull()) return;
    const ValueType& element = *type.element;
    size_t count = 0;
    ReadElements([&] {
        // The list grows by one for each element because its length is not known in advance.
        // Growing can move the elements, so the address is asked for anew each time.
        type.resize(list, count + 1);
        Read(static_cast<char*>(type.data(list)) + count++ * element.size, element);
    });
}

void ObjectReader::ReadMap(void* map, const ValueType& type) {
    type.resize(map, 0);
    if (json.TakeNull()) return;
    // A list is also accepted for keys that could be member names, so both forms of such a map can
    // be read.
    if (!CanNameMembers(*type.key) || json.Peek() == Json::Kind::List) return ReadPairs(map, type);
    json.BeginMap();
    if (json.TakeMember(SavedTag)) json.Skip();
    for (std::string_view name; json.NextMember(name);) {
        void* value = nullptr;
        // The key exists only during the callback. The value's place comes from the map, so it can
        // still be filled afterwards.
        type.withNewKey([&](void* key) {
            ReadKey(key, *type.key, name);
            value = type.insert(map, key);
        });
        Read(value, *type.element);
    }
}

void ObjectReader::ReadPairs(void* map, const ValueType& type) {
    type.resize(map, 0);
    ReadElements([&] {
        type.withNewKey([&](void* key) {
            void* value = nullptr;
            json.BeginMap();
            for (std::string_view name; json.NextMember(name);) {
                // `value` shows how far the pair has come: null until the key is inserted, set
                // from then on. That refuses a second key and a value before its key. A pair with
                // only a key leaves the value as insert made it.
                if (name == "Key" && !value) {
                    const size_t count = type.count(map);
                    Read(key, *type.key);
                    value = type.insert(map, key);
                    // Inserting a key that is already there does not make the map larger, which
                    // reveals the duplicate.
                    if (type.count(map) == count) json.Fail("this key is here twice");
                } else if (name == "Value" && value) {
                    Read(value, *type.element);
                } else {
                    json.Fail("expected \"Key\", then \"Value\"");
                }
            }
        });
    });
}

void ObjectReader::ReadKey(void* key, const ValueType& type, std::string_view text) {
    if (type.fromKey) {
        // What people write as a text, they write as a key.
        const bool isAuthored = _source == JsonSource::Authored && type.fromJson;
        Located(json.GetPlace(), [&] { isAuthored ? type.fromJson(key, Json(text)) : type.fromKey(key, text); });
    } else if (type.shape == Shape::Text) {
        *static_cast<std::string*>(key) = text;
    } else if (type.shape == Shape::Class) {
        const Type* const found = Type::Find(text);
        if (!found) json.Fail("there is no class " + std::string(text));
        *static_cast<const Type**>(key) = found;
    } else {
        Located(json.GetPlace(), [&] {
            const auto named = std::find(type.names.begin(), type.names.end(), text);
            // A key may be a name or a number, so "High" and "2" can mean the same. An empty text
            // must not match one of the empty names, so it goes to ParseInteger instead.
            const auto integer = text.empty() || named == type.names.end()
                                     ? ParseInteger(text)
                                     : std::optional<int64_t>(named - type.names.begin());
            if (!integer) throw FormatError("expected an integer, not \"" + std::string(text) + "\"");
            CheckRange(*integer, type);
            std::memcpy(key, &*integer, type.size);
        });
    }
}

namespace {

// Lets a single field choose pairs even where the keys could be member names.
struct PairConverter : JsonConverter {
    void Write(ObjectWriter& writer, const void* value, const ValueType& type) const override {
        writer.WritePairs(value, type);
    }
    void Read(ObjectReader& reader, void* value, const ValueType& type) const override {
        reader.ReadPairs(value, type);
    }
};
constinit const PairConverter pairConverter;

}  // namespace

// Both this reference and its converter are set up before any constructor of a global runs, so
// other files can use them during start-up.
constinit const JsonConverter& MapAsPairs = pairConverter;

}  // namespace engine

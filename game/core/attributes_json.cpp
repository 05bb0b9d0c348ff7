/*
 * Converts groups of attributes to and from JSON in two shapes: pairs of a tag and its attributes
 * for saves, and maps keyed by class names for content. A content read goes from the converter
 * through ReadGroup to ReadAttribute, while FindClass turns each name into a type and fails for
 * one that doesn't fit.
 */
#include "game/core/attributes_json.h"

#include "engine/base/serializer.h"
#include "game/core/attributable.h"
#include "game/core/tags.h"

namespace game {

namespace {

struct SavedConverter : JsonConverter {
    void Write(ObjectWriter& writer, const void* value, const ValueType& type) const override {
        writer.WritePairs(value, type);
    }
    void Read(ObjectReader& reader, void* value, const ValueType& type) const override {
        reader.ReadPairs(value, type);
        for (auto& [tag, group] : *static_cast<AttributeGroups*>(value)) {
            if (!tag || !tag->IsA(Tag::type)) reader.json.Fail("attributes stand under a tag");
            std::erase(group, nullptr);
        }
    }
};

// The class that a member of the open map is named after.
const Type& FindClass(JsonReader& json, std::string_view name, const Type& base, const std::string& kind) {
    const Type* type = Type::Find(name);
    // A type without create can't be instantiated, so it counts as unknown. Fail must not return,
    // as no value follows it.
    if (type && type->IsA(base) && type->create) return *type;
    json.Fail("there is no " + kind + " of this name");
}

std::shared_ptr<Attribute> ReadAttribute(ObjectReader& reader, const Type& type) {
    std::shared_ptr<Attribute> attribute(static_cast<Attribute*>(type.create()), Retirer{});
    if (reader.json.Peek() == Json::Kind::Map) {
        reader.json.BeginMap();
        reader.ReadMembers(*attribute);
        return attribute;
    }
    // The value isn't a map, so it goes to the first field: 25 for DamageAttribute ends in
    // _valueFormula. This makes the order of calls in Describe part of the content format.
    const auto& fields = type.GetFields();
    if (fields.empty()) reader.json.Fail("this attribute has no value: write {}");
    reader.Read(fields.front().In(attribute.get()), *fields.front().type);
    return attribute;
}

void ReadGroup(ObjectReader& reader, AttributeGroup& group) {
    JsonReader& json = reader.json;
    if (json.Peek() == Json::Kind::List) {
        // Each element adds to the same group, so two maps that name one class give two attributes
        // of it.
        for (json.BeginList(); json.NextElement();) ReadGroup(reader, group);
        return;
    }
    json.BeginMap();
    for (std::string_view name; json.NextMember(name);)
        group.push_back(ReadAttribute(reader, FindClass(json, name, Attribute::type, "attribute")));
}

struct AuthoredConverter : JsonConverter {
    void Write(ObjectWriter& writer, const void* value, const ValueType& type) const override {
        writer.Write(value, type);
    }
    void Read(ObjectReader& reader, void* value, const ValueType&) const override {
        auto& groups = *static_cast<AttributeGroups*>(value);
        // What the store held before is dropped, not merged with the map.
        groups.clear();
        reader.json.BeginMap();
        for (std::string_view name; reader.json.NextMember(name);)
            ReadGroup(reader, groups[&FindClass(reader.json, name, Tag::type, "tag")]);
    }
};

// Writes like its base, but reads a single group, without the level of tags.
struct AuthoredGroupConverter : AuthoredConverter {
    void Read(ObjectReader& reader, void* value, const ValueType&) const override {
        auto& group = *static_cast<AttributeGroup*>(value);
        group.clear();
        ReadGroup(reader, group);
    }
};

// constinit rules out initialization at run time, so static initializers elsewhere can use the
// references below in whatever order they run.
constinit const SavedConverter savedConverter;
constinit const AuthoredConverter authoredConverter;
constinit const AuthoredGroupConverter authoredGroupConverter;

}  // namespace

constinit const JsonConverter& SavedAttributes = savedConverter;
constinit const JsonConverter& AuthoredAttributes = authoredConverter;
constinit const JsonConverter& AuthoredAttributeGroup = authoredGroupConverter;

}  // namespace game

/*
 * Reads and writes attribute groups in two JSON forms. A save holds pairs of a tag object and its
 * attributes, while content has a member for each tag, with attributes named by class inside.
 * Content passes from a converter through ReadGroup and ReadAttributes to ReadAttribute, which
 * decides whether a map lists members or is itself the value.
 */
#include "game/core/attributes/attributes_json.h"

#include <algorithm>

#include "engine/base/serializer.h"
#include "engine/base/similar.h"
#include "game/core/attributes/attributable.h"
#include "game/core/attributes/tags.h"

namespace game {

namespace {

// Whether the next value, a map, is that of the attribute's first member, not a map of its members: a number with its
// formula, or the value of an attribute that has no other member.
bool IsValue(JsonReader& json, const std::vector<Field>& fields) {
    // Members that content can't set, such as the WriteOnly "Value" of a value holder, must not
    // count, or an attribute with one real member would seem to have two.
    const auto isAuthored = [](const Field& field) {
        return field.use == Use::Everywhere || field.use == Use::Authored;
    };
    const auto member = std::ranges::find_if(fields, isAuthored);
    if (member == fields.end()) return false;
    const bool isOnly = std::ranges::count_if(fields, isAuthored) == 1;
    // The look into the map has to be undone, because the caller begins the same map again.
    const JsonReader::Place place = json.GetPlace();
    const auto isFirst = [&](std::string_view name) {
        json.BeginMap();
        const bool isThere = json.TakeMember(name);
        json.Return(place);
        return isThere;
    };
    switch (member->type->shape) {
        // A map with "formula" is the number itself, however many members the attribute has.
        case Shape::Custom:
            return isFirst("formula");
        case Shape::Owned:
        case Shape::Map:
        case Shape::Struct:
            // When "_value" is the only member, {"_value": {...}} lists members and any other map
            // is the value. With two members, a map can only list members, since the value alone
            // would leave the other unsaid.
            return isOnly && !isFirst(member->name);
        default:
            return false;
    }
}

void WriteTag(const void* tag, Json& json) {
    json = Json::Map{{"$type", std::string((*static_cast<const Type* const*>(tag))->name)}};
}

void ReadTag(void* tag, const Json& json) {
    // A missing "$type", an unknown class and a class that is no tag all end in the same error, so
    // a group never gets a null key.
    const Type* type = json.IsMap() && json["$type"].IsText() ? Type::Find(json["$type"].GetText()) : nullptr;
    if (!type || !type->IsA(Tag::type)) throw FormatError("attributes stand under a tag");
    *static_cast<const Type**>(tag) = type;
}

// A store knows a tag by its class, but a save holds it as an object of that class.
ValueType WithTagObjects(ValueType groups) {
    // It is static because the returned type keeps a pointer to it.
    static constexpr ValueType TagObject{
        .shape = Shape::Custom, .name = "Tag", .toJson = WriteTag, .fromJson = ReadTag};
    groups.key = &TagObject;
    return groups;
}

struct SavedConverter : JsonConverter {
    void Write(ObjectWriter& writer, const void* value, const ValueType& type) const override {
        writer.WritePairs(value, WithTagObjects(type));
    }
    void Read(ObjectReader& reader, void* value, const ValueType& type) const override {
        reader.ReadPairs(value, WithTagObjects(type));
        // Lookups in a store dereference each entry without a check, so null entries must not
        // stay.
        for (auto& [tag, group] : *static_cast<AttributeGroups*>(value)) std::erase(group, nullptr);
    }
};

// The class that a member of the open map is named after.
const Type& FindClass(JsonReader& json, std::string_view name) {
    const Type* type = Type::Find(name);
    // A class without a factory can't be made from text, and fails like an unknown name.
    if (type && type->IsA(Attribute::type) && type->create) return *type;
    std::vector<std::string_view> names;
    for (const Type* known : Type::FindAll(Attribute::type)) names.push_back(known->name);
    json.Fail("there is no attribute of this name" + DidYouMean(name, names));
}

// `named` collects the attributes that the text has named so far; naming a class again adds another of that class.
void ReadAttributes(ObjectReader& reader, AttributeGroup& group, std::vector<const Attribute*>& named) {
    JsonReader& json = reader.json;
    json.BeginMap();
    for (std::string_view name; json.NextMember(name);) {
        reader.Guard([&] {
            const Type& type = FindClass(json, name);
            // Say the group already has one AmountAttribute. The first mention in the text changes
            // that one; a second finds it in `named`, matches nothing and adds another. Only the
            // exact class matches, so a derived attribute is left alone.
            auto attribute = std::ranges::find_if(group, [&](const auto& present) {
                return &present->GetType() == &type && std::ranges::find(named, present.get()) == named.end();
            });
            if (attribute == group.end())
                attribute = group.emplace(group.end(), static_cast<Attribute*>(type.create()), Retirer{});
            // Growth of the group moves the shared pointers but not the attributes, so these raw
            // pointers stay good while reading.
            named.push_back(attribute->get());
            ReadAttribute(reader, **attribute);
        });
    }
}

void ReadGroup(ObjectReader& reader, AttributeGroup& group) {
    std::vector<const Attribute*> named;
    // All maps of a list share `named`. Two maps that name the same class therefore give two
    // attributes, instead of the second overwriting the first.
    if (reader.json.Peek() != Json::Kind::List) return ReadAttributes(reader, group, named);
    for (reader.json.BeginList(); reader.json.NextElement();) ReadAttributes(reader, group, named);
}

struct AuthoredTagConverter : JsonConverter {
    const Type* tag;
    explicit AuthoredTagConverter(const Type& tag) : tag(&tag) {}
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}  // only saves are written
    void Read(ObjectReader& reader, void* value, const ValueType&) const override {
        ReadGroup(reader, (*static_cast<AttributeGroups*>(value))[tag]);
    }
};

struct AuthoredGroupConverter : JsonConverter {
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}
    void Read(ObjectReader& reader, void* value, const ValueType&) const override {
        auto& group = *static_cast<AttributeGroup*>(value);
        // Here the text replaces the group, whereas the converter of a tag merges into what is
        // present.
        group.clear();
        ReadGroup(reader, group);
    }
};

constinit const SavedConverter savedConverter;
constinit const AuthoredGroupConverter authoredGroupConverter;

}  // namespace

void ReadAttribute(ObjectReader& reader, Attribute& attribute) {
    const auto& fields = attribute.GetType().GetFields();
    if (reader.json.Peek() == Json::Kind::Map && !IsValue(reader.json, fields)) {
        reader.json.BeginMap();
        return reader.ReadMembers(attribute);
    }
    // A marker written as {} was handled above, because IsValue is false for a class without
    // members.
    if (fields.empty()) reader.json.Fail("this attribute has no value: write {}");
    // This fills the field directly instead of calling SetValue, so reading raises no change
    // events.
    reader.Read(fields.front().In(&attribute), *fields.front().type);
}

constinit const JsonConverter& SavedAttributes = savedConverter;
constinit const JsonConverter& AuthoredAttributeGroup = authoredGroupConverter;

std::span<const AuthoredTag> GetAuthoredTags() {
    static const std::vector<AuthoredTagConverter> converters = [] {
        std::vector<AuthoredTagConverter> all;
        for (const Type* tag : Type::FindAll(Tag::type))
            if (tag != &Tag::type) all.emplace_back(*tag);
        return all;
    }();
    // The tags point into `converters`, so that vector must be complete before this one is built
    // and must not grow afterwards.
    static const std::vector<AuthoredTag> tags = [] {
        std::vector<AuthoredTag> all;
        for (const AuthoredTagConverter& converter : converters) all.push_back({converter.tag->name, &converter});
        return all;
    }();
    return tags;
}

}  // namespace game

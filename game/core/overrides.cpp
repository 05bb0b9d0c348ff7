/*
 * Captures the overridable attributes of a config's entries as JSON, and puts such values back. A
 * tag type and an attribute type together find the attribute within an entry, and the value itself
 * is kept as JSON text until it is applied. Serialize collects the current values and writes them.
 * Deserialize first reads the whole text into a list, trying each value on a copy, and hands the
 * list to the container only when there was no mistake.
 */
#include "game/core/overrides.h"

#include <algorithm>
#include <exception>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/serializer.h"
#include "engine/base/strings.h"
#include "engine/base/visit.h"
#include "engine/content/content_reader.h"
#include "engine/scene/cloner.h"
#include "game/core/attributes/attributable_asset.h"
#include "game/core/attributes/attributes_json.h"
#include "game/core/attributes/tags.h"
#include "game/core/formulas/formula_value.h"

namespace game {

namespace {

template <class T>
void WriteList(ObjectWriter& writer, const std::vector<T>& list) {
    writer.json.BeginList();
    for (const T& element : list) element.Write(writer);
    writer.json.EndList();
}

template <class T, class Target>
void ReadList(ObjectReader& reader, std::vector<T>& list, const Target& target) {
    // The element joins the list before it is read, so one that fails can stay behind half filled.
    // The list must therefore not be applied once a mistake was noted.
    for (reader.json.BeginList(); reader.json.NextElement();)
        reader.Guard([&] { list.emplace_back().Read(reader, target); });
}

// What a member means may depend on one behind it. So it is skipped at first, and read when the map is over.
JsonReader::Place Skip(JsonReader& json) {
    const JsonReader::Place place = json.GetPlace();
    json.Skip();
    return place;
}
// Goes back to a skipped value, reads it, and then returns to where the reader stood, so that the
// caller carries on behind the map.
template <class Action>
void ReadBack(JsonReader& json, const JsonReader::Place& place, const Action& read) {
    const JsonReader::Place end = json.GetPlace();
    json.Return(place);
    read();
    json.Return(end);
}

// Accepts only a type that derives from the base and has a create function, which the reading of
// an override needs to make a fresh attribute. On failure the reader first returns to the name, so
// that the error points there and not behind it.
const Type& ReadType(ObjectReader& reader, const Type& base) {
    const JsonReader::Place place = reader.json.GetPlace();
    const std::string name(reader.json.ReadText());
    const Type* type = Type::Find(name);
    if (type && type->IsA(base) && type->create) return *type;
    reader.json.Return(place);
    if (IsBlank(name)) reader.json.Fail("Type name cannot be empty.");
    reader.json.Fail("there is no " + std::string(base.name) + " \"" + name + "\"");
}

}  // namespace

OverrideAttributeValueInfo::OverrideAttributeValueInfo(const Attribute& attribute, const Type& tag)
    : _tagType(&tag), _attributeType(&attribute.GetType()) {
    ObjectWriter writer({TypeTags::WhereNeeded});
    try {
        writer.WriteObject(attribute, _attributeType);
    } catch (const std::exception&) {
        // The cause stays nested in the new error, which adds the tag and the attribute concerned.
        std::throw_with_nested(
            FormatError(Format("Failed to serialize override. Tag type: {0}; Attribute type: {1}; Value type: {1}.",
                               tag.name, _attributeType->name)));
    }
    _value = std::move(writer.json.GetText());
}

void OverrideAttributeValueInfo::PopulateAttribute(Attribute& target) const {
    // The classes must be identical; a derived class is refused too.
    if (&target.GetType() != _attributeType)
        throw FormatError(Format("Cannot apply {0} override to {1}.", _attributeType->name, target.GetType().name));
    ObjectReader reader(_value, JsonSource::Checked);
    // An override that was read without a "Value" holds "null" and leaves the target as it is.
    if (!reader.json.TakeNull()) ReadAttribute(reader, target);
}

void OverrideAttributeValueInfo::Write(ObjectWriter& writer) const {
    writer.json.BeginMap();
    writer.json.Name("TagType");
    writer.json.Text(_tagType->name);
    writer.json.Name("AttributeType");
    writer.json.Text(_attributeType->name);
    writer.json.Name("Value");
    // Parsed again so that it is written as a JSON value and not as a quoted string.
    writer.json.Value(ParseJson(_value));
    writer.json.EndMap();
}

// The members may come in any order. "Value" is skipped until the map is over, because it can't be
// read before the attribute type is known.
void OverrideAttributeValueInfo::Read(ObjectReader& reader, const IAttributable* entry) {
    JsonReader& json = reader.json;
    std::optional<JsonReader::Place> value;
    json.BeginMap();
    for (std::string_view name; json.NextMember(name);) {
        if (name == "TagType")
            _tagType = &ReadType(reader, Tag::type);
        else if (name == "AttributeType")
            _attributeType = &ReadType(reader, Attribute::type);
        else if (name == "Value")
            value = Skip(json);
        else
            json.Fail("expected \"TagType\", \"AttributeType\" and \"Value\"");
    }
    if (!_tagType || !_attributeType) json.Fail("expected \"TagType\" and \"AttributeType\"");
    if (!value) return;
    // Tried on a copy, so that a mistake shows here.
    const Attribute* present = entry ? entry->GetAttribute(*_tagType, *_attributeType) : nullptr;
    // A value may name just some members, such as { "_maxValueFormula": 12 }, so it is tried on
    // top of what the entry has now. Without an entry, or when the entry lacks the attribute, a
    // fresh one is used.
    const std::shared_ptr<Object> copy =
        present ? Cloner::CloneData(*present) : std::shared_ptr<Object>(_attributeType->create(), Retirer{});
    ReadBack(json, *value, [&] {
        if (!json.TakeNull()) ReadAttribute(reader, static_cast<Attribute&>(*copy));
        // Keeps the characters from the start of the value to where reading it ended, such as 30.
        // This has to happen inside the action, because ReadBack then moves the reader to the end
        // of the map.
        _value.assign(value->next, json.GetPlace().next);
    });
}

void AttributableDataOverrideInfo::Write(ObjectWriter& writer) const {
    writer.json.BeginMap();
    writer.json.Name("DataId");
    writer.json.Value(DataId.ToJson());
    writer.json.Name("DataOverrides");
    WriteList(writer, DataOverrides);
    writer.json.EndMap();
}

void AttributableDataOverrideInfo::Read(ObjectReader& reader, const IOverridableDataContainer& container) {
    std::optional<JsonReader::Place> values;
    reader.json.BeginMap();
    for (std::string_view name; reader.json.NextMember(name);) {
        if (name == "DataId")
            reader.Read(&DataId, *ValueTypeOf<UID>());
        else if (name == "DataOverrides")
            values = Skip(reader.json);
        else
            reader.json.Fail("expected \"DataId\" and \"DataOverrides\"");
    }
    // Waits for the end of the map because FindEntry needs the id, which may stand behind the
    // values. An unknown id gives no entry; its values are still checked, on fresh attributes.
    if (values) ReadBack(reader.json, *values, [&] { ReadList(reader, DataOverrides, container.FindEntry(DataId)); });
}

std::vector<AttributableDataOverrideInfo> IOverridableDataContainer::GetOverridables() const {
    std::vector<AttributableDataOverrideInfo> all;
    for (AttributableScriptableData* entry : GetEntries()) {
        AttributableDataOverrideInfo info{entry->Id(), {}, entry};
        for (const auto& [tag, group] : entry->Attributes())
            for (const auto& attribute : group) {
                if (!attribute->IsOverridable()) continue;
                Log::Info(Format("GetOverridables: data {0}, key {1}, attribute {2}", entry->Id().ToText(), tag->name,
                                 attribute->GetType().name));
                info.DataOverrides.emplace_back(*attribute, *tag);
            }
        // Entries that have nothing to override are left out.
        if (!info.DataOverrides.empty()) all.push_back(std::move(info));
    }
    return all;
}

AttributableScriptableData* IOverridableDataContainer::FindEntry(const UID& id) const {
    const std::vector<AttributableScriptableData*> entries = GetEntries();
    const auto found = std::ranges::find(entries, id, &AttributableScriptableData::Id);
    return found == entries.end() ? nullptr : *found;
}

// Entries are found by id, and the source is not used. Overrides apply in list order, so where two
// set the same member, the later one wins.
void IOverridableDataContainer::ApplyOverridables(const std::vector<AttributableDataOverrideInfo>& overrides) {
    for (const auto& [id, values, source] : overrides) {
        AttributableScriptableData* const found = FindEntry(id);
        if (!found) continue;
        AttributableScriptableData& entry = *found;
        for (const OverrideAttributeValueInfo& value : values) {
            Attribute* attribute = entry.GetAttribute(value.TagType(), value.AttributeType());
            if (attribute && attribute->IsOverridable()) value.PopulateAttribute(*attribute);
        }
        // Comes after the values, so that formulas that an override has brought in get this entry
        // as their owner too.
        VisitValues<FormulaValue>(entry, [&](FormulaValue& number) { number.SetOwner(&entry); });
    }
}

std::string AttributableJSONOverridableConverter::Serialize(const IOverridableDataContainer& container) {
    ObjectWriter writer({TypeTags::None, JsonLayout::Indented});
    WriteList(writer, container.GetOverrideInfo());
    return writer.json.GetText();
}

// A blank text or a plain null gives an empty list and changes nothing.
void AttributableJSONOverridableConverter::Deserialize(IOverridableDataContainer& container, std::string_view text) {
    std::vector<AttributableDataOverrideInfo> overrides;
    std::vector<std::string> mistakes;
    ObjectReader reader(text, JsonSource::Checked);
    reader.errors = &mistakes;
    // Only what is read as content has its formulas checked.
    ContentReader::ReadAsContent([&] {
        if (!IsBlank(text) && !reader.json.TakeNull()) ReadList(reader, overrides, container);
    });
    // Text behind the list is a mistake as well, so this has to come before anything is applied.
    reader.json.ExpectEnd();
    std::string all;
    // Two mistakes "a" and "b" become two lines, without a line break at the end.
    for (const std::string& mistake : mistakes) all += (all.empty() ? "" : "\n") + mistake;
    if (!all.empty()) throw FormatError(all);
    container.ApplyOverrideInfo(overrides);
}

}  // namespace game

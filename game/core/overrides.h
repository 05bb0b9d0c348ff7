#pragma once
// Overrides replace attribute values of a config's entries. A tool reads them from files such as this:
//
//     [ { "DataId": "SniperRifle",
//         "DataOverrides": [
//             { "TagType": "CharacteristicsTag", "AttributeType": "DamageAttribute", "Value": 30 },
//             { "TagType": "StaticsTag", "AttributeType": "MaxLevelAttribute", "Value": { "_maxValueFormula": 12 } } ] } ]
//
// A value is written as in content (attributes_json.h); members that it doesn't name stay as they are.
#include <string>
#include <string_view>
#include <vector>

#include "game/core/ids/uid.h"

namespace engine {
class Type;
class ObjectReader;
class ObjectWriter;
}  // namespace engine

namespace game {

class Attribute;
class AttributableScriptableData;
class IAttributable;
class IOverridableDataContainer;

// The value of one attribute.
class OverrideAttributeValueInfo {
public:
    OverrideAttributeValueInfo() = default;
    // What it is now.
    OverrideAttributeValueInfo(const Attribute& attribute, const Type& tag);

    const Type& TagType() const { return *_tagType; }
    const Type& AttributeType() const { return *_attributeType; }
    // Throws when the target is of another class.
    void PopulateAttribute(Attribute& target) const;

    // `entry` is what it will be applied to, or none.
    void Read(ObjectReader& reader, const IAttributable* entry);
    void Write(ObjectWriter& writer) const;

private:
    const Type* _tagType = nullptr;
    const Type* _attributeType = nullptr;
    std::string _value = "null";  // JSON
};

// The values of one entry.
struct AttributableDataOverrideInfo {
    UID DataId;
    std::vector<OverrideAttributeValueInfo> DataOverrides;
    Ref<IAttributable> Source;  // the entry that the values were taken from; files don't hold it

    void Read(ObjectReader& reader, const IOverridableDataContainer& container);
    void Write(ObjectWriter& writer) const;
};

// A config whose entries can be changed.
class IOverridableDataContainer {
public:
    virtual ~IOverridableDataContainer() = default;

    // Returns the current values of all attributes that may be overridden.
    std::vector<AttributableDataOverrideInfo> GetOverridables() const;
    // Changes the entries in place, so everybody who holds one sees the new values. Attributes that are missing or may
    // not be overridden are skipped.
    void ApplyOverridables(const std::vector<AttributableDataOverrideInfo>& overrides);
    // Override files are written from and read into these.
    std::vector<AttributableDataOverrideInfo> GetOverrideInfo() const { return GetOverridables(); }
    void ApplyOverrideInfo(const std::vector<AttributableDataOverrideInfo>& info) { ApplyOverridables(info); }

    virtual std::vector<AttributableScriptableData*> GetEntries() const = 0;
    AttributableScriptableData* FindEntry(const UID& id) const;  // or none
};

// The files.
class AttributableJSONOverridableConverter {
public:
    static std::string Serialize(const IOverridableDataContainer& container);
    // Throws an error that lists all mistakes of the text. Then nothing has changed.
    static void Deserialize(IOverridableDataContainer& container, std::string_view text);
};

}  // namespace game

#pragma once
// How attribute stores are written. In saves, as pairs of a tag and its attributes:
//
//     "_attributes": [ { "Key": { "$type": "StaticsTag" }, "Value": [ { "$type": "UIDAttribute", "dataId": ... } ] } ]
//
// In content, each tag is a member that names its attributes. An attribute is written by its members, or else by the
// value of its first one:
//
//     "StaticsTag": { "NameAttribute": "Sniper rifle", "EpicRarityAttribute": {},
//                     "ConditionAttribute": { "type": "ContainTokenCondition", "_tokenId": "LevelUp" } },
//     "CharacteristicsTag": { "DamageAttribute": 25, "PowerAttribute": { "formula": "formulas/by_level", "base": 10 },
//                             "HealthAttribute": { "_valueFormula": 10, "_maxValueFormula": 10, "_useMinMax": true } }
//
// Where a group has several attributes of one class, it is a list of such maps. An attribute that the store has already,
// from the template that it began as, keeps the members that aren't named.
#include <span>

#include "engine/base/fields.h"

namespace engine {
class ObjectReader;
}

namespace game {

class Attribute;

extern const engine::JsonConverter& SavedAttributes;

// How content writes the groups, one member for each tag.
struct AuthoredTag {
    std::string_view name;
    const engine::JsonConverter* converter;
};
std::span<const AuthoredTag> GetAuthoredTags();

// The attributes of one group alone.
extern const engine::JsonConverter& AuthoredAttributeGroup;
// One attribute, by its members or the value of its first one.
void ReadAttribute(engine::ObjectReader& reader, Attribute& attribute);

}  // namespace game

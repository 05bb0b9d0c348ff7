#pragma once
// How attribute stores are written. In saves, as pairs of a tag and its attributes:
//
//     "_attributes": [ { "Key": "StaticsTag", "Value": [ { "$type": "UIDAttribute", "dataId": ... } ] } ]
//
// In content, by the names of tags and attributes. What isn't a map is the attribute's first member:
//
//     "_attributes": {
//         "StaticsTag": { "UIDAttribute": "SniperRifle", "EpicRarityAttribute": {} },
//         "CharacteristicsTag": { "DamageAttribute": 25, "HealthAttribute": { "_valueFormula": 10, "_useMinMax": true } }
//     }
//
// Where a group has several attributes of one class, it is a list of such maps.
#include "engine/base/fields.h"

namespace game {

extern const engine::JsonConverter& SavedAttributes;
extern const engine::JsonConverter& AuthoredAttributes;
// The attributes of one group alone.
extern const engine::JsonConverter& AuthoredAttributeGroup;

}  // namespace game

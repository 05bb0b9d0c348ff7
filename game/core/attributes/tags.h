#pragma once
// A tag names a group of attributes inside a store. It has no state and no instances: the class is the tag, and code
// that gets one at run time holds its `const Type&`.
#include "game/core/attributes/attribute.h"

namespace game {

class Tag : public Object {
    REFLECTED(Tag, Object)
};

#define TAG(Class) ATTRIBUTE(Class, Tag)

TAG(StaticsTag)          // what an entry is: id, rarity, name, icons, timers, prices, rewards, requirements
TAG(DynamicsTag)         // what changes at run time: amounts, the damage of a hit, "new" and "selected" marks
TAG(CharacteristicsTag)  // health, damage, speed and the like
TAG(ParametersTag)       // fixed parameters of a unit or a device
TAG(VariablesTag)        // run-time state of a unit or a device
TAG(EffectsTag)          // requests that a handler carries out and removes; marks like "dead"
TAG(StatusesTag)         // timed status effects
TAG(EquipmentsTag)       // equipment and cosmetic slots
TAG(CharactersTag)       // the characters of a player

}  // namespace game

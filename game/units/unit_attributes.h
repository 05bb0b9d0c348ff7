#pragma once
#include "game/core/attribute.h"
#include "game/core/uid.h"

namespace game {

class UnitsConfig;

// Which side a unit is on: in StaticsTag of its definition, in ParametersTag of the unit.
ATTRIBUTE(UnitTypeAttribute, Attribute)
ATTRIBUTE(PlayerTypeAttribute, UnitTypeAttribute)
ATTRIBUTE(EnemyTypeAttribute, UnitTypeAttribute)
ATTRIBUTE(EliteEnemyTypeAttribute, EnemyTypeAttribute)

// In ParametersTag of a unit: its definition.
class UnitAttribute : public AbstractValueAttribute<UnitAttribute, UIDRef<UnitsConfig>> {
    REFLECTED(UnitAttribute, Attribute)
};

}  // namespace game

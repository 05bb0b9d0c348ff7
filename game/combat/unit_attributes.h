#pragma once
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/ids/uid.h"

namespace game {

class UnitsConfig;

// Which side a unit is on: in StaticsTag of its definition, in ParametersTag of the unit.
ATTRIBUTE(UnitTypeAttribute, Attribute)
ATTRIBUTE(PlayerTypeAttribute, UnitTypeAttribute)
ATTRIBUTE(EnemyTypeAttribute, UnitTypeAttribute)
ATTRIBUTE(EliteEnemyTypeAttribute, EnemyTypeAttribute)

// In CharacteristicsTag of a fighter: his running speed is so many times the usual one.
ATTRIBUTE(SpeedMultiplierAttribute, FloatAttribute)

// In ParametersTag of a unit: its definition.
class UnitAttribute : public AbstractValueAttribute<UnitAttribute, UIDRef<UnitsConfig>> {
    REFLECTED(UnitAttribute, Attribute)
public:
    // Stores the id without its name and raises both events, unless an empty attribute is emptied.
    void SetValue(UIDRef<UnitsConfig> unit) override;
    // Raises both events without storing anything.
    void OnValueChangedHandler(int32_t id);
};

}  // namespace game

/*
 * Finds unit definitions by the side they are on.
 */
#include "game/units/units_manager.h"

#include "engine/base/register.h"
#include "game/core/tags.h"

namespace game {
REGISTER(UnitData)
REGISTER(UnitsConfig)
REGISTER(UnitsManager)

std::vector<UnitData*> UnitsManager::GetUnitByType(const Type& type) const {
    std::vector<UnitData*> units;
    for (const auto& unit : _config->Datas()) {
        const auto* unitType = unit->GetAttribute<StaticsTag, UnitTypeAttribute>();
        // IsA lets derived types through: asking for EnemyTypeAttribute also yields elite enemies.
        // Definitions without a side are left out.
        if (unitType && unitType->GetType().IsA(type)) units.push_back(unit.get());
    }
    return units;
}

}  // namespace game

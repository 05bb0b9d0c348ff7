#include "game/items/equipment/units_manager.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(UnitData)
REGISTER(UnitsConfig)
REGISTER(UnitsManager)

std::vector<UnitData*> UnitsManager::GetUnitByType(const Type& type) const {
    std::vector<UnitData*> units;
    const auto isOfType = [&](const auto& marker) { return marker->GetType().IsA(type); };
    for (const auto& unit : _config->Datas())
        if (std::ranges::any_of(unit->GetAttributes<StaticsTag, UnitTypeAttribute>(), isOfType))
            units.push_back(unit.get());
    return units;
}

}  // namespace game

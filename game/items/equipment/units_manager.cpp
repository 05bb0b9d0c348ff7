/*
 * Builds blank unit kinds and picks the configured units that carry a marker of a given type,
 * which the player and enemy lists rest on.
 */
#include "game/items/equipment/units_manager.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(UnitData)
REGISTER(UnitsConfig)
REGISTER(UnitsManager)

std::shared_ptr<UnitData> UnitData::Create() {
    auto data = Make<UnitData>();
    data->AddAttribute<CharacteristicsTag, HealthAttribute>();
    data->AddAttribute<CharacteristicsTag, MovementSpeedAttribute>();
    data->AddAttribute<CharacteristicsTag, AttackDistanceAttribute>();
    data->AddAttribute<CharacteristicsTag, RotationSpeedAttribute>();
    return data;
}

std::vector<UnitData*> UnitsManager::GetUnitByType(const Type& type) const {
    std::vector<UnitData*> units;
    const auto isOfType = [&](const auto& marker) { return marker->GetType().IsA(type); };
    // A unit is listed once even if several of its markers match. The pointers are borrowed: the
    // config's shared pointers own the units.
    for (const auto& unit : _config->Datas())
        if (std::ranges::any_of(unit->GetAttributes<StaticsTag, UnitTypeAttribute>(), isOfType))
            units.push_back(unit.get());
    return units;
}

}  // namespace game

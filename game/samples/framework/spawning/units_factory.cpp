/*
 * Spawns units from the contracts listed by unit id. The overload that takes an id finds the
 * unit's data and passes it to the other, which looks up the contract and has SetUp prepare the
 * unit.
 */
#include "game/samples/framework/spawning/units_factory.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/units_manager.h"

namespace game {

REGISTER(UnitsFactory)
void UnitsFactory::Describe(Fields<UnitsFactory>& fields) { FIELDS(_unitContracts); }

static void SetUp(Unit& unit, const UnitData& data, const vec3& position, const quat& rotation) {
    // The id lets other code find the unit's data again, as UnitLootHandler does at its death.
    if (auto* kind = unit.GetAttribute<ParametersTag, UnitAttribute>()) kind->SetValue(data.Id());
    if (auto* agent = unit.GetComponent<NavMeshAgent>())
        agent->Warp(position);
    else
        unit.GetTransform().SetPosition(position);
    unit.GetTransform().SetRotation(rotation);
    unit.ApplyDataAttributes(data);
}

Task<Unit*> UnitsFactory::SpawnUnit(int32_t unitId, vec3 position, quat rotation, SceneObject* parent) {
    const UnitData* data = _unitsManager->GetUnitData(unitId);
    // An unknown id throws, whereas known data without a contract gives a null result.
    if (!data) throw std::invalid_argument("there is no unit " + std::to_string(unitId));
    co_return co_await SpawnUnit(*data, position, rotation, parent);
}

Task<Unit*> UnitsFactory::SpawnUnit(const UnitData& unitData, vec3 position, quat rotation, SceneObject* parent) {
    const Contract* contract = _unitContracts.Find(unitData.Id());
    if (!contract) co_return nullptr;
    // The lambda may capture by reference, because the coroutine keeps its parameters until the
    // awaited Spawn has ended.
    co_return co_await Spawn(*contract, parent, [&](Unit& unit) { SetUp(unit, unitData, position, rotation); });
}

}  // namespace game

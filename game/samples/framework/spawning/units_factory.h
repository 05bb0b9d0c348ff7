#pragma once
// The factory makes units from the entries of the UnitsConfig.

#include "engine/space/rotation.h"
#include "game/core/ids/uid.h"
#include "game/samples/framework/unit.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

class UnitData;
class UnitsConfig;
class UnitsManager;

class UnitsFactory : public AbstractFactoryConfig {
    REFLECTED(UnitsFactory, AbstractFactoryConfig)
    static void Describe(Fields<UnitsFactory>& fields);

public:
    using Contract = AddressableInstantiateContract<Unit>;

    // The unit stands at this place of the world, with the entry's id and values. The result is none for an entry that
    // has no template, and an unknown id is an error.
    Task<Unit*> SpawnUnit(int32_t unitId, vec3 position, quat rotation, SceneObject* parent = nullptr);
    Task<Unit*> SpawnUnit(const UnitData& unitData, vec3 position, quat rotation, SceneObject* parent = nullptr);
    void ReleaseUnit(Unit* unit) {
        if (unit) unit->Release();
    }

private:
    void Construct(Needs needs) { needs(_unitsManager); }

    Map<UIDRef<UnitsConfig>, Contract> _unitContracts;
    const UnitsManager* _unitsManager = nullptr;
};

}  // namespace game

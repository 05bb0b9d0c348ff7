#pragma once
#include "game/progression/cases/cases_config.h"
#include "game/screens/cases/case_instance.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

// Makes the 3D models of cases.
class CasesFactory : public AbstractFactoryConfig {
    REFLECTED(CasesFactory, AbstractFactoryConfig)
    static void Describe(Fields<CasesFactory>& fields);

public:
    // Returns none for a case that has no model. Without a parent the model stands at the top of the active scene.
    Task<CaseInstance*> Get(int32_t caseId, SceneObject* parent = nullptr);
    void Release(CaseInstance& caseInstance) { caseInstance.Release(); }

private:
    Map<CaseRef, AddressableInstantiateContract<CaseInstance>> _casesContracts;
};

}  // namespace game

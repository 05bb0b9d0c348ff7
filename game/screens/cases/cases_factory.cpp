/*
 * Looks up the model of a case by its id and spawns it; an id without a contract gives null before
 * anything is queued or spawned.
 */
#include "game/screens/cases/cases_factory.h"

#include "engine/base/register.h"

namespace game {

REGISTER(CasesFactory)
void CasesFactory::Describe(Fields<CasesFactory>& fields) { FIELDS(_casesContracts); }

Task<CaseInstance*> CasesFactory::Get(int32_t caseId, SceneObject* parent) {
    const auto* contract = _casesContracts.Find(CaseRef(caseId));
    if (!contract) co_return nullptr;
    GetAssets().EnqueueContract(*contract);
    co_return co_await SpawnAtOnce(*contract, parent, [](CaseInstance&) {});
}

}  // namespace game

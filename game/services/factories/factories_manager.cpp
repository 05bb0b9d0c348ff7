/*
 * Injects each factory of the config while the manager is constructed, so GetFactory hands out
 * factories that have their services.
 */
#include "game/services/factories/factories_manager.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(FactoriesConfig)
REGISTER(FactoriesManager)

void FactoriesConfig::Describe(Fields<FactoriesConfig>& fields) { FIELDS(_factories); }

void FactoriesManager::Construct(Needs needs, Container& container) {
    needs(_config);
    // Needs _config from the line above.
    for (const auto& factory : _config->Factories()) container.Inject(*factory);
}

}  // namespace game

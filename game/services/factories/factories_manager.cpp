#include "game/services/factories/factories_manager.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(FactoriesConfig)
REGISTER(FactoriesManager)

void FactoriesConfig::Describe(Fields<FactoriesConfig>& fields) { fields("_factories", &FactoriesConfig::_factories); }

void FactoriesManager::Construct(FactoriesConfig& config, Container& container) {
    _config = &config;
    for (const auto& factory : config.Factories()) container.Inject(*factory);
}

}  // namespace game

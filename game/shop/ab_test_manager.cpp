/*
 * Injects and initialises the tests that the config holds, in its order, and finds one of them by
 * type.
 */
#include "game/shop/ab_test_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(IABTestData)
REGISTER(IOverrideInfo)
REGISTER(ABTestConfig)
REGISTER(ABTestManager)

void ABTestConfig::Describe(Fields<ABTestConfig>& fields) {
    fields("_abTests", &ABTestConfig::_abTests)("_overridesInfos", &ABTestConfig::_overridesInfos);
}

void ABTestManager::Construct(ABTestConfig& config, Container& container) {
    _config = &config;
    _container = &container;
}

void ABTestManager::Initialize() {
    for (const auto& test : _config->ABTests()) {
        // Injection comes first, so that Init can already use what was injected.
        _container->Inject(*test);
        test->Init();
    }
}

IABTestData* ABTestManager::GetABTest(const Type& type) const {
    // Types are compared by address, so a test is found only under its exact type and not under a
    // base.
    for (const auto& test : _config->ABTests())
        if (&test->GetType() == &type) return test.get();
    return nullptr;
}

}  // namespace game

/*
 * Prepares the tests listed in the configuration and finds them by class. Initialize injects and
 * starts them one by one in the listed order, so a test's Init can't count on a later one being
 * ready.
 */
#include "game/services/ab_tests/ab_test_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(IABTestData)
REGISTER(IOverrideInfo)
REGISTER(ABTestConfig)
REGISTER(ABTestManager)

void ABTestConfig::Describe(Fields<ABTestConfig>& fields) { FIELDS(_abTests, _overridesInfos); }

void ABTestManager::Initialize() {
    for (const auto& test : _config->ABTests()) {
        _container->Inject(*test);
        test->Init();
    }
}

// Types are compared by identity, so asking for a base class doesn't find a derived test. The
// template in the header relies on this for its static cast.
IABTestData* ABTestManager::GetABTest(const Type& type) const {
    for (const auto& test : _config->ABTests())
        if (&test->GetType() == &type) return test.get();
    return nullptr;
}

// A null type, an unlisted test and one that isn't a bool test all count as off. GetBoolData lets
// a tuned value take precedence over the listed object's own.
bool ABTestManager::IsOn(const Type* boolTest) const {
    const auto* test = boolTest ? Cast<IBoolABTest>(GetABTest(*boolTest)) : nullptr;
    return test && test->GetBoolData().Value();
}

}  // namespace game

// The steps by which a script acts as a tester.
#include "engine/device/local_settings.h"
#include "playtest/game/services.h"

namespace playtest {
namespace {

Task<> SetLocalSetting(FingerScript&, Step step) {
    engine::LocalSettings::Set(step.name, step.text);
    co_return;
}

const Verbs verbs{{"local-setting", "nt", SetLocalSetting}};

}  // namespace
}  // namespace playtest

/*
 * Registers the classes of the progress config and ties its stored field names to the members.
 */
#include "engine/base/register.h"

// Must stand before the include, or the header wouldn't see it.
#define REGISTER_FAMILY REGISTER
#include "game/progression/progress_config.h"

namespace game {
REGISTER(ProgressData)
REGISTER(ProgressConfig)

void ProgressConfig::Describe(Fields<ProgressConfig>& fields) {
    fields("_progressData", &ProgressConfig::ProgressData);
    fields("_progressDatabaseKey", &ProgressConfig::ProgressDatabaseKey);
}

}  // namespace game

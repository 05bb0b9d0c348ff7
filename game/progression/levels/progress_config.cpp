/*
 * Registers the classes of the level content and ties the names in the config's data to their
 * members, which for ProgressConfig differ from the C++ names by a leading underscore.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/progression/levels/progress_config.h"

namespace game {
REGISTER(ProgressData)
REGISTER(ProgressConfig)

void ProgressSettings::Describe(Fields<ProgressSettings>& fields) {
    FIELDS(ShotgunAmmoRequiredLevel, MissileAmmoRequiredLevel);
}

void ProgressConfig::Describe(Fields<ProgressConfig>& fields) {
    fields("_progressData", &ProgressConfig::ProgressData);
    fields("_progressSettings", &ProgressConfig::ProgressSettings);
    fields("_progressDatabaseKey", &ProgressConfig::ProgressDatabaseKey);
}

}  // namespace game

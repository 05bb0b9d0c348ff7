/*
 * Lists the switches under names written out as text, so that a renamed member still finds its
 * saved value.
 */
#include "game/services/settings_data.h"

#include "engine/base/register.h"

namespace game {

REGISTER(SettingsData)
void SettingsData::Describe(Fields<SettingsData>& fields) {
    fields("HapticEnabled", &SettingsData::HapticEnabled)("SoundEnabled", &SettingsData::SoundEnabled);
    fields("MusicEnabled", &SettingsData::MusicEnabled);
}

}  // namespace game

/*
 * Plays a haptic preset by its number, with Haptic::Impact::Soft as the upper bound and nothing
 * played outside the range.
 */
#include "game/devtools/vibration_test.h"

#include "engine/base/register.h"
#include "game/services/device/haptic.h"

namespace game {
REGISTER(VibrationTest)

void VibrationTest::TestVibration(int caseValue) {
    if (caseValue < 0 || caseValue > static_cast<int>(Haptic::Impact::Soft)) return;
    Haptic::PlayPreset(static_cast<Haptic::Impact>(caseValue));
}

}  // namespace game

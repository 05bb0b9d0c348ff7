/*
 * Mirrors the smurf state of the enemy profile in an indicator, and picks the wall-hack chance
 * that belongs to a fighter's current share of health.
 */
#include "game/duel/opponents/smurf.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

namespace game {

REGISTER(SmurfIndicatorController)
void SmurfIndicatorController::Describe(Fields<SmurfIndicatorController>& fields) { FIELDS(_smurfIndicator); }

void SmurfIndicatorController::OnEnable() {
    WhileEnabled(_enemyProfileManager->OnEnemySmurf.Subscribe([this](bool enable) { OnEnemySmurf(enable); }));
    // The opponent is usually generated in the menu, before this indicator exists.
    OnEnemySmurf(_enemyProfileManager->IsEnemySmurf());
}

void SmurfIndicatorController::OnEnemySmurf(bool enable) { _smurfIndicator->SetActive(enable); }

void SmurfWallHackParameters::Describe(Fields<SmurfWallHackParameters>& fields) {
    FIELDS(_maxHealthPercent, _minHealthPercent, _wallHackChance);
}

int32_t SmurfWallHackParameters::CanWallHackShot(float currentHealth, float maxHealth) const {
    // Avoids a division by zero: without a maximum there is no percentage, so no band applies.
    if (maxHealth == 0) return 0;
    const int32_t percent = ToInteger(currentHealth * 100 / maxHealth);
    // With 50 of 200 health the percentage is 25: a band from 0 to 25 returns its chance, and one
    // from 25 to 50 returns 0.
    return _minHealthPercent < percent && percent <= _maxHealthPercent ? _wallHackChance : 0;
}

}  // namespace game

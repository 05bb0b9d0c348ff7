/*
 * Builds the opponent's profile and sets limits on how hard he may hit. GenerateEnemyProfile has
 * the generator dress him, adds up health and power from what he wears, and stores the result,
 * which GetEnemyProfile then hands out. The limits on hits and damage, and the emoji pattern,
 * depend instead on how many games the player has won.
 */
#include "game/opponents/enemy_profile_manager.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/scene/container.h"
#include "game/combat/combat_attributes.h"
#include "game/core/weighted_random.h"
#include "game/items/equipments_manager.h"
#include "game/opponents/icon_hub.h"
#include "game/progression/arena_manager.h"
#include "game/progression/progress_manager.h"
#include "game/units/units_manager.h"

namespace game {
REGISTER(EnemyProfileManager)

void EnemyProfileManager::Construct(ArenaManager& arenaManager, EquipmentsManager& equipmentsManager,
                                    UnitsManager& unitsManager, ItemsManager& itemsManager,
                                    ProgressManager& progressManager, EnemyProfileConfig& enemyProfileConfig,
                                    Container& container) {
    _arenaManager = &arenaManager;
    _equipmentsManager = &equipmentsManager;
    _unitsManager = &unitsManager;
    _itemsManager = &itemsManager;
    _progressManager = &progressManager;
    _config = &enemyProfileConfig;
    _generator = &container.GetOrRegister<EnemyProfileGenerator>();
}

// Basic health 0 marks that no opponent has been drawn yet. After that, calls return the same one
// until GenerateEnemyProfile runs again.
EnemyProfile EnemyProfileManager::GetEnemyProfile() {
    return _enemyProfile.BasicHealth == 0 ? GenerateEnemyProfile() : _enemyProfile;
}

EnemyProfile EnemyProfileManager::GenerateEnemyProfile() {
    const auto& [equipment, isLoop] = _config->GetEnemyEquipmentDataInfo(_arenaManager->SelectedLeagueIndex());
    // Has to come first: the loop over worn items and the weapon lookup below read what this call
    // puts on him.
    _generator->SetEnemyEquipments(equipment, isLoop);

    auto health = static_cast<float>(_arenaManager->GetMinEnemyHealth());
    // His basic health is the larger of the arena's minimum and the health of the player's first
    // unit.
    if (const auto players = _unitsManager->GetPlayerDatas(); !players.empty())
        if (const auto* own = players.front()->GetAttribute<CharacteristicsTag, HealthAttribute>())
            health = std::max(health, own->Value());
    // Both sums start from basic health. With 100, and two items of health 20 and 10 and power 15
    // and 5, total health is 130 and power 120.
    float totalHealth = health, power = health;
    for (const auto& [itemId, level] : EnemyEquipmentsUpgrades()) {
        totalHealth += GetCharacteristic<HealthAttribute>(itemId);
        power += GetCharacteristic<PowerAttribute>(itemId);
    }

    const int32_t difficulty =
        _generator->DrawByVictories(_arenaManager->GetEnemyDifficulty(0), _arenaManager->GetEnemyDifficulty(1));
    // Damage and aim stability come from the main weapon alone, not from the sum of his items.
    const int32_t rifle = _equipmentsManager->GetEnemyEquippedItemId(TypeOf<MainWeaponAttribute>());
    const bool isFirstDuel = _arenaManager->GetTotalGames(GameResult::Total) == 0;
    _enemyProfile = {.Avatar = Legacy::IconHub::DrawId(_progressManager->AvatarId()),
                     .Nickname = isFirstDuel ? "Training Bot" : Random::Current().Pick(EnemyNickNames()),
                     .Difficulty = std::clamp(difficulty, 0, 100),
                     .BasicHealth = ToInteger(health),
                     .TotalHealth = ToInteger(totalHealth),
                     .Damage = ToInteger(GetCharacteristic<DamageAttribute>(rifle)),
                     .AimStability = ToInteger(GetCharacteristic<AimStabilityAttribute>(rifle)),
                     .Power = ToInteger(power)};
    Log::Info(Format("BasicHealth: {0}, TotalHealth: {1}, Damage: {2}, AimStability: {3}, Power: {4}",
                     _enemyProfile.BasicHealth, _enemyProfile.TotalHealth, _enemyProfile.Damage,
                     _enemyProfile.AimStability, _enemyProfile.Power));

    constexpr float FarStronger = 1.5f;
    // Raised for ordinary opponents too, with false, and after the profile is stored. Against a
    // player's power of 200, 300 does not count as far stronger, but 301 does.
    OnEnemySmurf.Raise(power > FarStronger * static_cast<float>(_equipmentsManager->GetPlayerPower()));
    return _enemyProfile;
}

// Needs an entry for the exact number of wins; null means that no limits apply.
const HitsCount* EnemyProfileManager::FindHitsCount() const {
    return _config->RoundHitsCount.Find(_arenaManager->GetTotalGames(GameResult::Win));
}

int32_t EnemyProfileManager::GetMaxHitsCount() const {
    const HitsCount* most = FindHitsCount();
    return most ? most->MaxHitCount : -1;
}

// Can only lower the damage: under a limit of 30, 50 becomes 30 and 20 stays 20.
int32_t EnemyProfileManager::GetMaxDamage(int32_t enterDamage) const {
    const HitsCount* most = FindHitsCount();
    return most ? std::min(enterDamage, most->EnemyDamage) : enterDamage;
}

// After the first win, each call draws a pattern anew by weight.
EnemyEmojiPattern EnemyProfileManager::GetEmojiPattern() const {
    if (_arenaManager->GetTotalGames(GameResult::Win) == 0) return EnemyEmojiPattern::Disable;
    return WeightedRandomSelector::SelectKey(_config->EmojiPatternsWeight);
}

}  // namespace game

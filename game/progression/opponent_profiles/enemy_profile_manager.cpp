/*
 * Builds the opponent's profile and answers what the duel asks about him. GenerateEnemyProfile
 * lets the generator dress him, adds up the health and power of what he wears, draws difficulty,
 * picture and name, and stores the result, which EnemyProfile returns until the next generation.
 * The limits on hits and damage and the choice of emojis don't come from that profile: they depend
 * on the player's current number of victories, so their answers can change without a new opponent.
 */
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/scene/container.h"
#include "game/combat/combat_attributes.h"
#include "game/core/utilities/weighted_random.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/equipment/units_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"

namespace game {
REGISTER(EnemyProfileManager)

namespace {
[[noreturn]] void Fail(const std::string& mistake) {
    throw std::runtime_error("No opponent can be generated: " + mistake + ".");
}
}  // namespace

void EnemyProfileManager::Construct(Needs needs, Container& container) {
    needs(_arenaManager, _equipmentsManager, _unitsManager, _itemsManager, _config);
    // The accessors in the header go through this pointer, so it must be set before any of them is
    // called.
    _generator = &container.GetOrRegister<EnemyProfileGenerator>();
}

EnemyProfile EnemyProfileManager::EnemyProfile() {
    return _enemyProfile.BasicHealth == 0 ? GenerateEnemyProfile() : _enemyProfile;
}

EnemyProfile EnemyProfileManager::GenerateEnemyProfile() {
    const float health = GetBasicHealth();
    const auto& [equipment, isLoop] = _config->GetEnemyEquipmentDataInfo(_arenaManager->SelectedLeagueIndex());
    // Must come first: the sums, the main weapon and the levels behind GetCharacteristic all
    // depend on what this call puts on.
    _generator->SetEnemyEquipments(equipment, isLoop);

    float totalHealth = health, power = health;
    for (const auto& [itemId, level] : EnemyEquipmentsUpgrades()) {
        if (!_itemsManager->GetItemData(itemId)) Fail(Format("there is no item {0}", itemId));
        totalHealth += GetCharacteristic<HealthAttribute>(itemId);
        power += GetCharacteristic<PowerAttribute>(itemId);
    }

    // Equal ends can draw one less than either, so two ends of 0 may give -1; the clamp below
    // turns that into 0.
    const int32_t difficulty =
        _generator->DrawByVictories(_arenaManager->GetEnemyDifficulty(0), _arenaManager->GetEnemyDifficulty(1));
    const int32_t rifle = GetMainWeaponId();
    const bool isFirstDuel = _arenaManager->GetTotalGames(GameResult::Total) == 0;
    const auto avatars = static_cast<int32_t>(Legacy::IconHub::GetAllAvatars().size());
    // The new record is complete before it is assigned, so an exception from the weapon or
    // nickname checks leaves the old one untouched.
    _enemyProfile = {.Avatar = isFirstDuel ? 0 : Random::Current().Range(0, avatars),
                     .Nickname = isFirstDuel ? "Training Bot" : DrawNickname(),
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
    // The comparison is strict: against a player's power of 1000, 1500 doesn't count as far
    // stronger and 1501 does. The field is set before the event, so a listener that calls
    // IsEnemySmurf gets the same answer.
    _isEnemySmurf = power > FarStronger * static_cast<float>(_equipmentsManager->GetPlayerPower());
    OnEnemySmurf.Raise(_isEnemySmurf);
    return _enemyProfile;
}

float EnemyProfileManager::GetBasicHealth() const {
    const auto players = _unitsManager->GetPlayerDatas();
    if (players.empty()) Fail("there is no unit data of the player");
    const auto* health = players.front()->GetAttribute<CharacteristicsTag, HealthAttribute>();
    if (!health) Fail("the player's unit data has no health");
    // The arena's minimum lifts a weak player's value: 80 with a minimum of 100 gives the opponent
    // 100.
    return std::max(health->Value(), static_cast<float>(_arenaManager->GetMinEnemyHealth()));
}

int32_t EnemyProfileManager::GetMainWeaponId() const {
    const int32_t id = _equipmentsManager->GetEnemyEquippedItemId(TypeOf<MainWeaponAttribute>());
    const ItemData* weapon = _itemsManager->GetItemData(id);
    if (!weapon) Fail("he has no main weapon");
    // GetCharacteristic returns 0 for an attribute that is lacking, so without this check such a
    // weapon would quietly get a profile with no damage or aim stability.
    if (!weapon->ContainAttribute<CharacteristicsTag, DamageAttribute>() ||
        !weapon->ContainAttribute<CharacteristicsTag, AimStabilityAttribute>())
        Fail("his main weapon " + weapon->Id().ToText() + " lacks damage or aim stability");
    return id;
}

std::string EnemyProfileManager::DrawNickname() const {
    if (EnemyNickNames().empty()) Fail("there are no nicknames");
    return Random::Current().Pick(EnemyNickNames());
}

const HitsCount* EnemyProfileManager::FindHitsCount() const {
    // An entry counts for exactly this number of victories. Where there is none, the two methods
    // below set no limit.
    return _config->RoundHitsCount.Find(_arenaManager->GetTotalGames(GameResult::Win));
}

int32_t EnemyProfileManager::GetMaxHitsCount() const {
    const HitsCount* most = FindHitsCount();
    return most ? most->MaxHitCount : -1;
}

int32_t EnemyProfileManager::GetMaxDamage(int32_t enterDamage) const {
    const HitsCount* most = FindHitsCount();
    // With an entry of 30, a hit of 45 is lowered to 30, and one of 20 stays as it is.
    return most ? std::min(enterDamage, most->EnemyDamage) : enterDamage;
}

EnemyEmojiPattern EnemyProfileManager::GetEmojiPattern() const {
    if (_arenaManager->GetTotalGames(GameResult::Win) == 0) return EnemyEmojiPattern::Disable;
    return WeightedRandomSelector::SelectKey(_config->EmojiPatternsWeight, Random::Current().looks);
}

}  // namespace game

/*
 * Lays out pickups for the player, turns each one he takes into cartridges, currency or health,
 * and fills the opponent's magazine. A refresh parks the old pickups, then draws a type for each
 * slot in each zone, with the counts of what is already laid out limiting the later draws. Give
 * applies the effect of a pickup and keeps the totals, and the gem total feeds back into
 * CanSpawnHard, which decides whether more gems may appear. The opponent's later rounds draw from
 * a separate weighted list that OnCreate builds once.
 */
#include "game/duel/shots/collectables.h"

#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/currency_manager.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/shots/collectable.h"
#include "game/duel/shots/collectable_pool.h"
#include "game/duel/turns/cartridges.h"
#include "game/duel/turns/magazine.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/services/device/haptic.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game::Legacy {

REGISTER(Collectables)
void Collectables::Describe(Fields<Collectables>& fields) { FIELDS(_playerMagazine, _enemyMagazine, _player); }

void Collectables::OnCreate() {
    _pool = GetComponent<CollectablePool>();
    _spawnCollectablesSettings = _currencyManager->SpawnCollectablesSettings();
    const auto add = [this](CollectableType type, int32_t weight) {
        // The condition is checked only here, so a weapon token gained later in the duel adds no
        // cartridge to this list.
        if (!MeetsCondition(type)) return;
        WeightedCollectable& cartridge = _enemyAmmoPool.emplace_back();
        cartridge.Id = type;
        cartridge.Weight = static_cast<float>(weight);
    };
    add(CollectableType::Bullet, _enemyProfileManager->EnemyBasicAmmoSpawnWeight());
    add(CollectableType::Shell, _enemyProfileManager->EnemyShotgunAmmoSpawnWeight());
    add(CollectableType::Missile, _enemyProfileManager->EnemyMissileAmmoSpawnWeight());
}

HealthAttribute& Collectables::GetHealth() const {
    return *_player->GetAttribute<CharacteristicsTag, HealthAttribute>();
}

// ---- what lies about

void Collectables::RefreshPlayerCollectables() {
    _pool->ReturnAll();
    // Has to be reset before the draws, which read it through CanSpawnHard.
    _hardSpawnedThisTurn = 0;
    SpawnCollectables();
}

void Collectables::SpawnCollectables() {
    const SpawnCollectablesSettings& settings = _spawnCollectablesSettings;
    std::vector<int32_t> slots;
    for (const auto& [slot, items] : settings.PointCollectables) slots.push_back(slot);
    // After sorting, a slot's rank and not its number selects the point: slots 2, 5 and 9 take
    // points 0, 1 and 2, and the lowest lies nearest the middle.
    std::ranges::sort(slots);
    std::vector<std::vector<vec3>> zones;
    for (const auto& [min, max] : settings.SpawnZones) zones.push_back(GetSpawnPoints(min, max, slots.size()));

    Counts spawned;
    for (size_t i = 0; i < slots.size(); ++i)
        for (const std::vector<vec3>& points : zones) {
            const CollectableType type = PickWeightedCollectable(*settings.PointCollectables.Find(slots[i]), spawned);
            // Counted before the next draw, so the limits hold across all zones together and not
            // for each zone alone.
            ++spawned[type];
            if (type == CollectableType::Hard) ++_hardSpawnedThisTurn;
            _pool->Get(type).Init(points[i], *_pool, *_dataManager);
        }
}

// The points begin at the end that is nearer to the middle of the range.
std::vector<vec3> Collectables::GetSpawnPoints(float min, float max, size_t count) {
    constexpr float Z = 0.5f;
    // A range from -6 to -2 becomes -2 to -6, and three points then lie at -2, -4 and -6.
    if (std::abs(min) >= std::abs(max)) std::swap(min, max);
    std::vector<vec3> points;
    // A single point takes the fraction 0 directly, because its divisor count - 1 would be 0.
    for (size_t i = 0; i < count; ++i)
        points.emplace_back(Lerp(min, max, i == 0 ? 0 : static_cast<float>(i) / static_cast<float>(count - 1)), 0, Z);
    return points;
}

CollectableType Collectables::PickWeightedCollectable(const std::vector<WeightedCollectable>& items,
                                                      const Counts& spawned) const {
    std::vector<WeightedCollectable> available;
    for (const WeightedCollectable& item : items)
        if (item.Weight > 0 && IsAvailable(item.Id, spawned)) available.push_back(item);
    const WeightedCollectable* picked = WeightedRandomSelector::SelectRandomItem(available);
    // When nothing could be picked, as when each item has reached its limit, the place gets
    // Money1, whatever limit that type has itself.
    return picked ? picked->Id : CollectableType::Money1;
}

bool Collectables::IsAvailable(CollectableType type, const Counts& spawned) const {
    using enum CollectableType;
    const SpawnCollectablesSettings& settings = _spawnCollectablesSettings;
    const auto count = [&](CollectableType of) { return spawned.Contains(of) ? *spawned.Find(of) : 0; };
    const auto isUnderMax = [&](CollectableType of) {
        const int32_t* max = settings.MaxAmount.Find(of);
        return !max || count(of) < *max;
    };
    if (!MeetsCondition(type)) return false;
    if (IsCartridge(type) && settings.TotalAmmoAmount > 0) {
        if (count(Bullet) + count(Shell) + count(Missile) >= settings.TotalAmmoAmount) return false;
        const auto isExhausted = [&](CollectableType of) { return !MeetsCondition(of) || !isUnderMax(of); };
        // Once shells and missiles can no longer appear, bullets may exceed their own maximum to
        // fill the total. With a total of 5 and maxima of 2, 1 and 1, four cartridges use up the
        // maxima, and a fifth, a bullet, is still let through.
        if (type == Bullet && isExhausted(Shell) && isExhausted(Missile)) return true;
    }
    return isUnderMax(type);
}

bool Collectables::MeetsCondition(CollectableType type) const {
    if (type == CollectableType::Hard) return CanSpawnHard();
    if (type == CollectableType::Heart || type == CollectableType::Pill)
        return GetHealth().Value() < GetHealth().MaxValue();
    const int32_t token = IsCartridge(type) ? GetCartridge(type).weaponToken : 0;
    // A cartridge whose weapon has token 0 needs no token, nor does any other type that gets this
    // far.
    return token == 0 || _tokensManager->GetTokenAmount(token) > 0;
}

bool Collectables::CanSpawnHard() const {
    const CurrencySettings& settings = _currencyManager->CurrencySettings();
    return _currencyManager->CanSpawnHardCurrency() && _hardSpawnedThisTurn < settings.PickableLimitPerTurn &&
           _hardPickedUp < settings.LimitAmountPerMatch;
}

// ---- what it gives

void Collectables::PickedUp(Collectable& collectable) { collectable.Value = Give(collectable.Type()); }

int32_t Collectables::Give(CollectableType type) {
    const CurrencySettings& settings = _currencyManager->CurrencySettings();
    Random& random = Random::Current();
    switch (type) {
        case CollectableType::Bullet:
        case CollectableType::Shell:
        case CollectableType::Missile: {
            constexpr int32_t Many = 15;
            AudioManager::Play("Collectables_Ammo");
            _playerMagazine->SetBullet(type);
            Haptic::CollectHaptic();
            if (++_bulletPickedUp >= Many) _tokensManager->RegisterToken(Constants::PickUpBullet);
            return 1;
        }
        case CollectableType::Hard: {
            AudioManager::Play("Collectables_Skin");
            // Cuts the draw to what is left of the match limit: with a limit of 10 and 8 picked
            // up, a draw of 5 gives 2. The inner max keeps the upper bound from falling below 0,
            // which std::clamp does not allow.
            const int32_t amount = std::clamp(random.Range(settings.MinDropAmount, settings.MaxDropAmount), 0,
                                              std::max(settings.LimitAmountPerMatch - _hardPickedUp, 0));
            _hardPickedUp += amount;
            Haptic::CollectHaptic();
            return amount;
        }
        case CollectableType::Money1:
        case CollectableType::Money2: {
            AudioManager::Play("Collectables_Money");
            const int32_t amount = type == CollectableType::Money1
                                       ? random.Range(settings.Soft1MinDropAmount, settings.Soft1MaxDropAmount)
                                       : random.Range(settings.Soft2MinDropAmount, settings.Soft2MaxDropAmount);
            _moneyPickedUp += amount;
            return amount;
        }
        case CollectableType::Heart:
            return Heal(settings.HP2RestorePercent);
        case CollectableType::Pill:
            return Heal(settings.HP1RestorePercent);
        default:
            return 1;
    }
}

int32_t Collectables::Heal(int32_t percent) {
    HealthAttribute& health = GetHealth();
    // The percentage is of the maximum and not of what is missing: 25 percent of 80 gives 20, even
    // at a health of 70.
    const int32_t amount = ToInteger(static_cast<float>(percent) * health.MaxValue() / 100);
    AudioManager::Play("Collectables_Hill");
    // Has to be checked before the increase, which may fill the health up.
    if (health.Value() < health.MaxValue()) {
        _tokensManager->RegisterToken(Constants::HealHP, amount);
        StartSequence(PlayHealed());
    }
    health.IncreaseValue(static_cast<float>(amount));
    Haptic::CollectHaptic();
    return amount;
}

Task<> Collectables::PlayHealed() {
    co_await Seconds(0.15);
    AudioManager::Play("Collectables_Hill_Activate");
}

// ---- the opponent's cartridges

void Collectables::SetEnemyAmmoStart() {
    // Counting from 1 allows for the cartridge he has already: an amount of 3 adds 2.
    for (int32_t i = 1; i < _enemyProfileManager->StartEnemyAmmoAmount(); ++i)
        _enemyMagazine->SetBullet(CollectableType::Bullet);
}

void Collectables::SetEnemyAmmoRound() {
    const EnemyProfileManager& enemy = *_enemyProfileManager;
    const int32_t drawn = Random::Current().Range(enemy.EnemyAmmoPerRoundMin(), enemy.EnemyAmmoPerRoundMax() + 1);
    // The draw is cut to the room left in the magazine: a draw of 4 with a limit of 6 and 3 loaded
    // gives 3, and the loop then adds 2. With no room left the loop does not run.
    const int32_t amount = std::min(drawn, enemy.EnemyAmmoLimit() - _enemyMagazine->Count());
    for (int32_t i = 1; i < amount; ++i)
        _enemyMagazine->SetBullet(WeightedRandomSelector::SelectRandomItem(_enemyAmmoPool)->Id);
}

}  // namespace game::Legacy

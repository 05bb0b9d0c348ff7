#include "game/duel/shots/collectables.h"

#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/constants.h"
#include "game/core/tags.h"
#include "game/duel/cartridges.h"
#include "game/duel/currency_manager.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/magazine.h"
#include "game/duel/shots/collectable.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/device/haptic.h"
#include "game/tokens/tokens_manager.h"

namespace game::Legacy {

REGISTER(Collectables)
void Collectables::Describe(Fields<Collectables>& fields) {
    fields("templates", &Collectables::templates)("_playerMagazine", &Collectables::_playerMagazine);
    fields("_enemyMagazine", &Collectables::_enemyMagazine)("_player", &Collectables::_player);
}

void Collectables::Construct(CurrencyManager& currencyManager, TokensManager& tokensManager,
                             EnemyProfileManager& enemyProfileManager) {
    _currencyManager = &currencyManager;
    _tokensManager = &tokensManager;
    _enemyProfileManager = &enemyProfileManager;
}

HealthAttribute& Collectables::GetHealth() const {
    return *_player->GetAttribute<CharacteristicsTag, HealthAttribute>();
}

// ---- what lies about

void Collectables::RefreshPlayerCollectables() {
    constexpr float Z = 0.5f;
    for (const auto& pickup : GetObject().GetChildren()) pickup->SetActive(false);
    _hardSpawnedThisTurn = 0;

    const SpawnCollectablesSettings& settings = _currencyManager->SpawnCollectablesSettings();
    std::vector<int32_t> points;
    for (const auto& [point, items] : settings.PointCollectables) points.push_back(point);
    std::ranges::sort(points);
    Counts spawned;
    for (size_t i = 0; i < points.size(); ++i) {
        const float way = points.size() > 1 ? static_cast<float>(i) / static_cast<float>(points.size() - 1) : 0;
        for (const auto& [min, max] : settings.SpawnZones) {
            const CollectableType type = PickWeightedCollectable(*settings.PointCollectables.Find(points[i]), spawned);
            ++spawned[type];
            if (type == CollectableType::Hard) ++_hardSpawnedThisTurn;
            // Both zones begin near the middle of the range.
            const bool isMinNear = std::abs(min) < std::abs(max);
            Get(type).Init({isMinNear ? Lerp(min, max, way) : Lerp(max, min, way), 0, Z});
        }
    }
}

Collectable& Collectables::Get(CollectableType type) {
    for (const auto& child : GetObject().GetChildren())
        if (auto* pickup = child->GetComponent<Collectable>(); pickup->Type() == type && !child->IsActiveSelf())
            return *pickup;
    for (const auto& original : templates)
        if (original->Type() == type)
            return *SceneObject::InstantiateInactive(original->GetObject(), &GetObject()).GetComponent<Collectable>();
    throw std::logic_error("there is no template for a pickup of type " + std::to_string(int(type)));
}

CollectableType Collectables::PickWeightedCollectable(const std::vector<WeightedCollectable>& items,
                                                      const Counts& spawned) const {
    std::vector<WeightedCollectable> available;
    for (const WeightedCollectable& item : items)
        if (item.Weight > 0 && IsAvailable(item.Id, spawned)) available.push_back(item);
    const WeightedCollectable* picked = WeightedRandomSelector::SelectRandomItem(available);
    return picked ? picked->Id : CollectableType::Money1;
}

bool Collectables::IsAvailable(CollectableType type, const Counts& spawned) const {
    using enum CollectableType;
    const SpawnCollectablesSettings& settings = _currencyManager->SpawnCollectablesSettings();
    const auto count = [&](CollectableType of) { return spawned.Contains(of) ? *spawned.Find(of) : 0; };
    const auto isUnderMax = [&](CollectableType of) {
        const int32_t* max = settings.MaxAmount.Find(of);
        return !max || count(of) < *max;
    };
    if (!MeetsCondition(type)) return false;
    if (IsCartridge(type) && settings.TotalAmmoAmount > 0) {
        if (count(Bullet) + count(Shell) + count(Missile) >= settings.TotalAmmoAmount) return false;
        const auto isExhausted = [&](CollectableType of) { return !MeetsCondition(of) || !isUnderMax(of); };
        if (type == Bullet && isExhausted(Shell) && isExhausted(Missile)) return true;
    }
    return isUnderMax(type);
}

bool Collectables::MeetsCondition(CollectableType type) const {
    if (type == CollectableType::Hard) return CanSpawnHard();
    if (type == CollectableType::Heart || type == CollectableType::Pill)
        return GetHealth().Value() < GetHealth().MaxValue();
    const int32_t token = IsCartridge(type) ? GetCartridge(type).weaponToken : 0;
    return token == 0 || _tokensManager->GetTokenAmount(token) > 0;
}

bool Collectables::CanSpawnHard() const {
    const CurrencySettings& settings = _currencyManager->CurrencySettings();
    return _currencyManager->CanSpawnHardCurrency() && _hardSpawnedThisTurn < settings.PickableLimitPerTurn &&
           _hardPickedUp < settings.LimitAmountPerMatch;
}

// ---- what it gives

int32_t Collectables::PickedUp(CollectableType type) {
    const CurrencySettings& settings = _currencyManager->CurrencySettings();
    Random& random = Random::Current();
    switch (type) {
        case CollectableType::Bullet:
        case CollectableType::Shell:
        case CollectableType::Missile: {
            constexpr int32_t Many = 15;
            AudioManager::Play("Collectables_Ammo");
            Haptic::CollectHaptic();
            _playerMagazine->SetBullet(type);
            if (++_bulletPickedUp >= Many) _tokensManager->RegisterToken(Constants::PickUpBullet);
            return 1;
        }
        case CollectableType::Hard: {
            AudioManager::Play("Collectables_Skin");
            Haptic::CollectHaptic();
            const int32_t amount = std::clamp(random.Range(settings.MinDropAmount, settings.MaxDropAmount), 0,
                                              std::max(settings.LimitAmountPerMatch - _hardPickedUp, 0));
            _hardPickedUp += amount;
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
    const int32_t amount = ToInteger(static_cast<float>(percent) * health.MaxValue() / 100);
    AudioManager::Play("Collectables_Hill");
    Haptic::CollectHaptic();
    if (health.Value() < health.MaxValue()) {
        _tokensManager->RegisterToken(Constants::HealHP, amount);
        StartSequence(PlayHealed());
    }
    health.IncreaseValue(static_cast<float>(amount));
    return amount;
}

Task<> Collectables::PlayHealed() {
    co_await Seconds(0.15);
    AudioManager::Play("Collectables_Hill_Activate");
}

// ---- the opponent's cartridges

void Collectables::SetEnemyAmmoStart() {
    for (int32_t i = 1; i < _enemyProfileManager->StartEnemyAmmoAmount(); ++i)
        _enemyMagazine->SetBullet(CollectableType::Bullet);
}

void Collectables::SetEnemyAmmoRound() {
    const EnemyProfileManager& enemy = *_enemyProfileManager;
    std::vector<WeightedCollectable> cartridges;
    const auto add = [&](CollectableType type, int32_t weight) {
        if (!MeetsCondition(type)) return;
        WeightedCollectable& cartridge = cartridges.emplace_back();
        cartridge.Id = type;
        cartridge.Weight = static_cast<float>(weight);
    };
    add(CollectableType::Bullet, enemy.EnemyBasicAmmoSpawnWeight());
    add(CollectableType::Shell, enemy.EnemyShotgunAmmoSpawnWeight());
    add(CollectableType::Missile, enemy.EnemyMissileAmmoSpawnWeight());

    const int32_t drawn = Random::Current().Range(enemy.EnemyAmmoPerRoundMin(), enemy.EnemyAmmoPerRoundMax() + 1);
    const int32_t amount = std::min(drawn, enemy.EnemyAmmoLimit() - _enemyMagazine->Count());
    for (int32_t i = 1; i < amount; ++i)
        _enemyMagazine->SetBullet(WeightedRandomSelector::SelectRandomItem(cartridges)->Id);
}

}  // namespace game::Legacy

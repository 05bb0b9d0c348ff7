#pragma once
// The opponent of the next duel, made on the phone and shown as another player. The one who looks for an opponent calls
// GenerateEnemyProfile; the duel that follows reads the same one.
#include "engine/base/event.h"
#include "engine/base/numbers.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_config.h"
#include "game/progression/opponent_profiles/enemy_profile_generator.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"

namespace game {

class UnitsManager;

struct EnemyProfile {
    int32_t Avatar = 0;
    std::string Nickname;
    int32_t Difficulty = 0;  // 0 to 100: how well he shoots
    int32_t BasicHealth = 0;
    int32_t TotalHealth = 0;  // with what he wears
    int32_t Damage = 0;       // of his rifle
    int32_t AimStability = 0;
    int32_t Power = 0;
};

class EnemyProfileManager : public Object {
    REFLECTED(EnemyProfileManager, Object)
public:
    Event<bool> OnEnemySmurf;  // there is a new opponent; true for one who is far stronger than the player

    // A mistake in the configs throws, and the last profile stays.
    game::EnemyProfile GenerateEnemyProfile();
    // The last one, or a first one.
    game::EnemyProfile EnemyProfile();
    // Returns what OnEnemySmurf said last, for a listener that came after it.
    bool IsEnemySmurf() const { return _isEnemySmurf; }

    // By item that he wears: the level that he has brought it to.
    const Map<int32_t, int32_t>& EnemyEquipmentsUpgrades() const { return _generator->EnemyEquipmentsUpgrades(); }
    // What an item of his has of something, at that level; 0 when it has nothing of it.
    template <class TAttribute>
    auto GetCharacteristic(int32_t itemId) const {
        const ItemData* item = _itemsManager->GetItemData(itemId);
        const auto* attribute = item ? item->GetAttribute<CharacteristicsTag, TAttribute>() : nullptr;
        return attribute ? attribute->GetValueWithContext(GetItemContext(itemId)) : decltype(attribute->Value())();
    }
    // For the formulas of such an item.
    FormulaContext GetItemContext(int32_t itemId) const {
        const int32_t* level = EnemyEquipmentsUpgrades().Find(itemId);
        return FormulaContext().Set<SelfUpgradeLevel>(level ? *level : 0);
    }

    const std::vector<std::string>& EnemyNickNames() const { return _config->Nicknames(); }

    // ---- in the duel

    int32_t StartEnemyAmmoAmount() const { return ToInteger(_config->StartEnemyAmmoAmount.Value()); }
    int32_t EnemyAmmoPerRoundMin() const { return ToInteger(_config->EnemyAmmoPerRoundMin.Value()); }
    int32_t EnemyAmmoPerRoundMax() const { return ToInteger(_config->EnemyAmmoPerRoundMax.Value()); }  // included
    int32_t EnemyAmmoLimit() const { return ToInteger(_config->EnemyAmmoLimit.Value()); }
    int32_t EnemyBasicAmmoSpawnWeight() const { return ToInteger(_config->EnemyBasicAmmoSpawnWeight.Value()); }
    int32_t EnemyShotgunAmmoSpawnWeight() const { return ToInteger(_config->EnemyShotgunAmmoSpawnWeight.Value()); }
    int32_t EnemyMissileAmmoSpawnWeight() const { return ToInteger(_config->EnemyMissileAmmoSpawnWeight.Value()); }

    // How often he may hit; -1 for as often as he can.
    int32_t GetMaxHitsCount() const;
    // What is left of the damage of a hit of his.
    int32_t GetMaxDamage(int32_t enterDamage) const;

    EnemyEmojiPattern GetEmojiPattern() const;  // drawn anew each time

private:
    void Construct(Needs needs, Container& container);
    float GetBasicHealth() const;
    int32_t GetMainWeaponId() const;  // of a weapon that has damage and aim stability
    std::string DrawNickname() const;
    const HitsCount* FindHitsCount() const;

    const ArenaManager* _arenaManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const UnitsManager* _unitsManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const EnemyProfileConfig* _config = nullptr;
    EnemyProfileGenerator* _generator = nullptr;
    game::EnemyProfile _enemyProfile;
    bool _isEnemySmurf = false;
};

}  // namespace game

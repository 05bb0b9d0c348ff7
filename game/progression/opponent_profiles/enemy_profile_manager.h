#pragma once
// The manager makes the opponent of the next duel on the phone, and the game shows him as another player. The menu's Play
// button calls GenerateEnemyProfile, and the duel that follows reads the same profile.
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
    int32_t Difficulty = 0;    // how well he shoots, from 0 to 100
    int32_t BasicHealth = 0;   // 0 only before the first profile is made
    int32_t TotalHealth = 0;   // with what he wears
    int32_t Damage = 0;        // of his main weapon
    int32_t AimStability = 0;  // of his main weapon
    int32_t Power = 0;         // with what he wears
};

class EnemyProfileManager : public Object {
    REFLECTED(EnemyProfileManager, Object)
public:
    Event<bool> OnEnemySmurf;  // (whether the new opponent is far stronger than the player)

    // A method has the name of the record, so this class writes game::EnemyProfile for it.
    // Throws when there is a mistake in the configs. The last profile then stays.
    game::EnemyProfile GenerateEnemyProfile();
    // Returns the last profile, and makes one when there is none yet.
    game::EnemyProfile EnemyProfile();
    // Returns what OnEnemySmurf said last, for a listener that came after it.
    bool IsEnemySmurf() const { return _isEnemySmurf; }

    // Tells the level of each item that he wears.
    const Map<int32_t, int32_t>& EnemyEquipmentsUpgrades() const { return _generator->EnemyEquipmentsUpgrades(); }
    // Returns the value of an item's attribute at that level, or 0 when the item lacks the attribute.
    template <class TAttribute>
    auto GetCharacteristic(int32_t itemId) const {
        const ItemData* item = _itemsManager->GetItemData(itemId);
        const auto* attribute = item ? item->GetAttribute<CharacteristicsTag, TAttribute>() : nullptr;
        return attribute ? attribute->GetValueWithContext(GetItemContext(itemId)) : decltype(attribute->Value())();
    }
    // Returns the context in which formulas give the values of such an item.
    FormulaContext GetItemContext(int32_t itemId) const {
        const int32_t* level = EnemyEquipmentsUpgrades().Find(itemId);
        return FormulaContext().Set<SelfUpgradeLevel>(level ? *level : 0);
    }

    const std::vector<std::string>& EnemyNickNames() const { return _config->Nicknames(); }

    // ---- in the duel

    int32_t StartEnemyAmmoAmount() const { return ToInteger(_config->StartEnemyAmmoAmount.Value()); }
    int32_t EnemyAmmoPerRoundMin() const { return ToInteger(_config->EnemyAmmoPerRoundMin.Value()); }
    int32_t EnemyAmmoPerRoundMax() const { return ToInteger(_config->EnemyAmmoPerRoundMax.Value()); }  // inclusive
    int32_t EnemyAmmoLimit() const { return ToInteger(_config->EnemyAmmoLimit.Value()); }
    int32_t EnemyBasicAmmoSpawnWeight() const { return ToInteger(_config->EnemyBasicAmmoSpawnWeight.Value()); }
    int32_t EnemyShotgunAmmoSpawnWeight() const { return ToInteger(_config->EnemyShotgunAmmoSpawnWeight.Value()); }
    int32_t EnemyMissileAmmoSpawnWeight() const { return ToInteger(_config->EnemyMissileAmmoSpawnWeight.Value()); }

    // Returns how often he may hit the player in this duel, or -1 when there is no limit.
    int32_t GetMaxHitsCount() const;
    // Returns the damage of one of his hits, lowered to what a beginner may suffer.
    int32_t GetMaxDamage(int32_t enterDamage) const;

    EnemyEmojiPattern GetEmojiPattern() const;  // is drawn anew by each call

private:
    void Construct(Needs needs, Container& container);
    float GetBasicHealth() const;
    int32_t GetMainWeaponId() const;  // throws unless he has one with damage and aim stability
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

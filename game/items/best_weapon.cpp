/*
 * Compares the equipped weapons of one side by power and reads single characteristics of a weapon.
 * Both sides share the same path, and isPlayer picks the source: item data for the player, the
 * enemy profile for the opponent.
 */
#include "game/items/best_weapon.h"

#include <limits>

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/tags.h"
#include "game/items/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/opponents/enemy_profile_manager.h"

namespace game {
REGISTER(BestWeapon)

void BestWeapon::Construct(EquipmentsManager& equipments, ItemsManager& items, EnemyProfileManager& enemy) {
    _equipments = &equipments;
    _items = &items;
    _enemy = &enemy;
}

int32_t BestWeapon::Find(bool isPlayer) const {
    int32_t best = 0;
    // Starting from the lowest float lets a weapon with power 0 still win over having none.
    float bestPower = std::numeric_limits<float>::lowest();
    for (const Type* slot : {&MainWeaponAttribute::type, &ShotgunWeaponAttribute::type, &RocketWeaponAttribute::type}) {
        const int32_t weapon =
            isPlayer ? _equipments->GetEquippedItemId(*slot) : _equipments->GetEnemyEquippedItemId(*slot);
        const float power = GetPower(weapon, isPlayer);
        // Equal power doesn't replace the earlier find: with 40, 55 and 55 the second slot wins.
        // An empty slot is passed over whatever power it reports.
        if (weapon == 0 || power <= bestPower) continue;
        best = weapon;
        bestPower = power;
    }
    return best;
}

// The return type is deduced, so both return statements must yield the same type, and this body
// has to stand before the methods that call it.
template <class TAttribute>
auto BestWeapon::GetCharacteristic(int32_t weaponId, bool isPlayer) const {
    if (!isPlayer) return _enemy->GetCharacteristic<TAttribute>(weaponId);
    const ItemData* data = _items->GetItemData(weaponId);
    const auto* attribute = data ? data->GetAttribute<CharacteristicsTag, TAttribute>() : nullptr;
    return attribute ? attribute->Value() : decltype(attribute->Value())();
}

float BestWeapon::GetPower(int32_t weaponId, bool isPlayer) const {
    return GetCharacteristic<PowerAttribute>(weaponId, isPlayer);
}

int32_t BestWeapon::GetTotalDamage(int32_t weaponId, bool isPlayer) const {
    return GetCharacteristic<TotalDamageAttribute>(weaponId, isPlayer);
}

}  // namespace game

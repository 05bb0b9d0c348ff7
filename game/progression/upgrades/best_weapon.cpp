/*
 * Compares the equipped weapons of the player or the opponent by power and reads their
 * characteristics. Both sides share the same item data. The difference lies in how an attribute is
 * evaluated: the player's gives its plain value, the opponent's is computed in a context from the
 * enemy profile.
 */
#include "game/progression/upgrades/best_weapon.h"

#include <limits>

#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

namespace game {

// The order matters: Find keeps the earlier slot when powers are equal.
const std::array<const Type*, 3> BestWeapon::WeaponTypes{&MainWeaponAttribute::type, &ShotgunWeaponAttribute::type,
                                                         &RocketWeaponAttribute::type};

std::shared_ptr<Item> BestWeapon::Find(bool isPlayer, const EquipmentsManager& equipments, const ItemsManager& items,
                                       const EnemyProfileManager& enemy) {
    std::shared_ptr<Item> best;
    // The lowest float lets a weapon of power 0, such as one without item data, still be chosen
    // over none.
    float bestPower = std::numeric_limits<float>::lowest();
    for (const Type* slot : WeaponTypes) {
        const auto weapon = isPlayer ? equipments.ShareEquippedItem(*slot) : equipments.GetEnemyEquippedItem(*slot);
        if (!weapon) continue;
        // Strictly greater, so a tie keeps the earlier weapon. With powers 5, 7 and 7 the second
        // slot wins.
        if (const float power = GetPower(*weapon, isPlayer, items, enemy); power > bestPower) {
            best = weapon;
            bestPower = power;
        }
    }
    return best;
}

// Shared by GetPower and GetTotalDamage, so both treat missing data and the two sides alike. The
// result has the attribute's own value type.
template <class TAttribute>
static ValueOf<TAttribute> GetCharacteristic(const Item& weapon, bool isPlayer, const ItemsManager& items,
                                             const EnemyProfileManager& enemy) {
    const ItemData* data = BestWeapon::GetItemData(weapon, items);
    const auto* attribute = data ? data->GetAttribute<CharacteristicsTag, TAttribute>() : nullptr;
    // Unknown items and items without this attribute both give 0, so callers can't tell them from
    // a real 0.
    if (!attribute) return 0;
    // The opponent's value must not use Value(), which would leave out the context of the enemy
    // profile.
    return isPlayer ? attribute->Value() : attribute->GetValueWithContext(BestWeapon::GetEnemyContext(weapon, enemy));
}

float BestWeapon::GetPower(const Item& weapon, bool isPlayer, const ItemsManager& items,
                           const EnemyProfileManager& enemy) {
    return GetCharacteristic<PowerAttribute>(weapon, isPlayer, items, enemy);
}

int32_t BestWeapon::GetTotalDamage(const Item& weapon, bool isPlayer, const ItemsManager& items,
                                   const EnemyProfileManager& enemy) {
    return GetCharacteristic<TotalDamageAttribute>(weapon, isPlayer, items, enemy);
}

const ItemData* BestWeapon::GetItemData(const Item& weapon, const ItemsManager& items) {
    return items.GetItemData(weapon.Id());
}

FormulaContext BestWeapon::GetEnemyContext(const Item& weapon, const EnemyProfileManager& enemy) {
    // The context is made for this one item id, so it must not be reused for another weapon.
    return enemy.GetItemContext(weapon.Id());
}

}  // namespace game

#pragma once
#include <array>
#include <memory>

#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class EnemyProfileManager;
class EquipmentsManager;
class FormulaContext;
class Item;
class ItemData;
class ItemsManager;

// How strong the weapons are that the player or the opponent has equipped.
struct BestWeapon {
    static const std::array<const Type*, 3> WeaponTypes;  // the slots of rifle, shotgun and rocket launcher

    // The weapon with the most power, and of equal ones the first in WeaponTypes. None when no weapon is equipped.
    static std::shared_ptr<Item> Find(bool isPlayer, const EquipmentsManager& equipments, const ItemsManager& items,
                                      const EnemyProfileManager& enemy);

    // Both count the level that the player or the opponent has brought the weapon to, and return 0 for an unknown one.
    static float GetPower(const Item& weapon, bool isPlayer, const ItemsManager& items,
                          const EnemyProfileManager& enemy);
    static int32_t GetTotalDamage(const Item& weapon, bool isPlayer, const ItemsManager& items,
                                  const EnemyProfileManager& enemy);

    static const ItemData* GetItemData(const Item& weapon, const ItemsManager& items);  // or none
    static FormulaContext GetEnemyContext(const Item& weapon, const EnemyProfileManager& enemy);
};

}  // namespace game

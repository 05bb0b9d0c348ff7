#pragma once
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class EnemyProfileManager;
class EquipmentsManager;
class FormulaContext;
class ItemsManager;

// How strong the weapons are that the player or the opponent has on him.
class BestWeapon : public Object {
    REFLECTED(BestWeapon, Object)
public:
    // The item with the most power among rifle, shotgun and rocket launcher, in this order; 0 when he has none.
    int32_t Find(bool isPlayer) const;

    // At the level that the player or the opponent has brought the weapon to. 0 for an unknown one.
    float GetPower(int32_t weaponId, bool isPlayer) const;
    int32_t GetTotalDamage(int32_t weaponId, bool isPlayer) const;

private:
    void Construct(EquipmentsManager& equipments, ItemsManager& items, EnemyProfileManager& enemy);
    template <class TAttribute>
    auto GetCharacteristic(int32_t weaponId, bool isPlayer) const;

    const EquipmentsManager* _equipments = nullptr;
    const ItemsManager* _items = nullptr;
    const EnemyProfileManager* _enemy = nullptr;
};

}  // namespace game

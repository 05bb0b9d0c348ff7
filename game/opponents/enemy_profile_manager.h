#pragma once
// The opponent of the next duel, as the player sees him.
#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class EnemyProfileManager : public Object {
    REFLECTED(EnemyProfileManager, Object)
public:
    // By item: the level that the opponent has brought it to.
    const Map<int32_t, int32_t>& EnemyEquipmentsUpgrades() const { return _enemyEquipmentsUpgrades; }

private:
    Map<int32_t, int32_t> _enemyEquipmentsUpgrades;
};

}  // namespace game

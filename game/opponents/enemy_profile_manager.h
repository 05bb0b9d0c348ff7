#pragma once
// The opponent of the next duel, as the player sees him.
#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

struct EnemyProfile {
    int32_t Avatar = 0;
    std::string Nickname;
    int32_t Difficulty = 0;  // 0 to 100
    int32_t BasicHealth = 0;
    int32_t TotalHealth = 0;
    int32_t Damage = 0;
    int32_t AimStability = 0;
    int32_t Power = 0;
};

class EnemyProfileManager : public Object {
    REFLECTED(EnemyProfileManager, Object)
public:
    EnemyProfile GenerateEnemyProfile() { return _enemyProfile; }
    EnemyProfile GetEnemyProfile() const { return _enemyProfile; }

    // By item: the level that the opponent has brought it to.
    const Map<int32_t, int32_t>& EnemyEquipmentsUpgrades() const { return _enemyEquipmentsUpgrades; }

private:
    EnemyProfile _enemyProfile{.Nickname = "Training Bot"};
    Map<int32_t, int32_t> _enemyEquipmentsUpgrades;
};

}  // namespace game

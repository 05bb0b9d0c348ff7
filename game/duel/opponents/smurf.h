#pragma once
// A smurf is an opponent who is far stronger than the player.
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class EnemyProfileManager;

// The controller shows its indicator while the opponent is a smurf.
class SmurfIndicatorController : public Component {
    REFLECTED(SmurfIndicatorController, Component)
    static void Describe(Fields<SmurfIndicatorController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_enemyProfileManager); }
    void OnEnemySmurf(bool enable);

    Ref<SceneObject> _smurfIndicator;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
};

// The chance of a smurf's shot through cover, within one band of health.
struct SmurfWallHackParameters {
    int32_t _maxHealthPercent = 0;  // The band includes this value.
    int32_t _minHealthPercent = 0;  // The band begins above this value.
    int32_t _wallHackChance = 0;

    // Returns the chance while the health lies in the band, and 0 otherwise.
    int32_t CanWallHackShot(float currentHealth, float maxHealth) const;

    static void Describe(Fields<SmurfWallHackParameters>& fields);
};

}  // namespace game

#pragma once
// Leads a duel through its phases.
#include "engine/space/math.h"
#include "game/core/bootable_instance.h"
#include "game/duel/game_phase.h"

namespace game::Legacy {

class GameManager : public BootableInstance {
    REFLECTED(GameManager, BootableInstance)
public:
    Event<bool, bool> OnOutOfAmmo;  // (of the player, the opponent was hit in this turn)
    Event<> OnHideOutOfAmmo;
    Event<> OnLostConnection;
    Event<GamePhase> OnPhaseChanged;

    vec3 LastWallHitPoint() const { return _lastWallHitPoint; }
    // The phone was offline for too long: the duel is over.
    bool LostConnection() const { return _lostConnection; }
    void RegisterWallShot(const vec3& hitInfoPoint) { _lastWallHitPoint = hitInfoPoint; }

private:
    vec3 _lastWallHitPoint{0};
    bool _lostConnection = false;
};

}  // namespace game::Legacy

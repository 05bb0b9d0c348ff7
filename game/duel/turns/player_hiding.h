/*
 * Declares the fighter who takes the hits while the opponent shoots. StartHidingPhase opens his
 * turn and EndHidingPhase closes it; in between, the joystick steers him in each update.
 */
#pragma once
// The player's side of the opponent's turn: runs as the joystick tells.
#include "game/duel/fighters/hiding_fighter.h"

namespace game {
class EnemyProfileManager;
class EquipmentsManager;
}  // namespace game

namespace game::Legacy {

class CameraController;
class SquareJoystick;

class PlayerHiding : public HidingFighter {
    REFLECTED(PlayerHiding, HidingFighter)
public:
    void SetPlayerInfo(const std::string& nickname, Sprite* avatar);
    void StartHidingPhase();
    void EndHidingPhase() override;
    void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                   const std::shared_ptr<AttackData>& attackData, bool knockOut) override;

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    // OnUpdate uses these without a check, so they must be supplied before the first update.
    void Construct(Needs needs) { needs(_cameraController, _joystick, _equipmentsManager, _enemyProfileManager); }

    // Borrowed from elsewhere; the fighter never deletes them.
    CameraController* _cameraController = nullptr;
    SquareJoystick* _joystick = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
};

}  // namespace game::Legacy

/*
 * Steers the player's unit and the camera from one joystick while he hides, and adds the player's
 * own effects and damage limit to the handling of hits. StartHidingPhase and EndHidingPhase only
 * switch the joystick; OnUpdate keeps passing on its direction.
 */
#include "game/duel/player_hiding.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/square_joystick.h"
#include "game/duel/view/camera_controller.h"
#include "game/duel/view/hit_particle.h"
#include "game/items/equipments_manager.h"
#include "game/opponents/enemy_profile_manager.h"

namespace game::Legacy {

REGISTER(PlayerHiding)

void PlayerHiding::Construct(CameraController& camera, SquareJoystick& joystick, EquipmentsManager& equipments,
                             EnemyProfileManager& enemyProfile) {
    _cameraController = &camera;
    _joystick = &joystick;
    _equipmentsManager = &equipments;
    _enemyProfileManager = &enemyProfile;
}

void PlayerHiding::SetPlayerInfo(const std::string& nickname, Sprite* avatar) {
    HPPanel()->SetInfo(nickname, avatar, _equipmentsManager->GetPlayerPower());
}

void PlayerHiding::StartHidingPhase() {
    BeginTurn();
    _joystick->Activate(true);
}

void PlayerHiding::EndHidingPhase() { _joystick->Activate(false); }

// Outside his turn the joystick is at rest.
void PlayerHiding::OnUpdate() {
    // The second argument is true while no finger is on the screen, so a released stick differs
    // from one held at its centre.
    GetUnit().SetMoveDirection(_joystick->Direction(), !_joystick->FingerOnScreen);
    _cameraController->SetDirections(_joystick->Direction());
}

void PlayerHiding::OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                             const std::shared_ptr<AttackData>& attackData, bool knockOut) {
    // The wall effect is optional: without a HitParticle instance the hit still reaches the base
    // class.
    if (HitParticle* plaques = HitParticle::Instance()) plaques->PlayerWallHit(HitParticle::FreshWallReduction());
    HidingFighter::OnBodyHit(col, hit, impactForce, attackData, knockOut);
}

float PlayerHiding::LimitDamage(float damage) const {
    // The limit is looked up for a whole number, so a fraction of the damage is gone before the
    // profile is asked.
    return static_cast<float>(_enemyProfileManager->GetMaxDamage(ToInteger(damage)));
}

}  // namespace game::Legacy

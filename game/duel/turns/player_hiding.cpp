/*
 * Moves the player's unit and the camera by the joystick, and works out what a hit does to him.
 * The phase methods only switch the joystick; OnUpdate runs regardless and passes on a direction
 * of zero while it is off.
 */
#include "game/duel/turns/player_hiding.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/turns/square_joystick.h"
#include "game/duel/view/camera_controller.h"
#include "game/duel/view/hit_particle.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

namespace game::Legacy {

REGISTER(PlayerHiding)

void PlayerHiding::SetPlayerInfo(const std::string& nickname, Sprite* avatar) {
    HPPanel()->SetInfo(nickname, avatar, _equipmentsManager->GetPlayerPower());
}

void PlayerHiding::StartHidingPhase() {
    _joystick->Activate(true);
    BeginTurn();
}

void PlayerHiding::EndHidingPhase() { _joystick->Activate(false); }

// Outside his turn the joystick is at rest.
void PlayerHiding::OnUpdate() {
    GetUnit().SetMoveDirection(_joystick->Direction(), !_joystick->FingerOnScreen);
    _cameraController->SetDirections(_joystick->Direction());
}

// No update follows to correct the unit, so its last direction is cleared here.
void PlayerHiding::OnDisable() { GetUnit().SetMoveDirection(vec2(0), true); }

void PlayerHiding::OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                             const std::shared_ptr<AttackData>& attackData, bool knockOut) {
    DamageAttribute& damage = *attackData->GetAttribute<DynamicsTag, DamageAttribute>();
    // The new value is written into the attack itself, so both CountDamage and ReceiveDamage work
    // with it.
    damage.SetValue(static_cast<float>(_enemyProfileManager->GetMaxDamage(ToInteger(damage.Value()))));
    const float counted = CountDamage(damage.Value());
    // Worked out before ReceiveDamage touches the health. With 30 left and 45 counted it is -15,
    // which knocks him out and is passed on to KnockOut.
    const float left = GetHealth().Value() - counted;
    if (HitParticle* plaques = HitParticle::Instance(); plaques && counted > 0)
        plaques->PlayerWallHit(HitParticle::FreshWallReduction());
    ReceiveDamage(attackData);
    if (left <= 0 || knockOut) KnockOut(col, hit, impactForce, Round(left));
    CryOut().Forget();
}

}  // namespace game::Legacy

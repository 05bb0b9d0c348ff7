/*
 * A hit passes through fixed steps: its damage is counted, written back into the attack, handed to
 * the damage receiver, and followed by a knockout if it was enough, and by a cry. The subclass
 * says through EndHidingPhase how its phase is broken off. BeginTurn makes the next knockout
 * possible.
 */
#include "game/duel/fighters/hiding_fighter.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/presentation/audio/audio_manager.h"

namespace game::Legacy {

REGISTER(HidingFighter)
void HidingFighter::Describe(Fields<HidingFighter>& fields) { FIELDS(_hPPanel, _simpleDamageReceiver); }

Unit& HidingFighter::GetUnit() const { return *GetComponent<Unit>(); }

HealthAttribute& HidingFighter::GetHealth() const {
    return *GetUnit().GetAttribute<CharacteristicsTag, HealthAttribute>();
}

void HidingFighter::BeginTurn() {
    _knockedOut = false;
    GetUnit().SetPhase(UnitPhase::Move);
}

void HidingFighter::OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                              const std::shared_ptr<AttackData>& attackData, bool knockOut) {
    DamageAttribute& damage = *attackData->GetAttribute<DynamicsTag, DamageAttribute>();
    const float taken = CountDamage(damage.Value());
    // Taken from the health before ReceiveDamage runs. It can be negative, and goes to the
    // listeners of GotHit like that.
    const float left = GetHealth().Value() - taken;
    damage.SetMaxValue(taken);
    damage.SetValue(taken);
    ReceiveDamage(attackData);
    if (left <= 0 || knockOut) KnockOut(col, hit, impactForce, ToInteger(left));
    CryOut().Forget();
}

float HidingFighter::CountDamage(float damage) const {
    constexpr float AsGoodAsDead = 1.5f;  // health that isn't worth leaving
    const auto rounded = static_cast<float>(Round(damage));
    // With 50 of 100 health left, a damage of 48.6 is rounded to 49 and would leave 1, so the full
    // 100 is returned. A damage of 48 leaves 2 and stays 48.
    return GetHealth().Value() - rounded <= AsGoodAsDead ? GetHealth().MaxValue() : rounded;
}

void HidingFighter::ReceiveDamage(const std::shared_ptr<AttackData>& attackData) {
    _simpleDamageReceiver->ReceiveDamage(attackData);
}

void HidingFighter::KnockOut(HitCollider& col, const RayHit& hit, float impactForce, int32_t healthLeft) {
    // Further hits in the same turn still do their damage, but they don't start the fall again.
    if (std::exchange(_knockedOut, true)) return;
    EndHidingPhase();
    // The phase lets the ragdoll go, so it must come before the push.
    GetUnit().SetPhase(UnitPhase::GotHit);
    col.ApplyForce(hit, impactForce);
    GotHit.Raise(!GetUnit().IsEnemy(), healthLeft, &GetHealth());
}

// This is a task and no sequence: one that was stopped in its wait would leave the fighter without a voice.
Task<> HidingFighter::CryOut() {
    constexpr double Delay = 0.1;  // seconds
    // The first hit takes the voice, and those that come during the delay leave here.
    if (!std::exchange(_voice, false)) co_return;
    co_await Seconds(Delay);
    AudioManager::Play("Voice_Hitted");
    _voice = true;
}

}  // namespace game::Legacy

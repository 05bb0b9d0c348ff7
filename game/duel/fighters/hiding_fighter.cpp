#include "game/duel/fighters/hiding_fighter.h"

#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/core/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/presentation/audio/audio_manager.h"

namespace game::Legacy {

namespace {
constexpr float AsGoodAsDead = 1.5f;  // health that isn't worth leaving
constexpr double CryDelay = 0.1;
}  // namespace

REGISTER(HidingFighter)
void HidingFighter::Describe(Fields<HidingFighter>& fields) {
    fields("_hPPanel", &HidingFighter::_hPPanel)("_simpleDamageReceiver", &HidingFighter::_simpleDamageReceiver);
}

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
    HealthAttribute& health = GetHealth();
    DamageAttribute& damage = *attackData->GetAttribute<DynamicsTag, DamageAttribute>();
    const float before = health.Value();
    float taken = static_cast<float>(Round(LimitDamage(damage.Value())));
    if (before - taken <= AsGoodAsDead) taken = health.MaxValue();
    damage.SetMaxValue(taken);
    damage.SetValue(taken);
    _simpleDamageReceiver->ReceiveDamage(attackData);

    const float left = before - taken;
    if ((left <= 0 || knockOut) && !_knockedOut) {
        _knockedOut = true;
        EndHidingPhase();
        GetUnit().SetPhase(UnitPhase::GotHit);
        col.ApplyForce(hit, impactForce);
        GotHit.Raise(!GetUnit().IsEnemy(), ToInteger(left), &health);
    }
    if (const double now = Clock::Current().GetTime(); now >= _silentUntil) {
        _silentUntil = now + CryDelay;
        StartSequence(CryOut());
    }
}

Task<> HidingFighter::CryOut() {
    co_await Seconds(CryDelay);
    AudioManager::Play("Voice_Hitted");
}

}  // namespace game::Legacy

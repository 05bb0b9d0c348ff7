#pragma once
// The base of what both fighters do while the other one shoots. It takes the hits on a fighter in all phases of a duel and
// holds his health panel. It stands on the same object as his Unit.
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/fighters/hp_panel.h"

namespace game {
class HealthAttribute;
class SimpleDamageReceiver;
}  // namespace game

namespace game::Legacy {

class Unit;

class HidingFighter : public Component, public IBodyHitReceiver {
    REFLECTED(HidingFighter, Component, IBodyHitReceiver)
    static void Describe(Fields<HidingFighter>& fields);

public:
    // (whether he is the player, health left, his health) A hit has knocked him out.
    Event<bool, int32_t, HealthAttribute*> GotHit;

    Legacy::HPPanel* HPPanel() const { return _hPPanel.Get(); }
    HealthAttribute& GetHealth() const;

    virtual void EndHidingPhase() = 0;
    void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                   const std::shared_ptr<AttackData>& attackData, bool knockOut) override;

protected:
    Unit& GetUnit() const;
    void BeginTurn();  // He is on his feet again.

    // These are the steps of a hit. The damage is rounded, and a hit that would leave him next to nothing takes all.
    float CountDamage(float damage) const;
    void ReceiveDamage(const std::shared_ptr<AttackData>& attackData);
    void KnockOut(HitCollider& col, const RayHit& hit, float impactForce, int32_t healthLeft);  // once in a turn
    Task<> CryOut();

private:
    Ref<Legacy::HPPanel> _hPPanel;
    Ref<SimpleDamageReceiver> _simpleDamageReceiver;
    bool _knockedOut = false;  // in this turn
    bool _voice = true;        // False while a cry is due, so that hits at one moment give one cry.
};

}  // namespace game::Legacy

#pragma once
// What both fighters have while the other one shoots: a health panel, and the hits on them for the whole duel. Stands
// beside the Unit.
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
    Event<bool, int32_t, HealthAttribute*> GotHit;  // (of the player, health left, his health): he was knocked out

    Legacy::HPPanel* HPPanel() const { return _hPPanel.Get(); }
    HealthAttribute& GetHealth() const;

    virtual void EndHidingPhase() = 0;
    void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                   const std::shared_ptr<AttackData>& attackData, bool knockOut) override;

protected:
    Unit& GetUnit() const;
    void BeginTurn();  // he is on his feet

    // The steps of a hit. Its damage counts rounded, and as his full health when it would leave him next to nothing.
    float CountDamage(float damage) const;
    void ReceiveDamage(const std::shared_ptr<AttackData>& attackData);
    void KnockOut(HitCollider& col, const RayHit& hit, float impactForce, int32_t healthLeft);  // once in a turn
    Task<> CryOut();

private:
    Ref<Legacy::HPPanel> _hPPanel;
    Ref<SimpleDamageReceiver> _simpleDamageReceiver;
    bool _knockedOut = false;  // in this turn
    bool _voice = true;        // no cry is on its way; hits at one moment give one
};

}  // namespace game::Legacy

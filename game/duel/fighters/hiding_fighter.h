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
    // Of a hit; less of it may count.
    virtual float LimitDamage(float damage) const { return damage; }

private:
    Task<> CryOut();

    Ref<Legacy::HPPanel> _hPPanel;
    Ref<SimpleDamageReceiver> _simpleDamageReceiver;
    bool _knockedOut = false;  // in this turn
    double _silentUntil = 0;   // hits at one moment give one cry
};

}  // namespace game::Legacy

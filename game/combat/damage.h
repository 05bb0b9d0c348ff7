#pragma once
// The components at the two ends of a hit.
#include "engine/scene/component.h"
#include "game/combat/attack.h"

namespace game {

class HealthAttribute;

// What stands for a unit in combat: its store and where to aim.
class CombatTarget : public Component, public ICombatTarget {
    REFLECTED(CombatTarget, Component, ICombatTarget)
    static void Describe(Fields<CombatTarget>& fields);

public:
    IAttributable& Attributable() const override { return *_attributable; }
    Transform& GetTransform() const override { return Component::GetTransform(); }
    vec3 CenterPosition() const override;
    float Radius() const override { return _radius; }
    int Priority() const override { return _priority; }

private:
    Ref<IAttributable> _attributable;
    Ref<Transform> _center;  // its own transform when there is none
    float _radius = 0.5f;
    int _priority = 0;
};

// Deals damage by the characteristics of a store that its users set.
class AbstractDamageProvider : public Component, public IDamageProvider {
    REFLECTED(AbstractDamageProvider, Component, IDamageProvider)
    static void Describe(Fields<AbstractDamageProvider>& fields);

public:
    IAttributable* Source() const override { return _source.Get(); }
    void SetDamageSource(IAttributable* source) { _source = source; }

private:
    Ref<IAttributable> _source;
};

// Every projectile has one. Its source is the store of its own object.
class AutoDamageProvider : public AbstractDamageProvider {
    REFLECTED(AutoDamageProvider, AbstractDamageProvider)
protected:
    void OnCreate() override;
};

// Takes the damage of hits from the health of its target.
class SimpleDamageReceiver : public Component, public IDamageReceiver {
    REFLECTED(SimpleDamageReceiver, Component, IDamageReceiver)
    static void Describe(Fields<SimpleDamageReceiver>& fields);

public:
    Event<const std::shared_ptr<AttackData>&> OnDamageReceived;

    ICombatTarget* Target() const override { return _target.Get(); }
    // Writes the damage that it took into the attack: rounded, 0 for an immortal target. Health that would sink to 1 or
    // less is taken whole.
    void ReceiveDamage(std::shared_ptr<AttackData> attack) override;

private:
    Ref<ICombatTarget> _target;
};

}  // namespace game

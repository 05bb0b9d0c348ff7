#pragma once
// One hit: who deals it, who takes it, and what it carries between them.
//
//     const auto attack = characteristicsManager.GetBasicDamageData(provider, receiver, 1);
//     receiver.ReceiveDamage(attack);
#include "engine/base/map.h"
#include "engine/space/math.h"
#include "game/core/attributes/attributable.h"
#include "game/core/ids/uid.h"

namespace game {

class AttackData;
class StatusEffectsConfig;

enum class AmmoType { SniperBullet, ShotgunRounds, Missile };

enum class BodyPart { Head, Chest, Spine, Root, Arm, Elbow, Hip, Knee };

// What a hit on one body part does.
struct HitParameters {
    float ImpactForce = 1;  // its share of the push that knocks out
    float DamageMultiplier = 1;

    static void Describe(Fields<HitParameters>& fields);
};

// What can be aimed at: the part of a unit that stands for it in combat.
class ICombatTarget {
public:
    virtual ~ICombatTarget() = default;
    virtual IAttributable& Attributable() const = 0;
    virtual Transform& GetTransform() const = 0;
    virtual vec3 CenterPosition() const = 0;  // where to aim
    virtual float Radius() const = 0;
    virtual int Priority() const = 0;
};

class IDamageProvider {
public:
    virtual ~IDamageProvider() = default;
    // The store whose damage, critical chance and so on the hit has; none while nothing deals it.
    virtual IAttributable* Source() const = 0;
};

class IDamageReceiver {
public:
    virtual ~IDamageReceiver() = default;
    virtual ICombatTarget* Target() const = 0;
    virtual void ReceiveDamage(std::shared_ptr<AttackData> attack) = 0;
};

// One hit as an attribute store. DynamicsTag: damage, critical mark, attacker, source, target, body parts and status
// effects.
class AttackData : public AttributableContainer {
    REFLECTED(AttackData, AttributableContainer)
public:
    // Makes the damage that of a hit on this part: by the ammunition's table, a whole number, and never more than the
    // health left. Throws when the table lacks the part.
    const HitParameters& HitBodyPart(BodyPart part, float healthLeft);
};

struct StatusEffectParameters {
    UIDRef<StatusEffectsConfig> StatusEffectId;
    int32_t Level = 0;

    static void Describe(Fields<StatusEffectParameters>& fields);
};

// ---- what weapons and attacks carry

// The body parts of one kind of ammunition.
class DamageMultiplierAttribute
    : public AbstractValueAttribute<DamageMultiplierAttribute, Map<BodyPart, HitParameters>> {
    REFLECTED(DamageMultiplierAttribute, Attribute)
};

// What a hit inflicts.
class StatusEffectsAttribute
    : public AbstractValueAttribute<StatusEffectsAttribute, std::vector<StatusEffectParameters>> {
    REFLECTED(StatusEffectsAttribute, Attribute)
};

// Whom a unit aims at, or the target of a projectile or an attack; may hold none.
class CombatTargetAttribute : public AbstractValueAttribute<CombatTargetAttribute, Ref<ICombatTarget>> {
    REFLECTED(CombatTargetAttribute, Attribute)
};

// The combat target that stands for a unit itself (ParametersTag), or for the shooter of a projectile or an attack.
class AttackerAttribute : public AbstractValueAttribute<AttackerAttribute, Ref<ICombatTarget>> {
    REFLECTED(AttackerAttribute, Attribute)
};

class DamageSourceAttribute : public AbstractValueAttribute<DamageSourceAttribute, Ref<IDamageProvider>> {
    REFLECTED(DamageSourceAttribute, Attribute)
};

class DamageReceiverAttribute : public AbstractValueAttribute<DamageReceiverAttribute, Ref<IDamageReceiver>> {
    REFLECTED(DamageReceiverAttribute, Attribute)
};

// The last attack that a unit received.
class LastAttackAttribute : public AbstractValueAttribute<LastAttackAttribute, std::shared_ptr<AttackData>> {
    REFLECTED(LastAttackAttribute, Attribute)
};

// Who dealt the last attack that the unit received. The result is none when that is unknown or he is gone.
Ref<ICombatTarget> GetLastAttacker(const IAttributable& unit);

}  // namespace game

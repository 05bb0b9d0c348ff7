/*
 * Works out characteristics from a base and its modifiers, and turns a provider's characteristics
 * into an attack. Recalculate reads each number as a float, lets Modify choose the rule by the
 * attribute's class and writes the result back in the attribute's own kind of number.
 * GetBasicDamageData settles the critical hit first, then moves what the hit needs from the
 * source's CharacteristicsTag to the attack's DynamicsTag. The manager itself keeps no state
 * between calls.
 */
#include "game/combat/characteristics_manager.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(CharacteristicsManager)

namespace {

// A characteristic of either kind of number.
float GetNumber(const Attribute* attribute) {
    if (const auto* number = Cast<FloatAttribute>(attribute)) return number->Value();
    if (const auto* number = Cast<IntAttribute>(attribute)) return static_cast<float>(number->Value());
    // As a modifier, 0 is neutral: each rule in Modify then returns the base unchanged.
    return 0;
}

float Modify(const Type& characteristic, float base, float modifier) {
    static constexpr const Type* Scaled[] = {&HealthAttribute::type, &MovementSpeedAttribute::type,
                                             &DamageAttribute::type, &MagazineCapacityAttribute::type};
    static constexpr const Type* Shortened[] = {&AttackRateAttribute::type, &ReloadTimeAttribute::type};
    // A modifier of 25 gives the factor 1.25: damage 40 becomes 50, while a reload of 2 seconds
    // shrinks to 1.6. The division needs a modifier above -100.
    const float factor = 1 + modifier / 100;
    // Types are compared by address, so just the listed classes match; a class derived from one of
    // them would fall through to the addition.
    if (std::ranges::find(Scaled, &characteristic) != std::end(Scaled)) return base * factor;
    if (std::ranges::find(Shortened, &characteristic) != std::end(Shortened)) return base / factor;
    return base + modifier;
}

// Sets a characteristic whose maximum is the full amount and whose value is what is left of it.
template <class TNumber, class TAttribute>
void SetFull(NumericAttribute<TAttribute, TNumber>& attribute, TNumber full) {
    // With a maximum of 100 and a value of 70, 30 are missing; a new full amount of 150 then
    // leaves 120. A value above the maximum counts as nothing missing.
    const TNumber missing = std::max(attribute.MaxValue() - attribute.Value(), TNumber(0));
    attribute.SetMaxValue(full);
    attribute.SetValue(full - missing);
}

}  // namespace

void CharacteristicsManager::Recalculate(IAttributable& result, const IAttributable& base,
                                         const IAttributable& modifiers) const {
    const Type& tag = CharacteristicsTag::type;
    // The base decides what is computed: a characteristic that only the modifiers have is not
    // added, and one that only the result has stays as it is.
    for (const std::shared_ptr<Attribute>& own : base.GetAttributes(tag)) {
        const Type& type = own->GetType();
        // For health and magazine the base's value, not its maximum, becomes the new full amount.
        const float value = Modify(type, GetNumber(own.get()), GetNumber(modifiers.GetAttribute(tag, type)));
        Attribute* attribute = result.GetAttribute(tag, type);
        if (!attribute) attribute = result.AddAttribute(tag, own->CopyInstance()).get();
        // Health and magazine are themselves a FloatAttribute and an IntAttribute, so they must be
        // tested before those. The general branches would set the value to the full amount and so
        // undo damage taken or shots fired.
        if (auto* health = Cast<HealthAttribute>(attribute))
            SetFull(*health, value);
        else if (auto* magazine = Cast<MagazineCapacityAttribute>(attribute))
            SetFull(*magazine, RoundToInteger(value));
        else if (auto* number = Cast<FloatAttribute>(attribute))
            number->SetValue(value);
        else if (auto* count = Cast<IntAttribute>(attribute))
            count->SetValue(RoundToInteger(value));
    }
}

std::shared_ptr<AttackData> CharacteristicsManager::GetBasicDamageData(IDamageProvider& provider,
                                                                       IDamageReceiver& receiver,
                                                                       float damageMultiplier) const {
    auto attack = Make<AttackData>();
    // The provider must have its source by now, though Source() may return none at other times.
    const IAttributable& source = *provider.Source();
    float damage = source.GetValue<CharacteristicsTag, DamageAttribute>();
    const float chance = source.GetValue<CharacteristicsTag, CriticalChanceAttribute>();
    // The comparison is strict, so a chance of 0 fails even when the draw is 0.
    if (chance > Random::Current().Range(0, 100) / 100.f) {
        damage *= source.GetValue<CharacteristicsTag, CriticalMultiplierAttribute>() + 1;
        attack->AddAttribute<DynamicsTag, CriticalEffectAttribute>();
    }
    // Rounding comes before the multiplier, so the result may have a fraction: 10.4 times 0.25 is
    // carried as 2.5. HitBodyPart and SimpleDamageReceiver make it whole later.
    damage = static_cast<float>(Round(damage)) * damageMultiplier;
    attack->AddAttribute<DynamicsTag, DamageAttribute>(damage, 0.f, damage);

    // The attack gets instances of its own under DynamicsTag, which is where HitBodyPart looks for
    // the body parts.
    for (const Type* carried : {&DamageMultiplierAttribute::type, &StatusEffectsAttribute::type})
        if (const Attribute* attribute = source.GetAttribute(CharacteristicsTag::type, *carried))
            attack->AddAttribute(DynamicsTag::type, attribute->CopyInstance());
    // A projectile knows its shooter as a variable, a unit itself as a parameter.
    const auto* attacker = source.GetAttribute<VariablesTag, AttackerAttribute>();
    if (!attacker) attacker = source.GetAttribute<ParametersTag, AttackerAttribute>();
    if (attacker) attack->AddAttribute(DynamicsTag::type, attacker->CopyInstance());
    attack->SetValue<DynamicsTag, DamageSourceAttribute>(&provider);
    attack->SetValue<DynamicsTag, CombatTargetAttribute>(receiver.Target());
    return attack;
}

}  // namespace game

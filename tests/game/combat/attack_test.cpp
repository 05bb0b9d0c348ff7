/*
 * Tests the arithmetic of CharacteristicsManager: the damage of an attack computed from the
 * attributes of its weapon, and the characteristics of a unit put together from a base and
 * modifiers. Dummy serves as weapon, victim, base and unit alike, since it is a bare attribute
 * container that also provides and receives damage. The results are read back from the DynamicsTag
 * group of the attack or the CharacteristicsTag group of the unit.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {

struct Dummy : AttributableContainer, IDamageProvider, IDamageReceiver {
    // The interface hands out a mutable pointer from a const method, hence the cast.
    IAttributable* Source() const override { return const_cast<Dummy*>(this); }
    ICombatTarget* Target() const override { return nullptr; }
    void ReceiveDamage(std::shared_ptr<AttackData>) override {}
};

struct CharacteristicsTest : testing::Test {
    Application application{{}};
    CharacteristicsManager manager;
    Dummy weapon, victim;
    // The attack is a temporary that lives until the end of the expression, so the number is
    // copied out before it goes.
    float GetDamage(float multiplier) {
        return manager.GetBasicDamageData(weapon, victim, multiplier)
            ->GetAttribute<DynamicsTag, DamageAttribute>()
            ->Value();
    }
};

TEST_F(CharacteristicsTest, AnAttackHasTheDamageOfItsSource) {
    weapon.AddAttribute<CharacteristicsTag, DamageAttribute>(20.5f);
    EXPECT_EQ(GetDamage(1), 20);  // a half goes to the even number
    EXPECT_EQ(GetDamage(0.5f), 10);

    // A multiplier alone changes nothing: without a chance no hit is critical.
    weapon.AddAttribute<CharacteristicsTag, CriticalMultiplierAttribute>(0.5f);
    EXPECT_EQ(GetDamage(1), 20);
    // A chance of 1 makes the hit certainly critical, so one attack is enough to check.
    weapon.AddAttribute<CharacteristicsTag, CriticalChanceAttribute>(1.f);
    const auto attack = manager.GetBasicDamageData(weapon, victim, 2);
    const auto* damage = attack->GetAttribute<DynamicsTag, DamageAttribute>();
    EXPECT_EQ(damage->Value(), 62);  // 20.5 * 1.5 = 30.75, rounded, doubled
    EXPECT_EQ(damage->MaxValue(), 62);
    EXPECT_TRUE((attack->ContainAttribute<DynamicsTag, CriticalEffectAttribute>()));
}

TEST_F(CharacteristicsTest, CriticalHitsComeAsOftenAsTheirChance) {
    weapon.AddAttribute<CharacteristicsTag, CriticalChanceAttribute>(0.25f);
    int critical = 0;
    for (int i = 0; i < 4000; ++i)
        critical +=
            manager.GetBasicDamageData(weapon, victim, 1)->ContainAttribute<DynamicsTag, CriticalEffectAttribute>();
    // 4000 * 0.25 gives 1000 expected hits with a standard deviation of about 27, so a margin of
    // 100 hardly ever fails by chance.
    EXPECT_NEAR(critical, 1000, 100);
}

TEST_F(CharacteristicsTest, AddsUpBaseAndModifiers) {
    Dummy base, modifiers, unit;
    base.AddAttribute<CharacteristicsTag, HealthAttribute>(100.f);
    base.AddAttribute<CharacteristicsTag, AttackRateAttribute>(2.f);
    base.AddAttribute<CharacteristicsTag, MagazineCapacityAttribute>(5);
    base.AddAttribute<CharacteristicsTag, AimStabilityAttribute>(10.f);
    modifiers.AddAttribute<CharacteristicsTag, HealthAttribute>(50.f);
    modifiers.AddAttribute<CharacteristicsTag, AttackRateAttribute>(100.f);
    modifiers.AddAttribute<CharacteristicsTag, MagazineCapacityAttribute>(50);
    modifiers.AddAttribute<CharacteristicsTag, AimStabilityAttribute>(3.f);

    // Empty modifiers leave the base: health starts at 100, and the loss of 30 below brings it to
    // 70.
    manager.Recalculate(unit, base, Dummy());
    auto& health = *unit.GetAttribute<CharacteristicsTag, HealthAttribute>();
    health.DecreaseValue(30);
    // The reference to health is used again after this call, so the attribute has to be updated in
    // place. The maximum becomes 100 + 50, and the 30 points lost stay lost: 120 of 150.
    manager.Recalculate(unit, base, modifiers);
    EXPECT_EQ(health.MaxValue(), 150);
    EXPECT_EQ(health.Value(), 120);
    // Not a sum: a modifier of 100 halves the rate of 2. The capacity of 5 with a modifier of 50
    // gives 8, which fits half as much again, 7.5, rounded. Stability does add up, 10 + 3.
    EXPECT_EQ((unit.GetAttribute<CharacteristicsTag, AttackRateAttribute>()->Value()), 1);
    EXPECT_EQ((unit.GetAttribute<CharacteristicsTag, MagazineCapacityAttribute>()->Value()), 8);
    EXPECT_EQ((unit.GetAttribute<CharacteristicsTag, AimStabilityAttribute>()->Value()), 13);
}

}  // namespace game

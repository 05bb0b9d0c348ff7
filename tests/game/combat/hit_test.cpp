/*
 * Tests a hit step by step on objects wired up in code: the computed attack, the body part, the
 * receiver, the status effects and the choice of a target. An attack is built from the bullet's
 * attributes, adjusted by HitBodyPart and handed to ReceiveDamage, which lowers the fighter's
 * health and leaves the attack behind as the last one. The fixture sets private references through
 * reflection, as loading from content would otherwise fill them.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/combat_targets_provider.h"
#include "game/combat/damage.h"
#include "game/combat/status_effect.h"
#include "game/core/attributes/tags.h"
#include "game/core/scene_object_instance.h"

namespace game {

// Writes a reflected field by its name. The copy works on plain addresses, so Value must be
// exactly the type of the field; that is why callers spell out Ref<IAttributable> and the like. T
// must be the class whose type knows the name.
template <class T, class Value>
void SetField(Object& object, std::string_view name, Value value) {
    const Field* field = T::type.FindField(name);
    field->type->copy(&value, field->In(&object));
}

// A fighter, and a bullet that carries what its weapon does.
struct HitTest : testing::Test {
    // Stands first because members are built in order: the ones below create scene objects, and
    // each may use those above it.
    Application application{{}};
    CharacteristicsManager characteristics;

    AttributableSceneObjectInstance& fighter =
        SceneObject::Create("Fighter").AddComponent<AttributableSceneObjectInstance>();
    SimpleDamageReceiver& receiver = fighter.GetObject().AddComponent<SimpleDamageReceiver>();
    AttributableSceneObjectInstance& bullet =
        SceneObject::Create("Bullet").AddComponent<AttributableSceneObjectInstance>();
    AutoDamageProvider& provider = bullet.GetObject().AddComponent<AutoDamageProvider>();
    std::shared_ptr<HealthAttribute> health =
        fighter.AddAttribute<CharacteristicsTag, HealthAttribute>(200.f, 0.f, 200.f);

    HitTest() {
        // Links the receiver to its target and the target to the fighter's attributes, so that
        // damage can reach the health. The fighter in turn names the receiver, which leads from
        // its attributes back to it.
        auto& target = fighter.GetObject().AddComponent<CombatTarget>();
        SetField<CombatTarget>(target, "_attributable", Ref<IAttributable>(&fighter));
        SetField<SimpleDamageReceiver>(receiver, "_target", Ref<ICombatTarget>(&target));
        fighter.SetValue<ParametersTag, DamageReceiverAttribute>(&receiver);

        // In each entry the first number is the impact force and the second the damage multiplier.
        // There is no entry for the arm, which a test below relies on.
        bullet.AddAttribute<CharacteristicsTag, DamageAttribute>(30.f);
        bullet.SetValue<CharacteristicsTag, DamageMultiplierAttribute>(
            {{BodyPart::Head, {2, 2.5f}}, {BodyPart::Knee, {1, 0.5f}}});
    }
};

TEST_F(HitTest, ACriticalHitOnTheHeadThatSlowsDown) {
    bullet.AddAttribute<CharacteristicsTag, CriticalChanceAttribute>(1.f);
    bullet.AddAttribute<CharacteristicsTag, CriticalMultiplierAttribute>(0.25f);
    // The id just has to travel with the attack here; no effect is made from it.
    bullet.SetValue<CharacteristicsTag, StatusEffectsAttribute>({{UID::FromString("Slow"), 1}});

    const auto attack = characteristics.GetBasicDamageData(provider, receiver, 1);
    // Returns the entry of the part that was hit, whose force is 2 for the head.
    EXPECT_EQ(attack->HitBodyPart(BodyPart::Head, health->Value()).ImpactForce, 2);
    std::shared_ptr<AttackData> told;
    const Subscription subscription =
        receiver.OnDamageReceived.Subscribe([&](const auto& received) { told = received; });
    receiver.ReceiveDamage(attack);
    // The event, the fighter's last attack and the caller share one object, not copies.
    EXPECT_EQ(told, attack);
    EXPECT_EQ((fighter.GetAttribute<VariablesTag, LastAttackAttribute>()->Value()), attack);
    EXPECT_TRUE((attack->ContainAttribute<DynamicsTag, CriticalEffectAttribute>()));
    EXPECT_EQ((attack->GetAttribute<DynamicsTag, DamageSourceAttribute>()->Value()), &provider);
    EXPECT_EQ((attack->GetAttribute<DynamicsTag, CombatTargetAttribute>()->Value()), receiver.Target());
    EXPECT_EQ(health->Value(), 105);  // 30 * 1.25 = 37.5 gives 38; 38 * 2.5 = 95

    // The weapon's effects have moved from its CharacteristicsTag group into the DynamicsTag group
    // of the attack.
    const auto& effects = attack->GetAttribute<DynamicsTag, StatusEffectsAttribute>()->Value();
    EXPECT_EQ(effects.front().StatusEffectId, UID::FromString("Slow"));
}

TEST_F(HitTest, DamageStopsAtTheHealthLeftAndAtImmortals) {
    // Returns the damage the attack holds after it was received, so limits applied on the way are
    // included. The bullet has no critical chance here, so each hit starts from 30.
    const auto hit = [&](BodyPart part) {
        const auto attack = characteristics.GetBasicDamageData(provider, receiver, 1);
        attack->HitBodyPart(part, health->Value());
        receiver.ReceiveDamage(attack);
        return attack->GetAttribute<DynamicsTag, DamageAttribute>()->Value();
    };
    fighter.AddAttribute<EffectsTag, ImmortalEffectAttribute>();
    // An immortal turns the damage of the attack itself to 0, instead of merely keeping the
    // health.
    EXPECT_EQ(hit(BodyPart::Knee), 0);
    EXPECT_EQ(health->Value(), 200);
    fighter.RemoveAttribute<EffectsTag, ImmortalEffectAttribute>();
    // 30 * 0.5 = 15.
    EXPECT_EQ(hit(BodyPart::Knee), 15);
    health->SetValue(60);
    // 30 * 2.5 would be 75, but HitBodyPart was told that 60 health are left.
    EXPECT_EQ(hit(BodyPart::Head), 60);  // not 75
    EXPECT_LE(health->Value(), 0);
    // A part without a multiplier is an error, not a hit with factor 1.
    EXPECT_THROW(hit(BodyPart::Arm), std::logic_error);
}

TEST_F(HitTest, StatusEffectsChangeTheirTargetForAWhile) {
    const auto speed = fighter.AddAttribute<CharacteristicsTag, MovementSpeedAttribute>(5.f);
    BasicStatusEffect burning;
    burning.AddAttribute<CharacteristicsTag, MovementSpeedAttribute>(-1.f);
    burning.AddAttribute<ParametersTag, DurationAttribute>(2.5f);
    burning.AddAttribute<ParametersTag, DamagePerSecondAttribute>(10.f);
    // With this rule a refresh adds a second layer of the effect.
    burning.SetValue<ParametersTag, StackingRuleAttribute>(StackingRule::Stack);

    burning.Activate(fighter);
    // 1.5 seconds contain one whole second, so health drops once, from 200 to 190.
    burning.Tick(1.5f);
    EXPECT_EQ(speed->Value(), 4);
    EXPECT_EQ(health->Value(), 190);
    // Now two layers work: the speed is 5 - 2, and each second costs 20.
    burning.Refresh();
    EXPECT_EQ(speed->Value(), 3);
    // Two more whole seconds at 20 take 190 to 150. The effect is still alive after 3.9 seconds in
    // all because the refresh restarted its 2.5 seconds.
    burning.Tick(2.4f);
    EXPECT_EQ(health->Value(), 150);
    EXPECT_FALSE(burning.IsFinished());
    // A tick far beyond the end costs no more health and takes back both layers of the slowdown.
    burning.Tick(10);
    EXPECT_TRUE(burning.IsFinished());
    EXPECT_EQ(speed->Value(), 5);
    EXPECT_EQ(health->Value(), 150);
}

// Units stand at 1, 2, 3 and 20 on the x axis, and the search covers a radius of 5 around the
// origin.
TEST_F(HitTest, TheNearestLivingTargetIsAimedAt) {
    const auto make = [](float x) -> AttributableSceneObjectInstance& {
        SceneObject& object = SceneObject::Create("Unit");
        object.GetTransform().SetPosition({x, 0, 0});
        object.AddComponent<SphereCollider>();
        auto& unit = object.AddComponent<AttributableSceneObjectInstance>();
        SetField<CombatTarget>(object.AddComponent<CombatTarget>(), "_attributable", Ref<IAttributable>(&unit));
        return unit;
    };
    auto &dead = make(1), &near = make(2), &far = make(3);
    make(20);
    // The dead unit is the nearest one, so it would win if the search did not leave it out.
    dead.AddAttribute<EffectsTag, DeathAttribute>();
    const auto targets = CombatTargetsProvider::GetTargets(vec3(0), 5, AllLayers);
    // The units at 2 and 3 remain; the one at 20 is out of reach.
    EXPECT_EQ(targets.size(), 2u);
    EXPECT_EQ(&CombatTargetsProvider::GetClosestTarget(targets, vec3(0))->Attributable(), &near);
    // Seen from 4 the order turns round: the unit at 3 is 1 away, the one at 2 is 2 away.
    EXPECT_EQ(&CombatTargetsProvider::GetClosestTarget(targets, vec3(4, 0, 0))->Attributable(), &far);
    EXPECT_EQ(CombatTargetsProvider::GetClosestTarget({}, vec3(0)), nullptr);
}

}  // namespace game

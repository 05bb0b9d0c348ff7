/*
 * Plays a hit from authored JSON to the last tick of the fire it causes. The fixture writes a
 * status effect, its factory, a fighter and a bullet into a temporary folder and restarts the
 * application on it. The test then registers the managers, instantiates both objects, and sends
 * one attack from the bullet to the fighter's receiver. After that, time passes frame by frame
 * while health and speed are watched.
 */
#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/combat/status_effects_manager.h"
#include "game/core/attributes/tags.h"
#include "game/core/scene_object_instance.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/factories/factories_manager.h"
#include "tests/game/game_test.h"

namespace game {

// One whole hit between things that are authored as designers do it.
struct AuthoredHitTest : GameTest {
    TemporaryFolder content;

    AuthoredHitTest() {
        const auto write = [&](const char* name, std::string_view text) { ReplaceFile(content.path / name, text); };
        // Burning costs 10 health per second for 2 seconds and takes 2 off the speed meanwhile.
        write("effects.json", R"({ "type": "StatusEffectsConfig", "entries": {
            "Burning": { "ParametersTag": { "DurationAttribute": 2, "DamagePerSecondAttribute": 10 },
                         "CharacteristicsTag": { "MovementSpeedAttribute": -2 } } } })");
        write("effects_factory.json", R"({ "type": "StatusEffectsFactory", "_statusEffects": { "Burning": {} } })");
        write("factories.json", R"({ "type": "FactoriesConfig", "_factories": ["effects_factory"] })");
        // The same "#" is written for the attributable, the target and the damage receiver, so the
        // field it stands in has to decide which component is meant. Together they link receiver,
        // target and attributes.
        write("fighter.json", R"({ "name": "Fighter", "components": [
            { "type": "AttributableSceneObjectInstance",
              "CharacteristicsTag": { "HealthAttribute": { "_valueFormula": 200, "_maxValueFormula": 200 },
                                      "MovementSpeedAttribute": 5 },
              "ParametersTag": { "DamageReceiverAttribute": "#" } },
            { "type": "CombatTarget", "_attributable": "#" },
            { "type": "SimpleDamageReceiver", "_target": "#" },
            { "type": "StatusEffectsController", "_damageReceiver": "#" } ] })");
        // A critical chance of 1 keeps the outcome free of luck.
        write("bullet.json", R"({ "name": "Bullet", "components": [
            { "type": "AttributableSceneObjectInstance", "CharacteristicsTag": {
                "DamageAttribute": 30, "CriticalChanceAttribute": 1, "CriticalMultiplierAttribute": 0.25,
                "DamageMultiplierAttribute": { "Head": { "DamageMultiplier": 2.5 }, "Knee": { "DamageMultiplier": 0.5 } },
                "StatusEffectsAttribute": [ { "StatusEffectId": "Burning", "Level": 1 } ] } },
            { "type": "AutoDamageProvider" } ] })");
        // The base fixture has already started an application. A new one is started because the
        // settings are handed over at construction, and the old one goes first so that the two
        // never overlap.
        settings.content = content.path;
        application.reset();
        application.emplace(settings);
    }
};

TEST_F(AuthoredHitTest, ACriticalHitOnTheHeadThatSetsOnFire) {
    Container& container = *application->container;
    // The managers are registered before Build, and their configs come from the folder written by
    // the fixture. Without them the id "Burning" in the bullet could not become an effect.
    container.Register<AssetsManager>();
    container.Register<StatusEffectsManager>().With(Content::Load<StatusEffectsConfig>("effects"));
    container.Register<FactoriesManager>().With(Content::Load<FactoriesConfig>("factories"));
    container.Build();
    SceneObject& fighter = SceneObject::Instantiate(Content::Load<SceneObject>("fighter"));
    SceneObject& bullet = SceneObject::Instantiate(Content::Load<SceneObject>("bullet"));
    const auto& unit = *fighter.GetComponent<AttributableSceneObjectInstance>();
    const auto& health = *unit.GetAttribute<CharacteristicsTag, HealthAttribute>();
    const auto& speed = *unit.GetAttribute<CharacteristicsTag, MovementSpeedAttribute>();
    auto& receiver = *fighter.GetComponent<SimpleDamageReceiver>();

    const auto attack =
        CharacteristicsManager().GetBasicDamageData(*bullet.GetComponent<AutoDamageProvider>(), receiver, 1);
    // The body part has to be applied before the attack is received, because it changes the damage
    // that the attack carries.
    attack->HitBodyPart(BodyPart::Head, health.Value());
    receiver.ReceiveDamage(attack);
    EXPECT_EQ(health.Value(), 105);  // 30 * 1.25 gives 38, and 2.5 times that 95
    // The slowdown works at once, 5 - 2, while the fire has not cost any health yet.
    EXPECT_EQ(speed.Value(), 3);
    // One whole second of burning is over: 105 - 10.
    Pass(1.1);
    EXPECT_EQ(health.Value(), 95);
    // 3.1 seconds have passed in all, but the effect lasts 2, so there is just one more loss of
    // 10. The speed is restored at the end.
    Pass(2);
    EXPECT_EQ(health.Value(), 85);
    EXPECT_EQ(speed.Value(), 5);

    // The same attack object can be received again, and it starts the fire anew.
    receiver.ReceiveDamage(attack);
    EXPECT_EQ(speed.Value(), 3);
    fighter.GetComponent<AttributableSceneObjectInstance>()->AddAttribute<EffectsTag, DeathAttribute>();
    // Read after the second hit, so that the comparison covers the burning alone.
    const float left = health.Value();
    Pass(3);
    EXPECT_EQ(health.Value(), left) << "the dead don't burn";
    // Death stops the damage, yet the slowdown is still taken back.
    EXPECT_EQ(speed.Value(), 5);
}

}  // namespace game

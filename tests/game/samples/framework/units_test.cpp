/*
 * Weapons, a grenade, death, healing and the unit id are checked here without the skirmish sample.
 * UnitsTest builds single components from JSON fields, while the pot and the healed unit are
 * written as content into a temporary folder and then loaded. Much of the behaviour runs through
 * attributes under EffectsTag: a test adds or removes one, or calls a device, and looks at what
 * appears on the weapon and on its carrier. Many reactions come within the call itself; where one
 * needs time, the test steps the application with Frame.
 */
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/device_kinds.h"
#include "game/presentation/effects/vfx_instance.h"
#include "game/services/assets/assets_manager.h"
#include "tests/game/authored.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

struct UnitsTest : testing::Test {
    // A component of a new object, as content authors it.
    template <class T>
    static T& Make(const char* fields = "{}") {
        SceneObject& object = SceneObject::Create("object");
        // The object is inactive while the component is added and filled, so the component has its
        // fields before it can become active. Make leaves the object inactive.
        object.SetActive(false);
        T& component = object.AddComponent<T>();
        // A mistake in the fields marks the test as failed but does not stop it, and the component
        // is returned all the same.
        for (const std::string& mistake : ReadAuthored(fields, component)) ADD_FAILURE() << mistake;
        return component;
    }
    template <class Effect>
    static bool Has(const IAttributable& store) {
        return store.ContainAttribute<EffectsTag, Effect>();
    }

    // Must stay above unit: members are initialised in the order of declaration, and scene objects
    // need a running application.
    Application application{{.data = {}, .content = "content"}};
    AttributableSceneObjectInstance& unit = Make<AttributableSceneObjectInstance>();
};

TEST_F(UnitsTest, AWeaponFiresOneShotAtATimeAndLeavesNothingBehind) {
    // One round makes the first shot empty the magazine.
    auto& weapon = Make<RangedWeaponDevice>(R"({ "CharacteristicsTag": { "MagazineCapacityAttribute": 1 } })");
    auto& magazine = *weapon.GetAttribute<CharacteristicsTag, MagazineCapacityAttribute>();
    // Whoever carries out the shot.
    const Subscription shots = weapon.OnAttributeAdded.Subscribe([&](const Type&, Attribute& attribute) {
        // Runs inside Use, as soon as the weapon gets its shoot effect, so the magazine has gone
        // from 1 to 0 by the time Use returns.
        if (Cast<ShootEffectAttribute>(&attribute)) magazine.DecreaseValue(1);
    });
    weapon.Activate(unit);
    weapon.Use();
    EXPECT_EQ(magazine.Value(), 0);
    // An effect of the weapon also shows on the unit that carries it, whereas the need to reload
    // is looked up on the weapon.
    EXPECT_TRUE(Has<ShootEffectAttribute>(unit));
    EXPECT_TRUE(Has<ReloadRequiredAttribute>(weapon));
    // Ends the shot by hand. The next Use finds no round and must not start another.
    weapon.RemoveAttribute<EffectsTag, ShootEffectAttribute>();
    weapon.Use();
    EXPECT_FALSE(Has<ShootEffectAttribute>(weapon));
    weapon.Refresh();
    EXPECT_TRUE(Has<ReloadEffectAttribute>(unit));
    // Putting the weapon down must also clear the effects it had passed on to its carrier, here
    // that of the running reload.
    weapon.Deactivate();
    EXPECT_TRUE(unit.GetAttributes<EffectsTag>().empty());
    EXPECT_FALSE(weapon.GetObject().IsActiveSelf());
}

TEST_F(UnitsTest, AGrenadeFliesWhileTheWeaponIsReloadedAndThereIsATarget) {
    auto& weapon = Make<RangedWeaponDevice>();
    auto& grenade = Make<GrenadeDevice>();
    auto& target = Make<CombatTarget>();
    unit.SetValue<VariablesTag, DeviceAttribute>(&weapon);
    weapon.Activate(unit);
    grenade.Activate(unit);

    weapon.Refresh();
    // A frame of reloading without a target, followed below by a frame with a target but no
    // reloading: neither condition is enough alone.
    application.Frame();
    weapon.RemoveAttribute<EffectsTag, ReloadEffectAttribute>();  // too late
    unit.SetValue<VariablesTag, CombatTargetAttribute>(&target);
    application.Frame();
    EXPECT_FALSE(Has<UseEffectAttribute>(grenade));

    unit.SetValue<VariablesTag, CombatTargetAttribute>(nullptr);
    weapon.Refresh();
    // Now the target appears while the reload is still running, so both conditions hold in the
    // next frame and the grenade is used.
    unit.SetValue<VariablesTag, CombatTargetAttribute>(&target);
    application.Frame();
    EXPECT_TRUE(Has<UseEffectAttribute>(grenade));
}

TEST(UnitDeathTest, TheDeadLoseTheirPartsUntilTheyLiveAgainAndPotsBreak) {
    // Declared before the application, and so destroyed after it: the folder exists as long as the
    // application may read from it.
    const TemporaryFolder content;
    // In the references "#" is the object itself and "#Lid" the one of that name. The broken half
    // starts hidden and its shard kinematic, so the shard moves only after the pot has broken.
    ReplaceFile(content.path / "pot.json", R"({
        "name": "Pot",
        "components": [
            { "type": "AttributableSceneObjectInstance" },
            { "type": "DeathAttributeHandler", "_attributable": "#", "_objectsToDisable": ["#Lid"] },
            { "type": "DestroyableDeathHandler", "_attributable": "#", "_transform": "#", "_destroyable": "#Clay", "_forceStrength": 3 }
        ],
        "children": [
            { "name": "Lid" },
            { "name": "Clay", "components": [ { "type": "DestroyableObject", "_solidObject": "#Whole", "_shatteredObject": "#Broken",
                                                "_destroyables": ["#Shard"] } ],
              "children": [
                { "name": "Whole" },
                { "name": "Broken", "active": false, "children": [
                    { "name": "Shard", "components": [ { "type": "Rigidbody", "isKinematic": true }, { "type": "SphereCollider" },
                                                       { "type": "DestroyablePiece" } ] } ] } ] }
        ] })");
    Application application{{.data = {}, .content = content.path}};
    SceneObject& pot = SceneObject::Instantiate(Content::Load<SceneObject>("pot"));
    const SceneObject &lid = *pot.Find("Lid"), &whole = *pot.FindBelow("Whole"), &shard = *pot.FindBelow("Shard");
    auto& store = *pot.GetComponent<AttributableSceneObjectInstance>();

    // The mark alone is enough: lid and whole pot vanish within this call, before any frame. The
    // shard's speed is read after a frame.
    store.AddAttribute<EffectsTag, DeathAttribute>();
    EXPECT_FALSE(lid.IsActive());
    EXPECT_FALSE(whole.IsActive());
    application.Frame();
    // Away from what is before it, when nobody is known to have done it.
    EXPECT_LT(shard.GetComponent<Rigidbody>()->GetVelocity().z, -2);
    // Hiding the pot takes the death mark away, which is why the lid is back when the pot is shown
    // again.
    pot.SetActive(false);
    EXPECT_FALSE((store.ContainAttribute<EffectsTag, DeathAttribute>()));
    pot.SetActive(true);
    EXPECT_TRUE(lid.IsActive());
}

TEST(UnitAttributeTest, TellsOfEveryIdButNotOfEmptyingAnEmptyOne) {
    UnitAttribute unit;
    std::vector<int32_t> told;
    const Subscription subscription = unit.OnValueChanged.Subscribe([&](int32_t id) { told.push_back(id); });
    // Starting from empty, the first 0 is silent, both sevens are told although the second changes
    // nothing, the next 0 is told, and the last one is silent again.
    for (const int32_t id : {0, 7, 7, 0, 0}) unit.SetValue(id);
    EXPECT_EQ(told, (std::vector{7, 7, 0}));
}

TEST(UnitHealingTest, TheEffectFollowsForThreeSecondsOrUntilTheUnitIsHidden) {
    const TemporaryFolder content;
    // The delay of 60 lies far beyond the few seconds played here, so it is not what ends the
    // glow.
    ReplaceFile(content.path / "glow.json", R"({ "components": [ { "type": "VFXInstance", "delay": 60 } ] })");
    ReplaceFile(content.path / "unit.json", R"({ "components": [
        { "type": "AttributableSceneObjectInstance", "CharacteristicsTag": { "HealthAttribute": 1 } },
        { "type": "HealingAttributeHandler", "_healVFX": { "_assetReference": "glow" }, "_pivotTransform": "#" } ] })");
    Application application{{.data = {}, .content = content.path}};
    application.container->Register<AssetsManager>();
    SceneObject& unit = SceneObject::Instantiate(Content::Load<SceneObject>("unit"));
    auto& health = *unit.GetComponent<IAttributable>()->GetAttribute<CharacteristicsTag, HealthAttribute>();

    health.IncreaseValue(1);
    const SceneObject& glow = Scenes::Current().FindComponents<VFXInstance>().at(0)->GetObject();
    unit.GetTransform().SetPosition({4, 0, 0});
    // 28 frames of 0.1 make 2.8 seconds, just short of the limit of 3; the four frames further
    // down make it 3.2.
    for (int i = 0; i < 28; ++i) application.Frame(0.1);
    EXPECT_TRUE(glow.IsActive());
    EXPECT_EQ(glow.GetTransform().GetPosition().x, 4);
    for (int i = 0; i < 4; ++i) application.Frame(0.1);
    EXPECT_FALSE(glow.IsActive());

    health.IncreaseValue(1);
    // The same glow object is shown again for the second healing, and hiding the unit ends it
    // without waiting for a frame.
    EXPECT_TRUE(glow.IsActive());
    unit.SetActive(false);
    EXPECT_FALSE(glow.IsActive());
}

}  // namespace
}  // namespace game

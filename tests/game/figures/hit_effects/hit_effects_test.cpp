/*
 * Checks what is seen when a unit is hurt or killed, when a shot strikes a collider and when an
 * awaited particle effect is played. Most tests place a unit whose handlers are given as JSON,
 * attack it, change its health or add DeathAttribute, let some time pass and look in the scene for
 * effects, decals, dropped weapons or material values. The unit and the attacker stand at fixed
 * places, and the expected positions and directions are worked out from these.
 */
#include "engine/physics/rigidbody.h"
#include "engine/render/decal.h"
#include "game/figures/loot/item_instance.h"
#include "game/figures/projectiles/projectiles_factory.h"
#include "game/items/item_attributes.h"
#include "game/presentation/effects/effect_parts.h"
#include "game/presentation/effects/vfx_instance.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {
namespace {

struct HitEffectsTest : SceneTest {
    // The unit stands at (0, 0, 5), and its radius is 2.
    IAttributable& PlaceUnit(const std::string& handlers) {
        // The handlers are pasted in as the last entries of the component list, so the text must
        // be one or more JSON objects separated by commas, with none at the end.
        return *Place(R"({ "position": [0, 0, 5], "children": [
                { "name": "Face", "components": [ { "type": "MeshRenderer", "materials": ["materials/plain"] },
                                                  { "type": "PropertyBlockController" } ] },
                { "name": "Hat", "components": [ { "type": "MeshRenderer" } ] } ],
            "components": [
                { "type": "Unit", "CharacteristicsTag": { "HealthAttribute": 100 },
                  "EquipmentsTag": { "MainWeaponAttribute": "Kestrel" } },
                { "type": "CombatTarget", "_attributable": "#", "_radius": 2 }, )" +
                      handlers + "] }")
                    .GetComponent<IAttributable>();
    }
    static vec3 WhereIsNewestEffect() { return FindActive<VFXInstance>().back()->GetTransform().GetPosition(); }

    ICombatTarget* attacker = Place(R"({ "position": [-9, 0, 5], "components": [ { "type": "CombatTarget" } ] })")
                                  .GetComponent<ICombatTarget>();
};

TEST_F(HitEffectsTest, AfterTheFirstDelayEveryHitThatHurtsShowsAnEffectTowardTheAttacker) {
    IAttributable& unit = PlaceUnit(R"({ "type": "DamageVFXHandler", "_spawnPoint": "#", "_spawnCoolDown": 1,
                                         "_vfxContracts": [ { "_assetReference": "effects/damage_burst" } ] })");
    // This hit comes within the first second, the cool-down, and shows nothing. The next one comes
    // after it but takes no health.
    Attack(unit, 5);
    Pass(1.1);
    Attack(unit, 0);
    EXPECT_TRUE(Scenes::Current().FindComponents<VFXInstance>(Inactive::Include).empty());
    Attack(unit, 5);
    EXPECT_TRUE(IsNear(WhereIsNewestEffect(), {0, 0, 6}));
    // No waiting lies between these two hits, yet both show an effect: the delay isn't repeated
    // after a hit. The attacker stands at x = -9, so the effect moves to that side of the unit.
    Attack(unit, 5, attacker);
    EXPECT_TRUE(IsNear(WhereIsNewestEffect(), {-1, 0, 5}));
}

TEST_F(HitEffectsTest, AHandlerWithoutHealthOrEffectsIsReportedAndTheGameGoesOn) {
    ExpectError("HealthAttribute is missing");
    ExpectError("a list of effects is empty");
    Place(R"({ "components": [ { "type": "AttributableSceneObjectInstance" }, { "type": "HealthAttributeHandler" },
                               { "type": "HealingAttributeHandler" }, { "type": "DeathVFXHandler" } ] })")
        .GetComponent<IAttributable>()
        ->AddAttribute<EffectsTag, DeathAttribute>();
}

TEST_F(HitEffectsTest, EachLossOfHealthRestartsTheFlashOnAllThatIsWorn) {
    IAttributable& unit = PlaceUnit(R"({ "type": "RenderDamageVFXHandler", "_propertyBlockControllers": ["#Face"] },
                                       { "type": "WhitenessFollower", "_leader": "#Face" })");
    Renderer& hat = *Scenes::Current().FindObject("Hat")->GetComponent<Renderer>();
    // Whiteness falls from 1 to 0 in half a second, so it is 1 - 2t. 90 starts it (0.6 after 0.2
    // s) and 80 restarts it (0.8 after 0.1 s). 95 is a gain and lets it run on to 0.2 s, giving
    // 0.6; another 0.4 s ends it, and the loss to 94 starts it anew.
    const struct {
        float health, seconds, whiteness;
    } steps[] = {{90, 0.2f, 0.6f}, {80, 0.1f, 0.8f}, {95, 0.1f, 0.6f}, {95, 0.4f, 0}, {94, 0.1f, 0.8f}};
    for (const auto& [health, seconds, whiteness] : steps) {
        unit.SetValue<CharacteristicsTag, HealthAttribute>(health);
        Pass(seconds, 0.01);
        // Only Face is listed in the handler; the hat gets its value through the follower.
        EXPECT_NEAR(hat.GetValues().GetFloat("_Whiteness"), whiteness, 0.06f) << health;
    }
    // Taken off while it is still about 0.8 white.
    hat.GetObject().SetParent(nullptr);
    application->Frame();
    EXPECT_EQ(hat.GetValues().GetFloat("_Whiteness"), 0) << "what is taken off doesn't stay white";
}

TEST_F(HitEffectsTest, TheDeadLeaveAFadingMarkAndTheirWeaponFliesAwayFromTheAttacker) {
    IAttributable& unit = PlaceUnit(R"(
        { "type": "DeathDecalVFXHandler", "_spawnPoint": "#", "_decalContracts": [ { "_assetReference": "effects/knockout_mark" } ] },
        { "type": "DropWeaponHandler", "_transform": "#", "_spawnPoint": "#", "_force": 3, "_torque": 2 })");
    unit.AddAttribute<EffectsTag, DeathAttribute>();
    Attack(unit, 100, attacker);  // A receiver notes the attack after it has taken the health.
    application->Frame(0.001);
    EXPECT_TRUE(IsNear(WhereIsNewestEffect(), {0, 0, 5}));
    const ItemInstance& weapon = *FindActive<ItemInstance>().at(0);
    EXPECT_EQ((weapon.GetValue<VariablesTag, ItemAttribute>()), UID::Hash("Kestrel"));
    const Rigidbody& body = *weapon.GetComponent<Rigidbody>();
    // Away from the attacker at x = -9 means along +x, and the length is the _force of 3.
    EXPECT_TRUE(IsNear(body.GetVelocity(), {3, 0, 0}));
    for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(glm::radians(body.GetAngularVelocity()[axis]), 1.2f, 0.8f);

    const Decal& mark = *FindActive<Decal>().at(0);
    Pass(4);
    EXPECT_EQ(mark.fade, 1);
    Pass(1.25);
    EXPECT_NEAR(mark.fade, 0.5f, 0.05f);
}

TEST_F(HitEffectsTest, AnEmptyListOfMarksIsAnErrorAndTheWeaponStillFalls) {
    IAttributable& unit = PlaceUnit(R"({ "type": "DeathDecalVFXHandler", "_spawnPoint": "#" },
                                       { "type": "DropWeaponHandler", "_transform": "#", "_spawnPoint": "#" })");
    ExpectError("a list of effects is empty");
    unit.AddAttribute<EffectsTag, DeathAttribute>();
    Pass(0.1);
    EXPECT_EQ(FindActive<ItemInstance>().size(), 1u);
}

TEST_F(HitEffectsTest, AnImpactShowsTheEffectOfTheMaterialThatWasHit) {
    Place(
        R"({ "position": [0, 0, 3], "components": [ { "type": "BoxCollider", "material": "materials/physics/metal" } ] })");
    // This box has no material, so the shot to the right must show no effect; the count of one
    // below depends on it.
    Place(R"({ "position": [3, 0, 0], "components": [ { "type": "BoxCollider" } ] })");
    const auto device = Make<AttributableContainer>();
    const ProjectilesFactory::Contract bullet("samples/ballistics/shots/bullet");
    for (const vec3 target : {WorldRight, WorldForward})
        Get<FactoriesManager>()
            .GetFactory<ProjectilesFactory>()
            .SpawnProjectile(bullet, device.get(), {}, target, NoRotation)
            .Forget();
    Pass(0.4);
    ASSERT_EQ(FindActive<VFXInstance>().size(), 1u);
    const VFXInstance& effect = *FindActive<VFXInstance>()[0];
    EXPECT_EQ(effect.AssetGUID, "effects/sparks");
    // The near face of the box is half a unit before its centre at z = 3, hence 2.5.
    EXPECT_TRUE(IsNear(effect.GetTransform().GetPosition(), {0, 0, 2.5f}));
    EXPECT_TRUE(IsNear(effect.GetTransform().GetForward(), -WorldForward));
}

TEST_F(HitEffectsTest, AnAwaitedEffectPlaysForOneCallerAtATime) {
    auto& effect = *Place(R"({ "components": [ { "type": "ParticleEffect", "duration": 1 },
        { "type": "AwaitableParticleSystem", "_particleSystem": "#" } ] })")
                        .GetComponent<AwaitableParticleSystem>();
    // Two plays of one second each. While they last another caller gets false at once, and the
    // task ends between 1.9 and 2.1 seconds.
    const Task<bool> twice = effect.TryPlay(2);
    EXPECT_FALSE(effect.TryPlayOnce().GetResult());
    Pass(1.9);
    EXPECT_FALSE(twice.IsDone());
    Pass(0.2);
    EXPECT_TRUE(twice.GetResult());
}

}  // namespace
}  // namespace game

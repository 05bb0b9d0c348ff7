/*
 * Tests how weapons and their shots get their attributes from the item configuration and from
 * whoever holds them. The fixture supplies a tiny set of items; a device is spawned from an item
 * id, activated with its owner and then passed as the source of a projectile, which takes over
 * speed and attacker. Spawning is asynchronous, so a frame has to run before a result is read. The
 * last two tests use the game's own content instead, checking that its weapons can be spawned and
 * that their shown damage adds up.
 */
#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/combat/status_effects_manager.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/devices_factory.h"
#include "game/figures/projectiles/projectiles_factory.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"
#include "game/services/factories/factories_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

struct WeaponsTest : GameTest {
    WeaponsTest() {
        Add<ItemsManager>(*items);
        Start<AssetsManager, StatusEffectsManager, UnitsManager, FactoriesManager>();
    }

    DevicesFactory& Devices() { return Get<FactoriesManager>().GetFactory<DevicesFactory>(); }
    ProjectilesFactory& Projectiles() { return Get<FactoriesManager>().GetFactory<ProjectilesFactory>(); }
    template <class T>
    T* Wait(Task<T*> task) {
        // One frame has to be enough for the spawn to finish. An error raised inside the task
        // comes out of GetResult, which the checks for thrown exceptions rely on.
        application->Frame();
        return task.GetResult();
    }
    Projectile* Fire(Ref<IAttributable> from, vec3 start, vec3 target) {
        return Wait(Projectiles().SpawnProjectile("Bullet", from, start, target, NoRotation));
    }

    // Members are initialised before the constructor's body runs, so the items exist when
    // ItemsManager receives them. One has a speed, the other no attributes at all.
    const std::shared_ptr<ItemsConfig> items = Authored<ItemsConfig>(R"({ "entries": {
        "Doorbell": { "CharacteristicsTag": { "MovementSpeedAttribute": 400 } }, "FieldJacket": {} } })");
    const int shotgun = UID::Hash("Doorbell");
};

TEST_F(WeaponsTest, ADeviceIsWhatItsItemSaysAndLiesInTheHand) {
    SceneObject& hand = SceneObject::Create("Hand");
    hand.GetTransform().SetPosition({1, 2, 3});
    Device* device = Wait(Devices().SpawnDevice(shotgun, &hand));
    EXPECT_EQ(device->GetObject().GetParent(), &hand);
    EXPECT_EQ(device->GetTransform().GetPosition(), vec3(1, 2, 3));
    EXPECT_EQ((device->GetAttribute<ParametersTag, ItemAttribute>()->Value()), shotgun);
    EXPECT_EQ((device->GetAttribute<CharacteristicsTag, MovementSpeedAttribute>()->Value()), 400);
    EXPECT_EQ((device->GetAttribute<ParametersTag, SpawnPointAttribute>()->Value()->GetObject().GetParent()),
              &device->GetObject());
    // An item that is known but is no device gives null, while an id that no item has throws.
    EXPECT_EQ(Wait(Devices().SpawnDevice(UID::Hash("FieldJacket"))), nullptr);
    EXPECT_THROW(Wait(Devices().SpawnDevice(UID::Hash("Catapult"))), std::invalid_argument);
}

TEST_F(WeaponsTest, AProjectileKnowsWhoShotItAtWhomAndNeverFliesBackwards) {
    auto& shooter = SceneObject::Create("Shooter").AddComponent<AttributableSceneObjectInstance>();
    auto& body = shooter.GetObject().AddComponent<CombatTarget>();
    Device* device = Wait(Devices().SpawnDevice(shotgun));
    device->Activate(shooter);
    EXPECT_EQ(device->Owner(), &shooter);

    // What can't be set up is handed back: the next shot uses it.
    EXPECT_THROW(Fire(device, {0, 0, 1}, {0, 0, 9}), std::runtime_error);
    // Counted after the failed shot, whose projectile remains among the roots. If the next shot
    // made a new one instead of reusing it, the count would grow.
    const size_t count = application->scenes->GetActive().GetRoots().size();
    shooter.AddAttribute<VariablesTag, CombatTargetAttribute>();
    shooter.SetValue<ParametersTag, AttackerAttribute>(&body);

    Projectile* bullet = Fire(device, {0, 0, 1}, {0, 0, 9});
    EXPECT_EQ(application->scenes->GetActive().GetRoots().size(), count);
    EXPECT_EQ((bullet->GetAttribute<VariablesTag, AttackerAttribute>()->Value()), &body);
    // The direction keeps its length: it is target minus start, 9 - 1 = 8 along z, and isn't
    // normalised.
    EXPECT_EQ((bullet->GetAttribute<VariablesTag, MoveDirectionAttribute>()->Value()), vec3(0, 0, 8));
    EXPECT_EQ((bullet->GetAttribute<CharacteristicsTag, MovementSpeedAttribute>()->Value()), 400);
    // A target between the shooter and the muzzle.
    Projectile* near = Fire(device, {0, 0, 1}, {0, 0, 0.5f});
    // Plain subtraction would give 0.5 - 1 = -0.5 and send the shot backwards; the expected z is
    // +0.5.
    EXPECT_EQ((near->GetAttribute<VariablesTag, MoveDirectionAttribute>()->Value()), vec3(0, 0, 0.5f));

    // Marks the parent as dead, to see that a child takes over its attacker but not its effects.
    bullet->AddAttribute<EffectsTag, DeathAttribute>();
    Projectile* part = Wait(Projectiles().SpawnChildProjectile("Pellet", *bullet, {0, 0, 9}, {0, 5, 9}, NoRotation));
    EXPECT_EQ((part->GetAttribute<VariablesTag, AttackerAttribute>()->Value()), &body);
    EXPECT_EQ((part->GetAttribute<VariablesTag, MoveDirectionAttribute>()->Value()), vec3(0, 5, 0));
    EXPECT_FALSE((part->ContainAttribute<EffectsTag, DeathAttribute>()));
    EXPECT_EQ(Wait(Projectiles().SpawnProjectile("Arrow", device, {}, {}, NoRotation)), nullptr);
}

TEST_F(WeaponsTest, AProjectileFromThePoolKeepsNothingOfItsLastWeapon) {
    // Joins the type names of the attributes in the order they are kept and appends the speed, so
    // a leftover, a missing attribute or a changed order makes two descriptions differ.
    const auto describe = [](const Projectile& projectile) {
        std::string all;
        for (const auto& [tag, group] : projectile.Attributes())
            for (const auto& attribute : group) all += std::string(attribute->GetType().name) + " ";
        return all + std::to_string(projectile.GetValue<CharacteristicsTag, MovementSpeedAttribute>());
    };
    const auto plain = Make<AttributableContainer>();
    Projectile* bullet = Fire(plain.get(), {}, {0, 0, 9});
    const std::string own = describe(*bullet);
    bullet->Release();

    auto& shooter = SceneObject::Create("Shooter").AddComponent<AttributableSceneObjectInstance>();
    shooter.AddAttribute<VariablesTag, CombatTargetAttribute>();
    shooter.SetValue<ParametersTag, AttackerAttribute>(&shooter.GetObject().AddComponent<CombatTarget>());
    Device* device = Wait(Devices().SpawnDevice(shotgun));
    device->Activate(shooter);
    device->SetValue<CharacteristicsTag, DamageAttribute>(5);
    // The same address proves that the projectile came from the pool; without that the comparisons
    // below would say nothing about reuse.
    ASSERT_EQ(Fire(device, {}, {0, 0, 9}), bullet);
    // The weapon must have left its traces, or the last comparison would hold even if nothing were
    // reset.
    EXPECT_NE(describe(*bullet), own);
    bullet->Release();
    ASSERT_EQ(Fire(plain.get(), {}, {0, 0, 9}), bullet);
    EXPECT_EQ(describe(*bullet), own);
}

// A duel waits for the weapon of whoever fights in it.
TEST_F(GameTest, EveryWeaponThatCanBeOwnedCanBeHeldAndDoesWhatItsCardSays) {
    AddAll();
    Start();
    int weapons = 0;
    for (const auto& item : Content::Load<ItemsConfig>("configs/items").Datas()) {
        if (!item->ContainAttribute<StaticsTag, WeaponAnimationAttribute>()) continue;
        Task<Device*> spawn = Get<FactoriesManager>().GetFactory<DevicesFactory>().SpawnDevice(item->Id());
        application->Frame();
        EXPECT_TRUE(spawn.GetResult()) << item->Id().Name();
        EXPECT_EQ((item->GetValue<CharacteristicsTag, TotalDamageAttribute>()),
                  (item->GetValue<CharacteristicsTag, DamageAttribute>()) *
                      (item->GetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>()))
            << item->Id().Name();
        ++weapons;
    }
    // Keeps the test from passing when the filter above skips everything.
    EXPECT_GE(weapons, 5);
}

TEST_F(GameTest, TheCardOfTheDocumentationIsAWeaponWithItsOwnDamage) {
    const std::string page = ReadFile(GetContentFolder() / "../docs/data_model.md");
    const size_t begin = page.find("{\n    \"type\": \"Entries\"");
    ASSERT_NE(begin, page.npos);
    // The page's card is written into a copy, so the real content stays as it is. The path has to
    // be set before the restart for the copy to be loaded.
    settings.content = folder.path / "content";
    std::filesystem::copy(GetContentFolder(), settings.content, std::filesystem::copy_options::recursive);
    ReplaceFile(settings.content / "configs/items/weapons/sparrow.json",
                page.substr(begin, page.find("```", begin) - begin));
    AddAll();
    Restart();

    const ItemData* card = Content::Load<ItemsConfig>("configs/items").GetData(UID::Hash("Sparrow"));
    ASSERT_TRUE(card);
    const auto& shown = *card->GetAttribute<CharacteristicsTag, TotalDamageAttribute>();
    EXPECT_EQ(shown.Value(), 50);
    EXPECT_EQ(shown.GetValueWithContext(FormulaContext().Set<SelfUpgradeLevel>(5)), 75);
    Task<Device*> spawn = Get<FactoriesManager>().GetFactory<DevicesFactory>().SpawnDevice(card->Id());
    application->Frame();
    EXPECT_TRUE(spawn.GetResult());
}

}  // namespace game

// Both fighters as the duel has them, without a duel.
#include <gmock/gmock.h>

#include "engine/physics/collider.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scenes.h"
#include "engine/space/rotation.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/connection/connection_manager.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/enemy_equipment_controller.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/fighters/hp_panel.h"
#include "game/duel/fighters/unit.h"
#include "game/figures/devices/device.h"
#include "game/figures/devices/devices_factory.h"
#include "game/figures/wardrobe/weapon_attribute_handler.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/services/factories/factories_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/authored.h"
#include "tests/game/duel/duel_test.h"
#include "tests/game/duel/test_receiver.h"

namespace game::Legacy {
namespace {

// Places the two fighters 200 apart and lets a short time pass, in which their weapons arrive. The
// members `player` and `enemy` are initialised after DuelTest has built the container and before
// the constructor's body runs, so the time passes for both. Run, Hit and HeldItem then drive a
// fighter or read his state without a duel around him.
struct FightersTest : DuelTest {
    FightersTest() { Pass(0.2); }

    static float X(const Unit& unit) { return unit.GetTransform().GetPosition().x; }
    // Runs as the joystick says for a while; returns how far he came.
    float Run(Unit& unit, vec2 direction, double seconds, bool freezed = false) {
        // The direction stays set after the return, so a fighter goes on running while later calls
        // let time pass, until he gets another direction or phase.
        const float before = X(unit);
        unit.SetMoveDirection(direction, freezed);
        Pass(seconds);
        return X(unit) - before;
    }
    static int32_t HeldItem(const Unit& unit) {
        const Ref<Device> device = unit.GetValue<VariablesTag, DeviceAttribute>();
        // A device counts only if the fighter is its owner. Otherwise, and with no device, the
        // result is 0, the same number that stands for an empty hand.
        return device && device->Owner() == &unit ? device->GetValue<ParametersTag, ItemAttribute>().Id() : 0;
    }

    static HealthAttribute& GetHealth(const Unit& unit) {
        return *unit.GetAttribute<CharacteristicsTag, HealthAttribute>();
    }
    // Strikes the part of the fighter that a ray along his range meets there. Returns the damage.
    float Hit(Unit& unit, vec3 from, float damage, CollectableType cartridge) {
        const auto attack = Make<AttackData>();
        attack->AddAttribute<DynamicsTag, DamageAttribute>(damage, 0.f, damage);
        // The second number of a pair is the factor for the damage: 37.9 at the head becomes 37.9
        // * 2.5 = 94.75.
        attack->SetValue<DynamicsTag, DamageMultiplierAttribute>({{BodyPart::Head, {1, 2.5f}},
                                                                  {BodyPart::Chest, {1, 1}},
                                                                  {BodyPart::Spine, {1, 0.9f}},
                                                                  {BodyPart::Root, {1, 0.8f}},
                                                                  {BodyPart::Arm, {1, 0.5f}},
                                                                  {BodyPart::Elbow, {1, 0.5f}},
                                                                  {BodyPart::Hip, {1, 0.6f}},
                                                                  {BodyPart::Knee, {1, 0.6f}}});
        // The damage is measured as the health really lost, so it can't be more than the fighter
        // had left.
        const float before = GetHealth(unit).Value();
        // The ray reaches 10 units and meets only layer 7, so `from` must lie close in front of
        // the fighter.
        const auto hit = application->physics->RayCast({from, WorldForward}, 10, LayerBit(7));
        // A miss looks like a hit without damage, so callers that expect a number above 0 also
        // prove that the ray met something.
        if (!hit) return 0;
        hit->object->GetComponent<HitCollider>()->Hitted(*hit, 2, attack, false, cartridge);
        return before - GetHealth(unit).Value();
    }

    Unit* player = Create("duel/player").GetComponent<Unit>();
    // The distance keeps the fighters out of each other's way: rays of 10 units and searches
    // within 3 units find one of them only.
    Unit* enemy = Create("duel/opponent", {0, 0, 200}).GetComponent<Unit>();
};

TEST_F(FightersTest, FlashWhenTheyAreHurtAndLeaveAMarkAndTheirWeaponWhenTheyDie) {
    // Looks for an instance of that name within 3 units of the fighter, so that the mark of the
    // player isn't taken for the opponent's.
    const auto isThere = [](const char* name, const Unit& fighter) {
        return std::ranges::any_of(Scenes::Current().FindComponents<SceneObjectInstance>(), [&](const auto* thing) {
            return thing->GetObject().GetName() == name &&
                   glm::distance(thing->GetTransform().GetPosition(), fighter.GetTransform().GetPosition()) < 3;
        });
    };
    for (Unit* fighter : {player, enemy}) {
        const auto hurt = [&](float damage) {
            const auto attack = Make<AttackData>();
            attack->SetValue<DynamicsTag, DamageAttribute>(damage);
            fighter->GetComponent<IDamageReceiver>()->ReceiveDamage(attack);
            // Short, because the flash is checked right after it and has to be still more than
            // half white.
            Pass(0.05);
        };
        // The first hit must leave the fighter alive, to show that the burst comes with any hurt
        // but the mark only with death.
        hurt(10);
        EXPECT_TRUE(isThere("Damage burst", *fighter));
        for (auto* worn : fighter->GetObject().GetComponentsInChildren<SkinnedMeshRenderer>())
            EXPECT_GT(worn->GetValues().GetFloat("_Whiteness"), 0.5f) << worn->GetObject().GetPath();
        EXPECT_FALSE(isThere("Knockout mark", *fighter));
        // Far more than the health of a fighter, so that this one kills.
        hurt(1000);
        EXPECT_TRUE(isThere("Knockout mark", *fighter));
        EXPECT_TRUE(isThere("Dropped weapon", *fighter));
    }
}

TEST_F(FightersTest, KnowEachOtherAndHoldTheirWeapons) {
    // Returns null for a fighter without a target, so that a missing one fails the comparison
    // instead of crashing the test.
    const auto getTarget = [](const Unit& unit) {
        const auto target = unit.GetValue<VariablesTag, CombatTargetAttribute>();
        return target ? &target->Attributable() : nullptr;
    };
    EXPECT_EQ(getTarget(*player), enemy);
    EXPECT_EQ(getTarget(*enemy), player);
    EXPECT_EQ(HeldItem(*player), UID::Hash("Woodpecker"));
    // Checked on its own, because the comparison below would also hold if the hand and the slot
    // were both empty and gave 0.
    EXPECT_NE(HeldItem(*enemy), 0);
    EXPECT_EQ(HeldItem(*enemy), Get<EquipmentsManager>().GetEnemyEquippedItemId(TypeOf<MainWeaponAttribute>()));
}

TEST_F(FightersTest, RunAsFarAsTheyMay) {
    player->SetPhase(UnitPhase::Move);
    enemy->SetPhase(UnitPhase::Move);
    // A joystick pushed less than about a fifth to the side doesn't move him at all.
    EXPECT_EQ(Run(*player, {0.19f, 1}, 0.5), 0);
    // Full to the side, but frozen: the flag wins over the direction.
    EXPECT_EQ(Run(*player, {1, 1}, 0.5, true), 0);
    // The speed has steps and doesn't follow the joystick evenly: 0.4 gives half speed and 0.6
    // gives full speed. In equal times the way back is therefore twice as long, not one and a half
    // times.
    const float half = Run(*player, {0.4f, 1}, 2);
    // Lets him come to rest, so that nothing of the first run is left in the second measurement.
    Run(*player, {0, 1}, 1);
    const float full = Run(*player, {-0.6f, 1}, 2);
    EXPECT_NEAR(full, -2 * half, 0.3f);
    // Shows that the run was not cut short by the edge of the field at 11, which would spoil the
    // comparison above.
    EXPECT_GT(full, -10);

    // He faces the player: his right is the player's left.
    Run(*enemy, {1, 1}, 6);
    Run(*player, {1, 1}, 6);
    EXPECT_NEAR(X(*enemy), -11, 0.11f);
    EXPECT_NEAR(X(*player), 11, 0.11f);
    // At the edge he must stand still exactly, without trembling, and the next line shows that he
    // can still leave it.
    EXPECT_EQ(Run(*player, {1, 1}, 0.5), 0);
    EXPECT_LT(Run(*player, {-1, 1}, 0.5), -0.3f);
    // The tokens count the way he ran in both directions. He is at most about 11 from where he
    // began, so his position alone would not give more than 15.
    EXPECT_GT(Get<TokensManager>().GetTokenAmount(Constants::Move1Meter), 15);

    Get<ConnectionManager>().OnConnectionResult.Raise(false);
    // A short run whose result is not checked gives him time to stop after the connection is lost.
    Run(*player, {-1, 1}, 0.1);
    EXPECT_EQ(Run(*player, {-1, 1}, 0.5), 0);
}

TEST_F(FightersTest, FallAndStandUpAsTheyWere) {
    const SceneObject& head = *enemy->GetObject().FindBelow("Head");
    const auto height = [&] { return head.GetTransform().GetPosition().y; };
    // The fixture has no floor, so the test puts one under the opponent, who stands at z 200, for
    // him to fall on.
    SceneObject::Create("Ground").AddComponent<BoxCollider>().SetBox({0, -0.5f, 200}, {40, 1, 40});
    const float standing = height();
    EXPECT_GT(standing, 1.2f);
    enemy->SetPhase(UnitPhase::GotHit);
    Pass(2);
    EXPECT_LT(height(), 0.6f);
    // A change of phase is all that makes him get up. The half second after it must be enough for
    // that.
    enemy->SetPhase(UnitPhase::Aim);
    enemy->SetAimRotation({1, 170});
    Pass(0.5);
    EXPECT_NEAR(height(), standing, 0.2f);
    // The fall must leave no tilt behind: he ends in just the rotation he was told to aim with.
    EXPECT_LT(AngleBetween(enemy->GetTransform().GetRotation(), Euler(1, 170, 0)), 0.1f);
}

TEST_F(FightersTest, AreHurtWhereTheyAreStruck) {
    enemy->GetObject().AddComponent<TestReceiver>();
    HealthAttribute& health = GetHealth(*enemy);
    // The generous box around his hips would catch the shots at the chest and at the knee.
    enemy->GetObject().FindBelow("Hips")->GetComponents().back()->SetEnabled(false);
    // Takes a point a little above the bone in the bone's own space, then moves it to z 195. That
    // is 5 units in front of the opponent at 200, well within the reach of the ray.
    const auto at = [&](const char* bone, float height = 0.05f) {
        const vec3 position = enemy->GetObject().FindBelow(bone)->GetTransform().ToWorld({0, height, 0});
        return vec3(position.x, position.y, 195);
    };
    // Damage is multiplied by the factor of the part, loses its fraction and is limited by the
    // health left. The chest turns 37.9 into 37, the hips 37.9 * 0.8 = 30.32 into 30 and the lower
    // leg 40 * 0.6 into 24. The head would take 94 but only 60 are left, and in the last case 50
    // meet 31.5, all of which is taken.
    struct {
        const char* bone;
        float damage, health, taken;
    } cases[] = {{"Head", 37.9f, 200, 94}, {"Head", 37.9f, 60, 60},       {"Chest", 37.9f, 200, 37},
                 {"Hips", 37.9f, 200, 30}, {"LeftLowerLeg", 40, 200, 24}, {"Head", 20, 31.5f, 31.5f}};
    for (const auto& [bone, damage, left, taken] : cases) {
        // The maximum is set first, so that a health of 200 fits under it. Both are set for each
        // case, so no case depends on the one before.
        health.SetMaxValue(200);
        health.SetValue(left);
        EXPECT_EQ(Hit(*enemy, at(bone), damage, CollectableType::Bullet), taken) << bone;
    }
    TokensManager& tokens = Get<TokensManager>();
    // Tokens are whole numbers and count the damage really taken: 276 in all, where the last hit
    // of 31.5 adds 31.
    EXPECT_EQ(tokens.GetTokenAmount(Constants::DealDamage), 94 + 60 + 37 + 30 + 24 + 31);
    EXPECT_EQ(tokens.GetTokenAmount(Constants::DealDamageRifle), tokens.GetTokenAmount(Constants::DealDamage));
    EXPECT_TRUE((enemy->ContainAttribute<EffectsTag, DeathAttribute>()));

    health.SetValue(200);
    constexpr float Hair = 0.34f;
    // The point lies high in the hair and still counts as the head: 20 * 2.5 = 50. A ray that
    // passed above him would give 0.
    EXPECT_EQ(Hit(*enemy, at("Head", Hair), 20, CollectableType::Bullet), 50);
}

TEST_F(FightersTest, WearWhatTheirSlotsHold) {
    const HealthAttribute& health = GetHealth(*player);
    const SceneObject& wardrobe = *player->GetObject().FindBelow("Wardrobe");
    // The item is added to the inventory before it is equipped, and the wait lets its meshes
    // arrive.
    const auto equip = [&](const Type& slot, const char* item) {
        Get<InventoriesManager>().AddItem(UID::Hash(item), 1, {});
        Get<EquipmentsManager>().EquipItem(slot, UID::Hash(item));
        Pass(0.2);
    };
    // A mesh that was not made and one that is switched off both count as not seen.
    const auto isSeen = [&](const char* mesh) {
        const SceneObject* found = wardrobe.FindBelow(mesh);
        return found && found->IsActive();
    };
    const auto countTriangles = [&] {
        const Mesh& skin = *wardrobe.FindBelow("Skin")->GetComponent<SkinnedMeshRenderer>()->GetMesh();
        const std::vector<uint32_t>& corners = skin.GetData().submeshes[0];
        size_t drawn = 0;
        // Skin under clothes stays in the list of corners, but its triangles are collapsed onto
        // one point. A triangle is drawn only if its first two corners differ.
        for (size_t i = 0; i < corners.size(); i += 3) drawn += corners[i] != corners[i + 1];
        return drawn;
    };
    // The base is 100, and the clothes add to it. The jacket gives 12 and the boots 5, as the
    // changes below show.
    EXPECT_EQ(health.MaxValue(), 100 + 12 + 8 + 5);
    EXPECT_EQ(health.Value(), health.MaxValue());
    EXPECT_TRUE(isSeen("Jacket torso"));
    const size_t covered = countTriangles();

    equip(TypeOf<ChestAttribute>(), "PlateVest");
    EXPECT_EQ(health.MaxValue(), 100 + 20 + 8 + 5);
    // Full health stays full when the maximum rises from 125 to 133.
    EXPECT_EQ(health.Value(), health.MaxValue());
    EXPECT_FALSE(isSeen("Jacket torso"));
    EXPECT_TRUE(isSeen("Shirt and plate torso"));
    EXPECT_GT(countTriangles(), covered);  // of bare arms

    equip(TypeOf<ChestAttribute>(), "FieldJacket");
    EXPECT_EQ(health.MaxValue(), 100 + 12 + 8 + 5);
    // The same count as at the start shows that the skin was hidden again after it had been bared.
    EXPECT_EQ(countTriangles(), covered);

    // Nobody is seen without clothes.
    static_cast<EquipmentAttribute*>(player->GetAttribute(TypeOf<EquipmentsTag>(), TypeOf<BootsAttribute>()))
        ->SetValue(0);
    Pass(0.2);
    // The 5 of the boots are gone with the item, yet plain shoes take their place on the feet.
    EXPECT_EQ(health.MaxValue(), 100 + 12 + 8);
    EXPECT_TRUE(isSeen("Shoes feet"));
}

// Needs the services but no fighters, so it uses DuelTest directly and makes a canvas of its own
// for the panel.
TEST_F(DuelTest, AHealthPanelAddsUpHitsThatFollowQuickly) {
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.ReplaceTransform<RectTransform>();
    canvas.AddComponent<Canvas>();
    SceneObject& object = SceneObject::Instantiate(Content::Load<SceneObject>("duel/hud/health"), &canvas);
    auto& panel = *object.GetComponent<HPPanel>();
    const auto getText = [&](const char* name) { return object.Find(name)->GetComponent<Label>()->GetText(); };
    panel.SetMaxHP(0);
    // A maximum of 0 is raised to 1.
    EXPECT_EQ(getText("Bar/Amount"), "1");
    panel.SetMaxHP(100);
    // Starts at 100. A hit 0.5 seconds after another is added to it: 10 and 15 show -25. After 0.7
    // seconds a new sum begins with -7. Healing doesn't mix with damage, so 68 to 80 shows +12 at
    // once and not +5. The last one shows the whole -85 from 80 to -5, although the health itself
    // stops at 0.
    struct {
        double wait;
        int health;
        const char* shown;
    } cases[] = {{0, 90, "-10"}, {0.5, 75, "-25"}, {0.7, 68, "-7"}, {0, 80, "+12"}, {1.1, -5, "-85"}};
    for (const auto& [wait, health, shown] : cases) {
        Pass(wait);
        panel.Change(health);
        EXPECT_EQ(getText("Delta"), shown);
    }
    EXPECT_EQ(panel.CurrentHP(), 0);
    EXPECT_EQ(object.Find("Bar/Fill")->GetComponent<Image>()->GetFillAmount(), 0);
}

TEST_F(FightersTest, ChangeTheirWeapons) {
    const int32_t shotgun = UID::Hash("Doorbell"), launcher = UID::Hash("Thunderjug");
    auto& controller = *enemy->GetComponent<EnemyEquipmentController>();
    controller.ChangeCurrentWeapon(shotgun);
    Pass(0.2);
    EXPECT_EQ(HeldItem(*enemy), shotgun);
    // Two changes while the first weapon is still on its way.
    controller.ChangeCurrentWeapon(launcher);
    // One frame starts the making of the launcher but doesn't finish it, so the next two changes
    // meet it half way.
    application->Frame();
    controller.ChangeCurrentWeapon(shotgun);
    controller.ChangeCurrentWeapon(launcher);
    Pass(0.2);
    // The last wish counts, however many came before it.
    EXPECT_EQ(HeldItem(*enemy), launcher);
    // The weapons that were given up on the way must not remain as children of the fighter.
    EXPECT_EQ(enemy->GetObject().GetComponentsInChildren<Device>().size(), 1u);
    controller.ChangeCurrentWeapon(0);
    Pass(0.2);
    EXPECT_EQ(HeldItem(*enemy), 0);

    // A fighter who goes while his weapon comes leaves nothing behind, and has it when he is back.
    controller.ChangeCurrentWeapon(shotgun);
    application->Frame();
    // Without a weapon on its way the rest would prove nothing, so the test stops here in that
    // case.
    ASSERT_TRUE(enemy->GetComponent<WeaponAttributeHandler>()->IsEquipmentSpawning());
    enemy->GetObject().SetActive(false);
    Pass(0.2);
    EXPECT_FALSE((enemy->GetValue<VariablesTag, DeviceAttribute>()));
    enemy->GetObject().SetActive(true);
    Pass(0.2);
    EXPECT_EQ(HeldItem(*enemy), shotgun);

    // The player's is the one in his hands, not the one he prefers.
    Get<InventoriesManager>().AddItem(shotgun, 1, {});
    Get<EquipmentsManager>().EquipItem(TypeOf<FakeWeaponAttribute>(), shotgun);
    Pass(0.2);
    EXPECT_EQ(HeldItem(*player), shotgun);
}

TEST_F(FightersTest, KeepTheirWeaponWhenAnotherCannotBeMade) {
    ExpectError("Failed to load addressable asset: sounds/groups/music");
    ExpectError("The slot MainWeaponAttribute can't show its item");
    // Replaces the whole list of devices: Doorbell now points to a sound, which can't be loaded as
    // a weapon, and Thunderjug to a real one. The rifle is no longer listed, but the opponent got
    // his before this and still holds it.
    ReadAuthored(R"({ "_deviceContracts": { "Doorbell": { "_assetReference": "sounds/groups/music" },
                                            "Thunderjug": { "_assetReference": "weapons/launcher" } } })",
                 Get<FactoriesManager>().GetFactory<DevicesFactory>());
    auto& controller = *enemy->GetComponent<EnemyEquipmentController>();
    const auto& hand = *enemy->GetComponent<WeaponAttributeHandler>();
    // Read while the rifle is in his hand, since the last step needs its id again.
    const int32_t rifle = HeldItem(*enemy), launcher = UID::Hash("Thunderjug");

    controller.ChangeCurrentWeapon(UID::Hash("Doorbell"));
    Pass(0.2);
    EXPECT_THAT(log, testing::HasSubstr("Failed to load addressable asset"));
    EXPECT_EQ(HeldItem(*enemy), rifle);
    // A failed change leaves him with the old weapon but not ready, as it is not the one he was
    // told to hold. He must not count as spawning either, since nothing more will arrive.
    EXPECT_FALSE(hand.IsReady());
    EXPECT_FALSE(hand.IsEquipmentSpawning()) << "his turn would wait for ever";

    controller.ChangeCurrentWeapon(launcher);
    Pass(0.2);
    EXPECT_EQ(HeldItem(*enemy), launcher);
    // One failure doesn't block the handler: the next weapon that can be made brings it back to
    // ready.
    EXPECT_TRUE(hand.IsReady());

    // An item without a device, as the rifle is now, leaves the hand empty.
    controller.ChangeCurrentWeapon(rifle);
    Pass(0.2);
    // An item with no device at all is no failure to load, so the launcher goes and is not kept as
    // the rifle was.
    EXPECT_EQ(HeldItem(*enemy), 0);
    EXPECT_FALSE(hand.WeaponObject());
}

}  // namespace
}  // namespace game::Legacy

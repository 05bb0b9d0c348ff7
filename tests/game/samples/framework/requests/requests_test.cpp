/*
 * Puts effects on a unit or its device as requests, and checks what their handlers make of them:
 * rounds spent, damage done, projectiles in the scene and effects left behind. A request on the
 * player is passed to the device he holds, and many results can be read at once, without a frame.
 * Effects that last, such as a shot's or a reload's, block or delay until they are gone. The last
 * test builds a small application of its own from a template.
 */
#include "engine/base/files.h"
#include "game/combat/active_skills_attribute.h"
#include "game/figures/devices/active_skills_handler.h"
#include "game/figures/devices/device_kinds.h"
#include "game/items/item_attributes.h"
#include "game/samples/framework/movement/player_controller.h"
#include "game/samples/framework/requests/device_request_handlers.h"
#include "tests/game/samples/framework/skirmish.h"

namespace game {
namespace {

struct RequestsTest : EmptyYardTest {
    // In the movement tests, where this controller stays enabled, an aimed player fires without
    // being asked. Here the shots have to come from Use, or the rounds could not be counted.
    RequestsTest() { player->GetComponent<PlayerController>()->SetEnabled(false); }

    void Use() { player->AddAttribute<EffectsTag, UseEffectAttribute>(); }
    // The player must hold a device, since Weapon dereferences it. A test that takes the gun from
    // him has to keep its own reference.
    int Rounds() { return Weapon(*player).GetValue<CharacteristicsTag, MagazineCapacityAttribute>(); }
    size_t CountGrenades() { return application->scenes->FindComponents<GrenadeDevice>().size(); }
};

TEST_F(RequestsTest, AGunNeedsATargetAndKeepsItsRate) {
    Use();
    EXPECT_EQ(Rounds(), 10);
    EXPECT_TRUE(Weapon(*player).GetAttributes<EffectsTag>().empty());

    const Unit& enemy = Spawn("Brawler", {0, 0, -4}, false);
    Aim(*player, enemy);
    Use();
    // The first shot's effect stays on the gun for about 0.23 seconds, so this second request is
    // dropped and not queued: one round is gone, and one hit of 12 leaves the enemy 48.
    Use();
    EXPECT_EQ(Rounds(), 9);
    EXPECT_TRUE(player->GetAttributes<EffectsTag>().empty());
    EXPECT_NEAR(PassUntil([&] { return !HasAnyEffect<ShootEffectAttribute>(Weapon(*player)); }), 0.23, 0.02);
    Pass(0.5);
    EXPECT_EQ(Health(enemy).Value(), 60 - 12);
}

TEST_F(RequestsTest, AGunFiresAgainAfterAShotThatFailed) {
    ExpectError("there is no item");
    Aim(*player, Spawn("Brawler", {0, 0, -4}, false));
    Weapon(*player).SetValue<ParametersTag, ItemAttribute>(12345);
    Use();
    // A shot that fails still costs its round but leaves no effect to block the gun. The next one
    // therefore fires without a wait, and 10 rounds become 8.
    Weapon(*player).SetValue<ParametersTag, ItemAttribute>(UID::Hash("SkirmishCarbine"));
    Use();
    EXPECT_EQ(Rounds(), 8);
}

TEST_F(RequestsTest, AGunThatWasUsedWhileItsHandlerWasDisabledIsNotBlocked) {
    Aim(*player, Spawn("Brawler", {0, 0, -4}, false));
    auto& handler = *Weapon(*player).GetComponent<ShootAttributeHandler>();
    handler.SetEnabled(false);
    Use();
    handler.SetEnabled(true);
    // The wait is longer than the gun's 0.23 seconds between shots. The use under the disabled
    // handler cost a round too, hence 8 and not 9.
    Pass(0.3);
    Use();
    EXPECT_EQ(Rounds(), 8);
}

TEST_F(RequestsTest, AShotWithoutAnOwnerFailsAndLeavesNoRequest) {
    Device& gun = Weapon(*player);
    gun.Deactivate();
    // Showing the object directly, instead of calling Activate, leaves the gun active without an
    // owner.
    gun.GetObject().SetActive(true);
    ExpectError("the device has no owner");
    gun.AddAttribute<EffectsTag, ShootEffectAttribute>();
    EXPECT_FALSE(HasAnyEffect<ShootEffectAttribute>(gun));
    EXPECT_EQ(Rounds(), 10);
}

TEST_F(RequestsTest, AClubThatIsPutAwayDuringItsWindUpStrikesNobody) {
    Unit& brawler = Spawn("Brawler", {0, 0, -8});
    // The condition below dereferences the brawler's weapon, so it has to be in hand before the
    // first check.
    Pass(0.1);
    PassUntil([&] { return HasAnyEffect<AttackEffectAttribute>(Weapon(brawler)); });
    brawler.Release();
    Pass(1);
    EXPECT_FALSE(IsHurt(*player));
}

TEST_F(RequestsTest, ASkillThatIsHiddenAndShownInMidThrowThrowsOnce) {
    const Unit& captain = Spawn("Captain", {0, 0, -4}, false);
    auto& grenades = *player->GetObject().GetComponentInChildren<GrenadeDevice>();
    Aim(*player, captain);
    grenades.AddAttribute<EffectsTag, UseEffectAttribute>();
    grenades.Deactivate();
    grenades.Activate(*player);
    // One frame is enough for the throw. No projectile would mean that hiding lost it, and two
    // that showing repeated it.
    application->Frame();
    EXPECT_EQ(application->scenes->FindComponents<Projectile>().size(), 1u);
}

TEST_F(RequestsTest, AReloadTakesItsTimeUnlessTheGunIsPutAway) {
    Device& gun = Weapon(*player);
    gun.SetValue<CharacteristicsTag, MagazineCapacityAttribute>(0);
    player->AddAttribute<EffectsTag, RefreshEffectAttribute>();
    EXPECT_NEAR(PassUntil([&] { return Rounds() == 10; }), 1.3, 0.03);
    EXPECT_FALSE(HasAnyEffect<ReloadEffectAttribute>(gun));

    gun.SetValue<CharacteristicsTag, MagazineCapacityAttribute>(0);
    gun.Refresh();
    // Taking the gun out of the player's hand ends the reload at once with a full magazine,
    // instead of after 1.3 seconds.
    player->SetValue<VariablesTag, DeviceAttribute>(nullptr);
    EXPECT_EQ((gun.GetValue<CharacteristicsTag, MagazineCapacityAttribute>()), 10);
    EXPECT_FALSE(HasAnyEffect<ReloadEffectAttribute>(gun));

    ExpectError("Device does not exist!");
    Use();
    EXPECT_FALSE(HasAnyEffect<UseEffectAttribute>(*player));
}

TEST_F(RequestsTest, AStrikeHitsEverybodyAroundOnceAndLastsOneFrame) {
    const Unit &left = Spawn("Brawler", {-1, 0, -9}, false), &right = Spawn("Brawler", {1, 0, -9}, false);
    // This one stands 3 away from the player and the other two about 1, so the kick reaches only
    // those two and takes 25 of their 60.
    const Unit& far = Spawn("Brawler", {0, 0, -6}, false);
    player->AddAttribute<EffectsTag, AttackEffectAttribute>();
    EXPECT_TRUE(Find("Kick").IsActive());
    application->Frame();
    EXPECT_FALSE(Find("Kick").IsActive());
    EXPECT_FALSE(HasAnyEffect<AttackEffectAttribute>(*player));
    EXPECT_EQ(Health(left).Value(), 35);
    EXPECT_EQ(Health(right).Value(), 35);
    EXPECT_FALSE(IsHurt(far) || IsHurt(*player));
}

TEST_F(RequestsTest, AGrenadeGoesToAnotherEnemyThanTheOneWhoIsFought) {
    const Unit& fought = Spawn("Brawler", {0, 0, -6}, false);
    const auto& thrower = *player->GetObject().GetComponentInChildren<ThrowableSkillUseHandler>();
    Aim(*player, fought);
    ICombatTarget* target = nullptr;
    ASSERT_TRUE(thrower.GetTargetPosition(target));
    EXPECT_EQ(&target->Attributable(), &fought);

    // The new enemy is farther from the player than the fought one, about 7 against 3, so nearness
    // does not explain the choice. The two stand about 4 apart, and the blast spares the fought
    // one.
    const Unit& other = Spawn("Brawler", {1, 0, -2}, false);
    player->AddAttribute<EffectsTag, RefreshEffectAttribute>();
    Pass(2);
    EXPECT_EQ(Health(other).Value(), 60 - 45);
    EXPECT_FALSE(IsHurt(fought));
}

TEST_F(RequestsTest, ASkillThatArrivesAfterItsHandlerWasDisabledIsReleased) {
    auto& handler = *player->GetComponent<ActiveSkillsHandler>();
    handler.SetEnabled(false);
    EXPECT_EQ(CountGrenades(), 0u);
    handler.SetEnabled(true);
    // The handler is switched on, off and on again without a frame between, so a skill asked for
    // by the first enabling can arrive late. One grenade device must remain, not two.
    handler.SetEnabled(false);
    handler.SetEnabled(true);
    Pass(0.1);
    EXPECT_EQ(CountGrenades(), 1u);
    player->GetAttribute<VariablesTag, ActiveSkillsAttribute>()->RemoveValue(UID::Hash("SkirmishGrenades"));
    EXPECT_EQ(CountGrenades(), 0u);
}

TEST_F(RequestsTest, AShotWhoseTargetDiesInMidFlightEndsQuietly) {
    Unit& enemy = Spawn("Brawler", {0, 0, -3}, false);
    Aim(*player, enemy);
    Use();
    // The bullet has 6 to fly and is still in the air after this short pass, so the target dies
    // before the hit.
    Pass(0.05);
    Health(enemy).SetValue(0);
    Pass(1);
    EXPECT_TRUE(application->scenes->FindComponents<Projectile>().empty());
}

TEST(DeviceMarksTest, TheBeamAndTheAimFollowTheirMarks) {
    // Declared before the application, so the folder is deleted after the application is gone.
    const TemporaryFolder content;
    ReplaceFile(content.path / "flashlight.json", R"({
            "name": "Flashlight",
            "components": [
                { "type": "FlashlightDevice" },
                { "type": "FlashlightShineAttributeHandler", "_lightObject": "#Beam" },
                {
                    "type": "AimAttributeHandler", "_weaponTransform": "#Lamp", "_hipShootingPosition": [0, 1, 0],
                    "_aimShootingPosition": [0, 1.5, 0]
                }
            ],
            "children": [ { "name": "Lamp", "children": [ { "name": "Beam", "active": false } ] } ]
        })");
    const Application application{{.data = {}, .content = content.path}};
    SceneObject& object = SceneObject::Instantiate(Content::Load<SceneObject>("flashlight"));
    Device& flashlight = *object.GetComponent<Device>();
    flashlight.Activate(SceneObject::Create("Owner").AddComponent<Unit>());
    // Each use flips the beam, which starts inactive in the template: the first turns it on, the
    // second off.
    for (const bool isOn : {true, false}) {
        flashlight.Use();
        EXPECT_EQ(object.FindBelow("Beam")->IsActive(), isOn);
    }
    flashlight.AddAttribute<EffectsTag, AimEffectAttribute>();
    EXPECT_EQ(object.Find("Lamp")->GetTransform().GetPosition().y, 1.5f);
    flashlight.RemoveAttribute<EffectsTag, AimEffectAttribute>();
    EXPECT_EQ(object.Find("Lamp")->GetTransform().GetPosition().y, 1);
}

}  // namespace
}  // namespace game

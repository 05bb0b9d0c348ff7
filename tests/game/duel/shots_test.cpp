// Whole shots, from the trigger to whoever is hit, across the 200 m of a range.
#include <gmock/gmock.h>

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/layers.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/shots/bullets.h"
#include "game/figures/devices/device.h"
#include "game/figures/devices/devices_factory.h"
#include "game/figures/projectiles/projectile.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/wall_shot.h"
#include "tests/game/duel/duel_test.h"
#include "tests/game/duel/idle_controller.h"
#include "tests/game/duel/test_receiver.h"

namespace game::Legacy {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;

constexpr int CoverLayer = 6;

// A piece of a wall that takes half of the damage.
class TestCover : public Component, public IObjectToHit, public IWallDamageReducer {
    REFLECTED(TestCover, Component, IObjectToHit, IWallDamageReducer)
public:
    void Hit(const RayHit& hit, const vec3& direction, float, float) override {
        // The depth of each hit is kept in order of arrival, so that a test can tell which cover
        // was reached first, and where.
        hits.push_back(hit.point.z);
        push = direction;
    }
    void ActivateCollider(bool activate) override { GetComponent<Collider>()->SetEnabled(activate); }
    HitBodyType BodyType() const override { return HitBodyType::Wall; }
    float DamageReduction() const override { return 0.5f; }
    int32_t WallLevel() const override { return 3; }

    // Shared by all covers and by all tests of the process, which is why the fixture clears it.
    inline static std::vector<float> hits;  // of all of them
    inline static vec3 push;
};
REGISTER(TestCover)

struct ShotsTest : DuelTest {
    // The members below are complete before this body runs, so enemy and health can be used here.
    // The opponent gets a receiver that turns hits into damage, and 100 points of health, from
    // which the tests subtract.
    ShotsTest() {
        TestCover::hits.clear();
        enemy->GetObject().AddComponent<TestReceiver>();
        Pass(0.2);
        health.SetMaxValue(100);
        health.SetValue(100);
        WallFeatureData::Current().wallEnabled = true;
    }

    static void AddCover(float z) {
        SceneObject& object = SceneObject::Create("Cover");
        object.SetLayer(CoverLayer);
        // The box is 0.2 m thick around z, so a shot from the player's side meets it 0.1 m
        // earlier: cover at 120 is hit at 119.9.
        object.AddComponent<BoxCollider>().SetBox({0, 1, z}, {6, 2, 0.2f});
        object.AddComponent<TestCover>();
    }
    // A weapon without chance, and with a damage that no balancing changes.
    Device& Hold(const char* item, float damage = 45) {
        // Spawning is a task whose result is there only once it has run, hence the wait before
        // GetResult.
        Task<Device*> spawn = Get<FactoriesManager>().GetFactory<DevicesFactory>().SpawnDevice(UID::Hash(item));
        Pass(0.1);
        Device& device = *spawn.GetResult();
        device.Activate(*player);
        device.SetValue<CharacteristicsTag, DamageAttribute>(damage);
        device.SetValue<CharacteristicsTag, CriticalChanceAttribute>(0);
        device.SetValue<CharacteristicsTag, SpreadRadiusAttribute>(0);
        return device;
    }
    // Call it after a shot has landed, because the attack is dereferenced as it is found.
    const AttackData& GetLastAttack() const { return *enemy->GetValue<VariablesTag, LastAttackAttribute>(); }
    Ray AtChest() const {
        // The ray starts at z = 5, 1.3 m high, and is worked out anew at each call, so it follows
        // the chest to wherever it is at that moment.
        const vec3 from(0, 1.3f, 5);
        return {from, Normalize(enemy->GetObject().FindBelow("Chest")->GetTransform().ToWorld({0, 0.1f, 0}) - from)};
    }

    // The order of these members matters: they are initialised from top to bottom, gameManager
    // refers to controller, and health is looked up in enemy.
    IdleController controller{*application->container};
    GameManager& gameManager = controller;
    Bullets& bullets = *Create("duel/bullets").GetComponent<Bullets>();
    Unit* player = Create("duel/player").GetComponent<Unit>();
    Unit* enemy = Create("duel/opponent", {0, 0, 200}).GetComponent<Unit>();
    HealthAttribute& health = *enemy->GetAttribute<CharacteristicsTag, HealthAttribute>();
};

TEST_F(ShotsTest, ABulletGoesThroughAllCoverAndIsWeakenedOnce) {
    // The farther cover is created first, so that the order of the hits below can only come from
    // the flight.
    AddCover(190);
    AddCover(120);
    const Ray aim = AtChest();
    const Task<> shot = bullets.Fire(aim, CollectableType::Bullet, {}, &Hold("Woodpecker"), nullptr);
    // The task of a bullet ends long before the bullet arrives: after 0.05 s it is done, yet no
    // cover has been hit.
    Pass(0.05);
    EXPECT_TRUE(shot.IsDone());
    EXPECT_THAT(TestCover::hits, ElementsAre());
    Pass(0.55);
    EXPECT_THAT(TestCover::hits, ElementsAre(FloatNear(119.9f, 0.01f), FloatNear(189.9f, 0.01f)));
    EXPECT_NEAR(TestCover::push.z, 1, 0.001f);
    const vec3 last = gameManager.LastWallHitPoint();
    EXPECT_NEAR(last.z, 189.9f, 0.01f);
    // The point of the aiming ray as far from its origin as the hit is. After about 184.9 m of
    // 1000 the gap of 0.1 m has shrunk to 0.1 * (1 - 0.1849) = 0.0815 m.
    const vec3 looked = aim.origin + aim.direction * glm::distance(aim.origin, last);
    EXPECT_NEAR(looked.y - last.y, 0.0815f, 0.002f) << "it leaves 10 cm low, and meets the ray after 1000 m";
    // Two covers that each took half would leave 11 points of damage instead of 22.
    EXPECT_EQ(health.Value(), 100 - 22);  // half of 45

    bullets.Fire(aim, CollectableType::Bullet, {}, &Hold("Woodpecker"), nullptr).Forget();
    Pass(0.6);
    EXPECT_THAT(TestCover::hits, testing::SizeIs(4)) << "the cover stands in the way of the next bullet, too";
}

TEST_F(ShotsTest, ABulletThatFliesPastTheOpponentRaisesDustBehindHimButNotInTheSky) {
    // Both rays pass the opponent at his side, almost 2 m from the middle. The one into the sky
    // comes first, so that it can't find dust left by the other.
    for (const auto& [height, raisesDust] : {std::pair{12.f, false}, {1.f, true}}) {
        const vec3 eye(0, 6, 5);
        const Ray past{eye, Normalize(vec3(2, height, 212) - eye)};
        bullets.Fire(past, CollectableType::Bullet, {}, &Hold("Woodpecker"), nullptr).Forget();
        Pass(0.7);
        EXPECT_EQ(Scenes::Current().FindObject("Stray hit") != nullptr, raisesDust) << height;
    }
}

TEST_F(ShotsTest, AnIntactBlockOfTheOtherSideWeakensABulletAndAHoleDoesNot) {
    // The block must be gone after the first hit, since the second bullet needs the hole.
    WallTuning::Current().RifleDamage = 3;  // Steel, which takes a quarter, breaks at once.
    WallBuildState steel(WallLayout::Default().SlotCount());
    steel.Set(4, 0, 5);
    const auto build = [&](float z, bool isPlayerWall) -> const BlockWall& {
        auto& wall = SceneObject::Create("Wall").AddComponent<BlockWall>();
        wall.GetTransform().SetPosition({-2.1f, 0, z});
        wall.Build(WallLayout::Default(), steel, isPlayerWall, nullptr);
        return wall;
    };
    // The player's own wall stands 3 m before the muzzle and the other one 2 m before the
    // opponent, so each bullet crosses both.
    const BlockWall &own = build(8, true), &enemys = build(198, false);
    Device& rifle = Hold("Woodpecker", 40);
    // The first bullet loses a quarter of its 40 to the steel and takes 30, which leaves 70. The
    // second goes through the hole and takes all 40, which leaves 30.
    for (const int left : {100 - 30, 100 - 30 - 40}) {
        bullets.RefreshAll();
        bullets.Fire(AtChest(), CollectableType::Bullet, {}, &rifle, nullptr).Forget();
        Pass(1);
        EXPECT_EQ(health.Value(), left);
    }
    // Both bullets went through the player's own wall without breaking a block.
    EXPECT_EQ(own.IntactCount(), std::ssize(own.Blocks()));
    EXPECT_LT(enemys.IntactCount(), own.IntactCount());
}

TEST_F(ShotsTest, TheOpponentsBulletFollowsHisTargetWhateverBecomesOfHisTurn) {
    player->GetObject().AddComponent<TestReceiver>();
    HealthAttribute& playersHealth = *player->GetAttribute<CharacteristicsTag, HealthAttribute>();
    playersHealth.SetMaxValue(100);
    playersHealth.SetValue(100);
    Transform& chest = player->GetObject().FindBelow("Chest")->GetTransform();
    Device& rifle = Hold("Woodpecker");
    // Hold gives the rifle to the player, so it has to be handed over before the opponent fires
    // it.
    rifle.Activate(*enemy);

    Sequences turn;
    // The last argument is the target to follow; the other tests pass nullptr and the shot keeps
    // to its ray. Stopping the turn at once must not stop the bullet.
    turn.Start(bullets.Fire({{0, 1.4f, 195}, -WorldForward}, CollectableType::Bullet, {0, 0.1f}, &rifle, &chest));
    turn.Stop();
    Pass(0.3);
    // The target steps 4 m aside in mid-flight. A bullet that kept to its first line would miss,
    // and the player's health would stay at 100.
    player->GetTransform().SetPosition({4, 0, 0});
    Pass(0.35);
    EXPECT_EQ(playersHealth.Value(), 100 - 45);
    EXPECT_EQ(health.Value(), 100);
}

TEST_F(ShotsTest, EveryShotgunAndLauncherOutdoesTheRifleOfItsRarityInTheOpen) {
    const auto getMeanDamage = [&](const char* weapon, CollectableType cartridge) {
        // A rifle needs one shot; pellets and missiles scatter, so their damage is averaged over
        // 100.
        const int shots = cartridge == CollectableType::Bullet ? 1 : 100;
        const ItemData& card = *Get<ItemsManager>().GetItemData(UID::Hash(weapon));
        // Damage and spread come from the item's own data here, in place of the fixed values of
        // Hold; the critical chance stays 0.
        Device& device = Hold(weapon, card.GetValue<CharacteristicsTag, DamageAttribute>());
        device.SetValue<CharacteristicsTag, SpreadRadiusAttribute>(
            card.GetValue<CharacteristicsTag, SpreadRadiusAttribute>());
        // Health must outlast all 100 shots, or the loss would end at zero and the mean come out
        // too low.
        health.SetMaxValue(100000);
        health.SetValue(100000);
        for (int shot = 0; shot < shots; ++shot) {
            bullets.RefreshAll();
            bullets.Fire(AtChest(), cartridge, {}, &device, nullptr).Forget();
            // Long enough for a missile to land: one fired at 200 m is still in the air after 1.6
            // s and gone after 2.6 s.
            Pass(2.6, 0.1);
        }
        return (100000 - health.Value()) / shots;
    };
    using enum CollectableType;
    // Each row names a weapon, its cartridge, and the rifle that it has to beat.
    const std::tuple<const char*, CollectableType, const char*> pairs[] = {
        {"Peppermill", Shell, "Woodpecker"}, {"Doorbell", Shell, "Kestrel"},       {"Hailstorm", Shell, "Longwatch"},
        {"Stovepipe", Missile, "Kestrel"},   {"Thunderjug", Missile, "Longwatch"}, {"Dragonmaw", Missile, "Sunspear"}};
    for (const auto& [weapon, cartridge, rifle] : pairs) {
        // The rifle is measured first and must do some damage, since anything would beat a rifle
        // that missed.
        const float ofRifle = getMeanDamage(rifle, Bullet);
        EXPECT_GT(ofRifle, 0) << rifle;
        const float mean = getMeanDamage(weapon, cartridge);
        // Puts the mean, cut to a whole number, into the test report, where it can be read even
        // when the test passes.
        RecordProperty(weapon, static_cast<int>(mean));
        EXPECT_GT(mean, ofRifle) << weapon;
    }
}

TEST_F(ShotsTest, AShotHurtsAsMuchWhileThePreviousOneStillFlies) {
    // A box 6 m wide and high on the opponent catches every projectile, so that damage doesn't
    // depend on where each one goes.
    SceneObject& target = SceneObject::Create("Broad chest", &enemy->GetObject());
    target.SetLayer(BodyLayer);
    target.AddComponent<BoxCollider>().SetBox({0, 1, 0}, {6, 6, 2});
    target.AddComponent<HitCollider>();
    health.SetMaxValue(10000);
    const auto getDamage = [&](Device& weapon, CollectableType cartridge, int shots) {
        health.SetValue(10000);
        for (int shot = 0; shot < shots; ++shot) {
            // Shots follow each other after 0.3 s, when a missile is still on its way; the longer
            // wait below lets the last one land.
            bullets.Fire(AtChest(), cartridge, {}, &weapon, nullptr).Forget();
            Pass(0.3);
        }
        Pass(2.6);
        return 10000 - health.Value();
    };
    using enum CollectableType;
    for (const auto& [weapon, cartridge] : {std::pair("Thunderjug", Missile), std::pair("Doorbell", Shell)}) {
        Device& device = Hold(weapon);
        const float damage = getDamage(device, cartridge, 1);
        EXPECT_GT(damage, 0) << weapon;
        // Exactly twice as much: each shot has its own count of damaging hits, and the first
        // doesn't use up the limit of the second.
        EXPECT_EQ(getDamage(device, cartridge, 2), 2 * damage) << weapon;
    }
}

TEST_F(ShotsTest, OnlySomePelletsHurt) {
    AddCover(190);
    AddCover(120);
    bullets.Fire(AtChest(), CollectableType::Shell, {}, &Hold("Doorbell", 30), nullptr).Forget();
    Pass(0.7);
    // All 8 pellets stop at the cover at 120, unlike a rifle's bullet, which would also hit the
    // one at 190.
    EXPECT_THAT(TestCover::hits, testing::SizeIs(8)) << "each of the first cover alone";
    // Three of the eight pellets hurt, each with half of 30, which leaves 55.
    EXPECT_EQ(health.Value(), 100 - 3 * 15);
    // The comparisons are of positions in the log: pellet 7 is named before the first counted hit,
    // and pellet 4 only after the third, when the limit has been reached.
    EXPECT_LT(log.find("projectile=7"), log.find("Shotgun Hits done: 1/3")) << "the last pellet is moved first";
    EXPECT_LT(log.find("Shotgun Hits done: 3/3"), log.find("projectile=4"));
    EXPECT_TRUE((GetLastAttack().ContainAttribute<VariablesTag, ShotgunWeaponAttribute>()));
}

TEST_F(ShotsTest, PelletsDontShineWhileTheyWaitForEachOther) {
    const Ray aim = AtChest();
    bullets.Fire(aim, CollectableType::Shell, {}, &Hold("Doorbell"), nullptr).Forget();
    int framesAtTheEye = 0, framesInFlight = 0;
    for (int frame = 0; frame < 30; ++frame) {
        application->Frame();
        const SceneObject* tracer = Scenes::Current().FindObject("Tracer");
        // A tracer without living particles can't be seen, so such frames count for neither side.
        if (!tracer || tracer->GetComponent<ParticleEffect>()->GetAliveCount() == 0) continue;
        // Picks the counter by depth: the eye is at z = 5, so a tracer before z = 6 is still in
        // the shooter's view.
        ++(tracer->GetTransform().GetPosition().z < aim.origin.z + 1 ? framesAtTheEye : framesInFlight);
    }
    EXPECT_LE(framesAtTheEye, 1) << "or they fill the scope of whoever fires";
    EXPECT_GT(framesInFlight, 10);
}

TEST_F(ShotsTest, AMissileReachesRoundCover) {
    AddCover(198);
    Device& launcher = Hold("Thunderjug", 70);
    // One damaging hit is allowed, though all three missiles reach the cover.
    launcher.SetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>(1);
    bullets.Fire(AtChest(), CollectableType::Missile, {}, &launcher, nullptr).Forget();
    EXPECT_TRUE(bullets.HasPendingMissiles());
    Pass(1.6);
    EXPECT_TRUE(bullets.HasPendingMissiles());
    EXPECT_EQ(health.Value(), 100);
    Pass(1);
    EXPECT_FALSE(bullets.HasPendingMissiles());
    EXPECT_THAT(TestCover::hits, testing::SizeIs(3));
    EXPECT_LT(health.Value(), 100 - 12);
    // Half of 70 is 35, so a single explosion behind cover stays below 36, and it has to take more
    // than 12.
    EXPECT_GT(health.Value(), 100 - 36) << "only one of them hurts, through a wall";
    EXPECT_THAT(log, testing::ContainsRegex("wall=True enemy=False wallDistanceMm=[0-9]+ enemyDistanceMm=-1"));
    EXPECT_THAT(log, testing::ContainsRegex("Explosion hit [A-Za-z]+ hits done 1/1"));
    EXPECT_TRUE((GetLastAttack().ContainAttribute<VariablesTag, RocketWeaponAttribute>()));
}

TEST_F(ShotsTest, ARifleKnowsNoLimitOfHits) {
    Device& rifle = Hold("Woodpecker");
    // With a limit of 0 the rifle still does its full 45, and the log counts the hit as 1/0.
    rifle.SetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>(0);
    bullets.Fire(AtChest(), CollectableType::Bullet, {}, &rifle, nullptr).Forget();
    Pass(0.6);
    EXPECT_EQ(health.Value(), 100 - 45);
    EXPECT_THAT(log, HasSubstr("Sniper Hits done: 1/0"));
}

TEST_F(ShotsTest, MissilesBeyondTheLimitAreCountedButDoNotHurt) {
    SceneObject& target = SceneObject::Create("Broad chest", &enemy->GetObject());
    target.SetLayer(BodyLayer);
    target.AddComponent<BoxCollider>().SetBox({0, 1, 0}, {6, 6, 2});
    target.AddComponent<HitCollider>();
    Device& launcher = Hold("Thunderjug", 70);
    launcher.SetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>(0);
    bullets.Fire(AtChest(), CollectableType::Missile, {}, &launcher, nullptr).Forget();
    Pass(2.6);
    // All three missiles are counted against a limit of 0, yet health stays at 100.
    EXPECT_THAT(log, HasSubstr("Missile Hits done: 3/0"));
    EXPECT_EQ(health.Value(), 100);
}

TEST_F(ShotsTest, AnExplosionHurtsThePartThatItTouchesWhateverHidesIt) {
    // The area reaches the head's wide box first, but the way to the head's position leads through another box.
    SceneObject& head = *enemy->GetObject().FindBelow("Head");
    head.AddComponent<SphereCollider>().SetSphere(vec3(0), 1.5f);
    SceneObject& screen = SceneObject::Create("Screen");
    screen.SetLayer(BodyLayer);
    // The screen stands between the cover at 196 and the opponent at 200. It has no HitCollider of
    // its own, so the damage has to come from the part that the explosion touched, even though the
    // log names the screen.
    screen.AddComponent<BoxCollider>().SetBox({0, 1, 197}, {6, 6, 0.1f});
    AddCover(196);
    Device& launcher = Hold("Thunderjug", 70);
    launcher.SetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>(1);
    bullets.Fire(AtChest(), CollectableType::Missile, {}, &launcher, nullptr).Forget();
    Pass(2.6);
    EXPECT_THAT(log, HasSubstr("Explosion hit Screen hits done 1/1"));
    // The cover leaves 35 of 70. More than that must be lost, which shows that the hit counted as
    // one on the head.
    EXPECT_LT(health.Value(), 100 - 70 / 2) << "a head takes more than the half that the cover leaves";
}

TEST_F(ShotsTest, ANewTurnEndsAllFlightsAndCountsPathsAnew) {
    Device& launcher = Hold("Thunderjug", 70);
    bullets.Fire(AtChest(), CollectableType::Missile, {}, &launcher, nullptr).Forget();
    Pass(0.5);
    // Ends the missiles in mid-flight and starts the numbering of projectiles again at 0.
    bullets.RefreshAll();
    EXPECT_FALSE(bullets.HasPendingMissiles());

    std::vector<int32_t> hits;
    const Subscription onHit =
        bullets.OnTargetHitted.Subscribe([&](int32_t id, const Ray&, Projectile&) { hits.push_back(id); });
    bullets.Fire(AtChest(), CollectableType::Bullet, {}, &Hold("Woodpecker"), nullptr).Forget();
    // Were the old ids still listed as missiles, this bullet would be taken for one of them.
    Pass(0.05);
    EXPECT_FALSE(bullets.HasPendingMissiles()) << "the bullet has the id that a missile had";
    Pass(2);
    // A missile that had survived would have added its own id here and taken more than 45.
    EXPECT_THAT(hits, ElementsAre(0));
    EXPECT_EQ(health.Value(), 100 - 45);
}

}  // namespace
}  // namespace game::Legacy

// Whole shots, from the trigger to whoever is hit, across the 200 m of a range.
#include <gmock/gmock.h>

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/tags.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/shots/bullets.h"
#include "game/items/item_attributes.h"
#include "game/services/factories/devices_factory.h"
#include "game/services/factories/factories_manager.h"
#include "game/units/device.h"
#include "game/walls/wall_feature.h"
#include "game/walls/wall_shot.h"
#include "tests/game/duel/duel_test.h"
#include "tests/game/duel/idle_controller.h"
#include "tests/game/duel/test_receiver.h"

namespace game::Legacy {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

constexpr int CoverLayer = 6;

// A piece of a wall that takes half of the damage.
class TestCover : public Component, public IObjectToHit, public IWallDamageReducer {
    REFLECTED(TestCover, Component, IObjectToHit, IWallDamageReducer)
public:
    void Hit(const RayHit& hit, const vec3& direction, float, float) override {
        hits.push_back(hit.point.z);
        push = direction;
    }
    HitBodyType BodyType() const override { return HitBodyType::Wall; }
    float DamageReduction() const override { return 0.5f; }
    int32_t WallLevel() const override { return 3; }

    inline static std::vector<float> hits;  // of all of them
    inline static vec3 push;
};
REGISTER(TestCover)

struct ShotsTest : DuelTest {
    ShotsTest() {
        TestCover::hits.clear();
        enemy->GetObject().AddComponent<TestReceiver>();
        Pass(0.2);
        health.SetMaxValue(100);
        health.SetValue(100);
        auto feature = Make<WallFeatureData>();
        feature->wallEnabled = true;
        application->container->RegisterObject(feature);
    }

    static void AddCover(float z) {
        SceneObject& object = SceneObject::Create("Cover");
        object.SetLayer(CoverLayer);
        object.AddComponent<BoxCollider>().SetBox({0, 1, z}, {6, 2, 0.2f});
        object.AddComponent<TestCover>();
    }
    // A weapon without chance.
    Device& Hold(const char* item) {
        Task<Device*> spawn = Get<FactoriesManager>().GetFactory<DevicesFactory>().SpawnDevice(UID::Hash(item));
        Pass(0.1);
        Device& device = *spawn.GetResult();
        device.Activate(*player);
        device.SetValue<CharacteristicsTag, CriticalChanceAttribute>(0);
        device.SetValue<CharacteristicsTag, SpreadRadiusAttribute>(0);
        return device;
    }
    Ray AtChest() const {
        const vec3 from(0, 1.3f, 5);
        return {from, Normalize(enemy->GetObject().FindBelow("Chest")->GetTransform().ToWorld({0, 0.1f, 0}) - from)};
    }

    IdleController controller{*application->container};
    GameManager& gameManager = controller;
    Bullets& bullets = *Create("duel/bullets").GetComponent<Bullets>();
    Unit* player = Create("duel/player").GetComponent<Unit>();
    Unit* enemy = Create("duel/opponent", {0, 0, 200}).GetComponent<Unit>();
    HealthAttribute& health = *enemy->GetAttribute<CharacteristicsTag, HealthAttribute>();
};

TEST_F(ShotsTest, ABulletGoesThroughAllCoverAndIsWeakenedOnce) {
    AddCover(190);
    AddCover(120);
    const Ray aim = AtChest();
    const Task<> shot = bullets.Fire(aim, CollectableType::Bullet, {}, &Hold("Woodpecker"), nullptr);
    Pass(0.05);
    EXPECT_TRUE(shot.IsDone());
    EXPECT_THAT(TestCover::hits, ElementsAre());
    Pass(0.55);
    EXPECT_THAT(TestCover::hits, ElementsAre(FloatNear(119.9f, 0.01f), FloatNear(189.9f, 0.01f)));
    EXPECT_NEAR(TestCover::push.z, 1, 0.001f);
    const vec3 last = gameManager.LastWallHitPoint();
    EXPECT_NEAR(last.z, 189.9f, 0.01f);
    EXPECT_LT(glm::distance(last, aim.origin + aim.direction * glm::distance(aim.origin, last)), 0.01f);
    EXPECT_EQ(health.Value(), 100 - 22);  // half of 45
}

TEST_F(ShotsTest, TheOpponentsBulletFollowsHisTargetWhateverBecomesOfHisTurn) {
    player->GetObject().AddComponent<TestReceiver>();
    HealthAttribute& playersHealth = *player->GetAttribute<CharacteristicsTag, HealthAttribute>();
    playersHealth.SetMaxValue(100);
    playersHealth.SetValue(100);
    Transform& chest = player->GetObject().FindBelow("Chest")->GetTransform();
    Device& rifle = Hold("Woodpecker");
    rifle.Activate(*enemy);

    Sequences turn;
    turn.Start(bullets.Fire({{0, 1.4f, 195}, -WorldForward}, CollectableType::Bullet, {0, 0.1f}, &rifle, &chest));
    turn.Stop();
    Pass(0.3);
    player->GetTransform().SetPosition({4, 0, 0});
    Pass(0.35);
    EXPECT_EQ(playersHealth.Value(), 100 - 45);
    EXPECT_EQ(health.Value(), 100);
}

TEST_F(ShotsTest, OnlySomePelletsHurt) {
    AddCover(190);
    AddCover(120);
    bullets.Fire(AtChest(), CollectableType::Shell, {}, &Hold("Doorbell"), nullptr).Forget();
    Pass(0.6);
    EXPECT_THAT(TestCover::hits, testing::SizeIs(8)) << "each of the first cover alone";
    EXPECT_EQ(health.Value(), 100 - 3 * 6);
}

TEST_F(ShotsTest, AMissileReachesRoundCover) {
    AddCover(198);
    Device& launcher = Hold("Thunderjug");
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
    EXPECT_GT(health.Value(), 100 - 31) << "only one of them hurts, through a wall";
}

}  // namespace
}  // namespace game::Legacy

/*
 * Puts a bot that hides from shots into a small sample scene and checks how he moves, what hits do
 * to him, and which effects the ground and a wall show. The fixture starts the game, instantiates
 * the sample and keeps pointers to its components; the tests call those directly and let game time
 * pass in between. Some checks search the shared log, so what an earlier step has written there
 * matters to a later one.
 */
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/samples/old_cover/bot_hiding.h"
#include "game/samples/old_cover/destructible_wall.h"
#include "game/samples/old_cover/wall.h"
#include "game/ui/loading/loading_manager.h"
#include "game/walls/ground.h"
#include "tests/game/game_test.h"

namespace game::Legacy {
namespace {

constexpr std::string_view NoSafePlace = "Нет ни одной безопасной позиции на карте!";

struct OlderHiderTest : GameTest {
    OlderHiderTest() {
        AddAll();
        Start();
        Get<LoadingManager>().ReplaceFirstSet([] {});
        Pass(1);
        sample = &SceneObject::Instantiate(Content::Load<SceneObject>("samples/old_cover"));
        hider = sample->GetComponentInChildren<BotHiding>();
        unit = hider->GetComponent<Unit>();
        Pass(0.2);
    }

    // Returns the length of his way in that time.
    float Watch(double seconds) {
        float way = 0;
        // Adds up the way in steps of 0.1 seconds instead of comparing both ends, so that running
        // to and fro counts: from 0 to 1 and back gives 2, not 0. A way along z adds nothing.
        for (; seconds > 0; seconds -= 0.1) {
            const float before = GetX();
            Pass(0.1);
            way += std::abs(GetX() - before);
        }
        return way;
    }
    float GetX() const { return unit->GetTransform().GetPosition().x; }

    void Hit(float damage, bool knockOut) {
        const auto attack = Make<AttackData>();
        attack->AddAttribute<DynamicsTag, DamageAttribute>(damage, 0.f, damage);
        // Calls the handler directly, so no shot has to fly and meet the collider.
        hider->OnBodyHit(*unit->GetObject().GetComponentInChildren<HitCollider>(), {}, 1, attack, knockOut);
    }

    SceneObject* sample;
    BotHiding* hider;
    Unit* unit;
};

TEST_F(OlderHiderTest, StandsStillWhileThereIsASafePlaceAndRunsAboutWithoutOne) {
    hider->IveBeenShot({1, 0});
    EXPECT_EQ(Watch(3), 0);
    EXPECT_EQ(log.find(NoSafePlace), log.npos);

    // Takes his cover away, which is what turns the standing bot into a running one.
    sample->GetComponentInChildren<Wall>()->GetObject().SetActive(false);
    Pass(3);
    EXPECT_NE(log.find("FullyVisible"), log.npos);
    EXPECT_NE(log.find(NoSafePlace), log.npos);
    EXPECT_GT(Watch(4), 1);

    // In the next turn the fever comes back at once, and he looks for no place any more.
    hider->EndHidingPhase();
    // Stops him and gives him half a second to come to rest, or the way measured next would still
    // contain the end of his run.
    unit->SetMoveDirection(vec2(0), true);
    Pass(0.5);
    EXPECT_LT(Watch(1), 0.01f);
    // The first phase has already logged the message about missing places. Without clearing it the
    // last check would fail.
    log.clear();
    hider->StartHidingPhase();
    EXPECT_GT(Watch(4), 1);
    EXPECT_EQ(log.find(NoSafePlace), log.npos);
}

TEST_F(OlderHiderTest, TakesDamageAndIsKnockedOutOnce) {
    auto& health = *unit->GetAttribute<CharacteristicsTag, HealthAttribute>();
    health.SetMaxValue(20);
    health.SetValue(20);
    std::vector<int32_t> reports;
    // Declared after the vector that its callback writes to, so it is destroyed first.
    const Subscription subscription = hider->GotHit.Subscribe([&](bool, int32_t left) { reports.push_back(left); });

    Hit(7, false);
    EXPECT_EQ(health.Value(), 13);
    EXPECT_EQ(unit->Phase(), UnitPhase::Move);
    Hit(9.4f, true);
    Hit(1, true);
    // 20 - 7 = 13, then 13 - 9.4 = 3.6, which is kept as 4 but reported as 3. The third hit meets
    // a bot who is already down, so it neither costs health nor adds a report. The first hit,
    // without a knock-out, isn't reported either.
    EXPECT_EQ(health.Value(), 4);
    EXPECT_EQ(unit->Phase(), UnitPhase::GotHit);
    EXPECT_EQ(reports, std::vector{3}) << "He reports what is left before any rounding.";
}

TEST_F(OlderHiderTest, WalksToEitherSideAndStops) {
    // The second walk starts where the first one ended, so it leads about 2.5 units the other way.
    for (const float target : {-1.5f, 1.f}) {
        const Task<> walk = hider->MoveTo(target, {0, -1}, 1);
        Pass(4);
        EXPECT_NEAR(GetX(), target, 0.25f);
    }
}

TEST_F(OlderHiderTest, TheGroundShowsItsEffectTowardsTheShooter) {
    RayHit hit;
    hit.point = {1, 0, -2};
    sample->GetComponentInChildren<Ground>()->Hit(hit, {0, -3, 4}, 0.2f, 1);
    Pass(0.1);
    const SceneObject* effect = Scenes::Current().FindObject("Ground hit");
    // Ends the test if there is no effect, since the next lines dereference it.
    ASSERT_TRUE(effect);
    EXPECT_EQ(effect->GetTransform().GetPosition(), hit.point);
    // The shot's direction (0, -3, 4) has length 5, so its unit vector is (0, -0.6, 0.8), and the
    // effect faces the opposite way.
    EXPECT_LT(glm::distance(effect->GetTransform().GetForward(), vec3(0, 0.6f, -0.8f)), 1e-4f);
}

TEST_F(OlderHiderTest, TheWallShowsItsEffectAMetreBeforeTheHit) {
    RayHit hit;
    hit.point = {1, 1, 2};
    sample->GetComponentInChildren<DestructibleWall>()->Hit(hit, WorldForward, 0.2f, 1);
    Pass(0.1);
    const SceneObject* effect = Scenes::Current().FindObject("Brick dust");
    ASSERT_TRUE(effect);
    // One unit back from the hit at z = 2, against the direction of the shot, gives z = 1.
    EXPECT_EQ(effect->GetTransform().GetPosition(), vec3(1, 1, 1));
    EXPECT_LT(glm::distance(effect->GetTransform().GetForward(), -WorldUp), 1e-4f);
}

}  // namespace
}  // namespace game::Legacy

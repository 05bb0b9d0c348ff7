/*
 * Tests projectile flight: straight, ballistic and arc movement, the detectors that sweep for
 * colliders along the way, explosions, and reuse from the pool. The tests assemble kinds of
 * projectile as JSON from movement and detector parts, fire them from a shared container that
 * carries the speed, and mostly follow them frame by frame until they have DeathAttribute. The
 * names of the colliders hit gather in one list, which a test has to clear itself between shots.
 * Distances and counts are worked out for frames of 0.02 seconds.
 */
#include "engine/physics/collider.h"
#include "game/figures/projectiles/collision_detectors.h"
#include "game/figures/projectiles/projectiles_factory.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {
namespace {

constexpr double Frame = 0.02;

// The action is taken by value and so lives in the coroutine until the next frame. What it
// captures by reference has to last as long; Fire runs that frame before it returns.
Task<> InNextFrame(std::function<void()> action) {
    co_await NextFrame();
    action();
}

struct FlightTest : SceneTest {
    static std::string Part(const std::string& type, const std::string& fields = "") {
        return R"({ "type": ")" + type + R"(", "_attributable": "#", "_transform": "#")" +
               (fields.empty() ? "" : ", " + fields) + "}";
    }
    ProjectilesFactory::Contract Kind(const std::string& components, const std::string& more = "") {
        return ProjectilesFactory::Contract(
            Write(R"({ "template": "samples/framework/projectiles/projectile", "components": [)" + components + "]" +
                  more + "}"));
    }
    // The projectile is answered after the frame in which it was fired, before its first step.
    Projectile& Fire(const ProjectilesFactory::Contract& kind, float speed, vec3 target, vec3 start = vec3(0)) {
        application->Frame(Frame);  // A shot that has just died goes back to the pool.
        device->SetValue<CharacteristicsTag, MovementSpeedAttribute>(speed);
        InNextFrame([&] {
            auto& factory = Get<FactoriesManager>().GetFactory<ProjectilesFactory>();
            factory.SpawnProjectile(kind, device.get(), start, target, NoRotation).Forget();
            NoteHits(*FindActive<Projectile>().at(0));
        }).Forget();
        application->Frame(Frame);
        return *FindActive<Projectile>().at(0);
    }
    // One member holds the subscription, so a new one replaces the last and only the latest
    // projectile is recorded. A kind without a detector leaves it unchanged.
    void NoteHits(const Projectile& projectile) {
        if (const auto* detector = projectile.GetComponent<ProjectileCollisionDetector>())
            onHit = detector->OnCollisionDetected.Subscribe(
                [this](const ColliderHit& hit) { hits.push_back(hit.Collider->GetObject().GetName()); });
    }
    // Returns the positions of each frame, the last one being where it died.
    std::vector<vec3> Follow(const Projectile& projectile) {
        std::vector<vec3> way;
        // The limit of 1000 frames, or 20 seconds, ends the loop for a shot that never dies. A
        // projectile that is dead on entry gives an empty list, on which back() and GetApex may
        // not be used.
        while (!projectile.ContainAttribute<EffectsTag, DeathAttribute>() && way.size() < 1000) {
            application->Frame(Frame);
            way.push_back(projectile.GetTransform().GetPosition());
        }
        return way;
    }
    static float GetApex(const std::vector<vec3>& way) { return std::ranges::max(way, {}, &vec3::y).y; }
    static void AddBox(const std::string& name, vec3 position, int layer = 0) {
        SceneObject& box = SceneObject::Create(name);
        box.SetLayer(layer);
        box.GetTransform().SetPosition(position);
        box.AddComponent<BoxCollider>().SetBox(vec3(0), vec3(0.2f));
    }
    std::set<std::string> GetThingsHit() const { return {hits.begin(), hits.end()}; }

    const std::shared_ptr<AttributableContainer> device = Make<AttributableContainer>();
    std::vector<std::string> hits;  // the names of what was hit
    Subscription onHit;
};

TEST_F(FlightTest, AStraightShotDiesAtItsRangeAndFliesAsFarAgainFromThePool) {
    const auto kind = Kind(Part("ProjectileMovementController", R"("_maxDistance": 5)"));
    const Projectile& first = Fire(kind, 10, {100, 0, 0});
    // A step is 10 * 0.02 = 0.2, so the shot dies somewhere from 5 to 5.2; 5.1 with a tolerance of
    // 0.11 covers that.
    EXPECT_TRUE(IsNear(Follow(first).back(), {5.1f, 0, 0}, 0.11f));
    EXPECT_TRUE(IsNear(first.GetTransform().GetForward(), WorldRight));
    EXPECT_FALSE(first.isPooled);
    application->Frame(Frame);
    EXPECT_TRUE(first.isPooled);

    const Projectile& second = Fire(kind, 10, {0, 0, 1});
    EXPECT_EQ(&second, &first);
    Pass(2 * Frame, Frame);
    EXPECT_TRUE(IsNear(second.GetTransform().GetForward(), WorldForward)) << "the last flight doesn't turn it";
    EXPECT_TRUE(IsNear(Follow(second).back(), {0, 0, 5.1f}, 0.11f));
}

TEST_F(FlightTest, ABallisticShotPassesItsTargetOnTheChosenArcOrDiesWithAnError) {
    constexpr vec3 Target{0, 0, 8};
    // At speed 10 with gravity 9.81, reaching 8 units needs sin 2a = 9.81 * 8 / 100 = 0.785, so a
    // is about 25.9 or 64.1 degrees. The height, 100 * (sin a)^2 / 19.62, is then 0.97 or 4.13.
    for (const auto& [priority, apex] : {std::pair("Low", 0.97f), std::pair("High", 4.13f)}) {
        const auto way =
            Follow(Fire(Kind(Part("ProjectileBallisticMovementController",
                                  R"("_maxDistance": 14, "_anglePriority": ")" + std::string(priority) + '"')),
                        10, Target));
        EXPECT_NEAR(GetApex(way), apex, 0.12f) << priority;
        EXPECT_TRUE(std::ranges::any_of(way, [&](vec3 at) { return glm::distance(at, Target) < 0.2f; })) << priority;
    }
    ExpectError("Unable launch projectile with specified characteristics.");
    // Speed 5 reaches at most 25 / 9.81, about 2.5 units, which is short of 8, so no angle exists
    // and the shot dies at once.
    EXPECT_LE(Follow(Fire(Kind(Part("ProjectileBallisticMovementController")), 5, Target)).size(), 2u);
}

TEST_F(FlightTest, AnArcEndsAtItsTargetOrAtWhatItHits) {
    const auto kind = Kind(Part("ProjectileArcMovementController", R"("_height": 2, "_collisionDetector": "#")") + "," +
                           Part("ProjectileSpherecastCollisionDetector", R"("_bulletRadius": 0.1)"));
    const auto way = Follow(Fire(kind, 5, {10, 0, 0}));
    EXPECT_NEAR(way.size() * Frame, 2, 4 * Frame);
    EXPECT_NEAR(GetApex(way), 2, 0.01f);
    EXPECT_TRUE(IsNear(way.back(), {10, 0, 0}, 0.07f));

    EXPECT_TRUE(IsNear(Follow(Fire(kind, 5, {0, 3, 0})).back(), {0, 3, 0})) << "straight up takes no time";
    EXPECT_TRUE(IsNear(Follow(Fire(kind, 0, vec3(0))).back(), vec3(0)));
    AddBox("Bird", {5, 2, 0});
    EXPECT_TRUE(IsNear(Follow(Fire(kind, 5, {10, 0, 0})).back(), {4.8f, 2, 0}, 0.2f));
}

TEST_F(FlightTest, EachDetectorFindsWhatLiesInItsSweep) {
    AddBox("First", {0, 0, 3});
    AddBox("Second", {0, 0, 3.5f});
    AddBox("Beside", {0.5f, 0, 0.4f});
    AddBox("Other layer", {0, 0, 2}, 6);
    // Mask 1 admits layer 0 only, which leaves out the box on layer 6. Beside lies about 51
    // degrees off the axis (0.5 across, 0.4 ahead), outside the 30 degree cone. The wide sweep
    // meets it first, so without _detectAllCollisions nothing behind it is found.
    const struct {
        const char *type, *fields;
        std::set<std::string> hit;
    } cases[] = {
        {"Raycast", R"("_detectAllCollisions": false)", {"First"}},
        {"Raycast", R"("_detectAllCollisions": true)", {"First", "Second"}},
        {"Raycast", R"("_maxDistance": 2)", {}},
        {"Spherecast", R"("_detectAllCollisions": true)", {"Beside", "First", "Second"}},
        {"SpherecastAngle", R"("_detectAllCollisions": true, "_angle": 30)", {"First", "Second"}},
        {"SpherecastAngle", R"("_angle": 30)", {}},  // Its first hit lies outside the cone.
    };
    for (const auto& [type, fields, hit] : cases) {
        // The list is shared between shots. At speed 300 a step is 6 units, more than the range of
        // 5.
        hits.clear();
        // It covers the whole way in one step.
        Follow(Fire(Kind(Part("ProjectileMovementController", R"("_maxDistance": 5)") + "," +
                         Part("Projectile" + std::string(type) + "CollisionDetector",
                              R"("_detectionMask": 1, )" + std::string(fields))),
                    300, {0, 0, 1}));
        EXPECT_EQ(GetThingsHit(), hit) << type << ' ' << fields;
    }
}

TEST_F(FlightTest, TheSweepBeginsBehindTheMuzzleAndASlowShotReportsAgain) {
    const auto kind = Kind(Part("ProjectileMovementController", R"("_maxDistance": 4)") + "," +
                           Part("ProjectileRaycastCollisionDetector"));
    AddBox("Behind", {0, 0, -0.25f});
    Projectile& shot = Fire(kind, 0, {0, 0, 1});
    EXPECT_EQ(GetThingsHit(), std::set<std::string>{"Behind"});
    shot.Release();

    // The box's face stays within the sweep for the radius at both ends, and for the 15 remembered steps.
    AddBox("Ahead", {10, 0, 2});
    hits.clear();
    // At speed 1 a step is 0.02, so one unit of contact gives 50 reports, and 15 more make 65. The
    // shot is fired at x = 10, clear of the box left at x = 0.
    Follow(Fire(kind, 1, {10, 0, 1}, {10, 0, 0}));
    EXPECT_NEAR(hits.size(), 1 / Frame + 15, 1);
}

TEST_F(FlightTest, AnExplosionHitsWhatIsInItsConeAndNotBehindCover) {
    // The blast is at (0, 0, 5) and faces along z. Masks 512 and 64 are layers 9 and 6. The edge
    // box lies at 45 degrees and the outside one at about 67. Hidden, offset by (1, 0, 1.4), has
    // Cover at (0.5, 0, 0.7), exactly half-way on its line.
    AddBox("Ahead", {0, 0, 6}, 9);
    AddBox("At the edge", {-1, 0, 6}, 9);
    AddBox("Outside the cone", {1.2f, 0, 5.5f}, 9);
    AddBox("Hidden", {1, 0, 6.4f}, 9);
    AddBox("Cover", {0.5f, 0, 5.7f}, 6);
    const std::string blast =
        Kind(R"({ "type": "SphereCollider", "isTrigger": true, "radius": 2 },)" + Part("ProjectileMovementController") +
             "," + Part("ProjectileColliderAngleCollisionDetector", R"("_collider": "#",
                                        "_detectAllCollisions": true, "_detectionMask": 512, "_obstaclesMask": 64)"))
            .GetAssetReference()
            .GetName();
    const auto grenade = Kind(Part("ProjectileArcMovementController") + R"(,
        { "type": "ProjectileExplousionSpawnHandler", "_projectileContainer": "#",
          "_projectileContract": { "_assetReference": ")" +
                              blast + "\" } }");
    device->SetValue<CharacteristicsTag, DamageAttribute>(7);
    Follow(Fire(grenade, 10, {0, 0, 5}));

    const Projectile& explosion = *FindActive<Projectile>().back();
    EXPECT_TRUE(IsNear(explosion.GetTransform().GetPosition(), {0, 0, 5}));
    EXPECT_EQ((explosion.GetValue<CharacteristicsTag, DamageAttribute>()), 7);
    // Fire found no detector on the grenade, so the explosion has to be listened to separately,
    // before its frames run.
    NoteHits(explosion);
    Pass(0.2, Frame);
    EXPECT_EQ(hits, (std::vector<std::string>{"Ahead", "At the edge"}));
}

TEST_F(FlightTest, AShotThatIsPutAwayByItsHitStartsAfreshWithItsTrail) {
    const auto kind = Kind(Part("ProjectileMovementController", R"("_maxDistance": 4)") + "," +
                               Part("ProjectileRaycastCollisionDetector") +
                               R"(, { "type": "MissileTrailHandler", "_missileTrailTemplate": "#Trail" })",
                           R"(, "children": [ { "name": "Trail" } ])");
    AddBox("Wall", {0, 0, 1});
    Projectile& shot = Fire(kind, 100, {0, 0, 1});
    const SceneObject& trail = *shot.GetObject().Find("Trail");
    // This replaces the subscription made by Fire, so the wall isn't written to hits. The shot is
    // released from inside its own hit report, and the trail must be hidden before that.
    onHit = shot.GetComponent<ProjectileCollisionDetector>()->OnCollisionDetected.Subscribe([&](const ColliderHit&) {
        shot.AddAttribute<EffectsTag, ShotDoHitAttribute>();
        EXPECT_FALSE(trail.IsActive());
        shot.Release();
    });
    Pass(0.1, Frame);
    ASSERT_TRUE(shot.isPooled);
    EXPECT_TRUE(shot.GetAttributes<EffectsTag>().empty());

    // Starts at z = 2, beyond the wall at z = 1. A sweep from the last flight's position would
    // cross the wall and be recorded, since Fire subscribes again. The range of 4 takes the shot
    // to z = 6.
    Fire(kind, 100, {0, 0, 3}, {0, 0, 2});
    EXPECT_TRUE(trail.IsActive());
    EXPECT_TRUE(IsNear(Follow(shot).back(), {0, 0, 6}));
    EXPECT_TRUE(hits.empty()) << "it doesn't sweep from where it was in its last flight";
}

}  // namespace
}  // namespace game

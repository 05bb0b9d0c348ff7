/*
 * Checks how much of a shot's damage the crossed walls let through, and which blast and shooter a
 * hit is counted for. Plain structs play the walls and the player, while the projectiles are
 * components of scene objects. Results are read back from static state, WallDamageReduction after
 * a multiplier and WallHitContext after Begin, so each expectation must come before the next such
 * call.
 */
#include "game/walls/wall_shot.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attack.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/projectiles/projectile.h"
#include "game/wall_meta/wall_feature.h"

namespace game {
namespace {

struct Cover : IObjectToHit {
    void Hit(const RayHit&, const vec3&, float, float) override {}
    HitBodyType BodyType() const override { return HitBodyType::Wall; }
};
// Cover has the same body type but no reduction to offer, so the two together show that being a
// wall isn't enough to weaken a shot.
struct Block : Cover, IWallDamageReducer {
    Block(float reduction, int32_t level) : reduction(reduction), level(level) {}
    float DamageReduction() const override { return reduction; }
    int32_t WallLevel() const override { return level; }
    float reduction;
    int32_t level;
};

struct Fighter : AttributableContainer, ICombatTarget {
    REFLECTED(Fighter, AttributableContainer, ICombatTarget)
public:
    IAttributable& Attributable() const override { return const_cast<Fighter&>(*this); }
    // There is no transform to refer to, so a test that comes to need one stops here at once.
    Transform& GetTransform() const override { std::abort(); }
    vec3 CenterPosition() const override { return vec3(0); }
    float Radius() const override { return 0; }
    int Priority() const override { return 0; }
};
REGISTER(Fighter)

struct WallShotTest : testing::Test {
    // Must stay above the feature, which is taken from this application's container: members are
    // initialised in the order of their declaration.
    Application application{{}};
    WallFeatureData& feature = application.container->GetOrRegister<WallFeatureData>();
    Cover barricade;
    Block weak{0.2f, 1}, strong{0.5f, 4}, broken{0, 2};

    WallShotTest() { feature.wallEnabled = true; }
};

TEST_F(WallShotTest, TheStrongestCoverAloneTakesItsPart) {
    // Reductions neither add up nor multiply: 0.2 and 0.5 leave 0.5 of the damage, not 0.3 or 0.4.
    // The level 4 belongs to that same strongest wall, though it stands third in the list.
    const struct {
        std::vector<IObjectToHit*> crossed;
        float multiplier;
        int32_t level;
    } cases[] = {{{}, 1, 0},
                 {{&barricade}, 1, 0},
                 {{&weak, &barricade, &strong, &broken}, 0.5f, 4},
                 {{&broken, &weak}, 0.8f, 1}};
    for (const auto& [crossed, multiplier, level] : cases) {
        EXPECT_FLOAT_EQ(WallShot::DamageMultiplier(crossed), multiplier);
        EXPECT_FLOAT_EQ(WallDamageReduction::LastReduction(), 1 - multiplier);
        // Without a reduction the level isn't compared, so the zeros in the first two rows are
        // never checked.
        if (multiplier < 1) EXPECT_EQ(WallDamageReduction::LastLevel(), level);
    }
    EXPECT_FLOAT_EQ(WallShot::DamageMultiplierSingle(&strong), 0.5f);
    EXPECT_FLOAT_EQ(WallShot::DamageMultiplierSingle(&barricade), 1);
    EXPECT_FLOAT_EQ(WallShot::DamageMultiplierSingle(nullptr), 1);

    feature.wallEnabled = false;
    EXPECT_EQ(WallShot::DamageMultiplier({&strong}), 1);
    EXPECT_EQ(WallShot::DamageMultiplierSingle(&strong), 1);
}

TEST_F(WallShotTest, KnowsWhoShootsAndWhichPelletsBelongTogether) {
    const auto player = Make<Fighter>();
    player->AddAttribute<ParametersTag, PlayerTypeAttribute>();
    auto& bullet = SceneObject::Create("Bullet").AddComponent<Projectile>();
    bullet.GetOrAddAttribute<VariablesTag, AttackerAttribute>().SetValue(player.get());
    // The pellets get no attacker, so their shooter doesn't count as the player below.
    auto& first = SceneObject::Create("Pellet").AddComponent<Projectile>();
    auto& second = SceneObject::Create("Pellet").AddComponent<Projectile>();

    const int32_t blast = WallHitContext::BeginBlast();
    WallShot::TagPellet(&first, blast);
    WallShot::TagPellet(&second, blast);
    WallShot::Begin(&first, WallWeapon::Shotgun);
    EXPECT_EQ(WallHitContext::BlastId(), blast);
    EXPECT_FALSE(WallHitContext::ShooterIsPlayer());
    EXPECT_TRUE(WallHitContext::TryConsumeChunkRoll(blast));

    WallShot::Begin(&bullet, WallWeapon::Rifle);
    EXPECT_TRUE(WallHitContext::ShooterIsPlayer());
    const int32_t shot = WallHitContext::BlastId();
    EXPECT_NE(shot, blast);

    WallShot::Begin(&second, WallWeapon::Shotgun);
    EXPECT_EQ(WallHitContext::BlastId(), blast) << "the pellet arrives after another shot";
    // The first pellet has used up the only roll of this blast, and the rifle shot in between
    // doesn't bring it back.
    EXPECT_FALSE(WallHitContext::TryConsumeChunkRoll(blast));
    WallShot::Begin(nullptr, WallWeapon::Rocket);
    EXPECT_NE(WallHitContext::BlastId(), shot) << "no shot has the number of an earlier one";
}

}  // namespace
}  // namespace game

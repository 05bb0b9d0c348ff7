// What lies about in the scene of a duel that nobody leads.
#include <gmock/gmock.h>

#include <map>

#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/shots/collectable.h"
#include "game/duel/shots/collectables.h"
#include "game/duel/turns/magazine.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/loading/scene_loading.h"
#include "tests/game/duel/duel_test.h"

namespace game::Legacy {
namespace {

using enum CollectableType;
using testing::AllOf;
using testing::Ge;
using testing::Le;

// Loads the duel's scene with its Controller switched off, so pickups appear only when a test
// calls for them and no turn interferes. Player and magazines are looked up in the still inactive
// scene; the constructor then activates it and fills the player's health.
struct PickupsTest : DuelTest {
    PickupsTest() {
        // This must come before the activation, or the Controller would begin to lead the duel.
        duel.Find("Controller")->SetActive(false);
        duel.SetActive(true);
        Pass(0.5);
        health.SetMaxValue(100);
        health.SetValue(100);
    }

    std::vector<Collectable*> GetPickups() const {
        auto pickups = collectables.GetObject().GetComponentsInChildren<Collectable>();
        // Pickups that were taken can still hang below the collectables for a while, so they are
        // sorted out by their state.
        std::erase_if(pickups, [](const Collectable* pickup) { return pickup->IsPickedUp(); });
        return pickups;
    }
    // How many of each there were at most in one of many turns.
    std::map<CollectableType, int> SpawnOften() {
        std::map<CollectableType, int> most;
        for (int turn = 0; turn < 100; ++turn) {
            collectables.RefreshPlayerCollectables();
            std::map<CollectableType, int> counts;
            for (const Collectable* pickup : GetPickups()) ++counts[pickup->Type()];
            EXPECT_LE(counts[Bullet] + counts[Shell] + counts[Missile], 6);
            // Reading counts with [] above has entered a zero for kinds that were absent. They are
            // skipped, so that a kind that never came is missing from the result, as the
            // comparison and contains expect.
            for (const auto& [type, count] : counts)
                if (count > 0) most[type] = std::max(most[type], count);
        }
        return most;
    }
    // Lets the player run into something of this kind.
    void PickUp(CollectableType type) {
        // What a turn brings is left to chance, so turns are refreshed until the wanted kind is
        // there.
        for (int turn = 0; turn < 100; ++turn) {
            collectables.RefreshPlayerCollectables();
            for (const Collectable* pickup : GetPickups())
                if (pickup->Type() == type) {
                    const float x = pickup->GetTransform().GetPosition().x;
                    player.GetTransform().SetPosition({x, 0, 0});
                    Pass(0.1);
                    // Pickups lie at least 1.2 from the middle, so back at 0 the player touches
                    // nothing while the two seconds pass.
                    player.GetTransform().SetPosition({0, 0, 0});
                    return Pass(2);
                }
        }
        ADD_FAILURE() << "there was none";
    }

    // Must be declared before the scene: the initializer below puts SceneLoading on it and
    // registers that before anything is instantiated.
    SceneObject noScene;
    SceneObject& duel = [this]() -> SceneObject& {
        application->container->RegisterExternal(noScene.AddComponent<SceneLoading>());  // the result asks for it
        return SceneObject::InstantiateInactive(Content::Load<SceneObject>("scenes/duel"));
    }();
    Collectables& collectables = *duel.Find("Collectables")->GetComponent<Collectables>();
    Unit& player = *duel.Find("Player")->GetComponent<Unit>();
    HealthAttribute& health = *player.GetAttribute<CharacteristicsTag, HealthAttribute>();
    Magazine& magazine = *duel.FindBelow("Player magazine")->GetComponent<Magazine>();
    Magazine& enemyMagazine = *duel.FindBelow("Enemy magazine")->GetComponent<Magazine>();
};

TEST_F(PickupsTest, AreWhatThePlayerCanUse) {
    using Counts = std::map<CollectableType, int>;
    const Counts atFirst = SpawnOften();
    // These are the highest counts of single turns, not the contents of one: a turn has eight
    // pickups, six bullets and two of money in either kind. At full health neither Heart nor Pill
    // appears.
    EXPECT_EQ(atFirst, (Counts{{Bullet, 6}, {Money1, 2}, {Money2, 2}}));
    for (const Collectable* pickup : GetPickups())
        EXPECT_THAT(std::abs(pickup->GetTransform().GetPosition().x), AllOf(Ge(1.2f), Le(6.6f)));

    // The two tokens bring Shell and Missile into play, and the health of 50 brings Heart and
    // Pill. The limit of six cartridges in SpawnOften still holds for all three kinds together.
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    Get<TokensManager>().RegisterToken(Constants::GetRocketTokenId);
    health.SetValue(50);
    const Counts later = SpawnOften();
    for (const CollectableType single : {Heart, Pill}) EXPECT_EQ(later.at(single), 1);
    for (const CollectableType heavy : {Shell, Missile}) EXPECT_EQ(later.at(heavy), 2);
    EXPECT_FALSE(later.contains(Hard)) << "gems come after some victories";
}

TEST_F(PickupsTest, AreTheirsWhoRunIntoThem) {
    PickUp(Bullet);
    EXPECT_EQ(magazine.GetNextBullet(), Bullet);
    EXPECT_EQ(magazine.Count(), 1);
    // Eight lay there and one was taken.
    EXPECT_EQ(GetPickups().size(), 7u);

    PickUp(Money2);
    EXPECT_THAT(collectables.MoneyPickedUp(), AllOf(Ge(8), Le(12)));
    health.SetValue(50);
    PickUp(Pill);
    // The pill heals 15, from 50 to 65, and the token counts the health gained, not the number of
    // pills.
    EXPECT_EQ(health.Value(), 65);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::HealHP), 15);

    player.SetPhase(UnitPhase::GotHit);
    PickUp(Bullet);
    // The one bullet is still the first; a player in the phase GotHit passes over pickups without
    // taking them.
    EXPECT_EQ(magazine.Count(), 1) << "he fell over it";
}

TEST_F(PickupsTest, AreNotForTheOpponent) {
    collectables.RefreshPlayerCollectables();
    duel.Find("Opponent")->GetTransform().SetPosition({GetPickups()[0]->GetTransform().GetPosition().x, 0, 0});
    Pass(0.1);
    EXPECT_EQ(GetPickups().size(), 8u);
}

TEST_F(PickupsTest, AreSeenAlsoWhereOneHasJustVanished) {
    collectables.RefreshPlayerCollectables();
    for (const Collectable* pickup : GetPickups()) {
        player.GetTransform().SetPosition({pickup->GetTransform().GetPosition().x, 0, 0});
        // The steps are short and the next refresh follows at once, so new pickups come while the
        // old ones have only just been taken. A second later their models must have full size all
        // the same.
        Pass(0.04);
    }
    player.GetTransform().SetPosition({0, 0, 0});
    collectables.RefreshPlayerCollectables();
    Pass(1);
    for (const Collectable* pickup : GetPickups())
        EXPECT_EQ(pickup->GetObject().Find("Model")->GetTransform().GetLocalScale(), vec3(1));
}

TEST_F(PickupsTest, GiveTheOpponentHisCartridges) {
    enemyMagazine.SetBullet(Bullet);
    collectables.SetEnemyAmmoStart();
    EXPECT_EQ(enemyMagazine.Count(), 1) << "the first round is one bullet against one";
    for (int turn = 0; turn < 30; ++turn) collectables.SetEnemyAmmoRound();
    // Thirty rounds leave three cartridges, not thirty-one, so they don't pile up from round to
    // round.
    EXPECT_EQ(enemyMagazine.Count(), 3) << "one more comes with each turn";
    for (; enemyMagazine.Count() > 0; enemyMagazine.RemoveBullet()) EXPECT_EQ(enemyMagazine.GetNextBullet(), Bullet);
}

}  // namespace
}  // namespace game::Legacy

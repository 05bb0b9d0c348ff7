/*
 * Units of the skirmish sample are created, killed, revived and reused here in an empty yard, to
 * check who is present afterwards and when. They come from a spawn point added to the camp banner,
 * from the Spawn helper or straight from the units factory. A death is made by setting health to
 * 0; simulated time then moves on through Pass and PassUntil, whose result is compared with the
 * expected seconds. Units are reused, so a unit that has been put away shows as inactive rather
 * than destroyed.
 */
#include "game/combat/unit_attributes.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/inventories/inventory.h"
#include "game/samples/framework/spawning/unit_spawn_point.h"
#include "tests/game/samples/framework/skirmish.h"

namespace game {
namespace {

using SpawningTest = EmptyYardTest;

TEST_F(SpawningTest, APointRespawnsAfterADeathUnlessItIsDisabledBefore) {
    auto& point = AddTo<UnitSpawnPoint>(
        Find("Camp banner"), R"({ "_unitToSpawn": "Musketeer", "_isRespawnable": true, "_respawnTime": 5 })");
    // Making the unit takes some time, so the point has nothing to show right after it is added.
    PassUntil([&] { return point.SpawnedUnit(); });
    EXPECT_EQ((point.SpawnedUnit()->GetValue<ParametersTag, UnitAttribute>().Id()), UID::Hash("Musketeer"));
    EXPECT_LT(glm::distance(Position(*point.SpawnedUnit()), point.GetTransform().GetPosition()), 0.1f);

    Health(*point.SpawnedUnit()).SetValue(0);
    EXPECT_NEAR(PassUntil([&] { return point.SpawnedUnit(); }), 5, 0.05);
    Health(*point.SpawnedUnit()).SetValue(0);
    Pass(2);
    point.SetEnabled(false);
    // 2 + 4 = 6 seconds have passed since the death, more than the respawn time of 5, so a
    // countdown that ran on while the point was disabled would have produced a unit by now.
    Pass(4);
    EXPECT_FALSE(point.SpawnedUnit());
    point.SetEnabled(true);
    // Enabling fills the place at once instead of waiting out the 3 seconds that were left.
    EXPECT_LT(PassUntil([&] { return point.SpawnedUnit(); }), 0.05);
}

TEST_F(SpawningTest, APointThatIsEnabledAgainHasOneUnitAndHearsOfItsDeath) {
    const auto count = [&] { return application->scenes->FindComponents<Unit>().size(); };
    // The scene may hold units already, so the later check is relative to this count.
    const size_t before = count();
    auto& point = AddTo<UnitSpawnPoint>(
        Find("Camp banner"), R"({ "_unitToSpawn": "Musketeer", "_isRespawnable": true, "_respawnTime": 1 })");
    const auto enableAgain = [&] {
        point.SetEnabled(false);
        point.SetEnabled(true);
        Pass(0.2);
    };
    enableAgain();  // while the first one is still being made
    const Ref<Unit> first = point.SpawnedUnit();
    enableAgain();
    // Two rounds of disabling and enabling, one during the making and one with a living unit, must
    // add one unit in total and keep the same one.
    EXPECT_EQ(count(), before + 1);
    EXPECT_EQ(point.SpawnedUnit(), first.Get());
    Health(*first).SetValue(0);
    PassUntil([&] { return point.SpawnedUnit(); });

    point.SpawnedUnit()->Release();
    enableAgain();
    EXPECT_TRUE(point.SpawnedUnit()) << "one that was put away without dying leaves the place free";
}

TEST_F(SpawningTest, AUnitThatLivesAgainIsNotPutAway) {
    Unit& unit = Spawn("Captain", {0, 0, 8}, false);  // The dead are put away after 3 seconds.
    const auto die = [&] { Health(unit).SetValue(0); };
    // Living again takes both steps: the death mark goes and health is filled.
    const auto live = [&] {
        unit.RemoveAttribute<EffectsTag, DeathAttribute>();
        Health(unit).SetValue(100);
    };
    die();
    Pass(2);
    live();
    // The first death is now 4 seconds old, past the limit of 3, so the unit stays only if its
    // revival cancelled the putting away.
    Pass(2);
    EXPECT_TRUE(unit.GetObject().IsActive());
    die();
    Pass(1);
    live();
    die();
    // The latest death is 2.5 seconds old but the one before it 3.5, so the wait must count from
    // the latest. One more second brings it to 3.5 and the unit goes.
    Pass(2.5);
    EXPECT_TRUE(unit.GetObject().IsActive());
    Pass(1);
    EXPECT_FALSE(unit.GetObject().IsActive());
}

TEST_F(SpawningTest, ADeadUnitThatIsHiddenAndUsedAgainAtOnceStays) {
    Unit& dead = Spawn("Captain", {0, 0, 8}, false);
    Health(dead).SetValue(0);
    Pass(1);
    dead.GetObject().SetActive(false);
    const Unit& next = Spawn("Captain", {0, 0, 8}, false);
    // The rest proves something only if the pool hands out the very object that was just hidden,
    // with its first death still recent.
    ASSERT_EQ(&next, &dead);
    Pass(0.1);
    EXPECT_TRUE(next.GetObject().IsActive());
}

TEST_F(SpawningTest, AKindWithoutATemplateGivesNoUnitAndAnUnknownOneFails) {
    auto& factory = Get<FactoriesManager>().GetFactory<UnitsFactory>();
    EXPECT_FALSE(factory.SpawnUnit(UID::Hash("Player"), vec3(0), NoRotation).GetResult());
    EXPECT_THROW(factory.SpawnUnit(0, vec3(0), NoRotation).GetResult(), std::invalid_argument);
}

TEST_F(SpawningTest, TheRewardOfTheDeadFliesIntoTheSamplesOwnInventory) {
    const std::string before = Get<InventoriesManager>().CapturePurchaseState();
    Health(Spawn("Captain", {0, 0, -5}, false)).SetValue(0);
    // The reward needs time to reach the purse.
    Pass(2);
    EXPECT_EQ(Find("Purse").GetComponent<Inventory>()->GetItemAmount(UID::Hash("SkirmishCoin")), 10);
    EXPECT_EQ(Get<InventoriesManager>().CapturePurchaseState(), before) << "the player's own save has nothing of it";
}

TEST_F(SpawningTest, EnemiesWearRandomOutfitsThatAddNoHealthAndTheCaptainHisOwn) {
    const auto getOutfit = [](const Unit& unit) {
        return unit.GetObject().Find("Body")->GetComponent<IAttributable>();
    };
    std::set<int32_t> hairs;
    for (const float x : {-3.f, -2.f, -1.f, 1.f, 2.f, 3.f}) {
        const Unit& unit = Spawn("Brawler", {x, 0, 8}, false);
        Pass(0.1);
        for (const auto& slot : getOutfit(unit)->GetAttributes<EquipmentsTag, EquipmentAttribute>())
            EXPECT_NE(slot->Value().Id(), 0);
        hairs.insert(getOutfit(unit)->GetValue<EquipmentsTag, HairAttribute>());
        EXPECT_EQ(Health(unit).MaxValue(), 60);
    }
    // Outfits are drawn at random and may repeat, so two different hairs among the six brawlers
    // are enough.
    EXPECT_GT(hairs.size(), 1u);
    const Unit& captain = Spawn("Captain", {0, 0, 8}, false);
    Pass(0.1);
    EXPECT_EQ((getOutfit(captain)->GetValue<EquipmentsTag, HairAttribute>().Id()), UID::Hash("Crown"));
}

}  // namespace
}  // namespace game

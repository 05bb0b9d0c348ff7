#include "game/combat/unit_attributes.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/units/spawning/unit_spawn_point.h"
#include "tests/game/units/skirmish.h"

namespace game {
namespace {

using SpawningTest = EmptyYardTest;

TEST_F(SpawningTest, APointRespawnsAfterADeathUnlessItIsDisabledBefore) {
    auto& point = AddTo<UnitSpawnPoint>(
        Find("Camp banner"), R"({ "_unitToSpawn": "Musketeer", "_isRespawnable": true, "_respawnTime": 5 })");
    PassUntil([&] { return point.SpawnedUnit(); });
    EXPECT_EQ((point.SpawnedUnit()->GetValue<ParametersTag, UnitAttribute>().Id()), UID::Hash("Musketeer"));
    EXPECT_LT(glm::distance(Position(*point.SpawnedUnit()), point.GetTransform().GetPosition()), 0.1f);

    Health(*point.SpawnedUnit()).SetValue(0);
    EXPECT_NEAR(PassUntil([&] { return point.SpawnedUnit(); }), 5, 0.05);
    Health(*point.SpawnedUnit()).SetValue(0);
    Pass(2);
    point.SetEnabled(false);
    Pass(4);
    EXPECT_FALSE(point.SpawnedUnit());
    point.SetEnabled(true);
    EXPECT_LT(PassUntil([&] { return point.SpawnedUnit(); }), 0.05);
}

TEST_F(SpawningTest, ADeadUnitThatIsHiddenAndUsedAgainAtOnceStays) {
    Unit& dead = Spawn("Captain", {0, 0, 8}, false);
    Health(dead).SetValue(0);
    Pass(1);
    dead.GetObject().SetActive(false);
    const Unit& next = Spawn("Captain", {0, 0, 8}, false);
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
    Health(Spawn("Captain", {0, 0, -5}, false)).SetValue(0);
    Pass(2);
    const auto& inventories = Get<InventoriesManager>();
    EXPECT_EQ(inventories.GetItemAmount(UID::Hash("Skirmish"), UID::Hash("SkirmishCoin")), 10);
    EXPECT_EQ(inventories.GetItemAmount(UID::Hash("SkirmishCoin")), 0);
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
    EXPECT_GT(hairs.size(), 1u);
    const Unit& captain = Spawn("Captain", {0, 0, 8}, false);
    Pass(0.1);
    EXPECT_EQ((getOutfit(captain)->GetValue<EquipmentsTag, HairAttribute>().Id()), UID::Hash("Crown"));
}

}  // namespace
}  // namespace game

/*
 * Lets the skirmish sample run for a long time and cuts it off at awkward moments, to show that
 * neither leaves objects or memory behind. The long test fights for four simulated minutes until
 * the pools are full, takes its measurements, fights for six more and compares. Meanwhile it keeps
 * its own account of dropped coins, against which the player's purse is checked.
 */
#include "tests/game/samples/framework/skirmish.h"

#include <malloc.h>

#include "engine/navigation/nav_mesh.h"
#include "engine/ui/label.h"
#include "game/combat/unit_attributes.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/inventories/inventory.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards.h"
#include "game/samples/framework/spawning/unit_spawn_point.h"

namespace game {
namespace {

TEST_F(SkirmishTest, TenMinutesOfFightingLeaveObjectsAndHeapLevelAndMakeNoGold) {
    // Two enemies more than the sample has.
    for (const char* kind : {"Musketeer", "Captain"})
        AddTo<UnitSpawnPoint>(
            Find("Camp banner"),
            (R"({ "_isRespawnable": true, "_respawnTime": 3, "_unitToSpawn": ")" + std::string(kind) + "\" }").c_str());
    int32_t dropped = 0;
    // Holds the units whose death has been counted, so that a body seen in several polls counts
    // once.
    std::set<const Unit*> dead;
    const auto noteDrops = [&] {
        // A unit without the death effect leaves the set, so that its next death counts again
        // after a respawn. The insertion succeeds just at the first sight of a death, and then the
        // reward of that kind of unit is added.
        for (const Unit* unit : application->scenes->FindComponents<Unit>()) {
            if (!HasAnyEffect<DeathAttribute>(*unit)) {
                dead.erase(unit);
            } else if (dead.insert(unit).second) {
                const UnitData* kind =
                    Get<UnitsManager>().GetUnitData(unit->GetValue<ParametersTag, UnitAttribute>().Id());
                const auto reward = kind->GetValue<StaticsTag, RewardAttribute>();
                if (reward) dropped += Cast<ItemReward>(reward.get())->Amount();
            }
        }
    };
    // The player runs from corner to corner, so that he meets everybody and collects what they drop.
    const auto fight = [&](int minutes) {
        // A leg is 20 parts of half a second, so six legs make a minute.
        for (int leg = 0; leg < minutes * 6; ++leg) {
            // The legs 0 to 3 lead to (-2, 7), (5, 7), (-2, -8) and (5, -8), and then it starts
            // over.
            player->GetComponent<NavMeshAgent>()->SetDestination({leg % 2 ? 5 : -2, 0, leg % 4 < 2 ? 7 : -8});
            for (int part = 0; part < 20; ++part) {
                Pass(0.5, 1.0 / 30);
                noteDrops();
            }
        }
    };
    const auto countObjects = [this] {
        // Inactive objects count too, or pooled ones that pile up unused would go unnoticed.
        return application->scenes->FindComponents<Component>(Inactive::Include).size();
    };
    const auto countDefeated = [this] { return std::stoi(Find("Defeated/Amount").GetComponent<Label>()->GetText()); };

    fight(4);  // The pools fill.
    const size_t objects = countObjects(), heap = mallinfo2().uordblks;
    const int defeated = countDefeated();
    fight(6);
    EXPECT_GT(countDefeated(), defeated + 60);
    // Leaves room for chance, as another number of enemies or effects may be there at this moment.
    // From 2000 components it may rise to 2059.
    EXPECT_LT(countObjects(), objects * 1.03);
    EXPECT_LT(mallinfo2().uordblks, heap + 300'000);
    const int32_t coins = Find("Purse").GetComponent<Inventory>()->GetItemAmount(UID::Hash("SkirmishCoin"));
    EXPECT_GT(coins, dropped / 2);
    // More coins than were dropped would mean that some were made from nothing. Fewer are fine, as
    // he may not reach them all.
    EXPECT_LE(coins, dropped);
}

TEST_F(SkirmishTest, ASceneThatEndsInMidFightLeavesNothingBehind) {
    // Each round cuts off a fresh scene at another moment, from its first frames to the middle of
    // the fight.
    for (const double seconds : {0.02, 1.5, 2.3, 3.1, 4.4}) {
        Pass(seconds);
        Scenes& scenes = *application->scenes;
        scenes.Unload(scenes.GetActive());
        // Gives delayed work of the ended scene time to run, so that it would show itself if it
        // touched or created anything.
        Pass(4);
        EXPECT_TRUE(scenes.FindComponents<AttributableSceneObjectInstance>(Inactive::Include).empty());
        EXPECT_TRUE(Navigation::Current().agents.empty());
        scenes.SetActive(scenes.Load(Content::Load<SceneObject>("samples/skirmish")));
    }
}

}  // namespace
}  // namespace game

#include "tests/game/units/skirmish.h"

#include <malloc.h>

#include "engine/navigation/nav_mesh.h"
#include "engine/ui/label.h"

namespace game {
namespace {

TEST_F(SkirmishTest, TenMinutesOfFightingLeaveObjectsAndHeapLevel) {
    // The player runs from corner to corner, so that he meets everybody and collects what they drop.
    const auto fight = [this](int minutes) {
        for (int leg = 0; leg < minutes * 6; ++leg) {
            player->GetComponent<NavMeshAgent>()->SetDestination({leg % 2 ? 5 : -2, 0, leg % 4 < 2 ? 7 : -8});
            Pass(10, 1.0 / 30);
        }
    };
    const auto countObjects = [this] {
        return application->scenes->FindComponents<Component>(Inactive::Include).size();
    };
    const auto countDefeated = [this] { return std::stoi(Find("Defeated/Amount").GetComponent<Label>()->GetText()); };

    fight(4);  // The pools fill.
    const size_t objects = countObjects(), heap = mallinfo2().uordblks;
    const int defeated = countDefeated();
    fight(6);
    EXPECT_GT(countDefeated(), defeated + 60);
    EXPECT_LT(countObjects(), objects * 1.03);
    EXPECT_LT(mallinfo2().uordblks, heap + 300'000);
}

TEST_F(SkirmishTest, ASceneThatEndsInMidFightLeavesNothingBehind) {
    for (const double seconds : {0.02, 1.5, 2.3, 3.1, 4.4}) {
        Pass(seconds);
        Scenes& scenes = *application->scenes;
        scenes.Unload(scenes.GetActive());
        Pass(4);
        EXPECT_TRUE(scenes.FindComponents<AttributableSceneObjectInstance>(Inactive::Include).empty());
        EXPECT_TRUE(Navigation::Current().agents.empty());
        scenes.SetActive(scenes.Load(Content::Load<SceneObject>("samples/skirmish")));
    }
}

}  // namespace
}  // namespace game

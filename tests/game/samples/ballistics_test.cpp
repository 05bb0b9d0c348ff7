/*
 * Runs the ballistics sample, which keeps spawning figures in a loop, and looks for anything left
 * over. The main measure is the number of components in all scenes, compared between equal moments
 * of the loop or before and after a scene. Other tests break a cycle on purpose and let one dummy
 * die many times to see that it is whole again afterwards.
 */
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "game/figures/ragdolls/dismemberment_controller.h"
#include "game/samples/framework/unit.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {
namespace {

using BallisticsTest = SceneTest;

// Inactive components count too, so objects that were merely switched off and piled up would be
// noticed.
size_t CountComponents() { return Scenes::Current().FindComponents<Component>(Inactive::Include).size(); }

TEST_F(BallisticsTest, CyclesLeaveNothingBehindAndEnablingAgainStartsNoSecondLoop) {
    SceneObject& range = Place(R"({ "template": "samples/ballistics" })");
    // One round of the loop lasts 8 seconds and 3 frames of 1/60 second, 8.05 in all. Both counts
    // are taken 7.5 seconds into a round, where the same objects should be alive.
    constexpr double Cycle = 8 + 3 / 60.0;
    Pass(2 * Cycle + 7.5);
    const size_t early = CountComponents();
    Pass(3 * Cycle);
    EXPECT_LE(CountComponents(), early);

    SceneObject& driver = *range.Find("Figures");
    // Switching off and on at once must replace the running loop. A second loop beside it would
    // leave more than 3 active units.
    driver.SetActive(false);
    driver.SetActive(true);
    Pass(Cycle + 2);
    EXPECT_EQ(FindActive<Unit>().size(), 3u);
    driver.SetActive(false);
    Pass(Cycle);
    EXPECT_TRUE(FindActive<Unit>().empty());
}

TEST_F(BallisticsTest, ASceneThatEndsInMidFlightTakesEverythingWithIt) {
    const size_t before = CountComponents();
    for (const double seconds : {0.2, 1.2, 2.4}) {
        Scene& scene = Scenes::Current().Load(Content::Load<SceneObject>("samples/ballistics"));
        Scenes::Current().SetActive(scene);
        Pass(seconds);
        Scenes::Current().Unload(scene);
        // Longer than one round of 8.05 seconds, so work still waiting from the unloaded scene
        // would have shown itself.
        Pass(9);
        EXPECT_EQ(CountComponents(), before) << seconds;
    }
}

TEST_F(BallisticsTest, ACycleThatFailsStillReleasesItsTarget) {
    const std::string unitWithoutCenter = Write(R"({ "components": [ { "type": "Unit" } ] })");
    ExpectError("an empty reference is used");
    Place(R"({ "components": [ { "type": "SampleRagdollsController", "_samples": [
        { "DestroyablePoint": "#", "UnitContract": { "_assetReference": ")" +
          unitWithoutCenter + R"(" } } ] } ] })");
    Pass(1);
    // The unit was created before the cycle failed. It still exists but is inactive, so it was
    // given back and not left standing in the scene.
    EXPECT_EQ(Scenes::Current().FindComponents<Unit>(Inactive::Include).size(), 1u);
    EXPECT_TRUE(FindActive<Unit>().empty());
}

TEST_F(BallisticsTest, TheDummyShowsOneVariantWhosePiecesFlyAndIsWholeWhenItIsUsedAgain) {
    SceneObject& dummy = Place(R"({ "template": "samples/ballistics/figures/dummy" })");
    const SceneObject &ragdoll = *dummy.Find("Ragdoll"), &pieces = *dummy.Find("Loose pieces");
    // How many loose pieces belong to each look of the ragdoll. The expected count depends on the
    // variant that each death happens to pick.
    const Map<std::string, size_t> piecesOfViews{{"Intact", 0}, {"Headless", 1}, {"Armless", 4}, {"Trunk", 5}};
    std::set<std::string> seen;
    for (int life = 0; life < 30; ++life) {
        dummy.GetComponent<Unit>()->AddAttribute<EffectsTag, DeathAttribute>();
        const std::string view = ragdoll.GetComponentInChildren<Renderer>()->GetObject().GetName();
        seen.insert(view);
        const auto flying = pieces.GetComponentsInChildren<Rigidbody>();
        EXPECT_EQ(flying.size(), *piecesOfViews.Find(view));
        // Checked without letting time pass: the pieces must start high up and already moving
        // upwards.
        for (const Rigidbody* piece : flying)
            EXPECT_TRUE(piece->GetVelocity().y > 1 && piece->GetTransform().GetPosition().y > 1) << view;
        // Imitates reuse: the unit is switched off, loses its death mark while inactive and is
        // switched on again.
        dummy.SetActive(false);
        dummy.GetComponent<Unit>()->RemoveAttribute<EffectsTag, DeathAttribute>();
        dummy.SetActive(true);
        EXPECT_TRUE(ragdoll.Find("Intact")->IsActiveSelf() && !pieces.IsActive());
    }
    EXPECT_EQ(seen.size(), piecesOfViews.size());
}

}  // namespace
}  // namespace game

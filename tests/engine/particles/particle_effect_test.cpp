/*
 * Plays particle effects in fixed frames of 0.05 seconds and checks how many particles live, where
 * they are and how they are drawn. Fields are set first, Play starts the effect, and frames move
 * it on. Counts come from the effect itself, while places and sizes are read back from the
 * triangles it builds for a camera. Expected counts follow from rate, bursts and lifetime, with
 * some room for the frame in which a particle appears or dies.
 */
#include "engine/particles/particle_effect.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/particles/ui_particles.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

struct ParticleEffectTest : testing::Test {
    ParticleEffect& Add(SceneObject* parent = nullptr) {
        ParticleEffect& effect = SceneObject::Create("effect", parent).AddComponent<ParticleEffect>();
        // Lets a test set the fields before it starts the effect with Play.
        effect.playsAtOnce = false;
        return effect;
    }
    void Wait(float seconds) {
        // Rounded, since a product such as 0.45f * 20 may fall just below 9 and would then change
        // the number of frames.
        for (int i = 0; i < std::lround(seconds * 20); ++i) application.Frame(0.05);
    }
    // Where its particles are, in the order in which they appeared.
    std::vector<vec3> GetPlaces(ParticleEffect& effect) {
        const MeshData& data = effect.GetTriangles({}).GetData();
        std::vector<vec3> places;
        // Each particle is a square of four vertices, and the middle between the opposite corners
        // 0 and 2 is its place.
        for (size_t i = 0; i < data.positions.size(); i += 4)
            places.push_back((data.positions[i] + data.positions[i + 2]) * 0.5f);
        return places;
    }

    Application application{{}};
};

TEST_F(ParticleEffectTest, EmitsAndEnds) {
    ParticleEffect& effect = Add();
    effect.delay = 0.5f;
    effect.duration = 0.5f;
    effect.rate = 20;
    effect.bursts = {{0, vec2(10)}, {0.4f, vec2(5)}};
    effect.lifetime = vec2(0.3f);
    effect.Play();
    EXPECT_TRUE(effect.IsPlaying());

    // Each wait adds to the ones before, and the delay takes the first 0.5. At 0.75 the effect is
    // 0.25 old: the burst of 10 and about 20 * 0.25 from the rate. At 0.95 the first burst has
    // outlived its 0.3, which leaves the second burst of 5 and 20 * 0.3 = 6. At 1.45 the last ones
    // are gone.
    const std::pair<float, int> table[] = {{0.45f, 0}, {0.1f, 10}, {0.2f, 10 + 4}, {0.2f, 5 + 6}, {0.5f, 0}};
    for (const auto& [seconds, count] : table) {
        Wait(seconds);
        EXPECT_NEAR(effect.GetAliveCount(), count, 1) << "at " << effect.GetTime();
    }
    EXPECT_FALSE(effect.IsPlaying());
    EXPECT_FLOAT_EQ(effect.GetTime(), effect.duration);
}

TEST_F(ParticleEffectTest, PlaysAndStopsWithWhatIsBelow) {
    ParticleEffect& effect = Add();
    ParticleEffect& below = Add(&effect.GetObject());
    effect.loops = below.loops = true;
    effect.rate = below.rate = 20;
    effect.Play();
    Wait(2.5f);
    // The count includes the effect below: 20 a second for one second, twice.
    EXPECT_NEAR(effect.GetAliveCount(), 40, 2);  // each lives for a second

    effect.Stop();
    Wait(0.5f);
    // Stop ends the emission of both but lets living particles finish. Half a second later half of
    // the 20 remain, and the effect counts as playing until the last one is gone.
    EXPECT_NEAR(below.GetAliveCount(), 10, 1);
    EXPECT_TRUE(effect.IsPlaying());
    Wait(0.6f);
    EXPECT_FALSE(effect.IsPlaying());

    effect.Play();
    Wait(0.5f);
    effect.StopAndClear();
    EXPECT_EQ(effect.GetAliveCount(), 0);
    EXPECT_FALSE(below.IsPlaying());
}

TEST_F(ParticleEffectTest, LeavesAnEvenTrail) {
    ParticleEffect& effect = Add();
    effect.speed = vec2(0);
    effect.rate = 60;
    effect.Play();
    for (int i = 0; i < 10; ++i) {
        // 60 a second make 3 for each frame, and the object moves 3 units in it. They must be
        // spread along the way, 1 apart, and not dropped in a heap where the frame ends.
        effect.GetTransform().SetPosition({i * 3.f, 0, 0});
        application.Frame(0.05);
    }
    const std::vector<vec3> places = GetPlaces(effect);
    ASSERT_GE(places.size(), 25u);
    for (size_t i = 1; i < places.size(); ++i) EXPECT_NEAR(places[i].x - places[i - 1].x, 1, 0.05f);

    // Outside the world the particles belong to the object, so even those emitted before the move
    // to -7 go there with it.
    effect.inWorld = false;
    effect.StopAndClear();
    effect.Play();
    application.Frame(0.05);
    effect.GetTransform().SetPosition({-7, 0, 0});
    application.Frame(0.05);
    for (const vec3& place : GetPlaces(effect)) EXPECT_FLOAT_EQ(place.x, -7);
}

TEST_F(ParticleEffectTest, GrowsWithItsObjectAndFalls) {
    ParticleEffect& effect = Add();
    effect.bursts = {{0, vec2(1)}};
    effect.speed = vec2(2);
    effect.gravity = 1;
    effect.GetTransform().SetLocalScale(vec3(3));
    effect.Play();
    application.Frame(0.05);  // seen where it begins
    EXPECT_EQ(GetPlaces(effect).at(0), vec3(0));
    Wait(0.5f);
    const vec3 place = GetPlaces(effect).at(0);
    // The scale enlarges the flight too: 2 * 3 * 0.5 seconds = 3 forward. The fall is half of 1 *
    // 0.5 * 0.5 = 0.125, times 3, so a gravity of 1 means one unit per second squared.
    EXPECT_NEAR(place.z, 3, 0.01f);
    EXPECT_NEAR(place.y, -3 * 0.125f, 0.05f);
    EXPECT_TRUE(effect.GetBounds().Contains(place));
}

TEST_F(ParticleEffectTest, MayBeSeenFromAfar) {
    ParticleEffect& effect = Add();
    effect.bursts = {{0, vec2(1)}};
    effect.speed = vec2(0);
    effect.turn = vec2(0);
    effect.size = vec2(0.1f);
    effect.sizeAfar = 0.01f;
    effect.Play();
    application.Frame(0.05);
    // sizeAfar is the smallest size as a share of the distance. At 5 that is 0.05, less than the
    // real 0.1, which stays; at 200 it is 2, which wins.
    for (const auto& [distance, size] : {std::pair(5.f, 0.1f), std::pair(200.f, 2.f)}) {
        const auto& corners = effect.GetTriangles({.position = {0, 0, -distance}}).GetData().positions;
        EXPECT_NEAR(glm::distance(corners[0], corners[1]), size, 0.001f);
    }
}

// More sparks must not change who wins.
TEST_F(ParticleEffectTest, LeavesTheGamesChanceAlone) {
    // A twin from the same seed. If the effect drew even one number from the application's
    // generator or its shuffles, the next bits of the two would differ.
    Random untouched(application.settings.seed);
    ParticleEffect& effect = Add();
    effect.rate = 100;
    effect.Play();
    Wait(0.5f);
    EXPECT_EQ(application.random->Bits(), untouched.Bits());
    EXPECT_EQ(application.random->shuffles.Bits(), untouched.shuffles.Bits());
}

TEST_F(ParticleEffectTest, ShowsOnACanvas) {
    SceneObject& screen = SceneObject::Create("screen");
    screen.ReplaceTransform<RectTransform>();
    screen.AddComponent<Canvas>();
    SceneObject& star = SceneObject::Create("star", &screen);
    star.ReplaceTransform<RectTransform>();
    ParticleEffect& effect = star.AddComponent<ParticleEffect>();
    effect.bursts = {{0, vec2(3)}};
    effect.speed = vec2(0);
    effect.size = vec2(20);
    // Without a turn the corners lie straight, so a particle of size 20 reaches from (-10, -10) to
    // (10, 10) about the star's origin.
    effect.turn = vec2(0);
    const UiParticles& shown = star.AddComponent<UiParticles>();
    effect.Play();
    application.Frame(0.05);
    EXPECT_TRUE(effect.isHidden);  // from cameras
    const auto& vertices = shown.GetPicture().GetVertices();
    // Three particles of four vertices each.
    ASSERT_EQ(vertices.size(), 12u);
    EXPECT_NEAR(glm::distance(vertices[0].position, vec2(-10)), 0, 0.01f);
    EXPECT_NEAR(glm::distance(vertices[2].position, vec2(10)), 0, 0.01f);
}

}  // namespace
}  // namespace engine

/*
 * Times the processor's share of drawing a duel built from the game's own content, once for each
 * of six arenas. The setup loads arena, fighters and dust, adds a wall of 700 shapes and a camera,
 * and runs a few frames with the real driver. Then the driver is silenced, and each timed pass
 * turns the camera, moves the fighters, touches the wall's mesh and draws.
 */
#include <benchmark/benchmark.h>

#include "bench_suite/game/silent_driver.h"
#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/device/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/render/mesh_shape.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/space/rotation.h"
#include "game/services/events/events_manager.h"
#include "game/services/scene_data/data_manager.h"

namespace engine {
namespace {

// An arena with two fighters who move, sparks that fly, and the wall of one fighter changed in every frame. The
// camera sways, so that other pieces of the scenery come into view all the time.
void draw_duel_cpu(benchmark::State& state, const std::string& arena) {
    Application application({.data = {}, .content = "content"});
    Window window({.title = "bench", .size = {540, 960}, .inMemory = true});
    application.screen = window.GetScreen();
    Graphics& graphics = *application.graphics;
    graphics.Open();

    // Both services are registered before the arena is instantiated, because its components may
    // ask for them as soon as they exist.
    application.container->Register<game::EventsManager>();  // The arena listens for the player's aiming.
    application.container->Register<game::DataManager>();
    SceneObject::Instantiate(Content::Load<SceneObject>("arenas/" + arena));
    std::vector<Transform*> fighters;
    for (const float z : {0.f, 200.f}) {
        SceneObject& fighter = SceneObject::Instantiate(Content::Load<SceneObject>("figures/fighter"));
        fighter.GetTransform().SetPosition({0, 0, z});
        fighters.push_back(&fighter.GetTransform());
    }
    SceneObject::Instantiate(Content::Load<SceneObject>("effects/brick_dust")).GetTransform().SetPosition({0, 1, 5});

    Mesh blocks;
    // The copies all lie in one place, as only the amount of geometry matters.
    for (int i = 0; i < 700; ++i) blocks.Edit().Append(MeshShape{}.Build(), mat4(1));
    MeshRenderer& wall = SceneObject::Create("wall").AddComponent<MeshRenderer>();
    wall.SetMesh(&blocks);
    wall.SetSharedMaterial(&Content::Load<Material>("materials/plain"));
    wall.GetTransform().SetPosition({0, 0, 3});

    SceneObject& camera = SceneObject::Create("Main Camera");
    camera.AddComponent<Camera>();
    camera.GetTransform().SetPositionAndRotation({0, 4.2f, -15.6f}, Euler(8, 0, 0));
    // These frames run before the driver is silenced, so what is set up on first use is done for
    // real and outside the time.
    for (int i = 0; i < 5; ++i) application.Frame();
    const SilentDriver silence;
    float phase = 0;
    for (auto _ : state) {
        // The camera turns up to 5 degrees to each side. The phase grows by 0.1 a frame, so a full
        // swing takes about 63 frames, and the first one turns it by 5 * sin(0.1), about half a
        // degree.
        camera.GetTransform().SetRotation(Euler(8, 5 * std::sin(phase += 0.1f), 0));
        for (Transform* fighter : fighters) fighter->SetLocalPosition(fighter->GetLocalPosition() + vec3(0.001f, 0, 0));
        // Nothing is altered, but asking for the editable data makes the mesh count as changed.
        blocks.Edit();
        graphics.DrawFrame();
    }
    graphics.Close();
}
// The last argument becomes part of the content path, here "arenas/yard", and the middle one part
// of the name in the results.
BENCHMARK_CAPTURE(draw_duel_cpu, yard, "yard")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(draw_duel_cpu, desert, "desert")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(draw_duel_cpu, peak, "peak")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(draw_duel_cpu, harbour, "harbour")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(draw_duel_cpu, wood, "wood")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(draw_duel_cpu, storm, "storm")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine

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

namespace engine {
namespace {

// An arena with two fighters who move, sparks that fly, and the wall of one fighter changed in every frame.
void draw_duel_cpu(benchmark::State& state) {
    Application application({.data = {}, .content = "content"});
    Window window({.title = "bench", .size = {540, 960}, .inMemory = true});
    application.screen = window.GetScreen();
    Graphics& graphics = *application.graphics;
    graphics.Open();

    application.container->Register<game::EventsManager>();  // The arena listens for the player's aiming.
    SceneObject::Instantiate(Content::Load<SceneObject>("arenas/yard"));
    std::vector<Transform*> fighters;
    for (const float z : {0.f, 200.f}) {
        SceneObject& fighter = SceneObject::Instantiate(Content::Load<SceneObject>("figures/fighter"));
        fighter.GetTransform().SetPosition({0, 0, z});
        fighters.push_back(&fighter.GetTransform());
    }
    SceneObject::Instantiate(Content::Load<SceneObject>("effects/brick_dust")).GetTransform().SetPosition({0, 1, 5});

    Mesh blocks;
    for (int i = 0; i < 700; ++i) blocks.Edit().Append(MeshShape{}.Build(), mat4(1));
    MeshRenderer& wall = SceneObject::Create("wall").AddComponent<MeshRenderer>();
    wall.SetMesh(&blocks);
    wall.SetSharedMaterial(&Content::Load<Material>("materials/plain"));
    wall.GetTransform().SetPosition({0, 0, 3});

    SceneObject& camera = SceneObject::Create("Main Camera");
    camera.AddComponent<Camera>();
    camera.GetTransform().SetPositionAndRotation({0, 4.2f, -15.6f}, Euler(8, 0, 0));
    for (int i = 0; i < 5; ++i) application.Frame();
    const SilentDriver silence;
    for (auto _ : state) {
        for (Transform* fighter : fighters) fighter->SetLocalPosition(fighter->GetLocalPosition() + vec3(0.001f, 0, 0));
        blocks.Edit();
        graphics.DrawFrame();
    }
    graphics.Close();
}
BENCHMARK(draw_duel_cpu)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine

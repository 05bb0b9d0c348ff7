#include <benchmark/benchmark.h>

#include "engine/animation/animator.h"
#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// A running fighter whose 16 hit boxes are where they look to be: the next ray meets them there.
void pose_figure(benchmark::State& state) {
    Application application({.data = {}, .content = "content"});
    SceneObject& figure = SceneObject::Instantiate(Content::Load<SceneObject>("figures/physical"));
    Animator& animator = *figure.GetComponent<Animator>();
    animator.SetFloat("Speed", 1);
    for (auto _ : state) {
        animator.Advance(1 / 60.f);
        benchmark::DoNotOptimize(PhysicsWorld::Current().RayCast({vec3(0, 1, -9), WorldForward}));
    }
}
BENCHMARK(pose_figure)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine

/*
 * Measures one step of a skeleton's animation together with the first ray cast after it. The setup
 * gives the bones box colliders and lets an animator play a single running animation. Each
 * iteration then advances the figure by 1/60 s and casts a ray from in front of it.
 */
#include <benchmark/benchmark.h>

#include "engine/animation/animator.h"
#include "engine/animation/figure_animation.h"
#include "engine/application.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "tests/engine/animation/test_figure.h"

namespace engine {
namespace {

// A running figure whose 16 hit boxes are where they look to be: the next ray meets them there.
void pose_figure(benchmark::State& state) {
    Application application{{}};
    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject& hips = MakeTestSkeleton(figure);
    // Index 0 is the hips, which are at hand already; the other bones are found below them by
    // name. The neck gets no box.
    for (int i = 0; i < FigureBones; ++i)
        if (const auto bone = FigureBone(i); bone != FigureBone::Neck)
            (i ? hips.FindBelow(GetName(bone)) : &hips)->AddComponent<BoxCollider>().SetBox(vec3(0), vec3(0.2f));

    FigureAnimation running;
    running.SetSkeleton(figure);
    running.stride.value = 1;
    AnimatorController controller;
    Fill(controller, running);
    Animator& animator = figure.AddComponent<Animator>();
    animator.SetController(&controller);
    for (auto _ : state) {
        animator.Advance(1 / 60.f);
        benchmark::DoNotOptimize(PhysicsWorld::Current().RayCast({vec3(0, 1, -9), WorldForward}));
    }
}
BENCHMARK(pose_figure)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine

/*
 * Measures the physics world on the scene of a duel: single rays, grids of rays, a fixed step and
 * the building of the scene. Duel starts an application and fills its world with colliders, on
 * separate layers for walls and bodies so that a grid can ask for one of them. The other
 * benchmarks set the scene up before their timed loop, while build_walls makes it anew in each
 * iteration.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

constexpr int WallLayer = 6, BodyLayer = 7;

// Two walls of 350 blocks that face each other, a figure of 16 hit boxes behind each, and the ground.
struct Duel {
    Duel() {
        // The box is 1 high around y = -0.5, so its top lies at 0, where the lowest blocks begin.
        Add<BoxCollider>({0, -0.5f, 10}, 0).SetBox(vec3(0), {200, 1, 200});
        // The spacing equals the size of a block, so the blocks touch: 35 by 10 of them make a
        // wall 14 wide and 2 high.
        for (const float z : {0.f, 20.f})
            for (int column = 0; column < 35; ++column)
                for (int row = 0; row < 10; ++row)
                    Add<BoxCollider>({column * 0.4f - 7, row * 0.2f + 0.1f, z}, WallLayer)
                        .SetBox(vec3(0), {0.4f, 0.2f, 0.3f});
        for (const float z : {-2.f, 22.f}) {
            figures.push_back(&SceneObject::Create("Figure"));
            figures.back()->GetTransform().SetPosition({0, 0, z});
            for (int i = 0; i < 16; ++i) {
                // The limbs are children of the figure, so physics_step can move all 16 by moving
                // their parent.
                auto& limb = Add<CapsuleCollider>({i % 4 * 0.2f, 0.2f + i * 0.1f, z}, BodyLayer, figures.back());
                limb.SetCapsule(vec3(0), 0.1f, 0.4f);
                limb.GetObject().AddComponent<Rigidbody>().SetKinematic(true);
            }
        }
    }

    template <class T>
    static T& Add(const vec3& position, int layer, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create("Part", parent);
        object.GetTransform().SetPosition(position);
        object.SetLayer(layer);
        return object.AddComponent<T>();
    }

    // Members are initialised in this order, so the application exists when the next line asks for
    // the current world, and both do when the constructor fills it.
    Application application{{}};
    PhysicsWorld& world = PhysicsWorld::Current();
    std::vector<SceneObject*> figures;
};

void ray_duel(benchmark::State& state) {
    Duel duel;
    int shot = 0;
    for (auto _ : state) {
        // The remainders by 7, 11 and 13 vary the rays without random numbers, and the pattern
        // repeats after 1001 shots. The targets reach up to y = 2.5, so some lie above the far
        // wall, which ends at 2.
        const vec3 from(shot % 7 - 3, 1.6f, -2), to(shot * 3 % 11 * 0.7f - 3.5f, 0.1f + shot % 13 * 0.2f, 20);
        benchmark::DoNotOptimize(duel.world.RayCast({from, to - from}, 1000));
        ++shot;
    }
}
BENCHMARK(ray_duel);

// Once for the cover and once for the figure behind it, as an opponent does every 0.1 s.
void visibility_scan(benchmark::State& state) {
    Duel duel;
    // 192 columns have 191 gaps, so a step of 24 / 191 spans exactly 24, from -12 to 12; likewise
    // 24 rows span 3. From z = 18 a length of 10 reaches past the wall at 20 and the figure at 22.
    const RayGrid grid{192, 24, {-12, 0, 18}, {24 / 191.f, 0, 0}, {0, 3 / 23.f, 0}, {0, 0, 1}, 10};
    for (auto _ : state) {
        benchmark::DoNotOptimize(duel.world.CastGrid(grid, LayerBit(WallLayer)));
        benchmark::DoNotOptimize(duel.world.CastGrid(grid, RayLayers, LayerBit(BodyLayer)));
    }
}
BENCHMARK(visibility_scan);

// One fixed step while both figures run, and the first query after it.
void physics_step(benchmark::State& state) {
    Duel duel;
    float x = 0;
    for (auto _ : state) {
        // Goes back to 0 after passing 5, so the figures stay near the walls however many
        // iterations run.
        x = x > 5 ? 0 : x + 0.05f;
        for (SceneObject* figure : duel.figures) {
            const vec3 position = figure->GetTransform().GetPosition();
            figure->GetTransform().SetPosition({x, position.y, position.z});
        }
        duel.world.Step(0.02f);
        benchmark::DoNotOptimize(duel.world.RayCast({{0, 1, -2}, {0, 0, 1}}));
    }
}
BENCHMARK(physics_step);

void build_walls(benchmark::State& state) {
    for (auto _ : state) {
        // Built and destroyed inside the loop, so the time covers the application's start and end
        // as well as the colliders.
        Duel duel;
        benchmark::DoNotOptimize(duel.world.RayCast({{0, 1, -2}, {0, 0, 1}}));
    }
}
BENCHMARK(build_walls);

}  // namespace
}  // namespace engine

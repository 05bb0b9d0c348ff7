/*
 * Times three basic costs of the scene system: updating many components, copying a tree of objects
 * with links between them, and testing an object's type. Spinner supplies a trivial update and a
 * mix of reflected fields (number, string, reference, list of references), and Washer adds one
 * level of inheritance.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/scenes.h"

namespace game {

using namespace engine;

class Spinner : public Component {
    REFLECTED(Spinner, Component)
    static void Describe(Fields<Spinner>& fields) {
        fields("_speed", &Spinner::_speed)("_key", &Spinner::_key)("_next", &Spinner::_next)("_all", &Spinner::_all);
    }

public:
    float _speed = 1, _angle = 0;
    std::string _key = "Wood";
    Ref<Spinner> _next;
    std::vector<Ref<SceneObject>> _all;

protected:
    void OnUpdate() override { _angle += _speed; }
};

class Washer : public Spinner {
    REFLECTED(Washer, Spinner)
};
REGISTER(Spinner)
REGISTER(Washer)

void frame_10000_components(benchmark::State& state) {
    Application application{{}};
    for (int i = 0; i < 10000; ++i) SceneObject::Create("Spinner").AddComponent<Spinner>();
    application.Frame();
    // Only the scenes' update is timed, not the rest of a frame.
    for (auto _ : state) application.scenes->Update();
}
BENCHMARK(frame_10000_components)->Unit(benchmark::kMicrosecond);

void instantiate_50(benchmark::State& state) {
    Application application{{}};
    SceneObject original;  // belongs to no scene, like a template
    std::vector<SceneObject*> objects{&original};
    std::vector<Spinner*> spinners;
    // Each object has up to three children: parts 1 to 3 hang under the root, part 49 under part
    // 16.
    for (int i = 1; i < 50; ++i)
        objects.push_back(&SceneObject::Create("Part " + std::to_string(i), objects[(i - 1) / 3]));
    for (int i = 0; i < 100; ++i) {
        // Every object gets two components, a Washer for even i and a Spinner for odd. The cast
        // holds because Washer derives from Spinner.
        auto& spinner = static_cast<Spinner&>(objects[i / 2]->AddComponent(i % 2 ? Spinner::type : Washer::type));
        // Links point to earlier components, such as 99 to 49. The first has none to point to.
        if (i) spinner._next = spinners[i / 2];
        if (i % 5 == 0) spinner._all = {objects[i / 2], objects[i / 3]};
        spinners.push_back(&spinner);
    }
    for (auto _ : state) {
        SceneObject::Instantiate(original).DestroyNow();
        application.scenes->DestroyMarked();
        application.scenes->StartNew();
        application.scenes->Update();
    }
}
BENCHMARK(instantiate_50)->Unit(benchmark::kMicrosecond);

void type_is_a(benchmark::State& state) {
    Application application{{}};
    const Object* object = &SceneObject::Create("Washer").AddComponent<Washer>();
    for (auto _ : state) {
        // Hides the pointer's value from the compiler, which could otherwise settle the test in
        // advance.
        benchmark::DoNotOptimize(object);
        benchmark::DoNotOptimize(Is<Spinner>(object));
    }
}
BENCHMARK(type_is_a);

}  // namespace game

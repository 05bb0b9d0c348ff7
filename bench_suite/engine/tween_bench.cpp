/*
 * Times a frame of the application while 1,000 tweens drive a property through its getter and
 * setter.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/tween/tween.h"

namespace engine {

class Bulb : public Object {
    REFLECTED(Bulb, Object)
public:
    float GetLight() const { return _light; }
    void SetLight(float light) { _light = light; }

private:
    float _light = 0;
};
REGISTER(Bulb)

namespace {

// A frame with 1,000 running tweens.
void tween_1000(benchmark::State& state) {
    Application application{ApplicationSettings{}};
    // The tweens work on the bulbs by reference. Separate allocations keep each bulb in its place
    // while the vector grows.
    std::vector<std::unique_ptr<Bulb>> bulbs;
    for (int i = 0; i < 1000; ++i) {
        bulbs.push_back(std::make_unique<Bulb>());
        // Cycles through ease values 0 to 30, so each is used 32 or 33 times.
        Tween::To(*bulbs.back(), &Bulb::GetLight, &Bulb::SetLight, 1, 1).With(Ease(i % 31)).BackAndForth();
    }
    for (auto _ : state) application.Frame();
}
BENCHMARK(tween_1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine

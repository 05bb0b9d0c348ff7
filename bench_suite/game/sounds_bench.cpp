#include <benchmark/benchmark.h>

#include <iostream>

#include "engine/application.h"
#include "engine/content/content_folder.h"
#include "playtest/game/sound_table.h"

namespace playtest {
namespace {

// Prints a table for whoever changes a sound. The time is that of making and measuring them all.
void sounds(benchmark::State& state) {
    const engine::Application application({.data = {}, .content = engine::GetContentFolder()});
    SoundTable table;
    for (auto _ : state) table = MeasureSounds();
    std::cout << table.ToText() << std::endl;
    if (!table.faults.empty()) state.SkipWithError("some sounds have faults");
}
BENCHMARK(sounds)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace playtest

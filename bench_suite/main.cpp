/*
 * Runs the registered benchmarks with the engine's log silenced; an unrecognised argument or an
 * empty selection exits with 1.
 */
#include <benchmark/benchmark.h>

#include "engine/base/log.h"

int main(int count, char** arguments) {
    engine::Log::SetOutput(engine::LogOutput::Nothing);
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    return benchmark::RunSpecifiedBenchmarks() > 0 ? 0 : 1;
}

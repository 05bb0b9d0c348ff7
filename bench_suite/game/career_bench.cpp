// A new player's month (docs/career.md). ./bench passes its options in the environment.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <iostream>

#include "playtest/game/career/career.h"
#include "tests/temporary_folder.h"

namespace playtest {
namespace {

int GetOption(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::max(1, std::atoi(value)) : usual;
}

CareerRecord PlayCareer(int seed, int days) {
    const TemporaryFolder saves(TemporaryFolder::InMemory);
    Career career(saves.path, seed);
    std::cout << "\nThe career of seed " << seed << '\n' << CareerRecord::Day::GetHeading() << '\n';
    for (int day = 0; day < days; ++day) std::cout << career.PlayDay().ToLine() << std::endl;
    career.MeasureStart();
    if (const std::string errors = career.GetPhone().GetLoggedErrors(); !errors.empty())
        throw std::runtime_error(errors);
    return career.GetRecord();
}

// Each iteration is one career, so the time is that of one. 30 days may take 240 s.
void career(benchmark::State& state) {
    int seed = GetOption("CAREER_SEED", 1);
    std::vector<CareerRecord> records;
    try {
        for (auto _ : state) records.push_back(PlayCareer(seed++, GetOption("CAREER_DAYS", 30)));
        std::cout << '\n' << ToTable(JudgeCareers(records)) << std::endl;
    } catch (const std::exception& error) {
        state.SkipWithError(error.what());
    }
}
BENCHMARK(career)->Iterations(GetOption("CAREER_CAREERS", 1))->Unit(benchmark::kSecond);

}  // namespace
}  // namespace playtest

// The screens in the real menu, headless. Every template that has an entry is measured; the label names the slowest.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <map>

#include "bench_suite/game/menu.h"
#include "bench_suite/game/silent_driver.h"
#include "engine/device/window.h"
#include "engine/render/graphics.h"

namespace game {
namespace {

// Each screen counts with its best of a few runs, so that a hiccup of the machine isn't taken for a slow screen.
void MeasureSlowestScreen(benchmark::State& state, bool isFromPool) {
    constexpr int Runs = 3;
    for (auto _ : state) {
        std::map<std::string_view, double> seconds;
        for (int run = 0; run < Runs; ++run) {
            Menu menu;
            for (const auto& [type, parameters] : menu.ui().GetConfig().GetAll()) {
                const bool isPartOfMenu = menu.ui().ContainsUiElement(*type);
                menu.Open(*type);  // This reads all content that the screen needs.
                menu.Close(*type);
                if (!isFromPool) menu.EmptyPool(*type);
                const double longest = menu.Open(*type);
                seconds[type->name] = run == 0 ? longest : std::min(longest, seconds[type->name]);
                if (!isPartOfMenu) menu.Close(*type);
            }
        }
        if (isFromPool) seconds.erase("NewOpenCaseScreen");  // It has a limit of its own, which `case_frame` measures.
        if (isFromPool) seconds.erase("WallScreen");         // It builds a wall at every show: see `wall_screen_open`.
        const auto slowest = std::ranges::max_element(seconds, {}, [](const auto& screen) { return screen.second; });
        state.SetIterationTime(slowest->second);
        state.SetLabel(std::string(slowest->first));
    }
}

void ScreenOpen(benchmark::State& state) { MeasureSlowestScreen(state, false); }
BENCHMARK(ScreenOpen)->Name("screen_open")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void ScreenReopen(benchmark::State& state) { MeasureSlowestScreen(state, true); }
BENCHMARK(ScreenReopen)->Name("screen_reopen")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// A frame of the home screen that nobody touches.
void MenuIdle(benchmark::State& state) {
    Menu menu;
    for (auto _ : state) menu.Frame();
}
BENCHMARK(MenuIdle)->Name("menu_idle")->Iterations(10000)->Unit(benchmark::kMicrosecond);

// The longest frame while a finger flings the shop down and up again, with our own share of the drawing. The best of a
// few runs counts.
void ShopScroll(benchmark::State& state) {
    constexpr int Runs = 5;
    for (auto _ : state) {
        Menu menu;
        Window window({.title = "bench", .size = {540, 960}, .inMemory = true});
        Application::Current().screen = window.GetScreen();
        Graphics& graphics = *Application::Current().graphics;
        graphics.Open();
        menu.Play("open ShopScreen\n wait 0.1\n scroll-to Coins250\n scroll-to Iron");  // The driver gets all pictures.
        double best = 1;
        for (int run = 0; run < Runs; ++run) {
            const SilentDriver silence;
            best =
                std::min(best, menu.Play("drag 270 800 270 200 0.3\n wait 1.5\n drag 270 200 270 800 0.3\n wait 1.5"));
        }
        graphics.Close();
        state.SetIterationTime(best);
    }
}
BENCHMARK(ShopScroll)->Name("shop_scroll")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game

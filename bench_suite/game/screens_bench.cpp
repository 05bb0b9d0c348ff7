// The screens in the real menu, headless. Every template that has an entry is measured; the label names the slowest.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <optional>

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/container.h"
#include "game/services/scene_data/data_manager.h"
#include "game/startup/game_scope.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "playtest/game/screen_preview.h"
#include "playtest/script/finger_script.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

class Menu {
public:
    Menu() {
        Start();
        Play("wait 0.5");
        Get<TutorialManager>().CompleteTutorialSequence("Game Tutorial");
        _application->OnQuit.Raise();
        Start();
        Play("wait-for-menu\n wait 3");
    }

    void Frame() { _application->Frame(); }
    UiManager& ui() { return Get<UiManager>(); }

    // Answers the seconds of the longest frame, from the call that shows the screen until half a second after it came.
    double Open(const Type& type) {
        constexpr int FramesToWatch = 30;
        auto start = std::chrono::steady_clock::now();
        const Task<UiElement*> opening = playtest::OpenScreen(&type);
        std::chrono::duration<double> longest{};
        for (int frames = 0; frames < FramesToWatch; frames += opening.IsDone()) {
            Frame();
            const auto end = std::chrono::steady_clock::now();
            longest = std::max<std::chrono::duration<double>>(longest, end - std::exchange(start, end));
        }
        opening.GetResult();  // A screen that failed must not count as a fast one.
        return longest.count();
    }

    void Close(const Type& type) {
        ui().HideAllUiElement(type);
        while (ui().ContainsUiElement(type)) Frame();
    }

    // The menu has shown some screens by itself. Without their pooled elements, their next show is a first one.
    void EmptyPool(const Type& type) {
        for (const auto& hidden : Get<DataManager>().GetData<Transform>("UI Hidden")->GetObject().GetChildren())
            if (const auto* element = hidden->GetComponent<UiElement>(); element && &element->GetType() == &type)
                hidden->Destroy();
        Frame();
    }

private:
    template <class Service>
    Service& Get() {
        return _application->container->Get<Service>();
    }
    void Start() {
        _application.emplace(ApplicationSettings{.data = _folder.path, .content = GetContentFolder()});
        Content::Load<GameScope>("game_scope").Build();
    }
    void Play(std::string_view steps) {
        const std::unique_ptr<playtest::FingerScript, Retirer> script(new playtest::FingerScript("menu", steps, {}));
        const auto playing = script->Play();
        while (!playing.IsDone()) Frame();
        playing.GetResult();
    }

    TemporaryFolder _folder;
    std::optional<Application> _application;
};

// Each screen counts with its best of a few runs, so that a hiccup of the machine isn't taken for a slow screen.
void MeasureSlowestScreen(benchmark::State& state, bool isFromPool) {
    constexpr int Runs = 3;
    for (auto _ : state) {
        std::map<std::string_view, double> seconds;
        for (int run = 0; run < Runs; ++run) {
            Menu menu;
            for (const auto& [type, parameters] : menu.ui().GetConfig().GetAll()) {
                const bool isPartOfMenu = menu.ui().ContainsUiElement(*type);
                parameters.Contract.GetAssetReference().Load();
                if (isFromPool) menu.Open(*type);
                menu.Close(*type);
                if (!isFromPool) menu.EmptyPool(*type);
                const double longest = menu.Open(*type);
                seconds[type->name] = run == 0 ? longest : std::min(longest, seconds[type->name]);
                if (!isPartOfMenu) menu.Close(*type);
            }
        }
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

}  // namespace
}  // namespace game

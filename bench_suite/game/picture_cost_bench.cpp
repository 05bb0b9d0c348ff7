// What the pictures of the game cost a phone's GPU (docs/drawing.md).
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <iomanip>
#include <iostream>
#include <numeric>
#include <span>
#include <vector>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/device/window.h"
#include "engine/render/graphics.h"
#include "engine/render/render_texture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"
#include "game/startup/game_scope.h"
#include "playtest/script/finger_script.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

using playtest::FingerScript;

constexpr glm::ivec2 PictureSize{1080, 1920};

// The home screen, Gear, and each arena through the scope and from behind the cover.
std::string GetScript() {
    std::string script = R"(given tutorial Game Tutorial
given arena 1
wait-for-menu
wait 1
picture home
tap ButtonsPanel/Inventory
wait 1.5
picture gear
)";
    int number = 0;
    for (const std::string arena : {"yard", "desert", "peak", "harbour", "wood", "storm"})
        script += "given arena " + std::to_string(++number) + R"(
wait-for-menu
tap-through
tap Safe/Play
wait-shown Hud/Scope 60
wait 2.5
picture )" + arena +
                  R"(_scope
tap-at 540 960
wait-shown Joystick 60
wait 3
picture )" + arena +
                  R"(_cover
restart
wait-for-menu
tap ExitGameInMatchScreen/Window/Content/Done
)";
    return script;
}

// While it lives, the driver finishes each draw call before the next one, and its processor time is measured.
class DrawTimer {
public:
    DrawTimer() {
        current = this;
        epoxy_glDrawArrays = [](GLenum mode, GLint first, GLsizei count) {
            current->Measure([&] { current->_drawArrays(mode, first, count); });
        };
        epoxy_glDrawElements = [](GLenum mode, GLsizei count, GLenum type, const void* indices) {
            current->Measure([&] { current->_drawElements(mode, count, type, indices); });
        };
    }
    ~DrawTimer() {
        epoxy_glDrawArrays = _drawArrays;
        epoxy_glDrawElements = _drawElements;
    }
    DrawTimer(const DrawTimer&) = delete;

    // Returns the seconds of each draw call. Other programs make some of them slower, so each counts with its best of
    // many times, until further ones don't change the sum.
    template <class Draw>
    std::vector<double> Time(const Draw& draw) {
        constexpr int MostTimes = 40, TimesWithoutChange = 12;
        constexpr double Change = 0.005;
        std::vector<double> best;
        double sum = std::numeric_limits<double>::infinity();
        for (int time = 0, idle = 0; time < MostTimes && idle < TimesWithoutChange; ++time, ++idle) {
            _seconds.clear();
            draw();
            if (best.empty()) best = _seconds;
            for (size_t i = 0; i < best.size(); ++i) best[i] = std::min(best[i], _seconds.at(i));
            const double now = std::accumulate(best.begin(), best.end(), 0.0);
            if (now < sum * (1 - Change)) {
                sum = now;
                idle = 0;
            }
        }
        return best;
    }

private:
    static double GetProcessorSeconds() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    }
    template <class Call>
    void Measure(const Call& call) {
        glFinish();
        const double start = GetProcessorSeconds();
        call();
        glFinish();
        _seconds.push_back(GetProcessorSeconds() - start);
    }

    static inline DrawTimer* current;
    const PFNGLDRAWARRAYSPROC _drawArrays = epoxy_glDrawArrays;
    const PFNGLDRAWELEMENTSPROC _drawElements = epoxy_glDrawElements;
    std::vector<double> _seconds;
};

std::string Describe(const DrawCall& call) {
    const std::string shader = call.isShadow ? "shadow" : call.material->GetShader();
    return call.renderer ? shader + " of " + call.renderer->GetObject().GetName() : shader;
}

// Prints what the present picture and its dearest calls cost, in plain copies of a picture.
void PrintCost(const std::string& name) {
    constexpr size_t Dearest = 3;
    Graphics& graphics = Graphics::Current();
    graphics.GetQuality().samples = 1;
    graphics.Open();
    Ui::Current().Update();
    graphics.DrawFrame();  // This compiles the shaders and finds the driver's functions.

    RenderTexture from(PictureSize.x, PictureSize.y), to(PictureSize.x, PictureSize.y);
    graphics.Clear(from, Color::White);
    std::vector<double> seconds = DrawTimer().Time([&] {
        graphics.Copy(from, to);  // It counts as the first call of the frame.
        graphics.DrawFrame();
    });
    std::vector<std::pair<double, std::string>> calls;
    for (size_t i = 1; i < seconds.size(); ++i)
        calls.push_back({seconds[i] / seconds[0], Describe(graphics.GetCounts().calls.at(i))});
    graphics.Close();

    std::ranges::sort(calls, std::greater());
    const double sum = std::accumulate(seconds.begin() + 1, seconds.end(), 0.0) / seconds[0];
    std::cout << std::fixed << std::setprecision(1) << std::left << std::setw(14) << name << std::right << std::setw(6)
              << sum;
    for (const auto& [cost, call] : std::span(calls).first(Dearest))
        std::cout << std::setw(8) << cost << ' ' << std::left << std::setw(24) << call << std::right;
    std::cout << std::endl;
}

void picture_cost(benchmark::State& state) {
    setenv("LP_NUM_THREADS", "0", true);  // The driver draws in this thread, by software.
    const Window window({.title = "bench", .size = PictureSize, .inMemory = true});
    const TemporaryFolder saves;
    ApplicationSettings settings{.data = saves.path, .content = GetContentFolder()};
    const std::unique_ptr<FingerScript, Retirer> script(new FingerScript(
        "pictures", GetScript(), {.takePicture = [](const std::filesystem::path& name) { PrintCost(name); }}));
    for (auto _ : state) {
        for (auto then = FingerScript::Then::Restart; then == FingerScript::Then::Restart; ++settings.seed) {
            Application application(settings);
            application.screen = window.GetScreen();
            Content::Load<GameScope>("game_scope").Build();
            const auto playing = script->Play();
            while (!playing.IsDone()) application.Frame();
            then = playing.GetResult();
            application.OnQuit.Raise();
            settings.startDate = application.clock->GetUtcNow();
        }
    }
}
BENCHMARK(picture_cost)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game

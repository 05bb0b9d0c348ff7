#include "app/run.h"

#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <stdexcept>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/input/input.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/services/start/game_scope.h"
#include "game/services/start/installer.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr const char* Name = "parapet";

volatile std::sig_atomic_t wasInterrupted = 0;

// The first one lets the game save, a second one ends the process.
void Interrupt(int signal) {
    wasInterrupted = 1;
    std::signal(signal, SIG_DFL);
}

// Tells whose code it was, then lets the system end the process.
void ReportCrash(int signal) {
    std::signal(signal, SIG_DFL);
    alarm(5);  // where memory is broken, telling may never end
    const std::string hook = Application::Exists() ? Application::Current().scenes->GetRunningHook() : "";
    std::fprintf(stderr, "Crash in %s\n", hook.empty() ? "no component" : hook.c_str());
    std::raise(signal);
}

fs::path MakeTemporaryFolder() {
    std::string path = fs::temp_directory_path() / (std::string(Name) + "-XXXXXX");
    if (!mkdtemp(path.data())) throw std::runtime_error("no folder can be made at " + path);
    return path;
}

}  // namespace

Run::TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    if (!path.empty()) fs::remove_all(path, ignored);
}

Run::Run(const Options& options) : _options(options) {
    ApplicationSettings settings{.headless = options.headless, .data = options.data, .content = GetContentFolder()};
    if (options.headless) {
        if (settings.data.empty()) settings.data = _folder.path = MakeTemporaryFolder();
        if (options.date) settings.startDate = options.date->ToUtc();
    } else {
        if (settings.data.empty()) settings.data = GetDataFolder(Name);
        settings.seed = std::random_device()();
        try {
            _window = std::make_unique<Window>(Window::Settings{.title = "Parapet", .size = options.size});
        } catch (const std::exception& error) {
            throw std::runtime_error(
                Format("Parapet can't open a window ({0}); --headless runs it without.", error.what()));
        }
    }
    if (options.seed) settings.seed = *options.seed;

    _application = std::make_unique<Application>(std::move(settings));
    _application->screen = {.size = options.size, .safeMax = options.size - glm::ivec2(0, options.notch)};
    if (_window) {
        _application->device = Device::FindOut();
        _application->screen = _window->GetScreen();
        _application->graphics->Open();
    }
    if (!options.fingers.empty())
        _fingers.reset(new FingerScript(options.fingers, ReadFile(options.fingers), *_application->ui,
                                        [this](const fs::path& file) { TakePicture(file); }));
    std::signal(SIGINT, Interrupt);
    std::signal(SIGTERM, Interrupt);
    for (const int crash : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        if (const auto other = std::signal(crash, ReportCrash); other != SIG_DFL)
            std::signal(crash, other);  // a sanitizer knows more
}

void Run::Play() {
    const SceneObject& shown = Content::Load<SceneObject>(_options.show);
    if (Is<RectTransform>(&shown.GetTransform()) && !shown.GetComponent<Canvas>()) {
        SceneObject& canvas = SceneObject::Create("Canvas");  // a part of a screen needs one to be seen
        canvas.AddComponent<Canvas>();
        // The services that the part asks for start with it.
        for (const game::Installer* installer : Content::Load<game::GameScope>("game_scope").GetInstallers())
            installer->Install(*_application->container);
        SceneObject::Instantiate(shown, &canvas);
    } else {
        _application->scenes->Load(shown);
    }

    const Task<> script = _fingers ? _fingers->Play() : Task<>();
    while (!_application->IsQuitting()) {
        if (_window) FollowWindow();
        const double seconds = 1.0 / _application->frameRate;
        _application->Frame(seconds);
        if (_window) WaitForNextFrame();

        const bool isTimeOver =
            _options.seconds && _application->clock->GetUnscaledTime() + seconds / 2 >= *_options.seconds;
        const bool isScriptOver = _fingers && script.IsDone() && _options.headless && !_options.seconds;
        if (isTimeOver || isScriptOver || script.HasFailed() || wasInterrupted) _application->Quit();
    }
    if (!_options.picture.empty()) TakePicture(_options.picture);
    _application->OnQuit.Raise();

    if (!script.IsDone()) throw std::runtime_error(_options.fingers.string() + ": the run ended before its last step");
    script.GetResult();
}

void Run::FollowWindow() {
    _window->Poll(*_application->input);
    if (_window->HasFocus() != _hasFocus) {
        _hasFocus = _window->HasFocus();
        _application->OnFocus.Raise(_hasFocus);
    }
    if (_window->IsMinimised()) {
        _application->OnPause.Raise(true);
        while (_window->IsMinimised() && !_window->IsClosed() && !wasInterrupted) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            _window->Poll(*_application->input);
        }
        _application->OnPause.Raise(false);
    }
    if (_window->IsClosed()) _application->Quit();
    _application->screen = _window->GetScreen();
}

// For displays that show more pictures a second than the game makes. A little less than a frame, so that others set the
// pace themselves.
void Run::WaitForNextFrame() {
    _window->Present();
    const auto length = std::chrono::duration<double>(0.98 / _application->frameRate);
    _frameEnd = std::max(_frameEnd + std::chrono::duration_cast<std::chrono::steady_clock::duration>(length),
                         std::chrono::steady_clock::now());
    std::this_thread::sleep_until(_frameEnd);
}

// A run without a window draws nothing but this: by software, into memory.
void Run::TakePicture(const fs::path& file) {
    Graphics& graphics = *_application->graphics;
    if (!_window) {
        if (!_easel) _easel = std::make_unique<Window>(Window::Settings{"Parapet", _options.size, true});
        graphics.Open();
    }
    _application->ui->Update();
    graphics.DrawFrame();
    graphics.TakePicture()->WritePng(file);
    if (!_window) graphics.Close();
}

/*
 * Carries one run of the game from setup to end, with or without a window. The constructor settles
 * what outlasts a restart: the log output, the folder of saves and its lock, the settings, the
 * scripted player, the window and the signal handlers. Play then starts an application and repeats
 * a cycle of window input, one frame, a wait for the display, and the question whether the time, a
 * signal or the script ends the run. EndGame and StartGame exchange the application within that
 * cycle, and _settings carries the date and the seed across.
 */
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
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/device/gallery.h"
#include "engine/input/input.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/scene/container.h"
#include "engine/scene/scenes.h"
#include "engine/ui/sprite.h"
#include "engine/ui/ui.h"
#include "game/samples/show_sample.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr const char* Name = "parapet";

// This type is one that a signal handler may write. The loops in Play and FollowWindow read it.
volatile std::sig_atomic_t wasInterrupted = 0;

// The first signal lets the game save and end. A second one ends the process at once.
void Interrupt(int signal) {
    wasInterrupted = 1;
    std::signal(signal, SIG_DFL);
}

// Prints the hook of the game in which the crash happened, and then lets the system end the process.
void ReportCrash(int signal) {
    // With the default restored first, a second crash in here and the raise at the end both end
    // the process instead of entering this handler again.
    std::signal(signal, SIG_DFL);
    alarm(5);  // With broken memory, the following lines may never return.
    const std::string hook = Application::Exists() ? Application::Current().scenes->GetRunningHook() : "";
    std::fprintf(stderr, "Crash in %s\n", hook.empty() ? "no component" : hook.c_str());
    std::raise(signal);
}

}  // namespace

Run::Run(const Options& options)
    : _options(options),
      _settings{
          .headless = options.headless, .data = options.data, .content = GetContentFolder(), .version = GAME_VERSION} {
    Log::SetOutput(options.headless || options.log ? LogOutput::Everything : LogOutput::Problems);
    // These runs get an empty folder unless --data names one. _folder is declared before the lock
    // and the application, so it is removed after both are gone.
    if (_settings.data.empty() && (options.headless || !options.screen.empty() || !options.show.empty()))
        _settings.data = _folder.emplace().GetPath();
    if (_settings.data.empty()) _settings.data = GetDataFolder(Name);
    // Has to wait until the folder is settled, and comes before the window and the game, so a
    // refused run opens neither.
    LockSaves();
    if (options.date) _settings.startDate = options.date->ToUtc();
    // A given seed wins. Otherwise a headless run keeps the default of the settings, so that it
    // can be repeated, and a run in a window draws a new one.
    _settings.seed = options.seed.value_or(options.headless ? _settings.seed : std::random_device()());
    _scriptedPlayer = IScriptedPlayer::Make(options, [this](const fs::path& file) { TakePicture(file); });

    if (!options.headless) try {
            _window = std::make_unique<Window>(
                Window::Settings{.title = "Parapet", .size = options.size, .fitsDisplay = !options.hasSize});
        } catch (const std::exception& error) {
            throw std::runtime_error(
                Format("Parapet can't open a window ({0}); --headless runs it without.", error.what()));
        }

    std::signal(SIGINT, Interrupt);
    std::signal(SIGTERM, Interrupt);
    // std::signal returns the handler it replaces, so installing ours is also how an earlier one
    // is found and put back.
    for (const int crash : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        if (const auto other = std::signal(crash, ReportCrash); other != SIG_DFL)
            std::signal(crash, other);  // A sanitizer's report says more than ours.
}

// Two programs would each overwrite what the other has saved.
void Run::LockSaves() {
    constexpr const char* Message = "Parapet is already running.";
    _lock.emplace(_settings.data);
    if (!_lock->IsHeldByAnother()) return;
    if (!_options.headless) Window::ShowMessage("Parapet", Message);
    throw std::runtime_error(Message);
}

void Run::Play() {
    StartGame();
    while (!_application->IsQuitting()) {
        if (_window) FollowWindow();
        // The game advances by the nominal length of a frame, not by measured time: at 60 frames
        // per second by 1/60 s, however long the machine took.
        const double seconds = 1.0 / _application->frameRate;
        _application->Frame(seconds);
        if (_window) WaitForNextFrame();

        // Half a frame of tolerance absorbs rounding. With --seconds 1 at 60 frames per second,
        // frame 60 counts as 1 even if the sum is slightly below it, while frame 59 gives 0.983 +
        // 0.008 and goes on.
        const bool isTimeOver =
            _options.seconds && _application->clock->GetUnscaledTime() + seconds / 2 >= *_options.seconds;
        // The script is asked last, so a run that is out of time or interrupted doesn't restart
        // the game once more.
        if (isTimeOver || wasInterrupted || !FollowScript()) _application->Quit();
    }
    // The picture is taken before OnQuit, while the game still stands as its last frame left it.
    // Judge comes last because it may throw, which would skip the steps after it.
    if (!_options.picture.empty()) TakePicture(_options.picture);
    _application->OnQuit.Raise();
    if (_scriptedPlayer) _scriptedPlayer->Judge();
}

void Run::StartGame() {
    _application = std::make_unique<Application>(_settings);
    // Without a window these values stay. A size of 540x960 and a notch of 40 put safeMax at (540,
    // 920).
    _application->screen = {.size = _options.size, .safeMax = _options.size - glm::ivec2(0, _options.notch)};
    if (_window) {
        _application->device = Device::FindOut();
        _application->screen = _window->GetScreen();
        _application->graphics->Open();
        ShowIcon();
    } else if (_options.draw) {
        OpenEasel();
    }
    // Begins before the first scene loads, so that errors logged during loading are watched too.
    if (_scriptedPlayer) _scriptedPlayer->Begin();
    if (_options.show.empty())
        _application->scenes->Load(Content::Load<SceneObject>("scenes/first"));
    else
        game::ShowSample(_options.show);
}

// The next start continues at the same moment of the calendar, with other random numbers.
void Run::EndGame() {
    // The clock belongs to the application, so it has to be read before the reset.
    _settings.startDate = _application->clock->GetUtcNow();
    ++_settings.seed;
    _application.reset();
}

bool Run::FollowScript() {
    using Wish = IScriptedPlayer::Wish;
    // A run without a scripted player goes on until something else ends it.
    switch (_scriptedPlayer ? _scriptedPlayer->GetWish() : Wish::GoOn) {
        case Wish::GoOn:
            return true;
        case Wish::Nothing:
            // Once the script is over, only a headless run that had one and has no --seconds ends
            // by itself. In a window the player may carry on, and a headless run without a script
            // waits for its time or a signal.
            return !_options.HasScript() || !_options.headless || _options.seconds;
        case Wish::Quit:
            return false;
        case Wish::Restart:
            // A restart raises OnQuit as an ordinary end does. A crash leaves it out and lets the
            // scripted player call EndGame, so that it can undo what gets saved.
            _application->OnQuit.Raise();
            EndGame();
            break;
        case Wish::Crash:
            _scriptedPlayer->Crash(_settings.data, [this] { EndGame(); });
            break;
    }
    StartGame();
    return true;
}

// The title's castle on a square.
void Run::ShowIcon() {
    constexpr int Side = 128;
    const Sprite* logo = Sprite::FindByName("title/logo");
    if (!logo) return;
    const Texture& page = *logo->GetTexture();
    const glm::vec2 pageSize(page.GetWidth(), page.GetHeight());
    // The UV rectangle is a fraction of the page, so 0.25 on a page 1024 pixels wide is pixel 256.
    const glm::ivec2 corner(logo->GetUv().min * pageSize), size(logo->GetUv().GetSize() * pageSize);
    const int side = std::max(size.x, size.y);
    // Centres the shorter side: a logo of 200x120 gets a square of 200 and a margin of (0, 40).
    const glm::ivec2 margin = (glm::ivec2(side) - size) / 2;
    Texture icon(side, side);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            icon.SetPixel(margin.x + x, margin.y + y, page.GetPixel(corner.x + x, corner.y + y));
    icon.ScaleTo(Side, Side);
    _window->SetIcon(icon);
}

void Run::FollowWindow() {
    // Held for this call only. The gallery is looked up when a file arrives, so it is that of the
    // game running at that moment, even after a restart.
    const Subscription onDrop = _window->OnFileDropped.Subscribe(
        [this](const std::filesystem::path& file) { _application->container->GetOrRegister<Gallery>().Drop(file); });
    _window->Poll(*_application->input);
    // OnFocus is raised only when the focus changes, not on each frame.
    if (_window->HasFocus() != _hasFocus) {
        _hasFocus = _window->HasFocus();
        _application->OnFocus.Raise(_hasFocus);
    }
    if (_window->IsMinimised()) {
        _application->OnPause.Raise(true);
        // No frame runs while this loop waits. It keeps polling, because otherwise the window
        // would never notice that it was restored or closed, and a signal ends it too.
        while (_window->IsMinimised() && !_window->IsClosed() && !wasInterrupted) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            _window->Poll(*_application->input);
        }
        _application->OnPause.Raise(false);
    }
    if (_window->IsClosed()) _application->Quit();
    _application->screen = _window->GetScreen();
}

// Slows the game down to its frame rate on displays that are faster. It waits for a little less than a frame, so that
// any other display sets the pace itself.
void Run::WaitForNextFrame() {
    _window->Present();
    // At 60 frames per second this is 16.33 ms instead of 16.67.
    const auto length = std::chrono::duration<double>(0.98 / _application->frameRate);
    // After a slow frame the schedule starts again from now, so the game doesn't rush through
    // several frames to catch up. The first call, with _frameEnd still at its zero, doesn't wait
    // either.
    _frameEnd = std::max(_frameEnd + std::chrono::duration_cast<std::chrono::steady_clock::duration>(length),
                         std::chrono::steady_clock::now());
    std::this_thread::sleep_until(_frameEnd);
}

// Lets a run without a window draw by software, into memory.
void Run::OpenEasel() {
    // The easel outlives a restart, but each new application has to open its own graphics.
    if (!_easel)
        _easel = std::make_unique<Window>(
            Window::Settings{.title = "Parapet", .size = _options.size, .inMemory = true, .mayBeWide = true});
    _application->graphics->Open();
}

// An empty path only draws the picture.
void Run::TakePicture(const fs::path& file) {
    Graphics& graphics = *_application->graphics;
    // A headless run without --draw opens its graphics for this picture only and closes them
    // again, so that later frames stay as fast as before.
    const bool wasOpen = graphics.IsOpen();
    if (!wasOpen) OpenEasel();
    _application->ui->Update();
    graphics.DrawFrame();
    if (!file.empty()) graphics.TakePicture()->WritePng(file);
    if (!wasOpen) graphics.Close();
}

#pragma once
// One run of the game. Everything that lives as long as the run belongs to it, and there is no other global state: a
// process may run several applications, one after another.
#include <cstdint>
#include <filesystem>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"

namespace engine {

class Animations;
class Audio;
class Clock;
class Content;
class Container;
class Graphics;
class Input;
class Log;
class PhysicsWorld;
class Random;
class Scenes;
class Scheduler;
class SettingsStore;
class Tweens;
class Ui;

struct ApplicationSettings {
    bool headless = true;                                 // no window, no sound device, and a virtual clock
    std::filesystem::path data;                           // folder of the saves
    std::filesystem::path content;                        // folder of the authored files
    std::string version = "1.0.0";                        // of the game; players see the one of CMakeLists.txt
    uint64_t seed = 1;                                    // of all random numbers
    DateTime startDate{2026, 1, 5, DateTime::Kind::Utc};  // where a virtual clock starts
};

// Owns one module of the application. Most files include this header, and a std::unique_ptr for each module would slow
// their compilation.
template <class T>
class Part {
public:
    explicit Part(T* part) : _part(part) {}
    Part(const Part&) = delete;
    ~Part() { delete _part; }

    T* get() const { return _part; }
    T* operator->() const { return _part; }
    T& operator*() const { return *_part; }

private:
    T* const _part;
};

class Application {
    struct Registration {
        explicit Registration(Application* application);
        ~Registration();
    } _registration{this};

public:
    explicit Application(ApplicationSettings settings);
    ~Application();
    Application(const Application&) = delete;

    static Application& Current();  // throws when there is none
    static bool Exists();

    const ApplicationSettings settings;

    Event<bool> OnPause{Failures::Logged};  // true: the player has left the game, false: is back
    Event<bool> OnFocus{Failures::Logged};  // true: the window has the focus, false: has lost it
    Event<> OnQuit{Failures::Logged};

    // What a run consists of, created in this order and destroyed in reverse.
    const Part<Log> log;
    const Part<Clock> clock;
    const Part<Random> random;
    const Part<Scheduler> tasks;
    const Part<SettingsStore> settingsStore;
    const Part<Content> content;
    const Part<Tweens> tweens;
    const Part<Animations> animations;
    const Part<Audio> audio;
    const Part<Input> input;
    const Part<Graphics> graphics;
    const Part<Ui> ui;
    const Part<Container> container;  // the services of the run; the modules above are in it as well
    const Part<PhysicsWorld> physics;
    const Part<Scenes> scenes;

    // Set by whoever owns the window.
    Device device;
    Screen screen;
    float frameRate = 60;  // frames a second; the game may change it

    // Ends the run after this frame.
    void Quit() { _isQuitting = true; }
    bool IsQuitting() const { return _isQuitting; }

    // Runs one frame. A virtual clock advances by `seconds`.
    void Frame(double seconds = 1.0 / 60);

private:
    bool _isQuitting = false;
};

}  // namespace engine

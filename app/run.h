#pragma once
// One run of the program from its first frame to its last: the game, its window if it has one, and the fingers of a
// script if there is one.
#include <chrono>
#include <filesystem>
#include <memory>

#include "app/options.h"
#include "app/scripted_player.h"
#include "engine/application.h"
#include "engine/device/window.h"

class Run {
public:
    explicit Run(const Options& options);

    // Until the player, the game, the script or the time given ends it. Fails with what a step of the script missed;
    // a headless run also fails when it has logged an error that no step announced.
    void Play();

private:
    // For the saves of a run that nobody wants to keep.
    struct TemporaryFolder {
        ~TemporaryFolder();
        std::filesystem::path path;
    };

    void StartGame();
    void EndGame();
    // Answers whether the run goes on.
    bool FollowScript();
    void FollowWindow();
    void WaitForNextFrame();
    void OpenEasel();
    void TakePicture(const std::filesystem::path& file);

    const Options _options;
    TemporaryFolder _folder;
    std::unique_ptr<engine::Window> _window;
    std::unique_ptr<engine::Window> _easel;  // of a run without a window that was asked for a picture
    engine::ApplicationSettings _settings;   // of the next start
    std::unique_ptr<IScriptedPlayer> _scriptedPlayer;
    std::unique_ptr<engine::Application> _application;
    bool _hasFocus = true;
    std::chrono::steady_clock::time_point _frameEnd;
};

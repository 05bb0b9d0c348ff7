#pragma once
// One run of the program, from its first frame to its last. It owns the game, its window if it has one, and the player
// of a finger script if there is one.
#include <chrono>
#include <filesystem>
#include <memory>
#include <optional>

#include "app/folder_lock.h"
#include "app/options.h"
#include "app/scripted_player.h"
#include "app/temporary_folder.h"
#include "engine/application.h"
#include "engine/device/window.h"

class Run {
public:
    // Throws when another program plays with the same saves. A run in a window tells the player so itself.
    explicit Run(const Options& options);

    // Returns when the player, the game, the script or the given time ends the run. Throws when a step of the script
    // has failed. A headless run also throws when the game has logged an error that no step announced.
    void Play();

private:
    void LockSaves();
    void StartGame();
    void EndGame();
    // Returns false when the run is to end.
    bool FollowScript();
    void ShowIcon();
    void FollowWindow();
    void WaitForNextFrame();
    void OpenEasel();
    void TakePicture(const std::filesystem::path& file);

    const Options _options;
    std::optional<TemporaryFolder> _folder;
    std::unique_ptr<engine::Window> _window;
    std::unique_ptr<engine::Window> _easel;  // on which a run without a window draws pictures
    std::optional<FolderLock> _lock;         // of the saves
    engine::ApplicationSettings _settings;   // for the next start of the game
    std::unique_ptr<IScriptedPlayer> _scriptedPlayer;
    std::unique_ptr<engine::Application> _application;
    bool _hasFocus = true;
    std::chrono::steady_clock::time_point _frameEnd;
};

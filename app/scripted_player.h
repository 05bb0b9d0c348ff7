#pragma once
// Plays the finger script of a run, and watches its log. A release build has neither, and refuses their options.
#include <filesystem>
#include <functional>
#include <memory>

#include "app/options.h"

class IScriptedPlayer {
public:
    enum class Wish { GoOn, Nothing, Quit, Restart, Crash };

    // None when the options ask for no script and the run has a window.
    static std::unique_ptr<IScriptedPlayer> Make(const Options& options,
                                                 std::function<void(const std::filesystem::path&)> takePicture);
    virtual ~IScriptedPlayer() = default;

    // Called at each start of the game.
    virtual void Begin() = 0;
    // Asked after each frame. Nothing: the script has ended.
    virtual Wish GetWish() const = 0;
    // Calls `endGame` and throws away what that saves.
    virtual void Crash(const std::filesystem::path& saves, const std::function<void()>& endGame) = 0;
    // Throws what a step missed, and the errors of a headless run that no step announced.
    virtual void Judge() = 0;
};

#pragma once
// Plays the finger script of a run, and watches its log. A release build has neither, and refuses their options.
#include <filesystem>
#include <functional>
#include <memory>

#include "app/options.h"

class IScriptedPlayer {
public:
    enum class Wish { GoOn, Nothing, Quit, Restart, Crash };

    // Returns null for a run in a window without a script.
    static std::unique_ptr<IScriptedPlayer> Make(const Options& options,
                                                 std::function<void(const std::filesystem::path&)> takePicture);
    virtual ~IScriptedPlayer() = default;

    // Called at each start of the game.
    virtual void Begin() = 0;
    // The run asks after each frame. `Nothing` means that the script has ended.
    virtual Wish GetWish() const = 0;
    // Calls `endGame`, and undoes what the game saves in it.
    virtual void Crash(const std::filesystem::path& saves, const std::function<void()>& endGame) = 0;
    // Throws when a step has failed, or when a headless run has logged errors that no step announced.
    virtual void Judge() = 0;
};

#pragma once
// Gives the player's commands for a slot to the WallManager. While one runs, or a video is watched, others are ignored.
#include <functional>

#include "engine/base/event.h"
#include "engine/base/injection.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class WallManager;

class WallCommands : public Component {
    REFLECTED(WallCommands, Component)

public:
    Event<> OnChanged;           // A command has ended, or a video has begun or ended.
    Event<int, int> OnFinished;  // Gems or a video have finished the job of this column and row.
    Event<int, int> OnClaimed;   // The block in this column and row is built.

    bool IsIdle() const { return !_command && !_rvPending; }

    void Confirm(int column, int row);  // builds or upgrades
    // Finishes the job at once. The result is false when the player has too few gems.
    bool Instant(int column, int row);
    void Rv(int column, int row);  // shows a video that halves the time
    void Claim(int column, int row);
    void ClaimAll();

private:
    void Construct(Needs needs) { needs(_wallManager); }
    bool ClaimSlot(int column, int row);
    bool IsReady(int column, int row) const;
    void Run(const std::function<void()>& command);
    void OnRvDone(int column, int row, bool isWatched);

    WallManager* _wallManager = nullptr;
    bool _command = false;    // A command of the manager is running.
    bool _rvPending = false;  // The player is watching a video.
};

}  // namespace game

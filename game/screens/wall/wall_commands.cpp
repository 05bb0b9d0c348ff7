/*
 * Passes the player's commands to the wall manager one at a time and reports the results as
 * events. Each command first checks IsIdle and the state of the job. Those that finish within the
 * call go through Run, which holds _command meanwhile, whereas Rv holds _rvPending until its
 * callback arrives.
 */
#include "game/screens/wall/wall_commands.h"

#include "engine/base/register.h"
#include "game/services/device/haptic.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

REGISTER(WallCommands)

bool WallCommands::IsReady(int column, int row) const {
    return _wallManager->SlotJobState(column, row) == WallJobState::Ready;
}

// The subscribers hear of the end however the command ends.
void WallCommands::Run(const std::function<void()>& command) {
    // The exception waits until the flag is cleared, or IsIdle would stay false for good.
    std::exception_ptr failure;
    _command = true;
    try {
        command();
    } catch (...) {
        failure = std::current_exception();
    }
    _command = false;
    OnChanged.Raise();
    if (failure) std::rethrow_exception(failure);
}

void WallCommands::Confirm(int column, int row) {
    if (!IsIdle() || _wallManager->JobAt(column, row)) return;
    // A refused upgrade still raises the event, so that listeners can refresh what they show.
    if (!_wallManager->CanUpgrade(column, row)) return OnChanged.Raise();
    Run([=, this] { _wallManager->StartUpgrade(column, row); });
}

bool WallCommands::Instant(int column, int row) {
    // An ignored command also returns true, because false is kept for a lack of gems.
    if (!IsIdle() || _wallManager->SlotJobState(column, row) != WallJobState::Running) return true;
    if (_wallManager->Gems() < _wallManager->GemsToSkipAt(column, row)) return false;
    Run([=, this] {
        if (_wallManager->SkipWithGems(column, row) && IsReady(column, row)) OnFinished.Raise(column, row);
    });
    return true;
}

void WallCommands::Rv(int column, int row) {
    if (!IsIdle() || !_wallManager->CanHalveWithRvAt(column, row)) return;
    // The flag is set before the call, so a callback that comes at once still clears it.
    _rvPending = true;
    OnChanged.Raise();
    // The manager shortens the job whether or not the wall's screen is still there.
    _wallManager->HalveWithRv(column, row, [commands = Ref<WallCommands>(this), column, row](bool isWatched) {
        if (commands && commands->IsActiveAndEnabled()) commands->OnRvDone(column, row, isWatched);
    });
}

void WallCommands::OnRvDone(int column, int row, bool isWatched) {
    _rvPending = false;
    OnChanged.Raise();
    if (isWatched && _wallManager->SlotRvUsed(column, row) && IsReady(column, row)) OnFinished.Raise(column, row);
}

void WallCommands::Claim(int column, int row) {
    if (!IsIdle() || !IsReady(column, row)) return;
    Run([=, this] {
        if (ClaimSlot(column, row)) Haptic::CollectHaptic();
    });
}

void WallCommands::ClaimAll() {
    if (!IsIdle() || !_wallManager->AnyReady()) return;
    Run([this] {
        bool hasClaimed = false;
        // Counting down keeps the indices still to come valid if a claim removes its job from the
        // list.
        for (int i = _wallManager->JobCount() - 1; i >= 0; --i) {
            const WallJob& job = *_wallManager->Jobs()[i];
            if (job.IsReady()) hasClaimed |= ClaimSlot(job.Column, job.Row);
        }
        // One pulse stands for all the blocks claimed together.
        if (hasClaimed) Haptic::CollectHaptic();
    });
}

bool WallCommands::ClaimSlot(int column, int row) {
    if (_wallManager->Claim(column, row) < 0) return false;
    OnClaimed.Raise(column, row);
    return true;
}

}  // namespace game

// How a player first meets the wall: the blocks of his arena, the tutorial's free build, and the gift after it.
#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

// The timer's step stays for so many frames at least, so that its anchors have started before it is completed.
static constexpr int TutorialStepSettleFrames = 10;

void WallManager::TryApplyArenaPreset() {
    // An early return leaves ArenaPresetPending as it is, and while that is set, CanStartTutorial
    // stays false.
    if (!WallFeature::IsEnabled() || !_arenaManager || !_arenaManager->IsInitialized()) return;
    _save->ArenaPresetPending = false;
    WallBuildState::ApplyArenaPreset(Layout(), *_save, League());

    // A player who fought duels before there was a wall meets its tutorial one duel later.
    const int played = _arenaManager->GetTotalGames(GameResult::Total);
    _save->MatchesPlayed = std::max(_save->MatchesPlayed, played);
    // With 7 duels played the tutorial waits for the 8th, and with none it waits for nothing.
    // Adding 1.0 makes the sum a double, so the largest int doesn't overflow.
    _save->TutorialMinGames = played < 1 ? 0 : ToInteger(played + 1.0);
    const ArenaPreset* preset = WallBuildState::ArenaPresetFor(League());
    // Only a player with earlier duels gets a gift. The amount is just noted here, and
    // TryGiveTutorialBricks hands it out after the tutorial.
    _save->TutorialGiftBricks = played > 0 && preset ? std::max(preset->bricks, 0) : 0;
    Save();
}

bool WallManager::CanStartTutorial() const {
    return WallFeature::IsEnabled() && !_save->ArenaPresetPending && _arenaManager && _arenaManager->IsInitialized() &&
           _arenaManager->GetTotalGames(GameResult::Total) >= _save->TutorialMinGames;
}

bool WallManager::IsWallTutorialActive() const {
    const TutorialSequence* active = _tutorialManager ? _tutorialManager->GetActiveTutorialSequence() : nullptr;
    return active && active->Id() == Constants::WallTutorialSequenceId;
}

bool WallManager::IsWallTutorialCompleted() const {
    return _tutorialManager && _tutorialManager->IsTutorialSequenceCompleted(Constants::WallTutorialSequenceId);
}

bool WallManager::IsTutorialTimerStep() const {
    return _tutorialManager && _tutorialManager->ActiveTutorialStepId() == TimerStepId;
}

bool WallManager::IsTutorialBuildFree() {
    if (!IsWallTutorialActive()) {
        // The flag is reset when this is called outside the tutorial, so a tutorial that starts
        // again can have its free build again.
        _tutorialBuildStarted = false;
        return false;
    }
    return !_tutorialBuildStarted &&
           _tutorialManager->IsTutorialStepCompleted(Constants::WallTutorialSequenceId, SelectStepId);
}

bool WallManager::IsTutorialJobAt(int column, int row) const {
    const WallJob* job = JobAt(column, row);
    // The mark alone isn't enough: once the tutorial is no longer active, GemsToSkipAt prices the
    // job like any other.
    return job && job->Tutorial && IsWallTutorialActive();
}

void WallManager::CompleteTutorialTimerSteps() {
    if (!_tutorialManager) return;
    const int64_t frame = Clock::Current().GetFrame();
    // A change of step restarts the count of frames. A timer step first seen at frame 100 is
    // completed here at frame 110 at the earliest, and only when a tutorial job is ready.
    if (_tutorialManager->ActiveTutorialStepId() != _observedTutorialStep) {
        _observedTutorialStep = _tutorialManager->ActiveTutorialStepId();
        _observedTutorialStepFrame = frame;
    }
    if (!IsWallTutorialActive() || !IsTutorialTimerStep()) return;
    if (frame - _observedTutorialStepFrame < TutorialStepSettleFrames) return;
    if (std::ranges::any_of(Jobs(), [](const auto& job) { return job->Tutorial && job->IsReady(); }))
        _tutorialManager->CompleteTutorialStep(_observedTutorialStep);
}

void WallManager::OnTutorialManagerSequenceCompleted(const std::string& sequenceId) {
    // A negative column means that no tutorial build is noted. The finished tutorial keeps its
    // build, so the note for the rollback is dropped.
    if (sequenceId != Constants::WallTutorialSequenceId || _save->TutorialColumn < 0) return;
    _save->ClearTutorialBuild();
    Save();
}

// A tutorial that was interrupted starts again from its first step, so its build is undone.
Task<> WallManager::RollbackUnfinishedTutorialAsync() {
    if (_save->TutorialColumn < 0 || !_tutorialManager) co_return;
    co_await NextFrame(_cts.GetToken());
    // Things may have changed during the frame of waiting, so the conditions are checked again:
    // the note may be gone, or the tutorial may be running.
    if (_save->TutorialColumn < 0 || IsWallTutorialActive()) co_return;
    if (IsWallTutorialCompleted()) {
        _save->ClearTutorialBuild();
        Save();
        co_return;
    }

    const int column = _save->TutorialColumn, row = _save->TutorialRow, level = _save->TutorialPrevState;
    Atomic([&] {
        std::erase_if(_save->Jobs, [&](const auto& job) { return job->IsAt(column, row); });
        _save->Set(column, row, level);
        Give(Constants::BricksCurrencyId, _save->TutorialBricks, "wall_tutorial_rollback");
        Give(Constants::SoftCurrencyId, _save->TutorialSoft, "wall_tutorial_rollback");
        // The note is cleared after the refunds have read it and in the same transaction, so the
        // same build isn't refunded twice.
        _save->ClearTutorialBuild();
        Save();
    });
    Log::Info(
        Format("[Wall] unfinished wall tutorial: build at ({0},{1}) rolled back to state {2}", column, row, level));
}

void WallManager::TryGiveTutorialBricks() {
    if (_tutorialGiftFailed || !_inventoriesManager || !IsWallTutorialCompleted()) return;
    // The gift and its reset to 0 are saved together, so it isn't given twice. After a failure the
    // flag stops further tries.
    _tutorialGiftFailed = !Atomic([this] {
        Give(Constants::BricksCurrencyId, _save->TutorialGiftBricks, "wall_tutorial_gift");
        _save->TutorialGiftBricks = 0;
        Save();
    });
}

}  // namespace game

#pragma once
// What is saved of the player's wall, under the key "wall_save". Times are ticks of 100 ns.
#include <memory>
#include <vector>

#include "engine/base/type.h"
#include "game/wall_meta/wall_build_state.h"

namespace game {

enum class WallJobState : uint8_t { None, Running, Ready };

// A job raises one slot by one level. When its time is up it waits to be claimed.
class WallJob : public Object {
    REFLECTED(WallJob, Object)
    static void Describe(Fields<WallJob>& fields);

public:
    bool IsAt(int column, int row) const { return Column == column && Row == row; }
    bool IsReady() const { return RemainingTicks <= 0; }
    float DoneShare() const;  // 0 to 1

    bool Tutorial = false;
    int Column = 0;
    int Row = 0;
    int Target = 0;             // The level that the slot gets.
    int64_t StartUtcTicks = 0;  // It also tells this job from a later one on the same slot.
    int64_t TotalTicks = 0;
    int64_t RemainingTicks = 0;
    bool RvUsed = false;            // A video has shortened the job.
    int64_t ServerAnchorTicks = 0;  // The server's time at the last anchor, or 0 before the first.
    int64_t CreditedSinceAnchorTicks = 0;
};

// The record is the player's WallBuildState together with all that the wall's manager has to remember.
class WallSaveData : public Object, public WallBuildState {
    REFLECTED(WallSaveData, Object)
    static void Describe(Fields<WallSaveData>& fields);
    void AfterRead();

public:
    static WallSaveData CreateNew(const WallLayout& layout);
    WallSaveData DeepCopy() const;

    WallJob* JobAt(int column, int row) const;  // The result may be null.
    void ClearTutorialBuild();

    // ---- These bring an older record up to date, in this order. Those that return true have to be saved.

    void GrowLegacySlots(const WallLayout& layout);
    void DropWhatLiesOutside(const WallLayout& layout);
    bool SplitWindows(const WallLayout& layout);
    void RestartUntimedJob();
    void MoveSingleJobToList();
    bool GrantStarterExtra(const WallLayout& layout);

    std::vector<std::shared_ptr<WallJob>> Jobs;  // The oldest comes first.
    int MatchesPlayed = 0;
    bool IntroSeen = false;
    bool WindowSplit = false;   // SplitWindows has run.
    bool StarterExtra = false;  // GrantStarterExtra has run.
    bool ArenaPresetPending = false;
    int TutorialMinGames = 0;    // The wall's tutorial waits for so many duels.
    int TutorialGiftBricks = 0;  // These bricks are due once that tutorial is passed.

    // The tutorial's build while it is unclaimed, with what it takes to undo it. The column is -1 when there is none.
    int TutorialColumn = -1;
    int TutorialRow = 0;
    int TutorialPrevState = 0;
    int TutorialBricks = 0;
    int TutorialSoft = 0;

    // Older saves had room for one job only. The column is -1 when there is none.
    int JobColumn = -1;
    int JobRow = 0;
    int JobTarget = 0;
    int64_t JobEndUtcTicks = 0;
    int64_t JobStartUtcTicks = 0;
    bool JobRvUsed = false;
    int64_t JobTotalTicks = 0;
    int64_t JobRemainingTicks = 0;
    int64_t JobServerAnchorTicks = 0;
    int64_t JobCreditedSinceAnchorTicks = 0;
};

}  // namespace game

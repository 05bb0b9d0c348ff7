#pragma once
// The manager owns the player's wall: the level of each slot, the build jobs, and the record that saves both.
//
//     if (wall.CanUpgrade(column, row)) wall.StartUpgrade(column, row);  // The player pays, and a timer starts.
//     if (wall.SlotJobState(column, row) == WallJobState::Ready) wall.Claim(column, row);
//
// Timers run on monotonic time while the game runs, so the device's clock can't change them. The time that the player
// was away is credited when a server tells the time (wall_clock.h). Queries of jobs credit the time that has passed
// first, which is why they aren't const.
#include <functional>
#include <memory>
#include <string>

#include "engine/scene/container.h"
#include "game/wall_meta/jobs/wall_clock.h"
#include "game/wall_meta/jobs/wall_save_data.h"
#include "game/wall_meta/wall_economy.h"

namespace game {

class AdvertisementManager;
class AnalyticsManager;
class ArenaManager;
class DatabaseManager;
class FactoriesManager;
class InventoriesManager;
class ItemsManager;
class ProgressManager;
class TutorialManager;
class VFXFactory;
class WallAtlasConfig;
class WallConfig;

class WallManager : public Object, public IInitializable, public ITickable, public IDisposable {
    REFLECTED(WallManager, Object, IInitializable, ITickable, IDisposable)
public:
    static constexpr std::string_view SaveKey = "wall_save";
    static constexpr std::string_view VideoPlacement = "wall_timer_skip";
    static constexpr std::string_view SelectStepId = "Select Wall", TimerStepId = "Speed Build";
    static constexpr std::string_view LeagueCheatKey = "Cheat_WallLeague", UnlockedCheatKey = "Cheat_WallUnlocked";

    static WallManager* Instance();  // Returns null before Initialize and after Dispose.
    static int UnlockAfterMatches() { return WallEconomy::Current().UnlockAfterMatches; }

    // The record has changed. Mere time that passes doesn't raise it, and a transaction raises it once.
    Event<> OnChanged{Failures::Logged};

    void Initialize() override;
    void Tick() override;
    void Dispose() override;

    // ---- The wall and the player.

    const WallLayout& Layout() const { return WallLayout::Default(); }
    const WallBuildState& State() const { return *_save; }
    int Bricks() const;
    int Soft() const;
    int Gems() const;
    int League() const;          // The player's arena, counted from 0.
    void AddBricks(int amount);  // A negative amount removes at most what he has.

    int MatchesPlayed() const { return _save->MatchesPlayed; }
    // A duel counts towards the unlock once, and only when it was begun with the wall on.
    void BeginMatch();
    void OnMatchFinished();
    bool CheatUnlocked() const;
    bool IsUnlocked() const;
    void MarkIntroSeen();

    // ---- Time.

    DateTime UtcNow();
    double Mono() const;
    void EnsureTimeSync();
    WallClock& GetClock() { return *_time; }  // It exists from Initialize on.

    // ---- Slots.

    bool IsSlotLocked(int column, int row) const;
    bool IsAdjacencyLocked(int column, int row) const;  // The column further in has to be built first.
    int NextState(int column, int row) const;
    int CostBricks(int column, int row);
    int CostSoft(int column, int row);
    int CostSeconds(int column, int row) const;
    // When it returns false, `reason` gets the text that tells the player why.
    bool CanUpgrade(int column, int row, std::string* reason = nullptr);
    bool AnyAffordable();

    // ---- Jobs. A pointer to a job may be null, and is good only until the next command.

    const std::vector<std::shared_ptr<WallJob>>& Jobs() const { return _save->Jobs; }
    int JobCount() const { return static_cast<int>(Jobs().size()); }
    const WallJob* JobAt(int column, int row) const { return _save->JobAt(column, row); }
    const WallJob* PrimaryJob();  // The first one that is ready, or else the one that will be next.
    WallJobState JobState();      // The state of that job.
    bool AnyReady() { return JobState() == WallJobState::Ready; }
    WallJobState SlotJobState(int column, int row);
    TimeSpan SlotJobLeft(int column, int row);
    int SlotJobTarget(int column, int row) const;  // Returns -1 without a job.
    bool SlotRvUsed(int column, int row) const;
    int GemsToSkipAt(int column, int row);
    bool CanHalveWithRvAt(int column, int row);

    void StartUpgrade(int column, int row);  // It does nothing unless CanUpgrade is true.
    bool SkipWithGems(int column, int row);  // The job is ready afterwards, and still has to be claimed.
    // Shows a video that shortens the job. `done` may be empty; it is told whether the video was watched.
    void HalveWithRv(int column, int row, std::function<void(bool)> done);
    int Claim(int column, int row);  // Returns the slot's index, or -1 when there was nothing to claim.

    // ---- The tutorial, whose one build is free and waits for the step that explains the timer.

    bool CanStartTutorial() const;
    bool IsWallTutorialActive() const;
    bool IsTutorialTimerStep() const;
    bool IsTutorialBuildPending() const { return IsWallTutorialActive() && !_tutorialBuildStarted; }
    bool IsTutorialBuildFree();
    bool IsTutorialJobAt(int column, int row) const;
    bool IsFrozen(const WallJob& job) const { return job.Tutorial && IsWallTutorialActive() && !IsTutorialTimerStep(); }

    // Runs `mutate` and saves the record and the currencies together. When anything fails, the record, the coins, the
    // gems and the bricks are as before, and the result is false.
    bool Atomic(const std::function<void()>& mutate);

    // ---- For cheats.

    void CheatDrainBricks();
    void CheatFinishJob();
    void CheatStartLongJob();
    void CheatSetAll(int level);
    void CheatReset();

private:
    void Construct(Needs needs, const WallConfig* wallConfig, WallAtlasConfig* atlasConfig,
                   FactoriesManager* factoriesManager);
    void ReadRecord();
    void MigrateRecord();
    void Save();
    void Checkpoint();
    void PersistNow();
    void Give(int32_t itemId, int amount, const char* placement);
    void Take(int32_t itemId, int amount, const char* placement);  // It takes at most what the player has.

    bool IsLeagueLocked(int column, int row) const;
    std::string GetRefusal(int column, int row);
    std::shared_ptr<WallJob> NewJob(int column, int row, int target, TimeSpan duration);
    void CreditJob();
    void OnServerAnchored(DateTime serverUtc);
    void ShortenJob(int column, int row, int64_t startUtcTicks);
    void SendClaimEvent(int level);

    bool IsWallTutorialCompleted() const;
    void CompleteTutorialTimerSteps();
    void OnTutorialManagerSequenceCompleted(const std::string& sequenceId);
    Task<> RollbackUnfinishedTutorialAsync();
    void TryApplyArenaPreset();
    void TryGiveTutorialBricks();

    // Any of these may be missing.
    DatabaseManager* _databaseManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;
    ItemsManager* _itemsManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    AnalyticsManager* _analyticsManager = nullptr;
    ProgressManager* _progressManager = nullptr;
    VFXFactory* _vfxFactory = nullptr;

    CancelSource _cts;
    std::shared_ptr<WallClock> _time;
    // After Initialize the record changes only in place. So a write batch that holds it also sees a rollback.
    std::shared_ptr<WallSaveData> _save = Make<WallSaveData>();
    Subscriptions _subscriptions;
    bool _isLive = false;
    bool _timeSyncStarted = false;
    bool _matchOpen = false;
    bool _inAtomic = false;
    bool _rvPending = false;
    double _lastCreditMono = 0;
    int64_t _uncheckpointedTicks = 0;

    bool _tutorialGiftFailed = false;
    bool _tutorialBuildStarted = false;
    std::string _observedTutorialStep;
    int64_t _observedTutorialStepFrame = 0;
};

}  // namespace game

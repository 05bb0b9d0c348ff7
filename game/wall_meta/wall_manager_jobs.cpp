// The rules of the slots, and a build job from its start to its claim.
#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "game/core/ids/constants.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"
#include "game/walls/match/wall_sounds.h"

namespace game {

namespace {

// A kill costs a job at most this much of its progress, plus the store's own delay.
constexpr int64_t CheckpointTicks = 10 * TimeSpan::TicksPerSecond;

int64_t ToTicks(double seconds) { return RoundToInteger<int64_t>(seconds * TimeSpan::TicksPerSecond); }

WallJobState GetState(const WallJob* job) {
    if (!job) return WallJobState::None;
    return job->IsReady() ? WallJobState::Ready : WallJobState::Running;
}

}  // namespace

// ---- Slots.

bool WallManager::IsLeagueLocked(int column, int row) const {
    // Only an empty slot can be locked by the league. A slot that is built stays open for upgrades
    // even when the player's league drops below its unlock.
    return State().Get(column, row) == 0 && League() < WallEconomy::UnlockLeague(Layout(), column, row);
}

bool WallManager::IsAdjacencyLocked(int column, int row) const {
    if (row != 0 || !Layout().HasSlot(column, row) || State().Get(column, row) > 0) return false;
    const int inner = Layout().Inner[column];
    // A negative inner index means that no column has to come first. The need is at least 1, so
    // with a configured 0 the inner column still has to be built.
    return inner >= 0 && State().Get(inner, 0) < std::max(1, WallEconomy::Current().AdjacencyNeedState);
}

bool WallManager::IsSlotLocked(int column, int row) const {
    return !Layout().HasSlot(column, row) || !Layout().IsSlotUsable(column, row) || IsLeagueLocked(column, row) ||
           IsAdjacencyLocked(column, row) || (row == 1 && State().Get(column, 0) == 0);
}

int WallManager::NextState(int column, int row) const {
    return WallBuildState::NextState(Layout(), column, row, State().Get(column, row));
}

int WallManager::CostBricks(int column, int row) {
    const int next = NextState(column, row);
    return IsTutorialBuildFree() || next <= State().Get(column, row) ? 0 : WallEconomy::SlotBricks(next, column, row);
}

int WallManager::CostSoft(int column, int row) {
    const int next = NextState(column, row);
    return IsTutorialBuildFree() || next <= State().Get(column, row) ? 0 : WallEconomy::SlotSoft(next, column, row);
}

int WallManager::CostSeconds(int column, int row) const {
    const int next = NextState(column, row);
    return next <= State().Get(column, row) ? 0 : WallEconomy::Seconds(next);
}

// The checks run in order and the first that fails gives the text. An empty string means that the
// upgrade may start, which is what CanUpgrade tests.
std::string WallManager::GetRefusal(int column, int row) {
    if (!WallFeature::IsEnabled()) return "UNAVAILABLE";
    if (IsSlotLocked(column, row)) {
        // Leagues count from 0 and the text counts from 1: an unlock league of 2 reads UNLOCKS IN
        // ARENA 3.
        if (IsLeagueLocked(column, row))
            return Format("UNLOCKS IN ARENA {0}", WallEconomy::UnlockLeague(Layout(), column, row) + int64_t{1});
        return IsAdjacencyLocked(column, row) ? "BUILD THE NEXT COLUMN INWARD FIRST" : "BUILD BELOW FIRST";
    }
    // The prices are 0 when there is no higher state, so the checks of bricks and coins below
    // wouldn't stop a finished slot.
    if (State().Get(column, row) >= WallBuildState::MaxState()) return "MAX";
    if (JobAt(column, row)) return "BUILD IN PROGRESS";
    if (Bricks() < CostBricks(column, row)) return "NOT ENOUGH BRICKS";
    if (Soft() < CostSoft(column, row)) return "NOT ENOUGH COINS";
    return {};
}

bool WallManager::CanUpgrade(int column, int row, std::string* reason) {
    const std::string refusal = GetRefusal(column, row);
    if (reason) *reason = refusal;
    return refusal.empty();
}

bool WallManager::AnyAffordable() {
    for (int column = 0; column < Layout().ColumnCount(); ++column)
        for (int row = 0; row < WallLayout::Rows; ++row)
            if (CanUpgrade(column, row)) return true;
    return false;
}

// ---- Queries of jobs.

const WallJob* WallManager::PrimaryJob() {
    CreditJob();
    const WallJob* next = nullptr;
    for (const auto& job : Jobs()) {
        if (job->IsReady()) return job.get();
        // The comparison is strict, so equal times keep the earlier job. With 50, 30 and 30
        // seconds left, the second job is returned.
        if (!next || job->RemainingTicks < next->RemainingTicks) next = job.get();
    }
    return next;
}

WallJobState WallManager::JobState() { return GetState(PrimaryJob()); }

WallJobState WallManager::SlotJobState(int column, int row) {
    CreditJob();
    return GetState(JobAt(column, row));
}

TimeSpan WallManager::SlotJobLeft(int column, int row) {
    CreditJob();
    const WallJob* job = JobAt(column, row);
    // CreditJob can push the remaining ticks below 0, so a finished job reports 0 instead of a
    // negative time.
    return TimeSpan(job && !job->IsReady() ? job->RemainingTicks : 0);
}

int WallManager::SlotJobTarget(int column, int row) const {
    const WallJob* job = JobAt(column, row);
    return job ? job->Target : -1;
}

bool WallManager::SlotRvUsed(int column, int row) const {
    const WallJob* job = JobAt(column, row);
    return job && job->RvUsed;
}

int WallManager::GemsToSkipAt(int column, int row) {
    const WallJob* job = JobAt(column, row);
    // While the tutorial is active, its job costs no gems to skip, so SkipWithGems passes even for
    // a player without gems.
    if (!job || IsTutorialJobAt(column, row)) return 0;
    return WallEconomy::GemsToSkip(job->Target, SlotJobLeft(column, row).GetTotalSeconds(),
                                   TimeSpan(std::max<int64_t>(job->TotalTicks, 0)).GetTotalSeconds());
}

bool WallManager::CanHalveWithRvAt(int column, int row) {
    // _rvPending is one flag for the whole wall, so a pending video blocks the others, and RvUsed
    // allows each job one shortening.
    return WallFeature::IsEnabled() && _advertisementManager && !_rvPending &&
           SlotJobState(column, row) == WallJobState::Running && !SlotRvUsed(column, row);
}

// ---- Timers.

void WallManager::CreditJob() {
    // Both moments are rounded instead of their difference, so that the errors of many frames don't add up.
    const double now = Mono();
    // If five frames last 0.4 ticks each, rounding each difference would credit 0 every time,
    // while the rounded moments 0, 0, 1, 1, 2, 2 credit 2 ticks in total. The mark moves even when
    // there are no jobs.
    const int64_t delta = ToTicks(now) - ToTicks(std::exchange(_lastCreditMono, now));
    if (delta <= 0) return;

    bool isAnyCredited = false, hasAnyFinished = false;
    for (const auto& job : Jobs()) {
        if (job->IsReady() || IsFrozen(*job)) continue;
        job->RemainingTicks -= delta;
        // OnServerAnchored subtracts this count, so the same time isn't credited a second time
        // from the server's clock.
        if (job->ServerAnchorTicks > 0) job->CreditedSinceAnchorTicks += delta;
        isAnyCredited = true;
        hasAnyFinished |= job->IsReady();
    }
    if (!isAnyCredited) return;
    _uncheckpointedTicks += delta;
    if (_uncheckpointedTicks >= CheckpointTicks || hasAnyFinished) Checkpoint();
}

// Each job gets the time that has passed on the server beyond what it was credited. Credit is never taken back.
void WallManager::OnServerAnchored(DateTime serverUtc) {
    // The local time has to be counted first. Otherwise the gap below would include it, and the
    // next CreditJob would credit it again.
    CreditJob();
    if (Jobs().empty()) return;
    for (const auto& job : Jobs()) {
        if (job->ServerAnchorTicks > 0 && !job->IsReady() && !IsFrozen(*job)) {
            // With an anchor at second 1000, 300 seconds credited since and a server time of 1500,
            // the gap is 200 seconds.
            const int64_t gap = serverUtc.GetTicks() - (job->ServerAnchorTicks + job->CreditedSinceAnchorTicks);
            if (gap > 0) job->RemainingTicks -= gap;
        }
        // Frozen and ready jobs get the new anchor too, so the time up to now doesn't turn up as a
        // gap at the next anchoring.
        job->ServerAnchorTicks = serverUtc.GetTicks();
        job->CreditedSinceAnchorTicks = 0;
    }
    Save();
}

// ---- Commands.

std::shared_ptr<WallJob> WallManager::NewJob(int column, int row, int target, TimeSpan duration) {
    CreditJob();  // The new job must not get the time that passed before it began.
    auto job = Make<WallJob>();
    job->Column = column;
    job->Row = row;
    job->Target = target;
    job->StartUtcTicks = UtcNow().GetTicks();
    job->TotalTicks = job->RemainingTicks = duration.GetTicks();
    // Without server time the anchor stays 0 until OnServerAnchored sets the first one, and no gap
    // is credited for the time before it.
    job->ServerAnchorTicks = _time && _time->HasServerTime() ? _time->ServerNowTicks() : 0;
    return job;
}

void WallManager::StartUpgrade(int column, int row) {
    if (!CanUpgrade(column, row)) return;
    EnsureTimeSync();
    // The prices are read before the transaction sets _tutorialBuildStarted. After that the
    // tutorial's build is no longer free, and CostBricks and CostSoft would give the full price.
    const int target = NextState(column, row), bricks = CostBricks(column, row), coins = CostSoft(column, row);
    const TimeSpan duration = TimeSpan::FromSeconds(CostSeconds(column, row));
    const bool wasTutorialBuildStarted = _tutorialBuildStarted;

    const bool isStarted = Atomic([&] {
        Take(Constants::BricksCurrencyId, bricks, "wall_build");
        Take(Constants::SoftCurrencyId, coins, "wall_build");
        const std::shared_ptr<WallJob> job = NewJob(column, row, target, duration);
        job->Tutorial = IsWallTutorialActive();
        if (job->Tutorial) {
            _tutorialBuildStarted = true;
            // These fields let RollbackUnfinishedTutorialAsync give back what was paid and restore
            // the slot's level.
            _save->TutorialColumn = column;
            _save->TutorialRow = row;
            _save->TutorialPrevState = State().Get(column, row);
            _save->TutorialBricks = bricks;
            _save->TutorialSoft = coins;
        }
        _save->Jobs.push_back(job);
        Save();
    });
    if (!isStarted) {
        _tutorialBuildStarted = wasTutorialBuildStarted;  // The tutorial's build stays free for the next try.
        return;
    }
    WallSounds::Ui(target == 1 ? WallUiSound::Build : WallUiSound::Upgrade);
}

bool WallManager::SkipWithGems(int column, int row) {
    if (!WallFeature::IsEnabled() || SlotJobState(column, row) != WallJobState::Running || !_inventoriesManager)
        return false;
    const int price = GemsToSkipAt(column, row);
    if (Gems() < price) return false;
    return Atomic([&] {
        Take(Constants::HardCurrencyId, price, "wall_skip");
        if (WallJob* job = _save->JobAt(column, row)) job->RemainingTicks = 0;
        Save();
    });
}

void WallManager::HalveWithRv(int column, int row, std::function<void(bool)> done) {
    if (!done) done = [](bool) {};
    if (!CanHalveWithRvAt(column, row)) return done(false);
    // The start time is kept instead of the job's pointer, which may no longer be valid when the
    // video ends.
    const int64_t startUtcTicks = JobAt(column, row)->StartUtcTicks;
    _rvPending = true;
    const auto finish = [=, this, token = _cts.GetToken()](bool isWatched) {
        // The lambda holds its own token, so it can check for cancellation before it touches the
        // manager. After a cancellation `done` isn't called.
        if (token.IsCancelled()) return;
        _rvPending = false;
        // The credit has to come before the cut. With 600 seconds left, a video of 30 seconds and
        // a fraction of 0.5, the job goes to 570 and then to 285; in the other order it would end
        // at 270.
        CreditJob();
        if (isWatched) ShortenJob(column, row, startUtcTicks);
        done(isWatched);
    };
    _advertisementManager->ShowRewardedVideo(finish, std::string(VideoPlacement));
}

// The job may have been claimed, skipped or replaced while the video ran.
void WallManager::ShortenJob(int column, int row, int64_t startUtcTicks) {
    WallJob* job = _save->JobAt(column, row);
    if (!job || job->StartUtcTicks != startUtcTicks || job->RvUsed || job->IsReady()) return;
    job->RemainingTicks -=
        ToInteger<int64_t>(static_cast<double>(job->RemainingTicks) * WallEconomy::Current().RvTimeFraction);
    job->RvUsed = true;
    Save();
}

int WallManager::Claim(int column, int row) {
    if (!WallFeature::IsEnabled() || SlotJobState(column, row) != WallJobState::Ready) return -1;
    const WallJob* claimed = JobAt(column, row);
    // The target is copied because erase_if below drops the job that `claimed` points to.
    const int target = claimed->Target;
    _save->Set(column, row, target);
    std::erase_if(_save->Jobs, [claimed](const auto& job) { return job.get() == claimed; });
    // A claimed build is kept, so the note that a later rollback would act on is cleared.
    if (_save->TutorialColumn == column && _save->TutorialRow == row) _save->ClearTutorialBuild();
    Save();
    WallSounds::Ui(WallUiSound::Claim);
    SendClaimEvent(target);
    return WallLayout::SlotIndex(column, row);
}

void WallManager::SendClaimEvent(int level) {
    if (!_analyticsManager) return;
    // Indexes that count from 0 are sent from 1, and a missing manager reports 1. Claim has
    // already set the slot, so the count of built walls includes it.
    const AnalyticsProperties properties{
        {"arena", (_arenaManager ? _arenaManager->SelectedLeagueIndex() : 0) + 1},
        {"player level", (_progressManager ? _progressManager->CurrentLevel() : 0) + 1},
        {"walls built", std::ranges::count_if(State().Slots, [](int slot) { return slot > 0; })},
        {"wall level", level}};
    _analyticsManager->SendCustomEvent("Wall Claimed", properties, "custom");
}

}  // namespace game

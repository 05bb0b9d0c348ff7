/*
 * Describes the saved record of the wall, cuts damaged values after reading, and brings older
 * records up to date step by step. The order of the steps matters. Jobs outside the layout must go
 * before SplitWindows looks up the job's column, and RestartUntimedJob must fill in the times
 * before MoveSingleJobToList copies them. GrantStarterExtra comes last because it looks for jobs
 * in the list only. WindowSplit and StarterExtra keep their steps from running twice.
 */
#include "game/wall_meta/jobs/wall_save_data.h"

#include <algorithm>

#include "engine/base/date_time.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/space/math.h"

namespace game {

REGISTER(WallJob)
void WallJob::Describe(Fields<WallJob>& fields) {
    fields("Tutorial", &WallJob::Tutorial);
    fields("Column", &WallJob::Column);
    fields("Row", &WallJob::Row);
    fields("Target", &WallJob::Target);
    fields("StartUtcTicks", &WallJob::StartUtcTicks);
    fields("TotalTicks", &WallJob::TotalTicks);
    fields("RemainingTicks", &WallJob::RemainingTicks);
    fields("RvUsed", &WallJob::RvUsed);
    fields("ServerAnchorTicks", &WallJob::ServerAnchorTicks);
    fields("CreditedSinceAnchorTicks", &WallJob::CreditedSinceAnchorTicks);
}

float WallJob::DoneShare() const {
    // With 600 ticks in total and 150 remaining, the share is 0.75. A job without a total yields 0
    // instead of a division by zero, and the clamp covers remaining times below 0 or above the
    // total.
    return TotalTicks >= 1 ? Clamp01(1 - static_cast<float>(RemainingTicks) / static_cast<float>(TotalTicks)) : 0;
}

REGISTER(WallSaveData)
void WallSaveData::Describe(Fields<WallSaveData>& fields) {
    // The fields of the single job are described beside Jobs so that an older record can still be
    // read and then moved to the list.
    fields("Slots", &WallSaveData::Slots);
    fields("JobColumn", &WallSaveData::JobColumn);
    fields("JobRow", &WallSaveData::JobRow);
    fields("JobTarget", &WallSaveData::JobTarget);
    fields("JobEndUtcTicks", &WallSaveData::JobEndUtcTicks);
    fields("JobStartUtcTicks", &WallSaveData::JobStartUtcTicks);
    fields("JobRvUsed", &WallSaveData::JobRvUsed);
    fields("MatchesPlayed", &WallSaveData::MatchesPlayed);
    fields("IntroSeen", &WallSaveData::IntroSeen);
    fields("WindowSplit", &WallSaveData::WindowSplit);
    fields("StarterExtra", &WallSaveData::StarterExtra);
    fields("ArenaPresetPending", &WallSaveData::ArenaPresetPending);
    fields("TutorialMinGames", &WallSaveData::TutorialMinGames);
    fields("TutorialGiftBricks", &WallSaveData::TutorialGiftBricks);
    fields("TutorialColumn", &WallSaveData::TutorialColumn);
    fields("TutorialRow", &WallSaveData::TutorialRow);
    fields("TutorialPrevState", &WallSaveData::TutorialPrevState);
    fields("TutorialBricks", &WallSaveData::TutorialBricks);
    fields("TutorialSoft", &WallSaveData::TutorialSoft);
    fields("JobTotalTicks", &WallSaveData::JobTotalTicks);
    fields("JobRemainingTicks", &WallSaveData::JobRemainingTicks);
    fields("JobServerAnchorTicks", &WallSaveData::JobServerAnchorTicks);
    fields("JobCreditedSinceAnchorTicks", &WallSaveData::JobCreditedSinceAnchorTicks);
    fields("Jobs", &WallSaveData::Jobs);
}

// Absurd numbers of a damaged file are cut, so that no sum of them overflows.
void WallSaveData::AfterRead() {
    static constexpr int MostLevels = 1000, MostOfAnything = 1'000'000'000;
    // The limit is about 2.8e18 ticks, so even three such values add up to less than the 9.2e18
    // that an int64_t holds.
    static constexpr int64_t MostTicks = TimeSpan::TicksPerDay * 365 * 9000;
    const auto cutLevel = [](int& level) { level = std::clamp(level, 0, MostLevels); };
    const auto cutTicks = [](auto&... ticks) { ((ticks = std::clamp<int64_t>(ticks, 0, MostTicks)), ...); };

    std::ranges::for_each(Slots, cutLevel);
    cutLevel(JobTarget);
    for (int* count : {&MatchesPlayed, &TutorialGiftBricks, &TutorialBricks, &TutorialSoft})
        *count = std::clamp(*count, 0, MostOfAnything);
    cutTicks(JobEndUtcTicks, JobStartUtcTicks, JobRemainingTicks, JobServerAnchorTicks, JobCreditedSinceAnchorTicks);
    // Null entries must go first, because the loop below, JobAt and DeepCopy dereference each job.
    std::erase(Jobs, nullptr);
    for (const auto& job : Jobs) {
        cutLevel(job->Target);
        cutTicks(job->RemainingTicks, job->ServerAnchorTicks, job->CreditedSinceAnchorTicks);
    }
}

WallSaveData WallSaveData::CreateNew(const WallLayout& layout) {
    WallSaveData record;
    record.Slots = CreateStarter(layout).Slots;
    // The starter wall already has separate window slots and the extra block, so both migrations
    // must find their flags set and leave a new record alone.
    record.WindowSplit = record.StarterExtra = record.ArenaPresetPending = true;
    return record;
}

WallSaveData WallSaveData::DeepCopy() const {
    WallSaveData copy = *this;
    // The copied list still points to the jobs of the original. Without new objects, a change to a
    // job in one record would show in the other.
    for (auto& job : copy.Jobs) job = Make<WallJob>(*job);
    return copy;
}

WallJob* WallSaveData::JobAt(int column, int row) const {
    // The list owns the job, so the pointer holds only while the job stays in it. If several jobs
    // share a slot, the first one is returned.
    const auto job = std::ranges::find_if(Jobs, [&](const auto& job) { return job->IsAt(column, row); });
    return job == Jobs.end() ? nullptr : job->get();
}

void WallSaveData::ClearTutorialBuild() {
    TutorialColumn = -1;
    TutorialRow = TutorialPrevState = TutorialBricks = TutorialSoft = 0;
}

// ---- Older records.

void WallSaveData::GrowLegacySlots(const WallLayout& layout) {
    constexpr int SlotsOfSevenColumns = 14;
    // Seven columns with two rows make 14 slots. The old levels keep their indices, and the added
    // slots are 0, which means empty.
    if (Slots.size() == SlotsOfSevenColumns && layout.SlotCount() > SlotsOfSevenColumns)
        Slots.resize(layout.SlotCount());
}

void WallSaveData::DropWhatLiesOutside(const WallLayout& layout) {
    const auto isOutside = [&](std::string_view what, int column, int row) {
        // HasSlot must be asked first, because the column may not exist in Columns. A job in the
        // gap counts as outside too.
        if (layout.HasSlot(column, row) && layout.Columns[column].Kind != WallColumnKind::Gap) return false;
        Log::Warning(Format("[Wall] {0} at ({1},{2}) lies outside the wall and is dropped", what, column, row));
        return true;
    };
    if (JobColumn >= 0 && isOutside("job", JobColumn, JobRow)) JobColumn = -1;
    std::erase_if(Jobs, [&](const auto& job) { return isOutside("job", job->Column, job->Row); });
    // A tutorial's build outside the wall stays recorded for its refund. Get and Set ignore its slot.
}

bool WallSaveData::SplitWindows(const WallLayout& layout) {
    // The flag is needed because a top slot that is empty by choice looks just like one from
    // before the split.
    if (WindowSplit) return false;
    MigrateWindowSplit(layout, *this);
    // The player has paid for the whole column, but the job will only raise its bottom.
    const bool isWindowJob = JobColumn >= 0 && JobRow == 0 && layout.Columns[JobColumn].Kind == WallColumnKind::Window;
    // If the bottom has level 2 and the job raises it to 3, the migration has just set the top to
    // 2, and this lifts it to 3 at once. The bottom follows when the job is done.
    if (isWindowJob && Get(JobColumn, 1) < JobTarget) Set(JobColumn, 1, JobTarget);
    WindowSplit = true;
    return true;
}

void WallSaveData::RestartUntimedJob() {
    // A job without a total comes from a record that knew only its start and end.
    if (JobColumn < 0 || JobTotalTicks > 0) return;
    // The job begins anew with its full length: a start of 1000 and an end of 4000 give 3000
    // ticks, however much time has passed since. At least 1 tick is set, so the job counts as
    // timed even if its end is not after its start.
    JobTotalTicks = JobRemainingTicks = std::max<int64_t>(1, JobEndUtcTicks - JobStartUtcTicks);
    JobServerAnchorTicks = JobCreditedSinceAnchorTicks = 0;
}

void WallSaveData::MoveSingleJobToList() {
    // If the list already has a job on this slot, that one stays and the single job is discarded.
    if (JobColumn >= 0 && !JobAt(JobColumn, JobRow)) {
        WallJob& job = *Jobs.emplace_back(Make<WallJob>());
        job.Column = JobColumn;
        job.Row = JobRow;
        job.Target = JobTarget;
        job.StartUtcTicks = JobStartUtcTicks;
        job.TotalTicks = JobTotalTicks;
        job.RemainingTicks = JobRemainingTicks;
        job.RvUsed = JobRvUsed;
        job.ServerAnchorTicks = JobServerAnchorTicks;
        job.CreditedSinceAnchorTicks = JobCreditedSinceAnchorTicks;
    }
    // Clearing the column in both cases keeps a later call from adding the job again.
    JobColumn = -1;
}

bool WallSaveData::GrantStarterExtra(const WallLayout& layout) {
    if (StarterExtra) return false;
    const int column = StarterExtraColumn(layout);
    // A slot that is already built or has a job under way is left alone. The flag below is set all
    // the same, so the block is not offered again later.
    if (column >= 0 && Get(column, 0) == 0 && !JobAt(column, 0)) Set(column, 0, 1);
    StarterExtra = true;
    return true;
}

}  // namespace game

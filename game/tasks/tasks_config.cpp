/*
 * Turns an authored task asset into a list the player can work on, and tells when that list has
 * run out. The copying constructor picks the next sequence and has Deal copy its tasks, so
 * progress and claims stay on the copy. The copy leaves _taskSequenses empty, which is why Refill
 * must be handed an authored sequence to take further tasks from. Both AfterRead methods remove
 * null entries first, since the loops over tasks, sequences and milestones dereference the
 * pointers unchecked.
 */
#include "game/tasks/tasks_config.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/services/time/wrong_clock.h"

namespace game {

REGISTER(TaskSequense)
REGISTER(TasksConfig)
REGISTER(TasksConfig::TaskReward)

static const TaskList NoTasks;

// ---- TaskSequense

void TaskSequense::Describe(Fields<TaskSequense>& fields) {
    fields("_id", &TaskSequense::_id)("_activeTasks", &TaskSequense::_activeTasks);
    fields("_maxTask", &TaskSequense::_maxTask)("_minTask", &TaskSequense::_minTask);
    fields("_comletedTasks", &TaskSequense::_comletedTasks);
}

void TaskSequense::AfterRead() {
    if (_activeTasks) std::erase(*_activeTasks, nullptr);
}

std::shared_ptr<TaskSequense> TaskSequense::Deal(const TaskSequense& authored) {
    auto dealt = Make<TaskSequense>();
    dealt->_id = authored._id;
    dealt->_maxTask = authored._maxTask;
    dealt->_minTask = authored._minTask;
    // The list is created even when nothing is copied into it, because HasActiveList tells a dealt
    // sequence from an outdated save.
    TaskList& tasks = dealt->_activeTasks.emplace();
    // With _maxTask 3 and five authored tasks, the first three are copied and the other two wait
    // for Refill.
    for (const TaskPtr& task : authored.ActiveTasks())
        if (std::ssize(tasks) < authored._maxTask) tasks.push_back(Make<Tasks::Task>(*task));
    return dealt;
}

// The result is a reference, so a missing list is answered with the static empty one, which
// outlives the call.
const TaskList& TaskSequense::ActiveTasks() const { return _activeTasks ? *_activeTasks : NoTasks; }

void TaskSequense::Refill(const TaskSequense& authored) {
    if (!_activeTasks) return;
    const auto isDone = [this](const Tasks::Task& task) {
        return std::ranges::find(_comletedTasks, task.Id()) != _comletedTasks.end();
    };
    int32_t claimed = 0;
    for (const TaskPtr& task : *_activeTasks) {
        if (!task->IsClaimed()) continue;
        ++claimed;
        // Ids are recorded even when the minimum below is not met. Claimed tasks then stay in the
        // list and are met again on the next call, so the check prevents a second entry.
        if (!isDone(*task)) _comletedTasks.push_back(task->Id());
    }
    // With _minTask 3 and two claimed tasks the list stays as it is. With _minTask 0 it goes on
    // even when nothing is claimed.
    if (claimed < _minTask) return;

    Drop(&Tasks::Task::IsClaimed);
    for (const TaskPtr& task : authored.ActiveTasks()) {
        if (std::ssize(*_activeTasks) >= _maxTask) break;
        // Example with _maxTask 2 and authored tasks A, B, C, D: A was claimed and dropped, B is
        // active. A is skipped as done, B as active, C is added, and the loop stops at two tasks.
        const bool isActive = std::ranges::find(*_activeTasks, task->Id(), &Tasks::Task::Id) != _activeTasks->end();
        if (!isActive && !isDone(*task)) _activeTasks->push_back(Make<Tasks::Task>(*task));
    }
}

void TaskSequense::Drop(const std::function<bool(Tasks::Task&)>& predicate) {
    if (!_activeTasks) return;
    std::erase_if(*_activeTasks, [&](const TaskPtr& task) {
        const bool isDropped = predicate(*task);
        if (isDropped) task->Dispose();
        return isDropped;
    });
}

// ---- TasksConfig

void TasksConfig::TaskReward::Describe(Fields<TaskReward>& fields) {
    fields("_reward", &TaskReward::_reward);
    fields("_isClaimed", &TaskReward::_isClaimed)("_isCompleted", &TaskReward::_isCompleted);
}

void TasksConfig::Describe(Fields<TasksConfig>& fields) {
    fields("_expId", &TasksConfig::_expId)("_taskSequenses", &TasksConfig::_taskSequenses);
    fields("_dailyTasksRewards", &TasksConfig::_dailyTasksRewards)("_isRepeatable", &TasksConfig::_isRepeatable);
    fields("_resetTimer", &TasksConfig::_resetTimer)("_startDateTime", &TasksConfig::_startDateTime);
    fields("_taskSequense", &TasksConfig::_taskSequense);
    fields("_resetAtLocalMidnight", &TasksConfig::_resetAtLocalMidnight);
}

void TasksConfig::AfterRead() {
    constexpr int LastYear = 9999;
    // NextResetTime adds a day or the timer to this date, and in the last year that sum could pass
    // the end of the calendar.
    if (_startDateTime.GetYear() == LastYear) throw FormatError("The tasks begin at the end of the calendar.");
    std::erase(_taskSequenses, nullptr);
    // The loop walks a temporary copy of the map, because entries are removed from the original on
    // the way.
    for (const auto& [threshold, milestone] : Milestones(_dailyTasksRewards))
        if (!milestone) _dailyTasksRewards.Remove(threshold);
}

TasksConfig::TasksConfig(const TasksConfig& asset, const std::optional<UID>& previousSequence)
    : _expId(asset._expId),
      _isRepeatable(asset._isRepeatable),
      _resetTimer(asset._resetTimer),
      _startDateTime(asset._startDateTime),
      _resetAtLocalMidnight(asset._resetAtLocalMidnight) {
    // Each milestone becomes a new object, so that its completed and claimed marks don't reach the
    // asset. The reward it points to is shared.
    for (const auto& [threshold, milestone] : asset._dailyTasksRewards)
        _dailyTasksRewards.Add(threshold, Make<TaskReward>(*milestone));

    const auto& sequences = asset._taskSequenses;
    if (sequences.empty()) return;
    // For sequences A, B, C, a previous A leads to B and a previous C wraps round to A. An unknown
    // or absent id ends at end() and also gives A.
    auto next = previousSequence ? std::ranges::find(sequences, *previousSequence, &TaskSequense::ID) : sequences.end();
    if (next != sequences.end()) ++next;
    if (next == sequences.end()) next = sequences.begin();
    _taskSequense = TaskSequense::Deal(**next);
}

std::vector<TasksConfig::Milestones::Entry> TasksConfig::GetSortedMilestones() const {
    std::vector<Milestones::Entry> sorted(_dailyTasksRewards.begin(), _dailyTasksRewards.end());
    std::ranges::sort(sorted, {}, &Milestones::Entry::key);
    return sorted;
}

int32_t TasksConfig::MaxExperience() const {
    // The maximum of an empty range is undefined, hence the check.
    return _dailyTasksRewards.empty() ? 0 : std::ranges::max(_dailyTasksRewards, {}, &Milestones::Entry::key).key;
}

const TaskList& TasksConfig::ActiveTasks() const { return _taskSequense ? _taskSequense->ActiveTasks() : NoTasks; }

DateTime TasksConfig::NextResetTime() const {
    // For a start on the 5th at 14:30, the midnight rule gives 00:00 on the 6th, while a timer of
    // 24 hours gives 14:30 on the 6th.
    return _resetAtLocalMidnight ? _startDateTime.GetDate() + TimeSpan::FromDays(1) : _startDateTime + _resetTimer;
}

bool TasksConfig::IsResetDue() const {
    const DateTime now = Clock::Current().GetLocalNow();
    // A start time far ahead of now would push the reset just as far away, so a start that
    // IsFromWrongClock reports makes the list due as well.
    return _isRepeatable && (now >= NextResetTime() || IsFromWrongClock(_startDateTime, now));
}

}  // namespace game

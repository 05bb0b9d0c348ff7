#pragma once
// A task list. The authored asset holds all its sequences. The manager plays on a copy, which holds one sequence and is
// also the saved record.
#include <optional>

#include "engine/base/date_time.h"
#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/items/rewards/rewards.h"
#include "game/tasks/task.h"

namespace game {

class TaskSequense : public Object {
    REFLECTED(TaskSequense, Object)
    static void Describe(Fields<TaskSequense>& fields);

public:
    // Makes the sequence of a new copy: it holds copies of the first MaxTask tasks, and none is done yet.
    static std::shared_ptr<TaskSequense> Deal(const TaskSequense& authored);

    const UID& ID() const { return _id; }
    bool HasActiveList() const { return _activeTasks.has_value(); }
    const TaskList& ActiveTasks() const;
    const std::vector<UID>& ComletedTasks() const { return _comletedTasks; }
    int32_t MaxTask() const { return _maxTask; }
    int32_t MinTask() const { return _minTask; }

    // Once MinTask tasks are claimed, it replaces them with the next authored tasks that have not been done.
    void Refill(const TaskSequense& authored);
    // Removes and disposes the tasks for which the predicate holds.
    void Drop(const std::function<bool(Tasks::Task&)>& predicate);

private:
    void AfterRead();

    UID _id;
    std::optional<TaskList> _activeTasks;  // An outdated save has no list.
    int32_t _maxTask = 10;
    int32_t _minTask = 0;
    std::vector<UID> _comletedTasks;
};

class TasksConfig : public Asset {
    REFLECTED(TasksConfig, Asset)
    static void Describe(Fields<TasksConfig>& fields);

public:
    // A milestone of the list: the reward for a number of task points.
    class TaskReward : public Object {
        REFLECTED(TaskReward, Object)
        static void Describe(Fields<TaskReward>& fields);

    public:
        const std::shared_ptr<ComplexReward>& Reward() const { return _reward; }
        bool IsCompleted() const { return _isCompleted; }  // The points have reached it.
        bool IsClaimed() const { return _isClaimed; }
        void SetCompleted() { _isCompleted = true; }
        void SetClaimed() { _isClaimed = true; }

        bool IsReserved = false;  // Its reward is being granted. This flag is not saved.

    private:
        std::shared_ptr<ComplexReward> _reward;
        bool _isClaimed = false, _isCompleted = false;
    };
    using Milestones = Map<int32_t, std::shared_ptr<TaskReward>>;  // by the points that each needs

    TasksConfig() = default;
    // Makes a copy with the sequence that follows the previous one, or with the first sequence.
    TasksConfig(const TasksConfig& asset, const std::optional<UID>& previousSequence);

    // The amount of this item is the player's task points.
    const UIDRef<ItemsConfig>& ExpId() const { return _expId; }
    const Milestones& DailyTasksRewards() const { return _dailyTasksRewards; }
    std::vector<Milestones::Entry> GetSortedMilestones() const;  // in ascending order
    int32_t MaxExperience() const;                               // 0 without milestones

    const std::vector<std::shared_ptr<TaskSequense>>& TaskSequenses() const { return _taskSequenses; }
    TaskSequense* TasksSequense() const { return _taskSequense.get(); }  // or none
    const TaskList& ActiveTasks() const;                                 // empty without a sequence

    // These times are the device's local ones.
    DateTime StartDateTime() const { return _startDateTime; }
    void SetStartDate(DateTime start) { _startDateTime = start; }
    TimeSpan ResetTimer() const { return _resetTimer; }
    DateTime NextResetTime() const;
    bool IsRepeatable() const { return _isRepeatable; }
    bool IsResetDue() const;  // never for a list that isn't repeatable
    // A saved copy follows the asset's present rule about midnight.
    void TakeResetRule(const TasksConfig& asset) { _resetAtLocalMidnight = asset._resetAtLocalMidnight; }

private:
    void AfterRead();

    UIDRef<ItemsConfig> _expId;
    std::vector<std::shared_ptr<TaskSequense>> _taskSequenses;
    Milestones _dailyTasksRewards;
    bool _isRepeatable = false;
    TimeSpan _resetTimer;
    DateTime _startDateTime;
    std::shared_ptr<TaskSequense> _taskSequense;
    bool _resetAtLocalMidnight = false;
};

}  // namespace game

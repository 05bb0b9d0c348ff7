/*
 * Turns a task into text, a progress bar and a state, and a task list's config into a countdown.
 * Each Initialize first passes its data through Accept, which remembers a match and gives null for
 * another kind, so a view keeps what it showed before when the data isn't meant for it. The task
 * views draw at once, while the timer only stores the config and draws in its fixed update.
 */
#include "game/screens/tasks/task_views.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui.h"

namespace game {

REGISTER(AbstractTaskView)
REGISTER(TaskTextView)
REGISTER(TaskProgressBarView)
REGISTER(TaskConditionView)
REGISTER(TaskTimerView)

void TaskTextView::Describe(Fields<TaskTextView>& fields) { FIELDS(_taskTextLabel); }

void TaskTextView::Initialize(DataRef data) {
    const auto* task = Accept<Tasks::Task>(data);
    if (!task) return;
    constexpr std::string_view Mark = "{value}";
    std::string text = task->TaskText();
    // With a target of 5, "Win {value} fights" becomes "Win 5 fights". The search resumes where
    // the number was put in, and as digits can't form the mark again, the loop ends. Without a
    // ValueCondition the text stays as written.
    if (const auto* counter = Cast<ValueCondition>(task->CompleteCondition().get()))
        for (size_t at = text.find(Mark); at != text.npos; at = text.find(Mark, at))
            text.replace(at, Mark.size(), std::to_string(counter->SatisfyingValue()));
    _taskTextLabel->SetText(text);
}

void TaskProgressBarView::Describe(Fields<TaskProgressBarView>& fields) { FIELDS(_taskCounterLabel, _progressImage); }

void TaskProgressBarView::Initialize(DataRef data) {
    const auto* task = Accept<Tasks::Task>(data);
    if (!task) return;
    const auto* counter = Cast<ValueCondition>(task->CompleteCondition().get());
    const int current = counter ? counter->CurrentValue() : task->CompleteCondition()->WasSatisfied();
    const int required = counter ? counter->SatisfyingValue() : 1;
    _taskCounterLabel->SetText(Format("{0}/{1}", current, required));
    // 3 of 4 fills the bar to 0.75. A target of zero or less shows a full bar and avoids the
    // division.
    _progressImage->SetFillAmount(required > 0 ? float(current) / float(required) : 1);
}

void TaskConditionView::Describe(Fields<TaskConditionView>& fields) { FIELDS(_taskStates); }

void TaskConditionView::AfterRead() {
    // Initialize looks up one of these three states and executes its step without a check, so each
    // state needs one.
    RequireSteps(_taskStates, {TaskState::Claimed, TaskState::Completed, TaskState::NonCompleted});
}

void TaskConditionView::Initialize(DataRef data) {
    const auto* task = Accept<Tasks::Task>(data);
    if (!task) return;
    game::Initialize(AllSteps(_taskStates), nullptr);
    // The claimed state is tested first and wins over CanBeClaimed.
    const TaskState state = task->IsClaimed()      ? TaskState::Claimed
                            : task->CanBeClaimed() ? TaskState::Completed
                                                   : TaskState::NonCompleted;
    _taskStates[state]->Execute().Forget();
}

void TaskTimerView::Describe(Fields<TaskTimerView>& fields) { FIELDS(_tasksTimerLabel); }

void TaskTimerView::Initialize(DataRef data) {
    if (auto* config = Accept<TasksConfig>(data)) _tasksConfig = config;
}

void TaskTimerView::OnFixedUpdate() {
    if (_tasksConfig) {
        // After the reset time the difference is negative, and the maximum holds it at zero.
        const TimeSpan left = std::max(_tasksConfig->NextResetTime() - Clock::Current().GetLocalNow(), TimeSpan());
        // The hours come from the total ticks, so a day isn't lost: 1 day, 2 hours, 5 minutes and
        // 9 seconds reads "26:05:09".
        _tasksTimerLabel->SetText(Format("{0}:{1:00}:{2:00}", left.GetTicks() / TimeSpan::TicksPerHour,
                                         left.GetMinutes(), left.GetSeconds()));
    }
    Ui::Current().layout.Rebuild(*_tasksTimerLabel->GetRect().GetParentRect());
}

}  // namespace game

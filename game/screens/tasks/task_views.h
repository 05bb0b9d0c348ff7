#pragma once
// These views show the parts of a task's card and of a list's header. Each ignores data of any other kind.
#include "game/screens/tasks/state_steps.h"
#include "game/tasks/tasks_config.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

// The base of the views that show one kind of data and remember it.
class AbstractTaskView : public AbstractDataView {
    REFLECTED(AbstractTaskView, AbstractDataView)
public:
    DataRef LastData() const override { return _lastData; }

protected:
    // Remembers and returns the data when it is a T, and returns none otherwise.
    template <class T>
    T* Accept(const DataRef& data) {
        T* accepted = data.As<T>();
        if (accepted) _lastData = data;
        return accepted;
    }

private:
    DataRef _lastData;
};

class TaskTextView : public AbstractTaskView {
    REFLECTED(TaskTextView, AbstractTaskView)
    static void Describe(Fields<TaskTextView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    Ref<Label> _taskTextLabel;
};

// A task that doesn't count is shown as "0/1" or "1/1".
class TaskProgressBarView : public AbstractTaskView {
    REFLECTED(TaskProgressBarView, AbstractTaskView)
    static void Describe(Fields<TaskProgressBarView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    Ref<Label> _taskCounterLabel;
    Ref<Image> _progressImage;
};

class TaskConditionView : public AbstractTaskView {
    REFLECTED(TaskConditionView, AbstractTaskView)
    static void Describe(Fields<TaskConditionView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void AfterRead();
    void Construct(Container& container) { Inject(AllSteps(_taskStates), container); }

    StateSteps<TaskState> _taskStates;
};

// The view counts down to the next reset of a list, and stays at zero until the list is dealt anew.
class TaskTimerView : public AbstractTaskView {
    REFLECTED(TaskTimerView, AbstractTaskView)
    static void Describe(Fields<TaskTimerView>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnFixedUpdate() override;

private:
    Ref<Label> _tasksTimerLabel;
    Ref<TasksConfig> _tasksConfig;
};

}  // namespace game

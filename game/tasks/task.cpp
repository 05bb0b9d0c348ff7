/*
 * Turns authored tasks into running ones and forwards the events of their conditions as events of
 * the task. StartTasks links, injects and initialises each task in list order, and Dispose cuts
 * the forwarding and stops the conditions.
 */
#include "game/tasks/task.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"

namespace game::Tasks {

REGISTER(Task)
void Task::Describe(Fields<Task>& fields) {
    fields("_taskText", &Task::_taskText)("_translationKey", &Task::_translationKey);
    fields("_isGuaranteed", &Task::_isGuaranteed)("_isDependentOnPrevious", &Task::_isDependentOnPrevious);
    fields("_appearanceCondition", &Task::_appearanceCondition)("_completeCondition", &Task::_completeCondition);
    fields("_goToBehaviour", &Task::_goToBehaviour)("_reward", &Task::_reward);
    // The claimed flag and the id are described along with the authored content. _isClaimedNow is
    // not, so a loaded task doesn't report a fresh claim.
    fields("_isClaimed", &Task::_isClaimed)("_dataId", &Task::_dataId);
}

void Task::AfterRead() {
    // Copying, starting and claiming all dereference this condition without a check. The
    // appearance condition may be missing.
    if (!_completeCondition) throw FormatError("a task needs a _completeCondition");
    Localization::CheckAuthoredKey(_translationKey);
}

// NOLINTNEXTLINE(bugprone-copy-constructor-init): The copy is a new object, to which nothing refers yet.
Task::Task(const Task& authored)
    : Object(),
      _taskText(authored.TaskText()),
      _translationKey(authored._translationKey),
      _isGuaranteed(authored._isGuaranteed),
      _isDependentOnPrevious(authored._isDependentOnPrevious),
      _appearanceCondition(authored._appearanceCondition ? authored._appearanceCondition->CopyInstance() : nullptr),
      _completeCondition(authored._completeCondition->CopyInstance()),
      _goToBehaviour(authored._goToBehaviour),
      _reward(authored._reward),
      _isClaimed(authored._isClaimed),
      _dataId(authored._dataId) {}

const std::string& Task::TaskText() const {
    // A translation key wins over the plain text.
    return _translationKey.empty() ? _taskText : Localization::GetTranslation(_translationKey);
}

std::string Task::EditorLabel() const {
    // Here the plain text wins, and no translation is looked up.
    if (!_taskText.empty()) return _taskText;
    return _translationKey.empty() ? "Task" : _translationKey;
}

engine::Task<> Task::Initialize() {
    // StartTasks injects before it calls this, so the wait matters only to a caller that starts
    // the task earlier.
    if (!_objectResolver) co_await Until([this] { return _objectResolver != nullptr; });
    if (_goToBehaviour) {
        Inject({_goToBehaviour}, *_objectResolver);
        _goToBehaviour->Initialize(nullptr);
    }
    // Injection precedes Initialize because conditions reach their managers through injected
    // pointers.
    _objectResolver->Inject(*_completeCondition);
    if (_reward) _objectResolver->Inject(*_reward);
    _completeCondition->Initialize();
    // Dropping earlier subscriptions keeps a repeated call from forwarding each event twice.
    _subscriptions = {};
    _subscriptions.Add(_completeCondition->OnSatisfied.Subscribe([this](Condition&) { OnSatisfied.Raise(*this); }));
    if (_appearanceCondition) {
        _objectResolver->Inject(*_appearanceCondition);
        _appearanceCondition->Initialize();
        _subscriptions.Add(
            _appearanceCondition->OnSatisfied.Subscribe([this](Condition&) { OnAppeared.Raise(*this); }));
    }
    // The cast gives null for a condition that doesn't count, and such a task raises no progress.
    if (const auto* counter = Cast<ValueCondition>(_completeCondition.get()))
        _subscriptions.Add(
            counter->OnValueChanged.Subscribe([this](int value) { OnProgressChanged.Raise(*this, value); }));
    if (const auto* group = Cast<AndCondition>(_completeCondition.get()))
        _subscriptions.Add(group->OnChanged.Subscribe([this] { OnMemberCounted.Raise(); }));
}

void Task::Dispose() {
    // Forwarding ends first, so nothing that the conditions raise while stopping leaves the task.
    _subscriptions = {};
    _completeCondition->Dispose();
    if (_appearanceCondition) _appearanceCondition->Dispose();
}

engine::Task<> Task::ExecuteGoTo() {
    if (_goToBehaviour) co_await _goToBehaviour->Execute();
    // It is raised after the behaviour has finished, and also when there is none.
    OnGoToExecuted.Raise(*this);
}

}  // namespace game::Tasks

namespace game {

void StartTasks(const TaskList& tasks, Container& container) {
    Tasks::Task* previous = nullptr;
    for (const TaskPtr& task : tasks) {
        // A dependent task at the head of the list gets null, which IsAccessible treats as
        // accessible. Otherwise it waits only for its direct predecessor to be claimed.
        if (task->IsDependentOnPrevious()) task->SetDependentTask(previous);
        container.Inject(*task);
        task->Initialize().Forget();
        previous = task.get();
    }
}

}  // namespace game

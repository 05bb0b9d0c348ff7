/*
 * Watches for the moment a condition turns from false to true and tells its listeners. Initialize
 * subscribes through Listen and then runs Check, which the sources call again on a change; Check
 * compares with the last answer and progress, raises OnChanged and leads to Satisfy. A listener
 * may destroy the condition during an event, so code that goes on after one holds a Ref to itself.
 */
#include "game/core/conditions/condition.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/cloner.h"
#include "engine/scene/container.h"

namespace game {
REGISTER(Condition)
REGISTER(ValueCondition)
REGISTER(VoidCondition)
REGISTER(ConditionGroup)
REGISTER(AndCondition)
REGISTER(OrCondition)
REGISTER(NotCondition)

void Condition::Describe(Fields<Condition>& fields) {
    fields("_isRepeatable", &Condition::_isRepeatable);
    fields("_wasSatisfied", &Condition::_wasSatisfied, Use::Saved)("_isActive", &Condition::_isActive, Use::Saved);
}

void Condition::Initialize() {
    if (std::exchange(_isInitialized, true)) return;
    // A condition that was saved as satisfied won't raise OnSatisfied again, unless it is
    // repeatable.
    _isActive = _isRepeatable || !_wasSatisfied;
    Listen();
    Check();
}

void Condition::Dispose() { _sources.Unsubscribe(); }

void Condition::Reset(Object*) {
    Dispose();
    // Clearing _isInitialized lets Initialize run again; after Dispose alone it would return at
    // once.
    _wasSatisfied = _isActive = _isInitialized = _held = false;
    _progress = 0;
}

void Condition::Reconsider() {
    if (!_wasSatisfied || IsSatisfying()) return;
    Reset();
    Initialize();
}

// With a target of 3 and a count going from 2 to 3, HandleProgress stores 3, then OnChanged and
// OnSatisfied follow. The new answer is kept before the events, so a nested call doesn't report
// the same change twice.
void Condition::Check() {
    const bool holds = IsSatisfying(), cameTrue = holds && !_held;
    const float progress = Progress();
    const bool isFurther = std::exchange(_progress, progress) != progress;
    if (std::exchange(_held, holds) == holds && !isFurther) return;
    const Ref<Condition> self(this);
    if (isFurther) HandleProgress();
    if (self) OnChanged.Raise();
    if (self && cameTrue && _isActive) Satisfy();
}

void Condition::ForceComplete() {
    if (_wasSatisfied) return;
    const Ref<Condition> self(this);
    OnChanged.Raise();
    if (self) Satisfy();
}

void Condition::Satisfy() {
    _wasSatisfied = true;
    _isActive = _isRepeatable;
    OnSatisfied.Raise(*this);
}

std::shared_ptr<Condition> Condition::CopyInstance() const { return Cast<Condition>(Cloner::CloneData(*this)); }

void ValueCondition::Describe(Fields<ValueCondition>& fields) {
    fields("_satisfyingValue", &ValueCondition::_satisfyingValue);
    fields("_currentValue", &ValueCondition::_currentValue, Use::Saved);
    fields("_previousValue", &ValueCondition::_previousValue, Use::Saved);
}

void ValueCondition::Count(int amount) {
    if (IsOver()) return;
    // Adding as double keeps two large ints from overflowing.
    _currentValue = ToInteger(static_cast<double>(_currentValue) + amount);
    Check();
}

void ValueCondition::HandleProgress() {
    // Stored before Satisfy runs, because CurrentValue answers from this field once the condition
    // is over.
    _currentValue = CurrentValue();
    OnValueChanged.Raise(_currentValue);
}

void ValueCondition::Reset(Object* data) {
    Condition::Reset(data);
    _currentValue = _previousValue = 0;
}

void ConditionGroup::Describe(Fields<ConditionGroup>& fields) { fields("_conditions", &ConditionGroup::_conditions); }

void ConditionGroup::Construct(Container& container) {
    for (const auto& condition : _conditions) container.Inject(*condition);
}

void ConditionGroup::Reset(Object* data) {
    Condition::Reset(data);
    for (const auto& condition : _conditions) condition->Reset(data);
}

void ConditionGroup::Listen() {
    for (const auto& condition : _conditions) {
        // Children start first, so their opening events don't reach the group; its own Check
        // follows Listen and reads them all.
        condition->Initialize();
        Keep(condition->OnChanged.Subscribe([this] { Check(); }));
    }
}

// An empty group holds, and so does an empty NotCondition, but not an empty OrCondition.
bool AndCondition::IsSatisfying() const {
    return std::ranges::all_of(GetConditions(), [](const auto& condition) { return condition->IsSatisfying(); });
}
// Children at 5 of 3 and 0 of 1 give 5 of 4, yet the group doesn't hold: IsSatisfying asks each
// child instead of comparing sums.
float AndCondition::Progress() const {
    float sum = 0;
    for (const auto& condition : GetConditions()) sum += condition->Progress();
    return sum;
}
float AndCondition::Required() const {
    float sum = 0;
    for (const auto& condition : GetConditions()) sum += condition->Required();
    return sum;
}
bool OrCondition::IsSatisfying() const {
    return std::ranges::any_of(GetConditions(), [](const auto& condition) { return condition->IsSatisfying(); });
}
bool NotCondition::IsSatisfying() const {
    return std::ranges::none_of(GetConditions(), [](const auto& condition) { return condition->IsSatisfying(); });
}

}  // namespace game

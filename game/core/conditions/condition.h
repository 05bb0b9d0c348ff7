#pragma once
// Something that can come true: authored in quests, tasks, tutorials and unlocks, and copied for each owner.
//
//     auto condition = data.GetCondition().CopyInstance();
//     container.Inject(*condition);                        // its services
//     _met = condition->OnSatisfied.Subscribe([this](Condition&) { Unlock(); });
//     condition->Initialize();                             // may tell at once
//
// A concrete condition says whether it holds and what can change that:
//
//     bool IsSatisfying() const override { return _quests->IsCompleted(_questId); }
//     void Listen() override { Keep(_quests->OnQuestCompleted.Subscribe([this](int) { Check(); })); }
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class Condition : public Object {
    REFLECTED(Condition, Object)
    static void Describe(Fields<Condition>& fields);

public:
    Event<Condition&> OnSatisfied;  // when it comes true: once, or each time when it is repeatable
    Event<> OnChanged;              // progress or satisfaction changed; before OnSatisfied

    // Starts listening and checks at once. Later calls do nothing.
    void Initialize();
    // Stops listening.
    void Dispose();
    // Forgets that it was satisfied; Initialize starts it again. `data` is what the condition is used for next, for a
    // class that depends on it, or none.
    virtual void Reset(Object* data = nullptr);
    // Waits anew when what had satisfied it was taken back; otherwise it stays as it is.
    void Reconsider();

    // Whether it holds now; needs the services, not Initialize.
    virtual bool IsSatisfying() const = 0;
    // Whether it has held since it began to listen, or in the save it comes from.
    bool WasSatisfied() const { return _wasSatisfied; }
    virtual float Progress() const { return IsSatisfying() ? 1 : 0; }
    virtual float Required() const { return 1; }

    // Meets it now, whatever it asks for.
    void ForceComplete();

    // A new condition of the same class with the same configuration and state. It still needs its services.
    std::shared_ptr<Condition> CopyInstance() const;

protected:
    // Subscribes to all that can change the answer.
    virtual void Listen() {}
    void Keep(Subscription subscription) { _sources.Add(std::move(subscription)); }
    // Call it when something has changed. The condition may be gone afterwards.
    void Check();
    // Progress changed; OnChanged comes next.
    virtual void HandleProgress() {}

    // It came true and won't tell again.
    bool IsOver() const { return _wasSatisfied && !_isRepeatable; }

private:
    void Satisfy();

    bool _isRepeatable = false;
    bool _wasSatisfied = false;
    bool _isActive = false;  // tells when it comes true
    bool _isInitialized = false;
    bool _held = false;  // at the last check, like the progress
    float _progress = 0;
    Subscriptions _sources;
};

// Satisfied when a number reaches its target. A derived class reads the number from a service, or counts by itself:
//
//     int ReadValue() const override { return _wins->GetCount(); }
//     void Listen() override { Keep(_duel->OnHeadShot.Subscribe([this] { Count(1); })); }
class ValueCondition : public Condition {
    REFLECTED(ValueCondition, Condition)
    static void Describe(Fields<ValueCondition>& fields);

public:
    ValueCondition() = default;
    explicit ValueCondition(int satisfyingValue) : _satisfyingValue(satisfyingValue) {}

    Event<int> OnValueChanged;  // the new value

    int SatisfyingValue() const { return _satisfyingValue; }
    // Stays where it was when the condition came true.
    int CurrentValue() const { return IsOver() ? _currentValue : ReadValue(); }
    int GetCurrentValue() const { return CurrentValue(); }
    // What the value was when SavePrevious was last called: progress is shown from there.
    int PreviousValue() const { return _previousValue; }
    void SavePrevious() { _previousValue = CurrentValue(); }

    bool IsSatisfying() const override { return ReadValue() >= _satisfyingValue; }
    float Progress() const override { return static_cast<float>(CurrentValue()); }
    float Required() const override { return static_cast<float>(_satisfyingValue); }
    void Reset(Object* data = nullptr) override;

protected:
    virtual int ReadValue() const { return _currentValue; }
    // The condition may be gone afterwards.
    void Count(int amount);
    void HandleProgress() override;

private:
    int _satisfyingValue = 1;
    int _currentValue = 0;
    int _previousValue = 0;
};

// Satisfied as soon as it is initialised.
class VoidCondition : public Condition {
    REFLECTED(VoidCondition, Condition)
public:
    bool IsSatisfying() const override { return true; }
};

// ---- conditions of conditions

class ConditionGroup : public Condition {
    REFLECTED(ConditionGroup, Condition)
    static void Describe(Fields<ConditionGroup>& fields);

public:
    ConditionGroup() = default;
    explicit ConditionGroup(std::vector<std::shared_ptr<Condition>> conditions) : _conditions(std::move(conditions)) {}

    void Construct(Container& container);
    void Reset(Object* data = nullptr) override;

protected:
    void Listen() override;
    const std::vector<std::shared_ptr<Condition>>& GetConditions() const { return _conditions; }

private:
    std::vector<std::shared_ptr<Condition>> _conditions;
};

class AndCondition : public ConditionGroup {
    REFLECTED(AndCondition, ConditionGroup)
public:
    using ConditionGroup::ConditionGroup;
    bool IsSatisfying() const override;
    // These are the sums over its conditions, so every step of one of them is a change of the whole.
    float Progress() const override;
    float Required() const override;
};

class OrCondition : public ConditionGroup {
    REFLECTED(OrCondition, ConditionGroup)
public:
    using ConditionGroup::ConditionGroup;
    bool IsSatisfying() const override;
};

// Satisfied while none of its conditions holds.
class NotCondition : public ConditionGroup {
    REFLECTED(NotCondition, ConditionGroup)
public:
    using ConditionGroup::ConditionGroup;
    bool IsSatisfying() const override;
};

}  // namespace game

#pragma once
// A quest of the player, with its own copies of its entry's conditions. It is activated when all its activate
// conditions have been satisfied. Only then do its complete conditions begin to listen.
#include <memory>
#include <vector>

#include "game/core/attributes/attributable.h"
#include "game/core/conditions/condition.h"

namespace game {

class QuestData;

class Quest : public Attributable {
    REFLECTED(Quest, Attributable)
    static void Describe(Fields<Quest>& fields);

public:
    Quest() = default;
    explicit Quest(const QuestData& data);

    Event<Quest&> OnActivated, OnCompleted, OnProgressChanged;

    bool IsActivated() const { return _isActivated; }
    bool IsCompleted() const { return _isCompleted; }
    // Both add up the complete conditions that are still open.
    float Progress() const;
    float Required() const;

    // Starts the conditions. The quest may be activated and completed within the call.
    void Initialize();
    // Completes the quest as if its open conditions had been satisfied.
    void Complete();

private:
    struct Watched {
        std::shared_ptr<Condition> condition;
        Subscription onSatisfied = {}, onChanged = {};
    };
    using Conditions = std::vector<Watched>;

    void Construct(Container& container);
    void Start(Conditions& conditions, void (Quest::*onSatisfied)(Condition&));
    void HandleActivation(Condition& condition);
    void HandleCompletion(Condition& condition);

    bool _isActivated = false;
    bool _isCompleted = false;
    Conditions _activateConditions, _completeConditions;  // those that are still open
};

}  // namespace game

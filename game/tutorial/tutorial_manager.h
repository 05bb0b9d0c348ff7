#pragma once
// Decides which tutorial is played, and remembers those that the player has passed. One sequence is active at a time, the
// others wait for it. What the player sees of a step, its anchors do (tutorial_step_anchor.h).

#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/core/purchase_state.h"
#include "game/tutorial/tutorial_config.h"

namespace game {

class DatabaseManager;
class TutorialStepAnchor;

class TutorialManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(TutorialManager, Object, IInitializable, IPurchaseState)
public:
    // A subscriber's failure is logged, so that a passed sequence is still saved and the next one still starts.
    Event<const std::string&> OnSequenceStarted{Failures::Logged};
    Event<const std::string&> OnStepCompleted{Failures::Logged};
    Event<const std::string&> OnSequenceCompleted{Failures::Logged};

    const TutorialConfig& GetConfig() const { return *_tutorialConfig; }

    // Returns false also for a sequence that isn't configured.
    bool IsTutorialSequenceCompleted(std::string_view sequenceId) const;
    // Returns false when its sequence isn't active, and throws when that isn't configured.
    bool IsTutorialStepCompleted(std::string_view sequenceId, std::string_view stepId) const;
    const TutorialSequence* GetTutorialSequence(std::string_view sequenceId) const;  // or none

    const TutorialSequence* GetActiveTutorialSequence() const { return _activeTutorialSequence; }  // or none
    const std::string& ActiveTutorialStepId() const { return _activeTutorialStepId; }              // empty: none
    const TutorialSequence* GetActiveTutorialSequenceByStep(std::string_view stepId) const;
    TutorialStepAnchor* GetActiveTutorialStepAnchor() const;  // the first one, or none

    // Starts it, now or when its turn comes. False when that has been asked for before; throws when it isn't configured.
    bool RequestTutorialSequence(std::string_view sequenceId);
    bool RequestTutorialSequence(const TutorialSequence& sequence);
    // Does nothing when the step isn't the active one.
    void CompleteTutorialStep(std::string stepId);
    // Completes all its steps, whether it is active or not.
    void CompleteTutorialSequence(std::string_view sequenceId);
    void SkipActiveTutorial();

    void RegisterTutorialAnchor(TutorialStepAnchor& anchor);
    void UnregisterTutorialAnchor(TutorialStepAnchor& anchor);

    void Initialize() override;
    // What a purchase has made due is not due when the purchase is taken back: its condition begins anew.
    std::string CapturePurchaseState() const override { return {}; }
    void RestorePurchaseState(std::string_view state) override;

private:
    // What starts a sequence when it comes true.
    struct Activation {
        std::shared_ptr<Condition> condition;
        const TutorialSequence* sequence;
        Subscription onSatisfied;
    };

    void Construct(Needs needs) { needs(_tutorialConfig, _databaseManager, _container); }
    void ActivateByCondition(const TutorialSequence& sequence);
    Task<> HandleSatisfied(std::shared_ptr<Condition> condition);
    void Start(const TutorialSequence& sequence);
    void Enqueue(const TutorialSequence& sequence);
    void StartNext();
    void RemoveActivations(const TutorialSequence& sequence);
    void Pass(const TutorialSequence& sequence, const std::vector<std::string>& skippedSteps = {});
    void ForEachAnchor(const std::string& stepId, void (TutorialStepAnchor::*action)());

    TutorialConfig* _tutorialConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    Container* _container = nullptr;
    std::vector<std::string> _passedTutorialSequence;  // the first one first
    const TutorialSequence* _activeTutorialSequence = nullptr;
    std::string _activeTutorialStepId;
    std::vector<const TutorialSequence*> _pendingTutorialSequences;  // the highest priority first
    std::vector<Activation> _activationConditions;
    std::vector<TutorialStepAnchor*> _tutorialStepAnchors;
    bool _isInitializing = false;
};

}  // namespace game

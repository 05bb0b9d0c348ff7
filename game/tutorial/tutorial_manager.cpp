/*
 * Runs one tutorial sequence at a time, from its request to the saved record that it is passed. A
 * request starts the sequence, or queues it by priority while another is active. Completing the
 * active step deactivates its anchors and activates those of the next step; after the last step
 * the sequence is passed and the queue moves on. Anchors and subscribers are called in the middle
 * of this and may call back, so the state is set before such calls or checked again after them.
 */
#include "game/tutorial/tutorial_manager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/services/saves/database_manager.h"
#include "game/tutorial/tutorial_step_anchor.h"

namespace game {

REGISTER(TutorialManager)

template <class List, class T>
static bool Contains(const List& list, const T& value) {
    return std::ranges::find(list, value) != list.end();
}

void TutorialManager::Initialize() {
    if (const auto passed = _databaseManager->Find<std::vector<std::string>>(_tutorialConfig->TutorialDatabaseKey()))
        _passedTutorialSequence = *passed;

    // While this is set, requests only fill the queue. Otherwise the first sequence of the config
    // would start at once, whatever the priorities of those after it.
    _isInitializing = true;  // the one with the highest priority comes first
    for (const TutorialSequence* sequence : _tutorialConfig->TutorialSequences()) {
        if (IsTutorialSequenceCompleted(sequence->Id())) continue;
        if (sequence->HasActivationCondition()) ActivateByCondition(*sequence);
        if (sequence->ActivationMode() == TutorialSequenceActivationMode::WithoutCondition)
            RequestTutorialSequence(*sequence);
    }
    _isInitializing = false;
    StartNext();
}

// ---- questions

bool TutorialManager::IsTutorialSequenceCompleted(std::string_view sequenceId) const {
    return Contains(_passedTutorialSequence, sequenceId);
}

bool TutorialManager::IsTutorialStepCompleted(std::string_view sequenceId, std::string_view stepId) const {
    if (IsTutorialSequenceCompleted(sequenceId)) return true;
    const TutorialSequence* const sequence = GetTutorialSequence(sequenceId);
    if (!sequence) throw std::invalid_argument("Unknown sequence: [" + std::string(sequenceId) + "]");
    // The active step itself isn't completed yet: with the steps a, b, c and b active, only a is.
    return sequence == _activeTutorialSequence && sequence->IsBefore(stepId, _activeTutorialStepId);
}

const TutorialSequence* TutorialManager::GetTutorialSequence(std::string_view sequenceId) const {
    if (sequenceId.empty()) return nullptr;
    for (const TutorialSequence* sequence : _tutorialConfig->TutorialSequences())
        if (sequence->Id() == sequenceId) return sequence;
    return nullptr;
}

const TutorialSequence* TutorialManager::GetActiveTutorialSequenceByStep(std::string_view stepId) const {
    return stepId == _activeTutorialStepId ? _activeTutorialSequence : nullptr;
}

TutorialStepAnchor* TutorialManager::GetActiveTutorialStepAnchor() const {
    for (TutorialStepAnchor* anchor : _tutorialStepAnchors)
        if (_activeTutorialSequence && anchor->Id() == _activeTutorialStepId) return anchor;
    return nullptr;
}

// ---- what begins a sequence

bool TutorialManager::RequestTutorialSequence(std::string_view sequenceId) {
    if (const TutorialSequence* sequence = GetTutorialSequence(sequenceId)) return RequestTutorialSequence(*sequence);
    throw std::invalid_argument("Unknown tutorial sequence: [" + std::string(sequenceId) + "]");
}

// A sequence is taken on once: one that is active, queued or passed is refused, so it can't stand
// in the queue twice.
bool TutorialManager::RequestTutorialSequence(const TutorialSequence& sequence) {
    if (&sequence == _activeTutorialSequence || Contains(_pendingTutorialSequences, &sequence) ||
        IsTutorialSequenceCompleted(sequence.Id()))
        return false;
    if (_activeTutorialSequence || _isInitializing)
        Enqueue(sequence);
    else
        Start(sequence);
    return true;
}

void TutorialManager::ActivateByCondition(const TutorialSequence& sequence) {
    if (!sequence.ActivationCondition())
        return Log::Warning("Tutorial sequence [" + sequence.Id() +
                            "] has Condition activation mode, but activation condition is missing.");
    // Each activation works on its own copy, so the condition in the config isn't the one that is
    // initialized and disposed of here.
    const std::shared_ptr<Condition> condition = sequence.ActivationCondition()->CopyInstance();
    _container->Inject(*condition);
    _activationConditions.push_back(
        {condition, &sequence, condition->OnSatisfied.Subscribe([this, condition = condition.get()](Condition&) {
             // The handler holds a plain pointer, because a shared one inside the condition's own
             // event would keep the condition alive for ever. The shared pointer from the list
             // then keeps it alive while HandleSatisfied waits.
             for (const Activation& activation : _activationConditions)
                 if (activation.condition.get() == condition) return HandleSatisfied(activation.condition).Forget();
         })});
    // This comes after the entry is stored and subscribed, so that a condition which comes true
    // right here is still heard and found in the list.
    condition->Initialize();
}

// The wait can be long, so everything is looked up again after it. If the condition was satisfied
// twice meanwhile, two of these tasks wait; the first one removes the entry and the second finds
// none.
Task<> TutorialManager::HandleSatisfied(std::shared_ptr<Condition> condition) {
    co_await Until([this] { return IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId); });
    const auto activation = std::ranges::find(_activationConditions, condition, &Activation::condition);
    if (activation == _activationConditions.end()) co_return;  // passed meanwhile
    if (!condition->WasSatisfied()) co_return;                 // taken back, and still waited for
    // This refers to the sequence itself and not to the entry, so it outlives the erase below.
    const TutorialSequence& sequence = *activation->sequence;
    _activationConditions.erase(activation);
    condition->Dispose();
    RequestTutorialSequence(sequence);
}

void TutorialManager::RestorePurchaseState(std::string_view) {
    for (const Activation& activation : _activationConditions) activation.condition->Reconsider();
}

void TutorialManager::Start(const TutorialSequence& sequence) {
    if (sequence.TutorialSteps().empty())
        throw std::invalid_argument("Tutorial sequence [" + sequence.Id() + "] has no steps.");
    // The active sequence and step are set before the event, so that subscribers see the new
    // state. If one of them completes the first step already, ForEachAnchor notices and doesn't
    // activate its anchors.
    _activeTutorialSequence = &sequence;
    _activeTutorialStepId = sequence.TutorialSteps().front();
    OnSequenceStarted.Raise(sequence.Id());
    ForEachAnchor(sequence.TutorialSteps().front(), &TutorialStepAnchor::Activate);
}

// The sequence goes behind all that have its priority or a higher one.
void TutorialManager::Enqueue(const TutorialSequence& sequence) {
    const auto priorityOf = [this](const TutorialSequence* each) { return _tutorialConfig->GetPriority(each->Id()); };
    // The queue falls in priority, hence std::greater. A new 3 in 5, 3, 3, 1 goes in front of the
    // 1, so equals keep the order of their requests.
    const auto place =
        std::ranges::upper_bound(_pendingTutorialSequences, priorityOf(&sequence), std::greater(), priorityOf);
    _pendingTutorialSequences.insert(place, &sequence);
}

void TutorialManager::StartNext() {
    if (_activeTutorialSequence) return;
    while (!_pendingTutorialSequences.empty()) {
        const TutorialSequence& sequence = *_pendingTutorialSequences.front();
        // It leaves the queue before Start, whose subscribers and anchors may change the queue
        // themselves. One that was passed while it waited is dropped.
        _pendingTutorialSequences.erase(_pendingTutorialSequences.begin());
        if (!IsTutorialSequenceCompleted(sequence.Id())) return Start(sequence);
    }
}

// ---- what ends steps and sequences

void TutorialManager::CompleteTutorialStep(std::string stepId) {
    // The step id is taken by value, because callers pass _activeTutorialStepId itself, which is
    // overwritten below.
    if (!_activeTutorialSequence || stepId != _activeTutorialStepId) return;
    const TutorialSequence& sequence = *_activeTutorialSequence;
    const std::string next = sequence.GetNextStep(stepId);
    // The step has to be still the active one here, since ForEachAnchor stops as soon as it isn't.
    ForEachAnchor(stepId, &TutorialStepAnchor::Deactivate);
    OnStepCompleted.Raise(stepId);
    // An anchor or a subscriber may have moved the tutorial on meanwhile; it must not be set back.
    if (GetActiveTutorialSequenceByStep(stepId) != &sequence) return;
    _activeTutorialStepId = next;
    if (!next.empty()) return ForEachAnchor(next, &TutorialStepAnchor::Activate);
    // Cleared before Pass, so that a sequence which a subscriber requests on completion can start
    // at once. StartNext then finds it active and leaves the queue alone.
    _activeTutorialSequence = nullptr;
    Pass(sequence);
    StartNext();
}

void TutorialManager::CompleteTutorialSequence(std::string_view sequenceId) {
    const TutorialSequence* const sequence = GetTutorialSequence(sequenceId);
    if (!sequence) return;
    if (sequence == _activeTutorialSequence) {
        while (sequence == _activeTutorialSequence) CompleteTutorialStep(_activeTutorialStepId);
        // The last step has already passed the sequence and started the next one.
        return;
    }
    // Out of the queue and without its conditions, the sequence can't start later by itself.
    std::erase(_pendingTutorialSequences, sequence);
    RemoveActivations(*sequence);
    // Its steps were never played, so Pass reports each of them as completed for those who listen
    // for steps.
    if (!IsTutorialSequenceCompleted(sequenceId)) Pass(*sequence, sequence->TutorialSteps());
    StartNext();
}

void TutorialManager::SkipActiveTutorial() {
    if (!_activeTutorialSequence) return;
    // The loop stays with the steps of this sequence, even when its end starts another one. Steps
    // before the active one are ignored by CompleteTutorialStep.
    for (const std::string& step : _activeTutorialSequence->TutorialSteps()) CompleteTutorialStep(step);
}

void TutorialManager::RemoveActivations(const TutorialSequence& sequence) {
    // The conditions are held here until their entries are gone, so that Dispose runs when nobody
    // walks through the list any more.
    std::vector<std::shared_ptr<Condition>> removed;
    for (const Activation& activation : _activationConditions)
        if (activation.sequence == &sequence) removed.push_back(activation.condition);
    std::erase_if(_activationConditions, [&](const Activation& each) { return each.sequence == &sequence; });
    for (const auto& condition : removed) condition->Dispose();
}

void TutorialManager::Pass(const TutorialSequence& sequence, const std::vector<std::string>& skippedSteps) {
    // Recorded before the events, so that a subscriber who asks already finds the sequence
    // completed.
    if (!IsTutorialSequenceCompleted(sequence.Id())) _passedTutorialSequence.push_back(sequence.Id());
    for (const std::string& step : skippedSteps) OnStepCompleted.Raise(step);
    OnSequenceCompleted.Raise(sequence.Id());
    _databaseManager->ProvideImmediatly(_tutorialConfig->TutorialDatabaseKey(),
                                        {_passedTutorialSequence, TypeTags::None});
}

// ---- anchors

void TutorialManager::RegisterTutorialAnchor(TutorialStepAnchor& anchor) {
    if (Contains(_tutorialStepAnchors, &anchor)) return;
    _tutorialStepAnchors.push_back(&anchor);
    // An anchor may appear in the middle of its step, for example with a screen that opens late,
    // and then has to catch up.
    if (_activeTutorialSequence && anchor.Id() == _activeTutorialStepId) anchor.Activate();
}

void TutorialManager::UnregisterTutorialAnchor(TutorialStepAnchor& anchor) {
    std::erase(_tutorialStepAnchors, &anchor);
}

void TutorialManager::ForEachAnchor(const std::string& stepId, void (TutorialStepAnchor::*action)()) {
    // The copy stays the same even if the caller's string changes during the calls.
    const std::string id = stepId;
    // An action may register or remove anchors, so the loop runs over a copy of the list. A
    // removed anchor may no longer exist, so its pointer is looked up in the real list before it
    // is used. One that registers meanwhile is activated by RegisterTutorialAnchor.
    for (TutorialStepAnchor* anchor : std::vector(_tutorialStepAnchors)) {
        if (id != _activeTutorialStepId) return;  // one before has completed the step
        if (Contains(_tutorialStepAnchors, anchor) && anchor->Id() == id) (anchor->*action)();
    }
}

}  // namespace game

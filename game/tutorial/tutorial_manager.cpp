#include "game/tutorial/tutorial_manager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/constants.h"
#include "game/services/saves/database_manager.h"
#include "game/tutorial/tutorial_step_anchor.h"

namespace game {

REGISTER(TutorialManager)

template <class List, class T>
static bool Contains(const List& list, const T& value) {
    return std::ranges::find(list, value) != list.end();
}

void TutorialManager::Construct(TutorialConfig& tutorialConfig, DatabaseManager& databaseManager,
                                Container& container) {
    _tutorialConfig = &tutorialConfig;
    _databaseManager = &databaseManager;
    _container = &container;
}

void TutorialManager::Initialize() {
    if (const auto passed = _databaseManager->Find<std::vector<std::string>>(_tutorialConfig->TutorialDatabaseKey()))
        _passedTutorialSequence = *passed;

    _isInitializing = true;  // the one with the highest priority comes first
    for (const auto& [sequence, _] : _tutorialConfig->TutorialSequenceEntries()) {
        if (IsTutorialSequenceCompleted(sequence->Id())) continue;
        if (sequence->ActivationMode() == TutorialSequenceActivationMode::Condition) ActivateByCondition(*sequence);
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
    return sequence == _activeTutorialSequence && sequence->IsBefore(stepId, _activeTutorialStepId);
}

const TutorialSequence* TutorialManager::GetTutorialSequence(std::string_view sequenceId) const {
    for (const auto& [sequence, _] : _tutorialConfig->TutorialSequenceEntries())
        if (sequence->Id() == sequenceId) return sequence.get();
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

bool TutorialManager::RequestTutorialSequence(const TutorialSequence& sequence) {
    if (&sequence == _activeTutorialSequence || Contains(_pendingTutorialSequences, &sequence) ||
        IsTutorialSequenceCompleted(sequence.Id()))
        return false;
    if (_activeTutorialSequence || _isInitializing)
        _pendingTutorialSequences.push_back(&sequence);
    else
        Start(sequence);
    return true;
}

void TutorialManager::ActivateByCondition(const TutorialSequence& sequence) {
    if (!sequence.ActivationCondition())
        return Log::Warning("Tutorial sequence [" + sequence.Id() +
                            "] has Condition activation mode, but activation condition is missing.");
    const std::shared_ptr<Condition> condition = sequence.ActivationCondition()->CopyInstance();
    _container->Inject(*condition);
    _activationConditions.push_back(
        {condition, &sequence, condition->OnSatisfied.Subscribe([this, condition = condition.get()](Condition&) {
             for (const Activation& activation : _activationConditions)
                 if (activation.condition.get() == condition) return HandleSatisfied(activation.condition).Forget();
         })});
    condition->Initialize();
}

Task<> TutorialManager::HandleSatisfied(std::shared_ptr<Condition> condition) {
    co_await Until([this] { return IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId); });
    const auto activation = std::ranges::find(_activationConditions, condition, &Activation::condition);
    if (activation == _activationConditions.end()) co_return;  // passed meanwhile
    const TutorialSequence& sequence = *activation->sequence;
    _activationConditions.erase(activation);
    condition->Dispose();
    RequestTutorialSequence(sequence);
}

void TutorialManager::Start(const TutorialSequence& sequence) {
    if (sequence.TutorialSteps().empty())
        throw std::invalid_argument("Tutorial sequence [" + sequence.Id() + "] has no steps.");
    _activeTutorialSequence = &sequence;
    _activeTutorialStepId = sequence.TutorialSteps().front();
    OnSequenceStarted.Raise(sequence.Id());
    ForEachAnchor(_activeTutorialStepId, &TutorialStepAnchor::Activate);
}

void TutorialManager::StartNext() {
    if (_activeTutorialSequence) return;
    std::erase_if(_pendingTutorialSequences,
                  [this](const TutorialSequence* sequence) { return IsTutorialSequenceCompleted(sequence->Id()); });
    const auto next = std::ranges::max_element(_pendingTutorialSequences, {}, [this](const TutorialSequence* sequence) {
        return _tutorialConfig->GetPriority(sequence->Id());
    });
    if (next == _pendingTutorialSequences.end()) return;
    const TutorialSequence& sequence = **next;
    _pendingTutorialSequences.erase(next);
    Start(sequence);
}

// ---- what ends steps and sequences

void TutorialManager::CompleteTutorialStep(std::string stepId) {
    if (!_activeTutorialSequence || stepId != _activeTutorialStepId) return;
    const TutorialSequence& sequence = *_activeTutorialSequence;
    ForEachAnchor(stepId, &TutorialStepAnchor::Deactivate);
    OnStepCompleted.Raise(stepId);
    _activeTutorialStepId = sequence.GetNextStep(stepId);
    if (!_activeTutorialStepId.empty()) return ForEachAnchor(_activeTutorialStepId, &TutorialStepAnchor::Activate);
    _activeTutorialSequence = nullptr;
    Pass(sequence.Id());
}

void TutorialManager::CompleteTutorialSequence(std::string_view sequenceId) {
    const TutorialSequence* const sequence = GetTutorialSequence(sequenceId);
    if (!sequence || IsTutorialSequenceCompleted(sequenceId)) return;
    if (sequence == _activeTutorialSequence) return SkipActiveTutorial();
    std::erase(_pendingTutorialSequences, sequence);
    std::erase_if(_activationConditions, [&](const Activation& activation) {
        if (activation.sequence != sequence) return false;
        activation.condition->Dispose();
        return true;
    });
    for (const std::string& step : sequence->TutorialSteps()) OnStepCompleted.Raise(step);
    Pass(sequence->Id());
}

void TutorialManager::SkipActiveTutorial() {
    for (const TutorialSequence* sequence = _activeTutorialSequence; sequence && sequence == _activeTutorialSequence;)
        CompleteTutorialStep(_activeTutorialStepId);
}

void TutorialManager::Pass(const std::string& sequenceId) {
    _passedTutorialSequence.push_back(sequenceId);
    OnSequenceCompleted.Raise(sequenceId);
    _databaseManager->ProvideImmediatly(_tutorialConfig->TutorialDatabaseKey(),
                                        {_passedTutorialSequence, TypeTags::None});
    StartNext();
}

// ---- anchors

void TutorialManager::RegisterTutorialAnchor(TutorialStepAnchor& anchor) {
    if (Contains(_tutorialStepAnchors, &anchor)) return;
    _tutorialStepAnchors.push_back(&anchor);
    if (_activeTutorialSequence && anchor.Id() == _activeTutorialStepId) anchor.Activate();
}

void TutorialManager::UnregisterTutorialAnchor(TutorialStepAnchor& anchor) {
    std::erase(_tutorialStepAnchors, &anchor);
}

void TutorialManager::ForEachAnchor(const std::string& stepId, void (TutorialStepAnchor::*action)()) {
    const std::string id = stepId;
    for (TutorialStepAnchor* anchor : std::vector(_tutorialStepAnchors)) {
        if (id != _activeTutorialStepId) return;  // one before has completed the step
        if (Contains(_tutorialStepAnchors, anchor) && anchor->Id() == id) (anchor->*action)();
    }
}

}  // namespace game

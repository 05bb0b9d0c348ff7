/*
 * Links objects in a scene to the steps of the tutorial manager. An anchor is registered while it
 * is enabled. Activate switches on the step's behaviors, and the derived classes then start or arm
 * what ends the step: a wait, an event, a dialogue or a collision. Each of these ends in Complete,
 * which hands the step's id to the manager. Behaviors are switched on before that, because some
 * steps complete within the call of Activate.
 */
#include "game/tutorial/tutorial_step_anchor.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "game/core/conditions/condition.h"
#include "game/services/touch/input_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/narrative/narrative_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {

REGISTER(TutorialStepAnchor)
REGISTER(TutorialStepAutoAnchor)
REGISTER(TutorialStepTokenAnchor)
REGISTER(TutorialStepConditionAnchor)
REGISTER(TutorialStepDialogueAnchor)
REGISTER(TutorialStepInteractableAnchor)
REGISTER(TutorialStepTapAnchor)
REGISTER(TutorialStepTriggerAnchor)
REGISTER(TutorialStepTutorialAnchor)

void TutorialStepAnchor::Describe(Fields<TutorialStepAnchor>& fields) { FIELDS(_id, _tutorialStepBehaviors); }

void TutorialStepAnchor::Construct(Needs needs, Container& container) {
    needs(_tutorialManager);
    // The behaviors are held by an interface that is not an Object, so the cast goes across to
    // their Object side. One that has no such side throws std::bad_cast here.
    for (const auto& behavior : _tutorialStepBehaviors) container.Inject(dynamic_cast<Object&>(*behavior));
}

void TutorialStepAnchor::OnEnable() { _tutorialManager->RegisterTutorialAnchor(*this); }
void TutorialStepAnchor::OnDisable() { _tutorialManager->UnregisterTutorialAnchor(*this); }

void TutorialStepAnchor::Activate() {
    for (const auto& behavior : _tutorialStepBehaviors) behavior->Activate();
}
void TutorialStepAnchor::Deactivate() {
    for (const auto& behavior : _tutorialStepBehaviors) behavior->Deactivate();
}

void TutorialStepAnchor::Complete() { _tutorialManager->CompleteTutorialStep(_id); }

void TutorialStepAutoAnchor::Describe(Fields<TutorialStepAutoAnchor>& fields) { FIELDS(_delay); }
void TutorialStepAutoAnchor::Activate() {
    TutorialStepAnchor::Activate();
    // Without a delay the step is over before Activate returns; with a _delay of 1.5 it ends one
    // and a half seconds later.
    if (_delay > 0)
        CompleteLater().Forget();
    else
        Complete();
}
Task<> TutorialStepAutoAnchor::CompleteLater() {
    co_await Seconds(_delay);
    Complete();
}

void TutorialStepTokenAnchor::Describe(Fields<TutorialStepTokenAnchor>& fields) { FIELDS(_tokenId); }
void TutorialStepTokenAnchor::Activate() {
    TutorialStepAnchor::Activate();
    // Listens from Activate to Deactivate. Other tokens leave the step open.
    _onToken = _tokensManager->OnTokenRegistered.Subscribe([this](const TokenRef& token, int) {
        if (token == _tokenId) Complete();
    });
}
void TutorialStepTokenAnchor::Deactivate() {
    TutorialStepAnchor::Deactivate();
    _onToken.Unsubscribe();
}

void TutorialStepConditionAnchor::Describe(Fields<TutorialStepConditionAnchor>& fields) { FIELDS(_condition); }
void TutorialStepConditionAnchor::Construct(Container& container) { container.Inject(*_condition); }
void TutorialStepConditionAnchor::Activate() {
    TutorialStepAnchor::Activate();
    _onSatisfied = _condition->OnSatisfied.Subscribe([this](Condition&) {
        // Let go before completing, so that a second report of the condition can't complete the
        // step again.
        _onSatisfied.Unsubscribe();
        Complete();
    });
    // Comes last: a condition that already holds may report at once, and the handler needs
    // _onSatisfied to be assigned by then.
    _condition->Initialize();
}

void TutorialStepDialogueAnchor::Describe(Fields<TutorialStepDialogueAnchor>& fields) { FIELDS(_dialogueId); }
void TutorialStepDialogueAnchor::Activate() {
    TutorialStepAnchor::Activate();
    // The callback takes a Ref and tests it, since the dialogue may outlast this anchor.
    _narrativeManager->Play(_dialogueId, [anchor = Ref<TutorialStepDialogueAnchor>(this)] {
        if (anchor) anchor->DialogueComplete();
    });
}

void TutorialStepInteractableAnchor::Describe(Fields<TutorialStepInteractableAnchor>& fields) { FIELDS(_interactable); }
void TutorialStepInteractableAnchor::Activate() {
    TutorialStepAnchor::Activate();
    _onClick = _interactable->OnPointerClick.Subscribe([this] { Complete(); });
}
void TutorialStepInteractableAnchor::Deactivate() {
    TutorialStepAnchor::Deactivate();
    _onClick.Unsubscribe();
}

void TutorialStepTapAnchor::OnEnable() {
    // Bound to being enabled, not to Activate, so presses outside the step reach Complete too,
    // which has no effect then.
    WhileEnabled(_inputManager->OnPointerDown.Subscribe([this](const InputData&) { Complete(); }));
    TutorialStepAnchor::OnEnable();
}

void TutorialStepTriggerAnchor::Activate() {
    TutorialStepAnchor::Activate();
    _activated = true;
}
void TutorialStepTriggerAnchor::Deactivate() {
    TutorialStepAnchor::Deactivate();
    _activated = false;
}
void TutorialStepTriggerAnchor::OnTriggerEnter(Collider&) {
    // A collider that came in before the step began doesn't count; it has to leave and enter
    // again.
    if (_activated) Complete();
}

void TutorialStepTutorialAnchor::Describe(Fields<TutorialStepTutorialAnchor>& fields) {
    FIELDS(_sequenceId, _delaySeconds, _neenCheckCondition, _extraCondition);
}
void TutorialStepTutorialAnchor::Activate() {
    // When the check has just completed the tutorial, nothing is switched on or subscribed. The
    // condition may be unset as long as the flag is off.
    if (_neenCheckCondition && _extraCondition->Check()) return;
    TutorialStepAnchor::Activate();
    // A sequence passed earlier will not be announced again, so the delay starts now: with
    // _delaySeconds 2 the step ends two seconds after its activation.
    if (_tutorialManager->IsTutorialSequenceCompleted(_sequenceId)) return ForceComplete().Forget();
    _onSequenceCompleted = _tutorialManager->OnSequenceCompleted.Subscribe([this](const std::string& sequenceId) {
        if (sequenceId == _sequenceId) ForceComplete().Forget();
    });
}
void TutorialStepTutorialAnchor::Deactivate() {
    TutorialStepAnchor::Deactivate();
    _onSequenceCompleted.Unsubscribe();
}
Task<> TutorialStepTutorialAnchor::ForceComplete() {
    co_await Seconds(_delaySeconds);
    Complete();
}

}  // namespace game

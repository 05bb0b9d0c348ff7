#include "game/tutorial/tutorial_step_anchor.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {

REGISTER(TutorialStepAnchor)
REGISTER(TutorialStepAutoAnchor)
REGISTER(TutorialStepTokenAnchor)

void TutorialStepAnchor::Describe(Fields<TutorialStepAnchor>& fields) { FIELDS(_id, _tutorialStepBehaviors); }

void TutorialStepAnchor::Construct(Needs needs, Container& container) {
    needs(_tutorialManager);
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
    _onToken = _tokensManager->OnTokenRegistered.Subscribe([this](const TokenRef& token, int) {
        if (token == _tokenId) Complete();
    });
}
void TutorialStepTokenAnchor::Deactivate() {
    TutorialStepAnchor::Deactivate();
    _onToken.Unsubscribe();
}

}  // namespace game

/*
 * Puts off granting until the screen closes: Initialize notes that a grant is due and how far it
 * goes, and OnDisable carries it out.
 */
#include "game/screens/cases/secondary_reward_screen.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/progression/cases/cases_manager.h"

namespace game {

REGISTER(SecondaryRewardScreen)
void SecondaryRewardScreen::Describe(Fields<SecondaryRewardScreen>& fields) {
    FIELDS(_roket, _shotgunCase, _roketCase);
}

void SecondaryRewardScreen::Initialize(bool isAll) {
    _isAll = isAll;
    _isGrantDue = true;
    _roket->SetActive(isAll);
}

void SecondaryRewardScreen::OnDisable() {
    AbstractScreen::OnDisable();
    // Reads and clears the mark in one step, so closing again without a new Initialize grants
    // nothing.
    if (!std::exchange(_isGrantDue, false)) return;
    Grant(_shotgunCase);
    if (_isAll) Grant(_roketCase);
}

void SecondaryRewardScreen::Grant(const std::shared_ptr<IReward>& reward) {
    const auto* cases = Cast<CaseReward>(reward.get());
    const auto& queue = _casesManager->CaseIdToObtainQueue();
    // Only a CaseReward is compared with the queue; a reward of another kind goes straight to
    // TryReceive.
    if (cases && std::ranges::find(queue, cases->CaseId()) != queue.end()) return;
    _rewardsManager->TryReceive(reward, RewardSource()).Forget();
}

}  // namespace game

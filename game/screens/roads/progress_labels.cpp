#include "game/screens/roads/progress_labels.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/localization/localization.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"

namespace game {

// ---- LeagueLevelDisplay

REGISTER(LeagueLevelDisplay)
void LeagueLevelDisplay::Describe(Fields<LeagueLevelDisplay>& fields) { FIELDS(_amountText); }

void LeagueLevelDisplay::Construct(Needs needs) {
    needs(_arenaManager);
    UpdateState().Forget();
}

void LeagueLevelDisplay::OnEnable() {
    UpdateState().Forget();
    UiElement::OnEnable();
}

Task<> LeagueLevelDisplay::UpdateState() {
    _amountText->SetText(
        Format("{0} {1}", Localization::GetTranslation("Meta.Arena"), _arenaManager->SelectedLeagueIndex() + 1));
    co_return;
}

// ---- VictoriesDisplay

REGISTER(VictoriesDisplay)
void VictoriesDisplay::Describe(Fields<VictoriesDisplay>& fields) { FIELDS(_amountText); }

void VictoriesDisplay::Construct(Needs needs) {
    needs(_arenaManager);
    UpdateState().Forget();
}

void VictoriesDisplay::OnEnable() {
    UpdateState().Forget();
    UiElement::OnEnable();
}

Task<> VictoriesDisplay::UpdateState() {
    _amountText->SetText(std::to_string(_arenaManager->GetTotalGames(GameResult::Win)));
    co_return;
}

// ---- ProgreesLockView

REGISTER(ProgreesLockView)
void ProgreesLockView::Describe(Fields<ProgreesLockView>& fields) { FIELDS(_unlockLevel, _unlockObject); }

void ProgreesLockView::Construct(Needs needs) {
    needs(_progressManager);
    UpdateState();
}

void ProgreesLockView::OnEnable() {
    UiElement::OnEnable();
    UpdateState();
    WhileEnabled(_progressManager->OnLevelUpdate.Subscribe([this] { UpdateState(); }));
}

void ProgreesLockView::UpdateState() { _unlockObject->SetActive(_progressManager->CurrentLevel() >= _unlockLevel); }

}  // namespace game

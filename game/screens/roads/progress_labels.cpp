/*
 * Fills small widgets from the arena and progress managers: two labels that differ only in the
 * text GetText returns, and an object that appears from a certain level on. Each is refreshed both
 * when its managers are handed over and when it is enabled. The lock view also listens for level
 * updates, so it can open while it is on show.
 */
#include "game/screens/roads/progress_labels.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/localization/localization.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"

namespace game {

// ---- ProgressLabel

REGISTER(ProgressLabel)
REGISTER(LeagueLevelDisplay)
REGISTER(VictoriesDisplay)

void ProgressLabel::Describe(Fields<ProgressLabel>& fields) { FIELDS(_amountText); }

void ProgressLabel::Construct(Needs needs) {
    // The manager has to be set before UpdateState, which dereferences it without a check.
    needs(_arenaManager);
    UpdateState().Forget();
}

void ProgressLabel::OnEnable() {
    UpdateState().Forget();
    UiElement::OnEnable();
}

Task<> ProgressLabel::UpdateState() {
    _amountText->SetText(GetText(*_arenaManager));
    co_return;
}

std::string LeagueLevelDisplay::GetText(const ArenaManager& arenas) const {
    // The league index counts from 0, so index 2 is written as 3.
    return Format("{0} {1}", Localization::GetTranslation("Meta.Arena"), arenas.SelectedLeagueIndex() + 1);
}

std::string VictoriesDisplay::GetText(const ArenaManager& arenas) const {
    return std::to_string(arenas.GetTotalGames(GameResult::Win));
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

// The comparison includes the level itself: with _unlockLevel at 4, the object is hidden at level
// 3 and shown at level 4.
void ProgreesLockView::UpdateState() { _unlockObject->SetActive(_progressManager->CurrentLevel() >= _unlockLevel); }

}  // namespace game

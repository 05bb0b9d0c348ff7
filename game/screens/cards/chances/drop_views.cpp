/*
 * Writes a card count with a translated name on a label, and opens the matching summary screen
 * when the button is tapped. DropAmountView runs both steps, while its subclasses supply the count
 * through CountCards and the screen through ShowSummary. The subclass hands the screen the case
 * and the card's alpha group, and the card is made invisible only after the screen has come up.
 */
#include "game/screens/cards/chances/drop_views.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/cards/chances/chance_screens.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(DropAmountView)
void DropAmountView::Describe(Fields<DropAmountView>& fields) {
    FIELDS(_amountLabel, _button, _caseData, _canvasGroup);
}

void DropAmountView::OnEnable() {
    AbstractDataView::OnEnable();
    OnClick(_button, &DropAmountView::OpenInfo);
    Initialize();
}

void DropAmountView::Initialize() {
    _amountLabel->SetText(Format("X{0} {1}", CountCards(), Localization::GetTranslation(_nameKey)));
}

Task<> DropAmountView::OpenInfo() {
    // The card stays visible if the screen could not be shown. The group is tested after the wait,
    // because time passes while the screen is brought up.
    if (co_await ShowSummary() && _canvasGroup) _canvasGroup->SetAlpha(0);
}

REGISTER(DropAllRewardAmountView)
void DropAllRewardAmountView::Describe(Fields<DropAllRewardAmountView>& fields) { FIELDS(_isLegend); }

int32_t DropAllRewardAmountView::CountCards() const { return CountRandomCards(*_caseData); }

Task<bool> DropAllRewardAmountView::ShowSummary() {
    // Both types are handled as a RandomChanceScreen, so one Initialize call serves either.
    const Type& type = _isLegend ? TypeOf<LegendMultiChanceScreen>() : TypeOf<MultiChanceScreen>();
    auto* screen = co_await _uiManager->ShowUiElement<RandomChanceScreen>(UiLayers::Screens, type);
    if (screen) screen->Initialize(*_caseData, _canvasGroup.Get());
    co_return screen != nullptr;
}

REGISTER(GuaranteedAmountView)
REGISTER(DropRareRewardAmountView)
REGISTER(DropEpicRewardAmountView)
REGISTER(LegendaryRewardAmountView)

int32_t GuaranteedAmountView::CountCards() const { return CountGuaranteedCards(*_caseData, _rarity, *_itemsManager); }

Task<bool> GuaranteedAmountView::ShowSummary() {
    auto* screen = co_await _uiManager->ShowUiElement<SoloChanceScreen>(UiLayers::Screens);
    if (screen) screen->Initialize(*_caseData, _rarity, _canvasGroup.Get());
    co_return screen != nullptr;
}

}  // namespace game

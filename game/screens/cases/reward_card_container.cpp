/*
 * Turns a tap on a reward card into a popup about its item. The item's data decides the type of
 * the screen, which receives the same data that the card shows.
 */
#include "game/screens/cases/reward_card_container.h"

#include "engine/base/register.h"
#include "game/items/item.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/new_card_screen.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(RewardCardContainer)
void RewardCardContainer::Describe(Fields<RewardCardContainer>& fields) { FIELDS(_button); }

void RewardCardContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    OnClick(_button, &RewardCardContainer::HandleButtonClick);
}

Task<> RewardCardContainer::HandleButtonClick() {
    // Checked before the data, so a card that isn't interactable may be tapped without showing an
    // item.
    if (!IsInteractable()) co_return;
    const auto* item = LastData().As<Item>();
    if (!item) throw std::logic_error("a reward card that shows no stack was tapped");
    const Type& screen = GetCardScreenType(RequireItemData(*_itemsManager, *item));
    co_await ItemScreen::Open(*_uiManager, UiLayers::Popups, screen, LastData());
}

}  // namespace game

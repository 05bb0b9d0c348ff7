#include "game/screens/cases/reward_card_container.h"

#include "engine/base/register.h"
#include "game/items/item.h"
#include "game/items/weapon_kind.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/new_card_screen.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(RewardCardContainer)
void RewardCardContainer::Describe(Fields<RewardCardContainer>& fields) { FIELDS(_button); }

void RewardCardContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    OnClick(_button, &RewardCardContainer::HandleButtonClick);
}

Task<> RewardCardContainer::HandleButtonClick() {
    if (!IsInteractable()) co_return;
    const auto* item = LastData().As<Item>();
    if (!item) throw std::logic_error("a reward card that shows no stack was tapped");
    const bool isWeapon = IsWeapon(RequireItemData(*_itemsManager, *item));
    auto* screen = co_await _uiManager->ShowUiElement<NewCardScreen>(
        UiLayers::Popups, isWeapon ? TypeOf<NewWeaponCardScreen>() : TypeOf<NewCardScreen>());
    if (screen) screen->Initialize(LastData());  // A second tap gets none while the screen is loading.
}

}  // namespace game

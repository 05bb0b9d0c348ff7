#include "game/screens/cards/card_container.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/items/items_manager.h"
#include "game/items/weapon_kind.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/new_card_screen.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(CardContainer)
REGISTER(NewCardContainer)
void CardContainer::Describe(Fields<CardContainer>& fields) { FIELDS(_button, _amountBar); }

void CardContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    if (_button) WhileEnabled(_button->OnPointerClick.Subscribe([this] { HandleButtonClick().Forget(); }));
}

void CardContainer::Initialize(DataRef data) {
    BaseDataContainer::Initialize(data);
    const auto* item = data.As<IAttributable>();
    if (!_amountBar || !item) return;
    const int32_t key = RequireAttribute<UpgradeKeyAttribute>(RequireItemData(*_itemsManager, *item)).Value();
    _amountBar->SetActive(_upgradeManager->GetUpgradeLevel(key) != _upgradeManager->GetMaxUpgradeLevel(key));
}

Task<> CardContainer::HandleButtonClick() {
    // The grid may give this tile another card while the screen loads.
    const DataRef tapped = LastData();
    const auto* item = tapped.As<IAttributable>();
    if (!IsInteractable() || !item) co_return;
    const Type& type =
        IsWeapon(RequireItemData(*_itemsManager, *item)) ? TypeOf<NewWeaponCardScreen>() : TypeOf<NewCardScreen>();
    auto* screen = co_await _uiManager->ShowUiElement<NewCardScreen>(UiLayers::Screens, type);
    if (screen) screen->Initialize(tapped);
}

}  // namespace game

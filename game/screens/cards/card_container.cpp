/*
 * Decides from the item's definition whether the tile shows its amount bar and which screen a tap
 * opens. The tap reads the tile's last data anew, so a tile that was reused for another item opens
 * that item's screen.
 */
#include "game/screens/cards/card_container.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/new_card_screen.h"
#include "game/ui/buttons/button.h"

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
    // This return comes before RequireItemData, which throws for an item without a definition. A
    // tile without a bar therefore never needs that lookup here.
    if (!_amountBar || !item) return;
    _amountBar->SetActive(!_upgradeManager->IsComplete(RequireItemData(*_itemsManager, *item)));
}

Task<> CardContainer::HandleButtonClick() {
    const auto* item = LastData().As<IAttributable>();
    if (!IsInteractable() || !item) co_return;
    const Type& screen = GetCardScreenType(RequireItemData(*_itemsManager, *item));
    co_await ItemScreen::Open(*_uiManager, UiLayers::Screens, screen, LastData());
}

}  // namespace game

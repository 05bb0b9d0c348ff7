/*
 * Runs the common course of an item screen. Open shows the screen and hands it the item,
 * Initialize fills the view and keeps a share of the item, and the equip button toggles the item
 * and then hides the screen. ReadItemData depends on Initialize having run.
 */
#include "game/screens/cards/item_screen.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item.h"
#include "game/items/item_attributes.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/screens/cards/card_tools.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(ItemScreen)
void ItemScreen::Describe(Fields<ItemScreen>& fields) {
    FIELDS(_baseDataContainer, _equipButton, _soundOpenID, _soundEquipID);
}

Task<> ItemScreen::Open(UiManager& ui, UiLayers layer, const Type& screenType, DataRef item) {
    auto* screen = co_await ui.ShowUiElement<ItemScreen>(layer, screenType);
    if (screen) screen->Initialize(std::move(item));  // A second tap gets none while the screen is loading.
}

void ItemScreen::OnEnable() {
    AbstractScreen::OnEnable();
    OnClick(_equipButton, &ItemScreen::HandleEquipButtonClick);
    Legacy::AudioManager::Play(_soundOpenID);
}

void ItemScreen::Initialize(DataRef data) {
    _baseDataContainer->Initialize(data);
    _item = data.Share<Item>();
}

const ItemData& ItemScreen::ReadItemData() {
    if (!_item) throw std::runtime_error(Format("{0} has no item.", GetObject().GetPath()));
    // The pointer is also kept in the member, so that derived screens can use the definition
    // without another lookup.
    _itemData = &RequireItemData(*_itemsManager, *_item);
    return *_itemData;
}

Task<> ItemScreen::HandleEquipButtonClick() {
    const ItemData& item = ReadItemData();
    const auto& type = RequireAttribute<EquipmentTypeAttribute>(item);
    // The present state picks the direction: an equipped item is taken off, and another one is put
    // on in the slot of its type.
    if (_equipmentsManager->CheckEquipped(item.Id()))
        _equipmentsManager->UnequipItem(type);
    else
        _equipmentsManager->EquipItem(type, item.Id());
    _equipButton->SetIsInteractable(false);  // A second tap would undo the first.
    Legacy::AudioManager::Play(_soundEquipID);
    co_await NextFrame();
    co_await NextFrame();
    _uiManager->HideUiElement(this);
    // Without this the button would still be locked if the same screen were shown again.
    _equipButton->SetIsInteractable(true);
}

}  // namespace game

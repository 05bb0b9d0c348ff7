/*
 * Holds what card grids share: a filtered and sorted list, tiles that are reused, and a loop that
 * merges requests for a rebuild. A change of items or upgrades requests a rebuild directly, while
 * a change of equipment goes to EquipChange, where the derived grid decides. The loop runs the
 * derived RebuildCards, which can pass the result of ListCards to PlaceCard one by one and hide
 * the tiles left over.
 */
#include "game/screens/cards/card_grid.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(CardGrid)
void CardGrid::Describe(Fields<CardGrid>& fields) { FIELDS(_content, _mainButton); }

void CardGrid::SubscribeToChanges() {
    WhileEnabled(_upgradeManager->OnUpgraded.Subscribe([this](const auto&) { NewCardUpdate(); }));
    // ListCards also leaves out the weapon that the figure only holds. He changes it when the card's screen closes, which
    // must be before the rebuild that an equip causes (content/screens/cards/card.json).
    WhileEnabled(_equipmentsManager->OnEquipmentChanged.Subscribe([this](const EquipmentAttribute& slot, bool) {
        if (!Is<FakeWeaponAttribute>(&slot)) EquipChange();
    }));
    for (const auto* changed : {&_inventoriesManager->OnItemAdded, &_inventoriesManager->OnItemRemoved})
        WhileEnabled(changed->Subscribe([this](const auto&...) { NewCardUpdate(); }));
}

void CardGrid::ShowTab(Button& tab, bool isSelected) {
    tab.SetIsInteractable(!isSelected);
    tab.SetState(isSelected ? ButtonState::Active : ButtonState::Passive);
}

void CardGrid::DisableTab(const Ref<Button>& tab) {
    if (!tab) return;
    tab->SetState(ButtonState::Passive);
    tab->SetIsInteractable(false);
}

Task<> CardGrid::RebuildUntilClean() {
    // The flag is set before the check, so the loop that is already running sees the request. It
    // is cleared before each rebuild begins, not after, or a request made halfway through would be
    // lost.
    _isDirty = true;
    if (_isUpdating) co_return;
    _isUpdating = true;
    // The guard also works when a rebuild throws. Otherwise `_isUpdating` would stay true and
    // every later request would return above.
    const ScopeGuard idle([this] { _isUpdating = false; });
    while (std::exchange(_isDirty, false)) co_await RebuildCards();
}

std::vector<CardGrid::Card> CardGrid::ListCards() const {
    std::vector<Card> cards;
    for (auto& item : _inventoriesManager->GetItems()) {
        const ItemData* data = _itemsManager->GetItemData(item->Id());
        const auto* type = data ? data->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
        if (!type || _equipmentsManager->CheckEquipped(item->Id())) continue;
        if (!_currentTypes.empty() && std::ranges::count(_currentTypes, &type->GetType()) == 0) continue;
        if (const auto* power = data->GetAttribute<CharacteristicsTag, PowerAttribute>())
            cards.push_back({std::move(item), data, power->Value()});
    }
    // Only the power is negated, so ids still ascend. Cards with power 50 and id 7, 50 and id 3,
    // 80 and id 9 come out as 9, 3, 7.
    std::ranges::sort(cards, {}, [](const Card& card) { return std::pair(-card.power, card.item->Id()); });
    return cards;
}

Task<bool> CardGrid::PlaceCard(Tiles* tiles, const Type* tileType, size_t index, size_t position,
                               std::shared_ptr<Item> item) {
    // A new tile goes to the end of the list, so `index` may be at most the list's size. Callers
    // count up from 0 without gaps.
    if (index < tiles->size()) {
        (*tiles)[index]->SetActive(true);
    } else {
        auto* tile = co_await _uiManager->ShowUiElement<BaseDataContainer>(UiLayers::Pieces, *tileType);
        // Nothing has been appended yet, so a failure leaves no empty entry in the list.
        if (!tile) co_return false;
        tile->GetObject().SetParent(&_content->GetObject(), Keep::Local);
        tiles->emplace_back(tile);
    }
    BaseDataContainer& tile = *(*tiles)[index];
    tile.GetObject().SetSiblingIndex(static_cast<int>(position));
    tile.Initialize(std::move(item));
    co_return true;
}

void CardGrid::HideTiles(const Tiles& tiles, size_t first) {
    // With 20 tiles and `first` 12, tiles 12 to 19 are hidden but kept for a later rebuild.
    for (size_t index = first; index < tiles.size(); ++index)
        if (tiles[index]) tiles[index]->SetActive(false);
}

void CardGrid::RebuildLayout() {
    // The content goes first, so that its parent is laid out around the new size.
    Ui::Current().layout.Rebuild(*_content);
    Ui::Current().layout.Rebuild(*_content->GetParentRect());
}

}  // namespace game

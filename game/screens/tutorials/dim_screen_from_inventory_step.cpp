/*
 * Lifts a card out of a grid onto the dimmed screen, and puts it back when the step ends. Dim
 * waits for the screen and for the grid's children, picks a card, moves it and leaves a
 * placeholder behind. Deactivate undoes this from _placement, _highlight and _temp, the state that
 * the two methods share.
 */
#include "game/screens/tutorials/dim_screen_from_inventory_step.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/ui/framework/data_view.h"

namespace game {

REGISTER(DimScreenFromInventoryStep)
void DimScreenFromInventoryStep::Describe(Fields<DimScreenFromInventoryStep>& fields) {
    FIELDS(_uiElementParent, _from, _uniqueItem, _itemType);
}

Task<> DimScreenFromInventoryStep::Dim() {
    // Dim and Deactivate both raise _version. Each wait gets the number of its own run, and a wait
    // that returns false ends that run.
    const int32_t version = ++_version;
    if (!co_await ObtainScreen(version)) co_return;
    while (_uiElementParent->GetObject().GetChildren().empty())
        if (!co_await WaitFrames(1, version)) co_return;
    // An element that is already lifted must not be replaced in _placement, or Deactivate could no
    // longer return it.
    if (!co_await WaitFrames(1, version) || _placement.Element) co_return;

    SceneObject* const card = ChooseCard();
    if (!card) co_return;
    card->SetSiblingIndex(0);
    // The last of at least two children is the highlight. A single child is taken for the card's
    // content, and the whole grid is lifted.
    if (card->GetChildren().size() >= 2) {
        _highlight = card->GetChildren().back().get();
        _highlight->SetActive(true);
    }
    _placement = Placement::Of(_highlight ? static_cast<RectTransform&>(card->GetTransform()) : *_uiElementParent);
    _screen->ParentUiElement(*_placement.Element, _info);
    if (!co_await WaitFrames(1, version)) co_return;

    _temp = &RectTransform::Create("Placeholder", _uiElementParent->GetObject()).GetObject();
    // The card was moved to index 0 before it was lifted, so the placeholder takes the cell that
    // it left.
    _temp->SetSiblingIndex(0);
    _screen->SetBackGround(!_hideBackGround);
}

// The grid keeps the tiles that it doesn't need as inactive children.
SceneObject* DimScreenFromInventoryStep::ChooseCard() const {
    for (const auto& card : _uiElementParent->GetObject().GetChildren())
        if (card->IsActiveSelf() && (!_uniqueItem || IsOfWantedType(*card))) return card.get();
    return nullptr;
}

bool DimScreenFromInventoryStep::IsOfWantedType(const SceneObject& card) const {
    const auto* container = card.GetComponent<BaseDataContainer>();
    const auto* item = container ? container->LastData().As<Item>() : nullptr;
    const ItemData* data = item ? _itemsManager->GetItemData(item->Id()) : nullptr;
    const auto* type = data ? data->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
    // The types are compared by address, so both attributes must refer to the same type object.
    // Without an _itemType no card matches.
    return type && _itemType && &type->GetType() == &_itemType->GetType();
}

void DimScreenFromInventoryStep::Deactivate() {
    // Raising the number comes first, so a Dim that is still waiting can't lift a card after the
    // clean-up. The exchanges below empty the fields for the next activation.
    ++_version;
    if (_temp) _temp->DestroyNow();
    Return(std::exchange(_placement, {}), _from.Get());
    if (const Ref<SceneObject> highlight = std::exchange(_highlight, nullptr)) highlight->SetActive(false);
    HideIfAuthored();
}

}  // namespace game

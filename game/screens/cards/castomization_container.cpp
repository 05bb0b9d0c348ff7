/*
 * Ties a tile to the unlock condition of its item and switches the parts of the tile to match.
 * Initialize fetches the condition, subscribes to it and draws the tile; when the condition is
 * satisfied, the event redraws it through the same UpdateView. A click leads to HandleButtonClick,
 * which picks the screen by the item's definition and passes on the tile's data.
 */
#include "game/screens/cards/castomization_container.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/items/item.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/look_card_screens.h"
#include "game/shop/offers/unlock_item_condition.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(CastomizationContainer)
REGISTER(EmojiContainer)
void CastomizationContainer::Describe(Fields<CastomizationContainer>& fields) {
    FIELDS(_button, _amount, _amountBar, _amountObject, _adObject, _priceObject, _lock);
}

void CastomizationContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    if (_button) WhileEnabled(_button->OnPointerClick.Subscribe([this] { HandleButtonClick().Forget(); }));
}

void CastomizationContainer::OnDisable() {
    BaseDataContainer::OnDisable();
    _onSatisfied = {};
}

void CastomizationContainer::Initialize(DataRef data) {
    BaseDataContainer::Initialize(data);
    // This comes before the type check, so that a tile which receives something other than a stack
    // stops listening to the condition of its former item.
    _onSatisfied = {};
    const auto* item = data.As<Item>();
    if (!item) return;
    _unlockItemCondition = RequireUnlockCondition(RequireItemData(*_itemsManager, *item));
    _onSatisfied = _unlockItemCondition->OnSatisfied.Subscribe([this](Condition&) { UpdateView(); });
    UpdateView();
}

void CastomizationContainer::UpdateView() {
    using enum UnlockItemCondition::Unlock;
    const bool isLocked = !_unlockItemCondition->WasSatisfied();
    const auto type = _unlockItemCondition->UnlockType();
    // At most one of the three parts below accompanies the lock. A locked item of type Purchase
    // shows the lock and the price; once the condition is satisfied, all four are off.
    _lock->SetActive(isLocked);
    _adObject->SetActive(isLocked && type == WatchADS);
    _priceObject->SetActive(isLocked && type == Purchase);
    _amountObject->SetActive(isLocked && type == GameActions);
    if (isLocked && type == GameActions) ShowUnlockProgress(*_unlockItemCondition, *_amount, *_amountBar);
}

Task<> CastomizationContainer::HandleButtonClick() {
    const auto* item = LastData().As<IAttributable>();
    // A click does nothing while the tile isn't interactable or holds data without attributes.
    if (!IsInteractable() || !item) co_return;
    const bool isEmoji = RequireItemData(*_itemsManager, *item).ContainAttribute<StaticsTag, EmojiTypeAttribute>();
    const Type& screen = isEmoji ? TypeOf<EmojiCardScreen>() : TypeOf<CastomizationsCardScreen>();
    co_await ItemScreen::Open(*_uiManager, UiLayers::Screens, screen, LastData());
}

}  // namespace game

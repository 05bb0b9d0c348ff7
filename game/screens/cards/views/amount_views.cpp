/*
 * Writes item counts into labels and bars, and switches markers that tell what the counts are
 * enough for. Initialize receives untyped data, asks it for the class the view understands and
 * returns early when it is something else. The requirement views share GetRequired and ShowBar
 * from their base and differ in where the owned count comes from and in what turns the marker on.
 * The best power view compares an item with the equipped one and with the unequipped rest of the
 * inventory.
 */
#include "game/screens/cards/views/amount_views.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/localization.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchases_manager.h"
#include "game/items/weapon_kind.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_config.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_attributes.h"

namespace game {

REGISTER(AttributableAmountView)
void AttributableAmountView::Describe(Fields<AttributableAmountView>& fields) {
    FIELDS(_translateSuffix, _noShowInventory);
}

void AttributableAmountView::Show(const IAttributable& item) {
    const int32_t amount = item.GetValue<DynamicsTag, AmountAttribute>();
    const int32_t itemId = GetItemId(item);
    const bool isKey =
        itemId == Constants::SilverKey || itemId == Constants::GoldKey || itemId == Constants::DiamondKey;
    // Keys take this branch before the suffix is looked at, so neither prefix nor suffix appears
    // beside their two numbers. Other items get the translated suffix only if their amount isn't
    // hidden, and Write handles the rest.
    if (isKey && !_noShowInventory)
        _amountLabel->SetText(Format("{0}/{1}", amount, _inventoriesManager->GetItemAmount(itemId)));
    else if (_translateSuffix && !IsHidden(amount))
        _amountLabel->SetText(Format("{0}{1} {2}", _prefix, amount, Localization::GetTranslation(_suffix)));
    else
        Write(amount);
    // The new text may have another width, so the layout around the label is rebuilt once the text
    // is in place.
    RebuildLayoutNextFrame(_amountLabel).Forget();
}

REGISTER(AttributableAmountCardPackView)
void AttributableAmountCardPackView::Describe(Fields<AttributableAmountCardPackView>& fields) {
    FIELDS(_amountLabel, _prefix);
}

void AttributableAmountCardPackView::Initialize(DataRef data) {
    const auto* reward = data.As<CaseReward>();
    const auto* definition = data.As<CaseData>();
    const auto* cards = definition ? definition->GetAttribute<StaticsTag, MaxCardsAmountAttribute>() : nullptr;
    // A case without MaxCardsAmountAttribute counts as unsuitable data too, and the label keeps
    // its text.
    if (!reward && !cards) return;
    // A reward's own amount comes first. With _prefix on, an amount of 5 reads "x5", otherwise
    // "5".
    _amountLabel->SetText(Format(_prefix ? "x{0}" : "{0}", reward ? reward->Amount() : cards->Value()));
    // The move has to come last, because reward, definition and cards were all obtained through
    // data.
    _lastData = std::move(data);
}

REGISTER(RequirementBarView)
void RequirementBarView::Describe(Fields<RequirementBarView>& fields) {
    FIELDS(_amountLabel, _amountBar, _activeBar, _passiveBar, _upgradeMarker);
}

int32_t RequirementBarView::GetRequired(int32_t itemId) const {
    const ItemData* card = _itemsManager->GetItemData(itemId);
    const auto* requirement = card ? card->GetAttribute<StaticsTag, UpgradeSelfRequirementAttribute>() : nullptr;
    // With 0, ShowBar draws a full bar, as nothing is needed.
    return requirement ? requirement->Amount() : 0;
}

// Owning 3 of 12 gives the passive sprite, a fill of 0.25 and a red 3. Owning 12 of 12 gives the
// active sprite, a fill of 1 and a white 12. A surplus isn't cut here: 15 of 12 passes 1.25 on to
// the image.
void RequirementBarView::ShowBar(int32_t owned, int32_t required) const {
    const bool isShort = owned < required;
    _amountBar->SetSprite((isShort ? _passiveBar : _activeBar).Get());
    // The cast keeps this from being an integer division, which would give 0 for any partly filled
    // bar. The test of required prevents a division by zero.
    _amountBar->SetFillAmount(required > 0 ? static_cast<float>(owned) / required : 1);
    _amountLabel->SetText(Format("<color={0}>{1}</color>/{2}", isShort ? "#FF4A4A" : "#FFFFFF", owned, required));
}

REGISTER(AttributableAmountRequirementView)
void AttributableAmountRequirementView::Describe(Fields<AttributableAmountRequirementView>& fields) {
    FIELDS(_allInfo, _weaponInfo);
}

void AttributableAmountRequirementView::Initialize(DataRef data) {
    const auto* stack = data.As<IAttributable>();
    if (!stack) return;
    const int32_t itemId = GetItemId(*stack);
    const int32_t required = GetRequired(itemId);
    ShowBar(stack->GetValue<DynamicsTag, AmountAttribute>(), required);

    const ItemData* card = _itemsManager->GetItemData(itemId);
    // The test of card comes first, since CanUpgrade takes a reference. It also covers the use of
    // *card below, which is reached only when isReady is true.
    const bool isReady = card && CanUpgrade(*card, required);
    _upgradeMarker->SetActive(isReady);
    if (isReady && _allInfo) _allInfo->SetActive(true);
    if (isReady && _weaponInfo && IsWeapon(*card)) _weaponInfo->SetActive(true);
    _lastData = std::move(data);
}

// An upgrade costs both currency and copies of the card, and each is checked as a price of its
// own. A card without a currency price can't be upgraded, whatever the number of copies. The
// copies are priced under the card's own id, so the second check asks whether the player has that
// many of this very card.
bool AttributableAmountRequirementView::CanUpgrade(const ItemData& card, int32_t required) const {
    const auto currency = GetUpgradeCurrencyPrice(card);
    if (!currency || !_purchasesManager->CanPurchase(currency).GetResult()) return false;
    const auto cards = Make<ItemPrice>(card.Id(), required, "attributable_amount_requirement_view_initialize");
    return _purchasesManager->CanPurchase(cards).GetResult();
}

// Initialize only ever turns these two objects on. Turning them off here keeps them from showing
// up beside the next item when the view is used again.
void AttributableAmountRequirementView::OnDisable() {
    RequirementBarView::OnDisable();
    if (_allInfo) _allInfo->SetActive(false);
    if (_weaponInfo) _weaponInfo->SetActive(false);
}

REGISTER(ItemRewardAmountRequirementView)

void ItemRewardAmountRequirementView::Initialize(DataRef data) {
    const auto* reward = data.As<ItemReward>();
    if (!reward) return;
    // The bar counts what is in the inventory, not the amount that the reward gives.
    const int32_t owned = _inventoriesManager->GetItemAmount(reward->ItemId());
    const int32_t required = GetRequired(reward->ItemId());
    ShowBar(owned, required);
    // Currency plays no part here, unlike in CanUpgrade.
    _upgradeMarker->SetActive(owned >= required);
    _lastData = std::move(data);
}

REGISTER(AttributableBestPowerView)
void AttributableBestPowerView::Describe(Fields<AttributableBestPowerView>& fields) { FIELDS(_best); }

void AttributableBestPowerView::Initialize(DataRef data) {
    const auto* item = data.As<IAttributable>();
    if (!item) return;
    const auto* type = item->GetAttribute<StaticsTag, EquipmentTypeAttribute>();
    // An item without an equipment type can't be worn, so there is nothing to compare.
    if (!type) return _best->SetActive(false);
    const Item* equipped = _equipmentsManager->GetEquippedItemByType(*type);
    if (!equipped) return _best->SetActive(true);

    const ItemData* worn = _itemsManager->GetItemData(equipped->Id());
    // A worn item without a definition counts as having no power, so an item with any positive
    // power beats it.
    const float wornPower = worn ? worn->GetValue<CharacteristicsTag, PowerAttribute>() : 0;
    const float power = item->GetValue<CharacteristicsTag, PowerAttribute>();
    // With 40 worn and 45 and 50 in the inventory, only the 50 is marked. With 50 or more worn,
    // none is. Unequipped items that tie for the best are all marked. The equality is exact, so it
    // depends on the item giving the same power as its definition, which GetBestUnequippedPower
    // reads.
    _best->SetActive(wornPower < power && power == GetBestUnequippedPower(type->GetType()));
    _lastData = std::move(data);
}

// Goes through the whole inventory on each call and returns 0 when no unequipped item of the type
// has a positive power.
float AttributableBestPowerView::GetBestUnequippedPower(const Type& equipmentType) const {
    float best = 0;
    for (const auto& stack : _inventoriesManager->GetItems()) {
        const ItemData* other = _itemsManager->GetItemData(stack->Id());
        const auto* type = other ? other->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
        // Types are compared by address, not by content. Equipped items are left out so that the
        // result is the best of those that could still be put on.
        if (type && &type->GetType() == &equipmentType && !_equipmentsManager->CheckEquipped(stack->Id()))
            best = std::max(best, other->GetValue<CharacteristicsTag, PowerAttribute>());
    }
    return best;
}

}  // namespace game

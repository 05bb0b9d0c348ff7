/*
 * Reads an item's characteristics and writes them as numbers or a level. The player's views use an
 * empty formula context, while the opponent's take one from the enemy profile manager by item id.
 * Damage, health and aim go through ShowValue, which remembers the last item and value so that it
 * can count between them. Power and level are written at once.
 */
#include "game/screens/cards/views/characteristic_views.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"

namespace game {

namespace {

constexpr float CountSeconds = 0.5f;

// Returns 0 when the item lacks the characteristic. An empty context evaluates the formula with
// nothing added.
template <class TAttribute>
ValueOf<TAttribute> GetCharacteristic(const IAttributable& item, const FormulaContext& context) {
    const auto* attribute = item.GetAttribute<CharacteristicsTag, TAttribute>();
    return attribute ? attribute->GetValueWithContext(context) : 0;
}

}  // namespace

REGISTER(CountingView)

template <class TNumber>
void CountingView::ShowValue(const IAttributable& item, TNumber value) {
    const int32_t itemId = GetItemId(item);
    _tween.Kill();
    // Counting needs the same item and an earlier value other than 0. If an item goes from 100 to
    // 120, the label counts from 100 to 120 in half a second. A first show or a different item is
    // written directly, since counting between two items would mean nothing.
    if (itemId == _lastItem && _lastValue != 0)
        _tween = Tween::Between(*this, ToInteger(_lastValue), ToInteger(value), CountSeconds,
                                [this, value](int32_t step) { Write(step, value); })
                     .With(Ease::OutQuad)
                     .Unscaled();
    else
        Write(value);
    // This is the target, not the number on the label. If a count from 100 to 120 is cut short at
    // 110 by a new value of 150, the next count starts at 120.
    _lastValue = value;
    _lastItem = itemId;
}

REGISTER(AttributableDamageView)
void AttributableDamageView::Describe(Fields<AttributableDamageView>& fields) { FIELDS(_isPlayerInfo); }

void AttributableDamageView::Show(const IAttributable& item) {
    // The context decides whose level the formula sees, so the same item can show different damage
    // in the two modes.
    const auto context = _isPlayerInfo ? FormulaContext() : _enemyProfileManager->GetItemContext(GetItemId(item));
    ShowValue(item, GetCharacteristic<TotalDamageAttribute>(item, context));
}

REGISTER(AttributableHeathView)

void AttributableHeathView::Show(const IAttributable& item) {
    // Health is read without a context, so it doesn't depend on the opponent.
    ShowValue(item, item.GetValue<CharacteristicsTag, HealthAttribute>());
}

REGISTER(AttributableAimView)

void AttributableAimView::Show(const IAttributable& item) {
    ShowValue(item, item.GetValue<CharacteristicsTag, AimStabilityAttribute>());
}

REGISTER(AttributablePowerView)
void AttributablePowerView::Describe(Fields<AttributablePowerView>& fields) { FIELDS(_isPlayerInfo); }

void AttributablePowerView::Show(const IAttributable& item) {
    const auto context = _isPlayerInfo ? FormulaContext() : _enemyProfileManager->GetItemContext(GetItemId(item));
    Write(GetCharacteristic<PowerAttribute>(item, context));
    // The label's width may change with the number, so the layout follows in the next frame.
    RebuildLayoutNextFrame(_amountLabel).Forget();
}

REGISTER(AttributableAmountUpgradeLevelView)
void AttributableAmountUpgradeLevelView::Describe(Fields<AttributableAmountUpgradeLevelView>& fields) {
    FIELDS(_amountLabel, _isPlayerInfo);
}

void AttributableAmountUpgradeLevelView::Show(const IAttributable& item) {
    // Only the player's view can be empty. The opponent's goes on and shows a level for whatever
    // item it gets.
    if (_isPlayerInfo && !item.ContainAttribute<StaticsTag, UpgradeKeyAttribute>()) return _amountLabel->SetText("");
    // A stored level of 4 reads as 5.
    _amountLabel->SetText(Format("{0} {1}", Localization::GetTranslation("Meta.Level"), GetLevel(item) + 1));
}

// The player's level is found by the item's upgrade key, the opponent's by item id. An item that
// the opponent's upgrades don't list has level 0, which the label shows as 1.
int32_t AttributableAmountUpgradeLevelView::GetLevel(const IAttributable& item) const {
    if (_isPlayerInfo) return _upgradeManager->GetUpgradeLevel(item.GetValue<StaticsTag, UpgradeKeyAttribute>());
    const int32_t* level = _enemyProfileManager->EnemyEquipmentsUpgrades().Find(GetItemId(item));
    return level ? *level : 0;
}

}  // namespace game

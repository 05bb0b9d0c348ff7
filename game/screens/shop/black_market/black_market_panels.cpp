/*
 * Turns the market's offer and the player's equipment into choices, and shows them on panels that
 * refill whenever they are enabled. The base class computes the choices and each panel decides how
 * to display them. On the two picking panels a click passes the view's reward to its slot
 * controller. The info panel spawns entries for the same choices without letting the player pick.
 */
#include "game/screens/shop/black_market/black_market_panels.h"

#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/shop/black_market/black_market_screen.h"
#include "game/services/assets/assets_manager.h"

namespace game {
REGISTER(BlackMarketChooseItemView)
REGISTER(BlackMarketPanel)
REGISTER(BlackMarketChooseItemController)
REGISTER(BlackMarketChooseCurrencyController)
REGISTER(BlackMarketInfoController)

void BlackMarketChooseItemView::Describe(Fields<BlackMarketChooseItemView>& fields) {
    FIELDS(_baseDataContainer, _blackMarketSlotController, _button);
}

// Null is allowed and clears the previous reward, so that a click on the view then does nothing.
void BlackMarketChooseItemView::Initialize(std::shared_ptr<ItemReward> reward) {
    _itemReward = std::move(reward);
    if (_itemReward) _baseDataContainer->Initialize(_itemReward);
}

void BlackMarketChooseItemView::OnEnable() {
    WhileEnabled(_button->OnButtonClick.Subscribe([this](Button&) { OnButtonClick(); }));
}

void BlackMarketChooseItemView::OnButtonClick() {
    if (_itemReward) _blackMarketSlotController->SetData(_itemReward);
}

// ---- what all panels do

void BlackMarketPanel::Describe(Fields<BlackMarketPanel>& fields) { FIELDS(_closeButton, _offerData, _scaleTransform); }

void BlackMarketPanel::OnEnable() {
    Fill();
    PlayOpenBounce();
    WhileEnabled(_closeButton->OnButtonClick.Subscribe([this](Button&) { CloseInfo(); }));
}

void BlackMarketPanel::PlayOpenBounce() {
    constexpr float StepSeconds = 1.f / 12;
    // Stops a bounce that is still running, so two sequences never drive the same scale.
    _scaleSequence.Kill();
    _scaleTransform->SetLocalScale(glm::vec3(0.97f));
    // The scale goes from 0.97 to 1.03 and back to 1 in two steps of 1/12 second, about 0.17
    // seconds in all.
    _scaleSequence = TweenSequence(*this)
                         .Append(ScaleTo(*_scaleTransform, 1.03f, StepSeconds).With(Ease::Linear))
                         .Append(ScaleTo(*_scaleTransform, 1, StepSeconds).With(Ease::Linear));
}

// Gives null when the offer's reward is not a composed one or is too short: with two rewards,
// position 2 yields null.
std::shared_ptr<IReward> BlackMarketPanel::GetReward(size_t position) const {
    const auto* rewards = Cast<ComplexReward>(_offerData->Reward().get());
    return rewards && position < rewards->Rewards().size() ? rewards->Rewards()[position] : nullptr;
}

// The result has six entries, null where there is no choice. The order has to match the views in
// _slots, which are filled by index.
BlackMarketPanel::Choices BlackMarketPanel::GetItemChoices() const {
    return {GetItemChoice(TypeOf<ChestAttribute>()),         GetItemChoice(TypeOf<PantsAttribute>()),
            GetItemChoice(TypeOf<BootsAttribute>()),         GetItemChoice(TypeOf<MainWeaponAttribute>()),
            GetItemChoice(TypeOf<ShotgunWeaponAttribute>()), GetItemChoice(TypeOf<RocketWeaponAttribute>())};
}

// An item at its last level counts as an empty slot, and so does one for whose rarity the offer has no amount: nobody
// pays for cards that are of no use, or for none.
std::shared_ptr<ItemReward> BlackMarketPanel::GetItemChoice(const Type& equipmentSlot) const {
    const int32_t itemId = _equipmentsManager->GetEquippedItemId(equipmentSlot);
    const ItemData* const item = _itemsManager->GetItemData(itemId);
    // Stays null for a missing or completed item, which also skips the search for an amount below.
    const auto* rarity =
        item && !_upgradeManager->IsComplete(*item) ? item->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
    const auto amounts = Cast<RarityAmountReward>(GetReward(0));
    // The amounts are keyed by the type of the rarity attribute. If the offer holds 20 for the
    // item's rarity, the choice is 20 of that item.
    const int32_t* amount = rarity && amounts ? amounts->RewardAmount().Find(&rarity->GetType()) : nullptr;
    return amount ? Make<ItemReward>(itemId, *amount) : nullptr;
}

// Position 0 holds the card amounts, so the currencies start at 1. Both entries are present, but
// either may be null.
BlackMarketPanel::Choices BlackMarketPanel::GetCurrencyChoices() const {
    return {Cast<ItemReward>(GetReward(1)), Cast<ItemReward>(GetReward(2))};
}

// ---- the three panels

void BlackMarketChooseItemController::Describe(Fields<BlackMarketChooseItemController>& fields) { FIELDS(_slots); }

void BlackMarketChooseItemController::GenerateCards() {
    const Choices choices = GetItemChoices();
    for (size_t i = 0; i < choices.size(); ++i) {
        // at() throws if the panel has fewer views than choices, and so checks the index for the
        // next line too. Views without a choice are hidden and not moved up.
        _slots.at(i)->GetObject().SetActive(choices[i] != nullptr);
        _slots[i]->Initialize(choices[i]);
    }
}

void BlackMarketChooseCurrencyController::Describe(Fields<BlackMarketChooseCurrencyController>& fields) {
    FIELDS(_slots);
}

void BlackMarketChooseCurrencyController::GenerateCards() {
    const Choices choices = GetCurrencyChoices();
    // Unlike the item views, these are not hidden when a reward is missing.
    for (size_t i = 0; i < choices.size(); ++i) _slots.at(i)->Initialize(choices[i]);
}

void BlackMarketInfoController::Describe(Fields<BlackMarketInfoController>& fields) {
    FIELDS(_infoItem, _infoCurrency);
}

Task<> BlackMarketInfoController::GenerateInfo() {
    // One token is shared by all entries of this filling. It is taken anew each time the panel
    // opens.
    const CancelToken showing = _entries.Restart();
    // Items are awaited one after another, which keeps their order. The currencies start only
    // after the last item and do not wait for each other.
    for (const auto& item : GetItemChoices())
        if (item) co_await _entries.Add(*_assetsManager, _infoItem, nullptr, item, showing);
    for (const auto& currency : GetCurrencyChoices())
        if (currency) SpawnInfoCurrency(currency, showing).Forget();
}

Task<> BlackMarketInfoController::SpawnInfoCurrency(std::shared_ptr<ItemReward> reward, CancelToken showing) {
    return _entries.Add(*_assetsManager, _infoCurrency, nullptr, std::move(reward), std::move(showing));
}

}  // namespace game

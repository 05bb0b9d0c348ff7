/*
 * Shows a look either as locked, with the one way to unlock it, or as unlocked, with the equip
 * button. Initialize finds the unlock condition and subscribes to it and to both offer containers.
 * A confirmed offer goes to the offers manager, and the condition's event then brings UpdateView
 * back to redraw everything. The emoji screen replaces only the equip step and passes the choice
 * of a slot to the inventory screen.
 */
#include "game/screens/cards/look_card_screens.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/screens/cards/card_tools.h"
#include "game/screens/cards/inventory/new_inventory_screen.h"
#include "game/screens/cards/views/text_views.h"
#include "game/screens/shop/offers/offer_containers.h"
#include "game/services/assets/assets_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/shop/offers/unlock_item_condition.h"
#include "game/ui/animations/floating_label.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(LookCardScreen)
REGISTER(CastomizationsCardScreen)
REGISTER(EmojiCardScreen)
void LookCardScreen::Describe(Fields<LookCardScreen>& fields) {
    FIELDS(_adButton, _priceButton, _progress, _progressValue, _progressBar, _lock);
    FIELDS(_adsContainer, _priceContainer, _info, _equippedPanel, _noCurrencyAnimationContract);
}

void LookCardScreen::OnEnable() {
    ItemScreen::OnEnable();
    ShowWhetherEquipped().Forget();
}

void LookCardScreen::OnDisable() {
    ItemScreen::OnDisable();
    // Clearing the flag makes ShowWhetherEquipped wait for the next item when the screen is
    // enabled again, instead of reading the definition of the last one.
    _isInitialized = false;
    _ofItem = {};
}

Task<> LookCardScreen::ShowWhetherEquipped() {
    // Open initializes the screen only after it has been shown, so OnEnable can run while there is
    // no item yet. The wait also ends when the screen is disabled first.
    co_await Until([this] { return _isInitialized; }, UntilDisabled());
    _equippedPanel->SetActive(_equipmentsManager->CheckEquipped(_itemData->Id()));
}

void LookCardScreen::Initialize(DataRef data) {
    // Initialize may run again without a disable in between, and the old item's condition must not
    // redraw the new one.
    _ofItem = {};
    ItemScreen::Initialize(std::move(data));
    _unlockItemCondition = RequireUnlockCondition(ReadItemData());
    _ofItem.Add(_unlockItemCondition->OnSatisfied.Subscribe([this](Condition&) { UpdateView(); }));
    for (const auto& card : {_adsContainer, _priceContainer})
        _ofItem.Add(card->OnOfferConfirmed.Subscribe(
            [this](OfferData& offer, Transform&) { AdsOfferConfirmed(&offer).Forget(); }));
    UpdateView();
    // This comes last because ShowWhetherEquipped reads _itemData as soon as the flag is set.
    _isInitialized = true;
}

// Each element is set on every call, so the same method serves before and after the unlocking. A
// locked look of type Purchase, for instance, shows the price button and the lock, and hides the
// equip button, the ad button and the progress.
void LookCardScreen::UpdateView() {
    using enum UnlockItemCondition::Unlock;
    const bool isLocked = !_unlockItemCondition->WasSatisfied();
    const auto type = _unlockItemCondition->UnlockType();
    _equipButton->SetActive(!isLocked);
    _adButton->SetActive(isLocked && type == WatchADS);
    _priceButton->SetActive(isLocked && type == Purchase);
    _progress->SetActive(isLocked && type == GameActions);
    _lock->SetActive(isLocked);
    _info->SetText(DescribeLook());
    if (!isLocked) return;
    if (type == GameActions)
        ShowUnlockProgress(*_unlockItemCondition, *_progressValue, *_progressBar);
    else
        (type == Purchase ? _priceContainer : _adsContainer)->Initialize(_unlockItemCondition->OfferData());
}

// An unlocked look shows its stat, so a value of 5 with the text "Power" gives "+5 Power", or an
// empty text if it has none. A locked one tells its condition when game actions unlock it, and its
// info text otherwise.
std::string LookCardScreen::DescribeLook() const {
    if (_unlockItemCondition->WasSatisfied()) {
        const auto* stat = _itemData->GetAttribute<StaticsTag, FakeStatAttribute>();
        return stat ? Format("+{0} {1}", stat->ValueInt(), stat->ValueString()) : "";
    }
    if (_unlockItemCondition->UnlockType() == UnlockItemCondition::Unlock::GameActions)
        return GetConditionText(*_itemData);
    return _itemData->GetValue<StaticsTag, InfoAttribute>();
}

Task<> LookCardScreen::AdsOfferConfirmed(Ref<OfferData> offer) {
    // A second tap while the video opens would be refused. That is no lack of currency, and neither is a closed video.
    if (std::exchange(_isBuying, true)) co_return;
    const ScopeGuard purchaseEnds([this] { _isBuying = false; });
    // Success needs no redraw here, because the subscription to OnSatisfied does it.
    if (co_await _offersManager->TryExecute(offer.Get())) co_return;
    UpdateView();  // A purchase that can't be saved has unlocked the look for a moment.
    if (!Is<RewardedAdsPrice>(offer->Price().get())) NotEnoughGems().Forget();
}

Task<> LookCardScreen::NotEnoughGems() {
    auto* warning = co_await _assetsManager->GetAsset(_noCurrencyAnimationContract);
    warning->Initialize(GetObject(), _priceButton->GetTransform().GetPosition());
}

// Unlike the base method, this equips nothing itself. It starts equip mode on the inventory
// screen, waits two frames and then hides this screen. Without an inventory screen the card stays
// open.
Task<> EmojiCardScreen::HandleEquipButtonClick() {
    const ItemData& emoji = ReadItemData();
    auto* inventory = _uiManager->GetUiElement<NewInventoryScreen>();
    if (!inventory) co_return;
    inventory->StartEquip(RequireAttribute<EquipmentTypeAttribute>(emoji), emoji.Id());
    co_await NextFrame();
    co_await NextFrame();
    Legacy::AudioManager::Play(_soundEquipID);
    _uiManager->HideUiElement(this);
}

}  // namespace game

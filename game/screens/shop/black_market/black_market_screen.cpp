/*
 * Collects two picks, shows how many are made and buys them as one deal. A slot controller
 * displays a pick and hands it to the screen, which stores it by slot index and unlocks the buy
 * button once both slots are filled. The offer container reads the picks from the screen, and uses
 * the button's interactable state as the mark of a purchase under way.
 */
#include "game/screens/shop/black_market/black_market_screen.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {
REGISTER(BlackMarketScreen)
REGISTER(BlackMarketSlotController)
REGISTER(BlackMarketSimpleOfferContainer)

static constexpr std::string_view TutorialSequenceId = "Black Market Tutorial";

void BlackMarketScreen::Describe(Fields<BlackMarketScreen>& fields) {
    FIELDS(_infoButton, _infoPanel, _chooseItemButton, _chooseItemPanel, _chooseCurrencyButton, _chooseCurrencyPanel);
    FIELDS(_completeButton, _chooseCountText);
}

void BlackMarketScreen::OnEnable() {
    OfferScreen::OnEnable();
    OnClick(_infoButton, &BlackMarketScreen::OpenInfo);
    OnClick(_chooseItemButton, &BlackMarketScreen::OpenChooseItem);
    OnClick(_chooseCurrencyButton, &BlackMarketScreen::OpenChooseCurrency);
    OnClick(_completeButton, &BlackMarketScreen::ConfirmPurchase);
    ShowPickCount();
    // A successful purchase leaves the button locked, so it has to be released when the screen
    // opens again.
    SetBuying(false);
    if (!_tutorialManager->IsTutorialSequenceCompleted(TutorialSequenceId))
        _tutorialManager->RequestTutorialSequence(TutorialSequenceId);
}

void BlackMarketScreen::OnDisable() {
    // The picks last only while the screen is open. The next opening starts at 0/2.
    _itemRewards = {};
    OfferScreen::OnDisable();
}

void BlackMarketScreen::SetReward(std::shared_ptr<ItemReward> reward, int slotIndex) {
    // Raised before the pick is stored, so listeners that read the picks still see the old ones.
    OnRewardSelected.Raise();
    // A second pick for the same slot replaces the first: two picks for one slot still count as
    // 1/2. A null would count as a pick too, which is why the choice views hold back empty
    // rewards.
    _itemRewards[slotIndex] = std::move(reward);
    ShowPickCount();
}

void BlackMarketScreen::ShowPickCount() {
    const Color white{1, 1, 1, 1}, green{0, 1, 0, 1};
    _chooseCountText->SetText(Format("{0}/2 {1}", _itemRewards.size(), Localization::GetTranslation("Offer.Selected")));
    _chooseCountText->SetColor(HasAllPicks() ? green : white);
    // This state depends on the picks alone. Whether a purchase is running is kept apart from it,
    // in the interactable flag.
    _completeButton->SetState(HasAllPicks() ? ButtonState::Active : ButtonState::Lock);
}

void BlackMarketScreen::HideChooseScreens() {
    _chooseItemPanel->SetActive(false);
    _chooseCurrencyPanel->SetActive(false);
}

void BlackMarketScreen::ConfirmPurchase() {
    if (_completeButton->GetState() != ButtonState::Lock) _oferContainer->ConfirmPurchase();
}

// ---- BlackMarketSlotController

void BlackMarketSlotController::Describe(Fields<BlackMarketSlotController>& fields) {
    FIELDS(_blackMarketScreen, _dataContainer, _slotIndex);
}

void BlackMarketSlotController::SetData(std::shared_ptr<ItemReward> reward) {
    _blackMarketScreen->HideChooseScreens();
    _dataContainer->SetActive(true);
    _dataContainer->Initialize(reward);
    // Comes last because the reward is moved away here, after the container has been given it.
    _blackMarketScreen->SetReward(std::move(reward), _slotIndex);
}

// ---- BlackMarketSimpleOfferContainer

void BlackMarketSimpleOfferContainer::Describe(Fields<BlackMarketSimpleOfferContainer>& fields) {
    FIELDS(_blackMarketScreen);
}

Task<> BlackMarketSimpleOfferContainer::ExecuteOffer(Ref<OfferData> offer) {
    // Checked here as well as at the button, so no deal is made from fewer than two picks or
    // during another purchase.
    if (!_blackMarketScreen->HasAllPicks() || _blackMarketScreen->IsBuying()) co_return;
    std::vector<std::shared_ptr<IReward>> picks;
    for (const auto& [slot, pick] : _blackMarketScreen->ItemRewards()) picks.push_back(pick);
    const auto deal = Make<ComplexReward>(std::move(picks));

    // Set before the first wait, so that a second call during TryExecute ends at the check above.
    _blackMarketScreen->SetBuying(true);
    // A refusal releases the button and keeps the picks, so the player can try again. After a
    // success it stays locked through the delay until the screen closes.
    if (!co_await _offersManager->TryExecute(offer.Get(), deal)) co_return _blackMarketScreen->SetBuying(false);
    // The cooldown counts from the end of this timer.
    _timerManager->SetTimer(offer->GetAttribute<StaticsTag, TimerAttribute>()->Id(), TimeSpan());
    FlyRewards(deal.get());
    co_await Seconds(SecondsBeforeClosing);
    Close();
}

}  // namespace game

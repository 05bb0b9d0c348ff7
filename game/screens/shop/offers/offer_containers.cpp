/*
 * Carries an offer from display to purchase. Initialize fills the price and reward views; a click
 * on the confirm button then either runs ExecuteOffer, when _forceExecute is set, or raises
 * OnOfferConfirmed for a listener to act on. ExecuteOffer tries the purchase, lets the rewards
 * fly, pauses and closes the card, while _isExecuting keeps a second run out. For a card that buys
 * by itself, a purchase that arrives outside such a run closes it through CloseWhenBought.
 */
#include "game/screens/shop/offers/offer_containers.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/screens/shop/shop_offers_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {
REGISTER(OfferView)
REGISTER(BaseOfferContainer)
REGISTER(AbstractOfferContainer)
REGISTER(SimpleOfferContainer)

void OfferView::Describe(Fields<OfferView>& fields) { FIELDS(_priceDataView, _rewardDataView); }

void OfferView::Initialize(DataRef data) {
    const auto* offer = data.As<OfferData>();
    // Other data is turned away before the base class sees it, so the card keeps the offer that it
    // had.
    if (!offer) return;
    BaseDataContainer::Initialize(data);
    if (_priceDataView) _priceDataView->Initialize(offer->Price());
    if (_rewardDataView) _rewardDataView->Initialize(offer->Reward());
}

// ---- clicks

void SimpleOfferContainer::Describe(Fields<SimpleOfferContainer>& fields) {
    FIELDS(_confirmButton, _rejectButton, _forceExecute);
}

void SimpleOfferContainer::OnEnable() {
    AbstractOfferContainer::OnEnable();
    if (_confirmButton)
        OnClick(_confirmButton, [this] {
            if (!IsTakenBy([this] { HandleConfirmButtonClick(); })) HandleLeftOverClick();
        });
    if (_rejectButton) OnClick(_rejectButton, &SimpleOfferContainer::HandleRejectButtonClick);
    if (_forceExecute) CloseWhenBought();
}

void SimpleOfferContainer::CloseWhenBought() {
    WhileEnabled(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData& offer) {
        const bool isOwn = GetOffer() && *GetOffer() == offer;
        // During the card's own run the closing is left to ExecuteOffer, which first lets the
        // rewards take off.
        if (isOwn && !_isExecuting && _offersManager->CheckExecution(offer.Id())) Close();
    }));
}

bool SimpleOfferContainer::IsTakenBy(const std::function<void()>& confirmHandler) {
    // A listener that buys has called TryExecute, which counts the call before its first wait.
    const int requestsBefore = _offersManager->CountExecutionRequests();
    confirmHandler();
    // If the count was 4 and a listener called TryExecute, it is 5 now and the click is taken; if
    // it is still 4, HandleLeftOverClick follows. A listener that waits before it calls TryExecute
    // isn't noticed here. A card with _forceExecute counts as the buyer even when ExecuteOffer
    // turns the click down.
    return _forceExecute || _offersManager->CountExecutionRequests() != requestsBefore;
}

void SimpleOfferContainer::HandleConfirmButtonClick() {
    // Also reached through ConfirmPurchase, which skips the check for a left-over click.
    OfferData* const offer = GetOffer();
    if (!offer) return;
    if (_forceExecute)
        ExecuteOffer(offer).Forget();
    else
        OnOfferConfirmed.Raise(*offer, GetTransform());
}

void SimpleOfferContainer::HandleRejectButtonClick() {
    if (OfferData* offer = GetOffer()) OnOfferRejected.Raise(*offer);
}

// ---- the execution

Task<> SimpleOfferContainer::ExecuteOffer(Ref<OfferData> offer) {
    // Leaves before the guard exists, so a refused second run can't unlock the button under the
    // first one.
    if (IsCaseScreenOpen() || _isExecuting) co_return;
    _isExecuting = true;
    SetConfirmLocked(true);
    // Runs at every later exit, after an exception too, so the button stays locked through the
    // pause and until the screen has left.
    const ScopeGuard unlock([this] {
        _isExecuting = false;
        SetConfirmLocked(false);
    });

    const bool isExecuted = co_await _offersManager->TryExecute(offer.Get());
    OnExecutionAnswered(*offer);
    if (!isExecuted) co_return;
    FlyRewards(offer->Reward().get());
    co_await Seconds(SecondsBeforeClosing);
    if (GetOffer() != offer) co_return;  // The player has closed it, and it shows another one by now.
    Close();

    // A screen that is still leaving must not sell its offer once more.
    const Ref<AbstractScreen> screen = GetObject().GetComponentInParents<AbstractScreen>();
    // A card with no screen above it has nothing to wait for.
    const auto hasLeft = [screen] { return !screen || !screen->IsExecutedBehaviours(); };
    if (!hasLeft()) co_await Until(hasLeft);
}

bool SimpleOfferContainer::IsCaseScreenOpen() const { return _uiManager->ContainsUiElement<NewOpenCaseScreen>(); }

void SimpleOfferContainer::SetConfirmLocked(bool isLocked) {
    if (_confirmButton) _confirmButton->SetIsInteractable(!isLocked);
}

Transform* SimpleOfferContainer::GetFlightStart(int32_t) const { return &GetTransform(); }

void SimpleOfferContainer::FlyRewards(const IReward* reward) {
    auto* const flights = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    if (flights && Is<ComplexReward>(reward))
        flights->AnimateReward(reward, [this](int32_t itemId) { return GetFlightStart(itemId); });
}

void SimpleOfferContainer::Close() {
    // Inside an OfferScreen the whole screen goes. Elsewhere only the card is hidden, and the
    // shop's list around it, if there is one, is refreshed.
    if (auto* screen = GetObject().GetComponentInParents<OfferScreen>()) return _uiManager->HideUiElement(screen);
    GetObject().SetActive(false);
    if (auto* offers = GetObject().GetComponentInParents<ShopOffersController>()) offers->Refresh();
}

}  // namespace game

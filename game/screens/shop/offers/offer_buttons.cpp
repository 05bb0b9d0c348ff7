/*
 * Shows, hides and counts down buttons for offers, driven by events of the offers, timer and
 * advertisement managers. The timed buttons work out their visibility in OnCreate and then change
 * it on events, while the standing ones ask again at each enabling. Clicks that open an
 * OfferScreen meet in ShowOfferScreen, which hands over the offer once the screen is there.
 * Subscriptions that must reach a hidden button are bound to its life, not to its being enabled.
 * The money shop's button keeps a flag so that it has one confirmation open at a time.
 */
#include "game/screens/shop/offers/offer_buttons.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/ui/label.h"
#include "game/core/attributes/tags.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/screens/shop/offers/offer_containers.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {
REGISTER(TimedOfferButton)
REGISTER(QuickBoostButtonController)
REGISTER(OfferButtonController)
REGISTER(ConfigurableOfferButtonController)
REGISTER(StandingOfferButtonController)
REGISTER(BlackMarketButtonController)
REGISTER(MoneyShopButtonController)
REGISTER(NoAdsButtonController)

static Task<> ShowOfferScreen(UiManager& uiManager, const Type& screenType, Ref<OfferData> offer) {
    // The offer is taken by value, because the coroutine goes on using it after the caller has
    // returned. When no screen comes, the click has no further effect.
    if (auto* screen = co_await uiManager.ShowUiElement<OfferScreen>(UiLayers::Screens, screenType))
        screen->Initialize(offer);
}

// ---- timed buttons

void TimedOfferButton::Describe(Fields<TimedOfferButton>& fields) { FIELDS(_offerData, _timerText); }

std::string TimedOfferButton::ToShortString(TimeSpan left) {
    // A negative time is raised to zero first, so no minus sign shows. Total hours include the
    // days, and fractions are cut: 26 hours and 30 minutes give "26h 30m", and 59 seconds give
    // "0m".
    left = std::max(left, TimeSpan());
    const int hours = static_cast<int>(left.GetTotalHours());
    return hours < 1 ? Format("{0}m", left.GetMinutes()) : Format("{0}h {1}m", hours, left.GetMinutes());
}

void TimedOfferButton::OnCreate() {
    _timerAttribute = _offerData->GetAttribute<StaticsTag, TimerAttribute>();
    // The other methods use the attribute unchecked, so a button whose offer has no timer has to
    // fail here.
    if (!_timerAttribute) throw std::runtime_error("the offer " + _offerData->Id().ToText() + " has no timer");
    // A timer that was ended runs again when the phone's clock is set back.
    GetObject().SetActive(_timerManager->IsTimerActive(_timerAttribute->Id()) &&
                          !_offersManager->CheckExecution(_offerData->Id()) &&
                          _offersManager->HasUsefulCards(*_offerData));
    WhileAlive(
        _offersManager->OnOfferExecuted.Subscribe([this](const OfferData& offer) { HandleOfferExecuted(offer); }));
    // Bound to the button's life, because it is an inactive button that waits for its timer to
    // start.
    WhileAlive(_timerManager->OnTimerStarted.Subscribe([this](const TimerRef& timer) { OnTimerStarted(timer); }));
    WhileAlive(_timerManager->OnSecondTick.Subscribe([this] { OnSecondTick(); }));
}

TimeSpan TimedOfferButton::GetTimeLeft() const { return _timerManager->TimeLeft(_timerAttribute->Id()); }
void TimedOfferButton::ShowTimeLeft() { _timerText->SetText(ToShortString(GetTimeLeft())); }

void TimedOfferButton::OnTimerStarted(const TimerRef& timer) {
    if (timer != _timerAttribute->Id()) return;
    Log::Info("BoostButton OnTimerStarted: " + GetObject().GetName());
    // Only the timer is asked here. If the offer's cards are of no use to the player, the next
    // tick hides the button again.
    GetObject().SetActive(true);
}

// The player may have brought the offer's cards to their last level, or a boost may follow him to a rifle that is there.
void TimedOfferButton::OnSecondTick() {
    ShowTimeLeft();
    // This check only hides. Useful cards alone don't bring the button back; a new start of its
    // timer does.
    if (!_offersManager->HasUsefulCards(*_offerData)) GetObject().SetActive(false);
}

void TimedOfferButton::HandleOfferExecuted(const OfferData& offer) {
    if (offer != *_offerData) return;
    GetObject().SetActive(false);
    _timerManager->SetTimer(_timerAttribute->Id(), TimeSpan());
    Log::Info("BoostButton HandleOfferExecuted:  " + GetObject().GetName());
}

void OfferButtonController::Describe(Fields<OfferButtonController>& fields) { FIELDS(_button); }

void OfferButtonController::OnCreate() {
    TimedOfferButton::OnCreate();
    // OnButtonClick is virtual, so this one subscription also serves the derived button with its
    // own screen type.
    WhileAlive(_button->OnButtonClick.Subscribe([this](Button&) { OnButtonClick().Forget(); }));
}

void OfferButtonController::OnSecondTick() {
    TimedOfferButton::OnSecondTick();
    // The comparison is strict: a button with exactly no time left stays for that tick and reads
    // "0m".
    if (GetTimeLeft() < TimeSpan()) GetObject().SetActive(false);
}

Task<> OfferButtonController::OnButtonClick() {
    return ShowOfferScreen(*_uiManager, TypeOf<OfferScreen>(), _offerData);
}

void ConfigurableOfferButtonController::Describe(Fields<ConfigurableOfferButtonController>& fields) {
    FIELDS(_screenType);
}

Task<> ConfigurableOfferButtonController::OnButtonClick() {
    return ShowOfferScreen(*_uiManager, *_screenType, _offerData);
}

// ---- buttons without a countdown

void StandingOfferButtonController::Describe(Fields<StandingOfferButtonController>& fields) {
    FIELDS(_offerData, _button, _screenType);
}

void StandingOfferButtonController::OnCreate() {
    WhileAlive(_offersManager->OnOfferExecuted.Subscribe([this](const OfferData& offer) {
        if (offer == *_offerData) HandleBought();
    }));
    WhileAlive(_button->OnButtonClick.Subscribe(
        [this](Button&) { ShowOfferScreen(*_uiManager, *_screenType, _offerData).Forget(); }));
}

// Works in both directions: a button hidden by a purchase returns at a later enabling if IsOnSale
// allows the offer again.
void StandingOfferButtonController::OnEnable() { _button->SetActive(IsOnSale()); }
bool StandingOfferButtonController::IsOnSale() const { return !_offersManager->CheckExecution(_offerData->Id()); }
void StandingOfferButtonController::HandleBought() { _button->SetActive(false); }

bool BlackMarketButtonController::IsOnSale() const { return _offersManager->CanBlackMarketOffer(_offerData->Id()); }

// The cooldown also starts for a deal that the store delivers when the market's screen is long gone.
void BlackMarketButtonController::HandleBought() {
    StandingOfferButtonController::HandleBought();
    // The offer of this button must carry a TimerAttribute.
    _timerManager->SetTimer(_offerData->GetAttribute<StaticsTag, TimerAttribute>()->Id(), TimeSpan());
}

// ---- MoneyShopButtonController

void MoneyShopButtonController::Describe(Fields<MoneyShopButtonController>& fields) {
    FIELDS(_button, _simpleOfferContainer);
}

void MoneyShopButtonController::OnEnable() {
    WhileEnabled(_button->OnButtonClick.Subscribe([this](Button&) { ClickButton().Forget(); }));
}

Task<> MoneyShopButtonController::ClickButton() {
    if (_isPressed) co_return;
    _isPressed = true;
    // The flag is set before the wait, so clicks are dropped while the screen loads. On the way
    // out the guard keeps it if a screen came, and clears it if none came or the call threw. After
    // that, OnHideScreen clears it.
    const ScopeGuard freeWithoutScreen([this] { _isPressed = static_cast<bool>(_confirmPurchaseScreen); });
    _confirmPurchaseScreen = co_await _uiManager->ShowUiElement<ConfirmPurchaseScreen>(UiLayers::Loading);
    if (!_confirmPurchaseScreen) co_return;
    // Kept in a field and not bound to the enabling, so that the flag is also cleared when the
    // button is disabled while the confirmation is open.
    _onHideScreen = _confirmPurchaseScreen->OnHideScreen.Subscribe([this] { OnHideScreen(); });
    _confirmPurchaseScreen->Init(*_simpleOfferContainer);
}

void MoneyShopButtonController::OnHideScreen() {
    _onHideScreen.Unsubscribe();
    _confirmPurchaseScreen = nullptr;
    _isPressed = false;
}

// ---- NoAdsButtonController

void NoAdsButtonController::Describe(Fields<NoAdsButtonController>& fields) { FIELDS(_offersData, _button); }

void NoAdsButtonController::OnCreate() {
    // Buying either of the two offers is enough to hide the button. The list needs both entries,
    // as at() throws on a missing one.
    const bool isBought = _offersManager->CheckExecution(_offersData.at(0)->Id()) ||
                          _offersManager->CheckExecution(_offersData.at(1)->Id());
    GetObject().SetActive(_advertisementManager->IsNoAdButtonAvailable() && !isBought);
    WhileAlive(
        _offersManager->OnOfferExecuted.Subscribe([this](const OfferData& offer) { HandleOfferExecuted(offer); }));
    // Has to reach a button that was left inactive above, so it can't depend on the enabling.
    WhileAlive(_advertisementManager->OnNoAdsCounterSatisfy.Subscribe([this] { OnNoAdsCounterSatisfy(); }));
    WhileAlive(_button->OnButtonClick.Subscribe([this](Button&) { OnButtonClick(); }));
}

void NoAdsButtonController::OnButtonClick() { KelvaraTessik::TrackNoAdsClick(); }
void NoAdsButtonController::OnNoAdsCounterSatisfy() { GetObject().SetActive(true); }

void NoAdsButtonController::HandleOfferExecuted(const OfferData& offer) {
    if (std::ranges::any_of(_offersData, [&](const auto& own) { return *own == offer; })) GetObject().SetActive(false);
}

}  // namespace game

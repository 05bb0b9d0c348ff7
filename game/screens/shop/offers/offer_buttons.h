#pragma once
// Buttons that advertise an offer and open its screen. None of them buys anything.
#include "game/services/timers/timer_config.h"
#include "game/shop/offers/offers_config.h"
#include "game/ui/buttons/button.h"

namespace game {

class AdvertisementManager;
class ConfirmPurchaseScreen;
class OffersManager;
class SimpleOfferContainer;
class TimerManager;

// The button appears when its offer's timer starts, and counts down. Buying the offer hides it and ends the timer. It
// also hides once all cards of the offer are at their last level.
class TimedOfferButton : public Component {
    REFLECTED(TimedOfferButton, Component)
    static void Describe(Fields<TimedOfferButton>& fields);

public:
    static std::string ToShortString(TimeSpan left);  // "2h 5m", "59m", and "0m" once the time is over

protected:
    void OnCreate() override;
    void OnEnable() override { ShowTimeLeft(); }
    virtual void OnSecondTick();
    TimeSpan GetTimeLeft() const;

    Ref<OfferData> _offerData;
    UiManager* _uiManager = nullptr;

private:
    void Construct(Needs needs) { needs(_offersManager, _uiManager, _timerManager); }
    void ShowTimeLeft();
    void OnTimerStarted(const TimerRef& timer);
    void HandleOfferExecuted(const OfferData& offer);

    Ref<Label> _timerText;
    OffersManager* _offersManager = nullptr;
    TimerManager* _timerManager = nullptr;
    const TimerAttribute* _timerAttribute = nullptr;
};

// Its template says what a click opens. It stays when the time is over.
class QuickBoostButtonController : public TimedOfferButton {
    REFLECTED(QuickBoostButtonController, TimedOfferButton)
};

// Opens the OfferScreen, and hides when the time is over.
class OfferButtonController : public TimedOfferButton {
    REFLECTED(OfferButtonController, TimedOfferButton)
    static void Describe(Fields<OfferButtonController>& fields);

protected:
    void OnCreate() override;
    void OnSecondTick() override;
    virtual Task<> OnButtonClick();

private:
    Ref<Button> _button;
};

class ConfigurableOfferButtonController : public OfferButtonController {
    REFLECTED(ConfigurableOfferButtonController, OfferButtonController)
    static void Describe(Fields<ConfigurableOfferButtonController>& fields);

protected:
    Task<> OnButtonClick() override;

private:
    const Type* _screenType = nullptr;  // an OfferScreen, or a class derived from it
};

// Shows a button until its offer is bought. It stands on an object above the button, which stays active.
class StandingOfferButtonController : public Component {
    REFLECTED(StandingOfferButtonController, Component)
    static void Describe(Fields<StandingOfferButtonController>& fields);

protected:
    void OnCreate() override;
    void OnEnable() override;
    virtual bool IsOnSale() const;
    virtual void HandleBought();

    Ref<OfferData> _offerData;
    OffersManager* _offersManager = nullptr;

private:
    void Construct(Needs needs) { needs(_offersManager, _uiManager); }

    Ref<Button> _button;
    const Type* _screenType = nullptr;  // an OfferScreen, or a class derived from it
    UiManager* _uiManager = nullptr;
};

// Shows the button of the black market whenever the offer rules allow that offer.
class BlackMarketButtonController : public StandingOfferButtonController {
    REFLECTED(BlackMarketButtonController, StandingOfferButtonController)

protected:
    bool IsOnSale() const override;
    void HandleBought() override;

private:
    void Construct(Needs needs) { needs(_timerManager); }

    TimerManager* _timerManager = nullptr;
};

// Opens the confirmation for a card of the shop.
class MoneyShopButtonController : public Component {
    REFLECTED(MoneyShopButtonController, Component)
    static void Describe(Fields<MoneyShopButtonController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_uiManager); }
    Task<> ClickButton();
    void OnHideScreen();

    Ref<Button> _button;
    Ref<SimpleOfferContainer> _simpleOfferContainer;

    UiManager* _uiManager = nullptr;
    Ref<ConfirmPurchaseScreen> _confirmPurchaseScreen;
    bool _isPressed = false;  // the confirmation is open or on its way
    Subscription _onHideScreen;
};

// The button is seen from the first interstitial until the adverts are bought off. Its template says what it opens.
class NoAdsButtonController : public Component {
    REFLECTED(NoAdsButtonController, Component)
    static void Describe(Fields<NoAdsButtonController>& fields);

protected:
    void OnCreate() override;

private:
    void Construct(Needs needs) { needs(_offersManager, _advertisementManager); }
    void OnButtonClick();
    void OnNoAdsCounterSatisfy();
    void HandleOfferExecuted(const OfferData& offer);

    std::vector<Ref<OfferData>> _offersData;  // the plain offer and the pack
    Ref<Button> _button;

    OffersManager* _offersManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;
};

}  // namespace game

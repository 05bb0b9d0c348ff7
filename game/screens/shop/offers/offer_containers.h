#pragma once
// The cards through which the player sees and takes an offer. A card hands the offer's price and reward to two views.
// Its confirm button either buys at once or leaves the decision to whoever listens to OnOfferConfirmed.
#include <functional>

#include "game/shop/offers/offers_config.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/data_view.h"

namespace game {

class OffersManager;

// What all cards share. They ignore any data that isn't an offer.
class OfferView : public BaseDataContainer {
    REFLECTED(OfferView, BaseDataContainer)
    static void Describe(Fields<OfferView>& fields);

public:
    Event<OfferData&, Transform&> OnOfferConfirmed;  // the transform is where the reward flies from
    Event<OfferData&> OnOfferRejected;

    void Initialize(DataRef data) override;
    OfferData* GetOffer() const { return LastData().As<OfferData>(); }  // the one that it shows, or none

private:
    Ref<AbstractDataView> _priceDataView, _rewardDataView;  // either may be unset
};

// A card that only shows its offer.
class BaseOfferContainer : public OfferView {
    REFLECTED(BaseOfferContainer, OfferView)
};

// The base of the cards that have buttons.
class AbstractOfferContainer : public OfferView {
    REFLECTED(AbstractOfferContainer, OfferView)
};

class SimpleOfferContainer : public AbstractOfferContainer {
    REFLECTED(SimpleOfferContainer, AbstractOfferContainer)
    static void Describe(Fields<SimpleOfferContainer>& fields);

public:
    // Confirms the offer in place of the card's own button.
    void ConfirmPurchase() { HandleConfirmButtonClick(); }

protected:
    void OnEnable() override;

    virtual void HandleConfirmButtonClick();
    virtual void HandleRejectButtonClick();
    // Buys the offer, lets its rewards fly and closes the card. The confirm button is locked meanwhile.
    virtual Task<> ExecuteOffer(Ref<OfferData> offer);

    // ---- One click executes one offer once. A card that also buys by itself does so only when the click is left over.

    // Runs the handler, and returns whether the card or a listener has taken care of the purchase.
    bool IsTakenBy(const std::function<void()>& confirmHandler);
    virtual void HandleLeftOverClick() {}
    // The store may deliver an offer long after the click. When it can't be bought again, its card closes then. A card
    // whose owner buys leaves that to the owner.
    void CloseWhenBought();

    // ---- the steps of an execution, which derived cards vary

    static constexpr double SecondsBeforeClosing = 0.3;

    bool IsCaseScreenOpen() const;
    void SetConfirmLocked(bool isLocked);
    virtual void OnExecutionAnswered(OfferData& /*offer*/) {}  // after a refusal too
    virtual Transform* GetFlightStart(int32_t itemId) const;   // none: that item doesn't fly
    void FlyRewards(const IReward* reward);                    // those of a complex reward alone
    virtual void Close();

    Ref<Button> _confirmButton, _rejectButton;  // either may be unset
    OffersManager* _offersManager = nullptr;

private:
    void Construct(Needs needs) { needs(_offersManager); }

    bool _forceExecute = false;  // the card buys at once instead of raising OnOfferConfirmed
    bool _isExecuting = false;
};

}  // namespace game

#pragma once
// The cards of offer popups. Each shows a fixed offer, with a view of its own for every item of the reward.
#include "game/items/items_config.h"
#include "game/screens/shop/offers/offer_containers.h"

namespace game {

class AttributableRealTimerView;

class PackOfferContainer : public SimpleOfferContainer {
    REFLECTED(PackOfferContainer, SimpleOfferContainer)
    static void Describe(Fields<PackOfferContainer>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void HandleLeftOverClick() override { HandleButtonClick(); }
    void OnExecutionAnswered(OfferData& offer) override { Initialize(&offer); }
    Transform* GetFlightStart(int32_t itemId) const override;

private:
    void HandleButtonClick();

    Map<UIDRef<ItemsConfig>, Ref<AbstractDataView>> _rewardContainers;
    Map<UIDRef<ItemsConfig>, Ref<Transform>> _rewardTransforms;  // where each of those items flies from
};

class NoAdsPackDataContainer : public PackOfferContainer {
    REFLECTED(NoAdsPackDataContainer, PackOfferContainer)
    static void Describe(Fields<NoAdsPackDataContainer>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void Close() override;

private:
    std::vector<Ref<OfferData>> _offersData;  // the plain offer and the pack; the card shows the pack
    Ref<AbstractDataView> _oldPriceDataView;  // may be unset
};

class PopupOfferDataCotainer : public PackOfferContainer {
    REFLECTED(PopupOfferDataCotainer, PackOfferContainer)
    static void Describe(Fields<PopupOfferDataCotainer>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void Close() override;

private:
    Ref<AbstractScreen> _offerScreen;  // holds the card
    Ref<OfferData> _offerData;
    Ref<AttributableRealTimerView> _timerView;  // unset for an offer without a timer
};

}  // namespace game

#pragma once
// Views of prices. Each accepts one kind of price and ignores all other data, so a card can carry several of them.
#include <string>

#include "engine/base/date_time.h"
#include "game/items/prices/interplay_price_data.h"
#include "game/screens/shop/views/spawned_views.h"

namespace engine {
class Label;
}

namespace game {

class AdvertisementManager;
class DailyOffersManager;
class OffersManager;
class RewardedAdPriceHandler;

// Shows the price as the store writes it.
class InAppPriceView : public AbstractDataView {
    REFLECTED(InAppPriceView, AbstractDataView)
    static void Describe(Fields<InAppPriceView>& fields);

public:
    DataRef LastData() const override { return nullptr; }
    void Initialize(DataRef data) override;

private:
    Ref<Label> _amountLabel;
};

// Shows twice the store's price, for comparison.
class InAppOldPriceView : public AbstractDataView {
    REFLECTED(InAppOldPriceView, AbstractDataView)
    static void Describe(Fields<InAppOldPriceView>& fields);

public:
    DataRef LastData() const override { return nullptr; }
    void Initialize(DataRef data) override;

private:
    Ref<Label> _amountLabel;
};

// Shows how many videos are left, and whether one is ready, the placement rests, or there is no video at all.
class AdsPriceView : public AbstractDataView {
    REFLECTED(AdsPriceView, AbstractDataView)
    static void Describe(Fields<AdsPriceView>& fields);

public:
    DataRef LastData() const override { return _lastData; }
    void Initialize(DataRef data) override;
    std::optional<std::string_view> Placement() const;  // none before the first price

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_offersManager, _dailyOffersManager, _advertisementManager, _rewardHandler); }
    Task<> KeepRefreshing(CancelToken token);
    void OnRewardVideoWatched() { Initialize(_lastData); }
    void OnAdsOfferTimeReset(std::string_view placement);
    void OnTimeLeftChanged(std::string_view placement, TimeSpan left);

    Ref<Label> _amountLabel, _timerText;
    Ref<SceneObject> _ready, _waiting, _notAvailable;

    OffersManager* _offersManager = nullptr;
    DailyOffersManager* _dailyOffersManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;
    RewardedAdPriceHandler* _rewardHandler = nullptr;
    DataRef _lastData;
    Subscriptions _onDailyOffers;
    Subscription _onVideoWatched;
};

// Shows how many items a container holds and how many a price asks for: "3 / 10". It follows additions, not removals.
class ItemAmountRequirementView : public AbstractDataView {
    REFLECTED(ItemAmountRequirementView, AbstractDataView)
    static void Describe(Fields<ItemAmountRequirementView>& fields);

public:
    DataRef LastData() const override { return _lastData; }
    void Initialize(DataRef data) override;

protected:
    void OnDisable() override;

private:
    void UpdateView(int32_t itemId);
    void SetText(int32_t required, int32_t owned);

    Ref<Label> _amountLabel;
    std::string _prefix, _suffix, _separator = " / ";
    bool _hideSingleItem = false;  // the text is empty while the container holds one item or none

    DataRef _lastData;
    InterplayPriceData _attributableData;
    Subscription _onItemAdded;
};

// Shows one view for each part of the price of an object in the world.
class InterplayPricesContainer : public BaseDataContainer {
    REFLECTED(InterplayPricesContainer, BaseDataContainer)
    static void Describe(Fields<InterplayPricesContainer>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> SpawnPrices(InterplayPriceData data, CancelToken showing);

    SpawnedViews::Contract _interplayPriceViewContract;
    Ref<SceneObject> _interplayPriceContainer;

    AssetsManager* _assetsManager = nullptr;
    SpawnedViews _interplayPriceList;
};

}  // namespace game
